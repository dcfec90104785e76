/*
 * Drives the picker sheet through its labels and texts and checks what reaches its callbacks.
 * `open` renders it for the first time; a later `rerender` gives new props to the same sheet,
 * which thereby keeps its state. Each call of `sheet` starts from the shared props again, so a
 * change that is to last has to be repeated. The mocks are shared by the tests and reset before
 * each one.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { TestScreen } from '#standin/jest/TestScreen';
import { ColorSizePickerSheet, type ColorSizePickerSheetProps } from './ColorSizePickerSheet';

const calls = {
  onConfirm: jest.fn(),
  onRequestClose: jest.fn(),
  onCreatePress: jest.fn(),
  onMoveSelectedToGroup: jest.fn(),
  onManageGroupsValidationError: jest.fn(),
};
/**
 * Sand plays the deleted option, which the test about new options relies on.
 */
const colorItems = [
  { id: '1', name: 'Red', groupName: 'Bright' },
  { id: '2', name: 'Dark Blue' },
  { id: '3', name: 'Sand', toHide: '2' },
];
const props = { visible: true, colorItems, selectedColorIds: ['1'], originalColorIds: ['1'], ...calls };
const sheet = (changes: Partial<ColorSizePickerSheetProps> = {}) => (
  <GestureHandlerRootView>
    <TestScreen>
      <ColorSizePickerSheet {...props} {...changes} />
    </TestScreen>
  </GestureHandlerRootView>
);

/**
 * An empty async `act` lets waiting promise callbacks run and their state changes reach the
 * screen.
 */
const settle = () => act(async () => {});
const colors = () => within(screen.getByLabelText('color-size-kind-color'));
async function press(label: string) {
  // Buttons such as confirm lie outside the colour part, so the whole screen is searched first and
  // the colour part only if nothing is found.
  fireEvent.press(screen.queryByLabelText(label) ?? colors().getByLabelText(label));
  await settle();
}
const search = (text: string) => fireEvent.changeText(colors().getByPlaceholderText(t('Colour')), text);
const isTicked = (name: string) => colors().getByLabelText(name).props.accessibilityState.checked;

beforeEach(() => {
  // Resetting also drops the implementations, not just the recorded calls, so the promise held
  // back in the first test does not leak into the next ones.
  for (const call of Object.values(calls)) call.mockReset();
});

async function open(changes?: Partial<ColorSizePickerSheetProps>) {
  render(sheet(changes));
  await settle();
}

// Red starts out ticked. Pressing both names leaves only Dark Blue, so Red's id has to turn up
// among the removed ones.
test('hands back what was ticked and what changed, once, and closes when that has succeeded', async () => {
  await open();
  await press('Dark Blue');
  await press('Red');
  calls.onConfirm.mockRejectedValueOnce(new Error('No connection'));
  await press('color-size-picker-confirm');
  expect(calls.onRequestClose).not.toHaveBeenCalled();

  // Filled in once the promise is made, so that the test decides when the request succeeds. Until
  // then a second confirm and a close must have no effect: the two calls counted below are the
  // rejected one and this one.
  let succeed = () => {};
  calls.onConfirm.mockImplementation(
    () =>
      new Promise<void>(resolve => {
        succeed = resolve;
      }),
  );
  await press('color-size-picker-confirm');
  await press('color-size-picker-confirm');
  await press('color-size-picker-close');
  expect(calls.onRequestClose).not.toHaveBeenCalled();
  await act(async () => succeed());
  expect(calls.onConfirm).toHaveBeenCalledTimes(2);
  expect(calls.onRequestClose).toHaveBeenCalledTimes(1);
  expect(calls.onConfirm).toHaveBeenLastCalledWith({
    colors: [colorItems[1]],
    sizes: [],
    changeSet: expect.objectContaining({ colors: [colorItems[1]], removeColorIds: ['1'], removeSizeIds: [] }),
  });
});

// "dark blue" differs from an existing name only in its capitals, so adding it ticks that option
// and creates nothing. Petrol never enters `colorItems` here, so its tick and its name have to
// come from the sheet's own memory of what was created.
test('a new option keeps its name, also while the list has yet to learn of it', async () => {
  await open();
  search('dark blue');
  await press('color-size-add-color');
  expect(calls.onCreatePress).not.toHaveBeenCalled();
  expect(isTicked('Dark Blue')).toBe(true);

  const petrol = { id: '9', name: 'Petrol' };
  calls.onCreatePress.mockResolvedValue(petrol);
  search('Petrol');
  await press('color-size-add-color');
  expect(calls.onCreatePress).toHaveBeenCalledWith('color', 'Petrol');
  expect(isTicked('Petrol')).toBe(true);
  await press('color-size-picker-confirm');
  expect(calls.onConfirm.mock.lastCall[0].colors).toContainEqual(petrol);
  // A deleted one of that name is no reason not to ask.
  search('SAND');
  await press('color-size-add-color');
  expect(calls.onCreatePress).toHaveBeenLastCalledWith('color', 'SAND');
});

