/*
 * Tells what tags read into a sale or a return stand for, what their goods cost, and which of them
 * another order already holds. A tag is decoded into supplier numbers, and these lead through
 * epc_relation to the company's own goods. Prices are given for tags and for plainly named
 * products alike, while tags found in an order are reported in separate lists. The link lookups
 * are exported, so one rule decides everywhere which link counts.
 */
import { type SupplierNumbers, supplierNumbersOf } from '../company/tags';
import type { Action, ActionCall, ServerState } from './businessServer';
import { offerOf } from './cartActions';
import type { Fields } from './requestBody';
import { rowsOf } from './saleOrderStock';
import { type TagPlace, tagPlaceOf } from './tagPlaces';

const SOLD = '/SaleOrder';
const RETURNED = '/ReturnSaleOrder';

/** What the server knows of tags that are read into an order. */
export const tagActions: Record<string, Action> = {
  '/App/getPriceByProductIds'({ query, body, server }) {
    const epcs = textsOf(body.epc);
    const isReturn = body.flow === 'returnSaleOrder';
    // The return that is being edited: what it took back can be read into it again.
    const except = isReturn ? { controller: RETURNED, id: body.return_sale_order_id } : undefined;
    // A tag read twice is reported once as held, while the price list below still goes through
    // every reading. Tags that no order holds drop out here.
    const tags = [...new Set(epcs)].flatMap(epc => {
      const place = tagPlaceOf(server, epc, except);
      return place ? [{ epc, place }] : [];
    });
    // Tags held by any other kind of order, such as a stock-in, appear in none of these lists.
    const recordsOf = (state: string) =>
      tags
        .filter(({ place }) => place.controller === state)
        .map(({ epc, place }) => tagRecord(server, epc, place));
    // Fields of the body replace those of the query where both have them.
    const prices = priceRows(server, { ...query, ...body }, isReturn);
    return {
      rs: {
        list: [
          ...epcs.flatMap(epc => {
            // A tag that isn't fully linked gets no price row at all. Otherwise the product's row
            // is joined with the tag's colour and size, so each row can be traced back to its tag.
            const goods = goodsOfTag(server, epc);
            return goods ? prices(goods.product_id).map(row => ({ ...row, ...goods, epc })) : [];
          }),
          ...textsOf(body.product_ids).flatMap(prices),
        ],
      },
      ...(isReturn
        ? { epc_list: recordsOf(SOLD), return_epc: recordsOf(RETURNED) }
        : { sold_epc: recordsOf(SOLD) }),
    };
  },
};

/**
 * An empty text means that this number has no link, so the fields must be tested before they are
 * used as ids.
 */
export type LinkedGoods = {
  product_id: string;
  color_id: string;
  size_id: string;
};

/** The goods that a tag's numbers are linked with; nothing unless all three are. */
export function goodsOfTag(server: ServerState, epc: string): LinkedGoods | undefined {
  // A product with a colour but no linked size gives undefined, even though two of the three are
  // known.
  const goods = linksOfTag(server, epc);
  return goods && Object.values(goods).every(Boolean) ? goods : undefined;
}

/** What each of a tag's numbers is linked with; empty texts for those that aren't. */
export function linksOfTag(server: ServerState, epc: string): LinkedGoods | undefined {
  const numbers = supplierNumbersOf(epc.trim());
  return numbers && linksOfNumbers(server, numbers);
}

export function linksOfNumbers(server: ServerState, { product, color, size }: SupplierNumbers): LinkedGoods {
  // Each kind is looked up on its own, so a missing colour doesn't hide the product. The highest
  // id wins, which makes a newly added link override older ones.
  const [goods] = server.rows(
    `SELECT ${(['product', 'color', 'size'] as const)
      .map(
        kind =>
          `(SELECT ${kind}_id FROM epc_relation WHERE order_${kind}_id = :${kind} AND ${kind}_id > 0
            ORDER BY id DESC LIMIT 1) AS ${kind}_id`,
      )
      .join(', ')}`,
    { product, color, size },
  );
  const { product_id, color_id, size_id } = goods ?? {};
  return {
    product_id: String(product_id ?? ''),
    color_id: String(color_id ?? ''),
    size_id: String(size_id ?? ''),
  };
}

/**
 * The order's data is bound once and the result called per product. An unknown product gives an
 * empty list, which flatMap then leaves out.
 */
function priceRows(server: ServerState, order: ActionCall['query'], isReturn: boolean) {
  return (productId: string) =>
    server.rows('SELECT * FROM product WHERE id = :id', { id: productId }).map(product => {
      const { price, ownPrice, isPromotion } = offerOf(server, product, order);
      return {
        product_id: productId,
        // Goods are taken back at their full price.
        sale_price: (isReturn ? ownPrice : price).toFixed(2),
        is_promotion: isPromotion && !isReturn ? '1' : '0',
      };
    });
}

/** The tag's goods with the order that holds them. */
function tagRecord(server: ServerState, epc: string, { controller, order }: TagPlace): Fields {
  const goods = goodsOfTag(server, epc);
  const lines = rowsOf(order.document.detail);
  // The line that lists the tag itself is the surest match, whatever the letter case. Only if none
  // does is a line with the same three goods taken; with unlinked goods that comparison fails for
  // every line.
  const line =
    lines.find(({ epc_list }) => textsOf(epc_list).some(tag => tag.toUpperCase() === epc.toUpperCase())) ??
    lines.find(
      line =>
        String(line.product_id) === goods?.product_id &&
        String(line.color_id) === goods.color_id &&
        String(line.size_id) === goods.size_id,
    );
  // The line's ids replace the linked ones, so the record shows what was entered in the order even
  // if the tag has since been linked with other goods. Without a line the links remain, and the
  // price is empty.
  const { product_id, color_id, size_id } = { ...goods, ...line } as Fields;
  const [names] = server.rows(
    `SELECT p.product_no, p.product_name, c.color_name, z.size_name,
       (SELECT file_url FROM gallery WHERE relation_type = 1 AND relation_id = p.id ORDER BY cover DESC LIMIT 1) AS main_image
     FROM product p LEFT JOIN color c ON c.id = :color_id LEFT JOIN size z ON z.id = :size_id
     WHERE p.id = :product_id`,
    {
      product_id: String(product_id ?? ''),
      color_id: String(color_id ?? ''),
      size_id: String(size_id ?? ''),
    },
  );
  // The sale_order fields are filled for returns as well; just the date is read from a different
  // field.
  const { id, order_no, document } = order;
  return {
    epc,
    product_id,
    color_id,
    size_id,
    ...names,
    price: line?.price ?? '',
    is_promotion: String(line?.is_promotion ?? '0'),
    sale_order_id: id,
    sale_order_no: order_no,
    add_real_name: 'Anna Conti',
    create_time: controller === RETURNED ? document.return_order_date : document.order_date,
  };
}

/** A form's list comes as a record where a place is missing. */
function textsOf(list: unknown): string[] {
  // Object.values reads an array and a record alike, so { "0": "A", "2": " B " } gives "A" and
  // "B". Anything that isn't an object, a plain text included, counts as an empty list.
  if (typeof list !== 'object' || list === null) return [];
  return Object.values(list)
    .map(text => String(text).trim())
    .filter(Boolean);
}
