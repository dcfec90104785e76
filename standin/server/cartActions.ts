/*
 * Answers the cart's questions about a product: its stock by colour and size, what a customer pays
 * on the order's date, purchase prices, barcodes and earlier sales. The actions find the product
 * first and then combine small query helpers, among which `offerOf` settles the sale price and
 * `purchasePriceOf` the supplier's. Stock and prices come from the database. Earlier sales are
 * stored nowhere: `salesOf` works them out from customer and product with a seeded random source,
 * so both actions that show them agree.
 */
import { createRandom } from '../company/random';
import type { Action, ActionCall, ServerState } from './businessServer';
import { asTexts, formattedMoney, pageOf, refusal } from './records';

type Row = Record<string, unknown>;

/** What the cart asks while an order is being written: stock, prices, barcodes and earlier sales. */
export const cartActions: Record<string, Action> = {
  '/App/saleStorage'({ query, body, server }) {
    // The form sends `query[a.product_id]`, which nests into one member whose name keeps its dot.
    const asked = (body.query ?? {}) as Record<string, string>;
    const product = productOf(server, 'p.id = :key', asked['a.product_id']);
    if (!product) return refusal('There is no such product.');
    // Where query and body name the same thing, the body wins for the sales and the query for the
    // offer below. `product_id` comes last, so it is that of the product found.
    const sales = salesOf(server, { ...query, ...body, product_id: product.id });
    const currency = currencySymbol(server, query.currency_id);
    const offer = offerOf(server, product, { ...body, ...query });
    const priceOption = (amount: number, is_promotion = 0) => ({
      ...money(amount),
      ...currency,
      is_promotion,
    });
    // `last_client_price` and `promotion_price` are left out, not sent empty, when there is no
    // earlier sale or no promotion. The sales run from the latest back, so entry 0 is the last
    // one.
    return {
      list: {
        list: stockOf(server, product.id, asked['a.warehouse_id']),
        product: {
          id: product.id,
          edml_sale_price: offer.price.toFixed(2),
          is_promotion: String(Number(offer.isPromotion)),
          client_type_price: offer.ownPrice.toFixed(2),
          compare_result: offer.price < offer.ownPrice ? '2' : '',
          price_extend: clientTypePrices(server, product.id).map(({ price, ...type }) => ({
            ...type,
            ...money(Number(price)),
            ...currency,
          })),
        },
        price_info: {
          ...(sales[0] && { last_client_price: priceOption(sales[0].price) }),
          last_sale_price: priceOption(offer.ownPrice),
          ...(offer.isPromotion && { promotion_price: priceOption(offer.price, 1) }),
        },
        sale_record: salePage(sales, {}, { ...currency, ...buyerOf(server, query) }).list,
      },
    };
  },

  '/Ajax/getSaleRecordList'({ query, server }) {
    // The same for all sales of a page, so it is looked up once and spread into each row.
    const shared = { ...currencySymbol(server, query.currency_id), ...buyerOf(server, query) };
    return salePage(salesOf(server, query), query, shared);
  },

  /** Suppliers set their prices in each currency. */
  '/Ajax/getInstockPrice': ({ body, server }) => ({
    edml_instock_price: purchasePriceOf(server, body.product_id, body) ?? '',
  }),

  /** A label says "P26001", "P26001-009" with the colour's number, or "P26001-009-S3" with that of the size, too. */
  '/App/getInfoByBarcode'({ query, body, server }) {
    // Parts that a short label lacks are undefined, and `optionId` turns them into ''. A number
    // that the product doesn't have gives undefined instead, and then the whole label is refused.
    const [productNo, colorNo, sizeNo] = String(body.barcode).split('-');
    const product = productOf(server, 'p.product_no = :key', productNo);
    const colorId = optionId(server, 'color', product?.id, colorNo);
    const sizeId = optionId(server, 'size', product?.id, sizeNo);
    // With a `factory_id` in the body only that supplier's products are accepted; without one any
    // product is.
    const isOfOthers = Boolean(body.factory_id) && String(product?.factory_id) !== String(body.factory_id);
    if (!product || colorId === undefined || sizeId === undefined || isOfOthers) {
      // The app says so in the user's language.
      return refusal('');
    }
    const offer = offerOf(server, product, query);
    const { factory_id } = product;
    // The purchase price is looked up in the supplier's own currency. If the product has none in
    // it, its plain `instock_price` is sent.
    const [supplier] = server.rows('SELECT currency_id FROM company WHERE id = :factory_id', { factory_id });
    const currency_id = supplier?.currency_id ?? '';
    // `sale_storage` adds the quantities of all colours and sizes in all warehouses in use, even
    // when the label names a single colour.
    return {
      rs: asTexts({
        product_id: product.id,
        product_no: product.product_no,
        product_name: product.product_name,
        sale_price: offer.price.toFixed(2),
        instock_price:
          purchasePriceOf(server, product.id, { factory_id, currency_id }) ?? product.instock_price,
        is_promotion: Number(offer.isPromotion),
        sale_storage: stockOf(server, product.id).reduce((sum, row) => sum + Number(row.edml_quantity), 0),
        factory_id,
        currency_id,
        color_id: colorId,
        size_id: sizeId,
        scan_quantity: 1,
      }),
    };
  },
};

