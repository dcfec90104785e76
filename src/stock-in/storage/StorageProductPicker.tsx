/*
 * Shows a sheet in which a product is searched and then its quantities are entered. One state
 * value, the opened product, switches between the paged list and the grid. The search field stays
 * above both, and its keyword drives the page reads. Confirming in the grid passes the new lines
 * to the caller and closes the sheet.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { usePages } from '#/data/usePages';
import { SearchField } from '#/ui/input/SearchField';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { PagedList } from '#/ui/list/PagedList';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { normalColors } from '#/ui/theme';
import { getStorageAddProducts, type StorageProductRow } from '../storageLookups';
import { StorageCardSheet } from './CardSheet';
import { StorageProductCard } from './StorageProductCard';
import { StorageProductGrid } from './StorageProductGrid';
import type { StorageEditLine } from './storageEditLine';

interface Props {
  visible: boolean;
  /** All lines of the order. */
  products: readonly StorageEditLine[];
  onClose: () => void;
  /** The product's lines in place of those that the order had; none takes it out. */
  onConfirm: (productId: string, lines: StorageEditLine[]) => void;
}

const TYPING_PAUSE = 300;

/** The company's products, and how many pieces of one have come. */
export function StorageProductPicker({ visible, products, onClose, onConfirm }: Props) {
  const [keyword, setKeyword] = useState('');
  // Undefined shows the list. The grid is keyed by the product's id, since it reads the order's
  // lines just once, when mounted.
  const [opened, setOpened] = useState<StorageProductRow>();
  const leaveGrid = () => setOpened(undefined);
  // Focusing the search field goes back to the list, where the results appear. Quantities not yet
  // confirmed are lost with the grid that held them.
  const keyboard = useInputKeyboard({ enabled: visible, onFocus: leaveGrid });

  const { rows, hasMore, isLoading, failure, loadMore, refresh } = usePages({
    query: keyword,
    pause: TYPING_PAUSE,
    async read({ query, page, listRows }) {
      try {
        // The lookup counts pages from zero, so page 1 is requested as 0.
        const found = await getStorageAddProducts({ keyword: query, page: page - 1, pageSize: listRows });
        // A full page is taken as a sign of more. With 40 products and 20 to a page, a third read
        // comes back empty and ends the list.
        return { rows: found, hasMore: found.length >= listRows };
      } catch (error) {
        console.error('[StorageProductPicker] 加载入库产品失败:', error);
        // Thrown on after logging, so that usePages learns of the failure and the list can show it
        // instead of an empty result.
        throw error;
      }
    },
    keyOf: ({ id }) => id,
  });
  // An effect event calls the latest refresh without being a dependency. The effect thus runs when
  // visible changes, not whenever refresh is a new function.
  const refreshOpened = useEffectEvent(refresh);
  useEffect(() => {
    // Stock and prices may be others since the last opening.
    if (visible) void refreshOpened();
  }, [visible]);

  // Leaves the grid first, so that the next opening starts with the list. The keyword is kept.
  function close(): void {
    leaveGrid();
    Keyboard.dismiss();
    onClose();
  }

  return (
    <StorageCardSheet visible={visible} onClose={close} panelStyle={styles.panel}>
      <PopupTitleBar
        title={opened?.product_no ?? '选择产品'}
        left={opened && { text: '返回', onPress: leaveGrid }}
        right={{ text: '关闭', onPress: close }}
      />
      <SearchField
        value={keyword}
        onChangeText={setKeyword}
        placeholder="产品名称/产品号"
        clearsWhileEditing={true}
        style={styles.search}
        {...keyboard.textInput}
      />
      {opened ? (
        <StorageProductGrid
          key={opened.id}
          product={opened}
          lines={products.filter(({ product }) => product.id === opened.id)}
          onConfirm={lines => {
            // The caller gets the lines before it is told to close.
            onConfirm(opened.id, lines);
            close();
          }}
        />
      ) : (
        <View style={styles.list}>
          <PagedList
            data={rows}
            numColumns={2}
            keyExtractor={({ id }) => id}
            renderItem={({ item }) => (
              <StorageProductCard
                product={item}
                onPress={() => {
                  // Ends the search typing, as the grid has number fields of its own.
                  Keyboard.dismiss();
                  setOpened(item);
                }}
              />
            )}
            contentContainerStyle={styles.cards}
            isLoading={isLoading}
            hasFailed={failure !== undefined}
            failedText="加载失败"
            emptyText="不存在符合条件的记录"
            emptyPicture={null}
            loadingText="加载更多..."
            endText={!hasMore && '已经到底了'}
            onLoadMore={loadMore}
            onEndReachedThreshold={0.3}
          />
        </View>
      )}
      <InputKeyboardToolbar keyboard={keyboard} />
    </StorageCardSheet>
  );
}

/**
 * Without the hidden overflow, the list's background would cover the rounded corners.
 */
const styles = StyleSheet.create({
  panel: {
    overflow: 'hidden',
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
    backgroundColor: normalColors.white,
  },
  search: { margin: 8 },
  list: { flex: 1, backgroundColor: normalColors.pageBg },
  cards: { padding: 4 },
});
