/*
 * Generates the rows of four tables: companies, brand names, delivery addresses and the classes of
 * each supplier. Customers, suppliers and logistics companies share the company table, told apart
 * by comp_type 1, 2 and 3 and by separate ranges of ids. For each customer a country is drawn
 * first and handed on, so that name, tax, currency, office and delivery addresses fit together.
 * Random numbers come from generators made per table and row, while the set of names already taken
 * is shared by all customers of one run.
 */
import type { TableRow } from '../database/schema';
import { type Country, countries, salesmen } from './names';
import { createRowRandom, type Random } from './random';

export const SUPPLIERS = 36;
/**
 * Supplier ids run from 100001 to 100036 and logistics ids from 200001. Customers count up from 1,
 * so more than 100000 of them would run into the suppliers.
 */
export const FIRST_SUPPLIER = 100_001;
const FIRST_LOGISTICS = 200_001;

/** Customers with their brands and addresses, suppliers and logistics companies. */
export function createCompanies(customerCount: number) {
  const company: TableRow<'company'>[] = [];
  const client_brand_name: TableRow<'client_brand_name'>[] = [];
  const client_delivery_address: TableRow<'client_delivery_address'>[] = [];
  const factory_class_info: TableRow<'factory_class_info'>[] = [];
  // Only customers are entered here; suppliers get their running number in the name instead.
  const taken = new Set<string>();

  for (let id = 1; id <= customerCount; id += 1) {
    // A generator for this row alone, so the draws do not carry on from those of the customer
    // before. Within the row the order of draws matters: an extra draw shifts the values that
    // follow it.
    const random = createRowRandom('company', id);
    const country = random.pick(countries);
    company.push(createCustomer(random, id, country, taken));
    const brands = createRowRandom('client_brand_name', id);
    // The count is drawn once, when the loop starts; two of the four entries are zero, so many
    // customers have no brand.
    for (let count = brands.pick([0, 0, 1, 2]); count > 0; count -= 1) {
      const brand_name = `${brands.pick(['Luna', 'Nord', 'Bella', 'Vento', 'Kiki', 'Amaya'])} ${brands.pick(country.shops)}`;
      client_brand_name.push({ id: client_brand_name.length + 1, client_id: id, brand_name });
    }
    // This generator only decides how many addresses there are; each address then gets its own.
    const addresses = createRowRandom('client_delivery_address', id).pick([0, 1, 1, 2, 3]);
    for (let at = 0; at < addresses; at += 1) {
      // With at most three addresses, ten numbers per customer keep the keys apart: customer 12
      // uses 120, 121 and 122. The ids count over all customers, and the first address is the
      // default one.
      client_delivery_address.push({
        ...createAddress(createRowRandom('client_delivery_address', id * 10 + at), country),
        id: client_delivery_address.length + 1,
        client_id: id,
        is_default: at === 0 ? 1 : 0,
      });
    }
  }

  for (let at = 0; at < SUPPLIERS; at += 1) {
    const id = FIRST_SUPPLIER + at;
    const random = createRowRandom('company', id);
    const country = random.pick(countries);
    company.push({
      id,
      comp_type: 2,
      comp_name: `${random.pick(country.people)} ${random.pick(['Tex', 'Filati', '制衣厂', 'Knit', 'Tessuti'])} ${at + 1}`,
      comp_no: `F${String(at + 1).padStart(4, '0')}`,
      // One of them has none.
      currency_id: at === 5 ? 0 : random.pick([1, 2]),
      country_id: country.id,
      to_hide: 1,
    });
    // One to three classes per supplier, from the ids of the factory_class list.
    for (const factory_class_id of random.sample([1, 2, 3, 4, 5, 6, 7, 8], random.integer(1, 3))) {
      factory_class_info.push({ factory_id: id, factory_class_id });
    }
  }
  // Only the even positions get a telephone and a contact: DHL, BRT Corriere and UPS. The other
  // two rows lack these fields altogether.
  for (const [at, comp_name] of ['DHL', 'GLS', 'BRT Corriere', '顺丰', 'UPS'].entries()) {
    const office = at % 2 === 0 ? { mobile: `80012${at}`, contact: `${comp_name} Express` } : {};
    company.push({ id: FIRST_LOGISTICS + at, comp_type: 3, comp_name, to_hide: 1, ...office });
  }
  return { company, client_brand_name, client_delivery_address, factory_class_info };
}

function createCustomer(
  random: Random,
  id: number,
  country: Country,
  taken: Set<string>,
): TableRow<'company'> {
  // Drawn before the row is built because the corporate name is made from it.
  const name = uniqueName(random, country, taken);
  // Held in a variable since two fields depend on it: without a tax number its state must be null
  // as well.
  const taxNo = random.chance(0.8) ? random.digits(11) : null;
  // Currency and employee refer to ids in the fixed lists: 1 is RMB, 4 is GBP, 2 is EUR for every
  // other country, and employees are numbered from 1 in the order of the salesmen. The number is
  // padded, so customer 12 becomes K00012.
  return {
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
    ...createOffice(random, country),
    comments: random.chance(0.1) ? 'Call before delivery' : '',
  };
}

/**
 * Turns a generated address into the company's own columns. The mobile is taken out because the
 * result is spread late into the customer and would overwrite the mobile, or the null, chosen
 * there.
 */
function createOffice(random: Random, country: Country): TableRow<'company'> {
  const {
    street1,
    street2,
    city,
    provinces,
    mobile: _,
    country_id: __,
    ...office
  } = createAddress(random, country);
  return {
    ...office,
    address_street1: street1,
    address_street2: street2,
    address_city: city,
    address_provinces: provinces,
  };
}

function uniqueName(random: Random, country: Country, taken: Set<string>): string {
  const shop = random.pick(country.shops);
  const person = random.pick(country.people);
  const isShopFirst = random.chance(0.5);
  // Chinese names are joined without a space and with the person first, whatever was drawn for the
  // order.
  const name =
    country.code === 'CN' ? `${person}${shop}` : isShopFirst ? `${shop} ${person}` : `${person} ${shop}`;
  let unique = name;
  // The number is put after the plain name each time, so repeats read "X", "X 2", "X 3" and not "X
  // 2 3".
  for (let number = 2; taken.has(unique); number += 1) unique = `${name} ${number}`;
  taken.add(unique);
  return unique;
}

/**
 * Leaves out id, owner and default flag, which the caller adds when the row is a delivery address.
 */
function createAddress(random: Random, country: Country): TableRow<'client_delivery_address'> {
  // Town, province and post code are drawn as one entry so that they belong together.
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
