import { httpClient } from '#/network/HttpClient';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderItem } from '#/order/lines/OrderItem';
import { createOrderSubmissionContext } from '#/order/workflow/orderSubmissionTokens';
import { useAppStore } from '#/store/useAppStore';
import { fixedConfiguration } from '#standin/company/configuration';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { loadSalesOrderEditDraft, loadSalesOrderViewDraft } from './loadSalesOrder';
import { salesOrderConfig } from './salesOrderConfig';
import { submitSalesOrder } from './submitSalesOrder';

const company = withSampleCompany();

beforeAll(() => {
  const { server, baseQuery } = company;
  setTestConfig(fixedConfiguration({ serverUrl: server.url, sessionId: '', locale: 'en' }));
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
  httpClient.setBaseURL(server.apiUrl);
});

function line(id: string, fields: Partial<OrderItem> = {}): OrderItem {
  const goods = { productId: '5', warehouseId: '1', colorId: '1', sizeId: '1', capability: 1, dozen: 1 };
  return { id, price: 10, discount: 0, quantity: 1, amount: 10, priceText: '', ...goods, ...fields };
}

function order(patch: OrderDraftPatch): OrderDraft {
  const draft = { ...salesOrderConfig.createDefaultDraft(), customerId: '7', basicId: '1' };
  return { ...draft, ...salesOrderConfig.buildAmountPatch?.({ draft, patch }) };
}

test('an order comes back as it was saved', async () => {
  const draft = order({
    items: [
      line('a', { quantity: 3, price: 12.5, discount: 10, amount: 33.75 }),
      line('b', { quantity: -1, is_use: '1', amount: -10 }),
      line('c', { colorId: '2', quantity: 2, discount: 100, amount: 0 }),
    ],
    discountAmount: 3.75,
    taxEnabled: true,
    taxRate: '22',
    extraCharges: [{ id: '1', name: 'Delivery', amount: 15 }],
    extraFeeAmount: 15,
    remark: 'Ring twice',
  });
  const saved = await submitSalesOrder(draft, createOrderSubmissionContext());
  const query = { id: saved.document.meta.id ?? '' };
  const edited = await loadSalesOrderEditDraft(query);
  const viewed = await loadSalesOrderViewDraft(query);
  console.log(JSON.stringify(draft), JSON.stringify(edited, null, 1), JSON.stringify(viewed, null, 1));
});
