/*
 * The form for one address, used in two ways. As the step of an order it saves nothing: leaving
 * hands the draft back, and the footer leads to the customer's other addresses. Otherwise the
 * footer saves, and `onSaved` decides by the entry type whether the address goes to this app's
 * order, to the host or just back to the refreshed list. The draft is the one state behind the
 * rows, the country choice and the default switch.
 */
import { useEffect, useLayoutEffect, useRef } from 'react';
import { Keyboard, ScrollView, StyleSheet, View } from 'react-native';
import { closeScreens } from '#/bridge/closeScreens';
import { goBack, smartGoBack } from '#/bridge/nativeHelpers';
import { onceInFront } from '#/bridge/onceInFront';
import { FormRow } from '#/ui/form/FormRow';
import { formStyles } from '#/ui/form/formStyles';
import { TextRow, type TextRowProps } from '#/ui/form/TextRow';
import { CustomBackButton } from '#/ui/header/navigationHeader';
import { ChevronRightIcon } from '#/ui/icons/ChevronRightIcon';
import type { TextInputHandle } from '#/ui/input/TextInput';
import { useScrolledFields } from '#/ui/keyboard/useScrolledFields';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Switch } from '#/ui/Switch';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useDraftStateWithRef } from '#/ui/useDraftStateWithRef';
import { AddressFooterButton } from './AddressFooterButton';
import { type AddressDic, emptyAddress, isDefaultAddress } from './addressDic';
import { onShippingAddressSelected } from './addressService';
import { useAddressHandBack } from './useAddressHandBack';
import { useAddressSave } from './useAddressSave';

interface AddressInsertParams {
  clientID: string | number;
  /**
   * "insert" and "edit" keep a customer's addresses. "sale" and "rnSale" are the address step of an order of the
   * host or of this app, whose "…InsertAddress" forms save a new address and hand it to the order.
   */
  entryType: 'insert' | 'edit' | 'sale' | 'rnSale' | 'saleInsertAddress' | 'rnSaleInsertAddress';
  /**
   * Fills the form; without it the draft starts from `emptyAddress`.
   */
  addressDic?: AddressDic;
  /** Of the list below, for a new address. */
  listed?: AddressDic[];
  lockVersion?: string;
  /**
   * Awaited after a save that returns to the list, and also called when a save has failed.
   */
  refreshList?: () => Promise<void>;
  onSelectAddress?: (address: AddressDic) => void;
  /**
   * An answer of false means that the host must not be given an address any more.
   */
  claimHandBack?: () => boolean;
}

interface Field extends Pick<TextRowProps, 'keyboardType' | 'plainLabel'> {
  /**
   * Restricted to the keys of `emptyAddress`, so a row cannot be bound to a property that the
   * draft does not know.
   */
  name: keyof typeof emptyAddress & string;
  label: string;
}

/**
 * The fields are in screen order; they are split in two because the country row, which is no text
 * field, stands between them.
 */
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
  { name: 'email', label: 'E-mail', plainLabel: true, keyboardType: 'email-address' },
  { name: 'default_courier', label: 'default_deliveryman_name' },
  { name: 'client_number', label: 'shipping_company_guest_number' },
];

