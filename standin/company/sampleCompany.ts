import type { TableName, TableRow } from '../database/schema';
import {
  type Country,
  colors,
  countries,
  furtherCountries,
  type GarmentShape,
  garments,
  salesmen,
  sizeGroups,
} from './names';
import { createRandom, type Random } from './random';

export interface CompanySize {
  customers: number;
  products: number;
}

export const SMALL_COMPANY: CompanySize = { customers: 320, products: 420 };
export const LARGE_COMPANY: CompanySize = { customers: 5000, products: 20_000 };

export type Tables = { [Table in TableName]: TableRow<Table>[] };

const SUPPLIERS = 36;
const FIRST_SUPPLIER = 100_001;
const FIRST_LOGISTICS = 200_001;
/** The day on which the company's data was looked at. */
const TODAY = Date.UTC(2026, 11, 1);
const DAY = 86_400_000;

const inUse = { to_hide: 1 } as const;

/** The whole business database of a wholesaler, the same at every start. */
export function createSampleCompany({ customers, products }: CompanySize = SMALL_COMPANY): Tables {
  const random = createRandom(20261201);
  const tables = {
    ...lists(),
    ...createCompanies(random, customers),
    ...createProducts(random, products),
  };
  return { ...tables, gallery: [...tables.gallery, ...createFurtherPictures(tables)] };
}

type CompanyTables = 'company' | 'client_brand_name' | 'client_delivery_address' | 'factory_class_info';
type ProductTables =
  | 'product'
  | 'product_color'
  | 'product_size'
  | 'product_class_info'
  | 'product_fit'
  | 'product_price_extend'
  | 'product_promotion_detail'
  | 'product_sales'
  | 'sale_storage'
  | 'storage'
  | 'gallery';

/** What does not grow with the company. */
function lists(): Omit<Tables, CompanyTables | ProductTables> {
  return {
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
    ],
    bank_detail: [
      { bank_id: 1, paid_type: 3 },
      { bank_id: 2, paid_type: 3 },
      { bank_id: 3, paid_type: 3 },
      { bank_id: 1, paid_type: 4 },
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
    cloth: ['Cotton jersey', 'Viscose twill', 'Merino yarn', 'Linen', 'Denim 11 oz'].map(
      (cloth_name, at) => ({
        id: at + 1,
        cloth_name,
        cloth_type: at === 2 ? 2 : 1,
        price: 3.5 + at,
        ...inUse,
      }),
    ),
    color: colors.map(([color_no, color_name, , group_name], at) => ({
      id: at + 1,
      color_no,
      color_name,
      group_name,
      numeric_sort: at % 7 === 6 ? null : at + 1,
      lock_version: 1,
      ...inUse,
    })),
    currency: [
      { id: 1, currency_no: 'RMB', currency_symbol: '￥', currency_name: '人民币', ...inUse },
      { id: 2, currency_no: 'EUR', currency_symbol: '€', currency_name: 'Euro', ...inUse },
      { id: 3, currency_no: 'USD', currency_symbol: '$', currency_name: 'US dollar', ...inUse },
      { id: 4, currency_no: 'GBP', currency_symbol: '£', currency_name: 'Pound sterling', ...inUse },
    ],
    district: createDistricts(),
    employee: salesmen.map((employee_name, at) => ({ id: at + 1, employee_name, ...inUse })),
    epc_relation: [],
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
    ],
    paid_type_region: [1, 2, 3, 4].map(paid_type_id => ({ paid_type_id, region_id: 1 })),
    product_class: createProductClasses(),
    product_promotion: [
      { id: 1, promotion_start_date: '2026-01-01', promotion_end_date: '2027-12-31', ...inUse },
    ],
    product_promotion_region: [{ promotion_id: 1, country_id: -1 }],
    product_promotion_target: [1, 2, 3, 4].map(client_type => ({ promotion_id: 1, client_type })),
    size: Object.entries(sizeGroups)
      .flatMap(([group_name, sizes]) =>
        sizes.map((size_name, at) => ({ group_name, size_name, sort: at + 1 })),
      )
      .map((size, at) => ({
        id: at + 1,
        size_no: `S${at + 1}`,
        lock_version: 1,
        is_default: '2',
        ...size,
        ...inUse,
      })),
    user_warehouse: [1, 2, 3].map(warehouse_id => ({ user_id: 7, warehouse_id })),
    warehouse: [
      { id: 1, w_no: 'PO1', w_name: 'Prato', is_default: 1, ...inUse },
      { id: 2, w_no: 'MI1', w_name: 'Milano showroom', is_default: 2, ...inUse },
      { id: 3, w_no: 'HZ1', w_name: '杭州仓', is_default: 2, ...inUse },
    ],
  };
}

