import { getColorGroup } from '#/data/autoCompleteSources';
import { addColorScheme } from '#/production/yarn/productionApi';
import { useAppStore } from '#/store/useAppStore';
import { textOf } from '#/utils/textOf';
import { type SchemeKind, SchemePopup } from './SchemePopup';

interface Props {
  /** The popup is open while there is one. */
  targetScheme: { colorCode: string; colorName: string } | undefined;
  onConfirm: (color: { id: string; colorCode: string; colorName: string }) => void;
  onClose: () => void;
}

const colors: SchemeKind = {
  table: 'color',
  numberLabel: 'Color number',
  nameLabel: 'Colour',
  enterName: 'Please enter a color name',
  groupFormKey: 'colorGroup',
  selectGroup: 'instock_select_color_group',
  fetchGroups: getColorGroup,
};

export function AddColorSchemePopup({ targetScheme, onConfirm, onClose }: Props) {
  const isNumbered = useAppStore(state => textOf(state.fixConfiguration.setauto_color_no) === '2');
  return (
    <SchemePopup
      kind={colors}
      opened={targetScheme && { code: targetScheme.colorCode, name: targetScheme.colorName }}
      isNumbered={isNumbered}
      send={({ code, name, group }) =>
        addColorScheme({ color_no: code, color_name: name, group_name: group })
      }
      onSaved={({ code, name }, id) => onConfirm({ id: textOf(id), colorCode: code, colorName: name })}
      onClose={onClose}
    />
  );
}
