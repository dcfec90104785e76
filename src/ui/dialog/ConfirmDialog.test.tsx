/*
 * Renders the dialog under given safe-area insets and checks which buttons it draws for an absent,
 * an empty and a real cancel text, that its answers only call the owner, and how much room a long
 * message leaves at the edges. The two mocks are created once for the whole module, so a second
 * test that counts calls would have to clear them first.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { Modal } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { ConfirmDialog } from './ConfirmDialog';

const owner = { onCancel: jest.fn(), onConfirm: jest.fn() };

/** On a phone whose navigation bar has this height. */
const withBar = (bottom: number) => ({
  wrapper: ({ children }: { children: ReactNode }) => (
    <SafeAreaInsetsContext value={{ top: 24, right: 0, bottom, left: 0 }}>{children}</SafeAreaInsetsContext>
  ),
});

test.each([
  { cancelText: undefined, buttons: ['OK'] },
  { cancelText: '', buttons: ['', 'OK'] },
  { cancelText: 'Cancel', buttons: ['Cancel', 'OK'] },
])('with the cancel text $cancelText it has the buttons $buttons', ({ cancelText, buttons }) => {
  render(
    <ConfirmDialog visible={true} message="Delete?" cancelText={cancelText} confirmText="OK" {...owner} />,
    withBar(0),
  );
  // An empty cancel text still yields a button, with an empty label; only the undefined one
  // removes it.
  expect(screen.getAllByRole('button').map(button => button.props.accessibilityLabel)).toEqual(buttons);
});

test('the back button cancels, and the owner closes', () => {
  const dialog = { message: 'Delete?', cancelText: 'Cancel', confirmText: 'OK', ...owner };
  const { rerender } = render(<ConfirmDialog visible={true} {...dialog} />, withBar(0));
  fireEvent(screen.UNSAFE_getByType(Modal), 'requestClose');
  expect(owner.onCancel).toHaveBeenCalledTimes(1);
  fireEvent.press(screen.getByText('OK'));
  expect(owner.onConfirm).toHaveBeenCalledTimes(1);
  // Both callbacks have run and the message is still there: only visible={false} takes it away.
  expect(screen.getByText('Delete?')).toBeTruthy();
  rerender(<ConfirmDialog visible={false} {...dialog} />);
  expect(screen.toJSON()).toBeNull();
});

test.each([
  [16, 24],
  [48, 48],
])('above a navigation bar of %d, a long message leaves %d free', (bar, free) => {
  render(
    <ConfirmDialog visible={true} message="Refused" confirmText="OK" autoHeight={true} {...owner} />,
    withBar(bar),
  );
  // The second style is the padding: a bar of 16 gives max(24, 16) = 24, a bar of 48 gives 48.
  expect(screen.toJSON()).toMatchObject({
    children: [{ props: { style: [{}, { paddingVertical: free }] } }],
  });
});
