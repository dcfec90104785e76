import { useEffect, useLayoutEffect, useRef } from 'react';
import { Keyboard, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { closeScreens } from '#/bridge/closeScreens';
import { goBack, smartGoBack } from '#/bridge/nativeHelpers';
import { CustomBackButton } from '#/ui/header/navigationHeader';
import { ChevronRightIcon } from '#/ui/icons/ChevronRightIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Switch } from '#/ui/Switch';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useDraftStateWithRef } from '#/ui/useDraftStateWithRef';
import { AddressFooterButton } from './AddressFooterButton';
import { type AddressDic, emptyAddress, isDefaultAddress } from './addressDic';
import { onShippingAddressSelected } from './addressService';
import { SingleField, type SingleFieldProps, singleFieldStyles } from './SingleField';
import { useAddressHandBack } from './useAddressHandBack';
import { useAddressSave } from './useAddressSave';
import { useVisibleFieldRow } from './useVisibleFieldRow';

interface AddressInsertParams {
  clientID: string | number;
  /**
   * "insert" and "edit" keep a customer's addresses. "sale" and "rnSale" are the address step of an order of the
   * host or of this app, whose "…InsertAddress" forms save a new address and hand it to the order.
   */
  entryType: 'insert' | 'edit' | 'sale' | 'rnSale' | 'saleInsertAddress' | 'rnSaleInsertAddress';
  addressDic?: AddressDic;
  lockVersion?: string;
  refreshList?: () => Promise<void>;
  onSelectAddress?: (address: AddressDic) => void;
  claimHandBack?: () => boolean;
}

interface Field extends Pick<SingleFieldProps, 'keyboardType'> {
  name: keyof typeof emptyAddress & string;
  label: string;
}

const fieldsAboveCountry: Field[] = [
  { name: 'contact', label: 'Contacts' },
  { name: 'street1', label: 'Street one' },
  { name: 'street2', label: 'Street two' },
  { name: 'post_code', label: 'Zip code', keyboardType: 'number-pad' },
  { name: 'provinces', label: 'Province' },
  { name: 'city', label: 'city2' },
];
const fieldsBelowCountry: Field[] = [
  { name: 'mobile', label: 'Mobilephone', keyboardType: 'phone-pad' },
  { name: 'phone', label: 'Phone number', keyboardType: 'phone-pad' },
  { name: 'email', label: 'E-mail', keyboardType: 'email-address' },
  { name: 'default_courier', label: 'default_deliveryman_name' },
  { name: 'client_number', label: 'shipping_company_guest_number' },
];

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    AddressInsert: AddressInsertParams;
  }
}

export function AddressInsert({ navigation, route }: ScreenProps<'AddressInsert'>) {
  const t = useTranslate();
  const { entryType = 'insert', addressDic, lockVersion } = route.params ?? {};
  const { refreshList, onSelectAddress, claimHandBack } = route.params ?? {};
  const clientID = route.params?.clientID ?? '';
  const isOrderStep = entryType === 'sale' || entryType === 'rnSale';
  const [address, changeAddress, latestAddress] = useDraftStateWithRef<AddressDic>(
    addressDic ?? emptyAddress,
  );
  const scrollView = useRef<ScrollView>(null);
  const { keyboardHeight, followOffset, focusRow } = useVisibleFieldRow(scrollView);

  useEffect(() => {
    if (addressDic) changeAddress(addressDic);
  }, [addressDic, changeAddress]);

  const { handBack, claimHandBack: claimOwnHandBack } = useAddressHandBack({
    entryType,
    address: latestAddress,
    navigation,
    onSelectAddress,
  });

  const leave = () => {
    handBack();
    if (entryType === 'sale') goBack().catch(() => {});
    else smartGoBack(navigation);
  };
  const title = t(entryType === 'edit' ? 'edit_shipping_address' : 'Shipping address');
  useLayoutEffect(() => {
    navigation.setOptions({ title, headerLeft: () => <CustomBackButton onPress={leave} /> });
  }, [navigation, title, leave]);

  const { isSaving, pressSave } = useAddressSave({
    clientId: String(clientID),
    lockVersion,
    address,
    opened: addressDic,
    isEdit: entryType === 'edit',
    async onSaved(saved) {
      // Once the user has gone back meanwhile, the address is the customer's, but no order waits for it.
      const isWanted = navigation.isFocused();
      if (isWanted && entryType === 'rnSaleInsertAddress') {
        onSelectAddress?.(saved);
        // With the list and the order's address form below.
        closeScreens(navigation, 3);
      } else if (isWanted && entryType === 'saleInsertAddress') {
        if (claimHandBack?.() === false) return;
        onShippingAddressSelected({ addressDic: saved });
        goBack().catch(() => {});
      } else {
        await refreshList?.();
        closeScreens(navigation);
      }
    },
    // Who then leaves and adds it anew must see whether it is there already.
    onFailed: () => void refreshList?.(),
  });

  const chooseOther = () =>
    navigation.navigate('AddressList', {
      clientID,
      ...(entryType === 'rnSale'
        ? { entryType, onSelectAddress: handBack }
        : { entryType: 'sale', claimHandBack: claimOwnHandBack }),
    });

  const chooseCountry = () => {
    Keyboard.dismiss();
    requestAnimationFrame(() =>
      navigation.navigate('CountrySelect', {
        onPick: ({ id, name }: { id: string; name: string }) =>
          changeAddress(draft => {
            draft.country_id = id;
            draft.country_name = name;
          }),
      }),
    );
  };

  const fieldRow = ({ name, label, keyboardType }: Field) => (
    <SingleField
      key={name}
      label={label === 'E-mail' ? label : t(label)}
      value={String(address[name] ?? '')}
      keyboardType={keyboardType}
      onChange={text =>
        changeAddress(draft => {
          draft[name] = text;
        })
      }
      onFocus={focusRow}
    />
  );

  return (
    <View style={styles.screen}>
      <ScrollView
        ref={scrollView}
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={16}
        onScroll={event => followOffset(event.nativeEvent.contentOffset.y)}
      >
        {fieldsAboveCountry.map(fieldRow)}
        <Pressable accessibilityRole="button" onPress={chooseCountry} style={singleFieldStyles.row}>
          <Text style={singleFieldStyles.label}>{t('countries_and_regions')}</Text>
          <Text style={styles.country}>{address.country_name ?? ''}</Text>
          <ChevronRightIcon />
        </Pressable>
        {fieldsBelowCountry.map(fieldRow)}
        {!isOrderStep && (
          <View style={singleFieldStyles.row}>
            <Text style={singleFieldStyles.label}>{t('set_as_default_address')}</Text>
            <View style={styles.switch}>
              <Switch
                checked={isDefaultAddress(address)}
                accessibilityLabel={t('set_as_default_address')}
                onChange={isOn => {
                  changeAddress(draft => {
                    draft.is_default = isOn ? '1' : '0';
                  });
                }}
              />
            </View>
          </View>
        )}
        {keyboardHeight > 0 && <View style={{ height: keyboardHeight }} />}
      </ScrollView>
      {isOrderStep ? (
        <AddressFooterButton text={t('choose_other_address')} onPress={chooseOther} />
      ) : (
        <AddressFooterButton text={t('save_shipping_address')} disabled={isSaving} onPress={pressSave} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
  country: { flex: 1, fontSize: 15, textAlign: 'right', color: normalColors.emphasis },
  switch: { flex: 1, alignItems: 'flex-end' },
});
