/*
 * Answers the scan of a supplier's sale order with all that a stock-in form needs: supplier,
 * warehouses, totals and one row per line. The scanned text is turned into an order id, the order
 * is looked up among those of its kind, and then its supplier is settled. An order that counts its
 * goods in another way brings a mismatch status first, and only a request with pre_create set goes
 * on to the pre-creation. Products and materials share this path and part only when their rows are
 * built.
 */
import {
  factoryClassOf,
  type SupplierLine,
  type SupplierOrder,
  supplierOrders,
} from '../company/supplierOrders';
import type { Action, ActionCall, Answer, ServerState } from './businessServer';
import { preCreate } from './preCreation';
import { asTexts, formattedMoney, refusal } from './records';
import type { Fields } from './requestBody';
import { stockInStore } from './stockInActions';
import { materialRow, rowOfNumbers } from './supplierRows';

/**
 * The app gets this as the status, along with the supplier and order number but without any lines.
 */
const MISMATCH = 1001;

/** What a scanned code of a supplier's sale order brings. */
export const supplierOrderActions: Record<string, Action> = {
  '/App/getSaleOrderByQrcode': call => answerScan(call, 'product'),
  '/App/getSaleOrderForAccessoryInstock': call => answerScan(call, 'accessory'),
  '/App/getSaleOrderForClothInstock': call => answerScan(call, 'cloth'),
};

function answerScan({ query, server }: ActionCall, kind: SupplierOrder['kind']): Answer {
  // Cloth codes carry their id inside an encoded record, while the others carry it as plain text
  // with or without "SO" in front: "SO1042" and "1042" both give "1042".
  const id = kind === 'cloth' ? idOfRecord(String(query.tk)) : String(query.tk).replace(/^SO/, '');
  // The kind has to match as well, so a product order scanned on the cloth form is refused.
  const order = supplierOrders.find(order => order.kind === kind && order.id === id);
  if (!order) return refusal('The supplier has no such sale order.');
  const supplier = supplierOf(server, order, query.factory_id);
  if (!order.differs) return { data: orderAnswer(server, order, supplier) };
  if (query.pre_create) return preCreate(server, order, supplier);
  return {
    status: MISMATCH,
    info: 'The supplier counts its goods in another way.',
    data: { ...supplier, sale_order_no: numberOf(order) },
  };
}

/**
 * The token is Base64 around a JSON record. A text that doesn't decode to JSON makes this throw.
 */
function idOfRecord(token: string): string {
  return String(JSON.parse(Buffer.from(token, 'base64').toString('utf8')).id);
}

function numberOf({ id }: SupplierOrder): string {
  return `XS${id}`;
}

/** The one that the user has chosen, that a stored stock-in names, or that has told its system itself. */
function supplierOf(server: ServerState, order: SupplierOrder, chosen: unknown): Fields {
  // The last matching stock-in in the store counts, so a supplier corrected there later takes the
  // place of an earlier one.
  const earlier = stockInStore
    .ordersOf(server)
    .findLast(({ document }) => String(document.sys_id) === order.systemId)?.document.factory_id;
  // Only companies of the class that fits the order's kind are offered. The fixed order by id
  // matters, since one of them is picked by position below.
  const suppliers = server.rows(
    `SELECT c.id AS factory_id, c.comp_name AS factory_name, c.currency_id AS factory_currency_id,
       m.currency_no, m.currency_symbol
     FROM company c JOIN currency m ON m.id = c.currency_id JOIN factory_class_info f ON f.factory_id = c.id
     WHERE f.factory_class_id = :class ORDER BY c.id`,
    { class: factoryClassOf[order.kind] },
  );
  // A choice in the request beats the stored one. If the wanted supplier isn't in the list, the
  // answer is factory_id "0" and not the order's own supplier.
  const wanted = String(chosen || earlier || '');
  // The remainder turns the system's number into a position: system 88 with 5 suppliers gives 88 %
  // 5 = 3, the fourth. An unbound order gets none, so the user has to choose.
  const own = order.isUnbound ? undefined : suppliers[Number(order.systemId) % suppliers.length];
  const supplier = wanted ? suppliers.find(({ factory_id }) => String(factory_id) === wanted) : own;
  return supplier ? asTexts(supplier) : { factory_id: '0' };
}

