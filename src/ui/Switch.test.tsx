/*
 * Presses a rendered switch to check who decides its state, and when a change that takes time is
 * told.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Switch } from './Switch';

const press = () => fireEvent.press(screen.getByRole('switch'));
const isOn = () => screen.getByRole('switch').props.accessibilityState.checked;

test('keeps its own state, or shows the owner’s', () => {
  const onChange = jest.fn();
  const { rerender } = render(<Switch defaultChecked={true} onChange={onChange} />);
  press();
  expect(isOn()).toBe(false);
  // The same switch now gets an owner: a press still reports `false`, but the shown state waits
  // for `checked`.
  rerender(<Switch checked={true} onChange={onChange} />);
  press();
  expect(isOn()).toBe(true);
  expect(onChange.mock.calls).toEqual([[false], [false]]);
});

test('takes no press until a slow change has settled, and then tells of it', async () => {
  // Each `onChange` call puts its own resolver here, so `settle` ends only the latest change.
  let settle = () => {};
  const onChange = jest.fn(() => new Promise<void>(resolve => (settle = resolve)));
  const onPress = jest.fn();
  render(<Switch onChange={onChange} onPress={onPress} />);
  press();
  press();
  expect(onChange).toHaveBeenCalledTimes(1);
  expect(onPress).not.toHaveBeenCalled();
  await act(async () => settle());
  expect(onPress).toHaveBeenCalledWith(true);
  press();
  expect(onChange).toHaveBeenLastCalledWith(false);
  // Ends the second change, so that no state is set after the test.
  await act(async () => settle());
});
