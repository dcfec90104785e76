/*
 * Drives the colour and size editor and the group sheet as a user would, by typing and pressing,
 * and checks what they hand to their callbacks. The callbacks are mocks whose promises a test can
 * hold open or reject, which shows how the dialogs behave while a save is running and after it
 * failed. The last tests call the row helpers and the blur hook directly.
 */
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react-native';
import { Alert, type AlertButton } from 'react-native';
import { TestScreen } from '#standin/jest/TestScreen';
import { ColorSizeEditorDialog } from './ColorSizeEditorDialog';
import { ColorSizeManageGroupsDialog } from './ColorSizeManageGroupsDialog';
import { groupRenames, groupRows } from './groupRows';
import type { ColorSizeKind, ColorSizeOption } from './productTypes';
import { useBlurInputWhenInactive } from './useBlurInputWhenInactive';

/**
 * An empty async `act` lets pending promises and the state updates that follow them finish before
 * the next check.
 */
const settle = () => act(async () => {});
const press = async (text: string) => {
  fireEvent.press(screen.getByText(text));
  await settle();
};

describe('the editor', () => {
  const onSave = jest.fn();
  function edit(kind: ColorSizeKind, option: Partial<ColorSizeOption>, showCode = false) {
    const editor = { visible: true, kind, option, showCode, groups: ['Cab', 'A B C', 'Old', ''] };
    render(<ColorSizeEditorDialog {...editor} onSave={onSave} onRequestClose={jest.fn()} />, {
      wrapper: TestScreen,
    });
  }
  const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
  // A reset also drops the implementation, so the promise one test leaves open doesn't reach the
  // next.
  beforeEach(() => onSave.mockReset());

  test('asks for number and name before it saves', async () => {
    // A blank name counts as none. Number and name are both missing here, and the number is named
    // first.
    edit('color', { name: ' ' }, true);
    await press(t('Preservation'));
    expect(screen.getByRole('alert')).toHaveTextContent(`${t('number')}: ${t('Can not be empty')}`);
    type(t('number'), ' 12 ');
    await press(t('Preservation'));
    expect(screen.getByRole('alert')).toHaveTextContent(`${t('Colour')}: ${t('Can not be empty')}`);
    expect(onSave).not.toHaveBeenCalled();
    type(t('Colour'), ' Petrol ');
    await press(t('Preservation'));
    expect(onSave).toHaveBeenCalledWith({ kind: 'color', name: 'Petrol', code: '12', groupName: '' });
  });

  test('keeps of a size what the user leaves alone', async () => {
    edit('size', { id: '3', name: 'M', code: 'S3', groupName: 'EU', lockVersion: '4' });
    await press(t('Preservation'));
    // The code 'S3' is absent because the editor was opened without the number field. A size that
    // says nothing about being the default is saved with '2', and with '1' once yes is pressed.
    const kept = { id: '3', kind: 'size', name: 'M', groupName: 'EU', lockVersion: '4' };
    expect(onSave).toHaveBeenCalledWith({ ...kept, isDefault: '2' });
    await press(t('yes'));
    await press(t('Preservation'));
    expect(onSave).toHaveBeenLastCalledWith({ ...kept, isDefault: '1' });
  });

  test('saves once for two quick taps, and can save again after a failure', async () => {
    edit('color', { name: 'Petrol' });
    // Replaced as soon as `onSave` runs, so that the test decides when the save fails.
    let fail = (_error: Error) => {};
    onSave.mockImplementation(
      () =>
        new Promise((_resolve, reject) => {
          fail = reject;
        }),
    );
    await press(t('Preservation'));
    // The first save is still open at this point, so the second tap must be ignored.
    await press(t('Preservation'));
    expect(onSave).toHaveBeenCalledTimes(1);
    await act(async () => fail(new Error('No connection')));
    expect(screen.getByRole('alert')).toHaveTextContent('No connection');
    await press(t('Preservation'));
    expect(onSave).toHaveBeenCalledTimes(2);
  });
});

