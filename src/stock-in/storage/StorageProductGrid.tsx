/*
 * Lets the user enter how many pieces of one product have come, with a row per colour and size.
 * The quantities live in a small store made once per mounted grid from the order's lines; size
 * rows write to it, and colour sums and the total read from it. Nothing reaches the order until
 * the confirm button turns the store's content into lines and hands them to the caller. Goods have
 * to be loaded first, as they decide which cells exist.
 */
import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { type ReactElement, useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { createStore, type StoreApi, useStore } from 'zustand';
import { serverNumber } from '#/data/serverValues';
import { orderLineAmount } from '#/order/lines/orderArithmetic';
import { Button } from '#/ui/Button';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { ProductImage } from '#/ui/image/ProductImage';
import { TextInput } from '#/ui/input/TextInput';
import type { FormScroll } from '#/ui/keyboard/useFormScroll';
import { useKeyboardCover } from '#/ui/keyboard/useKeyboardCover';
import { useScrolledFields } from '#/ui/keyboard/useScrolledFields';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { typedDecimal } from '#/utils/numberText';
import type { StorageOptionRow, StorageProductRow } from '../storageLookups';
import {
  type CellQuantities,
  cellKey,
  linesOfCells,
  type ProductGoods,
  piecesOfColor,
  piecesOfProduct,
  quantitiesOf,
  steppedQuantity,
} from './storageCells';
import { roundedText } from './storageEditGroups';
import type { StorageEditLine } from './storageEditLine';
import { useStoragePictureUrl } from './storagePictures';
import { useProductGoods } from './useProductGoods';

/**
 * Serves both as the height of the colour rows in the styles and as the pinned height told to the
 * scrolling hook. The two must agree, since a pinned colour row covers that much of the list's
 * top.
 */
const COLOR_HEIGHT = 40;

interface Props {
  product: StorageProductRow;
  /** Those of the product that the order has. */
  lines: readonly StorageEditLine[];
  /**
   * Gets the product's full set of lines, not the changes. An empty array means that no cell holds
   * a quantity above zero.
   */
  onConfirm: (lines: StorageEditLine[]) => void;
}

/** How many pieces of a product have come, by colour and size. */
export function StorageProductGrid({ product, lines, onConfirm }: Props) {
  // Until goods are there, list and total are absent and the button is disabled. A failure swaps
  // the waiting overlay for one that calls load again.
  const { goods, hasFailed, load } = useProductGoods(product);
  // Each figure follows its own cells: a press draws nothing else.
  const [quantities] = useState(() => createStore<CellQuantities>(() => quantitiesOf(lines)));
  const picture = useStoragePictureUrl(product.mainImage);
  // Above zero, the footer leaves the layout and stands on the keyboard. The list then gains the
  // footer's former space instead of shrinking, so its rows stay where they are.
  const keyboardCover = useKeyboardCover();
  const header = (
    <View style={styles.product} onTouchStart={Keyboard.dismiss}>
      <ProductImage imageId={picture} resizeMode="contain" style={styles.picture} />
      <View style={styles.productTexts}>
        <Text numberOfLines={1} style={styles.productNo}>
          {product.product_no}
        </Text>
        <Text style={styles.price}>单价 {roundedText(serverNumber(product.instock_price))}</Text>
      </View>
    </View>
  );
  return (
    <View style={styles.grid}>
      <View style={styles.grid}>
        {goods && <Cells goods={goods} quantities={quantities} header={header} />}
        <LoadingOverlay visible={!goods && !hasFailed} />
        <LoadingOverlay visible={hasFailed} errorText="加载失败,点击重试" onRefresh={load} />
      </View>
      <View style={[styles.footer, keyboardCover > 0 && [styles.aboveKeyboard, { bottom: keyboardCover }]]}>
        {goods && <Total product={product} goods={goods} quantities={quantities} lines={lines} />}
        <Button
          text="确定添加"
          // Without its cells the product would leave the order.
          disabled={!goods}
          onPress={() => goods && onConfirm(linesOfCells(product, goods, quantities.getState(), lines))}
        />
      </View>
    </View>
  );
}

/**
 * The store itself is passed down, not its content. Its identity never changes, so a new quantity
 * redraws a component through its own useStore selector and not through props.
 */
interface CellsProps {
  goods: ProductGoods;
  quantities: StoreApi<CellQuantities>;
}

/**
 * A missing size is what marks a colour row: item type, sticky positions and the choice of
 * component all depend on it.
 */
interface CellRow {
  key: string;
  color: StorageOptionRow;
  /** None on the row of the colour itself. */
  size?: StorageOptionRow;
}

/**
 * Flattens colours and sizes into one list with pinned colour rows. It doesn't subscribe to the
 * quantities, so typing doesn't rebuild the rows.
 */
function Cells({ goods, quantities, header }: CellsProps & { header: ReactElement }) {
  const list = useRef<FlashListRef<CellRow>>(null);
  const { frame, scroller, spacer, scroll } = useScrolledFields({
    scrollable: list,
    pinnedHeight: COLOR_HEIGHT,
  });
  // Taken away, it would let the list slide back, and the next press on plus would hit another size.
  const [room, setRoom] = useState(0);
  // Setting state while rendering is fine here because the condition ends it: room only grows. If
  // the spacer goes from 0 to 200 and back to 0, room stays 200.
  if (spacer.style.height > room) setRoom(spacer.style.height);
  // Every colour is followed by all sizes. Two colours and three sizes give eight rows, with
  // pinned ones at 0 and 4. A cell key such as "1#5" contains a "#", which keeps it apart from the
  // plain id "1" of its colour row.
  const rows = goods.colors.flatMap((color): CellRow[] => [
    { key: color.id, color },
    ...goods.sizes.map(size => ({ key: cellKey(color, size), color, size })),
  ]);
  return (
    <View {...frame}>
      <FlashList
        {...scroller}
        ref={list}
        data={rows}
        keyExtractor={({ key }) => key}
        getItemType={({ size }) => (size ? 'size' : 'color')}
        stickyHeaderIndices={rows.flatMap(({ size }, at) => (size ? [] : [at]))}
        renderItem={({ item: { key, color, size } }) =>
          size ? (
            // A row that scrolls out lends its views to another, which is not to take its text.
            <SizeRow key={key} cell={key} color={color} size={size} quantities={quantities} scroll={scroll} />
          ) : (
            <ColorRow color={color} goods={goods} quantities={quantities} />
          )
        }
        onScrollBeginDrag={() => Keyboard.dismiss()}
        // It scrolls: if it made room for the keyboard, another size would come under the finger.
        ListHeaderComponent={header}
        ListFooterComponent={<View {...spacer} style={{ height: room }} />}
      />
    </View>
  );
}

/**
 * The selector returns a number, so the row redraws when the colour's sum changes and not on every
 * edit. Lines without a cell are not in this sum, though the total counts them.
 */
function ColorRow({ color, goods, quantities }: CellsProps & { color: StorageOptionRow }) {
  const pieces = useStore(quantities, current => piecesOfColor(color, goods, current));
  return (
    <View style={[styles.row, styles.color]}>
      <Text numberOfLines={1} style={[styles.name, styles.colorName]}>
        {color.value || '默认颜色'}
      </Text>
      <Text style={styles.pieces}>{pieces}</Text>
    </View>
  );
}

/**
 * The cell is the key made of colour and size. It addresses the quantity in the store and also
 * names the field for scrolling.
 */
interface SizeRowProps {
  cell: string;
  color: StorageOptionRow;
  size: StorageOptionRow;
  quantities: StoreApi<CellQuantities>;
  scroll: Pick<FormScroll, 'textField'>;
}

/**
 * Shows and changes a single cell. The store holds the quantity, while the local text keeps the
 * user's own spelling of it.
 */
function SizeRow({ cell, color, size, quantities, scroll }: SizeRowProps) {
  // The store starts with the cells of the order's lines, so a size not yet entered has no key and
  // reads as '0'.
  const quantity = useStore(quantities, current => current[cell] ?? '0');
  // With "1,5" typed and "1.5" stored, the field keeps the comma. After a press on plus the store
  // says "2.5", the two no longer match, and the field shows the stored text.
  const [typed, setTyped] = useState(quantity);
  const name = size.value || '默认尺码';
  const label = `${color.value} ${name}`.trim();
  // The new value is worked out from the store's current state, so quick presses add up even
  // before a redraw. Below zero it stops: '0.5' minus one gives '0'.
  const step = (by: 1 | -1) => {
    Keyboard.dismiss();
    quantities.setState(current => ({ [cell]: steppedQuantity(current[cell], by) }));
  };
  return (
    <View style={styles.row}>
      <Text numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      <StepButton sign="−" label={`${label} −`} onPress={() => step(-1)} />
      <TextInput
        accessibilityLabel={label}
        keyboardType="decimal-pad"
        selectTextOnFocus={true}
        // A comma stays in the field as long as the quantity is the typed one.
        value={typedDecimal(typed) === quantity ? typed : quantity}
        onChangeText={text => {
          setTyped(text.replace(/[^\d.,]/g, ''));
          // Zustand merges this object into the state, so the other cells keep their quantities.
          quantities.setState({ [cell]: typedDecimal(text) });
        }}
        // Above the keyboard stand the total and, to be typed next, the next size.
        scrollRequest={scroll.textField(cell, 3)}
        style={styles.quantity}
      />
      <StepButton sign="+" label={`${label} +`} onPress={() => step(1)} />
    </View>
  );
}

/**
 * The label names colour, size and sign. It is what a screen reader says and also the kind by
 * which Pressable knows the button.
 */
function StepButton({ sign, label, onPress }: { sign: string; label: string; onPress: () => void }) {
  return (
    <Pressable
      // The list may mount it anew once the keyboard has gone.
      kind={label}
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [styles.step, pressed && styles.pressed]}
    >
      <Text style={styles.sign}>{sign}</Text>
    </Pressable>
  );
}

