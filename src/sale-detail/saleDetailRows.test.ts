/*
 * Builds the rows of a sample order and checks their grouping, order, prices, pictures and totals,
 * and then the footer's texts and the search for a product. `line` makes goods in the server's
 * field names, `rowsOf` turns an order and some settings into rows by way of the real display
 * flags, and `drawn` shortens a row to a comparable text. Several tests share `order` and spread
 * it into a copy, so none may alter it in place.
 */
import { buildSaleDetailRows, type SaleDetailRow } from './buildSaleDetailRows';
import { receivedMoneyText, totalQuantityText } from './SaleDetailFooter';
import { saleDetailDisplayFlags } from './saleDetailDisplayFlags';
import type { SaleDetailTotals } from './saleDetailTotals';
import { productIndex } from './useScrollToProduct';

type Fields = Record<string, unknown>;

/**
 * Counts on across all tests, so that no two lines share an id.
 */
let lastId = 0;

/**
 * `more` is laid over last and wins over the values worked out here. A price in it also goes into
 * the money, so `{ price: '12' }` with a quantity of 2 gives 24; a negative quantity, for goods
 * that came back, gives negative money.
 */
function line(product_no: string, color: string, size: string, quantity: number, more: Fields = {}): Fields {
  lastId += 1;
  const price = String(more.price ?? 10);
  return {
    id: lastId,
    product_id: `id ${product_no}`,
    product_no,
    w_name: 'Main',
    color_id: color,
    color_name: color,
    size_name: size,
    sort: { S: '1', M: '2', L: '3' }[size],
    quantity: String(quantity),
    fdml_quantity: String(quantity),
    price,
    dml_price: price,
    fdml_price: price,
    discount: '1',
    dml_discount: '0',
    fdml_discount: '0',
    discount_money: Number(price) * quantity,
    dml_discount_money: String(Number(price) * quantity),
    dml_money: String(Number(price) * quantity),
    fdml_capability: '12',
    ...more,
  };
}

/**
 * The sold quantities 2.5 + 1 + 3 + 1234 = 1240.5 come to 12405 at a price of 10, and to 14886
 * pieces at 12 to a carton. These totals are fields of the order, so a changed line needs them
 * changed by hand.
 */
const order: Fields = {
  detail: [
    line('A1', 'Red', 'M', 2.5),
    line('A1', 'Blue', 'S', 1),
    line('A1', 'Red', 'S', 3),
    line('B2', 'Red', 'S', 1234, { w_name: 'Shop' }),
  ],
  return_detail: [line('A1', 'Red', 'S', -2)],
  detail_total: { fdml_sum_quantity: '14886', discount_money: '12405.00' },
  return_detail_total: { discount_money: '-20.00' },
};

/**
 * `sale` is laid over colours and sizes being on, so `{}` keeps both. `company` replaces whole
 * records: a `sale` in it would drop those settings. Without '1' and '2' in `role_price` the price
 * and money flags would be off.
 */
function rowsOf(content: Fields, sale: Fields = {}, company: Fields = {}): SaleDetailRow[] {
  const configuration = {
    storage_format: '1',
    sale: { color: '1', size: '1', ...sale },
    login_user: { role_price: '1,2', user_client_type: '1' },
    ...company,
  };
  return buildSaleDetailRows(content, {
    flags: saleDetailDisplayFlags(configuration),
    baseUrl: 'http://server',
    picPath: { uploads_path: '/uploads/', sys_path: 's1/', upload_dir: { '1': 'product/' } },
    language: 'en',
  });
}

/** Such as "* A1 6.5", the star for a pinned heading, and under it "Red R 2.5 3" for what came back. */
function drawn(row: SaleDetailRow): string[] {
  switch (row.type) {
    case 'product_header':
      return [
        `${row.isPinned ? '*' : '-'} ${row.product_no || row.w_name} ${row.totalQuantity} ${row.totalMoney}`,
      ];
    case 'color_group': {
      const sizes = row.sizes.map(size => `${size.size_name}${size.quantity}`);
      return [`${row.color_name}${row.isReturn ? ' R' : ''} ${row.figures.quantity}: ${sizes.join(' ')}`];
    }
    case 'sale_info':
    case 'total_row':
      return [];
    case 'total_box_row':
      return [`pieces ${row.quantity}`];
    default: {
      const quantities = row.lines.map(({ quantity, capability }) =>
        capability ? `${quantity}×${capability}` : quantity,
      );
      return [`${row.title}${row.isReturn ? ' R' : ''}: ${quantities.join(' ')}`];
    }
  }
}

