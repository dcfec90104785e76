/*
 * Builds the product side of the database. createProducts draws a garment, colours and sizes for
 * each id and hands them to addProduct, addSpecifications and addStock, which append to one shared
 * tables object. The ids of prices, pictures and pack ratios are the length of their array plus
 * one, so the order of calls decides them. Colours and sizes are drawn once per product and passed
 * on, which keeps its specifications, pictures, pack ratio and stock in agreement.
 */
import type { TableRow } from '../database/schema';
import { FIRST_SUPPLIER, SUPPLIERS } from './companies';
import { DYES, FIRST_DYE, lists } from './lists';
import { colors, type GarmentShape, garments, sizeGroups } from './names';
import { createRowRandom, type Random } from './random';

/** The day on which the company's data was looked at. */
const TODAY = Date.UTC(2026, 11, 1);
const DAY = 86_400_000;

const EURO = 2;
const RENMINBI = 1;
/** What a customer of each type pays, measured by the wholesale price. */
const clientTypeFactors = [1, 2, 1.2, 0.9];

/** Of a hundred products so many are offered in each promotion. */
const promotionOf = [1, 1, 1, 1, 1, 1, 2, 2, 3, 3, 4];

/**
 * Stays empty: it supplies the table names and, through its casts, the row types.
 */
const none = {
  product: [] as TableRow<'product'>[],
  product_color: [] as TableRow<'product_color'>[],
  product_size: [] as TableRow<'product_size'>[],
  product_class_info: [] as TableRow<'product_class_info'>[],
  product_fit: [] as TableRow<'product_fit'>[],
  product_price_extend: [] as TableRow<'product_price_extend'>[],
  product_promotion_detail: [] as TableRow<'product_promotion_detail'>[],
  product_sales: [] as TableRow<'product_sales'>[],
  sale_storage: [] as TableRow<'sale_storage'>[],
  storage: [] as TableRow<'storage'>[],
  gallery: [] as TableRow<'gallery'>[],
};
type ProductTables = typeof none;

/** Products with all that hangs on them. The last comes in every dye and twenty sizes. */
export function createProducts(count: number): ProductTables {
  // Fresh arrays for each call, so that two companies never share rows.
  const tables = Object.fromEntries(Object.keys(none).map(table => [table, []])) as unknown as ProductTables;
  for (let id = 1; id <= count; id += 1) {
    const random = createRowRandom('product', id);
    const garment = random.pick(garments);
    addProduct(tables, random, id, garment);
    // Ids are positions in colors plus one, and come out in the order of that list.
    const colorIds = random.sample(
      colors.map((_, at) => at + 1),
      random.integer(1, 4),
    );
    const group = random.pick(Object.keys(sizeGroups));
    const sizeIds = random.sample(
      lists.size.filter(size => size.group_name === group && size.to_hide === 1).map(size => Number(size.id)),
      random.integer(3, 6),
    );
    addSpecifications(tables, id, colorIds, sizeIds, garment[3]);
    // Every fifth product is also sold in packs.
    if (id % 5 === 0) {
      const fit = packRatio(colorIds, sizeIds);
      tables.product_fit.push({ id: tables.product_fit.length + 1, product_id: id, fit });
    }
    addStock(tables, id, colorIds, sizeIds, createRowRandom('storage', id));
  }

  // This product comes on top of the count: 420 asked for gives 421.
  const id = count + 1;
  const random = createRowRandom('product', id);
  const colorIds = Array.from({ length: DYES }, (_, at) => FIRST_DYE + at);
  // Taken across the size groups and without regard to to_hide, unlike the sizes above.
  const sizeIds = lists.size.slice(0, 20).map(size => Number(size.id));
  addProduct(tables, random, id, ['T-shirt in every dye', 'X', ['Men', 'Shirts'], 'shirt']);
  addSpecifications(tables, id, colorIds, sizeIds, 'shirt');
  addStock(tables, id, colorIds, sizeIds, createRowRandom('storage', id));
  return tables;
}

function addProduct(
  tables: ProductTables,
  random: Random,
  id: number,
  [product_name, letter, [firstClass, secondClass]]: (typeof garments)[number],
): void {
  // The second name alone is ambiguous, as Trousers stands under both Men and Children, so the
  // parent has to match too.
  const parent = lists.product_class.find(entry => entry.class_name === firstClass);
  const product_class_id = Number(
    lists.product_class.find(entry => entry.class_name === secondClass && entry.parent_id === parent?.id)?.id,
  );
  // From 8 to 80.90, and for coats eight times that, which takes some prices past a thousand once
  // they are in renminbi.
  const price = (random.integer(8, 80) + random.pick([0, 0.5, 0.9])) * (secondClass === 'Coats' ? 8 : 1);
  // What was never sold has no figure.
  const last_month_sales = random.chance(0.05) ? null : random.integer(0, 400);
  tables.product.push({
    id,
    product_no: `${letter}${String(26_000 + id)}`,
    product_name,
    factory_id: random.chance(0.03) ? 0 : FIRST_SUPPLIER + random.integer(0, SUPPLIERS - 1),
    lock_version: 1,
    create_time: dateText(TODAY - random.integer(0, 700) * DAY),
    last_instock_date: random.chance(0.9)
      ? dateText(TODAY - random.integer(0, 200) * DAY).slice(0, 10)
      : random.pick([null, '', '0000-00-00']),
    last_month_sales,
    sale_price: price,
    retail_price: price * 2,
    wholesale_price: price,
    instock_price: Math.round(price * 50) / 100,
    capability: random.pick([6, 10, 12, 20]),
    dozen: 1,
    product_brand_id: random.integer(1, 4),
    product_class_id,
    to_hide: random.chance(0.03) ? 2 : 1,
  });
  tables.product_class_info.push({ product_id: id, product_class_id });
  tables.product_sales.push({ product_id: id, last_month_sales });
  addPrices(tables, id, price);
  // The list has 11 entries and the index runs to 99, so 89 of 100 draws find nothing and the
  // product gets no promotion.
  const promotion_id = promotionOf[createRowRandom('product_promotion_detail', id).integer(0, 99)];
  if (promotion_id) {
    // Every third product id gets a fixed price, rounded down to whole euros: 20.50 becomes 14.
    // The others get a discount instead; a row never has both.
    const offer = id % 3 === 0 ? { straight_down: Math.floor(price * 0.7) } : { promotion_discount: 8 };
    tables.product_promotion_detail.push({ promotion_id, product_id: id, ...offer });
  }
}

