import { named, type ServerFields } from '#/data/serverValues';
import { salesOrderDiscountForApi } from '#/order/lines/orderTotals';
import { generateUniqueKey } from '#/utils/randomText';
import { textOf } from '#/utils/textOf';
import { stockInDraftItem } from '../stockInResponseMapping';
import { localPicture, pictureOfRow, type StoragePicture } from './storagePictures';

/** A chosen record; without an id its text was only typed. */
export interface StorageOption {
  id: string;
  value: string;
}

export const noOption: StorageOption = { id: '', value: '' };

/** The pieces of one product in one colour and size. */
export interface StorageEditLine extends StoragePicture {
  key: string;
  factory: StorageOption;
  /** Of the price. */
  currency: StorageOption;
  product: StorageOption;
  color: StorageOption;
  size: StorageOption;
  /** "1": dearer than last time, "2": cheaper. */
  compareResult: string;
  quantity: string;
  price: string;
  /** Of a new line, until its supplier's price is known. */
  isPriceAwaited?: boolean;
  capability: string;
  dozen: string;
  mantissa: string;
  deliveryFeeDetail: string;
  perSize: string;
  perCapability: string;
  /** "1" once the supplier has been paid. */
  fundState: string;
  /** What a saved line has besides, under the server's names: an update that leaves it out would delete it. */
  savedFields: Record<string, unknown>;
}

export function detailToLine(row: ServerFields): StorageEditLine {
  const text = textReader(row);
  return {
    key: generateUniqueKey(),
    factory: { id: text('factory_id'), value: text('factory_name', 'comp_name') },
    currency: { id: text('currency_id'), value: text('currency_no', 'currency_name') },
    product: { id: text('product_id'), value: text('product_no', 'product_name') },
    color: { id: text('color_id'), value: text('color_name', 'color_no') },
    size: { id: text('size_id'), value: text('size_name', 'size_no') },
    ...pictureOfRow(row),
    compareResult: text('compare_result'),
    quantity: text('fdml_quantity', 'dml_quantity', 'quantity'),
    price: text('fdml_price', 'dml_price', 'price'),
    capability: text('dml_capability', 'capability'),
    dozen: text('dml_dozen', 'dozen'),
    mantissa: text('mantissa') || '1',
    deliveryFeeDetail: text('delivery_fee_detail'),
    perSize: text('dml_per_size', 'per_size'),
    perCapability: text('dml_per_capability', 'per_capability'),
    fundState: text('fund_state'),
    savedFields: savedFieldsOf(row),
  };
}

/** Others are not shown. */
export function hasProductContent({ product, color, size, quantity }: StorageEditLine): boolean {
  return [product, color, size].some(({ id, value }) => id !== '' || value !== '') || quantity !== '';
}

export function isComplete({ factory, currency, product, quantity }: StorageEditLine): boolean {
  return [factory.id, currency.id, product.id, quantity].every(text => text !== '');
}

/** What the server's answer lacks, the phone's own gallery may have. */
export function fillProductPicsFromLocal(lines: readonly StorageEditLine[]): Promise<StorageEditLine[]> {
  const lookups = new Map<string, Promise<string>>();
  const pictureOf = ({ product, color }: StorageEditLine) => {
    const key = `${product.id}#${color.id}`;
    const lookup = lookups.get(key) ?? localPicture(product.id, color.id);
    lookups.set(key, lookup);
    return lookup;
  };
  return Promise.all(
    lines.map(async line =>
      line.picUrl !== '' || line.product.id === '' ? line : { ...line, picUrl: await pictureOf(line) },
    ),
  );
}

/** As the server takes it; with `isSaved` also what the form only keeps. */
export function lineFields(line: StorageEditLine, isSaved: boolean): object {
  return {
    factory_id: line.factory.id,
    currency_id: line.currency.id,
    product_id: line.product.id,
    quantity: line.quantity,
    ...filled({
      color_id: line.color.id,
      size_id: line.size.id,
      price: line.price,
      capability: line.capability,
      dozen: line.dozen,
      mantissa: line.mantissa,
      delivery_fee_detail: line.deliveryFeeDetail,
      per_size: line.perSize,
      per_capability: line.perCapability,
    }),
    ...(isSaved && line.savedFields),
  };
}

function savedFieldsOf(row: ServerFields): Record<string, unknown> {
  const item = stockInDraftItem(row, 0);
  return {
    ...filled({ id: item.serverLineId }),
    discount: salesOrderDiscountForApi(item.discount),
    order_product_id: item.orderProductId,
    order_product_no: item.orderProductNo,
    order_color_id: item.orderColorId,
    order_color_name: item.orderColorName,
    order_size_id: item.orderSizeId,
    order_size_name: item.orderSizeName,
    epc_list: item.epcTags,
  };
}

export function filled(fields: Record<string, string | undefined>): Record<string, string | undefined> {
  return Object.fromEntries(Object.entries(fields).filter(([, text]) => text));
}

/** The first of these fields that says something; of numbers, 0 says nothing while there is another. */
export function textReader(record: ServerFields): (...names: string[]) => string {
  return (...names) => {
    const values = named(record, ...names);
    return textOf(values.find(Boolean) ?? values.at(-1));
  };
}