function createDistricts(): TableRow<'district'>[] {
  const main = countries.map(({ id, name, englishName, code, areaCode, vat, european }) => ({
    id,
    district_name: name,
    district_name_en: englishName,
    abbr_district_name: code,
    area_code: areaCode,
    iva: vat,
    is_european_union: european ? 1 : 2,
  }));
  const further = furtherCountries.map(([code, name, englishName, areaCode, european], at) => ({
    id: 20 + at,
    district_name: name,
    district_name_en: englishName,
    abbr_district_name: code,
    area_code: areaCode,
    iva: 20,
    is_european_union: european ? 1 : 2,
  }));
  return [...main, ...further].map(district => ({ parent_id: 0, ...district, ...inUse }));
}

function createProductClasses(): TableRow<'product_class'>[] {
  const classes: TableRow<'product_class'>[] = [];
  const idOf = (class_name: string, class_level: number, parent_id: number): number => {
    const known = classes.find(entry => entry.class_name === class_name && entry.parent_id === parent_id);
    if (known) return Number(known.id);
    classes.push({ id: classes.length + 1, class_name, class_level, parent_id, ...inUse });
    return classes.length;
  };
  for (const [, , [first, second]] of garments) idOf(second, 2, idOf(first, 1, 0));
  return classes;
}

function createCompanies(random: Random, customerCount: number): Pick<Tables, CompanyTables> {
  const company: TableRow<'company'>[] = [];
  const client_brand_name: TableRow<'client_brand_name'>[] = [];
  const client_delivery_address: TableRow<'client_delivery_address'>[] = [];
  const taken = new Set<string>();

  for (let id = 1; id <= customerCount; id += 1) {
    const country = random.pick(countries);
    const name = uniqueName(random, country, taken);
    const taxNo = random.chance(0.8) ? random.digits(11) : null;
    company.push({
      id,
      comp_type: 1,
      comp_name: name,
      comp_no: `K${String(id).padStart(5, '0')}`,
      corporate_name: random.chance(0.7) ? country.company.replace('{name}', name) : null,
      mobile: random.chance(0.85) ? `+${country.areaCode} 3${random.digits(8)}` : null,
      // One in twenty is no longer served.
      to_hide: random.chance(0.05) ? 2 : 1,
      currency_id: country.code === 'CN' ? 1 : country.code === 'GB' ? 4 : 2,
      detail_type: random.integer(1, 4),
      is_default: id === 1 ? 1 : 2,
      employee_id: random.integer(1, salesmen.length),
      discount: random.pick([0, 0, 0, 5, 10]),
      iva: String(country.vat),
      country_id: country.id,
      tax_no: taxNo,
      tax_no_state: taxNo ? random.pick([1, 1, 1, 2, 4]) : null,
      tax_no_country_id: country.id,
    });
    for (let brands = random.pick([0, 0, 1, 2]); brands > 0; brands -= 1) {
      const brand_name = `${random.pick(['Luna', 'Nord', 'Bella', 'Vento', 'Kiki', 'Amaya'])} ${random.pick(country.shops)}`;
      client_brand_name.push({ id: client_brand_name.length + 1, client_id: id, brand_name });
    }
    for (
      let addresses = random.pick([0, 1, 1, 2, 3]), first = true;
      addresses > 0;
      addresses -= 1, first = false
    ) {
      client_delivery_address.push({
        ...createAddress(random, country),
        id: client_delivery_address.length + 1,
        client_id: id,
        is_default: first ? 1 : 0,
      });
    }
  }

  const factory_class_info: TableRow<'factory_class_info'>[] = [];
  for (let at = 0; at < SUPPLIERS; at += 1) {
    const country = random.pick(countries);
    const id = FIRST_SUPPLIER + at;
    company.push({
      id,
      comp_type: 2,
      comp_name: `${random.pick(country.people)} ${random.pick(['Tex', 'Filati', '制衣厂', 'Knit', 'Tessuti'])} ${at + 1}`,
      currency_id: random.pick([1, 2]),
      country_id: country.id,
      ...inUse,
    });
    for (const factory_class_id of random.sample([1, 2, 3, 4, 5, 6, 7, 8], random.integer(1, 3))) {
      factory_class_info.push({ factory_id: id, factory_class_id });
    }
  }
  for (const [at, comp_name] of ['DHL', 'GLS', 'BRT Corriere', '顺丰', 'UPS'].entries()) {
    company.push({ id: FIRST_LOGISTICS + at, comp_type: 3, comp_name, ...inUse });
  }
  return { company, client_brand_name, client_delivery_address, factory_class_info };
}

