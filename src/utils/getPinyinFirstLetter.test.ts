/*
 * Checks that the first character alone decides: "10号" and a leading space give "#", whatever
 * follows, while a blank text gives nothing.
 */
import { getPinyinFirstLetter } from './getPinyinFirstLetter';

test.each([
  ['Hello', 'H'],
  ['épaule', '#'],
  ['红色', 'H'],
  // Readings, not places in a character set.
  ['黛蓝', 'D'],
  ['鑫源', 'X'],
  ['一', 'Y'],
  ['龢', 'H'],
  ['10号', '#'],
  ['（新）', '#'],
  [' 红', '#'],
  ['😀', '#'],
  ['  ', ''],
  [null, ''],
])('%s is looked up under "%s"', (text, letter) => {
  expect(getPinyinFirstLetter(text)).toBe(letter);
});
