/*
 * Drives a field session without a view, under fake timers, and checks which callbacks fire, in
 * which order, and what state it draws. A stub field appends its owner's and views' calls to one
 * list of strings, so a single comparison covers both content and order. The tests press, type,
 * blur or choose, advance the clock to either side of a delay, then read that list and the latest
 * state. The cases cover leaving, touches in the list, matching and free texts, and when the list
 * is revealed.
 */
import { createFieldSession, type FieldState, type SessionField } from './fieldSession';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const wait = (time: number) => jest.advanceTimersByTime(time);
const porto = { id: 7, value: 'Porto' };

/** A field that tells what its owner and its views were asked, and whose list is measured at once. */
function startField(settings: Partial<SessionField> = {}, firstText = '') {
  const told: string[] = [];
  // Filled by the draw callback alone, so it stays undefined until the session first changes its
  // state.
  let state!: FieldState;
  const session = createFieldSession(firstText, next => {
    state = next;
  });
  const field: SessionField = {
    readOnly: false,
    isEditable: true,
    lacksChoice: false,
    keepsFreeText: false,
    repositionSignal: undefined,
    measuresAtOnce: false,
    mayReveal: true,
    revealDelay: 0,
    exactMatch: text => (text.trim() === porto.value ? porto : undefined),
    messageFor: () => '',
    focusInput: session.inputFocused,
    blurInput() {},
    // Ends in `placed` synchronously, so the time at which a list is revealed depends on the
    // session's own delays alone.
    measure(asksForScroll) {
      if (asksForScroll) told.push('scroll');
      session.placed();
    },
    onOpen: () => told.push('open'),
    onLeave: () => told.push('left'),
    // The session clears messages by sending an empty one; those are left out of the list.
    onMessage: message => message && told.push(message),
    onInputTextChange() {},
    onValueChange: ({ id, value }) => told.push(`value ${id}:${value}`),
    onSelect: ({ value }) => told.push(`selected ${value}`),
    ...settings,
  };
  // The session reads its field on nearly any call, so this has to come before the first press or
  // focus.
  session.follow(field);
  return { session, told, field, state: () => state };
}

function openField(settings?: Partial<SessionField>, firstText?: string) {
  const started = startField(settings, firstText);
  started.session.press();
  // Outlasts the frame that brings the focus, the first measuring a frame later and the second one
  // 50 ms after opening. The list is then revealed, and "open" and "scroll" are dropped below.
  wait(100);
  started.told.length = 0;
  return started;
}

test('leaving the field hands over its text a moment later, and once', () => {
  const { session, told, state } = openField({ keepsFreeText: true });
  session.typed('Lis');
  session.inputBlurred();
  wait(29);
  expect(told).toEqual(['left']);
  wait(1);
  expect(told).toEqual(['left', 'value :Lis']);
  expect(state()).toMatchObject({ phase: 'resting', isRevealed: false });
  // The phase is "resting" by now, so this returns before it could commit a second time.
  session.leaveNow();
  expect(told).toHaveLength(2);
});

test.each(['before', 'after'])(
  'a touch in the list %s the blur that it causes keeps the field open',
  when => {
    const { session, told, state } = openField();
    session.typed('Po');
    if (when === 'before') session.listTouched();
    session.inputBlurred();
    wait(20);
    if (when === 'after') session.listTouched();
    wait(1000);
    expect(state()).toMatchObject({ phase: 'open', isRevealed: true });
    session.choose(porto);
    // "left" is filtered out because its place differs: a touch before the blur delays it until
    // the choice, while a touch after the blur finds it already told.
    expect(told.filter(line => line !== 'left')).toEqual(['value 7:Porto', 'selected Porto']);
    expect(told).toContain('left');
  },
);

test('a touch holds back no blur that comes later, nor whoever closes the field', () => {
  const scrolled = openField();
  scrolled.session.typed('Po');
  scrolled.session.listTouched();
  // Longer than the 120 ms for which a touch holds back a blur.
  wait(300);
  scrolled.session.inputBlurred();
  wait(30);
  expect(scrolled.state().phase).toBe('resting');

  const closed = openField();
  closed.session.typed('Po');
  closed.session.listTouched();
  closed.session.leaveNow();
  // The value comes first because the session commits before it closes; "Po" names no option and
  // free text isn't kept, so the owner gets an empty one.
  expect(closed.told).toEqual(['value :', 'left']);
});

test('a field that only chooses closes when there is nothing to choose, and keeps what it has', () => {
  const { session, told, state } = openField({ isEditable: false }, 'Lisboa');
  session.listTouched();
  session.answered(true);
  expect(told).toEqual(['left']);
  expect(state()).toMatchObject({ phase: 'resting', text: 'Lisboa' });
  session.press();
  expect(told).toEqual(['left', 'open']);

  const typing = openField();
  typing.session.answered(true);
  expect(typing.state().phase).toBe('open');
});

