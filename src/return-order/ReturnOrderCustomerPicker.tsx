import { type RefObject, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import type { TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { Pressable } from '#/ui/Pressable';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { PickerSearch, ReturnOrderPickerPopup } from './ReturnOrderPickerPopup';
import type { ReturnOrderCustomer } from './searchReturnOrderCustomers';
import { useReturnOrderCustomers } from './useReturnOrderCustomers';

interface Props {
  visible: boolean;
  onClose: () => void;
  /** The owner closes the picker. */
  onSelect: (customer: ReturnOrderCustomer) => void;
}

/** Finds the customer whose returns are wanted among those that the phone knows. */
export function ReturnOrderCustomerPicker({ visible, onClose, onSelect }: Props) {
  const t = useTranslate();
  const search = useRef<TextInputHandle>(null);
  return (
    <ReturnOrderPickerPopup
      visible={visible}
      onClose={onClose}
      onOpenAnimationEnd={() => search.current?.focus()}
    >
      <PopupTitleBar title={t('Customer name')} right={{ text: t('close'), onPress: onClose }} />
      <CustomerSearch search={search} onSelect={onSelect} />
    </ReturnOrderPickerPopup>
  );
}

interface SearchProps extends Pick<Props, 'onSelect'> {
  search: RefObject<TextInputHandle | null>;
}

/** Lives for one opening: the popup draws it only while it is open. */
function CustomerSearch({ search, onSelect }: SearchProps) {
  const t = useTranslate();
  const [keyword, setKeyword] = useState('');
  const { rows, isLoading, failure, loadMore } = useReturnOrderCustomers(keyword);
  const hasFailed = failure !== undefined;

  return (
    <>
      <PickerSearch ref={search} placeholder={t('Search')} onSearch={setKeyword} />
      <PagedList
        // Also when only a further page has failed: the one that is looked for may be on it.
        data={hasFailed ? [] : rows}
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
