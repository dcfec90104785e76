/*
 * Runs the whole way of a stock-in against a sample company's server: scan a code, build the
 * draft, save it, and scan again to see what the server has learnt. The tests check both the
 * result the user gets and what the server has stored, because a save can succeed there while its
 * answer is lost. Stock and order counts are compared with their values before the save, so they
 * don't depend on what the sample data holds.
 */
import type { FactoryClassId } from '#/instock-lookups/instockModes';
import { HttpClient, httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { callServerOf } from '#standin/jest/badConnection';
import { withSampleCompany } from '#standin/jest/host';
import { stockInStore } from '#standin/server/stockInActions';
import {
  fetchAssociationContext,
  getSaleOrderByScanParams,
  getSaleOrderScanParams,
  isSaleOrderFullyAssociated,
} from '../scanInstock';
import {
  buildAutoSupplierFromScanPayload,
  buildSaleOrderFromScanPayload,
  buildScanPayloadFromResponse,
} from '../scannedSaleOrder';
import { instockSaveOf } from './createInstockSave';
import { buildInstockDraft, type InstockDraft } from './instockDraft';

const company = withSampleCompany();
callServerOf(company);
beforeAll(() => {
  // These ids match the numbers that the tests hand to scan: 1 by default, 2 for cloth and 3 for
  // accessories.
  const fixConfiguration = {
    garment_factory_class_id: '1',
    cloth_factory_class_id: '2',
    accessory_factory_class_id: '3',
  };
  useAppStore.setState({ fixConfiguration });
});

/**
 * Goes from code to draft without any screen. Drafts spread from one result share its saleOrder
 * object and therefore one save state; a second scan brings a new order, which knows nothing of
 * earlier saves.
 */
async function scan(code: string, factoryClassId: FactoryClassId = 1): Promise<InstockDraft> {
  const params = getSaleOrderScanParams(code, factoryClassId);
  if (!params) throw new Error(`${code} is no order's code`);
  const payload = buildScanPayloadFromResponse(await getSaleOrderByScanParams(params, '', factoryClassId));
  const supplier = buildAutoSupplierFromScanPayload(payload);
  if (!supplier) throw new Error('No supplier');
  const saleOrder = buildSaleOrderFromScanPayload(payload, factoryClassId);
  const { products } = await fetchAssociationContext({ saleOrder, factoryClassId });
  return buildInstockDraft({ supplier, saleOrder, associationRows: products, factoryClassId });
}

const stored = () => stockInStore.ordersOf(company.server);
const pieces = (productId: unknown) =>
  Number(
    company.server.rows('SELECT SUM(quantity) AS sum FROM storage WHERE product_id = :id', {
      id: String(productId),
    })[0]?.sum,
  );

const save = (draft: InstockDraft) => instockSaveOf(draft.saleOrder).save(draft);
const synchronisations = () =>
  company.host.calls.filter(({ method }) => method === 'syncDataWithServer').length;

/** The server does what it is asked, and nobody hears of it. */
function loseNextAnswer() {
  // Bound before the spy is set, since the replacement has to reach the real method. It takes
  // whichever post comes next, so call it after the scan and directly before the save.
  const post = HttpClient.prototype.post.bind(httpClient) as (...request: unknown[]) => Promise<unknown>;
  jest.spyOn(httpClient, 'post').mockImplementationOnce(async (...request) => {
    // Waiting here lets the server finish booking before the error is handed back as a value, not
    // thrown.
    await post(...request);
    return new Error('Network Error') as never;
  });
}

test('a stock-in is booked once, whatever is pressed later, and its goods are known from then on', async () => {
  const before = stored().length;
  const draft = await scan('tk=SO9002');
  expect(isSaleOrderFullyAssociated(draft.saleOrder)).toBe(false);
  // This product needs a local id before the save, though the order isn't fully linked yet;
  // otherwise its stock couldn't be compared.
  const known = draft.detailRows[0]?.skuLines[0]?.localProductId;
  const inStock = pieces(known);
  company.host.calls.length = 0;

  // The form is left during its save, and opened again; the order stays the one that was scanned.
  const changed = { ...draft, receiptNo: 'LS-2' };
  // All three start at once but are queued by their common saleOrder. The first is stored; the
  // others get its id without a request. The copy has the same content, so isAsShown is true,
  // while the changed receipt number makes it false.
  const savings = await Promise.all([save(draft), save({ ...draft }), save(changed)]);
  expect(savings).toMatchObject([
    {
      status: 1,
      instockId: expect.stringMatching(/./),
      instockNo: expect.stringMatching(/^RK/),
      isAsShown: true,
    },
    { status: 1, instockId: savings[0]?.instockId, isAsShown: true },
    { status: 1, instockId: savings[0]?.instockId, isAsShown: false },
  ]);
  // One booking adds 15 pieces; three would have added 45.
  expect(pieces(known)).toBe(inStock + 15);
  expect(stored()).toHaveLength(before + 1);
  expect(synchronisations()).toBe(1);

  const again = await scan('tk=SO9002');
  expect(isSaleOrderFullyAssociated(again.saleOrder)).toBe(true);
  // The new scan has its own save state, so the first result isn't simply repeated: the save is
  // refused with -1 and no order is added.
  expect(await save(again)).toMatchObject({ status: -1 });
  expect(stored()).toHaveLength(before + 1);
});

test('after a lost answer the user learns that an earlier state of his stock-in is stored', async () => {
  const before = stored().length;
  const draft = await scan('tk=SO9001');
  loseNextAnswer();
  // Without status 1 nothing is remembered as stored, so the next save sends again through the
  // same submission.
  expect((await save(draft)).status).toBeUndefined();
  expect(await save({ ...draft, receiptNo: 'LS-2' })).toMatchObject({ status: 1, isAsShown: false });
  expect(stored()).toHaveLength(before + 1);
  // The receipt number of the first draft stands, not LS-2: the repeated save didn't overwrite or
  // add anything.
  expect(stored().at(-1)?.document.container_no).toBe('XS9001');
});

test.each([
  ['accessories', 3, 'tk=SO9102', /^FL/],
  ['cloth', 2, '{"id":"9201"}', /^BL/],
])('%s come in, too, and are known at the next scan', async (_, factoryClassId, code, instockNo) => {
  const draft = await scan(code, factoryClassId);
  expect(isSaleOrderFullyAssociated(draft.saleOrder)).toBe(false);
  expect(await save(draft)).toMatchObject({ status: 1, instockNo: expect.stringMatching(instockNo) });
  // Linking is part of the save: nothing else happens between the two scans.
  const again = await scan(code, factoryClassId);
  expect(isSaleOrderFullyAssociated(again.saleOrder)).toBe(true);
});
