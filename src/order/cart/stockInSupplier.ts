import { type CartProduct, type ProductSupplier, productSupplierData } from '#/order/lines/cartProduct';
import type { OrderProductCartContext } from './cartSettings';

/**
 * Whom a stock-in order buys a product of, and in which currency: of the supplier that products are being entered for,
 * else of the product's own. All that is asked or stored for such a product goes by this one answer.
 */
export function stockInSupplier(context: OrderProductCartContext, product: CartProduct): ProductSupplier {
  const ofProduct = productSupplierData(product);
  const ofOrder = productSupplierData({
    supplierId: context.supplierId,
    supplierName: context.supplierName,
    supplierCurrencyId: context.currencyId,
    supplierCurrencyName: context.currencyName,
    supplierCurrencySymbol: context.currencySymbol,
  });
  const isNamed = Boolean(ofOrder.supplierId || ofOrder.supplierName);
  const sources = isNamed ? [ofOrder, ofProduct] : [ofProduct, ofOrder];
  const { supplierCurrencyId, supplierCurrencyName, supplierCurrencySymbol } =
    // Of one source alone: the name of one currency must not stand by the symbol of another.
    sources.find(source => source.supplierCurrencyId) ?? {};
  return {
    supplierId: sources.find(({ supplierId }) => supplierId)?.supplierId,
    supplierName: sources.find(({ supplierName }) => supplierName)?.supplierName,
    supplierCurrencyId,
    supplierCurrencyName,
    supplierCurrencySymbol,
  };
}