function orderAnswer(server: ServerState, order: SupplierOrder, supplier: Fields): Fields {
  const [warehouse] = server.rows(`SELECT id, w_name FROM warehouse WHERE is_default = 1`);
  const [materialWarehouse] = server.rows(`SELECT id, w_name FROM material_warehouse WHERE id = 2`);
  // One line with a capability is enough to treat the whole order as packed in cartons; lines
  // without one then count as cartons of a single piece.
  const isByCarton = order.lines.some(({ capability }) => capability);
  // Pieces and money keep the order of the lines, as the money is found by position. With 2
  // cartons of 12 and 3 of 10 there are 24 + 30 = 54 pieces in 5 cartons, shown as "5 (54)".
  const pieces = order.lines.map(({ quantity, capability = 1 }) => quantity * capability);
  const money = order.lines.map(({ price }, at) => price * (pieces[at] ?? 0));
  const cartons = sum(order.lines.map(({ quantity }) => quantity));
  return {
    sale_order_id: order.id,
    sale_order_no: numberOf(order),
    lock_version: '3',
    sys_id: order.systemId,
    sys_name: `System ${order.systemId}`,
    config_match: {
      source: {
        storage_format: isByCarton ? '2' : '1',
        color: '1',
        size: isByCarton ? '0' : '1',
        mantissa: '0',
      },
    },
    price_length: '2',
    ...supplier,
    warehouse_id: String(warehouse?.id),
    w_name: warehouse?.w_name,
    material_warehouse_id: String(materialWarehouse?.id),
    material_warehouse_name: materialWarehouse?.w_name,
    mapped_total: {
      sku_qn: order.lines.length,
      product_qn: new Set(order.lines.map(({ product }) => product)).size,
      sum_quantity: sum(pieces),
      discount_money: sum(money).toFixed(2),
      dml_sum_quantity: sum(pieces).toLocaleString('en-US'),
      dml_discount_money: formattedMoney(sum(money)),
      fdml_sum_quantity: sum(pieces).toLocaleString('en-US'),
      fdml_sum_capability: isByCarton ? `${cartons} (${sum(pieces)})` : '',
    },
    mapped_detail: order.lines.map((line, at) => detailRow(server, order, line, at, supplier)),
  };
}

function detailRow(
  server: ServerState,
  { id, kind }: SupplierOrder,
  line: SupplierLine,
  at: number,
  { factory_id, factory_currency_id }: Fields,
): Fields {
  const { product, color, quantity, capability, price } = line;
  // Only products are looked up with the supplier, whose purchase price they may have; materials
  // are found by their number alone.
  const goods =
    kind === 'product' ? rowOfNumbers(server, line, String(factory_id)) : materialRow(server, kind, line);
  const shape = { product: 'shirt', accessory: 'button', cloth: 'cloth' }[kind];
  // Colours share 18 pictures, numbered from 1: colour 20 gives 20 % 18 + 1 = 3.
  const picture = `/uploads/sys88/${kind}/p${product}_${(color % 18) + 1}_${shape}.svg`;
  // The spread comes first so that the supplier's price replaces the one found for the goods. The
  // line's place is padded to four digits, which makes the second line of order 1042 "10420002".
  // Only linked products get a price list, since a material's row has no product_id.
  return {
    ...goods,
    detail_id: `${id}${String(at + 1).padStart(4, '0')}`,
    order_product_pic: picture,
    factory_pic: picture,
    quantity: String(quantity),
    capability: String(capability ?? 1),
    sum_quantity: String(quantity * (capability ?? 1)),
    dozen: '1',
    mantissa: '1',
    price: price.toFixed(2),
    ...(goods.product_id
      ? { price_list: priceList(server, goods.product_id, price, factory_currency_id) }
      : {}),
  };
}

/** What the supplier takes this time, and what each client type pays. */
function priceList(server: ServerState, product_id: unknown, price: number, currency_id: unknown): Fields[] {
  // Stored prices may have thousands separators, so "1,234.50" is read as "1234.50". Prices whose
  // client type doesn't exist drop out through the join.
  const sales = server.rows(
    `SELECT e.type, e.client_type, t.client_type_name, e.currency_id, REPLACE(e.price, ',', '') AS price
     FROM product_price_extend e JOIN client_type t ON t.id = e.client_type
     WHERE e.type = 2 AND e.product_id = :product_id ORDER BY e.id`,
    { product_id: String(product_id) },
  );
  const purchase = {
    type: '1',
    client_type: '0',
    client_type_name: 'Purchase',
    currency_id,
    price: price.toFixed(2),
  };
  // The purchase price leads the list, before the sales prices in the order of their ids.
  return [purchase, ...sales.map(asTexts)].map(entry => ({ ...entry, dml_price: entry.price }));
}

function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0);
}
