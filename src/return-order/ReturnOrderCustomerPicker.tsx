import { type RefObject, useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SearchField } from '#/ui/input/SearchField';
import type { TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useDebounce } from '#/utils/useDebounce';
import type { ReturnOrderCustomer } from './searchReturnOrderCustomers';
import { useReturnOrderCustomers } from './useReturnOrderCustomers';

interface Props {
  visible: boolean;
  onClose: () => void;
  /** The owner closes the picker. */
  onSelect: (customer: ReturnOrderCustomer) => void;
}

const HEADER_HEIGHT = 44;
const TYPING_PAUSE = 250;

/** Finds the customer whose returns are wanted among those that the phone knows. */
export function ReturnOrderCustomerPicker({ visible, onClose, onSelect }: Props) {
  const t = useTranslate();
  const { height } = useActualDimensions();
  const { top } = useSafeAreaInsets();
  const search = useRef<TextInputHandle>(null);
  return (
    <AutoHeightCustomPopup
      visible={visible}
      onClose={onClose}
      onOpenAnimationEnd={() => search.current?.focus()}
      popupStyle={[styles.popup, { height: Math.max(0, height - top - HEADER_HEIGHT) }]}
    >
      <PopupTitleBar title={t('Customer name')} right={{ text: t('close'), onPress: onClose }} />
      <CustomerSearch search={search} onSelect={onSelect} />
    </AutoHeightCustomPopup>
  );
}

interface SearchProps extends Pick<Props, 'onSelect'> {
  search: RefObject<TextInputHandle | null>;
}

/** Lives for one opening: the popup draws it only while it is open. */
function CustomerSearch({ search, onSelect }: SearchProps) {
  const t = useTranslate();
  const [text, setText] = useState('');
  const [keyword, setKeyword] = useState('');
  const searchLater = useDebounce((typed: string) => setKeyword(typed.trim()), TYPING_PAUSE);
  const { customers, isLoading, hasFailed, loadMore } = useReturnOrderCustomers(keyword);

  return (
    <>
      <View style={styles.search}>
        <SearchField
          ref={search}
          value={text}
          onChangeText={typed => {
            setText(typed);
            searchLater(typed);
          }}
          placeholder={t('Search')}
          clearsWhileEditing={true}
        />
      </View>
      <PagedList
        data={customers}
        keyExtractor={customer => customer.id}
        renderItem={({ item }) => (
          <Pressable
            accessibilityRole="button"
            onPress={() => {
              search.current?.blur();
              onSelect(item);
            }}
            style={({ pressed }) => [styles.row, pressed && styles.pressed]}
          >
            <Text numberOfLines={1} style={styles.name}>
              {item.name}
            </Text>
          </Pressable>
        )}
        isLoading={isLoading}
        hasFailed={hasFailed}
        failedText={t('request_failed')}
        emptyText={t('no_data')}
        emptyPicture={null}
        // Early, as a fling through so many short rows soon comes to their end.
        onScrollBeginDrag={loadMore}
        onMomentumScrollBegin={loadMore}
        onLoadMore={loadMore}
        onEndReachedThreshold={1.2}
      />
    </>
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
  row: {
    height: 48,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  pressed: { opacity: 0.5 },
  name: { fontSize: 16, color: normalColors.emphasis },
});
