/*
 * Keeps the draft of what the supplier's goods are here, from opening until it is confirmed. Rows
 * that come in are merged into the draft by an effect, edits in the list replace its rows through
 * `change`, and confirming hands the result to `onConfirm`. The draft exists both as state for
 * drawing and as the `latest` ref, which effects and async steps read because the state they
 * closed over may be outdated.
 */
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { useTranslate } from '#/ui/language/useTranslate';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { useDraftStateWithRef } from '#/ui/useDraftStateWithRef';
import { latestOnly } from '#/utils/latestOnly';
import { AssociationList, type AssociationListHandle } from './AssociationList';
import { type AssociationRow, saveAssociationDraft } from './AssociationRow';
import { associationPopupStyles } from './associationPopupStyles';
import { visibleAssociationProductKeys } from './associationRules';
import { rowsWithLateGoods } from './storageProductToAssociationRow';

export interface AssociationPopupProps {
  params: {
    /** Of the goods' document. */
    supplier: { id: string; comp_name: string; currency_id: string };
    saleOrder?: { currencyId?: string; priceLength?: unknown };
  };
  /** What was said of the former rows stays when they change. */
  initialRows: readonly AssociationRow[];
  /** Also those about which nothing is left to say. */
  includeAssociatedProducts?: boolean;
  showSupplierImageIndex?: boolean;
  onClose: () => void;
  /**
   * Without it the confirm button does nothing.
   */
  onConfirm?: (rows: readonly AssociationRow[]) => void;
}

/**
 * `keys` names the rows that are drawn, in the order of `rows`; the others are still kept and
 * confirmed.
 */
interface ShownRows {
  rows: readonly AssociationRow[];
  keys: readonly string[];
}

/** Says what all goods of a supplier's document are here. It fills the view it stands in. */
export function AssociationPopup({
  params: { supplier, saleOrder },
  initialRows,
  includeAssociatedProducts = false,
  showSupplierImageIndex,
  onClose,
  onConfirm,
}: AssociationPopupProps) {
  const t = useTranslate();
  const productFactoryEnabled = useAppFixedConfig().boolValueForNestedKeyPath('config.product_factory', '1');
  const list = useRef<AssociationListHandle>(null);
  const [confirming] = useState(latestOnly);
  // Null until the first effect has run; meanwhile the loading overlay stands in for the list.
  const [shown, setShown, latest] = useDraftStateWithRef<ShownRows | null>(null);

  // Reads the draft from the ref and not from `shown`. As a dependency, `shown` would start the
  // effect again after each edit and after its own update.
  useEffect(() => {
    setShown(withTakenRows(latest.current, initialRows, includeAssociatedProducts));
  }, [initialRows, includeAssociatedProducts, latest, setShown]);
  // Ends a confirming that is still waiting when the popup goes away.
  useEffect(() => confirming.cancel, [confirming]);

  async function confirm() {
    if (!onConfirm) return;
    // Taken before the first wait, so that of several presses only the last can reach `onConfirm`.
    const isCurrent = confirming.next();
    // The order matters: leaving the fields puts the last typed text into the rows and may start
    // lookups, which `settled` then waits for.
    await list.current?.leaveFields();
    await list.current?.settled();
    // Read only after both waits; rows taken any earlier would lack what they brought.
    const rows = await saveAssociationDraft(latest.current?.rows ?? []);
    if (isCurrent()) onConfirm(rows);
  }

  return (
    <View style={associationPopupStyles.panel}>
      <PopupTitleBar
        title={t('instock_product_association')}
        left={{ text: t('close'), onPress: onClose }}
        right={{ text: t('Confirm'), onPress: confirm }}
      />
      <View style={associationPopupStyles.body}>
        {shown && (
          <AssociationList
            ref={list}
            rows={shown.rows}
            shownKeys={shown.keys}
            change={update => {
              // Only the rows are replaced and the keys stay, so a product doesn't vanish from the
              // list at the moment its last gap is filled.
              if (latest.current) setShown({ ...latest.current, rows: update(latest.current.rows) });
            }}
            supplier={supplier}
            productFactoryEnabled={productFactoryEnabled}
            prices={{
              currencyId: supplier.currency_id || saleOrder?.currencyId || '',
              priceLength: saleOrder?.priceLength,
            }}
            showSupplierImageIndex={showSupplierImageIndex}
          />
        )}
        <LoadingOverlay visible={!shown} />
      </View>
    </View>
  );
}

/** A product that is shown stays, even if all has been said of it. */
function withTakenRows(
  known: ShownRows | null,
  initialRows: readonly AssociationRow[],
  includesAssociated: boolean,
): ShownRows {
  // On the first run there is no draft to merge with, so the rows are taken as they came.
  const rows = known ? rowsWithLateGoods(known.rows, initialRows) : initialRows;
  // With A shown before and B now having something left to say, both are wanted, even if A alone
  // would no longer qualify.
  const wanted = new Set([
    ...(known?.keys ?? []),
    ...visibleAssociationProductKeys(rows, includesAssociated),
  ]);
  // Filtering the rows, not the set, gives the keys in document order and drops those whose row is
  // gone.
  return { rows, keys: rows.map(({ upstream }) => upstream.key).filter(key => wanted.has(key)) };
}