// What came back has a heading of its own before the sold goods. Sizes under a colour follow their
// place, so Red shows S3 before M2.5 though M is entered first; without colours the lines keep the
// order's own sequence, 2.5 1 3. In the last case the format is neither pieces nor cartons, and no
// goods are drawn.
test.each([
  [
    'pieces by colour and size',
    '1',
    { color: '1', size: '1' },
    [
      '* A1 -2 -20.00',
      'Red R -2: S-2',
      '* A1 6.5 65.00',
      'Red 5.5: S3 M2.5',
      'Blue 1: S1',
      '* B2 1,234 12,340.00',
      'Red 1,234: S1234',
    ],
  ],
  [
    'pieces by colour',
    '1',
    { color: '1', size: '0' },
    [
      '* A1 -2 -20.00',
      'Red R: -2',
      '* A1 6.5 65.00',
      'Red: 3 2.5',
      'Blue: 1',
      '* B2 1,234 12,340.00',
      'Red: 1234',
    ],
  ],
  [
    'pieces by warehouse',
    '1',
    { color: '0', size: '1' },
    ['- Main -2 -20.00', 'A1 R: -2', '- Main 6.5 65.00', 'A1: 2.5 1 3', '- Shop 1,234 12,340.00', 'B2: 1234'],
  ],
  [
    'cartons by colour and size',
    '2',
    { color: '1', size: '1' },
    [
      '* A1 -2 -20.00',
      'Red R -2: S-2',
      '* A1 6.5 65.00',
      'Red 5.5: S3 M2.5',
      'Blue 1: S1',
      '* B2 1,234 12,340.00',
      'Red 1,234: S1234',
      'pieces 14886',
    ],
  ],
  [
    'cartons by colour',
    '2',
    { color: '1', size: '0' },
    [
      '* A1 -2 -20.00',
      'Red R: -2×12',
      '* A1 6.5 65.00',
      'Red: 3×12 2.5×12',
      'Blue: 1×12',
      '* B2 1,234 12,340.00',
      'Red: 1234×12',
      'pieces 14886',
    ],
  ],
  [
    'cartons',
    '2',
    { color: '0', size: '0' },
    [
      '* A1 -2 -20.00',
      ' R: -2×12',
      '* A1 6.5 65.00',
      ': 2.5×12 1×12 3×12',
      '* B2 1,234 12,340.00',
      ': 1234×12',
      'pieces 14886',
    ],
  ],
  ['nothing that it knows', '0', {}, []],
])('an order in %s shows what came back before what was sold', (_, storage_format, sale, expected) => {
  const rows = rowsOf(order, sale, { storage_format });
  expect(rows.flatMap(drawn)).toEqual(expected);
  // `drawn` leaves these two out, so their places are checked here, also for the case without
  // goods.
  expect([rows[0]?.type, rows.at(-1)?.type]).toEqual(['sale_info', 'total_row']);
  // A1 heads both returned and sold goods, so a key made of the product alone would appear twice.
  expect(new Set(rows.map(row => row.key)).size).toBe(rows.length);
});

test('goods under keys stand there like those of a list, in the order of the newer view', () => {
  // JavaScript walks such keys by number, 1, 2, 10, whereas the rows are expected in their order
  // as text, 1, 10, 2.
  const detail = {
    1: line('A1', 'Red', 'S', 1),
    10: line('C3', 'Red', 'S', 3),
    2: line('B2', 'Red', 'S', 2),
  };
  const products = rowsOf({ ...order, detail }).flatMap(row =>
    row.type === 'product_header' ? row.product_no : [],
  );
  // The first A1 is the returned one that comes with `order`.
  expect(products).toEqual(['A1', 'A1', 'C3', 'B2']);
});

test('an order without lines has no rows at all', () => {
  expect(rowsOf({ detail: [], sale_order_no: 'XS1' })).toEqual([]);
});

test('only the first of each price within a product is compared', () => {
  // The third repeats the price of the first, so it alone is not compared.
  const prices = ['10', '12', '10', '11'];
  const detail = prices.map((price, at) => line('A1', `Colour ${at}`, 'S', 1, { price }));
  const compared = (sale: Fields, company: Fields = {}) =>
    rowsOf({ detail }, sale, company).flatMap(row => {
      if (row.type === 'color_group') return row.figures.needComparePrice;
      return 'lines' in row ? row.lines.map(({ needComparePrice }) => needComparePrice) : [];
    });
  const expected = [true, true, false, true];
  expect(compared({})).toEqual(expected);
  // With sizes off each colour is a group of one line, so prices must be remembered across the
  // groups of a product.
  expect(compared({ size: '0' })).toEqual(expected);
  // Lines of one price stand together.
  expect(compared({ color: '0' }, { storage_format: '2' })).toEqual([true, false, true, true]);
});

test('a discount shows in per cent, and a full price shows none', () => {
  const reduced = { discount: '0.9', dml_discount: '10', fdml_discount: '10' };
  const detail = [line('A1', 'Red', 'S', 1, reduced), line('A1', 'Red', 'M', 1)];
  const discounts = rowsOf({ detail }, { size: '0' }, { storage_format: '2' }).flatMap(row =>
    'lines' in row ? row.lines.map(({ discount }) => discount) : [],
  );
  expect(discounts).toEqual(['10', '']);
});

