import { firstText, named, recordOf, recordsOf, type ServerFields, serverNumber } from '#/data/serverValues';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';

/**
 * A yarn production order as the server tells it, for the detail, for editing or as a copy. What an answer leaves out is
 * an empty text or list. Of the quantities, `dml_` is raw, `fdml_` for display ("1,200") and `edml_` for editing.
 */
export interface YarnProduction {
  id: string;
  lock_version: string;
  production_order_id: string;
  production_order_no: string;
  production_order_date: string;
  fmd_production_order_date: string;
  client_id: string;
  client_name: string;
  brand_name: string;
  brand_comments: string;
  product_id: string;
  product_no: string;
  is_urgent: boolean;
  /** "1" is production for stock. */
  production_type: string;
  /** Customer, product and colour grid stay as they are. */
  product_readonly: boolean;
  /** Below 2 the order may still be completed. */
  yarn_production_state: number | undefined;
  dd_yarn_production_state: string;
  sum_quantity: string;
  dml_sum_quantity: string;
  fdml_sum_quantity: string;
  edml_sum_quantity: string;
  /** The process to open first; empty for the production itself. */
  default_locate_process: string;
  brand_pics: ProductionPicture[];
  product_pics: ProductionPicture[];
  cloth_fit: ClothFit;
  quantity_fit: FittedQuantity[];
  /** By process id; a process without an entry is not part of the order. */
  yarn_production_process: Record<string, YarnProcessEntry>;
}

/** A type, not an interface: `pictureUrl` takes any record. */
export type ProductionPicture = { id?: string; relation_type: string; file_url: string };

/** The yarns of a product, each with its colour in every colour row. */
export type ClothFit = ClothFitEntry[];

export interface ClothFitEntry {
  cloth_id: string;
  cloth_name: string;
  /** "2" is coloured yarn. */
  cloth_type: string;
  detail: FittedColor[];
}

export interface FittedColor {
  color_id: string;
  color_no: string;
  color_name: string;
}

/** Of one colour row, in the rows' order. */
export interface FittedQuantity {
  color_id: string;
  quantity: string;
  dml_quantity: string;
  fdml_quantity: string;
  edml_quantity: string;
}

export interface ColorLayout {
  cloth_fit: ClothFit;
  quantity_fit: FittedQuantity[];
}

export interface YarnProcessEntry {
  /** 1 pending, 2 in progress, 3 completed. */
  process_state: number;
  sum_quantity: string;
  dml_sum_quantity: string;
  fdml_sum_quantity: string;
  edml_sum_quantity: string;
  retrieve_quantity: string;
  dml_retrieve_quantity: string;
  fdml_retrieve_quantity: string;
  edml_retrieve_quantity: string;
  stay_outside_quantity: string;
  /** Above 0 if something of it was cancelled. */
  cancel_process_state: number;
  dd_process_order_type: string;
  /** What waits to be sent out. */
  stay_outside: StayOutside | undefined;
  cancel: ColorLayout | undefined;
  outside: SendOutRecord[];

  /** Told for editing. */
  process_name: string;
  /** The form can't switch the process off any more. */
  readonly: boolean;
  /** Told for editing and copying; the factory for copying alone. */
  price: string;
  factory_id: string;
  factory_name: string;
}

export interface StayOutside extends ColorLayout {
  quantity: string;
  dml_quantity: string;
  fdml_quantity: string;
  edml_quantity: string;
  /** Otherwise only the total counts. */
  show_stay_detail: boolean;
}

/** What one factory got of one process at one time: a process order. */
export interface SendOutRecord extends ColorLayout {
  id: string;
  process_order_id: string;
  process_order_no: string;
  fmd_process_order_date: string;
  factory_id: string;
  factory_name: string;
  edml_price: string;
  fdml_price: string;
  currency_symbol: string;
  fdml_money: string;
  fdml_retrieve_money: string;
  /** 1 open, 3 completed. */
  process_order_state: number;
  edit_comments: string;
  retrieve: RetrieveRecord[];
  /** The layout with every member that the server put into it: a retrieve sends it back so. */
  givenClothFit: unknown;
}

/** What came back from a send-out at one time. */
export interface RetrieveRecord extends ColorLayout {
  process_order_retrieve_id: string;
  fmd_process_order_retrieve_date: string;
  process_order_retrieve_date: string;
  fdml_kilogram: string;
  edml_kilogram: string;
  edml_price: string;
  currency_symbol: string;
  fdml_money: string;
  /** Other than 1 when this retrieve finished the send-out. */
  process_order_state: number;
  givenClothFit: unknown;
}

/** Reads `rs` of a view, of an order to edit or of one to copy. */
export function readYarnProduction(rs: unknown): YarnProduction {
  const order = recordOf(rs);
  return {
    ...texts(order, [
      'id',
      'lock_version',
      'production_order_id',
      'production_order_no',
      'production_order_date',
      'fmd_production_order_date',
      'client_id',
      'client_name',
      'brand_name',
      'brand_comments',
      'product_id',
      'product_no',
      'production_type',
      'dd_yarn_production_state',
      'sum_quantity',
      'dml_sum_quantity',
      'fdml_sum_quantity',
      'edml_sum_quantity',
      'default_locate_process',
    ]),
    is_urgent: textOf(order.is_urgent) === '1',
    product_readonly: isTrue(order.product_readonly),
    yarn_production_state: readState(order.yarn_production_state),
    brand_pics: readPictures(order.brand_pics),
    product_pics: readPictures(order.product_pics),
    ...readColorLayout(order),
    yarn_production_process: Object.fromEntries(
      Object.entries(recordOf(order.yarn_production_process)).map(([id, entry]) => [id, readProcess(entry)]),
    ),
  };
}

