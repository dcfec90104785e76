/*
 * Turns a flat list of tag exceptions into the nested goods of an import: stock-ins, then
 * products, colours and sizes. Each level groups the entries it is given by a key and hands just
 * that group to the next level, so a size is built from entries that already share stock-in,
 * product and colour. Names and ids come from the first entry of a group, while quantities are
 * counted afresh from all its entries. The `upstream` flag decides whose ids and names lead, and
 * goes unchanged through the levels, since the keys of one level build on those above.
 */
import type {
  AssociationColor,
  AssociationProduct,
  AssociationSize,
  ImportedGroup,
} from '#/import-association/associationRecords';
import type { StockInRfidException } from '#/order/draft/rfidExceptions';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { firstTextValue } from '#/order/lines/orderTexts';
import { epcsOfException } from '#/rfid/stockInRfidExceptions';
import { groupedBy } from '#/utils/groupedBy';
import { trimmedText } from '#/utils/textOf';

type Exceptions = readonly StockInRfidException[];

/** So many tags wait for the user. */
export function countRfidExceptions(entries: Exceptions = []): number {
  // Counts tags rather than entries, as one entry may stand for several; see countOf.
  return sumOrderQuantities(entries.map(countOf));
}

/** Goods that came in with other stock-ins, by those. */
export function rfidExceptionsToImportedGroups(entries: Exceptions = []): ImportedGroup[] {
  // Numbers that differ only in surrounding spaces make one group. The goods in it are named as
  // the company names them.
  return [...groupedBy(entries, entry => trimmedText(entry.instockNo))].map(([orderNo, own]) => ({
    orderNo,
    instockId: firstTextValue(...own.map(({ instockId }) => instockId)) || undefined,
    operatorName: firstTextValue(...own.map(({ operatorName }) => operatorName)),
    products: rfidExceptionProducts(own, false),
  }));
}

/**
 * The goods behind the tags by product, colour and size: with `upstream` as the supplier names them, and those of each
 * supplier apart; else as the company does.
 */
export function rfidExceptionProducts(entries: Exceptions = [], upstream: boolean): AssociationProduct[] {
  return [...groupedBy(entries, entry => rfidExceptionProductKey(entry, upstream))].map(([key, own]) => {
    // The first entry speaks for the whole group, except for the price, which is the first one
    // defined: a price of 0 is kept and not passed over.
    const { productNo, ...first } = firstOf(own);
    // A supplier's product with an id but no number shows its id instead.
    const orderProductNo = text(firstTextValue(first.orderProductNo, first.orderProductId));
    return {
      associationKey: key,
      orderProductId: text(first.orderProductId),
      orderProductNo,
      productNo: firstTextValue(...inOrder(upstream, orderProductNo, productNo), first.epc),
      linkedProductId: text(first.productId),
      linkedProductNo: text(productNo),
      linkedImageUrl: text(first.productPic),
      supplierId: text(first.supplierId),
      supplierName: text(first.supplierName),
      purchaseUnitPrice: own.find(({ price }) => price !== undefined)?.price,
      quantity: countRfidExceptions(own),
      colors: colorsOf(own, upstream),
    };
  });
}

/**
 * With `upstream`, supplier product 7 of supplier 3 gets the key "7#3"; without it, the company's
 * product id stands alone.
 */
export function rfidExceptionProductKey(entry: StockInRfidException, upstream: boolean): string {
  const { orderProductId, orderProductNo, productId, productNo, supplierId } = entry;
  // Each side falls back to the other's id, so goods known to one side alone still group together.
  const goods = upstream
    ? firstTextValue(orderProductId, orderProductNo, productId)
    : firstTextValue(productId, productNo, orderProductId);
  // Goods without any id are kept apart by their tag, or they would all merge under one blank key.
  if (goods === '') return normalizedEpc(entry.epc);
  return upstream && trimmedText(supplierId) !== '' ? `${goods}#${trimmedText(supplierId)}` : goods;
}

/** What the company has no colour for can't be told apart but by its tags. */
export function rfidExceptionColorKey(entry: StockInRfidException, upstream: boolean): string {
  // Continuing the example, colour 5 of "7#3" becomes "7#3#5". With `upstream` a blank colour is
  // allowed and gives "7#3#", one colour for all such tags.
  const colorId = trimmedText(upstream ? entry.orderColorId : entry.colorId);
  if (!upstream && colorId === '') return normalizedEpc(entry.epc);
  return `${rfidExceptionProductKey(entry, upstream)}#${colorId}`.toUpperCase();
}

export function rfidExceptionSkuKey(entry: StockInRfidException, upstream: boolean): string {
  // Size 2 of that colour becomes "7#3#5#2". Without `upstream`, a known size of an unknown colour
  // still starts with the tag, because the colour key does.
  const sizeId = trimmedText(upstream ? entry.orderSizeId : entry.sizeId);
  if (!upstream && sizeId === '') return normalizedEpc(entry.epc);
  return `${rfidExceptionColorKey(entry, upstream)}#${sizeId}`.toUpperCase();
}

function colorsOf(entries: Exceptions, upstream: boolean): AssociationColor[] {
  return [...groupedBy(entries, entry => rfidExceptionColorKey(entry, upstream))].map(([key, own]) => {
    // The name shown falls back to the company's colour id and at last to a dash, so a colour is
    // never nameless.
    const { colorId, colorName, orderColorId, orderColorName, ...first } = firstOf(own);
    return {
      associationKey: key,
      orderColorId: text(orderColorId),
      orderColorName: text(orderColorName),
      colorName: firstTextValue(...inOrder(upstream, orderColorName, colorName), colorId) || '-',
      linkedColorId: text(colorId),
      linkedColorName: upstream ? text(colorName) : undefined,
      linkedImageUrl: text(first.productPic),
      factoryPic: text(first.factoryPic),
      imageUrl: text(first.orderProductPic),
      quantity: countRfidExceptions(own),
      sizes: sizesOf(own, upstream),
    };
  });
}

function sizesOf(entries: Exceptions, upstream: boolean): AssociationSize[] {
  return [...groupedBy(entries, entry => rfidExceptionSkuKey(entry, upstream))].map(([key, own]) => {
    // Sizes are the last level: they keep the source entries themselves and each tag once, however
    // many entries name it.
    const { sizeId, sizeName, orderSizeId, orderSizeName, epc } = firstOf(own);
    return {
      associationKey: key,
      orderSizeId: text(orderSizeId),
      orderSizeName: text(orderSizeName),
      sizeName: firstTextValue(...inOrder(upstream, orderSizeName, sizeName), sizeId, epc),
      linkedSizeId: text(sizeId),
      linkedSizeName: upstream ? text(sizeName) : undefined,
      quantity: countRfidExceptions(own),
      epcList: [...new Set(own.flatMap(epcsOfException))],
      sources: own,
    };
  });
}

/** Of the supplier's name and the company's own the one that is shown first. */
function inOrder(upstream: boolean, theirs: unknown, own: unknown): unknown[] {
  return upstream ? [theirs, own] : [own, theirs];
}

function countOf(entry: StockInRfidException): number {
  // Tags outweigh the stated quantity: three tags with a quantity of 5 count 3. Without tags the
  // quantity counts, and one that is negative or no number counts 0.
  return epcsOfException(entry).length || Math.max(0, Number(entry.quantity) || 0);
}

/** Groups are never empty. */
function firstOf(entries: Exceptions): Partial<StockInRfidException> {
  return entries[0] ?? {};
}

function text(value: unknown): string | undefined {
  // Blank text becomes undefined, so that an optional field reads as absent and not as empty.
  return trimmedText(value) || undefined;
}