test('a row shows its colour’s picture, else the first', () => {
  const picture = (target_id: string) => ({ target_id, relation_type: 1, file_url: `${target_id}.png` });
  const pics = [picture('Red'), picture('Blue')];
  // Blue has a picture of its own, Green has none and takes the first of the list, and Grey has no
  // pictures at all, which gives null.
  const detail = ['Blue', 'Green'].map(color => line('A1', color, 'S', 1, { pics }));
  const urls = rowsOf({ detail: [...detail, line('A1', 'Grey', 'S', 1)] }).flatMap(row =>
    'picUrl' in row ? row.picUrl : [],
  );
  const folder = 'http://server/uploads/s1/product/';
  expect(urls).toEqual([`${folder}Blue.png`, `${folder}Red.png`, null]);
});

describe('the totals', () => {
  const totalsOf = (more: Fields, sale: Fields = {}) =>
    rowsOf({ ...order, ...more }, sale).at(-1) as SaleDetailTotals;

  test('count returns only where the company sells with returns', () => {
    // 12405 + -20 = 12385: the returned money is already negative, so it is added.
    expect(totalsOf({}, { sale_with_return: '1' }).dml_discount_money).toBe('12,385.00');
    expect(totalsOf({}).dml_discount_money).toBe('12,405.00');
  });

  // The base is the real money, 100, when tax is collected by itself, or when there is tax but no
  // arrears. A tax of 0 gives '0', arrears give their own text, and a `dml_tax_money` of 0.00
  // leaves out the whole `tax` record.
  test.each<[Fields, Fields, string | undefined]>([
    [{}, { sale_tax_funds: '1' }, '100'],
    [{}, {}, '100'],
    [{ tax_money: '0' }, {}, '0'],
    [{ tax_arrears_money: '80', dml_tax_arrears_money: '80.00' }, {}, '80.00'],
    [{ dml_tax_money: '0.00' }, {}, undefined],
  ])('%j with %j is taxed on %s', (more, sale, base) => {
    const tax = { dml_real_money: '100', tax_money: '21', dml_tax_money: '21.00', iva: '21', dml_iva: '21' };
    expect(totalsOf({ ...tax, ...more }, sale).tax?.base).toBe(base);
  });

  test('name each payment by its check or its account, with the day on which it is due', () => {
    const bank = { bill_no: '77', account_name: 'Intesa', fmd_due_date: '2027-01-15' };
    // A check with a due date, an account, and neither. `bank` gives all three the same details,
    // so only these marks decide what is shown.
    const kinds = [{ serial_number: '1', arrival_date: '1' }, { multiple_accounts: 1 }, {}];
    const advance = kinds.map(kind => ({
      paid_type_name: 'Paid',
      dml_money: '5',
      bank_center: { ...bank, ...kind },
    }));
    expect(totalsOf({ fund: { advance } }).advance).toEqual([
      { name: 'Paid-77', dueDate: '2027-01-15', money: '5' },
      { name: 'Paid-Intesa', dueDate: '', money: '5' },
      { name: 'Paid', dueDate: '', money: '5' },
    ]);
  });

  // An empty list of payments counts as paid, and so does paid tax without any list. Change above
  // 0 hides what is owed.
  test.each<[string, Fields | undefined, string | undefined]>([
    ['before any payment', undefined, undefined],
    ['with a list of payments', { advance: [] }, '9'],
    ['with the tax paid', { tax: { tax_paid_money: '3' } }, '9'],
    ['after change was given', { advance: [], change: { money: '2' } }, undefined],
  ])('show what is owed: %s', (_, fund, owed) => {
    expect(totalsOf({ fund, dml_need_paid: '9' }).sale_order_funds).toBe(owed);
  });

  test('leave out the blank parts of an address', () => {
    const addition = { contact: ' ', street1: ' ', street2: 'Via Tortona 12', mobile: '333', phone: '02' };
    // Blank lines vanish altogether; within a line the parts that are left are joined by two
    // spaces.
    expect(totalsOf({ addition }).addition).toEqual(['Via Tortona 12', '333  02']);
  });
});

test('the footer counts what came back, and adds the tax that was collected by itself', () => {
  const flagsOf = (sale: Fields) => saleDetailDisplayFlags({ storage_format: '1', money_length: '2', sale });
  // `fdml_quantity` differs from the sum so that a mix-up would show: where quantities count
  // pieces, 42 is expected and not 4.
  const totals = {
    detail_total: { fdml_sum_quantity: '42', fdml_quantity: '4' },
    return_detail_total: { fdml_sum_quantity: '-2' },
  };
  expect(totalQuantityText(totals, flagsOf({ sale_with_return: '1' }))).toBe('-2 +42');
  expect(totalQuantityText(totals, flagsOf({}))).toBe('42');

  const fund = { advance_have_paid: { money: '1500', dml_money: '1500.0' }, tax: { tax_paid_money: '12.5' } };
  // 1500 + 12.5, formatted with two decimals; without the setting the server's text is passed on
  // as it is, hence the single decimal below.
  expect(receivedMoneyText(fund, flagsOf({ sale_tax_funds: '1' }))).toBe('1,512.50');
  expect(receivedMoneyText(fund, flagsOf({}))).toBe('1500.0');
});

test('a product is found by its heading', () => {
  const rows = rowsOf(order);
  expect(rows[productIndex(rows, 'id B2')]).toMatchObject({ type: 'product_header', product_no: 'B2' });
  expect(productIndex(rows, 'id C3')).toBe(-1);
});
