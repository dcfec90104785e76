/*
 * Drives the scroll controller with fake timers and a viewport that answers at once, and records
 * the offsets it asks for. The table covers how far a known position is scrolled; the later tests
 * cover requests that measure their field, and what stops them while they wait.
 */
import { createNeedScroll, type FieldPosition, type NeedScrollOptions } from './needScroll';

const VIEWPORT = { y: 100, height: 600 };

let scrolled: number[];
let system: { keyboardHeight: number; navigationBarBottomInset: number };

beforeEach(() => {
  jest.useFakeTimers();
  scrolled = [];
  system = { keyboardHeight: 0, navigationBarBottomInset: 48 };
});
afterEach(() => jest.useRealTimers());

/**
 * Each case overrides some options. `system` is read through a function, so a keyboard height set
 * before the request still counts.
 */
function form(options: Partial<NeedScrollOptions> = {}) {
  const all: NeedScrollOptions = {
    viewportRef: { current: { measure: done => done(0, 0, 360, VIEWPORT.height, 0, VIEWPORT.y) } },
    scrollTo: offset => scrolled.push(offset),
    getExtraHeight: ({ dropDownHeight }) => dropDownHeight ?? 0,
    ...options,
  };
  return createNeedScroll(
    () => all,
    () => system,
  );
}

const field = (y: number): FieldPosition => ({ y, height: 40 });
/**
 * Answers like a native measurement, but at once and with the same height as `field`.
 */
const measured = (y: number) => (done: (x: number, y: number, width: number, height: number) => void) =>
  done(0, y, 360, 40);

// The field at 420 needs 420 - 100 + 40 = 360. With the assumed keyboard 320 is visible, so it
// scrolls by 40; with one of 400 it is 200 and 160; less the navigation bar's 48 it is 248 and
// 112.
test.each([
  // The visible part is the viewport's 600 less the keyboard.
  ['a field that fits stays where it is', {}, field(300), 0, []],
  ['without a known keyboard one of 280 is assumed', {}, field(420), 0, [40]],
  ['the known keyboard counts', {}, field(420), 400, [160]],
  ['the navigation bar may be left out', { excludeAndroidBottomSystemInset: true }, field(420), 400, [112]],
  ['the form may tell what covers it', { getViewportBottomInset: () => 500 }, field(420), 400, [260]],
  ['the form may tell what is visible', { getVisibleHeight: () => 350 }, field(420), 400, [10]],
  ['no extra height means no scrolling', { getExtraHeight: () => null }, field(600), 400, []],
  ['a form that may not scroll does not', { getScrollEnabled: () => false }, field(600), 400, []],
  ['a dropdown field may go to the top', { scrollDropdownToTop: true }, field(150), 0, [50]],
  ['without a viewport the window counts as nothing', { viewportRef: { current: null } }, field(20), 0, [60]],
])('%s', (_what, options, position, keyboardHeight, expected) => {
  system.keyboardHeight = keyboardHeight;
  form(options).onNeedScroll(position);
  jest.runAllTimers();
  expect(scrolled).toEqual(expected);
});

test('a field that is scrolled already is moved on from there, with its dropdown', () => {
  const { onScroll, onNeedScroll } = form();
  onScroll({ nativeEvent: { contentOffset: { x: 0, y: 70 } } } as Parameters<typeof onScroll>[0]);
  // 280 + 40 + 200 = 520 is needed and 320 visible, so 200 is added to the current 70.
  onNeedScroll(field(380), 'dropdown', 200);
  jest.runAllTimers();
  expect(scrolled).toEqual([270]);
});

describe('a measured request', () => {
  test('counts only for the active field', () => {
    const { beginNeedScroll, onNeedScroll } = form();
    beginNeedScroll('b');
    // 'b' is active, so this request is refused before a timer starts.
    onNeedScroll(null, 'formLabel', undefined, measured(500), 'a');
    jest.runAllTimers();
    expect(scrolled).toEqual([]);

    onNeedScroll(null, 'formLabel', undefined, measured(500), 'b');
    jest.runAllTimers();
    expect(scrolled).toEqual([120]);
  });

  test('measures a label’s field only when the keyboard has had time to open', () => {
    const { beginNeedScroll, onNeedScroll } = form();
    const measure = jest.fn(measured(500));
    beginNeedScroll('a');
    onNeedScroll(null, 'formLabel', undefined, measure, 'a');
    jest.advanceTimersByTime(79);
    expect(measure).not.toHaveBeenCalled();
    // Past the delay of 80 a frame has to go by too, hence more than 1.
    jest.advanceTimersByTime(40);
    expect(measure).toHaveBeenCalled();
  });

  // A label's request waits 80, so an interruption at 50 comes before anything is measured. The
  // blur of 'b' leaves 'a' active, and its scroll goes on.
  test.each<[string, (controller: ReturnType<typeof form>) => void, number[]]>([
    ['the field’s own blur', controller => controller.cancelNeedScroll('a'), []],
    ['the blur of another field', controller => controller.cancelNeedScroll('b'), [120]],
    ['the focus of another field', controller => controller.beginNeedScroll('b'), []],
    ['leaving the form', controller => controller.abortNeedScroll(), []],
  ])('after %s scrolls %#', (_what, interrupt, expected) => {
    const controller = form();
    controller.beginNeedScroll('a');
    controller.onNeedScroll(null, 'formLabel', undefined, measured(500), 'a');
    jest.advanceTimersByTime(50);
    interrupt(controller);
    jest.runAllTimers();
    expect(scrolled).toEqual(expected);
  });

  test('whose answer comes after the blur scrolls nothing', () => {
    const controller = form();
    let answer = () => {};
    controller.beginNeedScroll('a');
    controller.onNeedScroll(
      null,
      'dropdown',
      undefined,
      done => {
        // Holds the answer back, so that it can be given after the blur.
        answer = () => done(0, 500, 360, 40);
      },
      'a',
    );
    jest.runAllTimers();
    controller.cancelNeedScroll('a');
    // The measurement had already begun, so it is the check on its answer that must stop the
    // scroll.
    answer();
    expect(scrolled).toEqual([]);
  });
});
