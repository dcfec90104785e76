import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { WideRow, WideTable, wideTableStyles } from '../../yarn/WideTable';
import type { ClothFit, FittedQuantity, RetrieveRecord } from '../../yarn/yarnProduction';
import { type ReadonlyRow, readonlyRowsOf, totalOf } from './readonlyRows';

interface Props {
  clothFit: ClothFit;
  quantityFit: readonly FittedQuantity[];
  /** Heads the quantities; "数量" does without it. */
  extraName?: string;
  /** What all of it costs, and what came back of it; empty where that isn't told. */
  money?: string;
  retrieveMoney?: string;
  retrieveData?: readonly RetrieveRecord[];
  showPrice: boolean;
  /** Tells how much came back by weight, too. */
  openCostsCalculation?: boolean;
}

/** A column of quantities: what it is headed with, and what stands below its last row. */
interface QuantityColumn {
  title: string;
  date: string;
  quantityOf: (row: ReadonlyRow) => string;
  /** A line each. */
  amounts: string[];
}

/** How a quantity is spread over yarns and colours, and what has come back of it so far. */
export function ProcessReadonlyTable({
  clothFit,
  quantityFit,
  extraName,
  money = '',
  retrieveMoney = '',
  retrieveData = [],
  showPrice,
  openCostsCalculation = false,
}: Props) {
  const rows = readonlyRowsOf(clothFit, quantityFit, retrieveData);
  if (rows.length === 0) return null;

  const columns: QuantityColumn[] = [
    {
      title: extraName || '数量',
      date: '',
      quantityOf: ({ quantity }) => quantity,
      amounts: [money, retrieveData.length > 1 ? retrieveMoney : ''].filter(
        amount => showPrice && amount !== '',
      ),
    },
    ...retrieveData.map(
      ({ fdml_kilogram, currency_symbol, fdml_money, ...retrieve }, at): QuantityColumn => ({
        title: '取回',
        date: retrieve.fmd_process_order_retrieve_date || retrieve.process_order_retrieve_date,
        quantityOf: ({ retrieveQuantities }) => retrieveQuantities[at] ?? '',
        amounts: [
          ...(openCostsCalculation ? [fdml_kilogram && `${fdml_kilogram}KG`] : []),
          ...(showPrice ? [fdml_money && currency_symbol + fdml_money] : []),
        ],
      }),
    ),
  ];
  const totals = columns.map(({ quantityOf }) => totalOf(rows.map(quantityOf)));
  const widths = columns.map(({ amounts }, at) =>
    widthOf([totals[at] ?? '', ...amounts], at === 0 ? QUANTITY_WIDTH : RETRIEVE_WIDTH),
  );
  const last = columns.length - 1;
  const yarnStyle = clothFit.length > 1 ? styles.yarn : styles.onlyYarn;

  const drawHeading = ({ title, date }: QuantityColumn) => (
    <View style={styles.numbers}>
      <Text style={styles.number}>{title}</Text>
      {date !== '' && <Text style={styles.amount}>{date}</Text>}
    </View>
  );
  const drawTotal = (at: number) => (
    <View style={styles.numbers}>
      <Text style={styles.number}>{totals[at]}</Text>
      {columns[at]?.amounts.map((amount, line) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: each kind of amount has its line.
        <Text key={line} style={styles.amount}>
          {amount}
        </Text>
      ))}
    </View>
  );
  /** Between the yarns and the last column, which the row draws itself. */
  const drawBetween = (draw: (column: QuantityColumn, at: number) => ReactNode, isHeader = false) =>
    columns.slice(0, last).map((column, at) => (
      <View
        // biome-ignore lint/suspicious/noArrayIndexKey: columns have no state.
        key={at}
        style={[wideTableStyles.cell, isHeader && wideTableStyles.headerCell, { width: widths[at] }]}
      >
        {draw(column, at)}
      </View>
    ));

  return (
    <WideTable
      hasIndicator={true}
      firstWidth={NUMBER_WIDTH}
      lastWidth={widths[last]}
      header={{
        first: <Text style={wideTableStyles.text}>N.</Text>,
        last: columns[last] && drawHeading(columns[last]),
        children: (
          <>
            {clothFit.map(({ cloth_name }, at) => (
              <View
                // biome-ignore lint/suspicious/noArrayIndexKey: a product may have one yarn twice.
                key={at}
                style={[wideTableStyles.cell, wideTableStyles.headerCell, wideTableStyles.growing, yarnStyle]}
              >
                <Text style={wideTableStyles.text}>{cloth_name}</Text>
              </View>
            ))}
            {drawBetween(drawHeading, true)}
          </>
        ),
      }}
    >
      {rows.map(row => {
        const drawQuantity = ({ quantityOf }: QuantityColumn) => (
          <View style={styles.numbers}>
            <Text style={styles.number}>{quantityOf(row) || '0'}</Text>
          </View>
        );
        return (
          <WideRow
            key={row.index}
            first={<Text style={wideTableStyles.text}>{row.index}</Text>}
            last={columns[last] && drawQuantity(columns[last])}
          >
            <YarnColors row={row} yarnStyle={yarnStyle} />
            {drawBetween(drawQuantity)}
          </WideRow>
        );
      })}
      <WideRow first={<Text style={wideTableStyles.text}>Tot</Text>} last={drawTotal(last)}>
        <View
          style={[
            wideTableStyles.cell,
            wideTableStyles.growing,
            clothFit.length > 1 ? { width: clothFit.length * YARN_WIDTH } : styles.onlyYarn,
          ]}
        />
        {drawBetween((_, at) => drawTotal(at))}
      </WideRow>
    </WideTable>
  );
}

/** All numbers above all names: so the line between them is level, however long one of them is. */
function YarnColors({ row: { perCloth }, yarnStyle }: { row: ReadonlyRow; yarnStyle: object }) {
  return (
    <View style={wideTableStyles.growing}>
      {(['colorCode', 'colorName'] as const).map(part => (
        <View key={part} style={styles.colors}>
          {perCloth.map((color, at) => (
            <View
              // biome-ignore lint/suspicious/noArrayIndexKey: as in the header.
              key={at}
              style={[wideTableStyles.cell, styles.color, wideTableStyles.growing, yarnStyle]}
            >
              <Text style={wideTableStyles.text}>{color[part]}</Text>
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}

const NUMBER_WIDTH = 37;
const YARN_WIDTH = 170;
const QUANTITY_WIDTH = 70;
const RETRIEVE_WIDTH = 75;
const DIGIT_WIDTH = 7;
const CELL_PADDING = 10;

/** A sum of money must not be broken. */
function widthOf(texts: readonly string[], least: number): number {
  const longest = Math.max(...texts.map(({ length }) => length));
  return Math.max(least, longest * DIGIT_WIDTH + CELL_PADDING);
}

const styles = StyleSheet.create({
  yarn: { width: YARN_WIDTH },
  /** Takes what the numbers leave. */
  onlyYarn: { width: 100 },
  colors: { flexGrow: 1, flexDirection: 'row' },
  color: { minHeight: 28 },
  numbers: { alignSelf: 'stretch', alignItems: 'flex-end' },
  number: { fontSize: 14, textAlign: 'right' },
  amount: { minHeight: 16, fontSize: 12, lineHeight: 16, textAlign: 'right', color: normalColors.grayText },
});
