import { firstText, recordOf, recordsOf, type ServerFields, serverNumber } from '#/data/serverValues';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import { type ProcessFlowItem, readProcessFlow } from '../yarn/processFlow';
import { readState, texts } from '../yarn/yarnProduction';

/** One card of the production list: a yarn production order, or one product of a production order. */
export interface ProductionListItem {
  type: 'product';
  id: string;
  /** The day under which it stands. */
  date: string;
  listItemKey: string;

  client_id: string;
  client_name: string;
  product_id: string;
  product_no: string;
  product_name: string;
  production_order_no: string;
  is_urgent: boolean;
  /** Above 0 once it was printed. */
  printing_times: number;
  /** With its `pics_path`, this is the picture's address below the server's root. */
  pics: ListPicture | undefined;
  pics_path: string;
  process_list: ProcessFlowItem[];
  /** The process to mark and to scroll to. */
  default_locate_process: string;
  /** Below 2 a yarn production order may still be completed. */
  yarn_production_state: number | undefined;

  /** What follows is told of production orders alone. */
  production_order_id: string;
  internal_no: string;
  show_order_no: string;
  card_pic: (ListPicture & { pics_path: string }) | undefined;
  /** 3 is an advance order. */
  relation_type: number;
  edml_instock_quantity: string;
  fdml_instock_quantity: string;
  edml_delivery_quantity: string;
  fdml_delivery_quantity: string;
  /** "0000-00-00" without one. */
  expect_shipping_date: string;
  fmd_expect_shipping_date: string;
  /** 1 is unfinished. */
  production_order_state: number;
  /** Days until the goods are expected, negative when they are late; nothing without a date. */
  surplus_day: number | undefined;
  sum_quantity: string;
  dml_sum_quantity: string;
  fdml_sum_quantity: string;
  edml_sum_quantity: string;
  /** Where the order stands, with the quantity that is open there. */
  recent_process: { process_type: string; open: string } | undefined;
  /** The state for the app, from the field that the company's settings name: 1 unfinished, 2 or 3 completed. */
  appState: number | undefined;
  factory_chain_log: FactoryChainLogData | undefined;
}

export interface ListPicture {
  file_url: string;
}

export interface FactoryChainLogData {
  list: FactoryChainEntry[];
  show_quantity: boolean;
  show_kilogram: boolean;
  show_process: boolean;
}

export interface FactoryChainEntry {
  fmd_time: string;
  factory_name: string;
  process_name: string;
  type_name: string;
  fdml_quantity: string;
  fdml_kilogram: string;
}

export interface ListedOrders {
  isYarn: boolean;
  /** "production_order_state" or "production_order_instock_state". */
  stateKey: string;
}

export function readProductionListItem(
  row: ServerFields,
  date: string,
  { isYarn, stateKey }: ListedOrders,
): ProductionListItem {
  const [firstDetail = {}] = recordsOf(row.detail);
  const recent = recordOf(row.recent_process);
  const [id, product_id] = [textOf(row.id), textOf(row.product_id)];
  return {
    ...texts(row, [
      'client_id',
      'client_name',
      'production_order_no',
      'production_order_id',
      'internal_no',
      'show_order_no',
      'edml_instock_quantity',
      'fdml_instock_quantity',
      'edml_delivery_quantity',
      'fdml_delivery_quantity',
      'expect_shipping_date',
      'fmd_expect_shipping_date',
      'sum_quantity',
      'dml_sum_quantity',
      'fdml_sum_quantity',
      'edml_sum_quantity',
    ]),
    type: 'product',
    id,
    date,
    listItemKey: isYarn ? id : `${id}-${product_id}`,
    product_id,
    product_no: firstText(row.product_no, firstDetail.product_no),
    product_name: firstText(row.product_name, firstDetail.product_name),
    is_urgent: textOf(row.is_urgent) === '1',
    printing_times: serverNumber(row.printing_times),
    pics: readPicture(row.pics) ?? readPicture(firstDetail.pics),
    pics_path: firstText(row.pics_path, firstDetail.pics_path),
    process_list: readProcessFlow(row.process_list),
    default_locate_process: firstText(row.default_locate_process, recent.process_type),
    yarn_production_state: readState(row.yarn_production_state) ?? readState(row.production_order_state),
    card_pic: readCardPicture(row.card_pic),
    relation_type: serverNumber(row.relation_type),
    production_order_state: serverNumber(row.production_order_state),
    surplus_day: row.surplus_day === false ? undefined : readState(row.surplus_day),
    recent_process: isRecord(row.recent_process)
      ? {
          process_type: textOf(recent.process_type),
          open: firstAmount(recent.stay_outside, recent.stay_retrieve, recent.outside),
        }
      : undefined,
    appState: readState(row[`${stateKey}_app`]),
    factory_chain_log: readFactoryChainLog(row.factory_chain_log),
  };
}

/** As the server writes it; empty where there is none. */
function firstAmount(...values: unknown[]): string {
  return textOf(values.find(value => serverNumber(value) > 0));
}

function readPicture(value: unknown): ListPicture | undefined {
  const file_url = textOf(recordOf(Array.isArray(value) ? value[0] : value).file_url);
  return file_url === '' ? undefined : { file_url };
}

function readCardPicture(value: unknown): ProductionListItem['card_pic'] {
  const picture = readPicture(value);
  return picture && { ...picture, pics_path: textOf(recordOf(value).pics_path) };
}

/** Its switches are the number 1: a text doesn't set them. */
function readFactoryChainLog(value: unknown): FactoryChainLogData | undefined {
  if (!isRecord(value)) return undefined;
  return {
    list: recordsOf(value.list).map(entry =>
      texts(entry, [
        'fmd_time',
        'factory_name',
        'process_name',
        'type_name',
        'fdml_quantity',
        'fdml_kilogram',
      ]),
    ),
    show_quantity: value.show_quantity === 1,
    show_kilogram: value.show_kilogram === 1,
    show_process: value.show_process === 1,
  };
}
