/*
 * Compares all texts and placeholders on the screen before and after a type is chosen in the
 * filter: only the chosen field's own may differ.
 */
import { expect, test } from './app';

test('a customer type is chosen in the filter, and no other list opens', async ({ phone }) => {
  const shown = () => phone.views().map(({ text, placeholder }) => text || placeholder);
  phone.open('ClientList');
  await phone.tap('Filter');
  const before = shown();
  await phone.tap('Customer type');
  await phone.tap('Retail');
  expect(shown()).toEqual(before.map(text => (text === 'Customer type' ? 'Retail' : text)));
});
