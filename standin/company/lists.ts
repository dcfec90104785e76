/*
 * Holds the rows of the tables whose size does not depend on the number of customers, keyed by
 * table name and checked against the schema's row types. Simple tables are written out or mapped
 * from name lists, while districts, product classes and sizes come from functions that work out
 * ids and parents. The rows refer to one another by number, such as accounts to currencies,
 * promotions to client types and users to warehouses, and generated companies point at these ids
 * too. Where an id is taken from a position, inserting an entry in the middle shifts the ids after
 * it, so new entries belong at the end.
 */
import type { TableName, TableRow } from '../database/schema';
import { colors, countries, furtherCountries, garments, salesmen, sizeGroups, withdrawnColor } from './names';

/** The first of the colours of the dye card, in which one product comes. */
export const FIRST_DYE = 101;
/**
 * Ids 101 to 160, with numbers D01 to D60. The ordinary colours are numbered from 1 in the same
 * table, so their list has to stay at 100 entries or fewer.
 */
export const DYES = 60;

/**
 * Must be defined before the lists, because the functions further down are called while the lists
 * are being built and read this constant then. Placed below, it would throw a ReferenceError when
 * the module loads.
 */
const inUse = { to_hide: 1 } as const;
/**
 * Marks rows that remain in their table but are no longer offered, so lists that filter on to_hide
 * have something to leave out.
 */
const withdrawn = { to_hide: 2 } as const;

