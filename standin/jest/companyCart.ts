import { waitFor } from '@testing-library/react-native';
import { executeSqlWithContext } from '#/bridge/appChannels';
import type { CartSettings, OrderProductCartContext } from '#/order/cart/cartSettings';
import { createOrderProductCart } from '#/order/cart/createOrderProductCart';
import type { OrderProductCart } from '#/order/cart/OrderProductCart';
import type { OrderItem } from '#/order/lines/OrderItem';
import { useAppStore } from '#/store/useAppStore';
import { testCartSettings } from './cart';
import { setTestConfig } from './fixedConfig';
import type { withSampleCompany } from './host';

const carts: (() => void)[] = [];
afterEach(() => {
  for (const stop of carts.splice(0)) stop();
});

/** What a closed cart had asked for is still answered, and logged: the phone has to be there until then. */
afterAll(() => new Promise(resolve => setTimeout(resolve, 100)));

/** A cart on the sample company's database and server, as an order page has it. */
export async function openCompanyCart(
  { server, baseQuery }: ReturnType<typeof withSampleCompany>,
  context: OrderProductCartContext = {},
  configuration: Record<string, unknown> = {},
) {
  const { updateSettings } = useAppStore.getState().actions;
  updateSettings({ apiUrl: server.apiUrl, baseQuery });
  const config = {
    multi_client: '1',
    multi_storage: '1',
    default_warehouse_id: '1',
    login_user: { user_id: '7' },
    ...configuration,
  };
  setTestConfig({ config });
  const screen = {
    executeSql: jest.fn((sql: string, params?: Record<string, unknown> | null, options?: object) =>
      executeSqlWithContext({ sql, bindings: params ?? null }, options),
    ),
    syncDataWithServer: async () => undefined,
    onProductOptionsChanged() {},
  };
  const settingsOf = (order: OrderProductCartContext) => testCartSettings(order, config);
  const controller = createOrderProductCart(settingsOf(context), screen);
  carts.push(controller.start());
  const cart = () => controller.latest();
  const isOpen = () => !cart().multiWarehouseEnabled || cart().warehouses.length > 0;
  await waitFor(() => expect(isOpen()).toBe(true));
  return {
    /** As it is now. */
    cart,
    executeSql: screen.executeSql,
    configure: (order: OrderProductCartContext, changes: Partial<CartSettings> = {}) =>
      controller.configure({ ...settingsOf(order), ...changes }, screen),
    /** Until the server has told what the cart waits for. */
    settled: () =>
      waitFor(() =>
        expect([cart().hasPendingPriceRequest, cart().hasPendingStorageRequest]).toEqual([false, false]),
      ),
    lines: () => linesOf(cart()),
  };
}

/** "Black M 2 at 151", by name. */
function linesOf({ selectedLines }: OrderProductCart): string[] {
  return selectedLines.map(
    ({ colorName, sizeName, quantity, price }) => `${colorName} ${sizeName} ${quantity} at ${price}`,
  );
}

/** A black shirt in size S, of which Prato has 12. */
export const shirtLine = (change: Partial<OrderItem> = {}): OrderItem => ({
  id: 'line-1',
  productId: '10',
  productNo: 'N26010',
  productName: 'Shirt',
  warehouseId: '1',
  warehouseNo: 'PO1',
  warehouseName: 'Prato',
  colorId: '1',
  colorName: 'Black',
  sizeId: '2',
  sizeName: 'S',
  quantity: 5,
  price: 99,
  priceText: '',
  discount: 10,
  amount: 445.5,
  ...change,
});
