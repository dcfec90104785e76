/*
 * Presses keys in a field whose owner never takes the new text.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { View } from 'react-native';
import { PseudoNumericInput } from './PseudoNumericInput';

test('what the owner refused is not confirmed', async () => {
  // The keypad opens only once the field has a frame.
  jest
    .spyOn(View.prototype as never as { measure: (tell: (...frame: number[]) => void) => void }, 'measure')
    .mockImplementation(tell => tell(0, 0, 100, 36, 10, 300));
  const onConfirm = jest.fn();
  render(<PseudoNumericInput value="5" onChangeText={() => {}} onConfirm={onConfirm} />);
  fireEvent.press(screen.getByRole('button', { name: '5' }));
  // Measuring waits for an animation frame and opening for a promise, so both must pass before 7
  // is there to press.
  await act(async () => new Promise(requestAnimationFrame));
  await act(async () => {});
  fireEvent.press(screen.getByRole('button', { name: '7' }));
  // The second 7 leads to "57" again, so the field's own state doesn't change.
  fireEvent.press(screen.getByRole('button', { name: '7' }));
  fireEvent.press(screen.getByText('确定'));
  expect(onConfirm).toHaveBeenCalledWith('5');
});
