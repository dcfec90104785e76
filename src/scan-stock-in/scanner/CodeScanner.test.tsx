import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { getDefaultCameraDevice, setTorchMode, useCameraPermission } from '#standin/jest/camera';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';

const company = withSampleCompany();
beforeAll(() => {
  (AppState as { currentState: string }).currentState = 'active';
});
beforeEach(() => {
  // Errors are still printed.
  for (const method of ['log', 'warn'] as const) jest.spyOn(console, method).mockImplementation();
});

const requestPermission = jest.fn(async () => true);
/**
 * Taken before any test changes it, so that `afterEach` can put it back.
 */
const usual = useCameraPermission.getMockImplementation();
afterEach(() => {
  requestPermission.mockClear();
  useCameraPermission.mockImplementation(usual);
  company.host.infrared.disconnect();
});
/**
 * Holds for later renders too, until `afterEach` restores the usual answer.
 */
const withoutPermission = () =>
  useCameraPermission.mockReturnValue({
    hasPermission: false,
    canRequestPermission: true,
    requestPermission,
  });

test('only who scans with the camera is asked for it', async () => {
  withoutPermission();
  company.host.infrared.connect();
  await openScreen(company, 'CodeScanner');
  await screen.findByText(t('instock_infrared_scanner_hint'));
  expect(requestPermission).not.toHaveBeenCalled();
  fireEvent.press(screen.getByLabelText('Scan with the camera'));
  expect(requestPermission).toHaveBeenCalledTimes(1);
  expect(screen.getByText(t('instock_authorize_camera'))).toBeTruthy();
  screen.unmount();
  // Forgets the press above, so that the check below counts just the second screen's requests.
  requestPermission.mockClear();

  // Where there is no camera there is nothing to allow.
  company.host.infrared.disconnect();
  // Applies to one call, so later tests find a camera again.
  getDefaultCameraDevice.mockResolvedValueOnce(undefined as never);
  await openScreen(company, 'CodeScanner');
  await screen.findByText(t('instock_no_camera_available'));
  expect(requestPermission).not.toHaveBeenCalled();
  expect(screen.queryByText(t('instock_authorize_camera'))).toBeNull();
});

test('another tab reads other codes, in the dark', async () => {
  await openScreen(company, 'CodeScanner', { factoryClassId: 3 });
  const camera = await screen.findByTestId('camera');
  await waitFor(() => expect(camera.props.isActive).toBe(true));
  expect(camera.props.barcodeFormats).toEqual(['qr-code']);
  // The camera reports its start through this callback; the torch button is disabled until then.
  await act(async () => camera.props.onStarted());
  fireEvent.press(screen.getByTestId('camera-torch-button'));
  await waitFor(() => expect(setTorchMode).toHaveBeenLastCalledWith('on'));
  fireEvent.press(screen.getByRole('tab', { name: t('Products') }));
  await waitFor(() => expect(setTorchMode).toHaveBeenLastCalledWith('off'));
  expect(screen.getByTestId('camera').props.barcodeFormats).toContain('ean-13');
  expect(screen.queryByLabelText('Open album')).toBeNull();
});

test('a scanner that another one has covered reads on, without the torch', async () => {
  const open = async () => {
    await openScreen(company, 'CodeScanner', { factoryClassId: 3 });
    // `screen` follows the latest render. Keeping it here lets the lower scanner be queried after
    // the upper one has been opened.
    const root = screen;
    await waitFor(() => expect(root.getByTestId('camera').props.isActive).toBe(true));
    return root;
  };
  const start = (root: typeof screen) => act(async () => root.getByTestId('camera').props.onStarted());
  const torch = (root: typeof screen) => root.getByTestId('camera-torch-button').props.accessibilityState;

  const below = await open();
  await start(below);
  fireEvent.press(below.getByTestId('camera-torch-button'));
  const above = await open();
  await start(above);
  // Off, although the torch of the scanner below was switched on.
  expect(torch(above)).toEqual({ checked: false, disabled: false });
  above.unmount();
  await waitFor(() => expect(below.getByTestId('camera').props.isActive).toBe(true));
  // The camera has to start anew before the torch can be used, and the torch does not come back on
  // by itself.
  expect(torch(below)).toEqual({ checked: false, disabled: true });
  await start(below);
  expect(torch(below)).toEqual({ checked: false, disabled: false });
  // A refused code is proof enough that the uncovered scanner reads again.
  await act(async () => below.getByTestId('camera').props.onBarcodeScanned([{ rawValue: 'A1' }]));
  await below.findByText(t('instock_scan_non_qx_sale_order'));
});
