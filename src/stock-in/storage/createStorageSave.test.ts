/*
 * Checks, against a sample server, that repeated saves of one form leave a single order there. The
 * first answer is lost after storing, the second attempt is refused, and the third succeeds, with
 * the form either unchanged or edited in between.
 */
import { httpClient } from '#/network/HttpClient';
import { callServerOf } from '#standin/jest/badConnection';
import { withSampleCompany } from '#standin/jest/host';
import { stockInStore } from '#standin/server/stockInActions';
import { createStorageSave } from './createStorageSave';
import { createInitialForm, type StorageEditForm } from './storageEditForm';
import { detailToLine } from './storageEditLine';

const company = withSampleCompany();
callServerOf(company);

const line = {
  product_id: 3,
  color_id: 1,
  size_id: 2,
  factory_id: 100003,
  currency_id: 1,
  quantity: 2,
  price: 5,
};
const form = (containerNo: string): StorageEditForm => ({
  ...createInitialForm(),
  containerNo,
  warehouse: { id: '1', value: 'Prato' },
  products: [detailToLine(line)],
});

test.each([
  ['unchanged', 'R-1'],
  ['changed', 'R-2'],
])('a stock-in is stored once after a lost answer and a refusal, also %s', async (_, receiptNo) => {
  const stored = () => stockInStore.ordersOf(company.server).map(({ document }) => document.container_no);
  const before = stored();
  // Bound before the spy replaces it, so the first request can still reach the server before its
  // answer is dropped.
  const post = httpClient.post.bind(httpClient) as (...request: unknown[]) => Promise<unknown>;
  const first = form('R-1');
  const next = { ...first, containerNo: receiptNo };
  const save = createStorageSave(false);

  jest.spyOn(httpClient, 'post').mockImplementationOnce(async (...request) => {
    await post(...request);
    return new Error('Network Error') as never;
  });
  await save(first);
  // This refusal never gets to the server; the save after it uses the real post again.
  jest.mocked(httpClient.post).mockResolvedValueOnce({ status: 0, info: 'Busy' });
  expect(await save(next)).toMatchObject({ status: 0 });
  expect(await save(next)).toMatchObject({ status: 1 });
  // Comparing the whole list catches a second insert as well as an edit that was not stored.
  expect(stored()).toEqual([...before, receiptNo]);
});
