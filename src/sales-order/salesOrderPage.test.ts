/*
 * Walks at random through creating, editing and saving sales orders while the server, the uploads
 * and the data sync fail now and then. The callbacks given to walkOrders supply the new orders,
 * the edits and the troubles, and compare a stored order with the draft it came from. An order is
 * recognised on both sides by its receiver name, such as "Order 12". At the end the number of
 * orders and the stock are checked over the whole walk.
 */
import { orderDraftAttachmentImagesDirectory } from '#/order/attachments/draftAttachmentFiles';
import { isActiveAttachment } from '#/order/attachments/orderAttachmentUrl';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { PaymentDetail } from '#/order/draft/orderPayments';
import type { OrderItem } from '#/order/lines/OrderItem';
import { buildSalesOrderAmountPatch } from '#/order/lines/orderTotals';
import { createRandom } from '#standin/company/random';
import { phoneFiles } from '#standin/host/phoneFiles';
import { withDocumentPhone } from '#standin/jest/documentPhone';
import { withSampleCompany } from '#standin/jest/host';
import { walkOrders } from '#standin/jest/orderWalk';
import { attachmentsOf } from '#standin/server/attachmentActions';
import type { StoredOrder } from '#standin/server/orderStore';
import { rowsOf } from '#standin/server/saleOrderStock';
import { saleOrderStore } from '#standin/server/salesOrderActions';
import { salesOrderConfig } from './salesOrderConfig';

const company = withSampleCompany();
const UPLOAD = '/AppSyncData/uploadAttachmentFile';
const { createDocumentPhone, meetSaveTrouble, endSaveTrouble } = withDocumentPhone(company, '/SaleOrder');

/** All that the user entered, in the same words for both sides. */
function entered({ items, paymentDetails, attachments, ...draft }: OrderDraft) {
  // Lists are sorted where their order does not matter; payments keep theirs. The sorting works on
  // new arrays, so the draft itself stays untouched. Change given back is left out of the
  // payments.
  return {
    customer: draft.customerId,
    remark: draft.remark,
    discount: draft.discountAmount,
    goods: items.map(goodsText).sort(),
    payments: paymentDetails.filter(({ isChange }) => !isChange).map(({ amount }) => amount),
    pictures: attachments
      .filter(isActiveAttachment)
      .map(({ captionName }) => captionName)
      .sort(),
  };
}

/**
 * Brings a stored order into the same shape as entered, turning IDs into text and sums into
 * numbers so that both can be compared directly. The draft is needed just for its picture
 * captions.
 */
function stored({ id, document }: StoredOrder, shown: OrderDraft): ReturnType<typeof entered> {
  const captions = shown.attachments.map(({ captionName }) => captionName);
  return {
    customer: String(document.client_id),
    remark: String(document.comments),
    discount: Number(document.pr_money),
    goods: rowsOf(document.detail)
      .map(row => `${row.color_id}/${row.size_id}: ${row.quantity}`)
      .sort(),
    payments: rowsOf(document.pay).map(({ money }) => Number(money)),
    pictures: attachmentsOf(company.server, '3', id)
      .map(({ cpation_name }) => cpation_name)
      // One that was removed after a lost answer may be left on the server.
      .filter(caption => captions.includes(caption))
      .sort(),
  };
}

/**
 * Three pieces of colour 2 in size 7 read "2/7: 3".
 */
const goodsText = ({ colorId, sizeId, quantity }: OrderItem) => `${colorId}/${sizeId}: ${quantity}`;
const ordersFor = (receiver: string) =>
  saleOrderStore
    .ordersOf(company.server)
    .filter(({ document }) => (document.addition as { contact: string }).contact === receiver);

