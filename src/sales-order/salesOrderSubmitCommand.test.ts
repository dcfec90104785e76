/*
 * Checks the form fields that a draft of a sales order turns into, and the amount that is held
 * against the least purchase. The helpers lay a patch over an empty order with one line, build the
 * command from it and hand back its body or the rows of its detail, so a case names only what it
 * is about. Colours, sizes and returns depend on the configuration, which is set anew before each
 * test; a test may therefore change it without touching the next.
 */
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { PaymentDetail } from '#/order/draft/orderPayments';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { OrderDocumentNumberPolicy } from '#/order/lines/salesOrderDocumentNumber';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { emptyOrder } from '#standin/jest/orderPhone';
import { buildSalesOrderSubmitCommand, salesOrderProductAmountForMinimum } from './salesOrderSubmitCommand';

const given: OrderDocumentNumberPolicy = { assignment: 'manual', edit: 'editable' };
const assigned: OrderDocumentNumberPolicy = { assignment: 'server', edit: 'readonly' };

beforeEach(() => setTestConfig({ config: { sale: { color: '1', size: '1', sale_with_return: '1' } } }));

/**
 * Lines made without fields are alike and would go out as one, so whatever keeps two lines apart
 * in a test is what the test itself gave them.
 */
function line(fields: Partial<OrderItem> = {}): OrderItem {
  return {
    id: '',
    productId: '5',
    price: 10,
    discount: 0,
    quantity: 1,
    amount: 10,
    priceText: '',
    ...fields,
  };
}

/**
 * The patch comes last: items given by a test replace the one default line instead of joining it.
 */
const order = (patch: OrderDraftPatch): OrderDraft => ({ ...emptyOrder(), items: [line()], ...patch });
const bodyOf = (patch: OrderDraftPatch, documentNumberPolicy = given) =>
  buildSalesOrderSubmitCommand(order(patch), { apiToken: 'token', documentNumberPolicy }).body;
/**
 * The detail is keyed "1", "2" and so on. Such keys are listed in ascending order, so the rows
 * come back in the order in which they are sent.
 */
const detailOf = (...items: Partial<OrderItem>[]) =>
  Object.values(bodyOf({ items: items.map(line) }).detail as object);
/**
 * The id is what turns the command into an update; without it the same draft is inserted.
 */
const saved = (id: string) => ({ document: { ...emptyOrder().document, meta: { id, lockVersion: '4' } } });

describe('lines that differ in their quantity alone go out as one', () => {
  test.each<[string, Partial<OrderItem>[], object[]]>([
    ['with the exact sum', [{ quantity: 0.1 }, { quantity: 0.2 }], [{ quantity: 0.3 }]],
    [
      'unless both are saved lines; a new one joins the first',
      [{ serverLineId: '1' }, { serverLineId: '2', quantity: 2 }, { quantity: 4 }],
      [
        { id: '1', quantity: 5 },
        { id: '2', quantity: 2 },
      ],
    ],
    [
      'under the saved line’s id, with the tags of both',
      [{ epcTags: ['A', ''] }, { serverLineId: '7', epcTags: ['B', 'A'] }],
      [{ id: '7', epc_list: ['A', 'B'], quantity: 2 }],
    ],
    ['but not at another discount', [{ discount: 10 }, {}], [{ discount: 0.9 }, { discount: 1 }]],
    [
      'nor returned goods that can’t be sold again with others',
      [{ quantity: -1 }, {}],
      [{ is_use: '2' }, { quantity: 1 }],
    ],
    [
      'nor returned goods with those sold whose id the server gave them, too',
      [{ serverLineId: 'return:7', quantity: -1 }, { serverLineId: '7' }],
      [
        { id: '7', quantity: -1 },
        { id: '7', quantity: 1 },
      ],
    ],
  ])('%s', (_, items, expected) => {
    const detail = detailOf(...items);
    // Rows are compared only in the fields that a case names, here the id, the tags, the quantity
    // or the discount.
    expect(detail).toMatchObject(expected);
    expect(detail).toHaveLength(expected.length);
  });

  // With a quantity of -1 the same "return:7" goes out as id 7, as in the table above. Here the
  // quantity is 1, and an id 7 could then stand on two sold rows.
  test('returned goods that are sold after all leave a shared id to the others', () => {
    expect(detailOf({ serverLineId: 'return:7' })[0]).not.toHaveProperty('id');
  });
});

test('colours are left out where the company has none, but still tell lines apart', () => {
  setTestConfig({ config: { sale: { color: '0', size: '1' } } });
  const detail = detailOf({ colorId: '1', sizeId: '3' }, { colorId: '2', sizeId: '3' });
  // The lines are joined while they still have their colours, and only afterwards is the field
  // taken out; the two rows would otherwise look the same.
  expect(detail).toHaveLength(2);
  expect(detail[0]).not.toHaveProperty('color_id');
  expect(detail[0]).toHaveProperty('size_id', '3');
});

