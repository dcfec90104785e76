/*
 * Drives both carton dialogs as a user would: it types and presses by accessibility label, then
 * looks at the toast or at what `onConfirm` got. The first group covers a new carton, with its
 * refusals, its kept input and the keyboard; the second covers splitting one. The two callbacks
 * are shared by the tests, and `onConfirm` is reset before each.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';
import { useAppStore } from '#/store/useAppStore';
import { TestScreen } from '#standin/jest/TestScreen';
import { OrderCartonSpecificationDialog } from './OrderCartonSpecificationDialog';
import { OrderCartonSplitDialog } from './OrderCartonSplitDialog';

const onConfirm = jest.fn();
const onRequestClose = jest.fn();
const input = (label: string) => screen.getByLabelText(label);
const type = (label: string, text: string) => fireEvent.changeText(input(label), text);
const press = (label: string) => fireEvent.press(input(label));
/**
 * Read from the app's store, where the dialogs leave their messages.
 */
const message = () => useAppStore.getState().ui.toast?.message;
// The refused cases expect no call at all, which calls from an earlier test would spoil.
beforeEach(() => onConfirm.mockReset());

describe('a new carton', () => {
  const colors = [
    { id: '1', name: 'Red' },
    { id: '2', name: 'Blue' },
  ];
  // One decimal for the pieces and none for the cartons; the cases below lean on these limits.
  const dialog = (props = {}) => (
    <OrderCartonSpecificationDialog
      visible={true}
      showColor={true}
      showSize={false}
      colorOptions={colors}
      sizeOptions={[]}
      capabilityDecimalPlaces={1}
      quantityDecimalPlaces={0}
      onRequestClose={onRequestClose}
      onConfirm={onConfirm}
      {...props}
    />
  );

  // Each case breaks another rule: an empty text, a zero, leading zeros, two decimals where one is
  // allowed, and 0.5 × 3 = 1.5 pieces.
  test.each([
    ['', '3', "Per carton: This can't be empty"],
    ['0', '3', 'This number of cartons makes no whole pieces'],
    ['007', '3', 'This number has too many digits'],
    ['1.25', '4', 'This number has too many digits'],
    ['0.5', '3', 'This number of cartons makes no whole pieces'],
  ])('of %j pieces, %s times, is refused', (capability, quantity, text) => {
    render(dialog(), { wrapper: TestScreen });
    type('carton-spec-capability-input', capability);
    type('carton-spec-quantity-input', quantity);
    press('carton-spec-confirm');
    expect(message()).toBe(text);
    expect(onConfirm).not.toHaveBeenCalled();
  });

  test('keeps what was typed until the cart takes it, whatever is read anew meanwhile', () => {
    const { rerender } = render(dialog(), { wrapper: TestScreen });
    press('carton-spec-color-selector');
    press('carton-spec-color-option-2');
    // The comma is taken as a decimal point, so the confirmed capability is 2.5.
    type('carton-spec-capability-input', '2,5');
    type('carton-spec-quantity-input', '4');
    // Cartons have no decimals here: the text is refused and the 4 typed before it stays.
    type('carton-spec-quantity-input', '4.5');
    // A new array with the same colours must not clear the form.
    rerender(dialog({ colorOptions: [...colors] }));
    // Answers one confirm with a failure; the dialog then has to show the message and keep its
    // input.
    onConfirm.mockReturnValueOnce('duplicate');
    press('carton-spec-confirm');
    const color = { colorId: '2', colorName: 'Blue', sizeId: '', sizeName: '' };
    expect(onConfirm).toHaveBeenCalledWith({ ...color, capability: 2.5, quantity: 4 });
    expect(message()).toBe('The product is packed like this already');
    expect(input('carton-spec-capability-input').props.value).toBe('2.5');
    // Now the colours really differ, and the form starts afresh although Blue is still among them.
    rerender(dialog({ colorOptions: colors.slice(1) }));
    expect(input('carton-spec-capability-input').props.value).toBe('');
  });

  test('lists its colours once the keyboard has gone, which would cover the last ones', async () => {
    render(dialog(), { wrapper: TestScreen });
    const keyboard = { endCoordinates: { height: 260, screenY: 380 } };
    // React Native's keyboard events arrive through this emitter, so sending them by hand stands
    // in for a real keyboard.
    act(() => void DeviceEventEmitter.emit('keyboardDidShow', keyboard));
    press('carton-spec-color-selector');
    expect(screen.queryByLabelText('carton-spec-color-option-2')).toBeNull();
    act(() => void DeviceEventEmitter.emit('keyboardDidHide', keyboard));
    // Waits for the list, which need not be there at once after the keyboard has gone.
    expect(await screen.findByLabelText('carton-spec-color-option-2')).toBeTruthy();
  });
});

describe('a split carton', () => {
  // Typed decimals are cut, not rounded: "4.5" without decimals is 4 and leaves 10 - 4 = 6, and
  // "0,55" with one is 0.5 and leaves 1.5 - 0.5 = 1. A part as large as the whole, or of 0, is
  // refused.
  test.each([
    [10, 0, '4', '6', 4],
    [10, 0, '4.5', '6', 4],
    [1.5, 1, '0,55', '1', 0.5],
    [10, 0, '10', 'It has to be less than the whole carton', undefined],
    [10, 0, '0', 'Enter the pieces of one carton', undefined],
  ])('of %s pieces with %d decimals, %s of them: %s', (whole, decimalPlaces, typed, shown, part) => {
    const dialog = { visible: true, parentCapability: whole, decimalPlaces, onRequestClose, onConfirm };
    render(<OrderCartonSplitDialog {...dialog} />, { wrapper: TestScreen });
    type('carton-split-capability-input', typed);
    // The other part is on screen before anything is confirmed; a refusal shows up in the toast
    // after the press.
    if (part !== undefined) expect(screen.getByText(shown)).toBeTruthy();
    press('Confirm');
    if (part === undefined) expect(message()).toBe(shown);
    else expect(onConfirm).toHaveBeenCalledWith(part);
  });
});
