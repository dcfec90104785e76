import { Network } from '#/network/Network';
import { trimmedText } from '#/utils/textOf';
import { presentNumberValue } from './orderValueHelpers';

export interface StockInProductPriceResult {
  ok: boolean;
  info: string;
  /** Absent where the supplier has none. */
  price?: number;
}

/** What one supplier takes for a product in one currency. Never rejects; callers decide what the user sees. */
export async function fetchStockInProductPrice(request: {
  productId: unknown;
  supplierId: unknown;
  currencyId: unknown;
}): Promise<StockInProductPriceResult> {
  const productId = trimmedText(request.productId);
  if (productId === '') return { ok: false, info: '' };
  const { ok, info, body } = await Network.session.post('/Ajax/getInstockPrice', {
    body: {
      product_id: productId,
      factory_id: trimmedText(request.supplierId),
      currency_id: trimmedText(request.currencyId),
    },
    bodyFormat: 'formUrlEncoded',
    logError: false,
    showToast: false,
  });
  if (!ok || !body) return { ok: false, info };
  const price = presentNumberValue(body.edml_instock_price ?? body.dml_instock_price);
  return { ok: true, info, ...(price !== undefined && { price }) };
}
