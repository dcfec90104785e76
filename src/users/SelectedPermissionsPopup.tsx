/*
 * Lists the ticked permissions of a role in a popup, where each can be unticked and ticked again.
 * Opening it takes the given tree as the working tree and builds the rows from it once. A press
 * then updates both the tree and the pressed row, and confirming hands the working tree to the
 * parent.
 */
import { useState } from 'react';
import { FlatList, useWindowDimensions, View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { Text } from '#/ui/Text';
import { PermissionRow } from './PermissionPicker';
import {
  buildSelectedPermissionRows,
  type PermissionNode,
  type SelectedPermissionRow,
  toggleSecondPermissionLevel,
  toggleThirdPermissionLevel,
} from './permissionTree';
import { userPermissionStyles as styles } from './userPermissionStyles';

interface Props {
  visible: boolean;
  tree: readonly PermissionNode[];
  onClose: () => void;
  onConfirm: (tree: readonly PermissionNode[]) => void;
}

/** All that is ticked, to go through once more. Nothing counts before "confirm". */
export function SelectedPermissionsPopup({ visible, tree, onClose, onConfirm }: Props) {
  const t = useTranslate();
  const { height } = useWindowDimensions();
  const [workingTree, setWorkingTree] = useState(tree);
  const [rows, setRows] = useState<SelectedPermissionRow[]>([]);
  // Starts as false and not as `visible`, so that a popup mounted already open still builds its
  // rows on the first render.
  const [wasVisible, setWasVisible] = useState(false);
  if (visible !== wasVisible) {
    setWasVisible(visible);
    // Closing resets nothing. Changes that were not confirmed are dropped at the next opening,
    // when both states are taken from `tree` again.
    if (visible) {
      setWorkingTree(tree);
      setRows(buildSelectedPermissionRows(tree));
    }
  }

  // The rows are patched rather than rebuilt from the tree: a rebuilt list holds what is ticked,
  // so an unticked row would vanish and could not be ticked again.
  const flip = (row: SelectedPermissionRow & { type: 'permission' }) => {
    const { firstId, secondId, nodeId, checked } = row;
    setWorkingTree(current =>
      row.isThirdLevel
        ? toggleThirdPermissionLevel(current, firstId, secondId, nodeId, !checked)
        : toggleSecondPermissionLevel(current, firstId, secondId, !checked),
    );
    // The pressed row is found by identity and replaced by a new object in a new array, which lets
    // the list notice the change.
    setRows(current => current.map(other => (other === row ? { ...row, checked: !checked } : other)));
  };

  return (
    <AutoHeightCustomPopup
      visible={visible}
      onClose={onClose}
      popupStyle={[styles.selectedPopup, { height: height * 0.85 }]}
    >
      <PopupTitleBar
        title={t('Selected permission')}
        left={{ text: t('close'), onPress: onClose }}
        right={{
          text: t('confirm'),
          onPress() {
            onConfirm(workingTree);
            onClose();
          },
        }}
        style={styles.popupBar}
      />
      <FlatList
        data={rows}
        keyExtractor={row => row.id}
        showsVerticalScrollIndicator={false}
        style={styles.selectedList}
        renderItem={({ item: row }) =>
          row.type === 'section' ? (
            <View style={styles.selectedSection}>
              <Text style={styles.selectedSectionText}>{row.name}</Text>
            </View>
          ) : (
            <PermissionRow node={row} onPress={() => flip(row)} />
          )
        }
      />
    </AutoHeightCustomPopup>
  );
}
