/*
 * Checks the price request and the reading of its answer with a stubbed session post, so that no
 * server is needed. A test plants one body, calls fetchProductPriceBatch, and then looks at the
 * posted path and fields or at the parsed result. The spies are undone after each test, so a
 * planted body can't reach the next one.
 */
import { Network } from '#/network/Network';
import { fetchProductPriceBatch } from './productPriceBatch';

function answerWith(body: object) {
  return jest.spyOn(Network.session, 'post').mockResolvedValue({ ok: true, info: '', body } as never);
}
afterEach(() => jest.restoreAllMocks());

test.each([
  [{ currencyId: '2', clientId: '0' }, '/App/getPriceByProductIds/currency_id/2'],
  [{ currencyId: '', clientId: ' 15 ' }, '/App/getPriceByProductIds/client_id/15'],
])('the address names the currency and the customer where there are any: %j', async (context, path) => {
  const post = answerWith({});
  await fetchProductPriceBatch({ productIds: [' 7', '7', ''], epcs: ['A1', '', 'A1'], context });
  expect(post).toHaveBeenCalledWith(path, expect.anything());
  // Product ids are trimmed and made unique, so ' 7' and '7' become one; tags lose only their
  // blanks, and 'A1' stays twice.
  expect(post.mock.calls[0]?.[1]?.body).toMatchObject({ product_ids: ['7'], epc: ['A1', 'A1'] });
});

test('prices go by product and by tag, and sold tags by their first code', async () => {
  answerWith({
    rs: {
      list: [
        { product_id: 7, sale_price: '1.5', epc: 'e1' },
        { product_id: 7, sale_price: '2', epc: 'E2', is_promotion: 1 },
        { product_id: '', sale_price: '9' },
        null,
      ],
      sold_epc: [
        { epc: '', epc_code: 'e5', price: '', dml_price: '12.50' },
        { epc: ' ', epc_code: 'e6' },
      ],
    },
    epc_list: [{ epc: 'only on returns' }],
  });
  const { prices, soldEpcs } = await fetchProductPriceBatch({ productIds: ['7'], context: {} });
  // Both rows are of product 7, so the later price, 2, replaces 1.5 under the product id, while
  // each tag keeps the price of its own row.
  expect([...prices].map(([key, { salePrice }]) => [key, salePrice])).toEqual([
    ['7', 2],
    ['e1', 1.5],
    ['E2', 2],
  ]);
  // An empty epc gives way to epc_code, and an empty price to dml_price. The array must match in
  // length too, so the row with a lone space as its epc has to yield nothing.
  expect(soldEpcs).toMatchObject([{ epc: 'E5', salePrice: 12.5 }]);
});

test('tags that came back are told one by one or by return order, and the return order knows more', async () => {
  const size = { size_id: '3', size_name: 'M', epc: { 4: 'r1', 6: { epc_code: 'R2' } } };
  const detail = [{ product_id: '7', price: '4', color_list: { 1: { color_id: '1', size_list: [size] } } }];
  const post = answerWith({
    epc_list: [{ epc: 'S1' }],
    sold_epc: [{ epc: 'S2' }],
    return_epc: ['e1', 'E1', { epc: 'r1', sale_order_no: 'XS1' }, { return_sale_order_no: 'TH1', detail }],
  });
  const answer = await fetchProductPriceBatch({
    productIds: [],
    epcs: ['r1'],
    context: { flow: 'returnSaleOrder' },
  });
  expect(post.mock.calls[0]?.[1]?.body).toMatchObject({ only_sold: '0', return_sale_order_id: '0' });
  // On a return, epc_list is taken before sold_epc, so S2 is not read.
  expect(answer.soldEpcs.map(({ epc }) => epc)).toEqual(['S1']);
  expect(answer.returnedEpcs).toEqual(['E1', 'R1', 'R2']);
  expect(answer.returnedEpcItems).toMatchObject([
    { epc: 'R1', saleOrderNo: 'TH1', productId: '7', sizeName: 'M', salePrice: 4 },
    { epc: 'R2', saleOrderNo: 'TH1' },
  ]);
});
