/*
 * Turns the rows of an editor into edits of the unlinked products. `applyAssociationRows` matches
 * rows to products by key and has `editOfRow` work out one edit for each match; a product linked
 * to another item than before also gets that item's supplier, pictures and price looked up. All
 * look-ups are done before anything changes: the result is a function, which the caller applies to
 * whatever the edits are by then. So typing that went on during the wait isn't overwritten by an
 * older state.
 */
import { useAppStore } from '#/store/useAppStore';
import { textOf, trimmedText } from '#/utils/textOf';
import type { AssociationRow, SkuMapping } from './AssociationRow';
import {
  type AssociationEdit,
  type AssociationEdits,
  type ColorChoice,
  type SizeChoice,
  withEdit,
} from './associationEdits';
import { associationProductKey } from './associationKeys';
import {
  buildAssociationProductImageUrl,
  fetchAssociationProductColorImageMap,
  fetchAssociationProductImage,
} from './associationPictures';
import type { AssociationProduct } from './associationRecords';
import { type DocumentSupplier, supplierOf } from './importSuppliers';
import { skuMappingKey } from './skuMapping';
import { storageProductToAssociationRow } from './storageProductToAssociationRow';

/** What the panel knows and can ask of its caller. */
export interface ImportSurroundings extends DocumentSupplier {
  /** Each of the company's own products belongs to one supplier. */
  productFactoryEnabled?: boolean;
  onRequestProductSupplier?: (
    productId: string,
  ) => Promise<{ supplierId?: string; supplierName?: string } | undefined>;
  onRequestPurchaseUnitPrice?: (wanted: {
    productId: string;
    supplierId?: string;
  }) => Promise<number | undefined>;
}

/**
 * Takes over what an editor's rows say of the products, and looks up what newly linked ones bring along. The answer
 * changes the latest edits, in one go; products without a row stay as they are.
 */
export async function applyAssociationRows(
  products: readonly AssociationProduct[],
  rows: readonly AssociationRow[],
  surroundings: ImportSurroundings,
): Promise<(latest: AssociationEdits) => AssociationEdits> {
  // Should two rows have the same key, the last one counts.
  const rowsByKey = new Map(rows.map(row => [row.upstream.key, row]));
  // The products are worked on side by side, yet the changes keep the order of `products`. One
  // without a row gives undefined, which is passed over below.
  const changes = await Promise.all(
    products.map(async product => {
      const row = rowsByKey.get(associationProductKey(product));
      return row && { product, edit: await editOfRow(product, row, surroundings) };
    }),
  );
  return latest =>
    changes.reduce(
      (edits, change) => (change ? withEdit(edits, change.product, change.edit) : edits),
      latest,
    );
}

/**
 * There are three outcomes. With the same item and number, only colours and sizes are reported.
 * With the same id and another number, the item is renamed without a look-up. With another id,
 * everything the former item brought along is replaced.
 */
