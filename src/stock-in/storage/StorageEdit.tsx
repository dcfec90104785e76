/*
 * Shows one stock-in as a scrolling form: its fields on top, its lines grouped below them, and the
 * totals at the foot. The form and its loading state live in useStorageEditForm; the fields, the
 * product picker and the supplier popup hand their changes back to it. A save looks up typed
 * names, checks the form, waits for the prices and only then sends. After it, the user goes back
 * or begins another order.
 */
import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { useLayoutEffect, useRef, useState } from 'react';
import { Alert, Keyboard, StyleSheet, View } from 'react-native';
import { smartGoBack } from '#/bridge/nativeHelpers';
import { onceInFront } from '#/bridge/onceInFront';
import { copyStockAnew } from '#/data/copyStockAnew';
import { firstText } from '#/data/serverValues';
import type { SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import { useSave } from '#/network/useSave';
import { tellOpener } from '#/order/saved/tellOpener';
import { Button } from '#/ui/Button';
import { DateTimePickerPopup } from '#/ui/date/DateTimePickerPopup';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { HeaderNextButton } from '#/ui/header/HeaderNextButton';
import { useScrolledFields } from '#/ui/keyboard/useScrolledFields';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { StockInSupplierSelectionPopup } from '../StockInSupplierSelectionPopup';
import { createStorageSave } from './createStorageSave';
import { StorageEditFields } from './StorageEditFields';
import { StorageEditRowView } from './StorageEditRowView';
import { StorageProductPicker } from './StorageProductPicker';
import { storageEditIssue } from './storageEditForm';
import { type StorageEditRow, storageEditRows, storageEditSummary, supplierKey } from './storageEditGroups';
import { lineSupplierOf, priceOnPhone } from './storageSuppliers';
import { useStorageEditForm } from './useStorageEditForm';
import { withNamedOptions } from './withNamedOptions';

interface StorageEditParams {
  /** "edit" without it where an order is given; all others begin a new one. */
  mode?: 'add' | 'edit' | 'view';
  id?: string | number;
  storageId?: string | number;
  /** After each save. */
  onRefresh?: () => void;
}

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    StorageEdit: StorageEditParams | undefined;
  }
}

type Props = ScreenProps<'StorageEdit'>;

/** One stock-in on a single page, without tags. */
export function StorageEdit(props: Props) {
  const { mode, id, storageId } = props.route.params ?? {};
  // Either parameter may name the order, and id goes before storageId. Where both are empty and no
  // mode is given, the form adds.
  const orderId = firstText(id, storageId);
  // Counts the orders begun on this page. It is part of the form's key, so raising it mounts a new
  // form, and no state of the former order is left, its save function included.
  const [orders, setOrders] = useState(0);
  return (
    <StorageForm
      key={`${mode} ${orderId} ${orders}`}
      {...props}
      mode={mode ?? (orderId === '' ? 'add' : 'edit')}
      orderId={orderId}
      onNext={() => setOrders(orders + 1)}
    />
  );
}

interface FormProps extends Props {
  /**
   * Settled by StorageEdit, so it is never absent here.
   */
  mode: NonNullable<StorageEditParams['mode']>;
  orderId: string;
  /** Begins another new order in place of this one. */
  onNext: () => void;
}

