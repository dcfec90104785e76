/*
 * Checks that numeric ids reach the draft as texts, with the symbol found by currency id and the
 * salesman taken from the profile.
 */
import { type CustomerSelection, customerSelectionPatch } from './customerPatches';

test('a customer whose ids are numbers gives a draft texts', () => {
  const ids = { id: 7, type: 2, currencyId: 3, profile: { employeeId: 15, address: [] } };
  expect(customerSelectionPatch({}, ids as unknown as CustomerSelection)).toMatchObject({
    customerId: '7',
    customerTypeId: '2',
    currencyId: '3',
    currencySymbol: '$',
    salesmanId: '15',
  });
});
