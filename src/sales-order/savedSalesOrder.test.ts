/*
 * Sends sales orders to a sample company's server and checks what comes back when they are loaded,
 * copied, converted, restored, validated or deleted. A test usually builds a draft with order()
 * and line(), saves it through submitSalesOrder() with a token of its own and compares the result
 * with a later load or an SQL query on the server's tables. The company, the app store and the
 * HTTP client are shared, so settings, console mocks and the behaviour of the insert route are set
 * back around each test. Stock changed on the server reaches the copying of orders through a sync
 * of the phone's data, which those tests start themselves.
 */
import { waitFor } from '@testing-library/react-native';
import { httpClient } from '#/network/HttpClient';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderCreateDraftLoadArgs } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import { OrderSubmissionRejectedError } from '#/order/draft/orderSubmissionErrors';
import type { OrderItem } from '#/order/lines/OrderItem';
import { useAppStore } from '#/store/useAppStore';
import { type CompanySettings, fixedConfiguration } from '#standin/company/configuration';
import { phoneFiles } from '#standin/host/phoneFiles';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { setStock } from '#standin/server/cartActions';
import { loadSalesOrderEditDraft, loadSalesOrderViewDraft } from './loadSalesOrder';
import { deleteSaleOrder, getSaleOrderPrintBefore, saveSaleOrderPrintCopies } from './saleOrderService';
import { salesOrderConfig } from './salesOrderConfig';
import { submitSalesOrder } from './submitSalesOrder';

const company = withSampleCompany();
/**
 * Counts up through the whole file and is never set back, so no two calls of submission() give the
 * same token and a save is not mistaken for a repeat of an earlier one.
 */
let tokens = 0;

/**
 * Replaces the whole configuration. Called without settings it drops those an earlier call had
 * set.
 */
function useCompany(settings?: CompanySettings): void {
  const account = { serverUrl: company.server.url, sessionId: '', locale: 'en', settings } as const;
  setTestConfig(fixedConfiguration(account));
}

beforeAll(() => {
  const { server, baseQuery } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
  httpClient.setBaseURL(server.apiUrl);
});
// Undoes the company settings that a test may have replaced halfway through. The console mocks
// have to be made anew each time, because afterEach restores them.
beforeEach(() => {
  useCompany();
  for (const method of ['error', 'warn'] as const) jest.spyOn(console, method).mockImplementation();
});
afterEach(() => {
  // Without a behaviour the route answers normally again. The other routes are given theirs with a
  // number of times, which runs out by itself.
  company.server.behave('/SaleOrder/insert');
  jest.restoreAllMocks();
});

/** A pullover in camel and XS. */
function line(fields: Partial<OrderItem> = {}): OrderItem {
  // The same product, warehouse, colour and size that setStock() and the carton query use further
  // down. With another id here, those tests would change the stock of goods that are not in their
  // orders.
  const goods = { productId: '3', warehouseId: '1', colorId: '6', sizeId: '1', capability: 1, dozen: 1 };
  return {
    ...{ id: 'new', priceText: '', mantissa: '1', quantity: 1, price: 10, discount: 0, amount: 10 },
    ...goods,
    ...fields,
  };
}

/**
 * The patch goes through buildAmountPatch, so the totals fit the items. Fields that a test spreads
 * over the result afterwards leave the totals as they were.
 */
function order(patch: OrderDraftPatch = {}): OrderDraft {
  // Without a customer or a basicId validation would report missing fields, as the table of
  // incomplete orders shows.
  const draft = { ...salesOrderConfig.createDefaultDraft(), customerId: '7', basicId: '1' };
  return {
    ...draft,
    ...salesOrderConfig.buildAmountPatch?.({ draft, patch: { items: [line()], ...patch } }),
  };
}

function submission(): OrderSubmissionContext {
  tokens += 1;
  return { apiToken: `token ${tokens}` };
}

/**
 * Takes a loaded draft as well as the patch of a save, since both have the document. A missing id
 * becomes an empty text.
 */
