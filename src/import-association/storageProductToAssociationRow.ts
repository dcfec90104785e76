/*
 * Converts stored products into the rows the association editors work on, and brings edited rows
 * up to date when the list has grown meanwhile. In a row, `upstream` holds the supplier's side and
 * `local` the links, with one mapping for each pair of colour and size under `skuMappingKey`. The
 * merge takes `upstream` from the latest rows and `local` from the edited ones, and fills in
 * mappings for SKUs that are new.
 */
import { textOf } from '#/utils/textOf';
import type { AssociationRow, SkuMapping, UpstreamSku } from './AssociationRow';
import { associationProductKey } from './associationKeys';
import type { AssociationColor, AssociationProduct } from './associationRecords';
import { skuMappingKey } from './skuMapping';

/** The product as the association's editors take it. */
export function storageProductToAssociationRow(
  product: AssociationProduct,
  index: number,
  useFactoryPic = false,
): AssociationRow {
  const { colors } = product;
  // The price belongs to the product, so each of its SKUs carries the same one.
  const saleUnitPrice = textOf(product.purchaseUnitPrice);
  // The linked item's picture steps in only for the ordinary picture; when the factory's is asked
  // for and there is none, the row has none.
  const picture = useFactoryPic
    ? firstPicture(colors, 'factoryPic')
    : (firstPicture(colors, 'imageUrl') ?? product.linkedImageUrl);
  const skus = colors.flatMap(({ colorName, sizes }) =>
    sizes.map(({ sizeName }) => ({ colorName, sizeName, saleUnitPrice })),
  );
  // Whether a row counts as related depends on the linked number, not the id, so a number that was
  // typed without choosing an item counts, too.
  return {
    upstream: {
      key: associationProductKey(product),
      lineIndex: index + 1,
      supplierProductNo: product.productNo,
      factory_pic: picture ?? null,
      imageUrl: picture ?? null,
      skus,
      saleUnitPriceLabel: saleUnitPrice,
    },
    local: {
      localProductId: textOf(product.linkedProductId),
      localProductNo: textOf(product.linkedProductNo),
      product_pic: null,
      imageUrl: firstPicture(colors, 'linkedImageUrl') ?? product.linkedImageUrl ?? null,
      priceFields: [],
      skuMappings: Object.fromEntries(colors.flatMap(mappingsOfColor)),
    },
    isRelated: textOf(product.linkedProductNo) !== '',
  };
}

/**
 * The rows of a list that has grown while they were edited. What was said of a product, a colour or a size holds for
 * goods that came in since, too.
 */
export function rowsWithLateGoods(
  edited: readonly AssociationRow[],
  latest: readonly AssociationRow[],
): AssociationRow[] {
  const rows = new Map(edited.map(row => [row.upstream.key, row]));
  // The latest list decides which rows there are and in what order; an edited row whose product is
  // gone from it is dropped.
  return latest.map(row => {
    const own = rows.get(row.upstream.key);
    // A product that nobody has edited yet keeps the links it came with.
    if (!own) return row;
    const known = own.local.skuMappings;
    // SKUs with a mapping are left as they were edited. For the others, what the edited row says
    // of the colour or size is spread last and so overrides the links the goods came with.
    const late = row.upstream.skus
      .map(sku => [skuMappingKey(sku.colorName, sku.sizeName), sku] as const)
      .filter(([key]) => !known[key])
      .map(([key, sku]) => [key, { ...row.local.skuMappings[key], ...mappingByNames(own, sku) }]);
    return { ...row, local: { ...own.local, skuMappings: { ...known, ...Object.fromEntries(late) } } };
  });
}

function mappingsOfColor({
  colorName,
  linkedColorId,
  linkedColorName,
  sizes,
}: AssociationColor): [string, SkuMapping][] {
  // A colour is one choice for all its sizes, so being touched in one of them marks the mappings
  // of all.
  const colorTouched = sizes.some(size => size.colorTouched);
  return sizes.map(({ sizeName, linkedSizeId, linkedSizeName, sizeTouched }) => [
    skuMappingKey(colorName, sizeName),
    {
      localColorId: textOf(linkedColorId),
      localColorName: textOf(linkedColorName),
      localSizeId: textOf(linkedSizeId),
      localSizeName: textOf(linkedSizeName),
      ...(colorTouched && { colorTouched }),
      ...(sizeTouched && { sizeTouched }),
    },
  ]);
}

/** What the row's other SKUs of this colour, and those of this size, are here. */
function mappingByNames({ upstream, local }: AssociationRow, wanted: UpstreamSku): Partial<SkuMapping> {
  // Searches the SKUs of the edited row, and takes the mapping of the first match; without a match
  // that half is left out of the result.
  const mappingWhere = (isSame: (sku: UpstreamSku) => boolean) => {
    const sku = upstream.skus.find(isSame);
    return sku && local.skuMappings[skuMappingKey(sku.colorName, sku.sizeName)];
  };
  // Colour and size are looked up apart and may come from different SKUs: with red/S and blue/M
  // known, a late red/M takes its colour from red/S and its size from blue/M.
  const ofColor = mappingWhere(({ colorName }) => colorName === wanted.colorName);
  const ofSize = mappingWhere(({ sizeName }) => sizeName === wanted.sizeName);
  return {
    ...(ofColor && {
      localColorId: ofColor.localColorId,
      localColorName: ofColor.localColorName,
      colorTouched: ofColor.colorTouched,
    }),
    ...(ofSize && {
      localSizeId: ofSize.localSizeId,
      localSizeName: ofSize.localSizeName,
      sizeTouched: ofSize.sizeTouched,
    }),
  };
}

function firstPicture(
  colors: readonly AssociationColor[],
  field: 'factoryPic' | 'imageUrl' | 'linkedImageUrl',
): string | undefined {
  // Skips empty texts as well as absent pictures, so the result is a usable text or undefined and
  // callers can fall back with `??`.
  return colors.map(color => color[field]).find(Boolean);
}
