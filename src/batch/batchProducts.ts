import type { BatchProduct } from '#/order/lines/orderItemConversions';
import { isRecord } from '#/utils/isRecord';

/** The lines of an order as a batch screen gets them, and as it hands them back. */

const productFields = ['product_id', 'productId', 'product_no', 'product_name', 'color_id', 'size_id'];

/** A list, the JSON text of one, or a record that holds nothing but lines; anything else is no line. */
export function parseRouteProducts(input: unknown): readonly unknown[] {
  if (Array.isArray(input)) return input;
  if (typeof input === 'string') return listInText(input);
  const values = isRecord(input) ? Object.values(input) : [];
  return values.every(isRecord) ? values : [];
}

export function normalizeCartProducts(input: unknown): BatchProduct[] {
  return parseRouteProducts(input).flatMap(entry => {
    if (!isRecord(entry)) return [];
    // Some hosts wrap each line: {key, value}.
    const product = isRecord(entry.value) && namesProduct(entry.value) ? entry.value : entry;
    return namesProduct(product) ? [{ ...product }] : [];
  });
}

export function cartProductsToNativePayload(products: readonly BatchProduct[]): BatchProduct[] {
  return products.map(product => ({ ...product }));
}

/** The first field that is there; an empty text is. */
export function fieldText(product: BatchProduct, fields: readonly string[], fallback = ''): string {
  const field = fields.find(name => product[name] != null);
  return field === undefined ? fallback : String(product[field]);
}

/** The number at the start of a text; 0 where there is none. */
export function leadingNumber(value: unknown): number {
  const number = Number.parseFloat(String(value));
  return Number.isFinite(number) ? number : 0;
}

function listInText(text: string): readonly unknown[] {
  try {
    const value: unknown = JSON.parse(text);
    return Array.isArray(value) ? value : [];
  } catch {
    // The next source may have lines.
    return [];
  }
}

function namesProduct(product: BatchProduct): boolean {
  return productFields.some(field => product[field] != null);
}
