/*
 * Loads the rows of a scanned order, lets the user edit them in a list and hands them to the new
 * stock-in. What was loaded and edited lives in one state, which is null until rows have come.
 * Edits go through change, and goOn passes on the latest rows once pending work has settled. Along
 * with them goes a key under which this screen listens, so that rows corrected in the new stock-in
 * replace those here.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { useAppNativeRouter } from '#/bridge/nativeRouter';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { AssociationList, type AssociationListHandle } from '#/import-association/AssociationList';
import type { AssociationRow } from '#/import-association/AssociationRow';
import {
  resolveAssociationPricePermissions,
  visibleAssociationProductKeys,
} from '#/import-association/associationRules';
import { PRODUCT_INSTOCK_FACTORY_CLASS_ID } from '#/instock-lookups/instockModes';
import { isUsableCurrencyId } from '#/order/lines/currencies';
import { useAppStore } from '#/store/useAppStore';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { HeaderNextButton } from '#/ui/header/HeaderNextButton';
import { CustomBackButton } from '#/ui/header/navigationHeader';
import { useTranslate } from '#/ui/language/useTranslate';
import type { ScreenProps } from '#/ui/ScreenProps';
import { normalColors } from '#/ui/theme';
import { useBackButton } from '#/ui/useBackButton';
import { latestOnly } from '#/utils/latestOnly';
import { useSameFunction } from '#/utils/useSameFunction';
import {
  createAssociationRowsChangeKey,
  registerAssociationRowsChangeListener,
} from '../associationRowsChange';
import { handleInstockBack } from '../handleInstockBack';
import type { ScannedOrderParams } from '../nextScanStep';
import { fetchAssociationContext } from '../scanInstock';
import { useLatestState } from '../useLatestState';
import { usePriceCascade } from '../usePriceCascade';

/**
 * Merged into the shared RouteParams, from which ScreenProps takes the type of this screen's
 * parameters.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    ProductAssociation: ScannedOrderParams;
  }
}

interface ShownRows {
  /**
   * All of them, also those that aren't in sight: the new stock-in gets every row.
   */
  rows: readonly AssociationRow[];
  /** Of those about which something was left to say. One that is completed here stays in sight. */
  keys: readonly string[];
}

const nobody = { id: '', comp_name: '', currency_id: '' };

