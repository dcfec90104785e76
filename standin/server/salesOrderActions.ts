/*
 * Serves the sales order screens. The store checks and keeps posted orders, and its onChange moves
 * the stock; reading goes through saleOrderAnswer, whether for an order of the store or for one
 * that sourceDocument makes up from a number. The sample order is built from the same someLinesOf
 * as those sources, and its tax is worked out from its own answer. Line ids come from one counter
 * that all servers in the process share.
 */
import Decimal from 'decimal.js';
import type { Action, ActionCall, Answer, ServerState } from './businessServer';
import { createOrderStore, type StoredOrder } from './orderStore';
import { findRecord, nextId, refusal } from './records';
import type { Fields } from './requestBody';
import { saleOrderAnswer, saleOrderTypes } from './saleOrderAnswer';
import { moveStock, rowsOf } from './saleOrderStock';

/** Whole orders as they were posted, with an id for each line. */
export const saleOrderStore = createOrderStore({
  controller: '/SaleOrder',
  idName: 'sale_order_id',
  numberName: 'sale_order_no',
  numberPrefix: 'XS',
  // A text refuses the order, undefined lets it pass. A company that isn't of comp_type 1 is
  // refused like one that doesn't exist.
  check({ client_id, detail }, server) {
    const [client] = server.rows('SELECT id FROM company WHERE comp_type = 1 AND id = :id', {
      id: String(client_id),
    });
    if (!client) return 'There is no such customer.';
    return rowsOf(detail).length === 0 ? 'The order has no products.' : undefined;
  },
  // A new order has no former one and a deleted order no document; an edit has both. The former
  // lines are put back before the new ones are taken out, so going from 5 to 7 costs the stock 2
  // more.
  onChange(server, document, former) {
    // An edit no longer names the cartons that were opened before: they stay so until the order is deleted.
    const openedBefore = rowsOf(former?.opening);
    const opening = rowsOf(document?.detail).filter(line => line.devanning_detail);
    // Only a deletion undoes the opened cartons. If a line opened a carton of 12, the pieces stay
    // in storage through each edit.
    moveStock(server, former, -1, document ? [] : openedBefore);
    moveStock(server, document, 1, opening);
    // The cartons of former saves are carried along with the new ones. Without this, a deletion
    // after an edit could no longer undo them.
    if (document) document.opening = [...openedBefore, ...opening];
    for (const line of rowsOf(document?.detail)) {
      // The counter moves on even when the line keeps its posted id, so new ids may have gaps.
      lastLineId += 1;
      line.id ??= String(lastLineId);
    }
  },
  createSamples: server => [sampleOrder(server)],
});

/**
 * Starts above the ids that someLinesOf gives here: source 40, the highest, ends at 4005.
 */
let lastLineId = 7000;

/**
 * The store's actions are spread first, so that an entry below replaces one of the same name.
 */
export const salesOrderActions: Record<string, Action> = {
  ...saleOrderStore.actions,
  '/SaleOrder/edit': call => answerOrder(call, 'edit'),
  '/SaleOrder/view': call => answerOrder(call, 'view'),
  '/SaleOrder/add': call =>
    call.query.copy_sale_order === '1' ? answerOrder(call, 'copy') : answerSource(call),

  '/Ajax/getNextOrderNoToApp': ({ server }) => ({
    order_no: `XS${nextId(saleOrderStore.ordersOf(server)).padStart(6, '0')}`,
  }),
  '/Ajax/getMarkList': () => ({ data: marks }),
  '/Ajax/setDocMarkInfo': ({ body, server }) => {
    // org_id is the mark the sender last saw, with none counting as '0'. If someone has set mark
    // '1' since, a request that still says '0' is refused instead of overwriting it.
    const order = findRecord(saleOrderStore.ordersOf(server), body.module_id);
    if (!order || (body.org_id ?? '0') !== (order.mark_id ?? '0'))
      return refusal('It was changed meanwhile.');
    order.mark_id = body.id;
    return {};
  },
  '/Ajax/getProductQualityToApp': () => ({ list: saleOrderTypes }),
  '/Ajax/getExtraCharge': ({ body }) => ({ list: extraCharges((body.query as Fields)?.currency_id) }),
};

function answerOrder({ query, server }: ActionCall, purpose: 'edit' | 'view' | 'copy'): Answer {
  const order = findRecord(saleOrderStore.ordersOf(server), query.id);
  if (!order) return refusal('It was deleted meanwhile.');
  const rs = saleOrderAnswer(server, order, purpose);
  // Each sold line is held against its own storage: 3 wanted with 2 there is short. A null
  // sale_storage becomes 0, so goods without a storage row are short too. Only a copy gets the
  // reminder.
  const isShort = (rs.detail as Fields[]).some(line => Number(line.quantity) > Number(line.sale_storage));
  return { rs: { ...rs, ...(purpose === 'copy' && isShort && { remind_out_of_stock: OUT_OF_STOCK }) } };
}

const marks = [
  { id: '1', mark_name: 'Urgent', background_color_code: '#FC3D32' },
  { id: '2', mark_name: 'Packed', background_color_code: '#2288fe' },
];

