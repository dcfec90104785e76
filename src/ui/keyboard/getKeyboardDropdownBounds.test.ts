/*
 * Checks the side, height and offset chosen for a dropdown near a toolbar.
 */
import { getKeyboardDropdownBounds } from './getKeyboardDropdownBounds';

test.each([
  ['above, where it has more room', 500, { opensAbove: true, maxHeight: 320, offsetAbove: 45 }],
  ['below, where it fits', 100, { opensAbove: false, maxHeight: 320 }],
  ['below, cut to the larger room', 300, { opensAbove: false, maxHeight: 255 }],
  ['above the toolbar that hides its field', 650, { opensAbove: true, maxHeight: 320, offsetAbove: 90 }],
])('a dropdown opens %s', (_where, fieldTop, expected) => {
  // For the field at 300, 600 - 340 - 5 = 255 below beats 295 - 68 = 227 above.
  expect(getKeyboardDropdownBounds(fieldTop, 40, 68, 600, 320, 5)).toMatchObject(expected);
});

test('without room on either side the dropdown has no height, never a negative one', () => {
  // The room is -3 above and -15 below, which the clamp turns into 0.
  expect(getKeyboardDropdownBounds(70, 40, 68, 100, 320, 5).maxHeight).toBe(0);
});
