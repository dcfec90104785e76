/*
 * Checks a return order on its way to the server and back. The payload builder is called directly
 * for a new order and for an update, the response mapper gets a handwritten answer, and the whole
 * submission runs against the sample company's server for the failing answers. The payload and
 * submission tests start from the same default draft with one line, changed only where a case
 * needs it.
 */
import { httpClient } from '#/network/HttpClient';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { OrderSubmissionRejectedError } from '#/order/draft/orderSubmissionErrors';
import { useAppStore } from '#/store/useAppStore';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { returnOrderConfig } from './returnOrderConfig';
import { mapReturnOrderResponseToDraft } from './returnOrderResponseMapping';
import { buildReturnOrderSubmitPayload } from './returnOrderSubmitPayload';
import { submitReturnOrder } from './submitReturnOrder';

const company = withSampleCompany();
const submission = { apiToken: 'token' };
/**
 * Two pieces at 10 make 20, and 15 percent off leaves the amount of 17.
 */
const line = { id: '1', productId: '5', price: 10, quantity: 2, discount: 15, amount: 17, priceText: '' };
const payment = { paidTypeId: '1', amount: 5 } as OrderDraft['paymentDetails'][number];

// The setting is renewed before each test. That no iva goes out for the new order therefore comes
// from the draft's tax being off, since the update under the same setting does send iva.
beforeEach(() => setTestConfig({ config: { sale: { show_sale_tax: '1' } } }));

function returned(change: Partial<OrderDraft> = {}): OrderDraft {
  return { ...returnOrderConfig.createDefaultDraft(), customerId: '3', items: [line], ...change };
}

test('a return goes out whole, with what the server can’t work out itself', () => {
  // The second line has no product and drops out. Product 5 has the same remark on both of its
  // lines, so it gets a shared one; product 6 has "wet" and an empty remark, which differ, so it
  // gets none.
  const items = [
    {
      ...line,
      colorId: '0',
      sizeId: '',
      capability: 12,
      dozen: 0,
      productRemark: 'torn',
      epcTags: ['ab', 'AB'],
    },
    { ...line, productId: '' },
    { ...line, discount: 120, isUse: '1', productRemark: 'torn' },
    { ...line, productId: '6', productRemark: 'wet' },
    { ...line, productId: '6', productRemark: '' },
  ];
  // The middle payment is change. It is left out before numbering, so the other two get the keys 1
  // and 2 without a gap.
  const paymentDetails = [payment, { ...payment, isChange: true }, { ...payment, bankId: '2' }];
  const payload = buildReturnOrderSubmitPayload(returned({ items, paymentDetails }), submission);
  const { detail, pay } = payload as { detail: Record<string, object>; pay: object };
  // Four of the five lines remain and are numbered on from 10000.
  expect(Object.keys(detail)).toEqual(['10000', '10001', '10002', '10003']);
  // A discount of 15 goes out as the factor 0.85, a dozen of 0 becomes 1, the empty size is
  // dropped while colour "0" stays, and the two spellings of the tag become one.
  expect(detail['10000']).toEqual({
    product_id: '5',
    price: 10,
    quantity: 2,
    discount: 0.85,
    capability: 12,
    dozen: 1,
    is_use: '2',
    color_id: '0',
    detail_comments: 'torn',
    epc_list: ['AB'],
  });
  // A discount above 100 percent stops at the factor 0 and doesn't turn negative. This line names
  // no capability, so 1 is sent.
  expect(detail['10001']).toMatchObject({ discount: 0, is_use: '1', capability: 1 });
  expect(pay).toEqual({ 1: { paid_type: '1', money: 5 }, 2: { paid_type: '1', money: 5, bank_id: '2' } });
  expect(payload).toMatchObject({
    product_comments: { 5: { comments: 'torn', comments_result: 'true' } },
    epc: ['AB'],
    return_sale_order_id: '0',
  });
  expect(payload).not.toHaveProperty('iva');
  expect(payload.product_comments).not.toHaveProperty('6');
});

test('an update also says what the order no longer has', () => {
  // The tag list is present but empty, which must reach the server as an empty epc and not be left
  // out.
  const payload = buildReturnOrderSubmitPayload(returned({ rfidCurrentEpcs: [] }), submission, 'edit');
  expect(payload).toMatchObject({ iva: '0', tax_money: 0, epc: [], sale_order_ids: [] });
  expect(payload).not.toHaveProperty('tax_arrears_money');
});

test('a return is read with its remarks, tags and linked sales', () => {
  // Line a has an empty remark and an empty tag list of its own; line b has neither field. The two
  // show the difference between empty and absent.
  const draft = mapReturnOrderResponseToDraft({
    status: '1',
    data: {
      rs: {
        return_sale_order_id: '8',
        return_sale_order_no: 'TH8',
        fmd_return_order_date: '2026-12-20 10:00:00',
        edml_real_money: '100',
        edml_tax_money: '22',
        product_comments: { 5: { edit_comments: 'torn' } },
        detail: {
          a: { id: '1', product_id: '5', quantity: '1', detail_comments: '', epc_list: [] },
          b: { id: '2', product_id: '5', quantity: '1', is_use: '1' },
        },
        sale_order: { sale_order_id: '3', sale_order_no: 'XS3' },
        fund: { advance: [{ paid_type: '1', edml_money: '30' }] },
      },
    },
  });
  // The payable amount is 100 plus 22 tax, so 122; after the advance of 30, 92 is still open.
  expect(draft).toMatchObject({
    document: { kind: 'return-order', meta: { id: '8' } },
    orderNo: 'TH8',
    saleDate: '2026-12-20 10:00:00',
    taxEnabled: true,
    actualPayableAmount: 122,
    receivedAmount: 30,
    unreceivedAmount: 92,
    relatedSalesOrders: [{ id: '3', orderNo: 'XS3' }],
    items: [
      { productRemark: '', epcTags: [] },
      { productRemark: 'torn', is_use: '1' },
    ],
  });
  // No epc_list came for this line, so the key itself has to be missing, not just empty.
  expect(draft.items[1]).not.toHaveProperty('epcTags');
});

// Only the answer with status 0 counts as a refusal. The other statuses and the HTTP error keep
// their message but arrive as another kind of error. The first row also shows the list form: name
// and value joined by a colon, the HTML entity decoded, one entry per line.
test.each([
  [{ status: 0, info: [{ name: 'Price', value: '&lt;5' }, 'Too late'] as never }, 'Price:<5\nToo late', true],
  [{ status: 1101, info: 'Busy' }, 'Busy', false],
  [{ status: 999, info: 'Sign in' }, 'Sign in', false],
  [{ httpStatus: 502 }, 'Request failed with status code 502', false],
])('the answer %j fails with "%s", as a refusal: %s', async (behaviour, message, isRefusal) => {
  const { server, baseQuery } = company;
  jest.spyOn(console, 'error').mockImplementation();
  jest.spyOn(console, 'warn').mockImplementation();
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
  httpClient.setBaseURL(server.apiUrl);
  server.behave('/ReturnSaleOrder/insert', { ...behaviour, times: 1 });
  // The catch turns the rejection into a value to look at. Had the submission succeeded, this
  // would be the saved patch, which has no message, and the next check would fail.
  const failure = await submitReturnOrder(returned(), submission, 'create').catch(error => error);
  expect(failure.message).toBe(message);
  expect(failure instanceof OrderSubmissionRejectedError).toBe(isRefusal);
});
