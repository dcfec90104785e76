/*
 * Renders the scanner with a hand-made cart and drives it through a mocked camera, whose props are
 * read and whose barcode events are fired by hand. The tests go from permission and a missing
 * camera to scanning, where the mocked answer to each post names product 5. `openScanner` has to
 * be awaited before anything is checked, since it lets the work begun by the first render settle.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useEffect, useState } from 'react';
import { AppState, View } from 'react-native';
import { httpClient } from '#/network/HttpClient';
import { useCustomInputPanel } from '#/ui/inputpanel/CustomInputPanelProvider';
import { useOverlayScopeItem } from '#/ui/portal/OverlayScope';
import { Text } from '#/ui/Text';
import { getDefaultCameraDevice, useCameraPermission } from '#standin/jest/camera';
import { installTestHost } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { OrderBarcodeScanner, type OrderBarcodeScannerProps } from './OrderBarcodeScanner';
import type { OrderProductCart } from './OrderProductCart';

installTestHost();

const warehouses = ['1', '2'].map(id => ({ id, warehouseNo: `W${id}`, warehouseName: '' }));
const selectWarehouse = jest.fn();
const addProductById = jest.fn(async () => ({ id: '5' }));

async function openScanner(props: Partial<OrderBarcodeScannerProps> = {}) {
  // Warehouse 9 isn't among the listed ones, so the scanner falls back to the default 2, which the
  // last test expects with the added product. `latest` gives back this same object, and
  // `subscribe` never reports a change.
  const cart = {
    orderType: 'return-order',
    multiWarehouseEnabled: true,
    warehouses,
    selectedWarehouseId: '9',
    defaultWarehouseId: '2',
    selectWarehouse,
    addProductById,
    live: { latest: () => cart, subscribe: () => () => {} },
  } as unknown as OrderProductCart;
  render(
    <TestScreen>
      <OrderBarcodeScanner
        cart={cart}
        CartView={() => <Text>cart</Text>}
        historyContext={{}}
        onClose={() => {}}
        onCartClose={() => true}
        onProductAddedFocusTarget={() => {}}
        {...props}
      />
    </TestScreen>,
  );
  // Lets promises and state changes that follow the render finish inside `act`.
  await act(async () => {});
}

test('the user is asked for the camera, and shown the settings once the phone asks no more', async () => {
  const requestPermission = jest.fn(async () => false);
  const refused = { hasPermission: false, requestPermission };
  useCameraPermission.mockReturnValue({ ...refused, canRequestPermission: true });
  await openScanner();
  expect(requestPermission).toHaveBeenCalledTimes(1);
  fireEvent.press(screen.getByText(t('instock_authorize_camera')));
  // Opening the scanner asked once by itself; the button asks a second time.
  expect(requestPermission).toHaveBeenCalledTimes(2);
  screen.unmount();

  // The scanner is mounted afresh, yet the count stays at 2 because the phone would not ask.
  useCameraPermission.mockReturnValue({ ...refused, canRequestPermission: false });
  await openScanner();
  expect(requestPermission).toHaveBeenCalledTimes(2);
  expect(screen.getByText(t('instock_go_system_settings'))).toBeTruthy();
  expect(screen.queryByTestId('camera')).toBeNull();
  // The mocked value stays until it is replaced, so this grants the permission for the tests
  // below.
  useCameraPermission.mockReturnValue({ ...refused, hasPermission: true, canRequestPermission: false });
});

test('a device without a camera says so', async () => {
  // Holds for one lookup only; later ones get the usual device.
  getDefaultCameraDevice.mockResolvedValueOnce(undefined as never);
  await openScanner();
  expect(screen.getByText(t('instock_no_camera_available'))).toBeTruthy();
});

/**
 * Filled by `CartWithDialog` once it is on screen, so that the test can work its dialog and number
 * pad from outside.
 */
const typing = { openDialog: (_: boolean) => {}, pad: {} as ReturnType<typeof useCustomInputPanel> };

function CartWithDialog() {
  const [isOpen, setOpen] = useState(false);
  const pad = useCustomInputPanel();
  // Reports to the `OverlayScope` around the cart, from which the scanner learns that a dialog is
  // open.
  useOverlayScopeItem(isOpen);
  useEffect(() => {
    Object.assign(typing, { openDialog: setOpen, pad });
  }, [pad]);
  return <Text>cart</Text>;
}

test('nothing is scanned while something is being typed in the cart', async () => {
  AppState.currentState = 'active';
  const post = jest.spyOn(httpClient, 'post').mockResolvedValue({ status: 1, rs: { product_id: 5 } });
  await openScanner({ CartView: CartWithDialog });
  const isActive = () => screen.getByTestId('camera').props.isActive;
  const scan = (rawValue: string) =>
    act(async () => fireEvent(screen.getByTestId('camera'), 'barcodeScanned', [{ rawValue }]));
  // The first code brings up the cart, and with it `CartWithDialog`; until then `typing` holds
  // only placeholders.
  await scan('A5');
  await act(async () => typing.openDialog(true));
  expect(isActive()).toBe(false);
  await act(async () => typing.openDialog(false));
  expect(isActive()).toBe(true);

  // Unlike the dialog, the pad leaves the camera on but has codes ignored: A6 is posted only when
  // it is read again after closing.
  await act(async () => typing.pad.open({ value: '', onValueChange() {}, renderPanel: () => null }));
  await scan('A6');
  // Without its light nobody would find the next label.
  expect([isActive(), post.mock.calls.length]).toEqual([true, 1]);
  await act(async () => typing.pad.close());
  await scan('A6');
  expect(post).toHaveBeenCalledTimes(2);
});

test('the camera waits for the cart; the cart stays open until it may close, and follows the warehouse', async () => {
  jest.spyOn(httpClient, 'post').mockResolvedValue({ status: 1, rs: { product_id: 5 } });
  const onCartClose = jest.fn(() => false);
  await openScanner({ preparing: true, onCartClose });
  const camera = screen.getByTestId('camera');
  expect(camera.props.isActive).toBe(false);

  // Fired by hand, the event gets through although the camera is off, and puts the cart on screen
  // for the steps below.
  await act(async () => fireEvent(camera, 'barcodeScanned', [{ rawValue: 'A5' }]));
  expect(addProductById).toHaveBeenCalledWith(
    '5',
    expect.anything(),
    expect.objectContaining({ warehouseId: '2' }),
  );
  // `onCartClose` still answers false, so the press changes nothing.
  fireEvent.press(screen.getByLabelText('order-barcode-cart-close'));
  expect(screen.getByText('cart')).toBeTruthy();

  // Measuring answers at once with a view 240 wide and 50 high, at 60, 36 on the page.
  jest
    .spyOn(View.prototype as never as { measure: (tell: (...frame: number[]) => void) => void }, 'measure')
    .mockImplementation(tell => tell(0, 0, 240, 50, 60, 36));
  fireEvent.press(screen.getByLabelText('order-barcode-warehouse-selector'));
  fireEvent.press(await screen.findByLabelText('order-barcode-warehouse-option-W1'));
  // The cart is on screen, the order is a return and 1 differs from the cart's 9, so the choice
  // reaches the cart too.
  expect(selectWarehouse).toHaveBeenCalledWith('1');
  // From here on closing is allowed, this time by a press above the cart.
  onCartClose.mockReturnValue(true);
  fireEvent.press(screen.getByLabelText('order-barcode-cart-dismiss-mask'));
  expect(screen.queryByText('cart')).toBeNull();
});