function uniqueName(random: Random, country: Country, taken: Set<string>): string {
  const shop = random.pick(country.shops);
  const person = random.pick(country.people);
  const name =
    country.code === 'CN'
      ? `${person}${shop}`
      : random.chance(0.5)
        ? `${shop} ${person}`
        : `${person} ${shop}`;
  let unique = name;
  for (let number = 2; taken.has(unique); number += 1) unique = `${name} ${number}`;
  taken.add(unique);
  return unique;
}

function createAddress(random: Random, country: Country): TableRow<'client_delivery_address'> {
  const [city, provinces, post_code] = random.pick(country.towns);
  return {
    contact: random.pick(country.people),
    street1: `${random.pick(country.streets)} ${random.integer(1, 180)}`,
    street2: random.chance(0.2) ? `Building ${random.pick(['A', 'B', 'C'])}` : '',
    city,
    provinces,
    country_id: country.id,
    post_code,
    phone: random.chance(0.5) ? `0${random.digits(8)}` : '',
    mobile: `3${random.digits(9)}`,
    email: random.chance(0.6) ? `orders${random.digits(3)}@example.com` : '',
    default_courier: random.pick(['', 'DHL', 'BRT Corriere', 'GLS']),
    client_number: random.chance(0.3) ? random.digits(6) : '',
  };
}

function createProducts(random: Random, count: number): Pick<Tables, ProductTables> {
  const classes = createProductClasses();
  const sizes = lists().size;
  const tables: Pick<Tables, ProductTables> = {
    product: [],
    product_color: [],
    product_size: [],
    product_class_info: [],
    product_fit: [],
    product_price_extend: [],
    product_promotion_detail: [],
    product_sales: [],
    sale_storage: [],
    storage: [],
    gallery: [],
  };
  for (let id = 1; id <= count; id += 1) {
    const [product_name, letter, [, className], shape] = random.pick(garments);
    const classId = Number(classes.find(entry => entry.class_name === className)?.id);
    const price = random.integer(8, 80) + random.pick([0, 0.5, 0.9]);
    const sold = random.integer(0, 400);
    tables.product.push({
      id,
      product_no: `${letter}${String(26_000 + id)}`,
      product_name,
      factory_id: FIRST_SUPPLIER + random.integer(0, SUPPLIERS - 1),
      lock_version: 1,
      create_time: dateText(TODAY - random.integer(0, 700) * DAY),
      last_instock_date: random.chance(0.9)
        ? dateText(TODAY - random.integer(0, 200) * DAY).slice(0, 10)
        : null,
      last_month_sales: sold,
      sale_price: price,
      retail_price: price * 2,
      wholesale_price: price,
      instock_price: Math.round(price * 50) / 100,
      capability: random.pick([1, 10, 12, 20]),
      dozen: 1,
      product_class_id: classId,
      to_hide: random.chance(0.03) ? 2 : 1,
    });
    tables.product_class_info.push({ product_id: id, product_class_id: classId });
    tables.product_sales.push({ product_id: id, last_month_sales: sold });
    for (const client_type of [1, 2, 3, 4]) {
      const factor = [1, 2, 1.2, 0.9][client_type - 1] ?? 1;
      tables.product_price_extend.push({
        id: tables.product_price_extend.length + 1,
        product_id: id,
        price: (price * factor).toFixed(2),
        type: 2,
        client_type,
        currency_id: 2,
      });
    }
    for (const [currency_id, rate] of [
      [1, 7.8],
      [2, 1],
    ] as const) {
      tables.product_price_extend.push({
        id: tables.product_price_extend.length + 1,
        product_id: id,
        price: ((price / 2) * rate).toFixed(2),
        type: 1,
        client_type: 0,
        currency_id,
      });
    }
    if (random.chance(0.05)) {
      const offer = id % 3 === 0 ? { straight_down: Math.floor(price * 0.7) } : { promotion_discount: 8 };
      tables.product_promotion_detail.push({ promotion_id: 1, product_id: id, ...offer });
    }
    addStock(random, tables, id, sizes, shape);
  }
  return tables;
}