test('what the input still reports after a choice is not typed text', () => {
  const { session, state } = openField();
  session.typed('Po');
  session.choose(porto);
  wait(300);
  session.typed('Po');
  expect(state().text).toBe('Porto');
  // 450 ms after the choice, past the 350 ms lock, the same text counts as typed.
  wait(150);
  session.typed('Po');
  expect(state().text).toBe('Po');
});

test('a text that is held already is not chosen anew, a typed one is as soon as its options are there', () => {
  const held = openField({}, 'Porto');
  held.session.answered();
  held.session.leaveNow();
  expect(held.told).toEqual(['left']);

  const nameOnly = openField({ lacksChoice: true }, 'Porto');
  // The text equals the committed one, so the arrival of options chooses nothing; only the commit
  // on leaving looks at `lacksChoice`.
  nameOnly.session.answered();
  expect(nameOnly.told).toEqual([]);
  nameOnly.session.leaveNow();
  expect(nameOnly.told).toEqual(['value 7:Porto', 'left', 'selected Porto']);

  const typed = openField();
  typed.session.typed('Porto');
  typed.session.answered();
  expect(typed.told).toEqual(['value 7:Porto', 'left', 'selected Porto']);
});

test('a text that is typed back is still the choice that the owner holds', () => {
  const { session, told } = openField({ keepsFreeText: true, exactMatch: () => undefined }, 'Porto');
  // Typing "Po" drops the committed text but not the owner's, so "Porto" is recognised again on
  // leaving.
  session.typed('Po');
  session.typed('Porto');
  session.leaveNow();
  expect(told).toEqual(['left']);

  // An owner that follows each text has forgotten the choice.
  const following = openField({ keepsFreeText: true, exactMatch: () => undefined }, 'Porto');
  for (const text of ['Po', 'Porto']) {
    following.session.typed(text);
    // An echo of the typed text empties what the session takes the owner to hold, so "Porto" is
    // handed over as free text without an id.
    following.session.takeOwnerValue(text);
  }
  following.session.leaveNow();
  expect(following.told).toEqual(['value :Porto', 'left']);
});

test.each([true, false])('a text that is deleted letter by letter is gone (free text: %s)', keepsFreeText => {
  const { session, told } = openField({ keepsFreeText }, 'Porto');
  session.typed('');
  session.leaveNow();
  expect(told).toEqual(['value :', 'left']);
});

describe('the list', () => {
  test('waits for the form to move, but not for long', () => {
    const { session, told, field, state } = startField({ repositionSignal: 1 });
    session.press();
    wait(16);
    // The signal is still 1, as it was on opening, so this move isn't the awaited one and the wait
    // goes on.
    session.formMoved();
    wait(200);
    expect(state().isRevealed).toBe(false);
    session.follow({ ...field, repositionSignal: 2 });
    session.formMoved();
    wait(16);
    expect(state().isRevealed).toBe(true);

    const still = startField({ repositionSignal: 1 });
    still.session.inputFocused();
    wait(259);
    expect(still.state().isRevealed).toBe(false);
    wait(1);
    expect(still.state().isRevealed).toBe(true);
    // The move replaced the 260 ms timeout, which would have asked for a scroll; the form that
    // stayed still ran into it.
    expect([told, still.told]).toEqual([['open'], ['open', 'scroll']]);
  });

  test('shows after its delay, while its owner allows it', () => {
    const { session, field, state } = startField({ revealDelay: 200 });
    session.inputFocused();
    // The second measuring, at 50 ms, restarts the reveal delay that the first had begun, so the
    // list shows at 50 + 200 = 250 ms.
    wait(50 + 199);
    expect(state().isRevealed).toBe(false);
    wait(1);
    expect(state().isRevealed).toBe(true);
    session.follow({ ...field, mayReveal: false });
    session.mayRevealChanged();
    expect(state().isRevealed).toBe(false);
    session.follow(field);
    session.mayRevealChanged();
    wait(200);
    expect(state().isRevealed).toBe(true);
  });

  test('comes back after the text was cleared, and the field stays open', () => {
    const { session, told, state } = openField({}, 'Porto');
    session.pressClear();
    // Clearing counts as a touch in the list, so this blur neither tells "left" nor closes the
    // field.
    session.inputBlurred();
    expect(state()).toMatchObject({ text: '', isRevealed: false });
    wait(200);
    expect(state()).toMatchObject({ phase: 'open', isRevealed: true });
    expect(told).toEqual(['value :']);
  });
});
