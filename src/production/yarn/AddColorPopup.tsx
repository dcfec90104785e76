import { textOf } from '#/utils/textOf';
import { SchemePopup } from '../SchemePopup';
import { addColorScheme } from '../schemeRequests';
import type { PickedColor } from './colorGrid';

interface Props {
  /** What the cell holds for which a colour is wanted. */
  targetScheme: Pick<PickedColor, 'colorCode' | 'colorName'> | undefined;
  onConfirm: (color: PickedColor) => void;
  onClose: () => void;
}

const texts = {
  code: '色号',
  enterCode: '请输入色号',
  name: '颜色',
  enterName: '请输入颜色',
  group: '分组',
  selectGroup: '请选择分组',
  // The cells below the popup have the labels' names.
  spoken: { code: '新色号', name: '新颜色' },
  saveFailed: '保存失败，请重试',
  cancel: '取消',
  confirm: '确定',
};

/** Creates a colour from within the form. */
export function AddColorPopup({ targetScheme, onConfirm, onClose }: Props) {
  return (
    <SchemePopup
      kind="color"
      texts={texts}
      opened={targetScheme && { code: targetScheme.colorCode, name: targetScheme.colorName }}
      isNumbered={true}
      isFramed={true}
      send={({ code, name, group }) =>
        addColorScheme({ color_no: code, color_name: name, group_name: group })
      }
      onSaved={({ code, name }, id) => onConfirm({ colorCode: code, colorName: name, colorId: textOf(id) })}
      onClose={onClose}
    />
  );
}
