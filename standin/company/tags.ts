import { stocktakingTestNumbers } from '#/stocktaking/stocktakingTestEpcs';
import type { TableRow } from '../database/schema';
import { colors, sizeGroups } from './names';

/** The supplier that wrote the tags has numbers of its own. */
const UPSTREAM_PRODUCT = 700_000;
const UPSTREAM_COLOR = 1000;
const UPSTREAM_SIZE = 40;
const TAGGED_PRODUCTS = 60;

/** What the company knows of the supplier's numbers: those of its first products are linked. */
export function createTagRelations(): TableRow<'epc_relation'>[] {
  const numbers = (count: number) => Array.from({ length: count }, (_, at) => at + 1);
  return [
    ...numbers(TAGGED_PRODUCTS).map(product_id => ({
      order_product_id: UPSTREAM_PRODUCT + product_id,
      product_id,
    })),
    ...numbers(colors.length).map(color_id => ({ order_color_id: UPSTREAM_COLOR + color_id, color_id })),
    ...numbers(Object.values(sizeGroups).flat().length).map(size_id => ({
      order_size_id: UPSTREAM_SIZE + size_id,
      size_id,
    })),
    ...stocktakingTestNumbers.products.map((order_product_id, at) => ({
      order_product_id,
      product_id: TAGGED_PRODUCTS + at + 1,
    })),
    ...stocktakingTestNumbers.colors.map((order_color_id, at) => ({ order_color_id, color_id: at + 1 })),
    ...stocktakingTestNumbers.sizes.map((order_size_id, at) => ({ order_size_id, size_id: at + 1 })),
  ].map((relation, at) => ({ id: at + 1, ...relation }));
}

/** What a supplier's system calls goods. */
export interface SupplierNumbers {
  product: number;
  color: number;
  size: number;
}

/** Those under which the supplier knows the company's own goods. */
export function supplierNumbers(productId: number, colorId: number, sizeId: number): SupplierNumbers {
  return {
    product: UPSTREAM_PRODUCT + productId,
    color: UPSTREAM_COLOR + colorId,
    size: UPSTREAM_SIZE + sizeId,
  };
}

/** The code on one piece's tag. */
export function epcOf(productId: number, colorId: number, sizeId: number, piece: number): string {
  const { product, color, size } = supplierNumbers(productId, colorId, sizeId);
  const field = (value: number, length: number) => String(value).padStart(length, '0');
  return ['0', field(product, 11), field(color, 4), field(size, 2), field(piece, 6)].join('');
}

/** The supplier's numbers on a tag; of other makers' tags nothing is known. */
export function supplierNumbersOf(epc: string): SupplierNumbers | undefined {
  const [, product, color, size] = epc.match(/^0([02-9]\d{10})(\d{4})(\d{2})/) ?? [];
  return product ? { product: Number(product), color: Number(color), size: Number(size) } : undefined;
}
