/*
 * Checks `placeInLayer` with fixed numbers: first the vertical place with and without a keyboard,
 * then the horizontal place at the layer's edges.
 */
import { type PlaceBeside, placeInLayer } from './placeBeside';

const layer = { width: 360, height: 640, top: 24, coveredBelow: 0 };
/**
 * A panel may end at 640 - 260 - 8 = 372 here, which leaves 372 - 145 = 227 below a start at 145.
 */
const keyboard = { ...layer, coveredBelow: 260 };
const field = (y: number, x = 100) => ({ x, y, width: 150, height: 40 });
const list: PlaceBeside = { top: 45, left: 0, width: 180, maxHeight: 320 };

test.each([
  ['below its field', list, field(100), layer, { top: 145, maxHeight: 320 }],
  ['no lower than the keyboard', list, field(100), keyboard, { top: 145, maxHeight: 227 }],
  [
    'above where it asks for that',
    { ...list, bottom: 45 },
    field(400),
    layer,
    { bottom: 245, maxHeight: 320 },
  ],
  ['above where there is more room', { ...list, neededRoom: 120 }, field(250), keyboard, { bottom: 395 }],
  ['below a field that its form still brings up', list, field(300), keyboard, { top: 345, maxHeight: 80 }],
  [
    'above the keyboard that covers its field',
    { ...list, neededRoom: 120 },
    field(500),
    keyboard,
    { bottom: 268 },
  ],
])('a panel stands %s', (_where, place, view, seen, placed) => {
  // Compares just the named fields, so a row can leave out those it isn't about.
  expect(placeInLayer(place, view, seen)).toMatchObject(placed);
});

// The first panel asks for x 200 but is 180 wide, so it starts at 360 - 8 - 180 = 172. The others
// have no width and keep at least 120, hence 232.
test.each([
  ['a field at the right edge', list, field(100, 200), { left: 172, width: 180 }],
  [
    'a button at the left edge, whose menu ends with it',
    { right: 0 },
    field(100, -60),
    { right: 232, maxWidth: 120 },
  ],
  ['a button whose menu has no room beside it', { left: 155 }, field(100, 200), { left: 232, maxWidth: 120 }],
])('the panel of %s keeps to the screen', (_what, place, view, placed) => {
  expect(placeInLayer(place, view, layer)).toMatchObject(placed);
});
