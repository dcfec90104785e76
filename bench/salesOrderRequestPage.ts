/*
 * Builds a draft of 2,000 order lines and times how long the submit command and the form encoding
 * of its body take together. The median of fifteen runs is returned by a function put on window,
 * where page.evaluate can call it.
 */
import { objectToFormUrlEncoded } from '#/network/HttpClient';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import type { OrderItem } from '#/order/lines/OrderItem';
import { buildSalesOrderSubmitCommand } from '#/sales-order/salesOrderSubmitCommand';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { median } from './Row';

/** Runs in a page, where the app's modules are at home. */
function measureSalesOrderRequest(): number {
  setTestConfig({ config: { sale: { color: '1', size: '1' } } });
  const items = Array.from(
    { length: 2000 },
    (_, at): OrderItem => ({
      id: `line-${at}`,
      productId: String(at % 150),
      warehouseId: '1',
      colorId: String(at % 60),
      sizeId: String(at % 20),
      priceText: '',
      price: 10 + (at % 90) / 4,
      discount: at % 5,
      quantity: 1 + (at % 12),
      amount: 10,
      capability: 1,
      dozen: 1,
      mantissa: '1',
    }),
  );
  const draft = { ...createBasicOrderDraft(), items };
  const times = Array.from({ length: 15 }, () => {
    const since = performance.now();
    const { body } = buildSalesOrderSubmitCommand(draft, {
      apiToken: 'token',
      documentNumberPolicy: { assignment: 'manual', edit: 'editable' },
    });
    objectToFormUrlEncoded(body);
    return performance.now() - since;
  });
  return median(times);
}

Object.assign(window, { measureSalesOrderRequest });
