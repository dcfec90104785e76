/*
 * Places an autocomplete inside a form row, splitting the props between the two: label and row
 * settings go to FormRow, the rest to the field.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { AutoComplete, type AutoCompleteProps } from '../autocomplete/AutoComplete';
import { useTranslate } from '../language/useTranslate';
import { FormRow, type FormRowProps } from './FormRow';
import { formStyles as styles } from './formStyles';

export interface SearchRowProps
  extends Pick<FormRowProps, 'label' | 'required' | 'longestLabel' | 'labelStyle'>,
    AutoCompleteProps {
  rowStyle?: StyleProp<ViewStyle>;
}

/** A row whose value is looked up while it is typed. */
export function SearchRow(props: SearchRowProps) {
  // inputStyle is taken out so that it adds to searchText instead of replacing it. The
  // accessibility label and the search icon stand before the spread, so a caller can override
  // them.
  const { label, required, longestLabel, labelStyle, rowStyle, inputStyle, ...field } = props;
  const t = useTranslate();
  return (
    <FormRow
      label={label}
      required={required}
      longestLabel={longestLabel}
      labelStyle={labelStyle}
      style={rowStyle}
    >
      <View style={styles.searchField}>
        <AutoComplete
          accessibilityLabel={t(label)}
          needSearchIcon={!field.readOnly}
          {...field}
          inputStyle={[styles.searchText, inputStyle]}
        />
      </View>
    </FormRow>
  );
}