/**
 * Adds this screen to the shared parameter types, by which `ScreenProps` knows what the route
 * carries.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    AddressInsert: AddressInsertParams;
  }
}

export function AddressInsert({ navigation, route }: ScreenProps<'AddressInsert'>) {
  const t = useTranslate();
  const { entryType = 'insert', addressDic, listed, lockVersion } = route.params ?? {};
  const { refreshList, onSelectAddress, claimHandBack } = route.params ?? {};
  const clientID = route.params?.clientID ?? '';
  // Decides the footer and hides the default switch, as an order's address is not kept among the
  // customer's here.
  const isOrderStep = entryType === 'sale' || entryType === 'rnSale';
  const [address, changeAddress, latestAddress] = useDraftStateWithRef<AddressDic>(
    addressDic ?? emptyAddress,
  );
  const scrollView = useRef<ScrollView>(null);
  const { frame, scroller, spacer, scroll } = useScrolledFields({ scrollable: scrollView });

  // The screen can stay open while its parameters change; the new address then replaces the draft,
  // edits included.
  useEffect(() => {
    if (addressDic) changeAddress(addressDic);
  }, [addressDic, changeAddress]);

  // There are two claims: this one is made here and passed on to the list in `chooseOther`, while
  // the one from the parameters came from the screen below and is asked after a save.
  const { handBack, claimHandBack: claimOwnHandBack } = useAddressHandBack({
    entryType,
    address: latestAddress,
    navigation,
    onSelectAddress,
  });

  // The draft is handed over before the screen closes. For "sale" the host's page is closed
  // through the bridge, for the rest the app's own navigation goes back.
  const leave = () => {
    handBack();
    if (entryType === 'sale') goBack().catch(() => {});
    else smartGoBack(navigation);
  };
  const title = t(entryType === 'edit' ? 'edit_shipping_address' : 'Shipping address');
  // `leave` is among the dependencies so that the header button does not keep calling the one of
  // an earlier render.
  useLayoutEffect(() => {
    navigation.setOptions({ title, headerLeft: () => <CustomBackButton onPress={leave} /> });
  }, [navigation, title, leave]);

  const { isSaving, pressSave } = useAddressSave({
    clientId: String(clientID),
    listed,
    lockVersion,
    address,
    opened: addressDic,
    isEdit: entryType === 'edit',
    // `isWanted` holds while this screen is still the last route. The order forms need it, as a
    // save may end after the user has left; the other entry types go to the last branch either
    // way.
    async onSaved(saved) {
      // Once the user has gone back meanwhile, the address is the customer's, but no order waits for it.
      const isWanted = navigation.getState().routes.at(-1)?.key === route.key;
      if (isWanted && entryType === 'rnSaleInsertAddress') {
        onSelectAddress?.(saved);
        // With the list and the order's address form below.
        closeScreens(navigation, 3);
      } else if (isWanted && entryType === 'saleInsertAddress') {
        // The host closes the page in front, whichever that is.
        onceInFront(navigation, () => {
          // Only a plain false stops the hand-over; a missing function gives undefined and lets it
          // pass.
          if (claimHandBack?.() === false) return;
          // The address is sent before the page is closed, and a failed closing is ignored because
          // the host has been told by then.
          onShippingAddressSelected({ addressDic: saved });
          goBack().catch(() => {});
        });
      } else {
        // The form stays in front until the list has been reloaded.
        await refreshList?.();
        closeScreens(navigation);
      }
    },
    // Who then leaves and adds it anew must see whether it is there already.
    onFailed: () => refreshList?.(),
  });

  // For "rnSale" the list calls `handBack` with the address picked. For "sale" it tells the host
  // itself and gets just the claim, to ask whether it still may.
  const chooseOther = () =>
    navigation.navigate('AddressList', {
      clientID,
      ...(entryType === 'rnSale'
        ? { entryType, onSelectAddress: handBack }
        : { entryType: 'sale', claimHandBack: claimOwnHandBack }),
    });

  // The keyboard is sent away first, and the country screen opens in the next frame.
  const chooseCountry = () => {
    Keyboard.dismiss();
    requestAnimationFrame(() =>
      navigation.navigate('CountrySelect', {
        // Id and name are set in one change, so the draft cannot show one country and save
        // another.
        onPick: ({ id, name }: { id: string; name: string }) =>
          changeAddress(draft => {
            draft.country_id = id;
            draft.country_name = name;
          }),
      }),
    );
  };

  // `name` ties a row together: it is the React key, the property of the draft and the name under
  // which the row asks to be scrolled into view. A property that the address lacks is shown as an
  // empty text.
  const fieldRow = ({ name, ...field }: Field) => (
    <AddressField
      {...field}
      key={name}
      value={String(address[name] ?? '')}
      onChangeText={text =>
        changeAddress(draft => {
          draft[name] = text;
        })
      }
      scrollRequest={scroll.textField(name, 1)}
    />
  );

  return (
    <View {...frame} style={styles.screen}>
      <ScrollView {...scroller} ref={scrollView}>
        {fieldsAboveCountry.map(fieldRow)}
        <Pressable accessibilityRole="button" onPress={chooseCountry}>
          <FormRow label="countries_and_regions" wideLabel={true} style={styles.row}>
            <Text style={[formStyles.text, formStyles.rightText]}>{address.country_name ?? ''}</Text>
            <ChevronRightIcon />
          </FormRow>
        </Pressable>
        {fieldsBelowCountry.map(fieldRow)}
        {!isOrderStep && (
          <FormRow label="set_as_default_address" wideLabel={true} style={styles.row}>
            <Switch
              checked={isDefaultAddress(address)}
              accessibilityLabel={t('set_as_default_address')}
              onChange={isOn => {
                // The draft keeps the flag as the text "1" or "0", not as a boolean.
                changeAddress(draft => {
                  draft.is_default = isOn ? '1' : '0';
                });
              }}
            />
          </FormRow>
        )}
        <View {...spacer} />
      </ScrollView>
      {isOrderStep ? (
        <AddressFooterButton text={t('choose_other_address')} onPress={chooseOther} />
      ) : (
        <AddressFooterButton text={t('save_shipping_address')} disabled={isSaving} onPress={pressSave} />
      )}
    </View>
  );
}

/** Half the row is its label, which leads to the text, too. */
function AddressField(props: TextRowProps) {
  // Lets a tap on the label focus the text, since the label is not part of the input.
  const input = useRef<TextInputHandle>(null);
  return (
    <TextRow
      {...props}
      ref={input}
      wideLabel={true}
      onLabelPress={() => input.current?.focus()}
      returnKeyType="done"
      rowStyle={styles.row}
      style={formStyles.rightText}
    />
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
  row: { minHeight: 50, paddingHorizontal: 15 },
});
