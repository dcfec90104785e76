/*
 * Checks what the company's settings show in a sales order, what a new order starts with and which
 * fields may still change. Rules that accept a reader get their settings from a plain object; the
 * others read the shared test configuration. The lookup of a salesman runs against a mocked query,
 * so its SQL text and its failures can both be tested. The last test follows a chosen customer
 * into the draft.
 */
import { setTestConfig } from '#standin/jest/fixedConfig';
import { customerSelectionPatch } from './customerPatches';
import {
  canEditSalesOrderCurrency,
  canEditSalesOrderCustomer,
  resolveSalesOrderCreateBasicPatch,
  resolveSalesOrderCreateSalesmanPatch,
  resolveSalesOrderDetailPolicy,
  saleAdvanceEnabled,
  salesOrderCustomerSalesmanPatch,
  salesOrderUsesMultipleCurrencies,
} from './salesOrderPolicies';

/**
 * Looks up the complete path as one key, so "login_user.real_name" has to be written out in the
 * settings.
 */
const reader = (settings: Record<string, unknown>) => (path: string) => settings[path];
const policy = (settings: Record<string, unknown>) =>
  resolveSalesOrderDetailPolicy({ objectForNestedKeyPath: reader(settings) });

// Some tests replace the shared configuration, so it is set anew before each one and no setting
// carries over.
beforeEach(() => setTestConfig());

test('what a sales order shows', () => {
  // An empty count becomes 0 and "abc" becomes NaN; neither is above 1, so the currency stays
  // hidden.
  expect(
    ['1', '', 'abc', '2', ' 3 '].map(count => policy({ client_currency_count: count }).showCurrency),
  ).toEqual([false, false, false, true, true]);
  // A list must contain the code as a whole entry, so [12] fails, while the text "12" passes
  // because it contains a 2.
  const roles = [['1', '2'], '1,2', '12', [12], '1', null];
  expect(roles.map(role_price => policy({ login_user: { role_price } }).showMoney)).toEqual([
    true,
    true,
    true,
    false,
    false,
    false,
  ]);
  // The list " , " holds no id, so the next key is asked. Its single company leaves nothing to
  // choose, and the field is hidden.
  expect(
    policy({ show_many_basic: '1', 'login_user.user_basic': ' , ', user_basic: ['4'] }).showCompany,
  ).toBe(false);
  expect(policy({ show_many_basic: '1', user_basic: ['4', '5'] }).showCompany).toBe(true);
});

// A user's only company is preset, and several leave the choice open despite a default. Without
// any, the default serves a sales order but not a return order, unless the company doesn't use
// several at all.
test.each([
  [{ show_many_basic: '1', user_basic: '4' }, 'sales-order', { basicId: '4' }],
  [{ show_many_basic: '1', user_basic: '4,5', default_basic_id: '9' }, 'sales-order', {}],
  [{ show_many_basic: '1', default_basic_id: '9' }, 'sales-order', { basicId: '9' }],
  [{ show_many_basic: '1', default_basic_id: '9' }, 'return-order', {}],
  [{ default_basic_id: '9' }, 'return-order', { basicId: '9' }],
])('with %j a new %s starts with %j', (settings, kind, patch) => {
  expect(resolveSalesOrderCreateBasicPatch(reader(settings), kind)).toEqual(patch);
});

test('the salesman of a new order is looked up by a quoted name', async () => {
  const run = jest.fn().mockResolvedValue({ success: true, rows: [{ id: 4, employee_name: "A'B" }] });
  const signedIn = reader({ salesman_config: '1', 'login_user.real_name': "A'B" });
  expect(await resolveSalesOrderCreateSalesmanPatch(signedIn, run)).toEqual({
    salesmanId: '4',
    salesmanName: "A'B",
  });
  // The apostrophe is doubled inside the SQL text, which keeps the name one literal.
  expect(run.mock.calls[0]?.[0]).toContain("employee_name = 'A''B'");
  const configured = reader({ salesman_config: '3', salesman_config_default_salesman: '15' });
  const broken = () => Promise.reject(new Error('no database'));
  // After a failed query the configured id is returned alone; after an answer without rows, as in
  // the next case, it comes with an empty name.
  expect(await resolveSalesOrderCreateSalesmanPatch(configured, broken)).toEqual({ salesmanId: '15' });
  expect(await resolveSalesOrderCreateSalesmanPatch(configured, async () => null)).toEqual({
    salesmanId: '15',
    salesmanName: '',
  });
  // A name without a matching employee gives no id, so nothing is filled in.
  expect(await resolveSalesOrderCreateSalesmanPatch(signedIn, async () => null)).toEqual({});
});

