/*
 * Keeps the text, selection and focus of text fields outside React, as the user changes them
 * before React knows. Typing goes through `write`, which changes the field at once and sends
 * events. Changes from React, whether drawn or commanded, are queued and run in a later task.
 * Event counts settle conflicts between the two: a change that React made before it knew of the
 * latest typing is dropped. One field at most has the focus, and the keyboard follows it.
 */
import type { Keyboard } from './keyboard';
import { eachNode, isField, type NativeView, type ShadowNode, textOf } from './nativeView';
import type { Tasks } from './tasks';
import type { ViewEvents } from './viewEvents';
import type { ViewTree } from './viewTree';

/** Android's own field: it has the text first, and React learns of it. */
interface Field {
  text: string;
  /**
   * `start` may lie behind `end`, as React can set them so; whoever needs them in order sorts
   * them.
   */
  start: number;
  end: number;
  /** Grows as the user types; what React sets counts only if React knew of the last change. */
  eventCount: number;
  /** What React has drawn last, and after which event. */
  drawn: { text: string; eventCount: number };
  /** The selection that React knows. */
  told: string;
}

interface Settings {
  tree: ViewTree;
  events: ViewEvents;
  tasks: Tasks;
  keyboard: Keyboard;
}

export function createTextFields({ tree, events, tasks, keyboard }: Settings) {
  // Keyed by the view itself, so the state of a field goes with its view.
  const fields = new WeakMap<NativeView, Field>();
  let focused: NativeView | undefined;

  /** React changes a field only after its drawing is done, first by commands and then by what it has drawn. */
  let commands: (() => void)[] = [];
  let drawings: (() => void)[] = [];
  function afterDrawing(list: (() => void)[], change: () => void): void {
    // The first change plans the task and later ones join it. This needs both lists to be empty
    // exactly when no task is planned.
    if (commands.length + drawings.length === 0) tasks.add(applyChanges);
    list.push(change);
  }
  function applyChanges(): void {
    const changes = [...commands, ...drawings];
    // Emptied before the changes run, so that one which asks for another change gets a new task
    // for it.
    commands = [];
    drawings = [];
    for (const change of changes) change();
  }

  tree.onLayout(nodes => {
    for (const node of eachNode(nodes)) if (isField(node.view)) draw(node);
  });
  tree.onGone(view => {
    if (focused !== view) return;
    focused = undefined;
    keyboard.hide();
  });

  // Runs at every layout, mostly with nothing new. A field is created the first time; later its
  // text changes only if React draws another text than it drew last, whatever the user has typed
  // since.
  function draw({ view, props, children }: ShadowNode): void {
    const text = String(props.text ?? '') + children.map(textOf).join('');
    const eventCount = Number(props.mostRecentEventCount ?? 0);
    const field = fields.get(view);
    if (!field) {
      const drawn = { text, eventCount: 0 };
      fields.set(view, { text, start: 0, end: 0, eventCount: 0, drawn, told: '' });
      if (props.autoFocus) afterDrawing(drawings, () => focus(view));
    } else if (field.drawn.text !== text && eventCount >= field.drawn.eventCount) {
      // Noted now and not in the task, else another layout in between would queue the same change
      // again.
      field.drawn = { text, eventCount };
      afterDrawing(drawings, () => {
        // The caret keeps its distance to the end.
        const caret = field.start === field.end ? text.length - (field.text.length - field.start) : -1;
        // The caret had to be worked out first, from the old text: with "abcd" and the caret at 2,
        // "xabcd" gives 5 - (4 - 2) = 3. A range gives -1, at which `select` does nothing and the
        // scaled range stays.
        setText(view, field, text, eventCount);
        select(view, field, caret, caret, eventCount);
      });
    }
  }

  function setText(view: NativeView, field: Field, text: string, eventCount: number): void {
    if (eventCount < field.eventCount) return;
    const { length } = field.text;
    // Positions scale with the length: 2 of 4 becomes 4 of 8. What stood at the end stays there,
    // which also keeps an empty text from dividing by zero.
    const moved = (at: number) => (at >= length ? text.length : Math.floor((at * text.length) / length));
    field.start = moved(field.start);
    field.end = moved(field.end);
    field.text = text;
    tellSelection(view, field);
  }

  function select(view: NativeView, field: Field, start: number, end: number, eventCount: number): void {
    if (eventCount < field.eventCount || start < 0 || end < 0) return;
    field.start = Math.min(start, field.text.length);
    field.end = Math.min(end, field.text.length);
    tellSelection(view, field);
  }

  function tellSelection(view: NativeView, field: Field): void {
    const selection = { start: Math.min(field.start, field.end), end: Math.max(field.start, field.end) };
    const told = `${selection.start}-${selection.end}`;
    // Sent once per selection, and only for the focused field if it has a listener. `told` stays
    // as it was otherwise, so the selection can still be told on focus.
    if (focused !== view || !view.node.props.onSelectionChange || field.told === told) return;
    field.told = told;
    events.send(view, 'topSelectionChange', { selection });
  }

  function focus(view: NativeView): void {
    const { props } = view.node;
    const field = fields.get(view);
    if (view.isGone || !field || props.editable === false) return;
    // A field that has the focus already just gets its keyboard back, without events.
    if (focused !== view) {
      // The old field hears of its loss before the new one gets the focus. The keyboard stays up
      // between them, since `leave` doesn't touch it.
      if (focused) leave(focused);
      focused = view;
      events.send(view, 'topFocus');
      tellSelection(view, field);
    }
    if (props.showSoftInputOnFocus !== false) keyboard.show();
  }

  function leave(view: NativeView): void {
    focused = undefined;
    events.send(view, 'topBlur');
    events.send(view, 'topEndEditing', { text: fields.get(view)?.text });
  }

  function blur(view: NativeView): void {
    if (focused !== view) return;
    leave(view);
    keyboard.hide();
  }

  /** In place of what is selected. */
  function write(view: NativeView, field: Field, written: string): void {
    const start = Math.min(field.start, field.end);
    const end = Math.max(field.start, field.end);
    // What is selected makes room: with a `maxLength` of 5, "hello" and two letters selected, 5 -
    // 5 + 2 = 2 letters fit.
    const room =
      Number(view.node.props.maxLength ?? Number.POSITIVE_INFINITY) - field.text.length + end - start;
    const added = written.slice(0, Math.max(0, room));
    if (added === '' && start === end) return;
    field.text = field.text.slice(0, start) + added + field.text.slice(end);
    field.start = start + added.length;
    field.end = field.start;
    // One for the drawing's own state, one for the event.
    field.eventCount += 2;
    // After the first letter the counts are 2 here and 1 for the drawing. A drawing that still
    // carries 0 is thus ignored by `draw`, and one with 1 is noted but stopped in `setText`.
    field.drawn.eventCount = Math.max(field.drawn.eventCount, field.eventCount - 1);
    events.send(view, 'topChange', { text: field.text, eventCount: field.eventCount });
    tellSelection(view, field);
  }

  return {
    /** Most touches land behind the text, and so does the caret. */
    touch(view: NativeView): void {
      const field = fields.get(view);
      if (field) field.start = field.end = field.text.length;
      focus(view);
    },
    textOf: (view: NativeView) => fields.get(view)?.text ?? '',
    command(view: NativeView, name: string, args: readonly unknown[]): void {
      afterDrawing(commands, () => {
        if (name === 'focus') focus(view);
        else if (name === 'blur') blur(view);
        // Looked up when the change runs, as the field may have been drawn for the first time
        // since the command came.
        const field = fields.get(view);
        if (name !== 'setTextAndSelection' || !field) return;
        const [eventCount, text, start, end] = args as [number, string | null, number, number];
        if (text !== null) setText(view, field, text, eventCount);
        // An `end` of -1 puts a caret at `start`; a `start` of -1 leaves the selection alone.
        select(view, field, start, end === -1 ? start : end, eventCount);
      });
    },
    type(letter: string): void {
      const view = focused;
      const field = view && fields.get(view);
      if (!view || !field) throw new Error('No field has the focus');
      if (view.node.props.onKeyPress) events.send(view, 'topKeyPress', { key: letter });
      write(view, field, letter);
    },
  };
}

export type TextFields = ReturnType<typeof createTextFields>;
