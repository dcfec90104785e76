/*
 * Pins the geometry of the floating panels to worked numbers: input panel, popover, dropdown,
 * keypad and the rows of an autocomplete field. The functions get plain frames and sizes, so
 * nothing is rendered or measured. Most cases share one portrait screen; the last group takes a
 * shorter one, where a keyboard leaves little room on either side of the field.
 */
import { panelPlacement as autoCompletePanel, automaticHeight } from '../autocomplete/panelGeometry';
import { portalListPlacement } from '../autocomplete/portalListGeometry';
import { placePanel } from '../inputpanel/panelPlacement';
import { placeKeypad } from '../numberpad/keypadPlacement';
import { type DropdownLayoutOptions, dropdownLayout, visiblePart } from './dropdownLayout';
import { placePopover } from './popoverPlacement';

const screen = { width: 360, height: 640 };

describe('the floating input panel', () => {
  const panel = { width: 304, height: 304 };
  // With x 130 the anchor's middle is 180, so a panel 304 wide starts at 180 - 152 = 28.
  const anchor = (y: number, x = 130) => ({ x, y, width: 100, height: 40 });
  test.each([
    { y: 100, placed: { left: 28, top: 150, arrow: { direction: 'up', left: 142 } } },
    { y: 500, placed: { left: 28, top: 186, arrow: { direction: 'down', left: 142 } } },
    { y: 300, placed: { left: 28, top: 332 } },
  ])('for an anchor at $y', ({ y, placed }) => {
    // At y 100 the panel starts 10 below the anchor's end at 140, and at y 500 it ends 10 above
    // the anchor: 500 - 10 - 304 = 186. At y 300 neither side holds 304, so it stands 4 from the
    // window's bottom, over the anchor and without an arrow.
    expect(placePanel(panel, screen, anchor(y), 'auto', true)).toEqual(placed);
  });

  test('keeps to the window, and its arrow to the panel', () => {
    // The anchor's middle is at 10, so centring would put the panel's left edge at -142.
    const placed = placePanel(panel, screen, anchor(100, -40), 'auto', true);
    expect(placed).toMatchObject({ left: 4, arrow: { left: 10 } });
    expect(placePanel(panel, screen, anchor(30), 'above-anchor', true)).toMatchObject({
      top: 4,
      arrow: { direction: 'down' },
    });
    // Without an arrow the gap to the anchor is 4 in place of 10.
    expect(placePanel(panel, screen, anchor(100), 'auto', false)).toEqual({ left: 28, top: 144 });
  });
});

// The anchor's middle is 312, but the body stops at 360 - 8 - 200 = 152, so the arrow sits at 312
// - 152 = 160. At y 600 just 8 remain below where 74 are needed, so the body goes to 600 - 74 =
// 526.
test.each([
  [100, { left: 152, top: 138, arrowCenter: 160, arrowDirection: 'up' }],
  [600, { left: 152, top: 526, arrowCenter: 160, arrowDirection: 'down' }],
])('a popover for an anchor at %i', (y, placed) => {
  const shape = { offset: 4, screenEdgeInset: 8, arrowSize: 10, borderWidth: 0, borderRadius: 6 };
  const anchor = { x: 300, y, width: 24, height: 24 };
  expect(placePopover(anchor, { width: 200, height: 60 }, screen, 'auto', shape)).toEqual(placed);
});

describe('the anchored dropdown', () => {
  const options: DropdownLayoutOptions = {
    align: 'left',
    placement: 'auto',
    minWidth: 120,
    maxHeight: 320,
    offsetY: 5,
    matchAnchorWidth: true,
  };
  const anchor = { x: 200, y: 100, width: 100, height: 40 };

  test('takes the anchor’s width below it', () => {
    expect(dropdownLayout(anchor, screen, options)).toEqual({
      left: 200,
      top: 145,
      width: 100,
      maxHeight: 320,
    });
  });

  test('opens upwards only where that gains room', () => {
    const low = { ...anchor, y: 560 };
    expect(dropdownLayout(low, screen, options)).toMatchObject({ top: 235, maxHeight: 320 });
    // A fixed side isn't changed for lack of room: 27 remain below, and the smallest height of 40
    // applies.
    expect(dropdownLayout(low, screen, { ...options, placement: 'bottom' })).toMatchObject({
      top: 605,
      maxHeight: 40,
    });
  });

  test('with its content’s width stays tied to the anchor’s right edge or middle', () => {
    // The right edge is at 300, so `right` is 360 - 300 = 60; the content's width isn't needed for
    // that.
    expect(dropdownLayout(anchor, screen, { ...options, width: 'auto', align: 'right' })).toMatchObject({
      right: 60,
    });
    const centred = dropdownLayout(anchor, screen, { ...options, width: 'auto', align: 'center' }, 150);
    expect(centred.left).toBe(175);
  });

  test('leaves the visible part of the anchor free', () => {
    expect(visiblePart({ x: -20, y: 600, width: 100, height: 80 }, screen)).toEqual({
      x: 0,
      y: 600,
      width: 80,
      height: 40,
    });
  });
});