function addStock(
  random: Random,
  tables: Pick<Tables, ProductTables>,
  product_id: number,
  sizes: readonly TableRow<'size'>[],
  shape: GarmentShape,
): void {
  const colorIds = random.sample(
    colors.map((_, at) => at + 1),
    random.integer(1, 4),
  );
  const group = random.pick(Object.keys(sizeGroups));
  const sizeIds = random.sample(
    sizes.filter(size => size.group_name === group).map(size => Number(size.id)),
    random.integer(3, 6),
  );
  tables.product_color.push(...colorIds.map(color_id => ({ product_id, color_id })));
  tables.product_size.push(...sizeIds.map(size_id => ({ product_id, size_id })));
  if (product_id % 5 === 0) {
    const fit = packRatio(colorIds, sizeIds);
    tables.product_fit.push({ id: tables.product_fit.length + 1, product_id, fit });
  }
  let total = 0;
  for (const warehouse_id of random.sample([1, 2, 3], random.integer(1, 2))) {
    for (const color_id of colorIds) {
      for (const size_id of sizeIds) {
        const quantity = random.chance(0.15) ? 0 : random.integer(1, 60);
        total += quantity;
        tables.storage.push({
          product_id,
          warehouse_id,
          color_id,
          size_id,
          quantity,
          capability: 1,
          dozen: 1,
          mantissa: 1,
        });
      }
    }
  }
  tables.sale_storage.push({ product_id, quantity: total });
  for (const [at, color_id] of colorIds.entries()) {
    tables.gallery.push({
      id: tables.gallery.length + 1,
      relation_type: 1,
      relation_id: product_id,
      target_id: color_id,
      cover: at === 0 ? 1 : 2,
      file_url: `p${product_id}_${color_id}_${shape}.svg`,
    });
  }
}

/** How many pieces of each size a pack holds in each colour: a table with its sizes in the first row. */
function packRatio(colorIds: readonly number[], sizeIds: readonly number[]): string {
  const row = (first: string, cells: readonly number[]) =>
    Object.fromEntries([first, ...cells.map(String)].map((cell, at) => [at + 1, cell]));
  const ratios = sizeIds.map((_, at) => (at === 0 || at === sizeIds.length - 1 ? 1 : 2));
  const rows = [row('', sizeIds), ...colorIds.map(colorId => row(String(colorId), ratios))];
  return JSON.stringify(Object.fromEntries(rows.map((cells, at) => [at + 1, cells])));
}

/** One picture of each brand, cloth and accessory. */
function createFurtherPictures({
  gallery,
  client_brand_name,
  cloth,
  accessory,
}: Pick<Tables, 'gallery' | 'client_brand_name' | 'cloth' | 'accessory'>): TableRow<'gallery'>[] {
  const file = (id: unknown, shape: string) => `p${id}_${(Number(id) % colors.length) + 1}_${shape}.svg`;
  const pictures: TableRow<'gallery'>[] = [
    ...client_brand_name.map(({ id, client_id }) => ({
      relation_type: 102,
      relation_id: client_id,
      target_id: id,
      file_url: file(id, 'label'),
    })),
    ...cloth.map(({ id }) => ({ relation_type: 5, relation_id: id, file_url: file(id, 'cloth') })),
    ...accessory.map(({ id }) => ({ relation_type: 6, relation_id: id, file_url: file(id, 'button') })),
  ];
  return pictures.map((picture, at) => ({
    id: gallery.length + at + 1,
    target_id: 0,
    cover: 1,
    ...picture,
  }));
}

function dateText(time: number): string {
  return new Date(time).toISOString().slice(0, 19).replace('T', ' ');
}
