import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { useAppNativeRouter } from '#/bridge/nativeRouter';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { AssociationEditPopup } from '#/import-association/AssociationEditPopup';
import type { AssociationRow } from '#/import-association/AssociationRow';
import { resolveAssociationPricePermissions } from '#/import-association/associationRules';
import { useAssociationEditing } from '#/import-association/useAssociationEditing';
import { type FactoryClassId, getInstockModeConfig } from '#/instock-lookups/instockModes';
import type { SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import { useAppStore } from '#/store/useAppStore';
import { latestOnly } from '#/utils/latestOnly';
import { usePriceCascade } from '../usePriceCascade';
import { purchasePriceDecimals } from './newInstockSettings';
import { changedInSheet, type OpenedProduct } from './openedProduct';

type Rows = readonly AssociationRow[];

export interface AssociationEditorHandle {
  open(productKey: string): void;
  /** Settles once all that chosen items bring along has come or failed. */
  settled(): Promise<void>;
}

interface Props {
  ref: Ref<AssociationEditorHandle>;
  rows: Rows;
  /** Those that aren't drawn yet, too. */
  latestRows: () => Rows;
  onChange: (rows: Rows) => void;
  supplier: SupplierCandidate;
  factoryClassId: FactoryClassId;
  /** Of the goods. */
  currencyId: string;
  /** Decimals of the supplier's prices. */
  priceLength?: number;
}

/**
 * Corrects what one product is here, in a sheet. What is said there reaches the stock-in when the user confirms or goes
 * on to another product; an item that the host has created meanwhile for another one gets there at once.
 */
export function AssociationEditor({ ref, latestRows, onChange, supplier, factoryClassId, ...props }: Props) {
  const { rows, currencyId, priceLength } = props;
  const configuration = useAppStore(state => state.fixConfiguration);
  const { openPage } = useAppNativeRouter();
  const productFactoryEnabled = useAppFixedConfig().boolValueForNestedKeyPath('config.product_factory', '1');
  const mode = getInstockModeConfig(factoryClassId, configuration);
  const decimals = purchasePriceDecimals(configuration, factoryClassId);
  const [opened, draw] = useState<OpenedProduct>();
  const latest = useRef(opened);
  const [leaving] = useState(latestOnly);
  useEffect(() => leaving.cancel, [leaving]);

  function show(product: OpenedProduct | undefined) {
    latest.current = product;
    draw(product);
  }
  function open(productKey: string | undefined) {
    leaving.cancel();
    const row = latestRows().find(({ upstream }) => upstream.key === productKey);
    show(row && { opening: {}, row, edited: row });
  }
  /** Also for answers that come once the sheet has closed, or shows another product. */
  function change(update: (latest: Rows) => Rows) {
    const former = latestRows();
    const changed = changedInSheet(former, latest.current, opened, update);
    show(changed.opened);
    if (changed.rows !== former) onChange(changed.rows);
  }

  const writePrice = usePriceCascade({ change, factoryClassId, priceLength });
  const { actions, settled, popups } = useAssociationEditing({
    change,
    supplier,
    productFactoryEnabled,
    factoryClassId,
    prices: { currencyId, priceLength },
    spreadsChoices: false,
    openPage,
    purchasePriceDecimalPlaces: decimals,
    onPriceBlur(productKey, fieldKey, price) {
      // Closing the sheet ends the typing, too, and drops what was typed.
      if (latest.current?.row.upstream.key === productKey) writePrice(productKey, fieldKey, price);
    },
  });
  useImperativeHandle(ref, () => ({ open, settled }));

  async function confirm(nextKey?: string) {
    const isCurrent = leaving.next();
    await settled();
    const product = latest.current;
    if (!isCurrent() || !product) return;
    onChange(latestRows().map(row => (row === product.row ? product.edited : row)));
    open(nextKey);
  }

  const keys = rows.map(({ upstream }) => upstream.key);
  const at = keys.indexOf(opened?.row.upstream.key ?? '');
  return (
    <>
      <AssociationEditPopup
        {...actions}
        row={opened?.edited}
        showPrev={at > 0}
        showNext={at >= 0 && at < keys.length - 1}
        permissions={resolveAssociationPricePermissions(configuration.login_user)}
        showSupplierImageIndex={false}
        supplierId={supplier.id}
        productFactoryEnabled={productFactoryEnabled}
        factoryClassId={factoryClassId}
        associationProductAutocomplete={mode.associationProductAutocomplete}
        associationTitleKey={mode.associationTitleKey}
        showSize={mode.showSize}
        purchasePriceDecimalPlaces={decimals}
        onClose={() => open(undefined)}
        onConfirm={() => confirm()}
        onPrev={() => confirm(keys[at - 1])}
        onNext={() => confirm(keys[at + 1])}
      />
      {popups}
    </>
  );
}