/** For tests: what a sale elsewhere leaves of a product, such as {color_id: 3}, or of all that there is. */
export function setStock(
  server: Pick<ServerState, 'run'>,
  productId: string,
  quantity: number,
  only: { warehouse_id?: unknown; color_id?: unknown; size_id?: unknown } = {},
): void {
  // The names in `only` become column names and their values parameters: `{ color_id: 3 }` adds "
  // AND color_id = :color_id". Each row that matches gets the whole quantity, not a share of it.
  const conditions = Object.keys(only).map(column => ` AND ${column} = :${column}`);
  server.run(`UPDATE storage SET quantity = :quantity WHERE product_id = :productId${conditions.join('')}`, {
    productId,
    quantity,
    ...only,
  });
}

/**
 * Finds one product at most; one whose `to_hide` is not 1 counts as missing. `condition` goes into
 * the SQL as it stands, so it must be fixed text, with the value from the request passed as
 * `:key`.
 */
function productOf(server: ServerState, condition: string, key: unknown): Row | undefined {
  return server.rows(`SELECT p.* FROM product p WHERE p.to_hide = 1 AND ${condition}`, {
    key: String(key ?? ''),
  })[0];
}

/** Empty when the label names none, undefined when the product doesn't have it. */
function optionId(server: ServerState, kind: 'color' | 'size', productId: unknown, no = '') {
  if (no === '') return '';
  const [option] = server.rows(
    `SELECT o.id FROM ${kind} o JOIN product_${kind} b ON b.${kind}_id = o.id
     WHERE o.${kind}_no = :no AND b.product_id = :productId`,
    { no, productId },
  );
  return option && String(option.id);
}

/** Of one warehouse, or together of all that are in use. */
function stockOf(server: ServerState, productId: unknown, warehouseId = ''): Row[] {
  // Sums are kept apart by packing as well as by colour and size, so cartons of 12 and of 10 stay
  // two rows. Without a warehouse its three columns are NULL, as a sum may span several. The LEFT
  // JOINs keep goods that have no colour or size record, such as those with `color_id` 0.
  return server
    .rows(
      `SELECT s.color_id, c.color_name, c.color_no, s.size_id, z.size_name, z.size_no,
         SUM(s.quantity) AS edml_quantity, s.capability, s.dozen, s.mantissa,
         CASE WHEN :warehouseId = '' THEN NULL ELSE w.id END AS warehouse_id,
         CASE WHEN :warehouseId = '' THEN NULL ELSE w.w_no END AS w_no,
         CASE WHEN :warehouseId = '' THEN NULL ELSE w.w_name END AS w_name
       FROM storage s JOIN warehouse w ON w.id = s.warehouse_id AND w.to_hide = 1
       LEFT JOIN color c ON c.id = s.color_id LEFT JOIN size z ON z.id = s.size_id
       WHERE s.product_id = :productId AND (:warehouseId = '' OR s.warehouse_id = :warehouseId)
       GROUP BY s.color_id, s.size_id, s.capability, s.dozen, s.mantissa`,
      { productId, warehouseId: String(warehouseId) },
    )
    .map(asTexts);
}

