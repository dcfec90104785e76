/*
 * Makes the price text for the cart from a number and a display configuration, and puts the
 * supplier's currency into that configuration for purchases.
 */
import { type ProductSupplier, productSupplierData } from '#/order/lines/cartProduct';
import { currencySymbolForIdOrNo } from '#/order/lines/currencies';
import type { OrderType } from '#/order/lines/saleInfo';
import type { ProductPriceDisplayConfig } from '#/products/ProductPriceDisplayConfig';
import { formatProductPrice } from '#/products/productPriceDisplay';

/** Stands for a price that is still on its way. */
export const cartPriceLoadingPlaceholder = '--';

/** "12.50 €" becomes "12.5 €". */
export function compactPriceDisplayText(text: string): string {
  // The decimals match as briefly as they can, with zeros after them up to a non-digit. "12.50 €"
  // keeps "5", "7.000" keeps nothing and loses its point. "1,234.50" doesn't match and stays.
  return text.replace(/^(-?\d+)\.(\d*?)0*(?!\d)/, (_, whole, decimals) =>
    decimals === '' ? whole : `${whole}.${decimals}`,
  );
}

export function formatCartHeaderPriceText(
  price: number | undefined,
  display: ProductPriceDisplayConfig,
  isPending = false,
): string {
  // Comes before the pending check, so a hidden price doesn't show a placeholder either.
  if (!display.visible) return '';
  if (isPending || price === undefined || !Number.isFinite(price)) return cartPriceLoadingPlaceholder;
  return compactPriceDisplayText(formatProductPrice(price, display));
}

/** Purchase prices are in the supplier's currency. */
export function resolveCartProductPriceDisplay(
  display: ProductPriceDisplayConfig,
  orderType: OrderType,
  product: ProductSupplier | null | undefined,
): ProductPriceDisplayConfig {
  if (orderType !== 'stock-in-order' || !product) return display;
  const supplier = productSupplierData(product);
  // `||` also passes over empty texts: symbol first, then id, then name.
  const currencySymbol =
    supplier.supplierCurrencySymbol ||
    currencySymbolForIdOrNo(supplier.supplierCurrencyId) ||
    currencySymbolForIdOrNo(supplier.supplierCurrencyName);
  // Without a change the same object goes back.
  return currencySymbol === '' || currencySymbol === display.currencySymbol
    ? display
    : { ...display, currencySymbol };
}