/** The lookup of a product tells the yarn's kind as `type`. */
export function readClothFit(value: unknown, kindNames = ['cloth_type', 'type']): ClothFit {
  return recordsOf(value).map(entry => ({
    ...texts(entry, ['cloth_id', 'cloth_name']),
    cloth_type: firstText(...named(entry, ...kindNames)),
    detail: recordsOf(entry.detail).map(color => texts(color, ['color_id', 'color_no', 'color_name'])),
  }));
}

/** The server wraps the rows in a list by sizes, which yarn hasn't. */
export function readQuantityFit(value: unknown): FittedQuantity[] {
  const [first] = recordsOf(value);
  return recordsOf(first?.detail).map(row =>
    texts(row, ['color_id', 'quantity', 'dml_quantity', 'fdml_quantity', 'edml_quantity']),
  );
}

/** Some rows of what came back have their quantity only in the form for editing. */
export function retrievedQuantity(row: FittedQuantity | undefined): string {
  return row?.quantity || row?.edml_quantity || '';
}

export function readColorLayout({ cloth_fit, quantity_fit }: ServerFields): ColorLayout {
  return { cloth_fit: readClothFit(cloth_fit), quantity_fit: readQuantityFit(quantity_fit) };
}

export function readPictures(value: unknown): ProductionPicture[] {
  return recordsOf(value).map(picture => ({
    id: textOf(picture.id),
    relation_type: textOf(picture.relation_type),
    file_url: textOf(picture.file_url),
  }));
}

export function readSendOut(value: unknown): SendOutRecord {
  const sendOut = recordOf(value);
  return {
    ...texts(sendOut, [
      'id',
      'process_order_id',
      'process_order_no',
      'fmd_process_order_date',
      'factory_id',
      'factory_name',
      'edml_price',
      'fdml_price',
      'currency_symbol',
      'fdml_money',
      'fdml_retrieve_money',
      'edit_comments',
    ]),
    process_order_state: serverNumber(sendOut.process_order_state),
    retrieve: recordsOf(sendOut.retrieve).map(readRetrieve),
    ...readColorLayout(sendOut),
    givenClothFit: sendOut.cloth_fit,
  };
}

export function readRetrieve(value: unknown): RetrieveRecord {
  const retrieve = recordOf(value);
  return {
    ...texts(retrieve, [
      'process_order_retrieve_id',
      'fmd_process_order_retrieve_date',
      'process_order_retrieve_date',
      'fdml_kilogram',
      'edml_kilogram',
      'edml_price',
      'currency_symbol',
      'fdml_money',
    ]),
    process_order_state: readState(retrieve.process_order_state) ?? 1,
    ...readColorLayout(retrieve),
    givenClothFit: retrieve.cloth_fit,
  };
}

/** Nothing for a missing state: it differs from the lowest. */
export function readState(value: unknown): number | undefined {
  return textOf(value) === '' ? undefined : serverNumber(value);
}

/** These members as texts, empty where they are missing. */
export function texts<Name extends string>(
  record: ServerFields,
  names: readonly Name[],
): Record<Name, string> {
  return Object.fromEntries(names.map(name => [name, textOf(record[name])])) as Record<Name, string>;
}

function readProcess(value: unknown): YarnProcessEntry {
  const entry = recordOf(value);
  return {
    ...texts(entry, [
      'sum_quantity',
      'dml_sum_quantity',
      'fdml_sum_quantity',
      'edml_sum_quantity',
      'retrieve_quantity',
      'dml_retrieve_quantity',
      'fdml_retrieve_quantity',
      'edml_retrieve_quantity',
      'stay_outside_quantity',
      'dd_process_order_type',
      'process_name',
      'price',
      'factory_id',
      'factory_name',
    ]),
    process_state: readState(entry.process_state) ?? 1,
    cancel_process_state: serverNumber(entry.cancel_process_state),
    readonly: isTrue(entry.readonly),
    stay_outside: readStayOutside(entry.stay_outside),
    cancel: readCancelled(entry.cancel),
    outside: recordsOf(entry.outside).map(readSendOut),
  };
}

function readStayOutside(value: unknown): StayOutside | undefined {
  if (!isRecord(value)) return undefined;
  return {
    ...texts(value, ['quantity', 'dml_quantity', 'fdml_quantity', 'edml_quantity']),
    show_stay_detail: isTrue(value.show_stay_detail),
    ...readColorLayout(value),
  };
}

/** An empty list stands for nothing, too. */
function readCancelled(value: unknown): ColorLayout | undefined {
  const cancelled = readColorLayout(recordOf(value));
  return cancelled.cloth_fit.length > 0 ? cancelled : undefined;
}

function isTrue(value: unknown): boolean {
  return !['', '0', 'false'].includes(textOf(value));
}
