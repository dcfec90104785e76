/*
 * Runs `fetchStockInProductPrice` against the test server and checks its result, the form that was
 * sent and that no toast appears.
 */
import { useAppStore } from '#/store/useAppStore';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { actions } from '#standin/server/actions';
import { fetchStockInProductPrice } from './stockInProductPrice';

const company = withSampleCompany();
const request = { productId: ' 5 ', supplierId: 3, currencyId: '' };

// In the third case the first price field is empty text. That isn't `null`, so the 7 in the second
// field is not used and the result has no price.
test.each([
  [{ edml_instock_price: '12.5' }, { ok: true, info: 'OK', price: 12.5 }],
  [{ dml_instock_price: 7 }, { ok: true, info: 'OK', price: 7 }],
  [
    { edml_instock_price: '', dml_instock_price: 7 },
    { ok: true, info: 'OK' },
  ],
  [
    { status: 0, info: 'No price' },
    { ok: false, info: 'No price' },
  ],
])('the server’s %j is %j', async (answer, expected) => {
  setTestConfig({});
  const { server } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery: server.logIn() });
  const asked = jest.fn();
  actions['/Ajax/getInstockPrice'] = ({ body }) => {
    asked(body);
    return answer;
  };
  expect(await fetchStockInProductPrice(request)).toEqual(expected);
  // The ids arrive trimmed and as text: ' 5 ' becomes '5' and 3 becomes '3'.
  expect(asked).toHaveBeenCalledWith({ product_id: '5', factory_id: '3', currency_id: '' });
  expect(useAppStore.getState().ui.toast).toBeUndefined();
  // A blank product is turned down before anything is sent, so the count below is still 1.
  expect(await fetchStockInProductPrice({ ...request, productId: ' ' })).toEqual({ ok: false, info: '' });
  expect(asked).toHaveBeenCalledTimes(1);
});
