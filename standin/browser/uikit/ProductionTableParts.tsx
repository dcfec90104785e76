/*
 * Shows production tables that are wider than the screen, both inline and inside a popup form,
 * over one set of sample yarns and colours. The page passes its scroll position and the height
 * above the long table to that table as shared values. The two inline tables and the popup's
 * fields edit the same send-outs, so a quantity typed in one reaches the others. A second popup
 * for choosing colours is opened from within the form.
 */
import { useState } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';
import { getFactoryComplete } from '#/data/autoCompleteSources';
import type { ColorRow, YarnColumn } from '#/production/yarn/colorRows';
import { DyeingColorSelectPopup } from '#/production/yarn/DyeingColorSelectPopup';
import { ProcessPopup, ProcessPopupForm } from '#/production/yarn/ProcessPopup';
import { ProcessPopupTable } from '#/production/yarn/ProcessPopupTable';
import { SendOutFields } from '#/production/yarn/SendOutFields';
import { newSendOut, withTypedQuantity } from '#/production/yarn/sendOuts';
import { WideRow, WideTable, wideTableStyles } from '#/production/yarn/WideTable';
import { Text } from '#/ui/Text';
import { SampleButton } from './Sample';

/**
 * Names of uneven length, so that cells are tried with both short and long text. They also serve
 * as keys and must stay distinct.
 */
const yarns = ['Merino yarn', 'Cotton jersey, combed and mercerised', 'Linen'];
const colors = ['Red', 'Navy blue, washed out twice', 'Undyed', 'Yellow'];
/**
 * The narrow inline table uses only the first of these columns.
 */
const columns: YarnColumn[] = yarns.map((name, at) => ({ key: name, id: String(at), name, type: '2' }));
/**
 * One row for each colour, with one product for each yarn in the order of the columns. The page
 * cuts columns and products to the same length, which matches them only while both keep this
 * order. The colour shifts by one per yarn and wraps round: row 3 with yarn 2 gives code 05 and
 * colour 5 % 4 = 1, the navy blue. The colour id follows the row alone.
 */
const rows: ColorRow[] = colors.map((_, row) => ({
  id: String(row),
  quantity: '',
  remark: '',
  products: yarns.map((key, yarn) => ({
    key,
    colorCode: `0${row + yarn}`,
    colorName: colors[(row + yarn) % colors.length] ?? '',
    colorId: String(row),
  })),
}));

/** Tables wider than the screen, with the header that stays at the top of a long one. */
export function ProductionTableParts() {
  // The initialiser runs on mount only. It makes one send-out in which every row has 1200, keyed
  // by the row's id. Quantities typed inline go to the send-out at index 0, and the tables fall
  // back to an empty one if the list ever has none.
  const [sendOuts, setSendOuts] = useState(() => [
    newSendOut(
      '2026-12-21',
      rows.map(({ id }) => ({ key: id, quantity: '1200' })),
    ),
  ]);
  const [isOpen, setOpen] = useState(false);
  // Separate from the flag above, so the colour popup can close while the form beneath it stays
  // open.
  const [isDividing, setDividing] = useState(false);
  // A shared value rather than state, so scrolling does not render the whole page again on each
  // event.
  const offset = useSharedValue(0);
  // Set from the layout of the first block in the scroll view. As nothing precedes that block, its
  // height is also the distance from the top of the content to the long table. It is measured
  // again whenever that block changes height.
  const heightAbove = useSharedValue(0);
  // Runs as a worklet on the UI thread, so it may touch shared values but must not call ordinary
  // React setters directly.
  const onScroll = useAnimatedScrollHandler(event => {
    offset.set(event.contentOffset.y);
  });
  // Accepts numbers too, since the long table passes its row numbers and quantities unconverted.
  const text = (label: string | number) => <Text style={wideTableStyles.text}>{label}</Text>;

  return (
    <Animated.ScrollView
      testID="page"
      onScroll={onScroll}
      scrollEventThrottle={16}
      keyboardShouldPersistTaps="handled"
    >
      <View
        onLayout={({ nativeEvent }) => heightAbove.set(nativeEvent.layout.height)}
        style={{ padding: 10, gap: 20 }}
      >
        <SampleButton label="Send-outs" onPress={() => setOpen(true)} />
        {[columns, columns.slice(0, 1)].map(shown => (
          <ProcessPopupTable
            key={shown.length}
            columns={shown}
            rows={rows.map(row => ({ ...row, products: row.products.slice(0, shown.length) }))}
            sendOut={sendOuts[0] ?? newSendOut('2026-12-21', [])}
            processName="针织"
            onChangeQuantity={(rowId, quantity) =>
              setSendOuts(current => withTypedQuantity(current, 0, rowId, quantity))
            }
          />
        ))}
      </View>
      <WideTable
        page={{ offset, heightAbove }}
        header={{
          first: text('N.'),
          last: text('数量'),
          children: yarns.map(name => (
            <View
              key={name}
              style={[
                wideTableStyles.cell,
                wideTableStyles.headerCell,
                wideTableStyles.growing,
                { width: 140 },
              ]}
            >
              {text(name)}
            </View>
          )),
        }}
      >
        {Array.from({ length: 30 }, (_, row) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the rows stay as they are.
          <WideRow key={row} first={text(row + 1)} last={text(row * 10)}>
            {yarns.map((name, yarn) => (
              <View key={name} style={[wideTableStyles.cell, wideTableStyles.growing, { width: 140 }]}>
                {text(colors[(row + yarn) % colors.length] ?? '')}
              </View>
            ))}
          </WideRow>
        ))}
      </WideTable>
      <View style={{ height: 500 }} />
      <ProcessPopup visible={isOpen} onClose={() => setOpen(false)}>
        <ProcessPopupForm title="染洗外发" onClose={() => setOpen(false)} onConfirm={() => setOpen(false)}>
          {reveal => (
            <SendOutFields
              processName="染洗"
              columns={columns}
              rowsOf={() => rows}
              sendOuts={sendOuts}
              change={setSendOuts}
              fetchFactories={query => getFactoryComplete(query, 6)}
              lookUpPrice={async id => `${id.length}.5`}
              onNewFactory={() => {}}
              onDivide={() => setDividing(true)}
              showsPrices={true}
              reveal={reveal}
            />
          )}
        </ProcessPopupForm>
        <DyeingColorSelectPopup
          visible={isDividing}
          onClose={() => setDividing(false)}
          colors={colors.map((colorName, at) => ({ id: String(at), colorNo: `0${at}`, colorName }))}
          value={['1']}
          onConfirm={() => {}}
        />
      </ProcessPopup>
    </Animated.ScrollView>
  );
}
