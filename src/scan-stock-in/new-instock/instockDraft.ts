import type { AssociationPriceField, AssociationRow, SkuMapping } from '#/import-association/AssociationRow';
import { skuMappingKey } from '#/import-association/skuMapping';
import { type FactoryClassId, PRODUCT_INSTOCK_FACTORY_CLASS_ID } from '#/instock-lookups/instockModes';
import type { SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import { isUsableCurrencyId } from '#/order/lines/currencies';
import { DateFormat, DateFormatter } from '#/utils/DateFormatter';
import { mergePriceFieldsByKey } from '../scanInstock';
import type { ScannedSaleOrder, ScannedSaleOrderProduct, ScannedSaleOrderSku } from '../scannedSaleOrder';

/** The stock-in that a supplier's scanned sale order becomes. */
export interface InstockDraft {
  supplier: SupplierCandidate;
  saleOrder: ScannedSaleOrder;
  factoryClassId: FactoryClassId;
  /** Of the goods. */
  currencyId: string;
  receiptNo: string;
  /** As the user writes dates. */
  instockDate: string;
  warehouseId: string;
  warehouseName: string;
  /** The user has typed one that isn't there, and doesn't mean the default one. */
  isWarehouseUnknown: boolean;
  logisticsId: string;
  logisticsName: string;
  freightAmount: string;
  freightCurrencyId: string;
  detailRows: readonly InstockDetailRow[];
}

/** One of the supplier's products. */
export interface InstockDetailRow {
  /** That of its association row. */
  key: string;
  supplierProductNo: string;
  localProductNo: string;
  /** Stored with this company's item. */
  priceFields: readonly AssociationPriceField[];
  /** What the supplier takes for it, each price once. */
  priceLabels: readonly string[];
  skuLines: readonly InstockSkuLine[];
}

/** One of the supplier's SKUs: his names and figures, with what it is here. */
export interface InstockSkuLine {
  id: string;
  orderProductId: string;
  orderColorId: string;
  orderSizeId: string;
  localProductId: string;
  localColorId: string;
  localSizeId: string;
  localProductNo: string;
  supplierColorName: string;
  localColorName: string;
  supplierSizeName: string;
  localSizeName: string;
  /** Cartons, where the supplier counts them. */
  quantity: number;
  quantityText: string;
  /** Of cloth. */
  rolls?: string;
  /** Pieces in a carton. */
  capability?: number;
  capabilityText: string;
  dozen?: number;
  /** "2" for an opened carton. */
  mantissa?: string;
  unitPrice: number;
  unitPriceText: string;
  /** What remains to be paid, such as "0.8". */
  discount?: string;
  discountShow?: string;
  amount: number;
  /** Of this company's colour, else of the supplier's. */
  imageUrl: string | null;
  missingProduct: boolean;
  missingColor: boolean;
  missingSize: boolean;
}

/** What the scan and the association hand over. */
export interface InstockSource {
  supplier: SupplierCandidate;
  saleOrder: ScannedSaleOrder;
  associationRows?: readonly AssociationRow[];
  factoryClassId?: FactoryClassId;
}

export function buildInstockDraft(
  source: InstockSource,
  dateFormat: DateFormat = DateFormat.ISO,
  warehouse = { id: source.saleOrder.warehouseId, name: source.saleOrder.warehouseName },
): InstockDraft {
  const { supplier, saleOrder, factoryClassId } = source;
  return {
    supplier,
    saleOrder,
    factoryClassId: factoryClassId ?? PRODUCT_INSTOCK_FACTORY_CLASS_ID,
    currencyId: [supplier.currency_id, saleOrder.currencyId].find(isUsableCurrencyId) ?? '',
    receiptNo: saleOrder.saleOrderNo,
    instockDate: DateFormatter.now(dateFormat),
    warehouseId: warehouse.id,
    warehouseName: warehouse.name,
    isWarehouseUnknown: false,
    logisticsId: '',
    logisticsName: '',
    freightAmount: '',
    freightCurrencyId: '',
    detailRows: buildInstockGroups(source),
  };
}

/** The supplier's products with what they are here by now. */
export function buildInstockGroups({
  saleOrder,
  associationRows = [],
}: Pick<InstockSource, 'saleOrder' | 'associationRows'>): InstockDetailRow[] {
  const rowsByKey = new Map<string, AssociationRow>();
  for (const row of associationRows) {
    if (!rowsByKey.has(row.upstream.key)) rowsByKey.set(row.upstream.key, row);
  }
  return saleOrder.products.map(product => detailRow(product, rowsByKey.get(product.key)));
}

function detailRow(product: ScannedSaleOrderProduct, row: AssociationRow | undefined): InstockDetailRow {
  const skuLines = product.skus.map(sku => skuLine(product, sku, row));
  const prices = skuLines.map(({ unitPriceText, unitPrice }) => unitPriceText || String(unitPrice));
  const known = row?.local.priceFields ?? [];
  return {
    key: product.key,
    supplierProductNo: product.supplierProductNo,
    localProductNo: row?.local.localProductNo ?? '',
    priceFields: known.length > 0 ? known : mergePriceFieldsByKey(product),
    priceLabels: [...new Set(prices)],
    skuLines,
  };
}

const unmapped: SkuMapping = { localColorId: '', localColorName: '', localSizeId: '', localSizeName: '' };

function skuLine(
  product: ScannedSaleOrderProduct,
  sku: ScannedSaleOrderSku,
  row: AssociationRow | undefined,
): InstockSkuLine {
  const { localProductId = '', localProductNo = '', autoLinkPicMap } = row?.local ?? {};
  const { localColorId, localColorName, localSizeId, localSizeName } =
    row?.local.skuMappings[skuMappingKey(sku.colorName, sku.sizeName)] ?? unmapped;
  const colorPicture =
    (localColorId !== '' && (autoLinkPicMap?.[localColorId] ?? autoLinkPicMap?.default)) || null;
  return {
    id: sku.id,
    orderProductId: product.orderProductId || product.key,
    orderColorId: sku.orderColorId,
    orderSizeId: sku.orderSizeId,
    localProductId,
    localColorId,
    localSizeId,
    localProductNo,
    supplierColorName: sku.colorName,
    localColorName,
    supplierSizeName: sku.sizeName,
    localSizeName,
    quantity: sku.quantity,
    quantityText: sku.quantityText,
    rolls: sku.rolls,
    capability: sku.capability,
    capabilityText: sku.capabilityText,
    dozen: sku.dozen,
    mantissa: sku.mantissa,
    unitPrice: sku.unitPrice,
    unitPriceText: sku.unitPriceText,
    discount: sku.discount,
    discountShow: sku.discountShow,
    amount: amountOf(sku),
    imageUrl: colorPicture ?? (sku.order_product_pic?.file_url || null),
    missingProduct: localProductNo === '',
    missingColor: localColorName === '',
    missingSize: sku.sizeName.trim() !== '' && localSizeName === '',
  };
}

function amountOf({ sumQuantity, unitPrice, discount = '' }: ScannedSaleOrderSku): number {
  const remaining = discount === '' ? 1 : Number(discount);
  const amount = sumQuantity * unitPrice * (Number.isFinite(remaining) ? remaining : 1);
  // Without the remainders of binary numbers, which would round a half down.
  return Number(amount.toPrecision(15));
}
