/*
 * The start value arrives as about 5.55e-17, is written out in plain decimals and rounds to "0" at
 * two places.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { NumberPadPanel } from './NumberPadPanel';

test('what floating-point sums leave over is confirmed as zero', () => {
  const onConfirm = jest.fn();
  render(<NumberPadPanel value={String(0.1 + 0.2 - 0.3)} onChangeText={() => {}} onConfirm={onConfirm} />);
  fireEvent.press(screen.getByLabelText('number-pad-key-ok'));
  expect(onConfirm).toHaveBeenCalledWith('0');
});