const idOf = ({ document }: Pick<OrderDraft, 'document'>) => document.meta.id ?? '';

test('an order comes back as it was saved, and an update replaces all of it', async () => {
  // The first amount is 3 × 12.5 = 37.5 less 10 %, so 33.75; the second is 33.33 × 0.93 = 30.9969,
  // which must survive unrounded. Then come a returned piece and a line given away at 100 %
  // discount. Price, discount or colour differ between the lines, so none of them are merged on
  // the way out.
  const draft = order({
    items: [
      line({ quantity: 3, price: 12.5, discount: 10, amount: 33.75 }),
      line({ price: 33.33, discount: 7, amount: 30.9969 }),
      line({ quantity: -1, is_use: '1', amount: -10 }),
      line({ colorId: '10', quantity: 2, discount: 100, amount: 0 }),
    ],
    discountAmount: 3.75,
    taxEnabled: true,
    taxRate: '22',
    extraCharges: [{ id: '1', name: 'Delivery', amount: 15 }],
    extraFeeAmount: 15,
    paymentDetails: [{ paidTypeId: '3', amount: 20, bankId: '1' }] as never,
    remark: 'Ring twice',
  });
  const saved = await submitSalesOrder(draft, submission());
  const edited = await loadSalesOrderEditDraft({ id: idOf(saved) });
  // Picks what must be equal on both sides. The lines are sorted because the order in which the
  // server returns them is not part of the promise, and ids are left out since the draft has none
  // from the server.
  const amounts = ({ items, extraCharges, paymentDetails, ...rest }: OrderDraft) => ({
    lines: items.map(({ quantity, price, discount, amount }) => [quantity, price, discount, amount]).sort(),
    extraCharges,
    paid: paymentDetails.map(({ amount }) => amount),
    remark: rest.remark,
    sums: [
      rest.productAmount,
      rest.extraFeeAmount,
      rest.discountAmount,
      rest.taxableAmount,
      rest.taxAmount,
      rest.actualPayableAmount,
      rest.receivedAmount,
      rest.unreceivedAmount,
    ],
  });
  expect(amounts(edited)).toEqual(amounts(draft));
  // The draft held only the ids of the payment type and the bank, so this title has to be put
  // together on loading.
  expect(edited.paymentDetails[0]?.showTitle).toBe('Bank transfer-Intesa – 4471');

  // The id in edited makes this an update. The new line has no serverLineId, so the four saved
  // ones must disappear, while the payment stays. The totals in changed are still the old ones;
  // the expected 10 is that of the single line, 1 × 10.
  const changed = { ...edited, remark: '', extraCharges: [], taxEnabled: false, items: [line()] };
  await submitSalesOrder(changed, submission());
  const viewed = await loadSalesOrderViewDraft({ id: idOf(saved) });
  expect(viewed).toMatchObject({ remark: '', extraCharges: [], taxAmount: 0, productAmount: 10 });
  expect([viewed.items.length, viewed.paymentDetails.length]).toEqual([1, 1]);
});

// The third column tells whether the error is an OrderSubmissionRejectedError. Of these cases only
// status 0 is a definite refusal; after the others the order may have been stored, so the caller
// must not treat it as rejected.
test.each([
  ['a refusal', { status: 0, info: 'No' }, true, 'No'],
  ['a busy server', { status: 1101, info: 'Busy' }, false, 'Busy'],
  ['an expired session', { status: 999, info: 'Sign in' }, false, 'Sign in'],
  ['a failing gateway', { httpStatus: 502 }, false, 'Request failed with status code 502'],
  ['a lost answer', { disconnect: 'after' }, false, 'Network Error'],
] as const)(
  'after %s it is known whether the order may be stored',
  async (_, behaviour, isRefused, message) => {
    company.server.behave('/SaleOrder/insert', behaviour);
    // The error becomes the value. Should the save succeed by mistake, the patch has no message
    // and the next check fails.
    const failure = await submitSalesOrder(order(), submission()).catch(error => error);
    expect(failure.message).toBe(message);
    expect(failure instanceof OrderSubmissionRejectedError).toBe(isRefused);
    // The loading toast is gone and no other has taken its place: telling the user of the failure
    // is left to the caller.
    expect(useAppStore.getState().ui.toast).toBeUndefined();
  },
);

