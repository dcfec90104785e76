import { type ReactNode, useRef, useState } from 'react';
import { openPage } from '#/bridge/nativeHelpers';
import { useNewRecordNotice } from '#/bridge/useNativeEvent';
import { hasRight } from '#/config/hasRight';
import { copyNewRecord } from '#/data/copyNewRecord';
import { type FactoryClassId, getInstockModeConfig } from '#/instock-lookups/instockModes';
import { useAppStore } from '#/store/useAppStore';
import { textOf } from '#/utils/textOf';
import { useSameFunction } from '#/utils/useSameFunction';
import { AddColorSchemePopup } from './AddColorSchemePopup';
import { AddSizeSchemePopup } from './AddSizeSchemePopup';
import type { AssociationCardActions } from './AssociationCardActions';
import type { AssociationRow, UpstreamSku } from './AssociationRow';
import { type PendingCreation, resolveNativeProductCreation } from './associationRules';
import { lookUpLocalItem, withLocalItem } from './localItemChoice';
import {
  applyColorMappingToSameProductColor,
  applySizeMappingToSameProductSize,
  type MappingChoice,
  spreadColorChoice,
  spreadSizeChoice,
} from './mappingPropagation';
import { typedPrices } from './PriceInputRow';

type Rows = readonly AssociationRow[];

export interface AssociationEditingOptions {
  /** Changes the latest rows. */
  change: (update: (latest: Rows) => Rows) => void;
  /** Whose goods they are. */
  supplier: { id: string; comp_name: string };
  /** New products, and those offered, belong to the supplier. */
  productFactoryEnabled: boolean;
  /** Garments when absent. */
  factoryClassId?: FactoryClassId;
  /** Looked up with a chosen item; absent where the rows have none. */
  prices?: { currencyId: string; priceLength?: unknown };
  /** A colour or size chosen for one product is taken for others, too. */
  spreadsChoices: boolean;
  purchasePriceDecimalPlaces?: number;
  /** The user has changed something himself. */
  onEdit?: () => void;
  /** The road to the host's page for a new item; the one of `nativeHelpers` when absent. */
  openPage?: typeof openPage;
  /** What follows from a price that was typed. */
  onPriceBlur?: AssociationCardActions['onPriceBlur'];
}

interface NewSpecification {
  kind: 'color' | 'size';
  rowKey: string;
  sku: UpstreamSku;
  name: string;
}

const PAGE_DELAY = 50;
const POPUP_DELAY = 30;

/**
 * Takes what the user says in the cards over into the rows, looks up what chosen items bring along, and creates items,
 * colours and sizes that aren't there yet. `popups` are to be drawn.
 */
