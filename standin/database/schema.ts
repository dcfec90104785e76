/**
 * The tables of the business database that the phone holds a copy of. Types matter: the app compares ids with
 * quoted texts, which only a column of a numeric type takes for the number.
 */
const id = 'INTEGER PRIMARY KEY';
/**
 * For ids of other tables. Integer affinity turns the text '12' into the number 12 on storing and
 * on comparing. No foreign key is declared, so a row may refer to one that is not there.
 */
const ref = 'INTEGER';
/**
 * Stored just like `ref`; besides yes and no it serves for small codes such as `comp_type` and for
 * `lock_version`.
 */
const flag = 'INTEGER';
/**
 * Text that reads as a number is stored as one, so '12.50' becomes 12.5; other text stays as it
 * is.
 */
const number = 'NUMERIC';
/**
 * Keeps digits as written: a colour number '002' keeps its zeros, which a numeric column would
 * drop.
 */
const text = 'TEXT';

/**
 * Both the SQL and the row types below are derived from this object, so a table or column added
 * here is created, typed and recognised by `isTableName` at once. The keys are the names in the
 * database, in the order in which they are declared. Only tables with an `id` have a primary key;
 * the others, such as `product_color`, accept the same row twice.
 */
export const schema = {
  accessory: { id, accessory_name: text, price: number, to_hide: flag },
  bank: { id, account_name: text, currency_id: ref, to_hide: flag },
  bank_detail: { bank_id: ref, paid_type: ref },
  basic: { id, basic_name: text, to_hide: flag },
  client_brand_name: { id, client_id: ref, brand_name: text },
  client_delivery_address: {
    id,
    client_id: ref,
    is_default: flag,
    contact: text,
    street1: text,
    street2: text,
    city: text,
    provinces: text,
    country_id: ref,
    post_code: text,
    phone: text,
    mobile: text,
    email: text,
    default_courier: text,
    client_number: text,
  },
  client_type: {
    id,
    client_type_name: text,
    numeric_sort: number,
    to_hide: flag,
    basic_client_type: ref,
    operational_symbol: text,
    computed_value: number,
  },
  cloth: { id, cloth_name: text, cloth_type: flag, price: number, to_hide: flag },
  color: {
    id,
    color_name: text,
    color_no: text,
    group_name: text,
    numeric_sort: number,
    to_hide: flag,
    lock_version: flag,
  },
  company: {
    id,
    comp_type: flag,
    comp_name: text,
    comp_no: text,
    corporate_name: text,
    mobile: text,
    contact: text,
    to_hide: flag,
    currency_id: ref,
    detail_type: ref,
    is_default: flag,
    employee_id: ref,
    discount: number,
    iva: text,
    country_id: ref,
    tax_no: text,
    tax_no_state: flag,
    tax_no_country_id: ref,
  },
  currency: { id, currency_no: text, currency_symbol: text, currency_name: text, to_hide: flag },
  district: {
    id,
    parent_id: ref,
    district_name: text,
    district_name_en: text,
    abbr_district_name: text,
    area_code: text,
    iva: number,
    is_european_union: flag,
    to_hide: flag,
  },
  employee: { id, employee_name: text, to_hide: flag },
  epc_relation: {
    id,
    order_product_id: ref,
    product_id: ref,
    order_color_id: ref,
    color_id: ref,
    order_size_id: ref,
    size_id: ref,
  },
  factory_class: { id, factory_class_name: text },
  factory_class_info: { factory_id: ref, factory_class_id: ref },
  gallery: { id, relation_type: ref, relation_id: ref, target_id: ref, cover: flag, file_url: text },
  material_warehouse: { id, w_name: text, to_hide: flag, is_use: flag },
  paid_type: {
    id,
    paid_type_name: text,
    multiple_accounts: flag,
    serial_number: flag,
    serial_number_lang: text,
    serial_number_require: flag,
    arrival_date: flag,
    arrival_date_lang: text,
    arrival_date_require: flag,
    to_hide: flag,
  },
  paid_type_region: { paid_type_id: ref, region_id: ref },
  product: {
    id,
    product_no: text,
    product_name: text,
    factory_id: ref,
    lock_version: flag,
    create_time: text,
    last_instock_date: text,
    last_month_sales: number,
    sale_price: number,
    retail_price: number,
    wholesale_price: number,
    instock_price: number,
    capability: number,
    dozen: number,
    product_brand_id: ref,
    product_class_id: ref,
    to_hide: flag,
  },
  product_class: { id, class_name: text, class_level: flag, parent_id: ref, to_hide: flag },
  product_class_info: { product_id: ref, product_class_id: ref },
  product_color: { product_id: ref, color_id: ref },
  product_fit: { id, product_id: ref, fit: text },
  product_price_extend: { id, product_id: ref, price: text, type: flag, client_type: ref, currency_id: ref },
  product_promotion: { id, promotion_start_date: text, promotion_end_date: text, to_hide: flag },
  product_promotion_detail: {
    promotion_id: ref,
    product_id: ref,
    straight_down: number,
    promotion_discount: number,
  },
  product_promotion_region: { promotion_id: ref, country_id: ref },
  product_promotion_target: { promotion_id: ref, client_type: ref },
  product_sales: { product_id: ref, last_month_sales: number },
  product_size: { product_id: ref, size_id: ref },
  sale_storage: { product_id: ref, quantity: number },
  size: {
    id,
    size_name: text,
    size_no: text,
    group_name: text,
    sort: number,
    to_hide: flag,
    lock_version: flag,
    is_default: text,
  },
  storage: {
    product_id: ref,
    warehouse_id: ref,
    color_id: ref,
    size_id: ref,
    quantity: number,
    capability: number,
    dozen: number,
    mantissa: flag,
  },
  user_warehouse: { user_id: ref, warehouse_id: ref },
  warehouse: { id, w_no: text, w_name: text, is_default: flag, to_hide: flag },
} as const;

