/*
 * Draws the upper part of the order form: customer, brand, product number, the urgent tag and the
 * pictures. Values come from the form's store through selectors, and each choice goes back through
 * the store's own methods, which look up what follows from it and set the new state that is drawn
 * here. The search rows share one wrapper that scrolls a focused row into view with room for its
 * list. The brand's suggestions depend on the chosen customer, whose id is part of their query.
 */
import { useRef } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import { getBrandComplete, getClientComplete, getProductComplete } from '#/data/autoCompleteSources';
import { useAppStore } from '#/store/useAppStore';
import { FormRow } from '#/ui/form/FormRow';
import { SearchRow, type SearchRowProps } from '#/ui/form/SearchRow';
import type { InputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { textOf } from '#/utils/textOf';
import type { YarnFormStore } from './createYarnForm';
import { NewRecordButton } from './NewRecordButton';
import { OrderPictures } from './OrderPictures';
import type { FieldReveal } from './ProcessPopup';
import { productionPictureUrls } from './productionPictures';
import type { NewRecords } from './useNewRecords';
import { isProductReadonly } from './yarnForm';

/** Room below a field for its suggestions. */
const LIST_HEIGHT = 260;

interface Props {
  form: YarnFormStore;
  reveal: FieldReveal;
  /** Of the product's number. */
  keyboard: InputKeyboard['field'];
  newRecords: NewRecords;
  onNewBrand: () => void;
}

/** For whom the order is, and what is to be made. */
export function YarnFormFields({ form, reveal, keyboard, newRecords, onNewBrand }: Props) {
  // Edits elsewhere in the form, such as a quantity in the grid, carry this object over as it is,
  // so they don't redraw these fields.
  const { client, brand, product } = useStore(form, state => state.header);
  const isUrgent = useStore(form, state => state.tags.Urgent);
  // Closes customer and product only; brand and tag stay open. The store checks the same condition
  // again in `chooseClient` and `chooseProduct`.
  const isReadonly = useStore(form, isProductReadonly);
  // Selected apart from the brand's and joined only while drawing: a selector that joined them
  // would return a new array each time, which `useStore` takes for a change.
  const productPics = useStore(form, state => state.productPics);
  const brandPics = useStore(form, state => state.brandPics);
  const settings = useAppStore(state => state.settings);

  return (
    <>
      <RevealedSearchRow
        label="客户"
        required={true}
        reveal={reveal}
        value={client.value}
        fetchDataApi={getClientComplete}
        onValueChange={({ id, value }) => form.chooseClient({ id: textOf(id), value })}
        debounce={true}
        readOnly={isReadonly}
      >
        <NewRecordButton label="+新客户" onPress={newRecords.openNewClient} />
      </RevealedSearchRow>
      <RevealedSearchRow
        label="品牌"
        reveal={reveal}
        value={brand}
        fetchDataApi={getBrandComplete}
        where={`id=${client.id}`}
        cache={false}
        onValueChange={({ id, value }) => form.chooseBrand({ id: textOf(id), value })}
      >
        <NewRecordButton label="+新品牌" onPress={onNewBrand} />
      </RevealedSearchRow>
      <RevealedSearchRow
        label="产品号"
        required={true}
        reveal={reveal}
        keyboard={keyboard}
        value={product.value}
        fetchDataApi={getProductComplete}
        onInputChange={form.typeOverProduct}
        onValueChange={({ id, value }) => form.chooseProduct({ id: textOf(id), value })}
        debounce={true}
        readOnly={isReadonly}
      >
        <NewRecordButton label="+新产品" onPress={newRecords.openNewProduct} />
      </RevealedSearchRow>
      <FormRow label="标签">
        <Pressable
          accessibilityRole="switch"
          accessibilityState={{ checked: isUrgent }}
          hitSlop={8}
          onPress={() => {
            // Pressing the tag doesn't take the focus from a field, so the one being edited is
            // left here.
            Keyboard.dismiss();
            // Flips what the store holds at that moment, not the drawn `isUrgent`, so two quick
            // presses cancel out. `change` replaces the whole state, so the form and its other
            // tags have to be copied along.
            form.change(state => ({ ...state, tags: { ...state.tags, Urgent: !state.tags.Urgent } }));
          }}
          style={[styles.tag, isUrgent && styles.urgent]}
        >
          <Text style={[styles.tagText, isUrgent && styles.urgentText]}>加急</Text>
        </Pressable>
      </FormRow>
      <OrderPictures urls={productionPictureUrls([...productPics, ...brandPics], settings)} />
    </>
  );
}

interface RowProps extends SearchRowProps {
  reveal: FieldReveal;
  /**
   * Only the product's row has one; the others do without its handlers and keyboard type.
   */
  keyboard?: InputKeyboard['field'];
}

/** With room for its suggestions while it is edited. */
function RevealedSearchRow({ reveal, keyboard, ...field }: RowProps) {
  // The whole row is brought into view, not just its input. `collapsable={false}` keeps Android
  // from dropping this plain view, which would leave the ref nothing to measure.
  const row = useRef<View>(null);
  return (
    <View ref={row} collapsable={false}>
      <SearchRow
        {...field}
        formKey={field.label}
        rowStyle={field.readOnly && styles.readOnly}
        blurReturn={true}
        maxDropdownHeight={LIST_HEIGHT}
        keyboardType={keyboard?.keyboardType}
        onInputFocus={() => {
          keyboard?.onInputFocus();
          // The same 260 limits the list's height, so a full list still fits below the row.
          reveal.reveal(row, { bottomOffset: LIST_HEIGHT });
        }}
        onInputBlur={() => {
          keyboard?.onInputBlur();
          reveal.clearActiveTarget();
        }}
      />
    </View>
  );
}

/**
 * Border and background share it, so a tag that is on shows no edge.
 */
const URGENT = '#d81e08';

const styles = StyleSheet.create({
  readOnly: { backgroundColor: normalColors.pageBg },
  tag: {
    minHeight: 32,
    justifyContent: 'center',
    paddingHorizontal: 16,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.hairlineSeparator,
  },
  urgent: { borderColor: URGENT, backgroundColor: URGENT },
  tagText: { fontSize: 14, color: normalColors.grayText },
  urgentText: { color: normalColors.white },
});
