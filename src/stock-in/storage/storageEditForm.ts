import { recordOf, type ServerFields } from '#/data/serverValues';
import { isLockedByFunds } from '#/order/lines/OrderItem';
import { DateFormatter } from '#/utils/DateFormatter';
import { isRecord } from '#/utils/isRecord';
import { hasDigit } from '#/utils/numberText';
import { detailRows } from '../stockInResponseMapping';
import {
  detailToLine,
  filled,
  isComplete,
  lineFields,
  noOption,
  type StorageEditLine,
  type StorageOption,
  textReader,
} from './storageEditLine';

/** A stock-in as the simple form holds it. Numbers are texts, as typed or as the server wrote them. */
export interface StorageEditForm {
  id: string;
  lockVersion: string;
  instockNo: string;
  containerNo: string;
  realArriveDate: string;
  logistics: StorageOption;
  deliveryFee: string;
  freightCurrency: StorageOption;
  warehouse: StorageOption;
  comments: string;
  /** Exchange rates under the server's keys; here they are only kept. */
  flowRate: Record<string, unknown>;
  /** The supplier's sale that it came from. */
  sysId: string;
  saleOrderId: string;
  products: readonly StorageEditLine[];
}

export function createInitialForm(): StorageEditForm {
  return {
    id: '',
    lockVersion: '',
    instockNo: '',
    containerNo: '',
    realArriveDate: DateFormatter.now(),
    logistics: noOption,
    deliveryFee: '',
    freightCurrency: noOption,
    warehouse: noOption,
    comments: '',
    flowRate: {},
    sysId: '',
    saleOrderId: '',
    products: [],
  };
}

export function buildFormFromEdit(record: ServerFields): StorageEditForm {
  const text = textReader(record);
  return {
    id: text('id'),
    lockVersion: text('lock_version'),
    instockNo: text('instock_no'),
    containerNo: text('container_no'),
    realArriveDate: text('real_arrive_date') || DateFormatter.now(),
    logistics: { id: text('logistics_id'), value: text('logistics_name') },
    // Typing would take the comma of the thousands for a point.
    deliveryFee: text('dml_delivery_fee', 'delivery_fee').replaceAll(',', ''),
    freightCurrency: { id: text('currency_id'), value: text('currency_no') },
    warehouse: { id: text('warehouse_id'), value: text('warehouse_name') },
    comments: text('comments'),
    flowRate: { ...(record.flow_rate as object | undefined) },
    sysId: text('sys_id'),
    saleOrderId: text('sale_order_id'),
    products: detailRows(record.detail).map(detailToLine),
  };
}

/** Why the form can't be saved. */
export function storageEditIssue(form: StorageEditForm): string | undefined {
  const { realArriveDate, warehouse, products } = form;
  if (realArriveDate === '') return '入库日期不能为空';
  // The server would put the goods into another one.
  if (warehouse.id === '' && warehouse.value.trim() !== '') return '请从列表中选择仓库';
  if (!products.some(isComplete)) return '请先添加产品';
  return products.every(isComplete) ? undefined : '供应商、币种、产品、数量不能为空';
}

/** As the server takes it; with `isUpdate` in place of the order that it has. */
export function buildStorageEditBody(form: StorageEditForm, isUpdate: boolean): object {
  const { products } = form;
  const locked = products.filter(isLockedByFunds).map(({ factory }) => [factory.id, 1]);
  return {
    container_no: form.containerNo,
    real_arrive_date: form.realArriveDate,
    comments: form.comments,
    ...filled({
      logistics_id: form.logistics.id,
      delivery_fee: hasDigit(form.deliveryFee) ? form.deliveryFee : '',
      currency_id: form.freightCurrency.id,
      warehouse_id: form.warehouse.id,
    }),
    flow_rate: Object.fromEntries(
      Object.entries(form.flowRate).map(([key, rate]) => [
        key,
        textReader(recordOf(rate))('new_rate', 'rate'),
      ]),
    ),
    detail: Object.fromEntries(
      products.filter(isComplete).map((line, at) => [FIRST_LINE + at, lineFields(line, isUpdate)]),
    ),
    ...(isUpdate && {
      ...filled({ id: form.id }),
      lock_version: form.lockVersion,
      sys_id: form.sysId,
      sale_order_id: form.saleOrderId,
      fund_state: Object.fromEntries(locked),
    }),
  };
}

/** The server counts new lines from here. */
const FIRST_LINE = 10_000;

/** Of an "/Instock/edit" answer. Where no order stands in it, the whole answer is taken for one. */
export function orderRecordOf(answer: unknown): ServerFields | undefined {
  const { rs, data } = recordOf(answer);
  return [rs, recordOf(data).rs, answer].find(isRecord);
}