/**
 * Counts the cells plus the order's lines that no cell stands for, but gives 0 once all cells are
 * empty. That matches what confirming does, which then returns no lines at all. The amount is
 * reckoned at the product's instock_price.
 */
function Total({ product, goods, quantities, lines }: CellsProps & Pick<Props, 'product' | 'lines'>) {
  const pieces = useStore(quantities, current => piecesOfProduct(goods, current, lines));
  const amount = orderLineAmount(pieces, 1, serverNumber(product.instock_price), 0);
  return (
    <Text style={styles.total}>
      数量 {pieces}
      {'  '}金额 {roundedText(amount)}
    </Text>
  );
}

/**
 * A colour's sum has the width of the quantity field, 72, and a right margin of 44, the width of a
 * step button. This puts the sum exactly above the fields of its sizes; change these values
 * together.
 */
const styles = StyleSheet.create({
  grid: { flex: 1 },
  product: { flexDirection: 'row', gap: 12, padding: 12 },
  picture: { width: 64, height: 64, backgroundColor: normalColors.pageBg },
  productTexts: { flex: 1, justifyContent: 'center', gap: 6 },
  productNo: { fontSize: 17, fontWeight: 'bold', color: normalColors.emphasis },
  price: { fontSize: 14, color: normalColors.grayText },
  row: {
    height: 52,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 12,
    backgroundColor: normalColors.white,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  color: { height: COLOR_HEIGHT, backgroundColor: '#EBF6FF' },
  name: { flex: 1, fontSize: 16, color: normalColors.emphasis },
  colorName: { fontWeight: 'bold' },
  pieces: { width: 72, marginRight: 44, fontSize: 16, textAlign: 'center', color: normalColors.emphasis },
  quantity: {
    width: 72,
    height: 36,
    padding: 0,
    fontSize: 17,
    textAlign: 'center',
    color: normalColors.emphasis,
    borderRadius: 4,
    backgroundColor: normalColors.pageBg,
  },
  step: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
  sign: { fontSize: 26, lineHeight: 30, color: normalColors.themePrimary },
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    padding: 10,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
  },
  aboveKeyboard: { position: 'absolute', left: 0, right: 0, backgroundColor: normalColors.white },
  total: { flex: 1, fontSize: 15, color: normalColors.emphasis },
});
