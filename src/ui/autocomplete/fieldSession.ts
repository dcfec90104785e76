import type { CompleteRow } from '#/data/autoCompleteSources';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';

export interface FieldState {
  /**
   * "entering": the input is drawn and about to take the focus; "leaving": the focus has gone, and unless a touch in
   * the list took it, the field closes.
   */
  phase: 'resting' | 'entering' | 'open' | 'leaving';
  text: string;
  /** The list's place has been measured, and it may be seen. */
  isRevealed: boolean;
  /** Counts how often the owner was told to hold nothing; the field then shows what the owner made of it. */
  rejections: number;
}

/** What a field's session needs to know and to have done, as last drawn. */
export interface SessionField {
  readOnly: boolean;
  /** Otherwise a press opens the list without a keyboard. */
  isEditable: boolean;
  /** The owner holds a text for which no option has been chosen yet. */
  lacksChoice: boolean;
  /** Leaving the field keeps a free text. */
  keepsFreeText: boolean;
  /** Changes when the form around the field has moved; a form that scrolls on focus has one from the start. */
  repositionSignal: unknown;
  measuresAtOnce: boolean;
  mayReveal: boolean;
  revealDelay: number;
  exactMatch(text: string): CompleteRow | undefined;
  messageFor(text: string, committed: string): string;
  focusInput(): void;
  blurInput(): void;
  /** Ends in `placed`. */
  measure(asksForScroll: boolean): void;
  onOpen(): void;
  onLeave(): void;
  onMessage(message: string): void;
  onInputTextChange(text: string): void;
  onValueChange(option: CompleteRow): void;
  onSelect(option: CompleteRow): void;
}

/** A touch in the list may still arrive this long after the focus has gone. */
const LEAVE_DELAY = 30;
/** The form around a field that has just opened goes on settling. */
const MEASURE_AGAIN_DELAY = 50;
/** For a form that was expected to move and didn't. */
const MOVE_TIMEOUT = 260;
/** Native events arrive late: the blur that a touch in the list brings about, the last text before a choice. */
const LOCK_TIMES = { touch: 120, choice: 350 };

const noChoice: CompleteRow = { id: '', value: '' };

