/*
 * Checks what the choice of a customer writes into an order, from one taxed order with a single
 * line and one customer whose terms all differ from it. Where money matters, the patch goes
 * through the amount calculation first, because the patch by itself holds no totals. Settings that
 * a case depends on are put in place before the patch is built, since they are read at that
 * moment.
 */
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import type { OrderItem } from '#/order/lines/OrderItem';
import { buildSalesOrderAmountPatch } from '#/order/lines/orderTotals';
import { returnOrderCustomerPatch } from '#/return-order/returnOrderCustomer';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { salesOrderCustomerPatch } from './salesOrderCustomer';

/**
 * Two pieces at 100 make 200 without a discount, so a discount of 10 percent shows up as 180.
 */
const line = {
  key: 'a',
  productId: '3',
  price: 100,
  quantity: 2,
  capability: 1,
  discount: '0',
  amount: 200,
} as unknown as OrderItem;
const order: OrderDraft = {
  ...createBasicOrderDraft({ documentKind: 'sales-order' }),
  salesmanId: '1',
  salesmanName: 'Anna Conti',
  items: [line],
  taxEnabled: true,
  taxRate: '22',
};
const customer = {
  id: '9',
  name: 'Wójcik',
  type: '2',
  typeName: 'Retail',
  employeeId: '4',
  employeeName: 'Li Wei',
  discount: '10',
  profile: { address: [], discount: '10', iva: '21' },
};
/**
 * The very object that the order holds: the patch compares addresses by identity, so passing this
 * one means that the address has not changed.
 */
const { shippingAddress } = order;

test('a chosen customer brings discount, tax rate and salesman, and the tax follows the discount', () => {
  setTestConfig({ config: { multi_client: '1', salesman_config: '3' } });
  const patch = salesOrderCustomerPatch(order, customer, { shippingAddress, bringsDiscount: true });
  // 200 less 10 percent is 180, 21 percent of that is 37.8, and both together are 217.8.
  expect(buildSalesOrderAmountPatch<OrderDraft>(order, patch)).toMatchObject({
    customerId: '9',
    customerTypeName: 'Retail',
    salesmanName: 'Li Wei',
    productAmount: 180,
    taxRate: '21',
    taxAmount: 37.8,
    actualPayableAmount: 217.8,
  });
});

test('the default customer changes no price, and without types of customers none is named', () => {
  setTestConfig({ config: { multi_client: '0' } });
  const patch = salesOrderCustomerPatch(order, customer, { shippingAddress, bringsDiscount: false });
  expect(patch).toMatchObject({ customerTypeName: '', salesmanName: 'Anna Conti' });
  expect(patch).not.toHaveProperty('items');
});

// The columns are the title, the id of the saved order (empty for a new one), the former
// customer's id, what is expected, and changes to the draft.
test.each([
  [
    'a saved order keeps its terms, and a tax that was entered',
    '7',
    '9',
    { salesmanName: 'Anna Conti', taxRate: '22', taxAmount: 30 },
  ],
  ['unless the rate is missing', '7', '9', { salesmanName: 'Anna Conti', taxRate: '21' }, { taxRate: '' }],
  ['a new one takes those of today', '', '9', { salesmanName: 'Li Wei', taxRate: '21' }],
  ['another customer brings their own', '7', '8', { salesmanName: 'Li Wei', taxRate: '21' }],
  ['and so does one picked again', '7', '9', { salesmanName: 'Li Wei', taxRate: '21' }, { customerId: '9' }],
])('after a slip in the customer’s name %s', (_, id, formerId, expected, changes: OrderDraftPatch = {}) => {
  setTestConfig({ config: { salesman_config: '3' } });
  const document = { ...order.document, meta: { id } };
  // 22 percent of 200 would be 44, so a tax that is still 30 proves that the entered amount was
  // not calculated again.
  const tax = { taxableAmount: 200, taxAmount: 30 };
  const draft = { ...order, ...tax, document, formerCustomer: { id: formerId }, ...changes };
  const choice = { shippingAddress, bringsDiscount: false };
  for (const patchOf of [salesOrderCustomerPatch, returnOrderCustomerPatch]) {
    const patch = buildSalesOrderAmountPatch<OrderDraft>(draft, patchOf(draft, customer, choice));
    // Compared after merging, because a term that is kept may be absent from the patch.
    expect({ ...draft, ...patch }).toMatchObject(expected);
  }
});

test('with another address, a carrier who is chosen again has yet to bring the own data', () => {
  // A spread copy counts as another address even if its contents were equal.
  const patch = (address: typeof shippingAddress) =>
    salesOrderCustomerPatch(order, customer, { shippingAddress: address, bringsDiscount: false });
  expect(patch({ ...shippingAddress, defaultCourier: 'BRT' })).toMatchObject({ formerLogisticsId: '' });
  expect(patch(shippingAddress)).not.toHaveProperty('formerLogisticsId');
});
