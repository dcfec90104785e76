/*
 * Hands the order's address to the address page in that page's field names and turns the answer
 * back into a draft patch. The draft isn't changed here; the result goes out through
 * onDraftChange.
 */
import type { OrderMoreFieldPressContext } from '#/order/draft/orderMoreForm';
import { shippingAddressFromAddressItem } from '#/order/lines/shippingAddress';
import { trimmedText } from '#/utils/textOf';

/** Opens the customers' address page for the order's own address. */
export function openShippingAddressForm({
  draft,
  navigation,
  onDraftChange,
}: Pick<OrderMoreFieldPressContext, 'draft' | 'navigation' | 'onDraftChange'>): void {
  // Held from the moment of opening: the answer is compared with what the page was given.
  const address = draft.shippingAddress;
  // Without a navigation nothing opens and no patch follows.
  navigation?.navigate('AddressInsert', {
    entryType: 'rnSale',
    clientID: draft.customerId,
    addressDic: {
      id: '',
      contact: address.receiverName,
      street1: address.street1,
      street2: address.street2,
      post_code: address.postalCode,
      provinces: address.provinceName,
      city: address.cityName,
      country_name: address.countryName,
      country_id: trimmedText(address.countryId),
      email: address.email,
      phone: address.phone,
      mobile: address.mobile,
      default_courier: address.defaultCourier,
      client_number: address.clientNumber,
      is_default: '0',
    },
    onSelectAddress(chosen) {
      const shippingAddress = shippingAddressFromAddressItem({ ...chosen });
      const { defaultCourier, clientNumber } = shippingAddress;
      // A change in either field counts. Going from '' to 'Anna' is the user's own courier; a new
      // street alone isn't.
      const isOwnCourier = defaultCourier !== address.defaultCourier || clientNumber !== address.clientNumber;
      // formerLogisticsId is present with the value undefined, so spreading the patch over a draft
      // clears it. Otherwise the key is absent and the draft keeps its value.
      onDraftChange?.({
        shippingAddress,
        // The carrier, chosen again after a slip in its name, leaves the user's courier alone.
        ...(isOwnCourier && draft.logisticsId !== '' && { formerLogisticsId: undefined }),
      });
    },
  });
}