/** One field's life between resting and choosing, free of its views. */
export function createFieldSession(firstText: string, draw: (state: FieldState) => void) {
  let state: FieldState = { phase: 'resting', text: firstText, isRevealed: false, rejections: 0 };
  let field: SessionField;
  /** The text that came from an option or from the owner. */
  let committed = firstText;
  /** The text that the owner holds, whatever was typed since. */
  let ownerText = firstText;
  /** "touch": a blur neither commits nor closes; "choice": late texts of the input are not typed ones. */
  let lock: { kind: keyof typeof LOCK_TIMES } | undefined;
  let awaitedMove: { from: unknown } | undefined;
  /** The owner knows the field as open. */
  let isEntered = false;
  const timers = namedTimers<'leave' | 'measure' | 'reveal'>();

  function change(next: Partial<FieldState>) {
    state = { ...state, ...next };
    draw(state);
  }

  function hold(kind: keyof typeof LOCK_TIMES) {
    const own = { kind };
    lock = own;
    runAfterStableLayout(() =>
      setTimeout(() => {
        if (lock === own) lock = undefined;
      }, LOCK_TIMES[kind]),
    );
  }

  function open() {
    timers.cancelAll();
    change({ phase: 'open', isRevealed: false });
    isEntered = true;
    field.onOpen();
    const { repositionSignal, isEditable, measuresAtOnce } = field;
    if (repositionSignal !== undefined) {
      awaitedMove = { from: repositionSignal };
      timers.after('measure', MOVE_TIMEOUT, () => {
        awaitedMove = undefined;
        field.measure(true);
      });
      return;
    }
    if (measuresAtOnce) field.measure(isEditable);
    measureTwice(isEditable);
  }

  function measureTwice(asksForScroll: boolean) {
    requestAnimationFrame(() => field.measure(false));
    timers.after('measure', MEASURE_AGAIN_DELAY, () => field.measure(asksForScroll));
  }

  function leave() {
    awaitedMove = undefined;
    timers.cancelAll();
    if (!isEntered) return;
    isEntered = false;
    field.onLeave();
  }

  function close() {
    leave();
    change({ phase: 'resting', isRevealed: false });
  }

  function choose(option: CompleteRow) {
    field.onMessage('');
    committed = option.value;
    ownerText = option.value;
    change({ text: option.value });
    hold('choice');
    field.onValueChange(option);
    close();
    field.blurInput();
    field.onSelect(option);
  }

  /** A text that is held already isn't chosen anew: what followed from the choice may have been edited since. */
  function chooseExactMatch(): boolean {
    const isChosen = state.text === committed && !field.lacksChoice;
    const match = isChosen ? undefined : field.exactMatch(state.text);
    if (match) choose(match);
    return match !== undefined;
  }

  function commit() {
    if (chooseExactMatch()) return;
    const { text } = state;
    const message = field.messageFor(text, committed);
    field.onMessage(message);
    // As a free text it would no longer stand for the option that the owner still holds.
    if (message === '' && field.keepsFreeText && text === ownerText) committed = ownerText;
    // An owner that still holds a text learns that it was deleted.
    const isKnown = text === committed && (text !== '' || ownerText === '');
    if (message === '' && isKnown) return;
    committed = message === '' && field.keepsFreeText ? text : '';
    ownerText = field.keepsFreeText ? text : '';
    field.onValueChange(field.keepsFreeText ? { id: '', value: text } : noChoice);
    if (!field.keepsFreeText) change({ rejections: state.rejections + 1 });
  }

  function leaveNow() {
    if (state.phase === 'resting') return;
    field.blurInput();
    commit();
    close();
  }

  function empty() {
    field.onMessage('');
    committed = '';
    ownerText = '';
    change({ text: '' });
  }

  return {
    /** Called after each drawing, before anything else can happen. */
    follow(next: SessionField) {
      field = next;
    },
    isOpen: () => state.phase === 'open',
    end: leave,

    press() {
      if (field.readOnly) return;
      if (field.isEditable) {
        if (state.phase === 'resting') change({ phase: 'entering' });
        requestAnimationFrame(() => field.focusInput());
      } else if (state.phase === 'resting') open();
    },
    inputFocused: open,
    inputBlurred() {
      if (state.phase !== 'open' || lock?.kind === 'touch') return;
      leave();
      change({ phase: 'leaving' });
      timers.after('leave', LEAVE_DELAY, () => {
        if (lock?.kind === 'touch') {
          change({ phase: 'open' });
          return;
        }
        commit();
        close();
      });
    },
    leaveNow,

    typed(text: string) {
      if (lock?.kind === 'choice') return;
      if (text.trim() !== committed.trim()) committed = '';
      change({ text });
      field.onMessage('');
      field.onInputTextChange(text);
    },
    /** What merely echoes the typed text is no choice. */
    takeOwnerValue(value: string) {
      const isTyped = value === state.text && value !== ownerText;
      ownerText = isTyped ? '' : value;
      if (value === state.text) return;
      committed = value;
      change({ text: value });
    },
    /** The options for the typed text are there; an empty list isn't shown. */
    answered(isListEmpty = false) {
      if (state.phase !== 'open') return;
      if (isListEmpty && !field.isEditable) {
        // With neither a list nor a keyboard, nothing would be left to close it by.
        close();
        return;
      }
      if (lock?.kind === 'touch') return;
      if (state.text.trim() !== committed.trim()) chooseExactMatch();
    },
    choose,
    validate(): boolean {
      if (chooseExactMatch()) return true;
      const message = field.messageFor(state.text, committed);
      field.onMessage(message);
      return message === '';
    },
    clear() {
      empty();
      field.onValueChange(noChoice);
    },
    /** The field stays open, with the options for no text. */
    pressClear() {
      hold('touch');
      timers.cancel('reveal');
      empty();
      change({ isRevealed: false });
      field.onInputTextChange('');
      field.onValueChange(noChoice);
      runAfterStableLayout(() => field.measure(false));
    },
    /** The text goes to the action as typed, neither checked nor committed. */
    pressFooter(action: (text: string) => void) {
      field.blurInput();
      close();
      action(state.text);
    },
    listTouched: () => hold('touch'),

    formMoved() {
      if (state.phase !== 'open') return;
      if (awaitedMove && awaitedMove.from === field.repositionSignal) return;
      awaitedMove = undefined;
      measureTwice(false);
    },
    mayRevealChanged() {
      timers.cancel('reveal');
      if (!field.mayReveal) {
        if (state.isRevealed) change({ isRevealed: false });
      } else if (state.phase === 'open' && !awaitedMove) field.measure(false);
    },
    placed() {
      const reveal = () => change({ isRevealed: true });
      timers.cancel('reveal');
      if (state.phase !== 'open' || !field.mayReveal) return;
      if (field.revealDelay > 0) timers.after('reveal', field.revealDelay, reveal);
      else reveal();
    },
  };
}

/** At most one of each name runs. */
function namedTimers<Name extends string>() {
  const running = new Map<Name, ReturnType<typeof setTimeout>>();
  return {
    after(name: Name, delay: number, action: () => void) {
      clearTimeout(running.get(name));
      running.set(name, setTimeout(action, delay));
    },
    cancel: (name: Name) => clearTimeout(running.get(name)),
    cancelAll: () => running.forEach(clearTimeout),
  };
}
