/*
 * Holds the state of a new stock-in made from a supplier's scanned order, and ties its fields,
 * goods, editor and saving together. The draft is built once from the route's params; afterwards
 * fields change it through `change`, and corrected links through `changeRows`, which rebuilds its
 * goods. What is shown and what is saved both pass through withOnlyCurrencies, so the draft itself
 * may lack what that fills in. Saving first waits for the editor and for running name lookups,
 * then reads the latest draft. A successful save is followed by a sheet that offers the next step.
 */
import { startTransition, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { noDataPicture } from '#/assets/appPictures';
import type { AssociationRow } from '#/import-association/AssociationRow';
import { getInstockModeConfig } from '#/instock-lookups/instockModes';
import { orderChoicesMade } from '#/order/form/orderChoices';
import { useAppStore } from '#/store/useAppStore';
import { DateTimePickerPopup } from '#/ui/date/DateTimePickerPopup';
import { userDateFormat } from '#/ui/date/userDateFormat';
import { EmptyFill } from '#/ui/fill/EmptyFill';
import { HeaderNextButton } from '#/ui/header/HeaderNextButton';
import { CustomBackButton } from '#/ui/header/navigationHeader';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation, ScreenProps } from '#/ui/ScreenProps';
import type { MoreActionSheetHandle } from '#/ui/sheet/MoreActionSheet';
import { normalColors } from '#/ui/theme';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { useSameFunction } from '#/utils/useSameFunction';
import { notifyAssociationRowsChange } from '../associationRowsChange';
import { handleInstockBack } from '../handleInstockBack';
import type { MappedOrderParams } from '../nextScanStep';
import { useLatestState } from '../useLatestState';
import { AssociationEditor, type AssociationEditorHandle } from './AssociationEditor';
import { GoodsList } from './GoodsList';
import { goodsCurrency, withOnlyCurrencies } from './instockCurrencies';
import { buildInstockDraft, buildInstockGroups, type InstockDraft } from './instockDraft';
import { NewInstockFields } from './NewInstockFields';
import {
  currencyIds,
  defaultWarehouseId,
  headerFlags,
  resolveStorageFormat,
  warehouseAccess,
} from './newInstockSettings';
import { SaveSuccessPopup } from './SaveSuccessPopup';
import { SummaryBar } from './SummaryBar';
import { useCurrencies } from './useCurrencies';
import { useDefaultWarehouse } from './useDefaultWarehouse';
import { useInstockSave } from './useInstockSave';

interface NewInstockParams extends MappedOrderParams {
  /** Of the association screen below, which learns what is corrected here. */
  associationRowsChangeKey?: string;
}

/**
 * Adds this route to the app's shared list of params; ScreenProps<'NewInstock'> below takes its
 * type from here.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    NewInstock: NewInstockParams;
  }
}

/** Takes in the goods of a supplier's scanned order. */
export function NewInstock({ navigation, route }: ScreenProps<'NewInstock'>) {
  const t = useTranslate();
  // The params themselves may be absent, hence the empty object: taking fields out of undefined
  // would throw before the check below.
  const { supplier, saleOrder, associationRows, ...params } = route.params ?? {};
  // The host may start any screen.
  if (!supplier || !saleOrder) return <EmptyFill image={noDataPicture} text={t('no_data')} />;
  return (
    <NewInstockForm
      navigation={navigation}
      // The host writes null for what it doesn't have.
      params={{ ...params, supplier, saleOrder, associationRows: associationRows ?? [] }}
    />
  );
}

/** More than a screen holds. */
const FIRST_PRODUCTS = 8;

interface FormProps {
  navigation: AppNavigation;
  params: NewInstockParams;
}

/**
 * Apart from NewInstock because hooks may not follow an early return, and because the first draft
 * can't be built without a supplier and an order.
 */