/** What a supplier takes for a product in one currency: each other than the product's own takes more. */
export function purchasePriceOf(
  server: ServerState,
  productId: unknown,
  { factory_id, currency_id }: Row,
): unknown {
  // Prices may be written with thousands separators, which `Number` can't read: '1,250.00' has to
  // become '1250.00' first.
  const [own] = server.rows(
    `SELECT REPLACE(e.price, ',', '') AS price, p.factory_id FROM product_price_extend e
     JOIN product p ON p.id = e.product_id
     WHERE e.type = 1 AND e.product_id = :product_id AND e.currency_id = :currency_id`,
    { product_id: String(productId), currency_id: String(currency_id) },
  );
  // No supplier given counts as the product's own. Without a price in this currency the result is
  // undefined, and the callers choose what to send instead.
  const isOwn = !factory_id || String(factory_id) === String(own?.factory_id);
  if (!own || isOwn) return own?.price;
  // The last digit of the supplier's id sets a surcharge of 10 to 19 percent: supplier 23 takes
  // 1.13 times the price, so 10 becomes '11.30'.
  return (Number(own.price) * (1.1 + (Number(factory_id) % 10) / 100)).toFixed(2);
}

/** What the customer pays on the day; returns are taken back at their full price. */
export function offerOf(server: ServerState, product: Row, order: Row) {
  const [client] = server.rows('SELECT detail_type FROM company WHERE id = :id', {
    id: String(order.client_id ?? ''),
  });
  const own = clientTypePrices(server, product.id).find(
    ({ client_type }) => client_type === client?.detail_type,
  );
  // A customer type without a price of its own, or an unknown customer, pays the retail price.
  const ownPrice = Number(own?.price || product.retail_price);
  // Of several promotions that fit the product, customer type, country and day, the one with the
  // highest id counts. Region -1 fits every country. An unknown customer gets no promotion, since
  // a NULL type equals nothing in SQL.
  const [promotion] = server.rows(
    `SELECT d.straight_down, d.promotion_discount FROM product_promotion p
     JOIN product_promotion_detail d ON d.promotion_id = p.id AND d.product_id = :productId
     JOIN product_promotion_target t ON t.promotion_id = p.id AND t.client_type = :clientType
     JOIN product_promotion_region r ON r.promotion_id = p.id AND r.country_id IN (-1, :countryId)
     WHERE p.to_hide = 1 AND :date BETWEEN p.promotion_start_date AND p.promotion_end_date ORDER BY p.id DESC`,
    {
      productId: product.id,
      clientType: client?.detail_type ?? null,
      countryId: Number(order.country_id ?? 0),
      date: isoDate(order.order_date),
    },
  );
  // The discount is the part still to be paid, in tenths: 8 on a price of 12.50 gives 10.00.
  // Without a promotion the 10 leaves the price as it is.
  const discounted = (ownPrice * Number(promotion?.promotion_discount ?? 10)) / 10;
  // A fixed price in `straight_down` goes before the discount; 0 or nothing there means that the
  // discounted price holds, rounded to cents.
  return {
    ownPrice,
    price: Number(promotion?.straight_down) || Math.round(discounted * 100) / 100,
    isPromotion: promotion !== undefined,
  };
}

/** Orders also say "23/12/26". */
function isoDate(date: unknown): string {
  // The promotion query compares dates as texts, so the year must come first and the parts need
  // their zeros: "23/12/26" is reversed and padded to "2026-12-23". A text without slashes stays
  // unchanged, and a missing date gives ''.
  const parts = String(date ?? '').split('/');
  if (parts.length < 3) return parts.join('');
  return parts
    .reverse()
    .map((part, at) => (at === 0 ? part.padStart(4, '20') : part.padStart(2, '0')))
    .join('-');
}

