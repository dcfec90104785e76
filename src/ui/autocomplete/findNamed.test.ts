/*
 * Checks which option a typed text selects: exact capitals win, and a text that fits two options
 * alike, or only the start of one, names none.
 */
import { findNamed } from './findNamed';

const options = [
  { id: 1, value: 'Prato' },
  { id: 2, value: 'Prato outlet' },
  { id: 3, value: 'Roma' },
  { id: 4, value: 'ROMA' },
  { id: 5, value: 'Bari' },
  { id: 6, value: 'Bari' },
];

test.each([
  ['Prato', 1],
  [' prato OUTLET ', 2],
  ['ROMA', 4],
  ['roma', undefined],
  ['Bari', undefined],
  ['Prat', undefined],
  ['  ', undefined],
])('the text "%s" names the option %s', async (text, id) => {
  expect((await findNamed(text, async () => options))?.id).toBe(id);
});
