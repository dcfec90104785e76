import type { FactoryClassId } from '#/instock-lookups/instockModes';
import { useAppStore } from '#/store/useAppStore';
import type { AssociationPriceField, AssociationRow, LocalItem } from './AssociationRow';
import {
  buildAssociationProductImageUrl,
  buildAssociationProductPic,
  fetchAssociationProductColorImageMap,
  fetchAssociationProductImage,
} from './associationPictures';
import { fetchAssociationProductPriceFields } from './associationPrices';
import { defaultPurchaseFromUpstream, purchaseFieldFromUpstream } from './associationRules';
import type { MappingChoice } from './mappingPropagation';

type Rows = readonly AssociationRow[];

interface LookUp {
  factoryClassId?: FactoryClassId;
  /** Absent where the rows have no prices. */
  prices?: { currencyId: string; priceLength?: unknown };
}

/** An item that was chosen for a row or, without an id, typed. What the former one brought along goes. */
export function withLocalItem(rows: Rows, rowKey: string, item: MappingChoice): Rows {
  return rows.map(row =>
    row.upstream.key === rowKey
      ? changedRow(row, {
          localProductId: item.id,
          localProductNo: item.name,
          product_pic: null,
          imageUrl: null,
          autoLinkPicMap: {},
          priceFields: pricesAfterChoice(row, item),
        })
      : row,
  );
}

function pricesAfterChoice(row: AssociationRow, { id, name }: MappingChoice): AssociationPriceField[] {
  const priceFields = row.local.priceFields.map(({ isTyped: _, ...field }) => field);
  if (id !== '' || priceFields.length === 0) return priceFields;
  // The user may not see all prices that the former item has, and wouldn't know what he stores for a new one.
  if (row.local.localProductId !== '') return [purchaseFieldFromUpstream(row)];
  const purchase = name === '' && priceFields.find(({ kind }) => kind === 'purchase');
  return priceFields.map(field =>
    field === purchase ? { ...field, value: defaultPurchaseFromUpstream(row) } : field,
  );
}

/**
 * Looks up the pictures and prices of an item that was chosen for a row. `change` gets each as it arrives, for the
 * latest rows; a row that holds another item by then stays as it is. Settles when all have come or failed.
 */
export async function lookUpLocalItem(
  rowKey: string,
  itemId: string,
  { factoryClassId, prices }: LookUp,
  change: (update: (latest: Rows) => Rows) => void,
): Promise<void> {
  const { apiUrl, picPath } = useAppStore.getState().settings;
  const serverRoot = apiUrl.replace('/api.php', '');
  const fill = (changesOf: (row: AssociationRow) => Partial<LocalItem>) =>
    change(latest =>
      latest.map(row =>
        row.upstream.key === rowKey && row.local.localProductId === itemId
          ? changedRow(row, changesOf(row))
          : row,
      ),
    );

  async function fillPicture(): Promise<void> {
    const image = await fetchAssociationProductImage(itemId, factoryClassId);
    fill(() => ({
      imageUrl: buildAssociationProductImageUrl(image, serverRoot, picPath),
      product_pic: buildAssociationProductPic(image, serverRoot, picPath),
    }));
  }
  async function fillColorPictures(): Promise<void> {
    const images = await fetchAssociationProductColorImageMap(itemId, serverRoot, picPath, factoryClassId);
    fill(() => ({ autoLinkPicMap: images }));
  }
  async function fillPrices({ currencyId, priceLength }: NonNullable<LookUp['prices']>): Promise<void> {
    const options = { factoryClassId, priceLength };
    const priceFields = await fetchAssociationProductPriceFields(itemId, currencyId, options);
    fill(({ local }) => ({ priceFields: withTypedPrices(priceFields, local.priceFields) }));
  }

  await Promise.all([
    fillPicture().catch(error => console.error('[ProductAssociation] fetch product image failed:', error)),
    fillColorPictures().catch(error =>
      console.error('[ProductAssociation] fetch product color images failed:', error),
    ),
    prices &&
      fillPrices(prices).catch(error => {
        console.error('[ProductAssociation] fetch product price fields failed:', error);
        // Those that the row has are of the item chosen before.
        fill(row => ({
          priceFields: withTypedPrices([purchaseFieldFromUpstream(row)], row.local.priceFields),
        }));
      }),
  ]);
}

/** The prices of an item may come so late that the user has typed some meanwhile. */
function withTypedPrices(
  known: readonly AssociationPriceField[],
  former: readonly AssociationPriceField[],
): AssociationPriceField[] {
  const typed = former.filter(({ isTyped }) => isTyped);
  return known.map(field => {
    const price = typed.find(
      ({ kind, key }) => kind === field.kind && (kind === 'purchase' || key === field.key),
    );
    return price ? { ...field, value: price.value, isTyped: true } : field;
  });
}

function changedRow(row: AssociationRow, changes: Partial<LocalItem>): AssociationRow {
  return { ...row, local: { ...row.local, ...changes } };
}