describe('the groups', () => {
  // The name for unclassified and the blank one are no real groups; the sheet has to leave both
  // out.
  const groups = ['Red', t('unclassified'), 'Blue', ' '].map(name => ({ name }));
  const calls = {
    onConfirm: jest.fn(),
    onDeleteGroup: jest.fn(),
    onRequestClose: jest.fn(),
    onValidationError: jest.fn(),
  };
  const sheet = (shown = groups) => <ColorSizeManageGroupsDialog visible={true} groups={shown} {...calls} />;
  // The pattern wants at least one character, which keeps the empty field for a new group out of
  // the list.
  const shownNames = () => screen.getAllByDisplayValue(/./).map(({ props }) => props.value);
  const rename = (name: string, next: string) => fireEvent.changeText(screen.getByDisplayValue(name), next);

  async function addGroup(name: string) {
    fireEvent.changeText(screen.getByPlaceholderText(t('grouping')), name);
    fireEvent.press(screen.getByLabelText(t('add')));
    await settle();
  }
  // Deleting asks through a native alert. The mock shows nothing, so the second button, which
  // confirms, is pressed by hand. The buttons are read before `mockRestore`, which clears the
  // recorded calls.
  async function remove(name: string) {
    const alert = jest.spyOn(Alert, 'alert').mockImplementation();
    fireEvent.press(screen.getByLabelText(`${t('delete')} ${name}`));
    const buttons = alert.mock.lastCall?.[2] as AlertButton[];
    alert.mockRestore();
    await act(async () => buttons[1]?.onPress?.());
  }
  beforeEach(async () => {
    for (const call of Object.values(calls)) call.mockReset();
    render(sheet(), { wrapper: TestScreen });
    await settle();
  });

  test('are renamed and added together', async () => {
    expect(shownNames()).toEqual(['Red', 'Blue']);
    // Blanks and case don't tell names apart: ' re d ' is Red again and is refused at once.
    await addGroup(' re d ');
    expect(calls.onValidationError).toHaveBeenLastCalledWith(t('group_name_repeated'));
    await addGroup('Green');
    rename('Red', 'RED ');
    // This clashes with the Green just added, but is reported on confirming. With the refused ' re
    // d ' that makes two errors.
    rename('Blue', 'green');
    await press(t('Confirm'));
    expect(calls.onValidationError).toHaveBeenCalledTimes(2);
    expect(calls.onConfirm).not.toHaveBeenCalled();
    rename('green', 'Navy');
    await press(t('Confirm'));
    // The new group stands first and 'RED ' is trimmed. Green is missing from the renames since it
    // had no earlier name.
    const all = ['Green', 'RED', 'Navy'].map(name => ({ name }));
    const renames = [
      { name: 'Red', showName: 'RED' },
      { name: 'Blue', showName: 'Navy' },
    ];
    expect(calls.onConfirm).toHaveBeenCalledWith(all, renames);
    expect(calls.onRequestClose).toHaveBeenCalledTimes(1);
  });

  test('one is deleted at once, and what was typed elsewhere stays', async () => {
    await addGroup('Green');
    rename('Blue', 'Navy');
    // Rejects a single time: the first attempt leaves Red in place, the second goes through.
    calls.onDeleteGroup.mockRejectedValueOnce(new Error('No connection'));
    await remove('Red');
    expect(calls.onValidationError).toHaveBeenCalledWith('No connection');
    expect(shownNames()).toEqual(['Green', 'Red', 'Navy']);
    await remove('Red');
    // Plays the caller that passes the shorter list after the deletion. Blue's row must keep the
    // typed Navy, and the unsaved Green must survive.
    screen.rerender(sheet([{ name: 'Blue' }]));
    await settle();
    expect(shownNames()).toEqual(['Green', 'Navy']);
    await remove('Green');
    // Green was never stored, so removing it doesn't call `onDeleteGroup`; both calls are the
    // attempts at Red.
    expect(calls.onDeleteGroup.mock.calls).toEqual([['Red'], ['Red']]);
    expect(shownNames()).toEqual(['Navy']);
  });

  test('nothing closes the sheet while it is at work', async () => {
    let finish = () => {};
    calls.onConfirm.mockImplementation(
      () =>
        new Promise<void>(resolve => {
          finish = resolve;
        }),
    );
    await press(t('Confirm'));
    await press(t('Cancel'));
    // The option finds the close control even where it is hidden from accessibility.
    fireEvent.press(screen.getByLabelText(t('close'), { includeHiddenElements: true }));
    expect(calls.onRequestClose).not.toHaveBeenCalled();
    await act(async () => finish());
    expect(calls.onRequestClose).toHaveBeenCalledTimes(1);
  });
});

test('a new group that has been stored meanwhile is listed once', () => {
  const added = { id: 'new-1', originalName: '', name: 'green' };
  // An empty `originalName` marks a new group. Its 'green' matches the stored 'Green' regardless
  // of case, so the stored row takes over, while the typed Rot for Red is kept.
  const rows = groupRows(['Red', 'Green'], [added, { id: 'Red', originalName: 'Red', name: 'Rot' }]);
  expect(rows.map(({ name }) => name)).toEqual(['Rot', 'Green']);
  expect(groupRenames(rows)).toEqual([{ name: 'Red', showName: 'Rot' }]);
});

test('a new group stays beside the one that had its name until it was renamed', () => {
  const rows = [
    { id: 'new-1', originalName: '', name: 'Red' },
    { id: 'Red', originalName: 'Red', name: 'Rot' },
    { id: 'Blue', originalName: 'Blue', name: 'Blue' },
  ];
  // The stored Red is shown as Rot, so the new Red is no duplicate. Blue is no longer among the
  // stored names and goes.
  expect(groupRows(['Red'], rows)).toEqual(rows.slice(0, 2));
});

test('a field loses its focus once when its view goes out of use', () => {
  const input = { current: { blur: jest.fn() } };
  const { rerender } = renderHook(
    ({ active }: { active: boolean }) => useBlurInputWhenInactive(active, input),
    {
      initialProps: { active: false },
    },
  );
  // Starting out inactive doesn't blur, nor does staying inactive; the one call comes from the
  // change from true to false.
  for (const active of [true, false, false]) rerender({ active });
  expect(input.current.blur).toHaveBeenCalledTimes(1);
});
