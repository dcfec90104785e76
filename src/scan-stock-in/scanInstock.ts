import type { AssociationRow } from '#/import-association/AssociationRow';
import { fetchAssociationProductColorImageMaps } from '#/import-association/associationPictures';
import { isProductFullyAssociated, purchaseFieldFromUpstream } from '#/import-association/associationRules';
import { skuMappingKey } from '#/import-association/skuMapping';
import {
  type FactoryClassId,
  getInstockModeConfig,
  isAccessoryInstock,
  PRODUCT_INSTOCK_FACTORY_CLASS_ID,
} from '#/instock-lookups/instockModes';
import type { ApiEnvelope } from '#/network/envelope';
import { httpClient } from '#/network/HttpClient';
import { normalizeProductBarcode } from '#/order/cart/barcodeLookup';
import { presentNumberValue } from '#/order/lines/orderValueHelpers';
import { useAppStore } from '#/store/useAppStore';
import { encodeBase64 } from '#/utils/encodeBase64';
import { groupedBy } from '#/utils/groupedBy';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import { highestPriceFields } from './highestPriceFields';
import type { ScannedSaleOrder, ScannedSaleOrderProduct, ScannedSaleOrderSku } from './scannedSaleOrder';

/** From a scanned code to the supplier's order, and from there to the rows in which it is mapped. */

export interface ScanParams {
  tk: string;
}

/** The supplier's system collects the order while this one waits. */
const SCAN_TIMEOUT = 200_000;