test('whatever goes wrong, no sales order is lost, doubled or paid twice', async () => {
  // The same seed and number of steps repeat the same random choices, so a failing walk can be run
  // again through SEED and STEPS.
  const random = createRandom(Number(process.env.SEED ?? 13));
  const { chance, integer, pick } = random;
  const { server, host } = company;
  // Emptied in place, so that the pieces summed up at the end are those of this walk alone.
  saleOrderStore.ordersOf(server).length = 0;
  // A function, since the stock is asked for again after the walk.
  const stockOf = () => server.rows('SELECT SUM(quantity) AS pieces FROM storage')[0]?.pieces;
  const stockBefore = Number(stockOf());
  const emptyDraft = salesOrderConfig.createDefaultDraft();
  let isHostAway = false;
  let pictures = 0;

  const phone = createDocumentPhone(salesOrderConfig);
  host.answer('AppDataRepository', 'syncDataWithServer', async () => {
    if (isHostAway) throw new Error('No host');
  });

  // Draws again until the pair of colour and size is not yet in the order, because goodsText tells
  // lines apart by nothing else. There are 81 pairs, so the list must stay shorter than that.
  function goods(taken: readonly OrderItem[]): OrderItem {
    const [colorId, sizeId] = [String(integer(1, 9)), String(integer(1, 9))];
    if (taken.some(item => item.colorId === colorId && item.sizeId === sizeId)) return goods(taken);
    const id = `new ${integer(0, 1e9)}`;
    const sku = { productId: '5', productNo: 'G26005', warehouseId: '1', colorId, sizeId };
    return { id, ...sku, ...priced(integer(1, 9)), price: 10, discount: 0, priceText: '', capability: 1 };
  }
  // Must agree with the price of 10 set in goods: 4 pieces give an amount of 40.
  const priced = (quantity: number) => ({ quantity, amount: quantity * 10 });

  function picture(): OrderDraft['attachments'][number] {
    // Counting up makes every caption unique, which the comparison of pictures by caption relies
    // on.
    pictures += 1;
    const captionName = `${pictures}.jpg`;
    const folder = orderDraftAttachmentImagesDirectory({ orderType: 'sales-order', kind: 'create' });
    const localPath = `${folder}/${captionName}`;
    // The file has to exist on the phone before the draft refers to it.
    phoneFiles.set(localPath, new Blob([captionName]));
    return { kind: 'local', localPath, captionName };
  }

  function edit(draft: OrderDraft): OrderDraftPatch {
    const { items, paymentDetails, attachments } = draft;
    const place = integer(0, items.length - 1);
    const removed = integer(0, attachments.length);
    const payment = { paidTypeId: '1', amount: integer(1, 30) } as PaymentDetail;
    // The choices are functions so that the picked one alone runs; otherwise each edit would also
    // create a picture file and use up random numbers for the others.
    const patch = pick<() => OrderDraftPatch>([
      () => ({ remark: pick(['none', 'soon', 'call first']) }),
      () => ({ discountAmount: integer(0, 5) }),
      () => ({ items: [...items, goods(items)] }),
      () => ({ items: items.length > 1 ? items.filter((_, at) => at !== place) : [goods([])] }),
      () => ({
        items: items.map((item, at) => (at === place ? { ...item, ...priced(integer(1, 9)) } : item)),
      }),
      () => ({ paymentDetails: [...paymentDetails, payment] }),
      () => ({ paymentDetails: paymentDetails.slice(1) }),
      () => ({ attachments: [...attachments, picture()] }),
      () => ({
        attachments: attachments.flatMap((attachment, at) => {
          // A picture the server already has stays in the list, marked as deleted, while a local
          // one just drops out. With an empty list nothing happens.
          if (at !== removed) return attachment;
          return attachment.kind === 'server' ? { ...attachment, deleted: true } : [];
        }),
      }),
    ])();
    // Remark and pictures do not touch the sums; goods, payments and discount do, so their patch
    // is completed with the recalculated amounts.
    return 'remark' in patch || 'attachments' in patch ? patch : buildSalesOrderAmountPatch(draft, patch);
  }

  function meetTrouble(): void {
    meetSaveTrouble(random);
    const isUploadRefused = chance(0.1);
    server.behave(UPLOAD, isUploadRefused ? { status: 0, info: 'The disk is full.', times: 4 } : undefined);
    // The answer to syncDataWithServer reads this flag when it is called, so setting it is enough.
    isHostAway = chance(0.1);
  }

  // Undoes all three kinds of trouble; one left standing would go on disturbing later saves.
  function endTrouble(): void {
    endSaveTrouble();
    server.behave(UPLOAD);
    isHostAway = false;
  }

  const steps = Number(process.env.STEPS ?? 1000);
  const orders = await walkOrders(phone, random, steps, {
    begin: number => ({
      customerId: String(1 + (number % 9)),
      basicId: '1',
      salesOrderTypeId: '1',
      orderNo: `No ${number}`,
      shippingAddress: { ...emptyDraft.shippingAddress, receiverName: `Order ${number}` },
      ...buildSalesOrderAmountPatch(emptyDraft, { items: [goods([])] }),
    }),
    isBegun: ({ shippingAddress }) => shippingAddress.receiverName !== '',
    edit,
    meetTrouble,
    endTrouble,
    // Comparing with a list of exactly one finds a lost order, which gives an empty list, as well
    // as a doubled one.
    expectStored: shown =>
      expect(ordersFor(shown.shippingAddress.receiverName).map(order => stored(order, shown))).toEqual([
        entered(shown),
      ]),
  });
  phone.end();

  // An order that was begun need not have been saved, so none is allowed here, but two are not.
  for (let number = 1; number <= orders.begun; number += 1) {
    expect(ordersFor(`Order ${number}`).length).toBeLessThan(2);
  }
  const sold = saleOrderStore
    .ordersOf(server)
    .flatMap(({ document }) => rowsOf(document.detail))
    .reduce((sum, { quantity }) => sum + Number(quantity), 0);
  // Stock taken twice for one order, or not at all, shows up here even if the orders themselves
  // look right.
  expect(stockOf()).toBe(stockBefore - sold);
  // Keeps the test from passing because hardly anything was saved: 1000 steps need more than 50
  // saves.
  expect(orders.saved).toBeGreaterThan(steps / 20);
}, 600_000);
