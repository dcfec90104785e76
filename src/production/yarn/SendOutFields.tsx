/*
 * Renders the fields of each send-out of one process: a table of quantities, then factory, date,
 * price and notes. It keeps no draft itself. Edits go to the owner through `change` as functions
 * from the current list to the next one, so that an edit that comes late builds on the newest list
 * and not on the one rendered. Send-outs are identified by `key`, never by their place in the
 * rendered list.
 */
import { type ReactNode, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import type { CompleteSource } from '#/data/autoCompleteSources';
import { Button } from '#/ui/Button';
import { FormRow } from '#/ui/form/FormRow';
import { TextRow } from '#/ui/form/TextRow';
import { TextInput } from '#/ui/input/TextInput';
import { normalColors } from '#/ui/theme';
import { useSameFunction } from '#/utils/useSameFunction';
import type { ColorRow, YarnColumn } from './colorRows';
import { DateField } from './DateField';
import { FactoryField } from './FactoryField';
import type { FieldReveal } from './ProcessPopup';
import { ProcessPopupTable } from './ProcessPopupTable';
import {
  type ChangeSendOuts,
  chooseFactory,
  type OutsourcingRow,
  typedPrice,
  withSendOut,
  withTypedQuantity,
} from './sendOuts';

interface Props {
  processName: string;
  columns: readonly YarnColumn[];
  /** The colour rows of a send-out. */
  rowsOf: (sendOut: OutsourcingRow) => readonly ColorRow[];
  sendOuts: readonly OutsourcingRow[];
  /**
   * Takes an edit, not a finished list. Passing a list made from `sendOuts` would undo whatever
   * changed since the last render.
   */
  change: ChangeSendOuts;
  fetchFactories: CompleteSource;
  lookUpPrice: (factoryId: string) => Promise<string | undefined>;
  /** Opens the host's page; its factory then goes through `chooseFactory`. */
  onNewFactory: (sendOut: OutsourcingRow, typedName: string) => void;
  /** "分货"; without it the send-outs can't be divided. */
  onDivide?: (sendOut: OutsourcingRow) => void;
  /** How far down each send-out begins. */
  onPlace?: (key: string, y: number) => void;
  /**
   * False leaves out the price row alone: the choice of a factory still hands on `lookUpPrice`.
   */
  showsPrices: boolean;
  /**
   * One object serves all fields. A field that gets the focus names itself as the target to bring
   * into sight.
   */
  reveal: FieldReveal;
}

/** The send-outs of one process: to each factory its quantities, with date, price and notes. */
export function SendOutFields({ sendOuts, change, rowsOf, ...props }: Props) {
  // The fragment adds no view, so the `y` for `onPlace` counts from the container around these
  // fields. A quantity looks up its send-out inside the edit, in `current`: the `index` of the map
  // belongs to the render and serves only for the dividing line, which the first send-out goes
  // without.
  return (
    <>
      {sendOuts.map((sendOut, index) => (
        <View
          key={sendOut.key}
          onLayout={({ nativeEvent }) => props.onPlace?.(sendOut.key, nativeEvent.layout.y)}
          style={index > 0 && styles.next}
        >
          <View style={styles.table}>
            <ProcessPopupTable
              columns={props.columns}
              rows={rowsOf(sendOut)}
              sendOut={sendOut}
              processName={props.processName}
              onChangeQuantity={(rowId, quantity) =>
                change(current =>
                  withTypedQuantity(
                    current,
                    current.findIndex(({ key }) => key === sendOut.key),
                    rowId,
                    quantity,
                  ),
                )
              }
              onFocusQuantity={props.reveal.reveal}
            />
          </View>
          <Details {...props} sendOut={sendOut} change={change} />
        </View>
      ))}
    </>
  );
}

/**
 * The table's own props stay behind in `SendOutFields`; in place of the list comes the one
 * send-out that is edited.
 */
interface DetailsProps extends Omit<Props, 'sendOuts' | 'rowsOf' | 'columns'> {
  sendOut: OutsourcingRow;
}

function Details({ sendOut, change, processName, reveal, ...props }: DetailsProps) {
  const { key, company, date, price, mark } = sendOut;
  // Patches this send-out alone, for date, price and notes. `typedPrice` returns a whole patch,
  // not just a text. The factory takes another way, `chooseFactory`, because its choice also
  // involves looking up a price.
  const set = (patch: Partial<OutsourcingRow>) => change(current => withSendOut(current, key, patch));
  // Labels are put together from the process name: "染色" gives "染色公司", "染色日期" and "染色单价". The notes
  // stand in a bare input without a label, so their placeholder is what names the process there.
  return (
    <>
      <FormRow label={`${processName}公司`} required={true}>
        <FactoryField
          processName={processName}
          company={company}
          onChoose={chosen => chooseFactory(change, key, chosen, props.lookUpPrice)}
          fetchFactories={props.fetchFactories}
          onNewFactory={typedName => props.onNewFactory(sendOut, typedName)}
          reveal={reveal}
        />
        {props.onDivide && (
          <Button
            text="分货"
            outlined={true}
            onPress={() => props.onDivide?.(sendOut)}
            style={styles.divide}
          />
        )}
      </FormRow>
      <FormRow label={`${processName}日期`} required={true}>
        <DateField
          label={`${processName}日期`}
          date={date}
          onChange={text => set({ date: text })}
          reveal={reveal}
        />
      </FormRow>
      {props.showsPrices && (
        <RevealedRow reveal={reveal}>
          {focus => (
            <TextRow
              label={`${processName}单价`}
              value={price}
              onChangeText={text => set(typedPrice(text))}
              keyboardType="decimal-pad"
              selectTextOnFocus={true}
              {...focus}
            />
          )}
        </RevealedRow>
      )}
      <RevealedRow reveal={reveal}>
        {focus => (
          <TextInput
            placeholder={`填写${processName}注意事项...`}
            placeholderTextColor={normalColors.placeholderGray}
            value={mark}
            onChangeText={text => set({ mark: text })}
            multiline={true}
            numberOfLines={3}
            textAlignVertical="top"
            style={styles.notes}
            {...focus}
          />
        )}
      </RevealedRow>
    </>
  );
}

interface RevealedRowProps {
  reveal: FieldReveal;
  /**
   * A function, so that the field inside can spread the two handlers over its own props while the
   * view to be revealed stays in `RevealedRow`.
   */
  children: (focus: { onFocus: () => void; onBlur: () => void }) => ReactNode;
}

/** Clear of the keyboard while its field is edited. */
export function RevealedRow({ reveal, children }: RevealedRowProps) {
  const row = useRef<View>(null);
  // Hands over the ref of the whole row, not of the input, so the label comes into sight together
  // with its field.
  const focused = useSameFunction(() => reveal.reveal(row));
  // Without `collapsable={false}` Android may drop a view that draws nothing, and the ref would
  // have nothing to measure.
  return (
    <View ref={row} collapsable={false}>
      {children({ onFocus: focused, onBlur: reveal.clearActiveTarget })}
    </View>
  );
}

/**
 * The thick top border of `next` has the page's colour, so it looks like a gap between two
 * send-outs.
 */
const styles = StyleSheet.create({
  next: { borderTopWidth: 4, borderTopColor: normalColors.pageBg },
  table: { padding: 10 },
  divide: { minHeight: 36, paddingHorizontal: 12 },
  notes: {
    height: 90,
    margin: 16,
    padding: 8,
    fontSize: 15,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.hairlineSeparator,
  },
});
