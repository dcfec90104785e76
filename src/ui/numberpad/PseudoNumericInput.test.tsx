import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { View } from 'react-native';
import { PseudoNumericInput } from './PseudoNumericInput';

test('what the owner refused is not confirmed', async () => {
  jest
    .spyOn(
      View.prototype as never as { measureInWindow: (tell: (...frame: number[]) => void) => void },
      'measureInWindow',
    )
    .mockImplementation(tell => tell(10, 300, 100, 36));
  const onConfirm = jest.fn();
  render(<PseudoNumericInput value="5" onChangeText={() => {}} onConfirm={onConfirm} />);
  fireEvent.press(screen.getByRole('button', { name: '5' }));
  await act(async () => new Promise(requestAnimationFrame));
  await act(async () => {});
  fireEvent.press(screen.getByRole('button', { name: '7' }));
  fireEvent.press(screen.getByRole('button', { name: '7' }));
  fireEvent.press(screen.getByText('确定'));
  expect(onConfirm).toHaveBeenCalledWith('5');
});
