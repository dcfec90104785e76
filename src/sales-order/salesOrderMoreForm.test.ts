/*
 * Exercises the form of a sales order without rendering it: fields are found by their key and
 * their callbacks are called directly, the way typing or choosing would. Covered are which fields
 * the settings show, how order types are fetched, how tax is switched on, and when a carrier's
 * data may overwrite the address. Patches are merged into the draft by hand, so several steps can
 * be played one after another.
 */
import { httpClient } from '#/network/HttpClient';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import { resolveOrderMoreVisibleSections } from '#/order/form/orderMoreSections';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { enableSalesOrderTax } from './enableSalesOrderTax';
import { salesOrderMoreForm, selectLogisticsCompanyOption } from './salesOrderMoreForm';

const company = withSampleCompany();
/**
 * With every amount at 100, a rate of 20 reads directly as a tax of 20 and an open amount of 120.
 */
const draft = {
  ...createBasicOrderDraft({}, () => undefined),
  productAmount: 100,
  actualPayableAmount: 100,
  unreceivedAmount: 100,
};
/**
 * The settings have to be in place before the sections are resolved, because visibility is decided
 * during that call.
 */
const shownKeys = (config: Record<string, unknown>, order = draft) => {
  setTestConfig(config);
  return resolveOrderMoreVisibleSections(salesOrderMoreForm, order).flatMap(({ fields }) =>
    fields.map(({ key }) => key),
  );
};

// In the second row the amounts may not be seen, yet the product amount is there: its row is also
// the button for tax. The open amount has no such second use and stays away.
test.each([
  [{}, ['salesman', 'receivedAmount'], ['basicName', 'productAmount', 'unreceivedAmount', 'logisticsName']],
  [{ config: { sale: { show_sale_tax: '1' } } }, ['productAmount'], ['unreceivedAmount', 'taxGroup']],
  [{ login_user: { role_price: ['1', '2'] } }, ['productAmount', 'unreceivedAmount'], []],
  [
    { config: { salesman_config: '0', sale: { show_sale_advance: '0', show_logistics: '1' } } },
    ['logisticsName'],
    ['salesman', 'receivedAmount'],
  ],
  [{ config: { show_many_basic: '1', user_basic: '1,2' } }, ['basicName'], []],
])('with the settings %j the form has %j and lacks %j', (config, present, absent) => {
  const keys = shownKeys(config);
  expect(keys).toEqual(expect.arrayContaining(present));
  expect(keys.filter(key => absent.includes(key as never))).toEqual([]);
});

test('kinds of orders that could not be read are not taken for none', async () => {
  const field = salesOrderMoreForm
    .flatMap(({ fields }) => fields)
    .find(({ key }) => key === 'salesOrderTypeName');
  const read = async () => field?.fetchOptions?.({ term: '', draft, executeSql: async () => [] });
  // The failure arrives as a resolved Error, not as a rejection, and the field has to turn it into
  // one.
  const get = jest.spyOn(httpClient, 'get').mockResolvedValueOnce(new Error('Network Error'));
  await expect(read()).rejects.toThrow(t('request_failed'));
  // A successful answer with an empty list is a real result and must not throw.
  get.mockResolvedValueOnce({ status: 1, data: { list: [] } });
  expect(await read()).toEqual([]);
  get.mockRestore();
});

test('tax is charged at the customer’s rate, else at that of the company’s country', async () => {
  // The draft has no rate of its own, so the 20 stored for this country applies.
  company.server.run('INSERT INTO district (id, iva, to_hide) VALUES (950, 20, 1)');
  setTestConfig({ login_user: { sys_country_id: '950' } });
  // A differing latest draft plays the part of an order that changed while the rate was being
  // looked up. The result is undefined if no change was reported.
  const enable = async (order: typeof draft, latest = order) => {
    const onDraftChange = jest.fn();
    await enableSalesOrderTax({ draft: order, getLatestDraft: () => latest, onDraftChange });
    return onDraftChange.mock.calls[0]?.[0];
  };
  const taxed = { taxEnabled: true, taxRate: '20', taxAmount: 20, unreceivedAmount: 120 };
  expect(await enable(draft)).toMatchObject(taxed);
  // The rate keeps its decimal comma as text and is calculated as 7.5 percent of 100.
  expect(await enable({ ...draft, taxRate: '7,5' })).toMatchObject({ taxRate: '7,5', taxAmount: 7.5 });
  expect(await enable(draft, { ...draft, taxEnabled: true })).toBeUndefined();
});

test('a carrier who is chosen again after a slip brings nothing; another one does', () => {
  const carrier = salesOrderMoreForm
    .flatMap(({ fields }) => fields)
    .find(({ key }) => key === 'logisticsName');
  const byHand = { ...draft.shippingAddress, clientNumber: '7', defaultCourier: 'Anna' };
  const saved = { ...draft, logisticsId: '5', logisticsName: 'GLS', shippingAddress: byHand };
  const type = (order: typeof draft, text: string) => ({ ...order, ...carrier?.setValue?.(order, text) });
  // The id is emptied by the first keystroke, but '5' is remembered as the former carrier through
  // both.
  const typed = type(type(saved, 'GLSx'), 'GLS');
  const choose = (order: typeof draft, id: string) => ({
    ...order,
    ...selectLogisticsCompanyOption(order, { id, value: 'GLS', mobile: '555', contact: 'GLS Express' }),
  });
  expect(choose(saved, '5')).toEqual(saved);
  // toEqual overlooks keys that are undefined, so the cleared formerLogisticsId does not count as
  // a difference.
  expect(choose(typed, '5')).toEqual(saved);
  const brought = { shippingAddress: { clientNumber: '555', defaultCourier: 'GLS Express' } };
  expect(choose(typed, '6')).toMatchObject(brought);
  // Once carrier 6 has brought its data, carrier 5 is a real change again and overwrites what was
  // entered by hand.
  expect(choose({ ...choose(typed, '6'), shippingAddress: byHand }, '5')).toMatchObject(brought);
  // Another customer's address has nothing of the carrier yet.
  const readdressed = { ...saved, formerLogisticsId: '' };
  expect(choose(type(readdressed, 'GLSx'), '5')).toMatchObject(brought);
  // The first choice fills the address and ends the special state; choosing 5 once more then
  // respects the entry by hand.
  expect(choose({ ...choose(readdressed, '5'), shippingAddress: byHand }, '5')).toEqual(saved);
});

test('a carrier’s telephone and contact go into the address', () => {
  const order = { ...draft, shippingAddress: { ...draft.shippingAddress, defaultCourier: 'DHL' } };
  const option = { id: '5', value: 'GLS', mobile: '555', contact: '' };
  // The empty contact leaves 'DHL' in place, while the telephone is taken over.
  expect(selectLogisticsCompanyOption(order, option)).toMatchObject({
    logisticsId: '5',
    shippingAddress: { clientNumber: '555', defaultCourier: 'DHL' },
  });
  expect(selectLogisticsCompanyOption(order, { ...option, mobile: '' })).not.toHaveProperty(
    'shippingAddress',
  );
});
