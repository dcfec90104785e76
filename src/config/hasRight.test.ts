/*
 * Checks rights given as a list, a text or "all", and that "updateMark" does not pass for
 * "update".
 */
import { hasRight } from './hasRight';

test.each([
  [['insert', 'update'], true],
  ['delete, update', true],
  ['all', true],
  [['updateMark'], false],
  ['updateMark', false],
  [undefined, false],
])('rights written as %j allow an update: %s', (granted, allowed) => {
  expect(hasRight({ ReturnSaleOrder: granted }, 'ReturnSaleOrder', 'update')).toBe(allowed);
});
