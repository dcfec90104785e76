/*
 * Draws the order's colour grid as a wide table, with yarn names in the header and a row for each
 * colour. The outer component follows the columns and `GridRows` follows the rows, so typing a
 * quantity redraws the rows' part and, thanks to `memo`, only the row that changed. Edits leave
 * through `form.change` or `form.chooseColor` and come back as new state. This relies on edits
 * that keep untouched rows and cells as the same objects, and on callbacks that stay the same
 * between renders. Cells belong to columns by position.
 */
import { memo, type ReactNode, type RefObject, useDeferredValue } from 'react';
import { Alert, Keyboard, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import {
  type CompleteRow,
  getClothComplete,
  getColorNameComplete,
  getColorNoComplete,
} from '#/data/autoCompleteSources';
import { useAppStore } from '#/store/useAppStore';
import type { RevealTarget } from '#/ui/keyboard/revealFocusedInput';
import type { InputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { textOf } from '#/utils/textOf';
import { useSameFunction } from '#/utils/useSameFunction';
import { type PickedColor, withColumn, withoutRow, withRowQuantity } from './colorGrid';
import { type ColorCell, type ColorRow, totalQuantity } from './colorRows';
import type { YarnFormStore } from './createYarnForm';
import { NewRecordButton } from './NewRecordButton';
import type { FieldReveal } from './ProcessPopup';
import { QuantityInput } from './QuantityInput';
import { TableAutoComplete } from './TableAutoComplete';
import {
  HEADER_BLUE,
  type TablePage,
  WideRow,
  WideTable,
  type WideTableHandle,
  wideTableStyles,
} from './WideTable';
import { YarnHeading, yarnColumnStyles } from './YarnHeading';
import { isProductReadonly } from './yarnForm';

/** Room below a cell for its suggestions. */
const LIST_HEIGHT = 210;
/** More than a screen holds. */
const ROWS_AT_ONCE = 10;

interface Props {
  /**
   * Also read when a cell is focused, for the header's height at that moment.
   */
  tableRef: RefObject<WideTableHandle | null>;
  form: YarnFormStore;
  page: TablePage;
  reveal: FieldReveal;
  /** Of the yarns' names. */
  keyboard: InputKeyboard['field'];
  onNewCloth: (columnKey: string) => void;
  /**
   * A yarn is told by its column's key, a colour by its row's id and the column's position,
   * counted from 0.
   */
  onNewColor: (rowId: string, column: number) => void;
}

/** The yarns of the product across, the colours to be made down, each with its quantity. */
export function YarnGrid({ tableRef, form, page, reveal, keyboard, onNewCloth, onNewColor }: Props) {
  const columns = useStore(form, state => state.columns);
  const isReadonly = useStore(form, isProductReadonly);
  /** The header covers what stands at the page's top. */
  const revealCell = useSameFunction((cell: RevealTarget, bottomOffset = 0) =>
    reveal.reveal(cell, { topOffset: tableRef.current?.headerHeight(), bottomOffset }),
  );
  // Handed down to every memoised row, where a new function on each render would redraw them all.
  const addColor = useSameFunction(onNewColor);

  // The yarn cells call `reveal` without a top offset, as they are in the header themselves and
  // can't be covered by it. Choosing a yarn patches its column by key; if the order thereby gains
  // its first coloured yarn or loses its last, `form.change` adapts the processes too.
  return (
    <WideTable
      ref={tableRef}
      page={page}
      header={{
        first: <Text style={wideTableStyles.text}>N.</Text>,
        last: <Text style={wideTableStyles.text}>数量</Text>,
        children: columns.map(({ key, name }, at) => (
          <YarnHeading key={key}>
            <TableAutoComplete
              formKey="cloth"
              label={`纱线 ${at + 1}`}
              placeholder="纱线"
              value={name}
              readOnly={isReadonly}
              fetchDataApi={getClothComplete}
              onValueChange={({ id, value, cloth_type }) =>
                form.change(state =>
                  withColumn(state, key, { id: textOf(id), name: value, type: textOf(cloth_type) }),
                )
              }
              onFocus={cell => reveal.reveal(cell, { bottomOffset: LIST_HEIGHT })}
              onBlur={reveal.clearActiveTarget}
              keyboard={keyboard}
            >
              <NewRecordButton label="+新纱线" onPress={() => onNewCloth(key)} />
            </TableAutoComplete>
          </YarnHeading>
        )),
      }}
    >
      <GridRows
        form={form}
        isReadonly={isReadonly}
        onFocus={revealCell}
        onBlur={reveal.clearActiveTarget}
        onNewColor={addColor}
      />
    </WideTable>
  );
}

/**
 * What is left out differs from row to row or is made in `GridRows` itself; the rest is passed on
 * to each row unchanged.
 */
type RowsProps = Omit<RowProps, 'row' | 'number' | 'onChangeQuantity'>;

/** By itself, so that a typed quantity leaves the table around the rows alone. */
function GridRows({ form, ...cells }: RowsProps) {
  const rows = useStore(form, state => state.rows);
  // One function for all rows: each passes its own id, so `memo` sees the same prop every time.
  const changeQuantity = useSameFunction((rowId: string, text: string) =>
    form.change(state => withRowQuantity(state, rowId, text)),
  );
  // The key is the row's id and the number its position. When row 2 of 3 is deleted, the third row
  // keeps its fields and is merely renumbered to 2.
  const drawn = rows.map((row, at) => (
    <GridRow
      key={row.id}
      {...cells}
      form={form}
      row={row}
      number={at + 1}
      onChangeQuantity={changeQuantity}
    />
  ));
  // Of 25 rows, 10 are drawn at once and 15 later. A single row needs no total, and a total of 0
  // shows as blank. The total's empty cells are counted from the first row, so that they line up
  // with the yarns above.
  return (
    <>
      {drawn.slice(0, ROWS_AT_ONCE)}
      {rows.length > ROWS_AT_ONCE && <DrawnLater>{drawn.slice(ROWS_AT_ONCE)}</DrawnLater>}
      {rows.length > 1 && (
        <WideRow
          first={<Text style={wideTableStyles.text}>合计</Text>}
          last={<Text style={wideTableStyles.text}>{totalQuantity(rows) || ''}</Text>}
        >
          {rows[0]?.products.map(({ key }) => (
            <View key={key} style={[wideTableStyles.cell, yarnColumnStyles.yarn]} />
          ))}
        </WideRow>
      )}
    </>
  );
}

/** What the screen can't show yet doesn't hold up what it does. */
function DrawnLater({ children }: { children: ReactNode }) {
  // The first render gets `false` and draws nothing; React then renders again with `true` at low
  // priority. From then on the value stays `true`, so edits in these rows show without delay.
  return useDeferredValue(true, false) && children;
}

interface RowProps {
  form: YarnFormStore;
  row: ColorRow;
  number: number;
  isReadonly: boolean;
  onChangeQuantity: (rowId: string, text: string) => void;
  /**
   * Colour cells pass the height of their list, 210; without an offset it counts as 0.
   */
  onFocus: (cell: RevealTarget, bottomOffset?: number) => void;
  onBlur: () => void;
  onNewColor: (rowId: string, column: number) => void;
}

/** What is typed into one row draws no other. */
const GridRow = memo(function GridRow({
  form,
  row,
  number,
  isReadonly,
  onChangeQuantity,
  ...cells
}: RowProps) {
  // A long press on the number deletes the row, by id and from the state at the time of
  // confirming. `isReadonly` closes this and the colour cells, but isn't passed to the quantity.
  return (
    <WideRow
      first={
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`第${number}行`}
          disabled={isReadonly}
          onLongPress={() => askToDelete(() => form.change(state => withoutRow(state, row.id)))}
          style={styles.number}
        >
          <Text style={wideTableStyles.text}>{number}</Text>
        </Pressable>
      }
      last={
        <QuantityInput
          label={`数量 ${number}`}
          quantity={row.quantity}
          onChange={text => onChangeQuantity(row.id, text)}
          onFocus={cells.onFocus}
        />
      }
    >
      {row.products.map((color, column) => (
        <ColorPair
          key={color.key}
          form={form}
          rowId={row.id}
          column={column}
          place={`${number}-${column + 1}`}
          color={color}
          isReadonly={isReadonly}
          {...cells}
        />
      ))}
    </WideRow>
  );
});

interface PairProps extends Pick<RowProps, 'form' | 'isReadonly' | 'onFocus' | 'onBlur' | 'onNewColor'> {
  rowId: string;
  column: number;
  /** Tells its fields from those of other rows and yarns. */
  place: string;
  /**
   * Stays the same object while the row's quantity or another cell changes, so this pair isn't
   * redrawn then.
   */
  color: ColorCell;
}

/** One yarn's colour in one row, looked up by its number or its name. */
const ColorPair = memo(function ColorPair({ form, rowId, column, place, color, ...cells }: PairProps) {
  const { isReadonly, onFocus, onBlur, onNewColor } = cells;
  const choose = (picked: PickedColor) => {
    // On false the store has already emptied the cell, and only the message is left to do. Only
    // the first yarn is checked for repeats, which is why the message names yarn 1.
    if (form.chooseColor(rowId, column, picked)) return;
    useAppStore.getState().actions.showToast({ message: '纱线1颜色 不允许重复' });
  };
  // Every second yarn, starting with column 1. The read-only background comes later in the style
  // list and wins over the tint.
  const isTinted = column % 2 === 1;
  // Called as a plain function. As a component defined in here it would be a new type on each
  // render, and its input would be mounted anew and lose the focus.
  const field = (
    formKey: 'colorNo' | 'colorName',
    label: string,
    value: string,
    colorOf: (option: CompleteRow) => Omit<PickedColor, 'colorId'>,
  ) => (
    <View
      style={[
        wideTableStyles.cell,
        yarnColumnStyles.half,
        isTinted && styles.tinted,
        isReadonly && styles.readonly,
      ]}
    >
      <TableAutoComplete
        formKey={formKey}
        label={`${label} ${place}`}
        value={value}
        readOnly={isReadonly}
        fetchDataApi={formKey === 'colorNo' ? getColorNoComplete : getColorNameComplete}
        onValueChange={option => choose({ ...colorOf(option), colorId: textOf(option.id) })}
        onFocus={cell => onFocus(cell, LIST_HEIGHT)}
        onBlur={onBlur}
      >
        <NewRecordButton label="+新颜色" onPress={() => onNewColor(rowId, column)} />
      </TableAutoComplete>
    </View>
  );
  // Either field sets number, name and id together, so they can't drift apart. An option's `value`
  // is the number in the first lookup and the name in the second; the other half comes from
  // `color_name` or `color_no`.
  return (
    <View style={[yarnColumnStyles.yarn, yarnColumnStyles.pair]}>
      {field('colorNo', '色号', color.colorCode, ({ value, color_name }) => ({
        colorCode: value,
        colorName: textOf(color_name),
      }))}
      {field('colorName', '颜色', color.colorName, ({ value, color_no }) => ({
        colorCode: textOf(color_no),
        colorName: value,
      }))}
    </View>
  );
});

function askToDelete(onConfirm: () => void): void {
  Keyboard.dismiss();
  // Only the second button calls `onConfirm`; cancelling leaves the row alone.
  Alert.alert('确定要删除这一行吗？', undefined, [
    { text: '取消', style: 'cancel' },
    { text: '确定', style: 'destructive', onPress: onConfirm },
  ]);
}

/**
 * The number stretches over its cell, so the long press isn't limited to the digits.
 */
const styles = StyleSheet.create({
  number: { flex: 1, alignSelf: 'stretch', justifyContent: 'center' },
  tinted: { backgroundColor: HEADER_BLUE },
  readonly: { backgroundColor: normalColors.pageBg },
});