/** Of a customer who brought some goods back, paid in two ways and got change. */
function sampleOrder(server: ServerState): StoredOrder {
  const [first, second] = [10, 3].map(productId => someLinesOf(server, productId)) as [Fields[], Fields[]];
  // The returned line repeats the first one's goods. Its id, 1099, keeps clear of the 1000 to 1005
  // of product 10.
  const returned = first.slice(0, 1).map(line => ({ ...line, id: '1099', quantity: '-2' }));
  for (const colorId of ['3', '5']) {
    server.run(
      `INSERT INTO gallery (relation_type, relation_id, target_id, cover, file_url)
       VALUES (3, 1, 0, 2, 'p1_${colorId}_label.png')`,
    );
  }
  const atFullPrice = second.map((line, at) => ({
    ...line,
    discount: '1',
    compare_result: at < 3 ? '2' : '',
  }));
  const order: StoredOrder = {
    id: '1',
    lock_version: '1',
    order_no: 'XS000001',
    document: {
      client_id: '40',
      currency_id: '2',
      basic_id: '1',
      employee_id: '1',
      order_date: '2026-12-01 09:30:00',
      expect_shipping_date: '2026-12-20',
      product_quality_id: '1',
      pr_money: '5',
      iva: '22',
      tax_type: '1',
      comments: 'Ring before delivery&lt;br/&gt;Gate 3',
      addition: {
        contact: 'Marta Bianchi',
        street1: 'Via Tortona 12',
        post_code: '20144',
        city: 'Milano',
        country_id: '1',
        mobile: '+39 333 100 2000',
      },
      tocken: 'sample-1',
      extra_charge: [{ id: '1', extra_charge_name: 'Delivery', extra_charge_money: '15' }],
      detail: [...first, ...atFullPrice, ...returned],
      pay: [
        { paid_type: '1', money: '100' },
        { paid_type: '2', money: '50', bill_no: 'CH-7731', bill_date: '2027-01-15' },
      ],
    },
  };
  // The document has to be complete by now, since the tax is taken from its net sum, with the
  // charge added and pr_money and the returned goods taken off. A net of 100.00 gives 22.00, which
  // is entered as paid in full.
  const untaxed = new Decimal(String(saleOrderAnswer(server, order, 'view').dml_real_money));
  const tax_money = untaxed.times(0.22).toFixed(2);
  Object.assign(order.document, { tax_money, tax_paid_money: tax_money });
  return order;
}

const OUT_OF_STOCK = 'Some of the goods are out of stock.';

/** Pre-orders and production orders come from elsewhere: the app only makes sales of them. */
function answerSource({ query, server }: ActionCall): Answer {
  // Any order_type but '8' is treated as a pre-order. Number 7 becomes 'SC000007' in production
  // and 'YD000007' otherwise.
  const isProduction = query.order_type === '8';
  const id = String(query.id);
  const document = sourceDocument(server, Number(id), isProduction);
  if (!document) return refusal('There is no such order.');
  const relation_no = `${isProduction ? 'SC' : 'YD'}${id.padStart(6, '0')}`;
  const order: StoredOrder = { id, lock_version: '3', order_no: relation_no, document };
  const rs = saleOrderAnswer(server, order, 'copy');
  // The pictures are emptied because saleOrderAnswer looked them up by id among those of sales
  // orders, where the same number is a different order.
  return { rs: { ...rs, pics: [], relation_id: id, relation_no, order_type: query.order_type } };
}

const SOURCES = 40;

/** Each is for the customer and the product of its own number, the pre-orders with a deposit. */
function sourceDocument(server: ServerState, id: number, isProduction: boolean): Fields | undefined {
  // Written as a negation so that NaN, from an id that is absent or no number, is refused too.
  if (!(id >= 1 && id <= SOURCES)) return undefined;
  return {
    client_id: String(id),
    currency_id: '2',
    basic_id: '1',
    employee_id: '1',
    order_date: '2026-12-01 09:30:00',
    expect_shipping_date: '2026-12-20',
    product_quality_id: '2',
    pr_money: '0',
    comments: isProduction ? '' : 'For the spring window',
    addition: {},
    tocken: `file-${id}`,
    detail: someLinesOf(server, id),
    ...(!isProduction && { pay: [{ paid_type: '1', money: '20' }] }),
  };
}

/** Of one product, in its first colours and sizes. */
export function someLinesOf(server: ServerState, productId: number): Fields[] {
  // At most six rows come back, so the ids of one product can't run into the next one's: product
  // 10 has 1000 to 1005, product 11 starts at 1100. A product without colours or sizes gives no
  // lines.
  const goods = server.rows(
    `SELECT pc.color_id, ps.size_id, p.retail_price FROM product p JOIN product_color pc ON pc.product_id = p.id
     JOIN product_size ps ON ps.product_id = p.id WHERE p.id = :id ORDER BY pc.color_id, ps.size_id LIMIT 6`,
    { id: productId },
  );
  return goods.map(({ color_id, size_id, retail_price }, at) => ({
    id: String(productId * 100 + at),
    product_id: String(productId),
    warehouse_id: '2',
    color_id: String(color_id),
    size_id: String(size_id),
    price: String(retail_price),
    discount: '0.9',
    quantity: String(at + 1),
    capability: '1',
    dozen: '1',
    mantissa: '1',
  }));
}

/** In other currencies than the company's own there is but one. */
function extraCharges(currencyId: unknown): Fields[] {
  const delivery = {
    id: '1',
    extra_charge_name: 'Delivery',
    billing_method: '1',
    billing_method_info: { money: '15', free_of_surcharge: '1000' },
    is_default: '1',
  };
  // No currency at all gets the full list, like '2'.
  if (currencyId && currencyId !== '2') return [delivery];
  // billing_method_info comes in two forms, as an object and, for Insurance, as JSON text.
  return [
    delivery,
    {
      id: '2',
      extra_charge_name: 'Insurance',
      billing_method: '2',
      billing_method_info: JSON.stringify({ percentage: '2.5', capped_amount: '20' }),
    },
    {
      id: '3',
      extra_charge_name: 'Packing',
      billing_method: '3',
      billing_method_info: { money: '3', quantity: '12', capped_amount: '-1' },
    },
  ];
}