/** What does not grow with the company. */
export const lists = {
  accessory: ['Zip 20 cm', 'Horn button', 'Elastic band', 'Care label'].map((accessory_name, at) => ({
    id: at + 1,
    accessory_name,
    price: 0.12 * (at + 1),
    ...inUse,
  })),
  bank: [
    { id: 1, account_name: 'Intesa – 4471', currency_id: 2, ...inUse },
    { id: 2, account_name: 'ICBC Milano', currency_id: 2, ...inUse },
    { id: 3, account_name: 'USD account', currency_id: 3, ...inUse },
    { id: 4, account_name: '支付宝', currency_id: 1, ...inUse },
    { id: 5, account_name: 'Barclays', currency_id: 4, ...inUse },
    { id: 6, account_name: 'Monte dei Paschi', currency_id: 2, ...withdrawn },
  ],
  bank_detail: [
    ...[1, 2, 3, 4, 5, 6].map(bank_id => ({ bank_id, paid_type: 3 })),
    { bank_id: 1, paid_type: 4 },
    { bank_id: 4, paid_type: 4 },
  ],
  basic: [
    { id: 1, basic_name: 'Tessile Aurora S.r.l.', ...inUse },
    { id: 2, basic_name: '极光服饰', ...inUse },
  ],
  client_type: [
    { id: 1, client_type_name: 'Wholesale', numeric_sort: 1, basic_client_type: 0, ...inUse },
    { id: 2, client_type_name: 'Retail', numeric_sort: 2, basic_client_type: 0, ...inUse },
    {
      id: 3,
      client_type_name: 'Market stall',
      numeric_sort: 3,
      basic_client_type: 1,
      operational_symbol: '+',
      computed_value: 1,
      ...inUse,
    },
    {
      id: 4,
      client_type_name: 'VIP',
      numeric_sort: 4,
      basic_client_type: 1,
      operational_symbol: 'x',
      computed_value: 90,
      ...inUse,
    },
  ],
  cloth: ['Cotton jersey', 'Viscose twill', 'Merino yarn', 'Linen', 'Denim 11 oz'].map((cloth_name, at) => ({
    id: at + 1,
    cloth_name,
    cloth_type: at === 2 ? 2 : 1,
    price: 3.5 + at,
    ...inUse,
  })),
  color: [
    ...colors.map(([color_no, color_name, , group_name], at) => ({
      id: at + 1,
      color_no,
      color_name,
      group_name,
      numeric_sort: at % 7 === 6 ? null : at + 1,
      lock_version: 1,
      ...(color_name === withdrawnColor ? withdrawn : inUse),
    })),
    ...Array.from({ length: DYES }, (_, at) => ({
      id: FIRST_DYE + at,
      color_no: `D${String(at + 1).padStart(2, '0')}`,
      color_name: `Dye ${String(at + 1).padStart(2, '0')}`,
      group_name: 'Dye card',
      numeric_sort: FIRST_DYE + at,
      lock_version: 1,
      ...inUse,
    })),
  ],
  currency: [
    { id: 1, currency_no: 'RMB', currency_symbol: '￥', currency_name: '人民币', ...inUse },
    { id: 2, currency_no: 'EUR', currency_symbol: '€', currency_name: 'Euro', ...inUse },
    { id: 3, currency_no: 'USD', currency_symbol: '$', currency_name: 'US dollar', ...inUse },
    { id: 4, currency_no: 'GBP', currency_symbol: '£', currency_name: 'Pound sterling', ...inUse },
  ],
  district: createDistricts(),
  employee: salesmen.map((employee_name, at) => ({ id: at + 1, employee_name, ...inUse })),
  factory_class: [
    { id: 1, factory_class_name: '成衣' },
    { id: 2, factory_class_name: '布料' },
    { id: 3, factory_class_name: '辅料' },
    { id: 4, factory_class_name: '裁剪' },
    { id: 5, factory_class_name: '加工' },
    { id: 6, factory_class_name: '染洗' },
    { id: 7, factory_class_name: '印花' },
    { id: 8, factory_class_name: '整烫' },
  ],
  material_warehouse: [
    { id: 1, w_name: 'Yarn store', is_use: 1, ...inUse },
    { id: 2, w_name: 'Fabric store', is_use: 1, ...inUse },
    { id: 3, w_name: 'Old yarn store', is_use: 2, ...inUse },
  ],
  paid_type: [
    { id: 1, paid_type_name: 'Cash', ...inUse },
    {
      id: 2,
      paid_type_name: 'Cheque',
      serial_number: 1,
      serial_number_lang: 'Cheque number',
      serial_number_require: 1,
      arrival_date: 1,
      arrival_date_lang: 'Due date',
      ...inUse,
    },
    { id: 3, paid_type_name: 'Bank transfer', multiple_accounts: 1, ...inUse },
    { id: 4, paid_type_name: 'Card', multiple_accounts: 1, ...inUse },
    { id: 5, paid_type_name: 'Voucher', ...withdrawn },
  ],
  paid_type_region: [1, 2, 3, 4, 5].map(paid_type_id => ({ paid_type_id, region_id: 1 })),
  product_class: createProductClasses(),
  /** For everybody; for VIPs in Italy; one that has ended; one that was called off. */
  product_promotion: [
    { id: 1, promotion_start_date: '2026-01-01', promotion_end_date: '2027-12-31', ...inUse },
    { id: 2, promotion_start_date: '2026-11-01', promotion_end_date: '2027-12-31', ...inUse },
    { id: 3, promotion_start_date: '2025-07-01', promotion_end_date: '2025-08-31', ...inUse },
    { id: 4, promotion_start_date: '2026-01-01', promotion_end_date: '2027-12-31', ...withdrawn },
  ],
  product_promotion_region: [
    { promotion_id: 1, country_id: -1 },
    { promotion_id: 2, country_id: 1 },
    { promotion_id: 3, country_id: -1 },
    { promotion_id: 4, country_id: -1 },
  ],
  product_promotion_target: [
    ...[1, 2, 3, 4].map(client_type => ({ promotion_id: 1, client_type })),
    { promotion_id: 2, client_type: 4 },
    ...[1, 2, 3, 4].map(client_type => ({ promotion_id: 3, client_type })),
    ...[1, 2, 3, 4].map(client_type => ({ promotion_id: 4, client_type })),
  ],
  size: createSizes(),
  /** The signed-in user serves the first three. */
  user_warehouse: [
    ...[1, 2, 3].map(warehouse_id => ({ user_id: 7, warehouse_id })),
    { user_id: 8, warehouse_id: 4 },
  ],
  warehouse: [
    { id: 1, w_no: 'PO1', w_name: 'Prato', is_default: 1, ...inUse },
    { id: 2, w_no: 'MI1', w_name: 'Milano showroom', is_default: 2, ...inUse },
    { id: 3, w_no: 'HZ1', w_name: '杭州仓', is_default: 2, ...inUse },
    { id: 4, w_no: 'RM1', w_name: 'Roma outlet', is_default: 2, ...inUse },
    { id: 5, w_no: 'FI1', w_name: 'Firenze', is_default: 2, ...withdrawn },
  ],
} satisfies { [Table in TableName]?: TableRow<Table>[] };