/** Says what the goods of a supplier's order are here, before they are taken in. */
export function ProductAssociation({ navigation, route }: ScreenProps<'ProductAssociation'>) {
  const { supplier = nobody, saleOrder, backRoute } = route.params ?? {};
  const factoryClassId = route.params?.factoryClassId ?? PRODUCT_INSTOCK_FACTORY_CLASS_ID;
  const t = useTranslate();
  const loginUser = useAppStore(state => state.fixConfiguration.login_user);
  const permissions = resolveAssociationPricePermissions(loginUser);
  const { openPage } = useAppNativeRouter();
  const productFactoryEnabled = useAppFixedConfig().boolValueForNestedKeyPath('config.product_factory', '1');
  const list = useRef<AssociationListHandle>(null);
  // Null during a load and after a failed one. Callbacks read the ref instead, since they may run
  // on after a wait, when the state of their draw is out of date.
  const [shown, setShown, latest] = useLatestState<ShownRows | null>(() => null);
  const [hasFailed, setFailed] = useState(false);
  const [isEdited, setEdited] = useState(false);
  // One for each mounted screen, so that two of them on the stack don't get each other's
  // corrections.
  const [changeKey] = useState(createAssociationRowsChangeKey);
  const [loading] = useState(latestOnly);

  // Works out anew which rows are in sight, so those that were completed drop out. For rows from a
  // load or from the new stock-in.
  const show = (rows: readonly AssociationRow[]) =>
    setShown({ rows, keys: visibleAssociationProductKeys(rows) });
  // Leaves the keys alone, unlike show, so a row doesn't vanish while it is being edited. An
  // update that comes while there are no rows is dropped.
  const change = (update: (rows: readonly AssociationRow[]) => readonly AssociationRow[]) => {
    if (latest.current) setShown({ ...latest.current, rows: update(latest.current.rows) });
  };
  const writePrice = usePriceCascade({ change, factoryClassId, priceLength: saleOrder?.priceLength });

  // Serves the first load, new parameters and the overlay's retry. Each call takes over from the
  // one before: a late answer of that one is neither shown nor reported as a failure on the
  // screen, though its error is still logged.
  function load() {
    const isCurrent = loading.next();
    setFailed(false);
    setShown(null);
    fetchAssociationContext({ saleOrder, factoryClassId }).then(
      ({ products }) => isCurrent() && show(products),
      error => {
        console.error('[ProductAssociation] load rows failed:', error);
        if (isCurrent()) setFailed(true);
      },
    );
  }
  // As an effect event it sees the values of the latest draw without being a dependency; otherwise
  // the effect would load again after every draw.
  const loadAnew = useEffectEvent(load);
  useEffect(() => {
    loadAnew();
    // Runs before a load for new parameters and when the screen goes, so an answer still under way
    // changes nothing.
    return loading.cancel;
  }, [route.params, loading]);

  const takeOver = useEffectEvent(show);
  // Stays registered as long as the screen is mounted, also while the new stock-in lies on top of
  // it.
  useEffect(() => registerAssociationRowsChangeListener(changeKey, rows => takeOver(rows)), [changeKey]);

  // The same ones for good: with others, every choice would draw the header and all screens below anew.
  const goBack = useSameFunction(() => {
    Keyboard.dismiss();
    // With "replace" the named screen takes the place of this one; without a route, or with
    // "goBack", it goes back on the stack.
    handleInstockBack(navigation, backRoute);
  });
  useBackButton(true, goBack);

  const goOn = useSameFunction(async () => {
    // What is known already would be lost.
    if (!saleOrder || !latest.current) return;
    list.current?.forgetCreation();
    // The fields come first, since leaving one can still set off the price cascade; settled then
    // waits for what is under way.
    await list.current?.leaveFields();
    await list.current?.settled();
    // Checked again after the waits: a new load may have cleared the rows, or a second press may
    // have opened the next screen already.
    if (!latest.current || !navigation.isFocused()) return;
    navigation.navigate('NewInstock', {
      supplier,
      saleOrder,
      factoryClassId,
      associationRows: latest.current.rows,
      associationRowsChangeKey: changeKey,
      backRoute: { screen: 'ProductAssociation', mode: 'goBack' },
    });
  });

  // Only the label depends on editing; the button does the same either way.
  const nextLabel = t(isEdited ? 'instock_next_step' : 'omit');
  // A layout effect, so that the header has its label and buttons before the screen is painted.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerLeft: () => <CustomBackButton onPress={goBack} />,
      headerRight: () => <HeaderNextButton label={nextLabel} onPress={goOn} />,
    });
  }, [navigation, nextLabel, goBack, goOn]);

  // Prices are in the supplier's currency if that is usable, else in the order's, else in none.
  // The overlay covers the screen while there are no rows and offers a retry only after a failure.
  return (
    <View style={styles.screen}>
      {shown && (
        <AssociationList
          ref={list}
          rows={shown.rows}
          shownKeys={shown.keys}
          change={change}
          supplier={supplier}
          productFactoryEnabled={productFactoryEnabled}
          factoryClassId={factoryClassId}
          prices={{
            currencyId: [supplier.currency_id, saleOrder?.currencyId].find(isUsableCurrencyId) ?? '',
            priceLength: saleOrder?.priceLength,
          }}
          permissions={permissions}
          openPage={openPage}
          onEdit={() => setEdited(true)}
          onPriceBlur={writePrice}
          emptyText={t('no_data')}
        />
      )}
      <LoadingOverlay visible={!shown} onRefresh={hasFailed ? load : undefined} />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: normalColors.white } });
