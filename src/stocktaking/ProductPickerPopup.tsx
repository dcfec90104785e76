/*
 * Lets the user search products page by page in a popup and reports the one that is tapped. Typing
 * changes `term`, which `usePages` turns into calls of `searchAssociationProducts`; the rows it
 * gathers feed a list of two columns. The outer component keeps the choice between list and grid,
 * the inner one the search text. Both modes use the same data and the same cell, which differs in
 * its styles only.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useRef, useState } from 'react';
import { Dimensions, StyleSheet, View } from 'react-native';
import { usePages } from '#/data/usePages';
import { type AssociationOption, searchAssociationProducts } from '#/instock-lookups/associationPickers';
import { DisplayModeIcon } from '#/ui/icons/DisplayModeIcon';
import { ProductImage } from '#/ui/image/ProductImage';
import { SearchField } from '#/ui/input/SearchField';
import type { TextInputHandle } from '#/ui/input/TextInput';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { Pressable } from '#/ui/Pressable';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

type DisplayMode = 'list' | 'grid';

interface Props {
  visible: boolean;
  /** In the search field at each opening. */
  initialProductNo: string;
  onClose: () => void;
  /**
   * The second argument is the text shown in the cell.
   */
  onSelectProduct: (id: string, productNo: string) => void;
  /**
   * Gets each edit at once, while the search itself is given a typing pause.
   */
  onSearchChange: (text: string) => void;
}

/**
 * Milliseconds until the search field takes the focus.
 */
const OPENING = 350;
const TYPING_PAUSE = 180;
const PAGE_SIZE = 40;

/**
 * Read once while the module loads, so the sizes below are constants and can stand in the style
 * sheet.
 */
const window = Dimensions.get('window');
/**
 * Nine tenths of the window: a height of 800 gives 720.
 */
const POPUP_HEIGHT = Math.round(window.height * 0.9);
/**
 * Set on the inner side of both columns, so the space between them is twice this, 18.
 */
const GAP = 9;
/**
 * The 24 is the list's padding of 12 on both sides. A window 390 wide gives (390 - 24 - 18) / 2 =
 * 174. Rounding down keeps two cards and their gaps from growing wider than the row: 375 gives
 * 166, not 166.5.
 */
const CARD_WIDTH = Math.floor((window.width - 24 - 2 * GAP) / 2);

/** Finds the one product that is to be counted. */
export function ProductPickerPopup({ visible, onClose, ...picker }: Props) {
  // Held above the popup's content, so the chosen mode does not depend on that content staying
  // mounted.
  const [mode, setMode] = useState<DisplayMode>('list');
  return (
    <AutoHeightCustomPopup visible={visible} onClose={onClose} popupStyle={styles.popup}>
      <ProductPicker {...picker} mode={mode} onModeChange={setMode} onClose={onClose} />
    </AutoHeightCustomPopup>
  );
}

interface PickerProps extends Omit<Props, 'visible'> {
  mode: DisplayMode;
  onModeChange: (mode: DisplayMode) => void;
}