/**
 * Joins two sources of countries into one table. Customers and addresses take their country_id
 * from the first source, so those ids are kept as they are instead of being renumbered.
 */
function createDistricts(): TableRow<'district'>[] {
  // The VAT rate is the country's own, the same figure that customers of that country get as their
  // iva.
  const main = countries.map(({ id, name, englishName, code, areaCode, vat, european }) => ({
    id,
    district_name: name,
    district_name_en: englishName,
    abbr_district_name: code,
    area_code: areaCode,
    iva: vat,
    is_european_union: european ? 1 : 2,
  }));
  // These have no ids of their own and are numbered from 20, so the ids of the main countries must
  // stay below that. All get a rate of 20, and the flag for the European Union is 1 or 2, not 0.
  const further = furtherCountries.map(([code, name, englishName, areaCode, european], at) => ({
    id: 20 + at,
    district_name: name,
    district_name_en: englishName,
    abbr_district_name: code,
    area_code: areaCode,
    iva: 20,
    is_european_union: european ? 1 : 2,
  }));
  // All districts are top-level entries with parent 0. Since the parent stands before the spread,
  // a district that brought its own would keep it, whereas to_hide comes last and is the same for
  // all.
  return [...main, ...further].map(district => ({ parent_id: 0, ...district, ...inUse }));
}

/**
 * Derives a tree of two levels from the garments, with a class listed once however many garments
 * share it.
 */
function createProductClasses(): TableRow<'product_class'>[] {
  const classes: TableRow<'product_class'>[] = [];
  // Returns the id of a class and adds the class first if it is not there yet, so callers need not
  // know which case applied.
  const idOf = (class_name: string, class_level: number, parent_id: number): number => {
    // The parent is part of the identity: the same name under two parents makes two classes, while
    // under one parent it is found again.
    const known = classes.find(entry => entry.class_name === class_name && entry.parent_id === parent_id);
    if (known) return Number(known.id);
    // The id is taken before the push, hence the added 1. Ids equal positions from 1 as long as
    // entries are only appended.
    classes.push({ id: classes.length + 1, class_name, class_level, parent_id, ...inUse });
    // After the push the length is the id just given out.
    return classes.length;
  };
  // The inner call runs first, so a parent exists before its child refers to it. From an empty
  // list the first garment gives class 1 and its child 2 with parent 1; another garment with the
  // same first class but a new second one adds only 3, again with parent 1.
  for (const [, , [first, second]] of garments) idOf(second, 2, idOf(first, 1, 0));
  return classes;
}

/**
 * Numbers all sizes in one run across the groups, while the sort order is counted within each
 * group.
 */
function createSizes(): TableRow<'size'>[] {
  // The sort starts from 1 again in every group, so it orders sizes only together with the group's
  // name.
  const grouped = Object.entries(sizeGroups).flatMap(([group_name, sizes]) =>
    sizes.map((size_name, at) => ({ group_name, size_name, sort: at + 1, lock_version: 1, ...inUse })),
  );
  // Older entries lack what was added later.
  const older = [
    { group_name: null, size_name: 'Made to measure', sort: null, lock_version: null, ...inUse },
    { group_name: 'Letters', size_name: 'XXS', sort: 0, lock_version: 1, ...withdrawn },
  ];
  // The older entries go last so that they do not move the ids of the grouped ones. With groups of
  // three and two sizes, the ids are 1 to 3, 4 and 5, then 6 and 7 for the older entries, and the
  // last has the number S7. The withdrawn XXS belongs to the Letters group by name, and its sort
  // of 0 puts it ahead of that group's first size despite its late id.
  return [...grouped, ...older].map((size, at) => ({
    id: at + 1,
    size_no: `S${at + 1}`,
    is_default: '2',
    ...size,
  }));
}
