/*
 * Builds the descriptor of a new order document and turns unknown values into plain JSON-like
 * data.
 */
import type { OrderDocumentDescriptor, OrderDocumentModules } from '#/order/draft/OrderDocumentDescriptor';
import type { OrderType } from '#/order/lines/saleInfo';

export type OrderJsonValue =
  null | boolean | number | string | OrderJsonValue[] | { [member: string]: OrderJsonValue };

/**
 * The Record type makes a new order type fail to compile until it has its module here.
 */
const moduleKeys: Record<OrderType, keyof OrderDocumentModules> = {
  'sales-order': 'sales',
  'pre-order': 'preOrder',
  'return-order': 'returnOrder',
  'stock-in-order': 'stockIn',
};

/** Of a new document. */
export function createOrderDocumentDescriptor(kind: OrderType): OrderDocumentDescriptor {
  // Looks at own members only, so a kind such as 'toString' gets no module instead of an inherited
  // function.
  const moduleKey = Object.hasOwn(moduleKeys, kind) ? moduleKeys[kind] : undefined;
  return { kind, meta: {}, modules: moduleKey ? { [moduleKey]: {} } : {}, extensions: {} };
}

/** A copy that can be stored with the draft: what the server sent may hold anything. */
export function toOrderJsonValue(value: unknown): OrderJsonValue {
  if (value == null) return null;
  if (typeof value === 'boolean' || typeof value === 'number' || typeof value === 'string') return value;
  // Array.from also visits holes, which become null; map would leave them.
  if (Array.isArray(value)) return Array.from(value, toOrderJsonValue);
  if (typeof value !== 'object') return String(value);
  // Takes own enumerable members, so a Date becomes {}. The value must not contain itself, or the
  // recursion wouldn't end.
  return Object.fromEntries(
    Object.entries(value).map(([member, nested]) => [member, toOrderJsonValue(nested)]),
  );
}
