import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import type { SqlRunner } from '#/order/lines/currencies';
import type { OrderItem } from '#/order/lines/OrderItem';
import { buildProductMasterByIdsSql } from '#/order/lines/productSql';
import { oncePerObject } from '#/utils/oncePerObject';
import { trimmedText } from '#/utils/textOf';

/** Lines carry their products' numbers and names as copies, which grow old while the order is open. */

/** Each once, in the order of their first lines. */
export function orderProductMasterIds(items: readonly OrderItem[]): string[] {
  return [...new Set(items.map(({ productId }) => trimmedText(productId)))].filter(id => id !== '');
}

/** Changes only with what a refresh looks at. */
export function orderProductMasterSignature(items: readonly OrderItem[]): string {
  return items.map(lineSignature).join();
}

const lineSignature = oncePerObject(({ productId, productNo, productName }: OrderItem) =>
  JSON.stringify([productId, productNo, productName].map(trimmedText)),
);

/** The very same list when nothing is out of date. */
export function applyOrderProductMasterRows(
  items: readonly OrderItem[],
  rows: readonly Record<string, unknown>[],
): readonly OrderItem[] {
  const products = new Map(rows.map(row => [trimmedText(row.id), row]));
  products.delete('');
  const corrected = items.map(item => {
    const product = products.get(trimmedText(item.productId));
    const productNo = trimmedText(product?.product_no);
    const productName = trimmedText(product?.product_name);
    const isCurrent = productNo === item.productNo && productName === item.productName;
    return productNo === '' || isCurrent ? item : { ...item, productNo, productName };
  });
  return corrected.some((item, at) => item !== items[at]) ? corrected : items;
}

export interface ProductMasterRefreshInput {
  enabled: boolean;
  items: readonly OrderItem[];
  onItemsChange(items: readonly OrderItem[]): void;
}

export interface ProductMasterRefresh {
  /** Reads when the lines have got other products, numbers or names. */
  update(input: ProductMasterRefreshInput): void;
  refresh(): void;
  /** On the next turn, unless something else has it done by then. */
  request(): void;
  cancel(): void;
}

export function createProductMasterRefresh(run: SqlRunner): ProductMasterRefresh {
  let latest: ProductMasterRefreshInput | undefined;
  let generation = 0;
  /** Of the lines that were last read for, or that came out of it. */
  let appliedSignature = '';
  let deferred: ReturnType<typeof setTimeout> | undefined;

  async function read(): Promise<void> {
    const ids = latest?.enabled ? orderProductMasterIds(latest.items) : [];
    if (ids.length === 0) return;
    generation += 1;
    const own = generation;
    const { sql, params } = buildProductMasterByIdsSql(ids);
    const answer = await run(sql, params, { scene: 'order-item-product-master-refresh' });
    if (own !== generation || !latest?.enabled) return;
    const { items, onItemsChange } = latest;
    const corrected = applyOrderProductMasterRows(items, normalizeSqlRows(answer));
    appliedSignature = orderProductMasterSignature(corrected);
    if (corrected !== items) onItemsChange(corrected);
  }

  function refresh(): void {
    read().catch(() => {
      // The old texts will do until the next change reads again.
      appliedSignature = '';
    });
  }

  return {
    refresh,
    update(input) {
      latest = input;
      const signature =
        input.enabled && input.items.length > 0 ? orderProductMasterSignature(input.items) : '';
      if (signature === appliedSignature) return;
      appliedSignature = signature;
      if (signature !== '') refresh();
    },
    request() {
      clearTimeout(deferred);
      const asked = generation;
      deferred = setTimeout(() => {
        if (asked === generation) refresh();
      }, 0);
    },
    cancel() {
      clearTimeout(deferred);
      generation += 1;
      appliedSignature = '';
    },
  };
}
