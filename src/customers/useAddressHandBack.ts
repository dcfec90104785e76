import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { subscribeAppNativeEvent } from '#/bridge/appChannels';
import { goBack } from '#/bridge/nativeHelpers';
import type { ScreenProps } from '#/ui/ScreenProps';
import type { AddressDic } from './addressDic';
import { onShippingAddressSelected } from './addressService';

interface Options {
  entryType?: string;
  address: RefObject<AddressDic>;
  navigation: ScreenProps['navigation'];
  onSelectAddress?: (address: AddressDic) => void;
}

/**
 * In a sale the form's address goes back to the order on every way out, and at most once: the order must not get
 * the form's address after one that was chosen meanwhile.
 */
export function useAddressHandBack({ entryType, address, navigation, onSelectAddress }: Options) {
  const hasHandedBack = useRef(false);

  function handBack(chosen?: AddressDic): boolean {
    if (hasHandedBack.current || (entryType !== 'sale' && entryType !== 'rnSale')) return false;
    hasHandedBack.current = true;
    const addressDic = chosen ?? address.current;
    if (entryType === 'sale') onShippingAddressSelected({ addressDic });
    else onSelectAddress?.(addressDic);
    return true;
  }

  const handBackNow = useEffectEvent(handBack);
  useEffect(() => {
    if (entryType === 'rnSale') return navigation.addListener('beforeRemove', () => void handBackNow());
    if (entryType === 'sale') {
      return subscribeAppNativeEvent('AppShippingAddressBackRequested', () => {
        // Another order's form lies over this one.
        if (navigation.getParent()?.isFocused() === false) return;
        if (handBackNow()) goBack().catch(() => {});
      });
    }
  }, [entryType, navigation]);

  return {
    handBack,
    /** For a screen above that has an address for the host: false when the order has got one already. */
    claimHandBack(): boolean {
      const isFirst = !hasHandedBack.current;
      hasHandedBack.current = true;
      return isFirst;
    },
  };
}
