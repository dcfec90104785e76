/*
 * Draws a table with a row for each colour: its number, the colour's code and name in each shown
 * yarn column, and an input for the quantity. The quantities belong to `sendOut` and are looked up
 * by row id; typing goes out through `onChangeQuantity`, so the table keeps no state of its own.
 * From two rows on, a line with the total follows. Heading, rows and total leave out the same
 * columns, which keeps cells beneath their headings.
 */
import { memo } from 'react';
import { View } from 'react-native';
import type { RevealTarget } from '#/ui/keyboard/revealFocusedInput';
import { Text } from '#/ui/Text';
import { useSameFunction } from '#/utils/useSameFunction';
import type { ColorCell, ColorRow, YarnColumn } from './colorRows';
import { QuantityInput } from './QuantityInput';
import { type OutsourcingRow, quantityOfRow, sumOfSendOut } from './sendOuts';
import { WideRow, WideTable, wideTableStyles } from './WideTable';
import { YarnHeading, yarnColumnStyles } from './YarnHeading';

interface Props {
  /**
   * Matched to each row's `products` by index, so both must have the same order.
   */
  columns: readonly YarnColumn[];
  /** The colour rows of this send-out. Their own quantities aren't shown. */
  rows: readonly ColorRow[];
  /**
   * Only `outingData` is needed, so anything that carries quantities in that form will do.
   */
  sendOut: Pick<OutsourcingRow, 'outingData'>;
  /** Heads the quantities. */
  processName: string;
  onChangeQuantity: (rowId: string, quantity: string) => void;
  /** For `reveal` of the form around it. */
  onFocusQuantity?: (field: RevealTarget) => void;
}

/** How many pieces of each colour a send-out takes to its factory, or brings back. */
export function ProcessPopupTable({
  columns,
  rows,
  sendOut,
  processName,
  onChangeQuantity,
  onFocusQuantity,
}: Props) {
  // Callers may pass a new function at each render. These two keep one identity, without which
  // `memo` on QuantityRow would have no effect.
  const changeQuantity = useSameFunction(onChangeQuantity);
  const focusQuantity = useSameFunction((field: RevealTarget) => onFocusQuantity?.(field));
  // The first column is shown even without a name, the others only with one. Names of "A", "" and
  // "B" show columns 0 and 2; two empty names still show column 0. QuantityRow repeats this test
  // for its cells, so change both together.
  const isShown = (at: number) => at === 0 || columns[at]?.name !== '';

  return (
    <WideTable
      hasIndicator={true}
      header={{
        first: <Text style={wideTableStyles.text}>N.</Text>,
        last: <Text style={wideTableStyles.text}>{processName}</Text>,
        children: columns.map(
          ({ key, name }, at) =>
            isShown(at) && (
              <YarnHeading key={key}>
                <Text style={wideTableStyles.text}>{name}</Text>
              </YarnHeading>
            ),
        ),
      }}
    >
      {rows.map((row, at) => (
        <QuantityRow
          key={row.id}
          number={at + 1}
          row={row}
          columns={columns}
          quantity={quantityOfRow(sendOut, row.id)}
          onChange={changeQuantity}
          onFocus={focusQuantity}
        />
      ))}
      {rows.length > 1 && (
        <WideRow
          first={<Text style={wideTableStyles.text}>合计</Text>}
          last={<Text style={wideTableStyles.text}>{sumOfSendOut(sendOut)}</Text>}
        >
          {columns.map(
            ({ key }, at) =>
              isShown(at) && <View key={key} style={[wideTableStyles.cell, yarnColumnStyles.yarn]} />,
          )}
        </WideRow>
      )}
    </WideTable>
  );
}

interface RowProps {
  number: number;
  row: ColorRow;
  columns: readonly YarnColumn[];
  /**
   * The quantity of this row alone, as a string. It stays equal while another row is typed into,
   * so `memo` can skip this one; with the whole send-out as a prop, each keystroke would draw all
   * rows.
   */
  quantity: string;
  onChange: (rowId: string, quantity: string) => void;
  onFocus: (field: RevealTarget) => void;
}

/** Typing into one row draws no other. */
const QuantityRow = memo(function QuantityRow({
  number,
  row,
  columns,
  quantity,
  onChange,
  onFocus,
}: RowProps) {
  // The input's label joins the number and the first colour's name: "3 red" for a third row in
  // red, or just "3" when there is no name, as `trim` takes off the space.
  return (
    <WideRow
      first={<Text style={wideTableStyles.text}>{number}</Text>}
      last={
        <QuantityInput
          label={`${number} ${row.products[0]?.colorName ?? ''}`.trim()}
          quantity={quantity}
          onChange={text => onChange(row.id, text)}
          onFocus={onFocus}
        />
      }
    >
      {row.products.map((color, at) =>
        at === 0 || columns[at]?.name !== '' ? <ColorPair key={color.key} color={color} /> : null,
      )}
    </WideRow>
  );
});

/**
 * Code and name each take half of one yarn column, under a single heading. An empty text still
 * gets its cell, so the grid stays whole.
 */
function ColorPair({ color: { colorCode, colorName } }: { color: ColorCell }) {
  return (
    <View style={[yarnColumnStyles.yarn, yarnColumnStyles.pair]}>
      {[colorCode, colorName].map((text, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: number and name keep their places.
        <View key={at} style={[wideTableStyles.cell, yarnColumnStyles.half]}>
          <Text style={wideTableStyles.text}>{text}</Text>
        </View>
      ))}
    </View>
  );
}
