/*
 * Frames the pickers of a return order with a popup that fills the screen up to the header and a
 * search field that reports its term after a pause in typing. The popup hands its props on to
 * OrderPopup and sets only the style itself. The field draws each keystroke from its own state,
 * while the owner hears just the debounced term and can hang a query on it.
 */
import { type Ref, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { OrderPopup } from '#/order/form/OrderPopup';
import { SearchField } from '#/ui/input/SearchField';
import type { TextInputHandle } from '#/ui/input/TextInput';
import type { AutoHeightCustomPopupProps } from '#/ui/popup/AutoHeightCustomPopup';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { normalColors } from '#/ui/theme';
import { useDebounce } from '#/utils/useDebounce';

const HEADER_HEIGHT = 44;
const TYPING_PAUSE = 250;

/** Leaves only the header behind it in sight. */
export function ReturnOrderPickerPopup(popup: Omit<AutoHeightCustomPopupProps, 'popupStyle'>) {
  const { height } = useActualDimensions();
  const { top } = useSafeAreaInsets();
  // With a height of 800 and a top inset of 47, 800 - 47 - 44 leaves 709. A height below inset and
  // header together gives 0 instead of a negative one.
  return (
    <OrderPopup
      {...popup}
      popupStyle={[styles.popup, { height: Math.max(0, height - top - HEADER_HEIGHT) }]}
    />
  );
}

interface SearchProps {
  ref?: Ref<TextInputHandle>;
  placeholder: string;
  /** Once the user pauses. */
  onSearch: (term: string) => void;
}

export function PickerSearch({ ref, placeholder, onSearch }: SearchProps) {
  const [text, setText] = useState('');
  const searchLater = useDebounce((typed: string) => onSearch(typed.trim()), TYPING_PAUSE);
  return (
    <View style={styles.search}>
      <SearchField
        ref={ref}
        value={text}
        onChangeText={typed => {
          setText(typed);
          // Blanks at the ends stay in the field but not in the search: ' XS7 ' is reported as
          // 'XS7'.
          searchLater(typed);
        }}
        placeholder={placeholder}
        clearsWhileEditing={true}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  popup: {
    overflow: 'hidden',
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
    backgroundColor: normalColors.white,
  },
  search: { paddingHorizontal: 14, paddingVertical: 8 },
});