export function useAssociationEditing(options: AssociationEditingOptions): {
  actions: AssociationCardActions;
  /** Settles once all that chosen items bring along has come or failed. */
  settled: () => Promise<void>;
  /** An item that is being created in the host no longer goes into its row. */
  forgetCreation: () => void;
  popups: ReactNode;
} {
  const { change, factoryClassId, productFactoryEnabled, spreadsChoices } = options;
  const configuration = useAppStore(state => state.fixConfiguration);
  const mode = getInstockModeConfig(factoryClassId, configuration);
  const { canAddProduct, creation, dataSource } = mode.associationProductAutocomplete;
  const lookUps = useRef(new Set<Promise<void>>());
  const pendingItem = useRef<PendingCreation>(undefined);
  const [newSpecification, setNewSpecification] = useState<NewSpecification>();
  const mayCreate = (object: string) => hasRight(configuration.purview, object, 'insert');

  /** What the item brings along is looked up once it is `known` to the phone. */
  function chooseItem(rowKey: string, item: MappingChoice, known = Promise.resolve()) {
    options.onEdit?.();
    change(latest => withLocalItem(latest, rowKey, item));
    if (item.id === '') return;
    const lookUp = known
      .then(() => lookUpLocalItem(rowKey, item.id, { factoryClassId, prices: options.prices }, change))
      .then(() => void lookUps.current.delete(lookUp));
    lookUps.current.add(lookUp);
  }

  const onSelectProduct = useSameFunction(chooseItem);
  const onSelectColor = useSameFunction(
    (rowKey: string, { colorName }: UpstreamSku, color: MappingChoice) => {
      options.onEdit?.();
      change(latest =>
        spreadsChoices
          ? spreadColorChoice(latest, rowKey, colorName, color)
          : ofOneRow(latest, rowKey, row =>
              applyColorMappingToSameProductColor(row, rowKey, colorName, color),
            ),
      );
    },
  );
  const onSelectSize = useSameFunction((rowKey: string, { sizeName }: UpstreamSku, size: MappingChoice) => {
    options.onEdit?.();
    change(latest =>
      spreadsChoices
        ? spreadSizeChoice(latest, rowKey, sizeName, size)
        : ofOneRow(latest, rowKey, row => applySizeMappingToSameProductSize(row, rowKey, sizeName, size)),
    );
  });
  const onPriceChange = useSameFunction((rowKey: string, fieldKey: string, text: string) => {
    options.onEdit?.();
    change(latest =>
      ofOneRow(latest, rowKey, rows =>
        rows.map(row => withPrice(row, fieldKey, text, options.purchasePriceDecimalPlaces)),
      ),
    );
  });
  const onPriceBlur = useSameFunction((rowKey: string, fieldKey: string, text: string) =>
    options.onPriceBlur?.(rowKey, fieldKey, text),
  );

  const onAddProduct = useSameFunction((productKey: string, text: string) => {
    const { id: factoryId, comp_name: factoryName } = options.supplier;
    const productNo = text.trim();
    pendingItem.current = { productKey, productNo };
    const ofSupplier = creation.supportsProductFactory && productFactoryEnabled;
    const page = { [creation.inputKey]: productNo, ...(ofSupplier && { factoryId, factoryName }) };
    setTimeout(() => {
      const open = options.openPage ?? openPage;
      // One that can't be opened was logged.
      open(creation.nativeModuleName, creation.nativeAction, page).catch(() => {});
    }, PAGE_DELAY);
  });
  useNewRecordNotice(creation.nativeEvent, notice => {
    const item = resolveNativeProductCreation(pendingItem.current, notice, creation);
    if (!item) return;
    pendingItem.current = undefined;
    const choice = { id: item.productId, name: item.productNo };
    chooseItem(item.productKey, choice, copyNewRecord(dataSource, item.productId));
  });

  // The keyboard of the field that asked leaves first.
  const addSpecification = (specification: NewSpecification) =>
    setTimeout(() => setNewSpecification(specification), POPUP_DELAY);
  const onAddColor = useSameFunction((rowKey: string, sku: UpstreamSku, name: string) => {
    addSpecification({ kind: 'color', rowKey, sku, name });
  });
  const onAddSize = useSameFunction((rowKey: string, sku: UpstreamSku, name: string) => {
    addSpecification({ kind: 'size', rowKey, sku, name });
  });

  function specificationCreated(id: unknown, name: string) {
    if (!newSpecification || textOf(id) === '') return;
    const { kind, rowKey, sku } = newSpecification;
    const choose = kind === 'color' ? onSelectColor : onSelectSize;
    choose(rowKey, sku, { id: textOf(id), name: name || newSpecification.name });
  }
  const close = () => setNewSpecification(undefined);

  return {
    actions: {
      onSelectProduct,
      onSelectColor,
      onSelectSize,
      onPriceChange,
      onPriceBlur,
      onAddProduct: canAddProduct && mayCreate(creation.permissionModule) ? onAddProduct : undefined,
      onAddColor: mayCreate('Color') ? onAddColor : undefined,
      onAddSize: mode.showSize && mayCreate('Size') ? onAddSize : undefined,
    },
    async settled() {
      while (lookUps.current.size > 0) await Promise.all(lookUps.current);
    },
    forgetCreation() {
      pendingItem.current = undefined;
    },
    popups: (
      <>
        <AddColorSchemePopup
          targetScheme={
            newSpecification?.kind === 'color'
              ? { colorCode: '', colorName: newSpecification.name }
              : undefined
          }
          onConfirm={color => specificationCreated(color.id, color.colorName)}
          onClose={close}
        />
        <AddSizeSchemePopup
          targetScheme={
            newSpecification?.kind === 'size' ? { sizeCode: '', sizeName: newSpecification.name } : undefined
          }
          onConfirm={size => specificationCreated(size.id, size.sizeName)}
          onClose={close}
        />
      </>
    ),
  };
}

/** The other rows stay the same objects. */
function ofOneRow(rows: Rows, rowKey: string, change: (rows: Rows) => Rows): Rows {
  return rows.map(row => (row.upstream.key === rowKey ? (change([row])[0] ?? row) : row));
}

function withPrice(
  row: AssociationRow,
  fieldKey: string,
  text: string,
  purchaseDecimals: number | undefined,
): AssociationRow {
  const priceFields = row.local.priceFields.map(field =>
    field.key === fieldKey
      ? {
          ...field,
          value: typedPrices(text, field.kind === 'purchase' ? purchaseDecimals : undefined),
          isTyped: true,
        }
      : field,
  );
  return { ...row, local: { ...row.local, priceFields } };
}
