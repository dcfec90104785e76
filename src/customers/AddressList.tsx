/*
 * Lists a customer's addresses, either to manage them or to choose one for an order.
 * `useAddresses` holds the data and changes it; this screen connects it to the cards, the form and
 * the question before deleting. A choice goes to this app's order through `onSelectAddress` or to
 * the host through `onShippingAddressSelected`. The form gets `refreshList`, so that the list
 * below is up to date when it closes.
 */
import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { useRef } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { closeScreens } from '#/bridge/closeScreens';
import { goBack } from '#/bridge/nativeHelpers';
import { useQuestion } from '#/ui/dialog/useQuestion';
import { NetworkRetryFill } from '#/ui/fill/NetworkRetryFill';
import { useTranslate } from '#/ui/language/useTranslate';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { AddressCard } from './AddressCard';
import { AddressFooterButton } from './AddressFooterButton';
import type { AddressDic } from './addressDic';
import { onShippingAddressSelected } from './addressService';
import { useAddresses } from './useAddresses';

interface AddressListParams {
  clientID: string | number;
  /** Choosing for an order of this app, or for one that the host drives; else the addresses are managed. */
  entryType?: 'rnSale' | 'sale';
  /**
   * Used by the "rnSale" form; the "sale" form reports to the host instead.
   */
  onSelectAddress?: (address: AddressDic) => void;
  /** Of the "sale" form below: whether the host may still get an address. */
  claimHandBack?: () => boolean;
}

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    AddressList: AddressListParams;
  }
}

export function AddressList({ navigation, route }: ScreenProps<'AddressList'>) {
  const { entryType, onSelectAddress, claimHandBack } = route.params ?? {};
  // The parameters may be missing altogether, hence the empty id here and the empty object above.
  const clientID = route.params?.clientID ?? '';
  const isChoosing = entryType === 'rnSale' || entryType === 'sale';
  const t = useTranslate();
  const listView = useRef<FlashListRef<AddressDic>>(null);
  const { addresses, isLoading, errorText, load, setDefault, remove, heldLockVersion } = useAddresses(
    String(clientID),
  );
  const { ask, question } = useQuestion();

  // The reload is silent because the list has to stay mounted: the loading branch below replaces
  // it with a spinner, and nothing would be left to scroll.
  const refreshList = async () => {
    await load({ silent: true });
    // The form above waits for it: a list that jumps after the form has gone would be seen.
    await new Promise<void>(resolve => runAfterStableLayout(resolve));
    // The list view is missing while an error text is shown, hence the optional call.
    listView.current?.scrollToOffset({ offset: 0, animated: false });
  };

  // Does nothing when addresses are managed; the cards then offer no picking.
  const pick = (address: AddressDic) => {
    if (entryType === 'rnSale') {
      onSelectAddress?.(address);
      // With the form below.
      closeScreens(navigation, 2);
    } else if (entryType === 'sale') {
      // The page takes taps until the host has closed it.
      if (claimHandBack?.() === false) return;
      // The host gets the address first and is then asked to close the page.
      onShippingAddressSelected({ addressDic: address });
      goBack().catch(() => {});
    }
  };

  // Also while choosing this opens the plain "edit" form, so a corrected address returns to the
  // list and still has to be picked. The lock version is read at the tap, not when the card was
  // drawn.
  const edit = (address: AddressDic) =>
    navigation.navigate('AddressInsert', {
      entryType: 'edit',
      clientID,
      addressDic: address,
      lockVersion: heldLockVersion(),
      refreshList,
    });

  // "rnSale" becomes "rnSaleInsertAddress" and "sale" becomes "saleInsertAddress". The matching
  // callback goes along, so a new address reaches the order from the form without a further tap in
  // this list.
  const add = () =>
    navigation.navigate('AddressInsert', {
      entryType: isChoosing ? `${entryType}InsertAddress` : 'insert',
      clientID,
      listed: addresses,
      lockVersion: heldLockVersion(),
      refreshList,
      ...(entryType === 'rnSale' && { onSelectAddress }),
      ...(entryType === 'sale' && { claimHandBack }),
    });

  // `remove` is passed on as a callback, to run on the answer and not on the tap.
  const askToDelete = (address: AddressDic) => ask(t('sure_to_delete_address'), () => remove(address));

  // The early return stands below the hooks, which React needs called in the same order in every
  // render.
  if (isLoading) {
    return (
      <View style={styles.middle}>
        <ActivityIndicator size="large" color={normalColors.themePrimary} />
      </View>
    );
  }
  const list = (
    <>
      <FlashList
        ref={listView}
        data={addresses}
        keyExtractor={address => String(address.id)}
        renderItem={({ item }) => (
          <AddressCard
            address={item}
            isChoosing={isChoosing}
            onPick={pick}
            onEdit={edit}
            onSetDefault={setDefault}
            onDelete={askToDelete}
          />
        )}
        ListEmptyComponent={<Text style={styles.empty}>{t('no_shipping_address')}</Text>}
      />
      <AddressFooterButton text={t('add_shipping_address')} onPress={add} />
    </>
  );
  // An error takes the place of the list and of the add button until a retry succeeds. `question`
  // stands outside this choice, so an open one does not vanish when the two change places.
  return (
    <View style={styles.screen}>
      {errorText === '' ? list : <NetworkRetryFill text={errorText} onRetry={() => load()} />}
      {question}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.pageBg },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: normalColors.white },
  empty: { paddingTop: 40, fontSize: 15, textAlign: 'center', color: normalColors.grayText },
});