function ProductPicker({
  initialProductNo,
  onClose,
  onSelectProduct,
  onSearchChange,
  mode,
  onModeChange,
}: PickerProps) {
  const t = useTranslate();
  const keyboard = useInputKeyboard();
  const list = useRef<FlashListRef<AssociationOption>>(null);
  const search = useRef<TextInputHandle>(null);
  // The prop gives the first value only; a later change of it does not overwrite what was typed
  // while the picker is mounted.
  const [term, setTerm] = useState(initialProductNo);
  useEffect(() => {
    // A keyboard that rises while the popup does makes it stutter.
    const opened = setTimeout(() => search.current?.focus(), OPENING);
    // Closing within the delay must not leave a timer that still asks for the focus.
    return () => clearTimeout(opened);
  }, []);
  const { rows, isLoading, loadMore } = usePages({
    query: term,
    pause: TYPING_PAUSE,
    pageSize: PAGE_SIZE,
    async read({ query, page, listRows }) {
      try {
        const found = await searchAssociationProducts(query, '', false, page, listRows);
        // A full page means there may be more: 40 rows out of 40 ask for another page, 39 end the
        // list. If exactly 40 products match, the second page comes back empty and ends it, as 0
        // is below 40.
        return { rows: found, hasMore: found.length >= listRows };
      } catch (error) {
        console.warn('[ProductPickerPopup] load product picker failed:', error);
        // Thrown again after logging, so that `usePages` learns of the failure; returning no rows
        // would look like a search without results.
        throw error;
      }
    },
    // The same key the list uses for its cells.
    keyOf: ({ id }) => id,
  });

  // `key={mode}` mounts a new list at each switch, so neither the scroll position nor measured
  // heights carry over between low rows and tall cards. The rows themselves stay, as `usePages`
  // lives outside the list.
  return (
    <>
      <PopupTitleBar title={t('select_product')} right={{ text: t('close'), onPress: onClose }} />
      <View style={styles.searchRow}>
        <SearchField
          ref={search}
          value={term}
          onChangeText={text => {
            setTerm(text);
            onSearchChange(text);
            // Without this the old offset would stay, and the first matches of the new search
            // could lie above the visible part.
            list.current?.scrollToOffset({ offset: 0, animated: false });
          }}
          placeholder={t('Product No.')}
          clearsWhileEditing={true}
          hasIcon={false}
          selectTextOnFocus={true}
          style={styles.search}
          {...keyboard.textInput}
        />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={
            mode === 'list'
              ? t('stocktaking_show_pictures', 'Show pictures')
              : t('stocktaking_show_list', 'Show as a list')
          }
          hitSlop={6}
          onPress={() => onModeChange(mode === 'list' ? 'grid' : 'list')}
          style={styles.toggle}
        >
          <DisplayModeIcon mode={mode === 'list' ? 'large' : 'small'} />
        </Pressable>
      </View>
      <View style={styles.list}>
        <PagedList
          key={mode}
          ref={list}
          data={rows}
          numColumns={2}
          drawDistance={500}
          showsVerticalScrollIndicator={false}
          keyExtractor={({ id }) => id}
          renderItem={({ item, index }) => (
            <ProductCell
              product={item}
              mode={mode}
              isLeft={index % 2 === 0}
              onPress={() => {
                // The choice is reported before the popup is asked to close, so the owner has it
                // when `onClose` runs.
                onSelectProduct(item.id, item.value);
                onClose();
              }}
            />
          )}
          isLoading={isLoading}
          emptyText={t('no_data')}
          emptyPicture={null}
          onLoadMore={loadMore}
          onEndReachedThreshold={0.25}
        />
      </View>
      <InputKeyboardToolbar keyboard={keyboard} portal={true} />
    </>
  );
}

interface CellProps {
  product: AssociationOption;
  mode: DisplayMode;
  isLeft: boolean;
  onPress: () => void;
}

/**
 * Draws one product as a low row or as a card with a large picture. Both modes stand in two
 * columns, so `isLeft` comes from the index, 4 being left and 5 right, and puts the gap on the
 * inner side.
 */
function ProductCell({ product: { value, fileUrl }, mode, isLeft, onPress }: CellProps) {
  const isList = mode === 'list';
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={value}
      onPress={onPress}
      style={({ pressed }) => [
        isList ? styles.row : styles.card,
        isLeft ? styles.left : styles.right,
        pressed && styles.pressed,
      ]}
    >
      <ProductImage
        imageId={fileUrl}
        resizeMode={isList ? 'contain' : 'cover'}
        style={isList ? styles.smallPicture : styles.largePicture}
      />
      <Text numberOfLines={1} style={isList ? styles.rowText : styles.cardText}>
        {value}
      </Text>
    </Pressable>
  );
}

/**
 * A card is at least its square picture plus 46 for the text below: with a width of 174 that is
 * 220. List rows have a minimum height of 75 around a picture of 60.
 */
const styles = StyleSheet.create({
  popup: { height: POPUP_HEIGHT, overflow: 'hidden', backgroundColor: normalColors.white },
  searchRow: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    paddingVertical: 8,
  },
  search: { flex: 1, borderRadius: 4 },
  toggle: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
  list: { flex: 1, paddingHorizontal: 12 },
  left: { marginRight: GAP },
  right: { marginLeft: GAP },
  pressed: { opacity: 0.7 },
  row: {
    minHeight: 75,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: '#e8e8e8',
  },
  rowText: { flex: 1, fontSize: 17, color: normalColors.emphasis },
  smallPicture: { width: 60, height: 60, backgroundColor: normalColors.pageBg },
  card: { width: CARD_WIDTH, minHeight: CARD_WIDTH + 46 },
  cardText: { marginTop: 10, fontSize: 16, color: normalColors.emphasis },
  largePicture: {
    width: CARD_WIDTH,
    height: CARD_WIDTH,
    borderWidth: 1,
    borderColor: normalColors.normalBorderColor,
    borderRadius: 4,
    backgroundColor: normalColors.pageBg,
  },
});
