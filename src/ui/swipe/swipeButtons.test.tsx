/*
 * Checks that swipe buttons ignore presses while their action is pending and report back once it
 * ends. `slowAction` supplies an action whose promise stays open until the test settles or rejects
 * it, so the busy time can be inspected at leisure. The list button is also moved to another row
 * midway, to see that busyness belongs to the row and not to the mounted view.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { makeMutable } from 'react-native-reanimated';
import { ListSwipeActionButtonView } from './ListSwipeActionButtonView';
import { SwipeActionButtonView } from './SwipeActionButtonView';

const press = () => fireEvent.press(screen.getByRole('button', { name: 'Delete' }));

function slowAction() {
  // Each call of `onPress` replaces `end`, so `settle` and `fail` act on the latest call and do
  // nothing before the first.
  let end = { settle: () => {}, fail: () => {} };
  const onPress = jest.fn(
    () =>
      new Promise<void>((resolve, reject) => (end = { settle: resolve, fail: () => reject(new Error()) })),
  );
  return { onPress, settle: () => act(async () => end.settle()), fail: () => act(async () => end.fail()) };
}

test('a list button runs its action once at a time, and its row closes whatever came of it', async () => {
  const { onPress, fail } = slowAction();
  const onDone = jest.fn();
  render(<ListSwipeActionButtonView rowId="1" button={{ text: 'Delete', onPress }} onDone={onDone} />);
  press();
  press();
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(onDone).not.toHaveBeenCalled();
  // Rejecting must still call `onDone`, and the press after it shows that the button is free
  // again.
  await fail();
  expect(onDone).toHaveBeenCalledTimes(1);
  press();
  expect(onPress).toHaveBeenCalledTimes(2);
});

test('a list button given to another row is free there', async () => {
  const { onPress, settle } = slowAction();
  const { rerender } = render(<ListSwipeActionButtonView rowId="1" button={{ text: 'Delete', onPress }} />);
  press();
  const other = slowAction();
  const button = { text: 'Delete', onPress: other.onPress };
  rerender(<ListSwipeActionButtonView rowId="2" button={button} />);
  press();
  expect(other.onPress).toHaveBeenCalledTimes(1);
  // This ends the first row's action while the second row's is still pending, so a late finish
  // must not free the button for row 2.
  await settle();
  // Still busy for its present row.
  press();
  expect(other.onPress).toHaveBeenCalledTimes(1);
});

test('a button of a single row runs its action once at a time, and then lets the row close', async () => {
  const { onPress, settle } = slowAction();
  const onDone = jest.fn();
  const button = { text: 'Delete', onPress };
  // Progress 1 stands for a fully opened row.
  const progress = makeMutable(1);
  render(
    <SwipeActionButtonView side="right" button={button} paneWidth={90} progress={progress} onDone={onDone} />,
  );
  press();
  press();
  expect(onPress).toHaveBeenCalledTimes(1);
  await settle();
  expect(onDone).toHaveBeenCalledTimes(1);
});