function NewInstockForm({ navigation, params }: FormProps) {
  const { supplier, saleOrder, factoryClassId, backRoute, associationRowsChangeKey } = params;
  const t = useTranslate();
  const configuration = useAppStore(state => state.fixConfiguration);
  const mode = getInstockModeConfig(factoryClassId, configuration);
  const flags = headerFlags(configuration, factoryClassId, params);
  const access = warehouseAccess(configuration);

  // The function builds the draft for the first render. Later params don't rebuild it, so what the
  // user typed isn't overwritten.
  const [draft, setDraft, latestDraft] = useLatestState<InstockDraft>(() =>
    buildInstockDraft(params, userDateFormat(configuration), mode.getDefaultWarehouse(saleOrder)),
  );
  const [rows, setRows, latestRows] = useLatestState(() => params.associationRows);
  // Merges into the latest draft, not into that of this render. A callback may come from an older
  // render, such as the end of a name lookup, and would otherwise put back old values in the
  // fields it doesn't touch.
  const change = (changes: Partial<InstockDraft>) => setDraft({ ...latestDraft.current, ...changes });
  // Keeps three things in step: the rows that the editor shows, the goods in the draft that are
  // made from them, and the association screen below. Setting the rows alone would leave the list
  // and the saved goods with the old links.
  function changeRows(associationRows: readonly AssociationRow[]) {
    setRows(associationRows);
    change({ detailRows: buildInstockGroups({ saleOrder, associationRows }) });
    notifyAssociationRowsChange(associationRowsChangeKey, associationRows);
  }

  const goodsIds = currencyIds(configuration, 'factory_currency');
  const freightIds = currencyIds(configuration, 'logistics_currency');
  // The draft's own currency is asked for as well, since it may be in neither configured list.
  const known = useCurrencies([...goodsIds, ...freightIds, draft.currencyId]);
  // A currency that is in both lists is offered in both places. The draft's own one, when in
  // neither, stays in `known` for goodsCurrency but can't be chosen.
  const currencies = {
    goods: known.filter(({ id }) => goodsIds.includes(id)),
    freight: known.filter(({ id }) => freightIds.includes(id)),
  };
  // Worked out at each render and not written back to the draft. The saving below does the same
  // with the draft of its own moment.
  const completed = withOnlyCurrencies(draft, currencies, flags);
  const currency = goodsCurrency(completed, known);

  const [isTypingWarehouse, setTypingWarehouse] = useState(false);
  // Looks for a warehouse to fill in while one is required and comes from the 'warehouse' source.
  // It holds back while the user is in the warehouse field, or has typed a name that isn't found
  // yet, so that the default doesn't replace what was typed. The id is the first that isn't empty:
  // the draft's, the order's, then the configured one.
  useDefaultWarehouse({
    ...access,
    isWanted:
      flags.requireWarehouse &&
      mode.warehouseAutocompleteDataSource === 'warehouse' &&
      !isTypingWarehouse &&
      !draft.isWarehouseUnknown,
    warehouseId: draft.warehouseId || saleOrder.warehouseId || defaultWarehouseId(configuration),
    // Id and name are set together, as the field shows the name while the id is what identifies
    // the warehouse.
    onFound: ({ id, name }) => change({ warehouseId: id, warehouseName: name }),
  });

  const editor = useRef<AssociationEditorHandle>(null);
  const savedSheet = useRef<MoreActionSheetHandle>(null);
  const { isSaving, pressSave, saved, openSaved, scanNext } = useInstockSave({
    navigation,
    saleOrder,
    mode,
    factoryClassId,
    flags,
    // The order matters. The editor may still change the rows, and a typed name may still be
    // turned into an id; both end up in the draft. Read before the two waits, it would be saved
    // without them. It is taken from the ref because the `draft` of this render is old by then.
    async readDraft() {
      await editor.current?.settled();
      await orderChoicesMade();
      return withOnlyCurrencies(latestDraft.current, currencies, flags);
    },
    // Optional because the sheet's ref is empty until it is mounted.
    showSaved: () => savedSheet.current?.open(),
  });

  // Stands among the dependencies of the header effect below; a new function at each render would
  // set the header's options each time.
  const goBack = useSameFunction(() => {
    Keyboard.dismiss();
    handleInstockBack(navigation, backRoute);
  });
  const saveLabel = t('Preservation');
  // A layout effect, so that the buttons are set before the screen is painted. It runs again when
  // saving starts or ends, as the button is disabled in between.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerLeft: () => <CustomBackButton onPress={goBack} />,
      headerRight: () => <HeaderNextButton label={saveLabel} disabled={isSaving} onPress={pressSave} />,
    });
  }, [navigation, saveLabel, isSaving, goBack, pressSave]);

  // The first products don't wait for hundreds of others, nor for what the user opens later.
  const [isAtRest, setAtRest] = useState(false);
  // Once the layout has settled, the remaining products and the date picker are rendered as a
  // transition, which React can interrupt for a press or a typed letter. What runAfterStableLayout
  // returns serves as the clean-up of the effect.
  useEffect(() => runAfterStableLayout(() => startTransition(() => setAtRest(true))), []);
  // Opens the picker and also tells the list that it has taken the keyboard's place.
  const [isPickingDate, setPickingDate] = useState(false);
  // Goes through the ref at the time of the press; before the editor is mounted a press does
  // nothing.
  const edit = useSameFunction((productKey: string) => editor.current?.open(productKey));
  // Shared by the list and the summary bar, so that both show the same format and currency symbol.
  const goods = {
    factoryClassId: draft.factoryClassId,
    storageFormat: resolveStorageFormat(configuration.storage_format, saleOrder.storageFormat),
    currencySymbol: currency.symbol,
  };

  return (
    <View style={styles.screen}>
      <GoodsList
        {...goods}
        products={isAtRest ? draft.detailRows : draft.detailRows.slice(0, FIRST_PRODUCTS)}
        associationRows={rows}
        onEdit={edit}
        isPicking={isPickingDate}
        renderFields={scroll => (
          <NewInstockFields
            draft={completed}
            change={change}
            flags={flags}
            currencies={currencies}
            currency={currency}
            warehouses={mode.warehouseAutocompleteDataSource}
            access={access}
            scroll={scroll}
            onPickDate={() => setPickingDate(true)}
            onWarehouseFocus={setTypingWarehouse}
          />
        )}
      />
      <SummaryBar {...goods} totals={saleOrder.mapped_total} />

      {isAtRest && (
        <DateTimePickerPopup
          visible={isPickingDate}
          maskClosable={true}
          initialDate={draft.instockDate}
          onConfirm={instockDate => change({ instockDate })}
          onClose={() => setPickingDate(false)}
        />
      )}
      <AssociationEditor
        ref={editor}
        rows={rows}
        latestRows={() => latestRows.current}
        onChange={changeRows}
        supplier={supplier}
        factoryClassId={draft.factoryClassId}
        currencyId={completed.currencyId}
        priceLength={saleOrder.priceLength}
      />
      <SaveSuccessPopup
        ref={savedSheet}
        instockNo={saved?.instockNo ?? ''}
        onOpenPage={openSaved}
        onScanNext={() => {
          // The sheet doesn't close by itself on this choice.
          savedSheet.current?.handleClose();
          scanNext();
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: normalColors.white } });