/** The token in an address or in a loose query; empty when there is none. */
export function extractQrcodeTk(text: string): string {
  const code = text.trim();
  // React Native's own `URL` takes nearly any text for an address.
  const address = /^[a-z][a-z\d+.-]*:\/\/[^?#]*(?:\?([^#]*))?/i.exec(code);
  const token = address
    ? /(?:^|&)tk=([^&]*)/.exec(address[1] ?? '')?.[1]
    : /(?:^|[?&])tk=([^&#]*)/i.exec(code)?.[1];
  return decoded(token ?? '').trim();
}

/** Undefined when the text is no code of a sale order for this mode. */
export function getSaleOrderScanParams(
  text: string,
  factoryClassId: FactoryClassId = PRODUCT_INSTOCK_FACTORY_CLASS_ID,
): ScanParams | undefined {
  const code = text.trim();
  if (modeOf(factoryClassId).scanParamsStrategy === 'base64_tk') {
    return namesRecord(code) ? { tk: encodeBase64(code) } : undefined;
  }
  const tk = extractQrcodeTk(code);
  return tk === '' ? undefined : { tk };
}

/** The answer as it came, or the error that stands for a missing one. */
export function getSaleOrderByScanParams(
  params: ScanParams,
  supplierId: string | number = '',
  factoryClassId: FactoryClassId = PRODUCT_INSTOCK_FACTORY_CLASS_ID,
): Promise<ApiEnvelope> {
  return httpClient.get(
    modeOf(factoryClassId).scanOrderApi,
    { ...params, ...(supplierId && { factory_id: supplierId }) },
    {
      timeout: SCAN_TIMEOUT,
      showToast: false,
      networkToast: true,
      showLoading: true,
      loadingMessage: `${t('instock_fetching_instock_detail')}...`,
    },
  );
}

export function getSaleOrderByQrcodeTk(
  token: string,
  supplierId: string | number = '',
  { preCreate = false, factoryClassId }: { preCreate?: boolean; factoryClassId?: FactoryClassId } = {},
): Promise<ApiEnvelope> {
  const params = { tk: token.trim(), ...(preCreate && { pre_create: 1 }) };
  return getSaleOrderByScanParams(params, supplierId, factoryClassId);
}

export function getProductInfoByBarcode(text: string): Promise<ApiEnvelope> {
  return httpClient.post(
    '/App/getInfoByBarcode',
    { barcode: normalizeProductBarcode(text) },
    { showLoading: true, showToast: false, networkToast: true },
  );
}

/** Whether the goods can be booked without a question. */
export function isSaleOrderFullyAssociated(saleOrder: ScannedSaleOrder | null | undefined): boolean {
  const products = saleOrder?.products ?? [];
  return (
    products.length > 0 &&
    products.every(product => isProductFullyAssociated(saleOrderProductToAssociationRow(product)))
  );
}

/** The rows to map, with the pictures of what is mapped already. */
export async function fetchAssociationContext({
  saleOrder,
  factoryClassId,
}: {
  saleOrder: ScannedSaleOrder | null | undefined;
  factoryClassId?: FactoryClassId;
}): Promise<{ products: AssociationRow[] }> {
  if (!saleOrder) throw new Error('Missing saleOrder from scan flow');
  const rows = saleOrder.products.map(saleOrderProductToAssociationRow);
  try {
    return { products: await withPictures(rows, factoryClassId) };
  } catch (error) {
    console.error('[scanInstock] fetch auto link color images failed:', error);
    return { products: rows };
  }
}

export function saleOrderProductToAssociationRow(product: ScannedSaleOrderProduct): AssociationRow {
  const priceFields = mergePriceFieldsByKey(product);
  const skus = product.skus.map(({ colorName, sizeName, unitPrice }) => ({
    colorName,
    sizeName,
    saleUnitPrice: String(unitPrice),
  }));
  const row: AssociationRow = {
    upstream: {
      key: product.key,
      lineIndex: product.lineIndex,
      supplierProductNo: product.supplierProductNo,
      factory_pic: product.factory_pic,
      imageUrl: product.imageUrl,
      skus,
      saleUnitPriceLabel:
        [...new Set(skus.map(({ saleUnitPrice }) => saleUnitPrice))].join('、') ||
        highestPurchasePrice(priceFields),
    },
    local: {
      localProductId: product.localProductId ?? '',
      localProductNo: product.localProductNo ?? '',
      product_pic: product.product_pic,
      imageUrl: product.localImageUrl,
      priceFields,
      skuMappings: mappingsOf(product.skus, sku => sku.isRelated === true),
    },
    isRelated: product.isRelated === true && product.skus.every(sku => sku.isRelated),
  };
  return {
    ...row,
    local: {
      ...row.local,
      priceFields: priceFields.length > 0 ? priceFields : [purchaseFieldFromUpstream(row)],
      ...(isProductFullyAssociated(row) && { skuMappings: mappingsOf(product.skus, () => true) }),
    },
  };
}

/** The price fields of a product and of its SKUs: of each kind the one with the highest price. */
export function mergePriceFieldsByKey({
  priceFields = [],
  skus,
}: Pick<ScannedSaleOrderProduct, 'priceFields' | 'skus'>) {
  const all = [...priceFields, ...skus.flatMap(sku => sku.priceFields)];
  return highestPriceFields(all.map(field => ({ field, price: presentNumberValue(field.value) })));
}

/**
 * A card has one field for each colour and size, so that an SKU without its own has what is shown there. What is settled
 * for one of them counts as chosen: a colour picked for another product must not replace it unseen.
 */
function mappingsOf(
  skus: readonly ScannedSaleOrderSku[],
  isSettled: (sku: ScannedSaleOrderSku) => boolean,
): AssociationRow['local']['skuMappings'] {
  const colors = groupedBy(skus, ({ colorName }) => colorName);
  const sizes = groupedBy(skus, ({ sizeName }) => sizeName.trim());
  return Object.fromEntries(
    skus.map(sku => {
      const ofColor = colors.get(sku.colorName) ?? [];
      const ofSize = (sku.sizeName.trim() !== '' && sizes.get(sku.sizeName.trim())) || [sku];
      const { localColorId = '', localColorName = '' } = [sku, ...ofColor].find(hasColor) ?? sku;
      const { localSizeId = '', localSizeName = '' } = [sku, ...ofSize].find(hasSize) ?? sku;
      return [
        skuMappingKey(sku.colorName, sku.sizeName),
        {
          localColorId,
          localColorName,
          localSizeId,
          localSizeName,
          ...(ofColor.some(other => isSettled(other) && other.localColorId) && { colorTouched: true }),
          ...(ofSize.some(other => isSettled(other) && other.localSizeId) && { sizeTouched: true }),
        },
      ];
    }),
  );
}

const hasColor = (sku: ScannedSaleOrderSku) => sku.localColorId || sku.localColorName;
const hasSize = (sku: ScannedSaleOrderSku) => sku.localSizeId || sku.localSizeName;

function highestPurchasePrice(fields: AssociationRow['local']['priceFields']): string {
  const prices = fields
    .filter(({ kind }) => kind === 'purchase')
    .map(({ value }) => Number(value))
    .filter(Number.isFinite);
  return prices.length > 0 ? String(Math.max(...prices)) : '';
}

async function withPictures(
  rows: AssociationRow[],
  factoryClassId: FactoryClassId | undefined,
): Promise<AssociationRow[]> {
  const ids = rows.map(({ local }) => local.localProductId).filter(id => id !== '');
  if (ids.length === 0) return rows;
  const { apiUrl, picPath } = useAppStore.getState().settings;
  const serverRoot = apiUrl.replace('/api.php', '');
  const maps = await fetchAssociationProductColorImageMaps(ids, serverRoot, picPath, factoryClassId);
  return rows.map(row => {
    const autoLinkPicMap = maps[trimmedText(row.local.localProductId)];
    if (!autoLinkPicMap) return row;
    const main = isAccessoryInstock(factoryClassId) ? autoLinkPicMap.default : undefined;
    return {
      ...row,
      local: {
        ...row.local,
        autoLinkPicMap,
        ...(main && { imageUrl: main, product_pic: { file_url: main, pics_path: '', cover: 0 } }),
      },
    };
  });
}

function modeOf(factoryClassId: FactoryClassId) {
  return getInstockModeConfig(factoryClassId, useAppStore.getState().fixConfiguration);
}

/** A cloth order's code is the order's own record. */
function namesRecord(text: string): boolean {
  try {
    const record: unknown = JSON.parse(text);
    return isRecord(record) && trimmedText(record.id) !== '';
  } catch {
    return false;
  }
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return '';
  }
}