test('while no answer has named the new order, nothing is taken for saved', async () => {
  // Says that the token was used before, but names no order id. This is the case in which the save
  // went through and nobody knows as what.
  const answer = { status: 1, is_request_repeat: 1 };
  jest.spyOn(httpClient, 'post').mockResolvedValue(answer);
  const onSaved = jest.fn();
  const picture = { kind: 'local', localPath: '/a.jpg', captionName: 'a.jpg' } as const;
  const sentDraft = order();
  // Either draft differs from the one sent with this token, so the repeated answer doesn't confirm
  // it. Without an id there is nothing to continue from, hence a plain Error and not a partially
  // saved one.
  for (const draft of [
    { ...sentDraft, remark: 'changed' },
    { ...sentDraft, attachments: [picture] },
  ]) {
    const failure = await submitSalesOrder(draft, { apiToken: 'a', sentDraft }, onSaved).catch(
      error => error,
    );
    expect(failure.name).toBe('Error');
  }
  // The unchanged draft is accepted, yet onSaved stays silent because the patch still has no id.
  await submitSalesOrder(sentDraft, { apiToken: 'a', sentDraft }, onSaved);
  expect(onSaved).not.toHaveBeenCalled();
});

test('pictures whose upload got no answer are not sent twice', async () => {
  const picture = { kind: 'local', localPath: '/files/a.jpg', captionName: 'a.jpg' } as const;
  phoneFiles.set(picture.localPath, new Blob(['a']));
  // Four times covers the first attempt and the three retries that uploadAttachments() makes by
  // default. With fewer, a retry would succeed and the save would not fail.
  company.server.behave('/AppSyncData/uploadAttachmentFile', { disconnect: 'after', times: 4 });
  const draft = order({ attachments: [picture] });
  const failure = await submitSalesOrder(draft, submission()).catch(error => error);
  expect(failure).toMatchObject({
    name: 'OrderSubmissionPartiallySavedError',
    patch: { attachments: [picture] },
  });
  // The patch of the failure brings the order's id, so this is an update. The pictures the server
  // already holds for that order are looked up first, and the local one is replaced by its server
  // entry instead of being uploaded again.
  const saved = await submitSalesOrder({ ...draft, ...failure.patch }, submission());
  expect((await loadSalesOrderViewDraft({ id: idOf(saved) })).attachments).toEqual(saved.attachments);
  expect(saved.attachments).toMatchObject([{ kind: 'server', captionName: 'a.jpg' }]);
});

test('the copies that were printed last are offered again, and a deleted order’s goods are in stock', async () => {
  await saveSaleOrderPrintCopies({ salePrintCopies: '3' });
  // Sums the whole storage table, so it shows that saving moved stock and that deleting moved
  // exactly as much back.
  const stock = () => company.server.rows('SELECT SUM(quantity) AS pieces FROM storage')[0]?.pieces;
  const before = stock();
  const id = idOf(await submitSalesOrder(order(), submission()));
  expect(stock()).not.toBe(before);
  const copies = { sale_print_copies: '3', waybill_print_copies: '1' };
  expect(await getSaleOrderPrintBefore({ id })).toMatchObject({ rs: { default_copies: copies } });
  expect(await deleteSaleOrder({ id })).toMatchObject({ status: 1 });
  expect(stock()).toBe(before);
  await expect(loadSalesOrderViewDraft({ id })).rejects.toThrow('It was deleted meanwhile.');
});

