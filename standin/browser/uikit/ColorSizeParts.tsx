/*
 * Opens the editor for a colour or size and the dialog for groups, and writes the results through
 * the app's own commands. One name in the state decides which dialog is visible and, by a lookup,
 * what it edits. The groups are queried when a dialog opens or the kind changes. The commands also
 * get the function that syncs with the server.
 */
import { useEffect, useState } from 'react';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { useAppBridge } from '#/bridge/useAppBridge';
import { ColorSizeEditorDialog } from '#/products/ColorSizeEditorDialog';
import { ColorSizeManageGroupsDialog } from '#/products/ColorSizeManageGroupsDialog';
import { saveColorSizeOption, updateColorSizeGroups } from '#/products/colorSizeCommands';
import { queryColorSizeGroups } from '#/products/colorSizeQueries';
import type { ColorSizeKind, ColorSizeOption } from '#/products/productTypes';
import { useAppActions } from '#/store/useAppStore';
import { SampleButton, SamplePage } from './Sample';

/**
 * Each key is at once a button's label and a value of the open state. None may be called Groups,
 * which stands for the other dialog.
 */
const edited: Record<string, { kind: ColorSizeKind; option: Partial<ColorSizeOption>; showCode?: boolean }> =
  {
    'New colour': { kind: 'color', option: { name: 'Petrol' } },
    'New colour with a number': { kind: 'color', option: {}, showCode: true },
    'A size': { kind: 'size', option: { id: '2', name: 'S', groupName: 'Letters', isDefault: '2' } },
  };

/** Changes the colours and sizes of the sample company. */
export function ColorSizeParts() {
  const { executeSql } = useAppNativeChannel();
  const { syncDataWithServer } = useAppBridge();
  const { showToast } = useAppActions();
  const [told, setTold] = useState('');
  const [open, setOpen] = useState('');
  const [groups, setGroups] = useState<{ name: string }[]>([]);
  // While all is closed or Groups is open, no entry is found and the kind falls back to color. So
  // the groups dialog lists colour groups, which fits the fixed kind in its commands.
  const { kind, option, showCode } = edited[open] ?? { kind: 'color', option: {} };
  const close = () => setOpen('');

  async function loadGroups() {
    setGroups(await queryColorSizeGroups(executeSql, kind));
  }
  useEffect(() => {
    if (open !== '') void queryColorSizeGroups(executeSql, kind).then(setGroups);
  }, [open, kind]);

  return (
    <SamplePage told={told}>
      {Object.keys(edited).map(name => (
        <SampleButton key={name} label={name} onPress={() => setOpen(name)} />
      ))}
      <SampleButton label="Groups" onPress={() => setOpen('Groups')} />
      <ColorSizeEditorDialog
        visible={open in edited}
        kind={kind}
        option={option}
        showCode={showCode}
        groups={groups.map(({ name }) => name)}
        onRequestClose={close}
        onSave={async draft => {
          // The dialog closes only after a successful save; a failure shows a toast and leaves it
          // open.
          try {
            const { id, name } = await saveColorSizeOption(draft, syncDataWithServer);
            setTold(`${id}: ${name}`);
            close();
          } catch (error) {
            showToast({ message: String(error) });
          }
        }}
      />
      <ColorSizeManageGroupsDialog
        visible={open === 'Groups'}
        groups={groups}
        onRequestClose={close}
        onConfirm={async (_all, renames) => {
          await updateColorSizeGroups('color', renames, executeSql, syncDataWithServer);
          setTold(renames.map(({ name, showName }) => `${name} → ${showName}`).join(', '));
        }}
        onDeleteGroup={async name => {
          await updateColorSizeGroups('color', [{ name, showName: '' }], executeSql, syncDataWithServer);
          // The effect above doesn't run again while the same dialog stays open, so the list has
          // to be queried anew to show the change.
          await loadGroups();
        }}
      />
    </SamplePage>
  );
}