function StorageForm({ navigation, route, mode, orderId, onNext }: FormProps) {
  const onRefresh = route.params?.onRefresh;
  const isEdit = mode === 'edit';
  // The hook gets an empty id unless the mode is 'edit', even where the route carries one.
  const { form, loading, load, priced, change, changeProducts } = useStorageEditForm(isEdit ? orderId : '');
  // Made once for each mounted form by the lazy initialiser, so all renders and repeated attempts
  // use the same function.
  const [save] = useState(() => createStorageSave(isEdit));
  const [isPickingDate, setPickingDate] = useState(false);
  const [isPickingProduct, setPickingProduct] = useState(false);
  /** The group of lines whose supplier is being chosen. */
  const [supplierless, setSupplierless] = useState<string>();
  const list = useRef<FlashListRef<StorageEditRow>>(null);
  const { frame, scroller, spacer, scroll } = useScrolledFields({
    scrollable: list,
    isPicking: isPickingDate,
  });

  const { isSaving, pressSave } = useSave({
    async send() {
      // Names typed without a choice get their ids first, as the check below must judge the form
      // that would be sent.
      const named = await withNamedOptions(form);
      const issue = storageEditIssue(named);
      // Only a form without an issue waits for its prices. The products are taken from priced()
      // and the other fields from named, so both the awaited prices and the ids just looked up are
      // sent.
      if (issue === undefined) return save({ ...named, products: (await priced()).products });
      Alert.alert('提示', issue);
      // Nothing was sent, so there is no answer to hand on.
      return null;
    },
    onSaved(answer) {
      // Neither this nor the opener's refresh is awaited, so the message need not wait for them.
      void copyStockAnew('StorageEdit');
      void tellOpener(onRefresh);
      // The message shows the number from the server's answer, or the form's own where the answer
      // has none.
      onceInFront(navigation, () =>
        Alert.alert('保存成功', firstText(answer.instock_no, form.instockNo), [
          { text: '返回列表', onPress: () => smartGoBack(navigation) },
          {
            text: '继续新增',
            // After an addition, a new key is enough to begin again. After an edit the route still
            // holds the order's id, so the screen itself is replaced by one in add mode, which
            // keeps the opener's callback.
            onPress: () =>
              mode === 'add' ? onNext() : navigation.replace('StorageEdit', { mode: 'add', onRefresh }),
          },
        ]),
      );
    },
  });
  const isReady = loading === 'ready';
  // The header's button depends on state kept here, so the options are set again when that
  // changes. Saving is off until the form is ready and while a save is running.
  useLayoutEffect(() => {
    navigation.setOptions({
      title: isEdit ? '编辑入库单' : '新入库',
      headerRight: () => (
        <HeaderNextButton label="保存" disabled={isSaving || !isReady} onPress={pressSave} />
      ),
    });
  }, [navigation, isEdit, isSaving, isReady, pressSave]);

  // Gives the chosen supplier to the lines of the group whose heading was pressed.
  async function chooseSupplier(candidate: SupplierCandidate): Promise<void> {
    // Closes the popup before the supplier is looked up. The lines can still be matched below, as
    // this call keeps the supplierless of the render it began in.
    setSupplierless(undefined);
    const supplier = await lineSupplierOf(candidate);
    // Passed as a function, so that it works on the lines it is given after the wait and not on
    // those of the render before it.
    changeProducts(lines =>
      lines.map(line => {
        if (supplierKey(line) !== supplierless) return line;
        // A price still awaited is worked out again for the new supplier; one already settled
        // stays as it is.
        const price = line.isPriceAwaited ? priceOnPhone(line.price, supplier) : line.price;
        return { ...line, ...supplier, price };
      }),
    );
  }

  // Worked out from the lines at each render, so the foot cannot lag behind the list.
  const summary = storageEditSummary(form.products);
  return (
    <View style={styles.page}>
      <View {...frame}>
        <FlashList
          {...scroller}
          ref={list}
          data={storageEditRows(form.products)}
          keyExtractor={({ key }) => key}
          getItemType={({ type }) => type}
          renderItem={({ item }) => <StorageEditRowView row={item} onChooseSupplier={setSupplierless} />}
          maintainVisibleContentPosition={{ disabled: true }}
          ListHeaderComponent={
            <>
              <StorageEditFields
                form={form}
                change={change}
                scroll={scroll}
                isEdit={isEdit}
                onPickDate={() => setPickingDate(true)}
              />
              <Button
                text="添加产品"
                outlined={true}
                onPress={() => {
                  // A field in the list's header may have the focus, and its keyboard should not
                  // stay up with the picker.
                  Keyboard.dismiss();
                  setPickingProduct(true);
                }}
                style={styles.add}
              />
            </>
          }
          ListEmptyComponent={<Text style={styles.empty}>暂无产品</Text>}
          ListFooterComponent={<View {...spacer} />}
        />
      </View>
      <View style={styles.summary}>
        <Text style={styles.summaryText}>产品 {summary.products}</Text>
        <Text style={styles.summaryText}>数量 {summary.quantity}</Text>
        <Text style={styles.summaryText}>金额 {summary.amount}</Text>
      </View>
      <LoadingOverlay visible={loading === 'loading'} />
      {typeof loading === 'object' && (
        <LoadingOverlay visible={true} errorText={loading.failure} onRefresh={load} />
      )}

      <DateTimePickerPopup
        visible={isPickingDate}
        initialDate={form.realArriveDate}
        canCancel={true}
        onConfirm={realArriveDate => change({ realArriveDate })}
        onClose={() => setPickingDate(false)}
      />
      <StorageProductPicker
        visible={isPickingProduct}
        products={form.products}
        onClose={() => setPickingProduct(false)}
        onConfirm={(productId, lines) =>
          changeProducts(current => [...current.filter(({ product }) => product.id !== productId), ...lines])
        }
      />
      <StockInSupplierSelectionPopup
        visible={supplierless !== undefined}
        onClose={() => setSupplierless(undefined)}
        onSelect={chooseSupplier}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: normalColors.white },
  add: { margin: 12 },
  empty: { padding: 24, fontSize: 15, textAlign: 'center', color: normalColors.grayText },
  summary: {
    height: 52,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 16,
    backgroundColor: normalColors.themePrimary,
  },
  summaryText: { fontSize: 15, color: normalColors.white },
});
