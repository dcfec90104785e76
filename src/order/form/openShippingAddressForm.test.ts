/*
 * Plays the address page with a fake navigate that answers at once, and checks whether the edit
 * touches formerLogisticsId.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { createBasicOrderDraft } from './basicOrder';
import { openShippingAddressForm } from './openShippingAddressForm';

test.each([
  ['an own courier is kept from a slip in the carrier’s name', { default_courier: 'Anna' }, undefined],
  ['another street says nothing of the courier', { street1: 'Via Roma 1' }, ''],
])('%s', (_, typed, expected) => {
  // formerLogisticsId starts as '' so that a patch setting it to undefined can be told from one
  // that leaves it out.
  const draft: OrderDraft = { ...createBasicOrderDraft(), logisticsId: '5', formerLogisticsId: '' };
  let changed = draft;
  interface Page {
    addressDic: object;
    onSelectAddress: (address: object) => void;
  }
  const navigate = (_route: string, { addressDic, onSelectAddress }: Page) =>
    onSelectAddress({ ...addressDic, ...typed });
  openShippingAddressForm({
    draft,
    navigation: { navigate } as never,
    onDraftChange: patch => {
      changed = { ...draft, ...patch };
    },
  });
  // Makes sure the address arrived in both cases, so the second can't pass merely because nothing
  // happened.
  expect(changed.shippingAddress).not.toEqual(draft.shippingAddress);
  expect(changed.formerLogisticsId).toBe(expected);
});