test('a carton that was opened for an order stays open until the order is deleted', async () => {
  // Loose pieces are left out, and sizes whose cartons add up to zero vanish from the result. An
  // empty list therefore means that every opening has been evened out.
  const stock = () =>
    company.server.rows(
      `SELECT capability, SUM(quantity) AS cartons FROM storage WHERE product_id = 3 AND warehouse_id = 1
         AND color_id = 6 AND size_id = 1 AND capability > 1 GROUP BY 1 HAVING SUM(quantity) <> 0 ORDER BY 1`,
    );
  const keys = { groupKey: 'carton', parentSkuKey: '', parentOrderItemKey: '' };
  // One carton of 12 is opened into 4 and 8. The opening books +1 of 4, +1 of 8 and -1 of 12;
  // selling the 4 brings that size back to zero, which leaves the two rows expected below.
  const cartonSplit = { ...keys, parentCapability: 12, siblingCapability: 8 };
  const saved = await submitSalesOrder(
    order({ items: [line({ capability: 4, cartonSplit })] }),
    submission(),
  );
  const opened = [
    { capability: 8, cartons: 1 },
    { capability: 12, cartons: -1 },
  ];
  expect(stock()).toEqual(opened);
  // Saving the loaded order again must neither open a second carton nor close the first, whether a
  // remark is added or removed.
  for (const remark of ['Ring twice', '']) {
    await submitSalesOrder({ ...(await loadSalesOrderEditDraft({ id: idOf(saved) })), remark }, submission());
    expect(stock()).toEqual(opened);
  }
  await deleteSaleOrder({ id: idOf(saved) });
  expect(stock()).toEqual([]);
});