async function editOfRow(
  product: AssociationProduct,
  row: AssociationRow,
  surroundings: ImportSurroundings,
): Promise<AssociationEdit> {
  const { localProductId, localProductNo, imageUrl, autoLinkPicMap = {} } = row.local;
  const choices = choicesOfRow(product, row);
  // Both sides are trimmed before comparing, so ' 7 ' and '7' are the same item and cause no
  // look-ups.
  const id = localProductId.trim();
  if (id === trimmedText(product.linkedProductId)) {
    if (localProductNo === textOf(product.linkedProductNo)) return choices;
    return { ...choices, item: { id, no: localProductNo, colorImages: {} } };
  }
  // The former item's price is none of this one.
  const link = { ...choices, item: { id, no: localProductNo, colorImages: {} }, purchaseUnitPrice: '' };
  // The link was taken away: there is no item to ask about, but the price is still emptied.
  if (id === '') return link;

  const { apiUrl, picPath } = useAppStore.getState().settings;
  // Pictures lie beside the API: 'shop/api.php' becomes 'shop'.
  const serverRoot = apiUrl.replace('/api.php', '');
  const { productFactoryEnabled, onRequestProductSupplier, onRequestPurchaseUnitPrice } = surroundings;
  // These three don't depend on each other and so run together. None of them can reject, as
  // `attempt` turns a failure into undefined.
  const [found, image, colorImages] = await Promise.all([
    attempt('associated product supplier', async () =>
      productFactoryEnabled ? onRequestProductSupplier?.(id) : undefined,
    ),
    attempt('associated product image', () => fetchAssociationProductImage(id)),
    attempt('associated product color images', () =>
      fetchAssociationProductColorImageMap(id, serverRoot, picPath),
    ),
  ]);
  // A name without an id is enough, and so is an id without a name.
  const isFound = Boolean(found?.supplierId || found?.supplierName);
  const supplier = isFound
    ? { supplierId: trimmedText(found?.supplierId), supplierName: trimmedText(found?.supplierName) }
    : undefined;
  // The price depends on the supplier, so it can be asked for only now. If the item brought none,
  // the supplier the product already had is used, and an empty id is left out of the question
  // altogether.
  const supplierId = (supplier ?? supplierOf(product, surroundings)).supplierId;
  const price = await attempt('purchase unit price', async () =>
    onRequestPurchaseUnitPrice?.({ productId: id, ...(supplierId !== '' && { supplierId }) }),
  );
  // Undefined, as after a failed look-up, keeps the picture the editor had.
  const picture =
    image === undefined ? imageUrl : buildAssociationProductImageUrl(image, serverRoot, picPath);
  // A price of 0 is kept, as `??` replaces only a missing one. The key `supplier` is part of the
  // edit only if the item brought a supplier.
  return {
    ...link,
    item: {
      ...link.item,
      imageUrl: picture ?? undefined,
      colorImages: colorImages ?? autoLinkPicMap,
      supplier,
    },
    purchaseUnitPrice: price ?? '',
    // One set by hand before was that of other goods.
    ...(supplier && { supplier: undefined }),
  };
}

/** The colours and sizes that are others than before. In an editor a name stands for one of each. */
function choicesOfRow(
  product: AssociationProduct,
  { upstream, local }: AssociationRow,
): Pick<AssociationEdit, 'colors' | 'sizes'> {
  // Keyed by the name in the document. If red comes in S and M and both now point to blue,
  // `colors` gets a single entry for red, and `sizes` stays empty if the sizes are as before.
  const colors = new Map<string, ColorChoice>();
  const sizes = new Map<string, SizeChoice>();
  // The former state is made anew from the product, in the same form as the editor's rows, so the
  // two can be compared field by field.
  const before = storageProductToAssociationRow(product, 0).local.skuMappings;
  for (const { colorName, sizeName } of upstream.skus) {
    const key = skuMappingKey(colorName, sizeName);
    const [old, now] = [before[key], local.skuMappings[key]];
    // A pair the editor has no mapping for is no change.
    if (!now) continue;
    const { localColorId, localColorName, colorTouched, localSizeId, localSizeName, sizeTouched } = now;
    if (differs(old, now, ['localColorId', 'localColorName', 'colorTouched'])) {
      colors.set(colorName, { localColorId, localColorName, colorTouched });
    }
    if (differs(old, now, ['localSizeId', 'localSizeName', 'sizeTouched'])) {
      sizes.set(sizeName, { localSizeId, localSizeName, sizeTouched });
    }
  }
  return { colors, sizes };
}

/**
 * Undefined, '' and false all count as empty: going from undefined to false is no difference, from
 * undefined to true is one. A pair without a former mapping differs as soon as one of the fields
 * is filled.
 */
function differs(
  old: SkuMapping | undefined,
  now: SkuMapping,
  fields: readonly (keyof SkuMapping)[],
): boolean {
  return fields.some(field => (old?.[field] || '') !== (now[field] || ''));
}

/** Each look-up may fail alone: the goods can be imported without it. */
async function attempt<Answer>(what: string, ask: () => Promise<Answer>): Promise<Answer | undefined> {
  try {
    // The `await` matters: without it a rejected promise would be returned as it is and never
    // reach the `catch`.
    return await ask();
  } catch (error) {
    console.error(`[StorageImportAssociation] fetch ${what} failed:`, error);
    return undefined;
  }
}
