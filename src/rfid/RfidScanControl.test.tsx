import { fireEvent, render, screen } from '@testing-library/react-native';
import { RfidDeductionToggle } from './RfidDeductionToggle';
import { RfidScanControl } from './RfidScanControl';

const press = (name: string) => fireEvent.press(screen.getByLabelText(name));

test('by itself the control goes on and off with each press', () => {
  const [onScanPress, onDeductionChange, onExceptionPress] = [jest.fn(), jest.fn(), jest.fn()];
  render(<RfidScanControl {...{ onScanPress, onDeductionChange, onExceptionPress }} exceptionCount={1} />);
  press(t('scan_rfid'));
  press(t('stop_scanning'));
  expect(onScanPress.mock.calls).toEqual([[true], [false]]);
  screen.getByLabelText(t('scan_rfid'));
  press('order-rfid-deduction');
  expect(screen.getByLabelText('order-rfid-deduction')).toBeChecked();
  expect(onDeductionChange).toHaveBeenCalledWith(true);
  press('order-rfid-exceptions');
  expect(onExceptionPress).toHaveBeenCalledTimes(1);
});

test('a screen that says whether it scans is believed', () => {
  const onScanPress = jest.fn();
  const control = (scanActive: boolean) => (
    <RfidScanControl {...{ scanActive, onScanPress }} showDeduction={false} compactHeight={56} />
  );
  render(control(false));
  press(t('scan_rfid'));
  expect(onScanPress).toHaveBeenCalledWith(true);
  screen.getByText(t('scan_rfid'));
  screen.rerender(control(true));
  screen.getByText(t('stop_scanning'));
  expect(screen.getByTestId('rfid-scan-control')).toHaveStyle({ height: 56 });
  expect(screen.queryByLabelText('order-rfid-deduction')).toBeNull();
  expect(screen.queryByLabelText('order-rfid-exceptions')).toBeNull();
});

test('the switch of a screen says what it is for', () => {
  render(<RfidDeductionToggle checked={true} />);
  screen.getByText(t('reduction'));
  screen.rerender(<RfidDeductionToggle checked={true} label="Only sold items" />);
  screen.getByText('Only sold items');
});
