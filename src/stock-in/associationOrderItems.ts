import { firstPresentNumber } from '#/data/serverValues';
import type {
  AssociationColor,
  AssociationProduct,
  AssociationSize,
} from '#/import-association/associationRecords';
import type { StockInRfidException } from '#/order/draft/rfidExceptions';
import type { OrderItem } from '#/order/lines/OrderItem';
import { orderLineAmount, sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { firstTextValue } from '#/order/lines/orderTexts';
import { lineEpcs } from '#/rfid/orderEpcs';
import { freeLineName } from '#/rfid/rfidSkuKeys';
import { epcsOfException } from '#/rfid/stockInRfidExceptions';
import { mostFrequentHighestPrice } from '#/rfid/stockInRfidPurchasePrices';
import { groupedBy } from '#/utils/groupedBy';
import { trimmedText } from '#/utils/textOf';

/** How the goods of the panel become lines of the order. */

interface Options {
  /** Supplier and price are those that the panel shows for the product, not those of each tag. */
  useProductAssociationValues?: boolean;
}

/** One line for each specification, price and supplier, and for each one of the supplier's own. */
export function associationProductsToOrderItems(
  products: readonly AssociationProduct[],
  { useProductAssociationValues = false }: Options = {},
): OrderItem[] {
  const lines = products.flatMap(product =>
    product.colors.flatMap(color =>
      color.sizes.flatMap(size =>
        (size.sources ?? []).map(source =>
          lineOf({ product, color, size, source }, useProductAssociationValues),
        ),
      ),
    ),
  );
  return joinedLines(lines, line =>
    joinedKey([
      ...purchaseParts(line),
      // May be missing, like any other part.
      line.orderProductId,
      line.orderColorId,
      line.orderSizeId,
    ]),
  );
}

/** What the server made of goods that were mapped: of one specification, supplier and price there is one line. */
export function mergeMappedItems(lines: readonly OrderItem[]): OrderItem[] {
  return joinedLines(lines, line => (isKnownSku(line) ? joinedKey(purchaseParts(line)) : undefined));
}

/** Goods that are taken over from other stock-ins cost the same whatever they cost there. */
export function mergeImportedItemsByDownstreamSku(lines: readonly OrderItem[]): OrderItem[] {
  return joinedLines(lines, line => {
    const sku = skuParts(line);
    return sku.every(part => part !== '') ? joinedKey(sku) : undefined;
  });
}

/** Lines that the order already has may be called the same. */
export function withFreeLineKeys(
  lines: readonly OrderItem[],
  existing: readonly OrderItem[],
): readonly OrderItem[] {
  const all = [...existing];
  for (const line of lines) {
    const id = freeLineName(line.id, all);
    all.push({ ...line, id, lineKey: id });
  }
  return all;
}

interface Specification {
  product: AssociationProduct;
  color: AssociationColor;
  size: AssociationSize;
  source: StockInRfidException;
}

function lineOf({ product, color, size, source }: Specification, ofPanel: boolean): OrderItem {
  const productId = text(product.linkedProductId);
  const colorId = text(color.linkedColorId);
  const sizeId = text(size.linkedSizeId);
  const orderProductId = text(source.orderProductId) ?? product.orderProductId;
  const orderColorId = text(source.orderColorId) ?? color.orderColorId;
  const orderSizeId = text(source.orderSizeId) ?? size.orderSizeId;
  // Products that the panel linked to none are created under the supplier's number.
  const isNew = ofPanel && !productId;
  const productNo = firstTextValue(product.linkedProductNo, isNew ? '' : product.productNo);
  const isOfProduct = ofPanel || product.supplierSelectedForImport;
  const supplier = isOfProduct || !source.supplierId ? product : source;
  const epcTags = epcsOfException(source);
  return priced(
    {
      id: [
        'rfid-associated',
        productId ?? orderProductId,
        colorId ?? orderColorId,
        sizeId ?? orderSizeId,
      ].join('-'),
      productId,
      productNo,
      productName: productNo,
      colorId,
      colorName: firstTextValue(color.linkedColorName, color.colorName),
      sizeId,
      sizeName: firstTextValue(size.linkedSizeName, size.sizeName),
      orderProductId,
      orderProductNo: text(source.orderProductNo) ?? product.orderProductNo,
      orderColorId,
      orderColorName: text(source.orderColorName) ?? color.orderColorName,
      orderSizeId,
      orderSizeName: text(source.orderSizeName) ?? size.orderSizeName,
      supplierId: text(supplier.supplierId),
      supplierName: text(supplier.supplierName),
      imageUrl: color.linkedImageUrl ?? color.imageUrl,
      discount: 0,
      capability: 1,
      dozen: 1,
      mantissa: '1',
      epcTags,
    },
    firstPresentNumber(ofPanel ? text(product.purchaseUnitPrice) : undefined, text(source.price)) ?? 0,
    epcTags.length,
  );
}

/** Lines of one key become one, in the place of the first; those without a key stay as they are. */
function joinedLines(
  lines: readonly OrderItem[],
  keyOf: (line: OrderItem) => string | undefined,
): OrderItem[] {
  return [...groupedBy(lines, line => keyOf(line) ?? line).values()].flatMap(own => {
    const [first] = own;
    if (!first || own.length === 1) return own;
    const quantity = sumOrderQuantities(own.map(line => line.quantity));
    const imageUrl = own.find(line => line.imageUrl)?.imageUrl;
    const epcTags = [...new Set(lineEpcs(own))];
    return priced({ ...first, imageUrl, epcTags }, mostFrequentHighestPrice(own) ?? 0, quantity);
  });
}

function priced(
  line: Omit<OrderItem, 'price' | 'quantity' | 'amount' | 'priceText'>,
  price: number,
  quantity: number,
): OrderItem {
  const amount = orderLineAmount(quantity, line.capability ?? 1, price, line.discount);
  return { ...line, price, quantity, amount, priceText: `${price}×${quantity}` };
}

function isKnownSku({ productId, colorId, sizeId }: OrderItem): boolean {
  return [productId, colorId, sizeId].every(id => trimmedText(id) !== '');
}

function skuParts(line: OrderItem): string[] {
  return [
    firstTextValue(line.productId, line.productNo),
    firstTextValue(line.colorId, line.colorName),
    firstTextValue(line.sizeId, line.sizeName),
  ];
}

function purchaseParts(line: OrderItem): unknown[] {
  return [firstTextValue(line.supplierId, line.supplierName), ...skuParts(line), line.price];
}

function joinedKey(parts: readonly unknown[]): string {
  return JSON.stringify(parts.map(part => trimmedText(part).toUpperCase()));
}

function text(value: unknown): string | undefined {
  return trimmedText(value) || undefined;
}