export type TableName = keyof typeof schema;
/**
 * Checks the names of columns, not their contents: each may be left out, be null, or hold text or
 * a number whatever its SQL type.
 */
export type TableRow<Table extends TableName> = {
  [Column in keyof (typeof schema)[Table]]?: string | number | null;
};

/**
 * The compiler checks the table's name but not the column list, so a misspelt column shows only
 * when the SQL runs. The order of columns counts: the index on `storage` also serves a search by
 * product alone, but not one by warehouse alone.
 */
const indices: [TableName, string][] = [
  ['company', 'comp_type, to_hide'],
  ['product', 'product_no'],
  ['product_color', 'product_id'],
  ['product_size', 'product_id'],
  ['storage', 'product_id, warehouse_id'],
  ['gallery', 'relation_type, relation_id'],
  ['client_brand_name', 'client_id'],
  ['client_delivery_address', 'client_id'],
  ['factory_class_info', 'factory_id'],
  ['product_price_extend', 'product_id'],
];

/**
 * One script, with every table before the indices that need them. It expects an empty database,
 * because CREATE TABLE fails for a table that exists. Indices are named by their place in the
 * list, from `index_0` on, so moving an entry renames them.
 */
export const schemaSql = [
  ...Object.entries(schema).map(([table, columns]) => {
    // For `bank_detail` this leads to CREATE TABLE "bank_detail" ("bank_id" INTEGER, "paid_type"
    // INTEGER).
    const declared = Object.entries(columns).map(([column, type]) => `"${column}" ${type}`);
    return `CREATE TABLE "${table}" (${declared.join(', ')})`;
  }),
  ...indices.map(([table, columns], at) => `CREATE INDEX index_${at} ON "${table}" (${columns})`),
].join(';');

/**
 * Narrows a name known only at run time, so that it can be used to look up `schema`. Inherited
 * names such as 'toString' are refused, which the `in` operator would let through.
 */
export function isTableName(name: string): name is TableName {
  return Object.hasOwn(schema, name);
}
