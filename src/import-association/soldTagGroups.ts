/*
 * Turns tags that were already sold into the groups of products the import shows, and finds the
 * way back from accepted products to the tags. Going there, tags are grouped by order, then by
 * product, colour and size, each level working on the tags of the one above. Going back, only the
 * normalized EPCs in the sizes count, so the caller may pass whole products or ones cut down to
 * some colours or sizes.
 */
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { groupedBy } from '#/utils/groupedBy';
import { trimmedText } from '#/utils/textOf';
import type {
  AssociationColor,
  AssociationProduct,
  AssociationSize,
  ImportedGroup,
} from './associationRecords';

/** Tags that wait for the user's decision, by the order that holds them, then by product, colour and size. */
export function salesOrderRfidExceptionsToImportedGroups(
  exceptions: readonly SoldEpcException[],
): ImportedGroup[] {
  // The operator is part of the key, so one order handled by two operators gives two groups.
  const orders = groupedBy(exceptions, tag =>
    [tag.saleOrderId, orderLabel(tag), tag.operatorName].map(trimmedText).join('#'),
  );
  return [...orders.values()].flatMap(tags => {
    const [first] = tags;
    if (!first) return [];
    return {
      orderNo: orderLabel(first),
      operatorName: trimmedText(first.operatorName),
      products: productsOf(tags),
    };
  });
}

/** The waiting tags of the products, colours or sizes that the user lets in. */
export function salesOrderRfidExceptionsForImportedProducts(
  exceptions: readonly SoldEpcException[],
  products: readonly AssociationProduct[],
): SoldEpcException[] {
  // Both sides are normalized, or the same tag written differently wouldn't be found. Where an EPC
  // waits twice, the later exception wins.
  const waiting = new Map(exceptions.map(tag => [normalizedEpc(tag.epc), tag]));
  const sizes = products.flatMap(product => product.colors.flatMap(color => color.sizes));
  const epcs = new Set(sizes.flatMap(size => size.epcList ?? []).map(normalizedEpc));
  // An empty EPC identifies no tag and would otherwise match any waiting one that is empty, too.
  epcs.delete('');
  // The set yields each exception once, in the order of the products. EPCs that aren't waiting are
  // passed over.
  return [...epcs].flatMap(epc => waiting.get(epc) ?? []);
}

function productsOf(tags: readonly SoldEpcException[]): AssociationProduct[] {
  return [...groupedBy(tags, productKey)].map(([key, own]) => ({
    associationKey: key,
    productNo: firstText(own, productLabel),
    linkedProductId: firstText(own, tag => tag.productId) || undefined,
    linkedImageUrl: firstText(own, tag => tag.imageUrl) || undefined,
    quantity: own.length,
    colors: colorsOf(own, key),
  }));
}

function colorsOf(tags: readonly SoldEpcException[], key: string): AssociationColor[] {
  // The parent's key goes in front, which keeps equal colours of two products apart: product 7,
  // colour 3 and size 5 give "7", "7#3" and "7#3#5". Tags with the same id belong together even if
  // their names differ; the first one's name is shown.
  return [...groupedBy(tags, tag => `${key}#${trimmedText(tag.colorId) || colorLabel(tag)}`)].map(
    ([colorKey, own]) => ({
      associationKey: colorKey,
      colorName: firstText(own, colorLabel),
      linkedColorId: firstText(own, tag => tag.colorId) || undefined,
      linkedImageUrl: firstText(own, tag => tag.imageUrl) || undefined,
      quantity: own.length,
      sizes: sizesOf(own, colorKey),
    }),
  );
}

function sizesOf(tags: readonly SoldEpcException[], key: string): AssociationSize[] {
  return [...groupedBy(tags, tag => `${key}#${trimmedText(tag.sizeId) || sizeLabel(tag)}`)].map(
    ([sizeKey, own]) => ({
      associationKey: sizeKey,
      sizeName: firstText(own, sizeLabel),
      linkedSizeId: firstText(own, tag => tag.sizeId) || undefined,
      quantity: own.length,
      epcList: [...new Set(own.map(tag => normalizedEpc(tag.epc)))],
    }),
  );
}

/**
 * Goes by the id, and by the label where there is none, so tags without an id still meet under the
 * same product number.
 */
function productKey(tag: SoldEpcException): string {
  return trimmedText(tag.productId) || productLabel(tag);
}

/** What is unknown goes by the next best name. */
function orderLabel(tag: SoldEpcException): string {
  return trimmedText(tag.saleOrderNo) || trimmedText(tag.saleOrderId) || '已售';
}

function productLabel(tag: SoldEpcException): string {
  // The EPC comes last, so tags about which nothing else is known become a product each instead of
  // one mixed product.
  return [tag.productNo, tag.productName, tag.productId, tag.epc].map(trimmedText).find(Boolean) ?? '';
}

function colorLabel(tag: SoldEpcException): string {
  // Unlike products and sizes, colours without name and id share one label and so fall into one
  // group.
  return trimmedText(tag.colorName) || trimmedText(tag.colorId) || '-';
}

function sizeLabel(tag: SoldEpcException): string {
  return [tag.sizeName, tag.sizeId, tag.epc].map(trimmedText).find(Boolean) ?? '';
}

/**
 * Reads the first tag alone and gives '' for an empty list; callers turn '' into undefined where a
 * link is optional.
 */
function firstText(tags: readonly SoldEpcException[], read: (tag: SoldEpcException) => unknown): string {
  const [first] = tags;
  return first ? trimmedText(read(first)) : '';
}
