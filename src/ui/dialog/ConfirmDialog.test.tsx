import { fireEvent, render, screen } from '@testing-library/react-native';
import { Modal } from 'react-native';
import { ConfirmDialog } from './ConfirmDialog';

const owner = { onCancel: jest.fn(), onConfirm: jest.fn() };

test.each([
  { cancelText: undefined, buttons: ['OK'] },
  { cancelText: '', buttons: ['', 'OK'] },
  { cancelText: 'Cancel', buttons: ['Cancel', 'OK'] },
])('with the cancel text $cancelText it has the buttons $buttons', ({ cancelText, buttons }) => {
  render(
    <ConfirmDialog visible={true} message="Delete?" cancelText={cancelText} confirmText="OK" {...owner} />,
  );
  expect(screen.getAllByRole('button').map(button => button.props.accessibilityLabel)).toEqual(buttons);
});

test('the back button cancels, and the owner closes', () => {
  const dialog = { message: 'Delete?', cancelText: 'Cancel', confirmText: 'OK', ...owner };
  const { rerender } = render(<ConfirmDialog visible={true} {...dialog} />);
  fireEvent(screen.UNSAFE_getByType(Modal), 'requestClose');
  expect(owner.onCancel).toHaveBeenCalledTimes(1);
  fireEvent.press(screen.getByText('OK'));
  expect(owner.onConfirm).toHaveBeenCalledTimes(1);
  expect(screen.getByText('Delete?')).toBeTruthy();
  rerender(<ConfirmDialog visible={false} {...dialog} />);
  expect(screen.toJSON()).toBeNull();
});
