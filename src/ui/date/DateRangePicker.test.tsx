/*
 * Checks that a wheel's turn arriving after the switch to the other side still changes the date
 * that wheel was drawn for. The picker is rendered open under fake timers, and the wheel's scroll
 * handlers are called directly.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { FlatList } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { installPlatformGlobals } from '#/bridge/platform';
import { ActualDimensionsProvider } from '../portal/ActualDimensions';
import { OverlayPortal } from '../portal/OverlayPortal';
import { DateRangePicker } from './DateRangePicker';

beforeAll(installPlatformGlobals);
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a wheel that still turns when the side is changed leaves the other date alone', async () => {
  const onConfirm = jest.fn();
  const nothing = () => {};
  render(
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
      <ActualDimensionsProvider>
        <OverlayPortal.Host>
          <DateRangePicker
            visible={true}
            initialStartDate={new Date(2026, 4, 10)}
            initialEndDate={new Date(2026, 4, 20)}
            onConfirm={onConfirm}
            onCancel={nothing}
            onClose={nothing}
          />
        </OverlayPortal.Host>
      </ActualDimensionsProvider>
    </SafeAreaInsetsContext>,
  );
  // Lets the opening run out, since the wheels are drawn only after it.
  await act(async () => jest.advanceTimersByTime(1000));
  // These props are taken once and stay those of the end date's wheel, even after the switch has
  // replaced it.
  const dayWheel = screen.UNSAFE_getAllByType(FlatList)[2]?.props;
  // Rows are 42 high and day 1 is at 0, so day 27 is at 26 * 42 = 1092.
  const turnTo = (day: number) =>
    act(async () => dayWheel?.onScroll({ nativeEvent: { contentOffset: { y: (day - 1) * 42 } } }));

  await act(async () => dayWheel?.onMomentumScrollBegin());
  await turnTo(24);
  fireEvent.press(screen.getByRole('button', { name: /^Start/ }));
  await turnTo(27);
  fireEvent.press(screen.getByText('Confirm'));
  // The late turn has moved the end to 27, while the start, by then the chosen side, is still 10.
  expect(onConfirm).toHaveBeenCalledWith({
    startDate: new Date(2026, 4, 10),
    endDate: new Date(2026, 4, 27),
  });
});