/**
 * Rows of `type` 2 hold a price for each customer type, while those of `type` 1, read in
 * `purchasePriceOf`, hold one for each currency.
 */
function clientTypePrices(server: ServerState, productId: unknown): Row[] {
  return server.rows(
    `SELECT e.client_type, t.client_type_name, e.price FROM product_price_extend e
     JOIN client_type t ON t.id = e.client_type WHERE e.type = 2 AND e.product_id = :productId ORDER BY e.id`,
    { productId },
  );
}

interface Sale {
  id: string;
  /**
   * In milliseconds since 1970, at midnight UTC.
   */
  day: number;
  price: number;
  quantity: number;
}

const DAY = 86_400_000;
/**
 * `Date.UTC` counts months from 0, so this is 30 November 2026. A fixed day keeps the lists the
 * same whenever they are asked for.
 */
const LAST_SALE = Date.UTC(2026, 10, 30);

/** What the customer bought of a product before, the latest first: the same at every call. */
function salesOf(server: ServerState, { client_id, product_id, exclude_sale_order_ids }: Row): Sale[] {
  const client = Number(client_id);
  const product = productOf(server, 'p.id = :key', product_id);
  if (!client || !product) return [];
  // Gives each pair its own seed as long as product ids stay below 100,000: customer 3 and product
  // 12 give 300012.
  const random = createRandom(client * 100_000 + Number(product.id));
  const usual = Math.floor(Number(product.retail_price) * 0.8);
  // The length is drawn first, then price and quantity sale by sale; a further draw in between
  // would change the figures after it. For customer 3 the sale at 2 gets id 3997 and lies 18 days
  // before the latest.
  const sales = Array.from({ length: random.pick([0, 1, 3, 7, 26, 45]) }, (_, at) => ({
    id: String(client * 1000 + 999 - at),
    day: LAST_SALE - at * 9 * DAY,
    price: usual + random.integer(0, 3) / 2,
    quantity: random.integer(1, 40),
  }));
  // Sales are left out only after all have been drawn, so the others keep their ids and figures.
  const withoutThese = String(exclude_sale_order_ids ?? '').split(',');
  return sales.filter(({ id }) => !withoutThese.includes(id));
}

function buyerOf(server: ServerState, { client_id }: Row) {
  const [buyer] = server.rows(
    `SELECT c.corporate_name, a.post_code, a.city FROM company c
     LEFT JOIN client_delivery_address a ON a.client_id = c.id AND a.is_default = 1 WHERE c.id = :id`,
    { id: String(client_id ?? '') },
  );
  // Undefined for an unknown customer, which adds nothing when spread. A customer without a
  // default address still gives its name.
  return buyer;
}

function salePage(sales: readonly Sale[], query: ActionCall['query'], shared: object) {
  const { list, pageInfo } = pageOf({ body: query }, sales, ({ id, day, price, quantity }) => ({
    sale_order_id: id,
    order_type: '1',
    fmd_order_date_format: new Date(day).toISOString().slice(0, 10),
    fdml_price: formattedMoney(price),
    dml_sum_quantity: String(quantity),
    ...shared,
  }));
  // The page info goes out twice, inside the list and beside it; '/App/saleStorage' passes on only
  // the list.
  return { list: { ...list, pageInfo }, pageInfo };
}

function money(amount: number) {
  return { edml_price: amount.toFixed(2), fdml_price: formattedMoney(amount) };
}

/**
 * Without an id, currency 2 is looked up; an id that isn't in the table gives the euro sign.
 */
function currencySymbol(server: ServerState, id: unknown): { currency_symbol: string } {
  const [currency] = server.rows('SELECT currency_symbol FROM currency WHERE id = :id', {
    id: String(id || 2),
  });
  return { currency_symbol: String(currency?.currency_symbol ?? '€') };
}