describe('a new order', () => {
  // A draft passed in further reaches loadCreateDraft, but the returned patch is still laid over
  // the default draft made here.
  const load = async (routeParams: object, further: Partial<OrderCreateDraftLoadArgs> = {}) => {
    const draft = salesOrderConfig.createDefaultDraft();
    const patch = await salesOrderConfig.loadCreateDraft?.({
      routeParams: routeParams as never,
      draft,
      signal: new AbortController().signal,
      onDefaultsLoaded: jest.fn(),
      onNotice: jest.fn(),
      onAttachmentsLoaded: jest.fn(),
      ...further,
    });
    return { ...draft, ...patch };
  };

  test('copies a saved one as far as the goods are there, unpaid and with its pictures on the way', async () => {
    const picture = { kind: 'local', localPath: '/files/b.jpg', captionName: 'b.jpg' } as const;
    phoneFiles.set(picture.localPath, new Blob(['b']));
    const source = await submitSalesOrder(
      order({
        items: [line({ quantity: 5, amount: 50 }), line({ quantity: 4, price: 20, amount: 80 })],
        paymentDetails: [{ paidTypeId: '1', amount: 20 }] as never,
        attachments: [picture],
      }),
      submission(),
    );
    // Set after the source is saved, so its own goods don't count. Of the 7 pieces the first line
    // takes 5 and leaves 2 for the second: 2 × 20 = 40, and 50 + 40 = 90. The sync is needed for
    // the phone to know the new stock.
    setStock(company.server, '3', 7, { warehouse_id: 1, color_id: 6, size_id: 1 });
    await company.host.modules.AppDataRepository?.syncDataWithServer?.([]);

    const onAttachmentsLoaded = jest.fn();
    const copy = await load({ copy_sale_order: '1', id: idOf(source) }, { onAttachmentsLoaded });
    expect(copy).toMatchObject({
      document: { meta: { id: '' }, extensions: { 'sales.sourceWarehouseAssigned': true } },
      items: [
        { quantity: 5, amount: 50, stock: 7, originalQuantity: 0 },
        { quantity: 2, amount: 40, priceText: '20×2' },
      ],
      productAmount: 90,
      unreceivedAmount: 90,
      paymentDetails: [],
      attachments: [],
    });
    // submittedLine() sends serverLineId as the line's id, so a copy that kept it would name lines
    // of the source order.
    expect(copy.items.some(({ serverLineId }) => serverLineId)).toBe(false);
    expect(await onAttachmentsLoaded.mock.calls[0]?.[0]).toMatchObject([
      { kind: 'local', captionName: 'b.jpg' },
    ]);

    // With overselling allowed the same 7 pieces no longer limit the copy, and both lines keep
    // their quantities.
    useCompany({ allow_oversell: '1' });
    const whole = await load({ source: 'copy-sale-order', sourceId: idOf(source) });
    expect(whole.items.map(({ quantity }) => quantity)).toEqual([5, 4]);
  });

  test('copies no line of which nothing is left, and says so where the server doesn’t', async () => {
    const items = [line({ quantity: 5, amount: 50 }), line({ quantity: 4, price: 20, amount: 80 })];
    const source = await submitSalesOrder(order({ items }), submission());
    // Returns the quantities, the amount still to be paid and the notices, so that one comparison
    // covers all three.
    const copyWithStock = async (pieces: number) => {
      setStock(company.server, '3', pieces, { warehouse_id: 1, color_id: 6, size_id: 1 });
      await company.host.modules.AppDataRepository?.syncDataWithServer?.([]);
      const onNotice = jest.fn();
      const copy = await load({ source: 'copy-sale-order', sourceId: idOf(source) }, { onNotice });
      return [copy.items.map(({ quantity }) => quantity), copy.unreceivedAmount, onNotice.mock.calls];
    };
    expect(await copyWithStock(9)).toEqual([[5, 4], 130, []]);
    // The first line uses up all 5 pieces, so the second is dropped rather than kept with a
    // quantity of 0, and 5 × 10 = 50 remains.
    expect(await copyWithStock(5)).toEqual([[5], 50, [[t('automatically_adjusted_to_maximum_stock')]]]);
    expect(await copyWithStock(0)).toEqual([[], 0, [['Some of the goods are out of stock.']]]);
  });

  test('made of a pre-order keeps its ties and its payment, and charges no tax', async () => {
    const converted = await load({
      source: 'convert-pre-order',
      sourceId: '3',
      order_type: '7',
      sys_id: '88',
    });
    expect(converted).toMatchObject({
      document: {
        meta: { id: '' },
        modules: { sales: { relationId: '3', sourceOrderType: '7', sourceFileToken: 'file-3' } },
        extensions: { 'sales.isAppOrderTransform': true },
      },
      customerId: '3',
      salesOrderTypeId: '1',
      taxEnabled: false,
      paymentDetails: [{ amount: 20 }],
    });
    // Unlike a copy, a converted order keeps the line ids, which tie its lines to the pre-order.
    expect(converted.items.every(({ serverLineId }) => serverLineId)).toBe(true);
    const published = () =>
      company.host.calls
        .filter(({ method }) => method === 'publish')
        .map(({ args }) => (args[0] as { name: string }).name);
    // The host's list of calls may already hold notices, so only those added by this submit are
    // compared.
    const before = published().length;
    await salesOrderConfig.submit?.({
      mode: 'create',
      draft: converted,
      routeParams: {},
      submission: submission(),
      onSaved: async () => {},
    });
    // No save waits for the notices.
    await new Promise(setImmediate);
    expect(published().slice(before)).toEqual(['sales-order.changed', 'pre-order.changed']);
  });

  test('that has a number already doesn’t wait for the next one, which follows', async () => {
    const onDefaultsLoaded = jest.fn();
    const draft = { ...order(), orderNo: 'XS000001' };
    company.server.behave('/Ajax/getNextOrderNoToApp', { delay: 500, times: 1 });
    expect(await load({}, { draft, onDefaultsLoaded })).toMatchObject({ orderNo: '' });
    const next = { orderNo: expect.stringMatching(/^XS/) };
    // Has to be checked before the wait: the number is held back for 500 ms, and load() must have
    // finished without it.
    expect(onDefaultsLoaded).not.toHaveBeenCalledWith(next);
    await waitFor(() => expect(onDefaultsLoaded).toHaveBeenCalledWith(next));
  });

  test('begun on a customer’s page is for that customer', async () => {
    const found = await load({ fromClientDetail: true, clientID: 7 });
    expect(found).toMatchObject({
      customerId: '7',
      customerProfile: { id: '7' },
      orderNo: expect.any(String),
    });
    // A customer that can't be found is still taken over, with the name from the route.
    const unknown = await load({ fromClientDetail: true, clientID: '99999', clientName: 'Bruno' });
    expect(unknown).toMatchObject({ customerId: '99999', customerName: 'Bruno' });
    // A colleague has just created them.
    company.server.run(`INSERT INTO company (id, comp_type, comp_name, discount, to_hide)
      VALUES (88888, 1, 'New shop', 10, 1)`);
    company.server.run(`INSERT INTO client_delivery_address (id, client_id, is_default, city)
      VALUES (88888, 88888, 1, 'Lucca')`);
    // Nothing is synced after the rows went in, so the discount and the city show that a customer
    // new to the phone is still found in full.
    const created = await load({ fromClientDetail: true, clientID: '88888', clientName: 'New shop' });
    expect(created).toMatchObject({
      customerProfile: { discount: '10' },
      shippingAddress: { cityName: 'Lucca' },
    });
    await expect(load({ source: 'convert-tea', sourceId: '1' })).rejects.toThrow('convert-tea');
    await expect(load({ source: 'copy-sale-order' })).rejects.toThrow('缺少来源单ID');
  });
});