// Above the field there is no room for 200, so the keypad stops 8 from the top and overlaps the
// field. `as const` keeps the placements as literal types.
test.each([
  ['top', { left: 8, top: 8, width: 344, caret: 'bottom' }],
  ['bottom', { left: 8, top: 88, width: 344, caret: 'top' }],
] as const)('a keypad at the %s of a field high on the screen', (placement, placed) => {
  expect(placeKeypad({ x: 20, y: 40, width: 100, height: 40 }, 200, screen, placement)).toEqual(placed);
});

describe('the rows of an autocomplete field', () => {
  const field = (y: number) => ({ x: 0, y, width: 260, height: 40 });
  // 100 below sends the rows up, while 150 below is enough to stay down although there are 200
  // above. With 60 on both sides the height stays at 80 and the form has to scroll.
  test.each([
    { above: 190, below: 100, direction: 'up', height: 190, needsScroll: false },
    { above: 200, below: 150, direction: 'down', height: 150, needsScroll: false },
    { above: 60, below: 60, direction: 'down', height: 80, needsScroll: true },
  ])('with $above above and $below below', ({ above, below, ...expected }) => {
    // 68 is the header with the status bar, 10 the margin.
    const y = above + 78;
    const windowHeight = y + 40 + 78 + below;
    expect(automaticHeight(field(y), windowHeight, 0, 68, 0)).toEqual(expected);
  });

  test('stand under the field wherever it is in its form', () => {
    const placed = autoCompletePanel({
      frame: { width: 150, height: 40 },
      headerBand: 68,
      cap: 320,
      autoHeightMode: false,
      automatic: { direction: 'down', height: 0, needsScroll: false },
    });
    // 45 is the field's height and a gap of 5: the place counts from the field, not from the
    // window. The cap of 320 holds here, not the automatic height of 0.
    expect(placed).toEqual({ left: 0, top: 45, width: 180, maxHeight: 320 });
  });
});

describe('a list with something to add at its foot, over a keyboard on a short screen', () => {
  const short = { width: 360, height: 592 };
  // The defaults are the tight case, with foot and keyboard; the last two rows switch off one of
  // them.
  const place = (y: number, hasFooter = true, keyboardHeight = 290) => {
    const { panel, rowsHeight } = portalListPlacement({
      anchor: { x: 8, y, width: 250, height: 44, portalRootY: 0, portalRootHeight: short.height },
      field: { width: 250, height: 44 },
      screen: short,
      keyboardHeight,
      headerBand: 68,
      preferredMaxHeight: 90,
      optionCount: 10,
      hasFooter,
      minWidth: 180,
      matchAnchorWidth: false,
      align: 'left',
      offsetY: 5,
      hasPortal: true,
    });
    return { top: panel.top, bottom: panel.bottom, maxHeight: panel.maxHeight, rowsHeight };
  };

  // 270 is where a list may end above the keyboard, and a row with the foot takes 80.
  test.each([
    ['hangs below the field with room for a row', place(141), { top: 190, maxHeight: 80, rowsHeight: 38 }],
    ['else ends above it, from the page’s top', place(170), { bottom: 427, maxHeight: 97, rowsHeight: 55 }],
    ['stays below where neither side has room', place(150), { top: 199, maxHeight: 71, rowsHeight: 38 }],
    ['stays below without a foot', place(170, false), { top: 219, maxHeight: 51, rowsHeight: 51 }],
    ['and without a keyboard', place(170, true, 0), { top: 219, maxHeight: 90, rowsHeight: 48 }],
  ])('%s', (_what, placed, expected) => {
    // `toEqual` treats an undefined field as absent, so a row names either `top` or `bottom`.
    expect(placed).toEqual(expected);
  });
});
