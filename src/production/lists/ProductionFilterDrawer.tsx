/*
 * Fills the shared filter popup for either list. The fields come from the configuration, the
 * starting values from the caller and the reset values from the kind of list. Fields for goods
 * also get the special keyboard, whose toolbar is drawn beside the popup.
 */
import { useAppStore } from '#/store/useAppStore';
import { FilterPopup } from '#/ui/filter/FilterPopup';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { useTranslate } from '#/ui/language/useTranslate';
import { readProductionSettings } from '../yarn/productionSettings';
import { buildProductionOrderFilterConfigs, buildYarnFilterConfigs } from './productionListFilterConfigs';
import { createProductionListInitialFilters, type ProductionListFilters } from './productionListFilters';

interface Props {
  isYarn: boolean;
  visible: boolean;
  /** The filters at work when it was opened. */
  initialValues: ProductionListFilters;
  onClose: () => void;
  onConfirm: (values: ProductionListFilters) => void;
}

/** Numbers and names of goods, which have a keyboard of their own. */
const goodsFields = ['product', 'yp.product_id', 'cloth'];

export function ProductionFilterDrawer({ isYarn, initialValues, ...drawer }: Props) {
  const t = useTranslate();
  const configuration = useAppStore(state => state.fixConfiguration);
  // The drawer stays mounted after closing, so its keyboard has to be tied to being visible.
  const keyboard = useInputKeyboard({ enabled: drawer.visible });
  // Yarn fields need only the processes from the settings; the others also depend on the values at
  // opening.
  const fields = isYarn
    ? buildYarnFilterConfigs(readProductionSettings(configuration).processes, t)
    : buildProductionOrderFilterConfigs(configuration, initialValues, t);
  // Goods fields are copied with the keyboard added, so the built ones stay unchanged.
  return (
    <>
      <FilterPopup
        {...drawer}
        configs={fields.map(field =>
          goodsFields.includes(field.key) ? { ...field, autoCompleteKeyboard: keyboard.field } : field,
        )}
        initialValues={initialValues}
        resetValues={createProductionListInitialFilters(isYarn)}
        dateRangeHeaderAutoFit={true}
      />
      <InputKeyboardToolbar keyboard={keyboard} portal={true} />
    </>
  );
}