// In the first case each carton of 12 gives two sixes. Three sold sixes need two cartons, so the
// stock gains four sixes and loses two twelves. In the second a carton gives an 8 and a 4: the
// three fours decide, and three cartons cover the two eights as well. Where nothing is sold, no
// carton is opened.
test.each([
  // Two halves come out of each carton.
  [
    [[6, 6, 3]],
    [
      [4, 6],
      [-2, 12],
    ],
  ],
  [
    [
      [8, 4, 2],
      [4, 8, 3],
    ],
    [
      [3, 4],
      [3, 8],
      [-3, 12],
    ],
  ],
  [[[6, 6, 0]], undefined],
])('of the opened cartons [own size, other size, sold] %j the stock learns %j', (sold, expected) => {
  const [first] = detailOf(
    ...sold.map(([capability = 0, siblingCapability = 0, quantity = 0]) => ({
      capability,
      quantity,
      cartonSplit: {
        groupKey: 'carton',
        parentSkuKey: '',
        parentOrderItemKey: '',
        parentCapability: 12,
        siblingCapability,
      },
    })),
  ) as { devanning_detail?: Record<string, Record<string, { quantity: number; capability: number }>> }[];
  // Both lines share a group, and the first one carries the result for the whole of it.
  const rows = first?.devanning_detail?.['0'];
  expect(rows && Object.values(rows).map(row => [row.quantity, row.capability])).toEqual(expected);
});

test('change stands apart from what was paid, and only charges that cost something are sent', () => {
  const payment = (amount: number, isChange?: boolean) =>
    ({ paidTypeId: '1', amount, bankId: '', billNo: 'B7', billDate: '', isChange }) as PaymentDetail;
  const body = bodyOf({
    paymentDetails: [payment(100), payment(-20, true)],
    extraCharges: [
      { id: '1', name: 'Delivery', amount: 0 },
      { id: '2', name: 'Packing', amount: 3 },
    ],
  });
  expect(body).toMatchObject({ change_money: 20, change_paid_type: '1', change_bill_bill_no: 'B7' });
  expect(body.pay).toEqual({ 1: { paid_type: '1', money: 100, bill_no: 'B7' } });
  // Rows are numbered after the free ones are gone, so the second charge of the order becomes row
  // 1.
  expect(body.extra_charge).toEqual({
    1: { extra_charge_id: '2', extra_charge_name: 'Packing', extra_charge_money: 3 },
  });
  expect(bodyOf({})).not.toHaveProperty('pay');
});

test('an update says that no tax is charged any more; a new order says nothing', () => {
  expect(bodyOf(saved('9'))).toMatchObject({ id: '9', lock_version: '4', iva: '0', tax_money: 0 });
  expect(bodyOf({})).not.toHaveProperty('tax_money');
  const taxPaymentDetails = [{ paidTypeId: '3', amount: 5, bankId: '1', billNo: '', billDate: '' }] as never;
  const taxed = { taxEnabled: true, taxRate: '10', taxAmount: 5, taxPaidAmount: 5, taxPaymentDetails };
  expect(bodyOf(taxed)).toMatchObject({ iva: '10', tax_paid_money: 5, tax_type: '3' });
  // The draft still holds 5 as paid and a payment of type 3, but without tax neither counts.
  expect(bodyOf({ ...taxed, taxAmount: 0 })).toMatchObject({ tax_paid_money: 0, tax_type: '1' });
});

test('the number goes out only where it isn’t the server’s to give', () => {
  expect(bodyOf({ orderNo: 'A1' })).toHaveProperty('sale_order_no', 'A1');
  expect(bodyOf({ orderNo: 'A1', ...saved('9') }, assigned)).not.toHaveProperty('sale_order_no');
});

test('the tags are those of the order, even if it has none left; only without such a list those of its lines', () => {
  const items = [line({ epcTags: ['A', 'A'] })];
  // An empty list is still a list, so the tags on the line are not asked for.
  expect(bodyOf({ items, rfidCurrentEpcs: [] })).not.toHaveProperty('epc');
  expect(bodyOf({ items })).toHaveProperty('epc', ['A']);
});

test('an order without products can’t be sent', () => {
  // The draft does have a line; it is the missing product that leaves nothing to send.
  expect(() => bodyOf({ items: [line({ productId: '' })] })).toThrow(t('Please add product first'));
});

test('the least purchase counts whole cartons, discounts and returns', () => {
  const amount = (...items: Partial<OrderItem>[]) =>
    salesOrderProductAmountForMinimum(items.map(line), 2).toFixed(2);
  // 2 × 10 less 10 percent is 18, and the returned piece takes off 5.
  expect(amount({ quantity: 2, discount: 10 }, { quantity: -1, price: 5 })).toBe('13.00');
  // Three cartons of 6 at 2 each make 36.
  expect(amount({ quantity: 3, capability: 6, price: 2 })).toBe('36.00');
});
