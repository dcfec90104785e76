/*
 * Checks how fees are fetched from the sample company's server and how a single row is read. The
 * first test needs the store and the HTTP client pointed at that server before it asks for
 * anything.
 */
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { getSalesOrderExtraChargeOptions, mapExtraChargeOption } from './extraChargeOptions';

const company = withSampleCompany();

test('the fees are those of the order’s currency, with their parameters', async () => {
  const { server, baseQuery } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
  httpClient.setBaseURL(server.apiUrl);
  const names = async (currencyId?: string) =>
    (await getSalesOrderExtraChargeOptions(currencyId)).map(({ name }) => name);
  expect(await names('3')).toEqual(['Delivery']);
  expect(await getSalesOrderExtraChargeOptions('2')).toMatchObject([
    { id: '1', billingMethod: '1', billingMethodInfo: { money: '15' }, isDefault: true },
    { id: '2', billingMethod: '2', billingMethodInfo: { percentage: '2.5' }, isDefault: false },
    { id: '3' },
  ]);
  // A refused answer must reject with the server's own text, so that the caller can show it.
  server.behave('/Ajax/getExtraCharge', { status: 0, info: 'No right' });
  await expect(names()).rejects.toThrow('No right');
});

// The id may come from either field and names are trimmed. Parameters that parse as JSON but are a
// list count as none. Undefined means that the row is dropped.
test.each([
  [
    { extra_charge_id: 4, extra_charge_name_cn: ' 运费 ' },
    { id: '4', name: '运费', billingMethodInfo: {} },
  ],
  [{ id: 4, name: 'Fee', billing_method_info: '[1]' }, { billingMethodInfo: {} }],
  // The first name that is there counts, even if it says nothing.
  [{ id: 4, extra_charge_name: '', extra_charge_name_en: 'Fee' }, undefined],
])('the row %j is the fee %j', (row, expected) => {
  const option = mapExtraChargeOption(row);
  if (expected) expect(option).toMatchObject(expected);
  else expect(option).toBeUndefined();
});