describe('a restored order', () => {
  const refresh = (draft: OrderDraft) =>
    salesOrderConfig.refreshRestoredDraft?.({
      mode: 'create',
      draft,
      routeParams: {},
    }) as Promise<OrderDraft>;

  test('loses the lines of a warehouse that is closed to the user, unless no warehouse can be read', async () => {
    // The line in warehouse 4 is dropped and the total falls from 15 to 10. The currency '0' is
    // replaced as well.
    const draft = order({ items: [line(), line({ warehouseId: '4', amount: 5 })], currencyId: '0' });
    expect(await refresh(draft)).toMatchObject({
      items: [{ warehouseId: '1' }],
      productAmount: 10,
      currencyId: '2',
    });
    // An empty or failed answer says nothing about which warehouses are closed. Taking it at its
    // word would empty the order.
    for (const answer of [{ success: true, rows: [] }, { success: false }]) {
      company.host.answer('AppDataRepository', 'executeNativeSql', async () => answer);
      expect((await refresh(draft)).items).toHaveLength(2);
    }
  });
});

// Each row gives the patch, the fields reported and the company's settings. [undefined] stands for
// no issue, since validate's single result is wrapped in a list. A customer's name without an id,
// a blank date and a basicId of '0' count as missing.
test.each<[OrderDraftPatch, (string | undefined)[], CompanySettings]>([
  [{ currencyId: '0' }, [undefined], {}],
  [{ customerId: '', customerName: 'ACME' }, ['customerId'], {}],
  [{ basicId: '', saleDate: ' ' }, ['orderNo', 'basicName', 'saleDate', 'salesOrderTypeName'], {}],
  [{ basicId: '0' }, ['salesOrderTypeName'], { sale_doc_no_rules: '2' }],
])('an order with %j lacks %j', (patch, fields, settings) => {
  useCompany(settings);
  const draft = { ...order(), ...patch };
  const issues = [salesOrderConfig.validate?.({ mode: 'create', draft, routeParams: {} })].flat();
  expect(issues.map(issue => issue?.fieldKey)).toEqual(fields);
});

test('goods for nothing and too small a purchase are asked about', () => {
  useCompany({ min_purchase_amount: ' 100.5' });
  // Product A is there twice but is named once in the question.
  const items = ['A', 'B', 'A'].map(productNo => line({ productNo, price: 0 }));
  const ask = (draft: OrderDraft) =>
    [salesOrderConfig.getSaveConfirmation?.({ mode: 'create', draft, routeParams: {} })]
      .flat()
      .map(question => question?.message);
  expect(ask(order({ items }))).toEqual([expect.stringContaining('A,B'), expect.stringContaining(' 100.5')]);
  // A limit that is no number asks nothing, and the line's price of 10 raises no question about
  // free goods either.
  useCompany({ min_purchase_amount: 'abc' });
  expect(ask(order())).toEqual([]);
});
