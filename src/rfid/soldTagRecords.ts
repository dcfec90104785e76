import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';

/** How the server tells of tags that were sold or came back: one by one, or by return order and goods. */

export type ServerRow = Record<string, unknown>;

export const EPC_FIELDS = ['epc', 'epc_code', 'rfid_epc'];

/** Of the fields that are there the first counts, even when it holds nothing but blanks. */
export function firstPresent(row: ServerRow, names: readonly string[]): string {
  return trimmedText(names.map(name => row[name]).find(isPresent));
}

/** Servers send a list as a record where a place is missing, and a lone entry by itself. */
export function listOf(value: unknown): unknown[] {
  if (Array.isArray(value)) return value;
  if (isRecord(value)) return Object.values(value);
  return value == null ? [] : [value];
}

function recordsIn(value: unknown): ServerRow[] {
  return listOf(value).filter(isRecord);
}

export function soldTags(list: unknown): SoldEpcException[] {
  return Array.isArray(list) ? list.filter(isRecord).flatMap(tagOf) : [];
}

/** One record for each tag; what a return order tells of it counts more. */
export function returnedTagRecords(value: unknown): SoldEpcException[] {
  const entries = recordsIn(value);
  const single = entries.flatMap(entry =>
    tagOf(entry).map(tag => ({ ...tag, operatorName: trimmedText(entry.add_real_name) })),
  );
  const tags = new Map<string, SoldEpcException>();
  for (const tag of [...single, ...entries.flatMap(tagsOfReturn)]) tags.set(tag.epc, tag);
  return [...tags.values()];
}

function tagOf(row: ServerRow): SoldEpcException[] {
  const epc = epcOfEntry(row);
  if (epc === '') return [];
  return [
    {
      epc,
      ...productOf(row),
      colorId: trimmedText(row.color_id),
      colorName: trimmedText(row.color_name) || undefined,
      sizeId: trimmedText(row.size_id),
      sizeName: trimmedText(row.size_name) || undefined,
      imageUrl: firstPresent(row, ['main_image', 'image_file_url', 'file_url']) || undefined,
      saleOrderId: trimmedText(row.sale_order_id),
      saleOrderNo: trimmedText(row.sale_order_no),
      operatorName: firstPresent(row, ['add_real_name', 'add_user_name']),
      createdAt: firstPresent(row, ['create_time', 'fmd_create_time']),
      salePrice: firstPrice(row, ['price', 'dml_price', 'sale_price', 'dml_sale_price']),
    },
  ];
}

function tagsOfReturn(order: ServerRow): SoldEpcException[] {
  const place = {
    saleOrderId: firstPresent(order, ['return_sale_order_id', 'sale_order_id']),
    saleOrderNo: firstPresent(order, ['return_sale_order_no', 'sale_order_no']),
    operatorName: trimmedText(order.add_real_name),
    createdAt: firstPresent(order, ['create_time', 'fmd_create_time']),
  };
  return recordsIn(order.detail).flatMap(product =>
    recordsIn(product.color_list).flatMap(color =>
      recordsIn(color.size_list).flatMap(size =>
        epcsOfSize(size).map(epc => ({
          epc,
          ...productOf(product),
          colorId: trimmedText(color.color_id),
          colorName: trimmedText(color.color_name) || undefined,
          sizeId: trimmedText(size.size_id),
          sizeName: trimmedText(size.size_name) || undefined,
          ...place,
          salePrice: firstPrice(product, ['price', 'sale_price', 'dml_price']),
        })),
      ),
    ),
  );
}

function productOf(row: ServerRow) {
  return {
    productId: trimmedText(row.product_id),
    productNo: trimmedText(row.product_no) || undefined,
    productName: trimmedText(row.product_name) || undefined,
    isPromotion: trimmedText(row.is_promotion) === '1',
  };
}

function epcsOfSize(size: ServerRow): string[] {
  const epcs = listOf(size.epc).map(epcOfEntry);
  return [...new Set(epcs)].filter(epc => epc !== '');
}

/** An entry is the tag's code, or a record with it. */
export function epcOfEntry(entry: unknown): string {
  return normalizedEpc(isRecord(entry) ? firstPresent(entry, EPC_FIELDS) : entry);
}

function firstPrice(row: ServerRow, names: readonly string[]): number {
  const prices = names.map(name => row[name]).filter(isPresent);
  return prices.map(Number).find(Number.isFinite) ?? 0;
}

function isPresent(value: unknown): boolean {
  return value != null && value !== '';
}