// Without a tick the first press gives only a message. The loop's first round fails, so the tick
// must still be there when the second begins, and both calls carry the same id. The second round
// succeeds, passes the unclassified group as an empty name and takes the tick away.
test('the ticked options move into a group, and those ticked only for that are free again', async () => {
  await open({ selectedColorIds: [], originalColorIds: [] });
  await press('color-size-grouping-color');
  expect(calls.onManageGroupsValidationError).toHaveBeenLastCalledWith(t('check_color_first'));
  await press('Dark Blue');
  calls.onMoveSelectedToGroup.mockRejectedValueOnce(new Error('No connection'));
  for (const group of ['Bright', t('unclassified')]) {
    expect(isTicked('Dark Blue')).toBe(true);
    await press('color-size-grouping-color');
    await press(`color-size-group-${group}`);
  }
  expect(calls.onManageGroupsValidationError).toHaveBeenLastCalledWith('No connection');
  expect(calls.onMoveSelectedToGroup.mock.calls).toEqual([
    ['color', 'Bright', ['2']],
    ['color', '', ['2']],
  ]);
  expect(isTicked('Dark Blue')).toBe(false);
});

// The first rerender ends the loading and brings id 2 with it, which is still taken over. The
// second one brings id 1 too late, so Dark Blue stays ticked and Red does not.
test('takes over what is ticked until the first load has ended, and nothing after it', async () => {
  await open({ initialLoading: true, selectedColorIds: [] });
  screen.rerender(sheet({ selectedColorIds: ['2'] }));
  await settle();
  screen.rerender(sheet({ selectedColorIds: ['1'] }));
  await settle();
  expect([isTicked('Red'), isTicked('Dark Blue')]).toEqual([false, true]);
});

// The early confirm must do nothing, which is checked only after the ticks have come. Red is then
// both ticked and original, so the change set is empty although a colour is selected.
test('without its ticks nothing can be confirmed; when they come the user stays where they are', async () => {
  const sizeItems = [{ id: '5', name: 'XL' }];
  await open({ lacksTicks: true, selectedColorIds: undefined, originalColorIds: undefined, sizeItems });
  await press('color-size-picker-confirm');
  await press('color-size-tab-size');
  screen.rerender(sheet({ sizeItems }));
  await settle();
  expect(screen.getByLabelText('color-size-tab-size').props.accessibilityState.selected).toBe(true);
  await press('color-size-tab-color');
  expect(isTicked('Red')).toBe(true);
  expect(calls.onConfirm).not.toHaveBeenCalled();
  await press('color-size-picker-confirm');
  expect(calls.onConfirm.mock.lastCall[0].changeSet).toMatchObject({ colors: [], removeColorIds: [] });
});

// The option is known twice, from being created here and from the list. Asking for the deletion
// does not untick it, because the owner still lists it. Once the list comes without it, the sheet
// must not bring it back from its own memory, and only Red is confirmed.
test('a deleted option goes with its tick, also one that was just made here', async () => {
  const petrol = { id: '9', name: 'Petrol' };
  const onDeleteOption = jest.fn();
  await open({ onDeleteOption });
  calls.onCreatePress.mockResolvedValue(petrol);
  search('Petrol');
  await press('color-size-add-color');
  screen.rerender(sheet({ onDeleteOption, colorItems: [...colorItems, petrol] }));
  fireEvent(colors().getByLabelText('Petrol'), 'startShouldSetResponderCapture');
  await act(async () => fireEvent.press(colors().getByText(t('delete'))));
  expect(onDeleteOption).toHaveBeenCalledWith('color', '9');
  expect(isTicked('Petrol')).toBe(true);

  screen.rerender(sheet({ onDeleteOption }));
  expect(colors().queryByLabelText('Petrol')).toBeNull();
  await press('color-size-picker-confirm');
  expect(calls.onConfirm.mock.lastCall[0].colors).toEqual([colorItems[0]]);
});