test('what may still change', () => {
  const linked = (relationId: string, invoiceId: string) => ({
    document: { modules: { sales: { relationId, invoiceId } } },
  });
  // Both an empty text and "0" mean that there is no linked document.
  expect(canEditSalesOrderCustomer(linked('', '0'), 'edit')).toBe(true);
  expect(canEditSalesOrderCustomer(linked('', '8'), 'edit')).toBe(false);
  // The same invoice id doesn't lock the customer while the order is being created.
  expect(canEditSalesOrderCustomer(linked('', '8'), 'create')).toBe(true);
  expect(saleAdvanceEnabled()).toBe(true);
  // The count "x" is no number, so the two listed currencies decide alone.
  setTestConfig({
    config: {
      sale: { show_sale_advance: '0' },
      client_currency: '1,2',
      client_currency_count: 'x',
      salesman_config: 3,
    },
  });
  expect([saleAdvanceEnabled(), salesOrderUsesMultipleCurrencies()]).toEqual([false, true]);
  // An employee "0" gives an explicit empty salesman instead of keeping the draft's.
  expect(salesOrderCustomerSalesmanPatch({}, { profile: { employeeId: '0' } })).toEqual({
    salesmanId: '0',
    salesmanName: '',
  });
});

/**
 * A payment in cash has no bank id, and that is the only thing the rule looks at.
 */
const [cash, transfer] = [{ bankId: undefined }, { bankId: '2' }];

test.each([
  ['of a new order', {}, 'create', true],
  ['of a saved order', {}, 'edit', false],
  [
    'of a converted order',
    { document: { extensions: { 'sales.isAppOrderTransform': true } } },
    'create',
    false,
  ],
  ['after a payment in cash', { paymentDetails: [cash], taxPaymentDetails: [] }, 'create', true],
  ['after one into an account', { paymentDetails: [cash, transfer], taxPaymentDetails: [] }, 'create', false],
  ['after the tax was paid so', { paymentDetails: [cash], taxPaymentDetails: [transfer] }, 'create', false],
] as const)('whether the currency %s can be chosen', (_, draft, mode, expected) => {
  expect(canEditSalesOrderCurrency(draft, mode)).toBe(expected);
});

test('a chosen customer brings currency, salesman and address', () => {
  const profile = {
    currencyId: '3',
    employeeId: '7',
    address: [
      { key: 'treet1', show: 'Via Roma 1' },
      { key: 'city', show: 'Prato' },
    ],
  };
  // The customer's currency 3 replaces the draft's 2, whereas the remark, which no customer
  // brings, stays.
  const patch = customerSelectionPatch(
    { currencyId: '2', remark: 'old' },
    { id: '1', name: "Dell'Acqua", profile },
  );
  expect(patch).toMatchObject({
    currencyId: '3',
    currencySymbol: '$',
    salesmanId: '7',
    remark: 'old',
    shippingAddress: { street1: 'Via Roma 1', cityName: 'Prato' },
  });
  // A customer without a currency leaves the draft's as it is.
  expect(customerSelectionPatch({ currencyId: '2' }, { id: '1' }).currencyId).toBe('2');
  setTestConfig({ config: { currency: '4' } });
  // Currency "0" counts as none, and with none in the draft either the configured 4 is used.
  expect(customerSelectionPatch({}, { id: '1', currencyId: '0' }).currencyId).toBe('4');
});
