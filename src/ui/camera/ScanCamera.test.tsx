import { NavigationContext } from '@react-navigation/native';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { cameraLight, focusTo, getDefaultCameraDevice, setTorchMode } from '#standin/jest/camera';
import { PRODUCT_CODE_FORMATS } from './ScanCamera';
import { ScanView } from './ScanView';
import { TorchButton } from './TorchButton';
import { useScanCamera } from './useScanCamera';

const onScan = jest.fn();
/**
 * Its middle is 20 + 300 / 2 = 170 across and 100 + 118 / 2 = 159 down, the point that the focus
 * test expects.
 */
const frame = { left: 20, top: 100, width: 300, height: 118 };

function Scanner({ isPaused = false }) {
  const scanCamera = useScanCamera({ screenName: 'Scanner', frame, isPaused });
  return (
    <>
      <ScanView {...scanCamera.view} formats={PRODUCT_CODE_FORMATS} onScan={onScan} />
      <TorchButton {...scanCamera.torch} />
    </>
  );
}

/**
 * Looks the button up at each call, since a state kept from before a render would be stale.
 */
const torch = () => screen.getByTestId('camera-torch-button').props.accessibilityState;

beforeEach(() => {
  AppState.currentState = 'active';
  jest.useFakeTimers();
  jest.clearAllMocks();
});
afterEach(() => jest.useRealTimers());

async function openScanner() {
  render(<Scanner />);
  // Lets pending promises settle, so that the camera is on the screen before it is looked up.
  await act(async () => {});
  return screen.getByTestId('camera');
}

test('the first readable code counts, and the frame is focused soon after the start', async () => {
  const camera = await openScanner();
  // A picture without codes tells nothing, unlike one whose codes are all blank, which gives an
  // empty text.
  fireEvent(camera, 'barcodeScanned', []);
  expect(onScan).not.toHaveBeenCalled();
  // The blank first code is passed over, the second is trimmed, and the third no longer counts.
  fireEvent(camera, 'barcodeScanned', [{ rawValue: ' ' }, { displayValue: ' P26001 ' }, { rawValue: 'P2' }]);
  fireEvent(camera, 'barcodeScanned', [{ rawValue: ' ' }]);
  expect(onScan.mock.calls).toEqual([['P26001'], ['']]);
  await act(() => jest.advanceTimersByTimeAsync(400));
  expect(focusTo.mock.calls).toEqual([[{ x: 170, y: 159 }]]);
});

test('the torch waits for the camera, and goes off with it or when it fails', async () => {
  const camera = await openScanner();
  expect(torch()).toEqual({ checked: false, disabled: true });
  fireEvent(camera, 'started');
  fireEvent.press(screen.getByTestId('camera-torch-button'));
  expect(torch()).toEqual({ checked: true, disabled: false });
  expect(setTorchMode).toHaveBeenLastCalledWith('on');
  // Pausing switches the torch off, and the button stays disabled until the camera reports a new
  // start.
  screen.rerender(<Scanner isPaused={true} />);
  expect(torch()).toEqual({ checked: false, disabled: true });

  screen.rerender(<Scanner />);
  fireEvent(screen.getByTestId('camera'), 'started');
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  // Only the next call fails; the button must return to off yet remain usable, because the camera
  // still runs.
  setTorchMode.mockRejectedValueOnce(new Error('in use'));
  await act(async () => fireEvent.press(screen.getByTestId('camera-torch-button')));
  expect(torch()).toEqual({ checked: false, disabled: false });
  expect(warn).toHaveBeenCalledWith('[CameraTorch] set torch failed:', expect.anything());
});

test('the torch takes the place of a picture that the phone brightens itself', async () => {
  getDefaultCameraDevice.mockResolvedValueOnce({ hasTorch: true, supportsLowLightBoost: true });
  fireEvent(await openScanner(), 'started');
  const press = () => fireEvent.press(screen.getByTestId('camera-torch-button'));
  await act(async () => press());
  // Brightening has to be off before the torch goes on, so the light is read after the promises
  // settle.
  expect([torch().checked, cameraLight()]).toEqual([true, 'torch']);
  // Out and on again, before the phone has brightened the picture.
  press();
  // This press overtakes the one before it, whose last step, brightening the picture again, must
  // then be left out.
  press();
  await act(async () => {});
  expect([torch().checked, cameraLight()]).toEqual([true, 'torch']);
  await act(async () => press());
  expect([torch().checked, cameraLight()]).toEqual([false, 'brightened']);
});

test('the camera is given up while its screen is covered', async () => {
  // A navigation object that says its screen isn't in front and never reports a change.
  const covered = { isFocused: () => false, addListener: () => () => {} };
  render(
    <NavigationContext value={covered as never}>
      <Scanner />
    </NavigationContext>,
  );
  await act(async () => {});
  expect(screen.queryByTestId('camera')).toBeNull();
});