function addPrices({ product_price_extend: prices }: ProductTables, product_id: number, price: number): void {
  // The id goes on counting over all products, since the array is shared.
  const add = (row: TableRow<'product_price_extend'>) =>
    prices.push({ id: prices.length + 1, product_id, ...row });
  for (const [at, factor] of clientTypeFactors.entries()) {
    // Some have no price of their own for market stalls.
    const own = at === 2 && product_id % 9 === 0 ? '' : (price * factor).toFixed(2);
    // Sale prices have type 2 and a client type from 1 to 4. A price of 10 gives 10.00, 20.00,
    // 12.00 and 9.00.
    add({ price: own, type: 2, client_type: at + 1, currency_id: EURO });
  }
  for (const [currency_id, rate] of [
    [RENMINBI, 7.8],
    [EURO, 1],
  ] as const) {
    // Purchase prices are half the sale price, as text with a comma for thousands: a coat at 640
    // costs 2,496.00 renminbi. Number() would turn that text into NaN, so a reader has to remove
    // the comma first.
    const purchase = ((price / 2) * rate).toLocaleString('en-US', {
      minimumFractionDigits: 2,
      maximumFractionDigits: 2,
    });
    add({ price: purchase, type: 1, client_type: 0, currency_id });
  }
}

function addSpecifications(
  tables: ProductTables,
  product_id: number,
  colorIds: readonly number[],
  sizeIds: readonly number[],
  shape: GarmentShape,
): void {
  tables.product_color.push(...colorIds.map(color_id => ({ product_id, color_id })));
  tables.product_size.push(...sizeIds.map(size_id => ({ product_id, size_id })));
  // The first colour supplies the cover. The file name has the form that productPicture takes
  // apart, so the two must change together.
  for (const [at, color_id] of colorIds.entries()) {
    tables.gallery.push({
      id: tables.gallery.length + 1,
      relation_type: 1,
      relation_id: product_id,
      // Some products have one picture for all their colours.
      target_id: at === 0 && product_id % 11 === 0 ? 0 : color_id,
      cover: at === 0 ? 1 : 2,
      file_url: `p${product_id}_${color_id}_${shape}.svg`,
    });
  }
}

function addStock(
  { storage, sale_storage }: ProductTables,
  product_id: number,
  colorIds: readonly number[],
  sizeIds: readonly number[],
  random: Random,
): void {
  // Of the last two the user sees nothing: one belongs to others, one is closed.
  const warehouses = [...random.sample([1, 2, 3], random.integer(1, 2))];
  if (random.chance(0.1)) warehouses.push(4);
  if (random.chance(0.05)) warehouses.push(5);
  let total = 0;
  for (const warehouse_id of warehouses) {
    for (const color_id of colorIds) {
      for (const size_id of sizeIds) {
        // Sold before it was booked in.
        const isOversold = random.chance(0.01);
        // About one in a hundred is negative, from -1 to -5; of the rest 15 percent are zero.
        const quantity = isOversold ? -random.integer(1, 5) : random.chance(0.15) ? 0 : random.integer(1, 60);
        // Warehouse 5 has rows in storage but stays out of the total, while warehouse 4 counts.
        if (warehouse_id !== 5) total += quantity;
        const piece = { capability: 1, dozen: 1, mantissa: 1 };
        storage.push({ product_id, warehouse_id, color_id, size_id, quantity, ...piece });
      }
    }
  }
  sale_storage.push({ product_id, quantity: total });
}

/** How many pieces of each size a pack holds in each colour: a table with its sizes in the first row. */
function packRatio(colorIds: readonly number[], sizeIds: readonly number[]): string {
  // Cells are keyed from 1, not 0, and are all text.
  const row = (first: string, cells: readonly number[]) =>
    Object.fromEntries([first, ...cells.map(String)].map((cell, at) => [at + 1, cell]));
  // The outer sizes get one piece and the inner ones two: four sizes give 1, 2, 2, 1, and a single
  // size gives 1.
  const ratios = sizeIds.map((_, at) => (at === 0 || at === sizeIds.length - 1 ? 1 : 2));
  const rows = [row('', sizeIds), ...colorIds.map(colorId => row(String(colorId), ratios))];
  return JSON.stringify(Object.fromEntries(rows.map((cells, at) => [at + 1, cells])));
}

/**
 * In UTC, as "2026-12-01 00:00:00".
 */
function dateText(time: number): string {
  return new Date(time).toISOString().slice(0, 19).replace('T', ' ');
}
