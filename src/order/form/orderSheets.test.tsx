/*
 * Renders the order's sheets and dialogs and moves fake time forward to look at them during and
 * after their animations. The first group checks what a reader inside `OrderBottomSheetScope`
 * learns while sheets open, overlap and close. The other tests follow the text of a remark popup
 * through closing and confirming, and a press beside a dialog while the keyboard is open.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Keyboard, Modal } from 'react-native';
import { Text } from '#/ui/Text';
import { TestScreen } from '#standin/jest/TestScreen';
import { BottomTextInputPopup } from './BottomTextInputPopup';
import {
  OrderBottomSheetScope,
  useOrderBottomSheetVisible,
  useReportOrderBottomSheet,
} from './OrderBottomSheetScope';
import { OrderPopup } from './OrderPopup';
import { OrderSingleActionDialog } from './OrderSingleActionDialog';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/**
 * The async `act` lets the updates that the timers set off settle before the next expectation.
 */
const wait = (time: number) => act(async () => jest.advanceTimersByTime(time));
/**
 * Finds the text even where the testing library counts it as hidden from accessibility.
 */
const pressed = (text: string) => fireEvent.press(screen.getByText(text, { includeHiddenElements: true }));

/**
 * Reads the scope as a screen's own button could, and shows the answer as a word that `state`
 * looks for.
 */
function SaveAction() {
  return <Text>{useOrderBottomSheetVisible() ? 'covered' : 'free'}</Text>;
}
/**
 * Reports a sheet without drawing one, which tests the hook apart from `OrderPopup`.
 */
function OwnSheet({ isOpen }: { isOpen: boolean }) {
  useReportOrderBottomSheet(isOpen);
  return null;
}

describe('an order’s screen knows its open sheets', () => {
  // The last popup is open throughout but stands outside the scope, so "free" can only appear if
  // it isn't counted.
  const order = (sheets: { first?: boolean; second?: boolean; centre?: boolean; own?: boolean }) => (
    <TestScreen>
      <OrderBottomSheetScope>
        <SaveAction />
        <OwnSheet isOpen={sheets.own ?? false} />
        <OrderPopup visible={sheets.first ?? false} onClose={jest.fn()} popupStyle={{ height: 100 }} />
        <OrderPopup visible={sheets.second ?? false} onClose={jest.fn()} popupStyle={{ height: 100 }} />
        <OrderPopup visible={sheets.centre ?? false} onClose={jest.fn()} position="center" />
      </OrderBottomSheetScope>
      <OrderPopup visible={true} onClose={jest.fn()} />
    </TestScreen>
  );
  const state = () => screen.getByText(/covered|free/).props.children;

  test('until the last of them has fully closed', async () => {
    // A popup in the centre doesn't count as a bottom sheet, even when fully open.
    const { rerender } = render(order({ centre: true }));
    await wait(1000);
    expect(state()).toBe('free');
    rerender(order({ first: true, second: true }));
    expect(state()).toBe('covered');
    await wait(1000);
    // Only one of the two sheets closes; the other must keep the state at "covered".
    rerender(order({ second: true }));
    await wait(1000);
    expect(state()).toBe('covered');
    rerender(order({}));
    // After 100 ms the sheet is still on its way out and must count as open.
    await wait(100);
    expect(state()).toBe('covered');
    await wait(1000);
    expect(state()).toBe('free');
    // The hook's report takes effect at once in both directions, as no animation of a popup is
    // involved.
    rerender(order({ own: true }));
    expect(state()).toBe('covered');
    rerender(order({ own: false }));
    expect(state()).toBe('free');
  });
});

test('a remark starts from its value each time, and is handed over only when confirmed', async () => {
  // Both callbacks write to one list, so their order is checked too.
  const told: string[] = [];
  const sheet = (visible: boolean, value = 'old') => (
    <TestScreen>
      <BottomTextInputPopup
        visible={visible}
        title="Remarks"
        value={value}
        onClose={() => told.push('closed')}
        onConfirm={text => told.push(text)}
      />
    </TestScreen>
  );
  const { rerender } = render(sheet(true));
  await wait(500);
  const input = () => screen.getByLabelText('Remarks', { includeHiddenElements: true });
  // Never confirmed, so this text must be gone when the popup opens again.
  fireEvent.changeText(input(), 'abandoned');
  pressed('Close');
  rerender(sheet(false));
  // Opened again before it has left the screen.
  await wait(50);
  rerender(sheet(true));
  await wait(500);
  expect(input().props.value).toBe('old');
  // A new `value` also reaches the field while the popup is open.
  rerender(sheet(true, 'new'));
  expect(input().props.value).toBe('new');
  fireEvent.changeText(input(), 'typed');
  pressed('Confirm');
  // Closing hands over no text; confirming hands it over first and closes afterwards.
  expect(told).toEqual(['closed', 'typed', 'closed']);
});

test('a press beside a dialog closes the keyboard first', () => {
  const onRequestClose = jest.fn();
  const dismiss = jest.spyOn(Keyboard, 'dismiss');
  // True for one call only: the first press meets an open keyboard, the second doesn't.
  const isVisible = jest.spyOn(Keyboard, 'isVisible').mockReturnValueOnce(true);
  render(
    <OrderSingleActionDialog
      visible={true}
      dismissAccessibilityLabel="Beside"
      dismissKeyboardOnBackdropPress={true}
      onRequestClose={onRequestClose}
      onConfirm={jest.fn()}
    />,
  );
  const pressBeside = () => fireEvent.press(screen.getByLabelText('Beside', { includeHiddenElements: true }));
  pressBeside();
  expect([dismiss.mock.calls.length, onRequestClose.mock.calls.length]).toEqual([1, 0]);
  pressBeside();
  // The system's own request to close, such as Android's back button, makes the second call.
  fireEvent(screen.UNSAFE_getByType(Modal), 'requestClose');
  expect(onRequestClose).toHaveBeenCalledTimes(2);
  isVisible.mockRestore();
});
