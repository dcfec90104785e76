/*
 * Fits the shared `SchemePopup` to colours. What was entered there is sent through
 * `addColorScheme`, and once it is saved the new id goes to `onConfirm` with the code and name.
 */
import { SchemePopup } from '#/production/SchemePopup';
import { addColorScheme } from '#/production/schemeRequests';
import { useAppStore } from '#/store/useAppStore';
import { textOf } from '#/utils/textOf';

interface Props {
  /** The popup is open while there is one. */
  targetScheme: { colorCode: string; colorName: string } | undefined;
  onConfirm: (color: { id: string; colorCode: string; colorName: string }) => void;
  onClose: () => void;
}

const texts = {
  code: 'Color number',
  name: 'Colour',
  enterName: 'Please enter a color name',
  selectGroup: 'instock_select_color_group',
};

/**
 * `color_no` is sent whether or not colours are numbered by hand, unlike the number of a size,
 * which is left out then.
 */
export function AddColorSchemePopup({ targetScheme, onConfirm, onClose }: Props) {
  // Compared as text, so that a setting of 2 counts the same as '2'.
  const isNumbered = useAppStore(state => textOf(state.fixConfiguration.setauto_color_no) === '2');
  return (
    <SchemePopup
      kind="color"
      texts={texts}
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
