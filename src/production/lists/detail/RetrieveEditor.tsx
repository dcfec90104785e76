/*
 * Form in which one retrieve of a send-out is entered or changed. Its draft starts from the edited
 * retrieve or else from the send-out; the fields draw from state and write through `change`, while
 * checking and saving read the ref. `useProcessOrderSave` gets the check, the request to send and
 * what to do afterwards, and gives back the handler of the confirming button.
 */
import { StyleSheet, View } from 'react-native';
import { FormRow } from '#/ui/form/FormRow';
import { formStyles } from '#/ui/form/formStyles';
import { TextRow } from '#/ui/form/TextRow';
import { Switch } from '#/ui/Switch';
import { Text } from '#/ui/Text';
import { useDraftStateWithRef } from '#/ui/useDraftStateWithRef';
import { hasDigit, typedDecimal } from '#/utils/numberText';
import { DateField } from '../../yarn/DateField';
import { ProcessPopupForm } from '../../yarn/ProcessPopup';
import { ProcessPopupTable } from '../../yarn/ProcessPopupTable';
import type { ProductionProcess } from '../../yarn/productionSettings';
import { RevealedRow } from '../../yarn/SendOutFields';
import type { RetrieveRecord, SendOutRecord } from '../../yarn/yarnProduction';
import { buildRetrievePayload } from '../processOrders';
import { useProcessOrderSave } from '../useProcessOrderSave';
import { newRetrieve, type RetrieveDraft, retrieveToEdit } from './retrieveDraft';

interface Props {
  orderId: string;
  process: Pick<ProductionProcess, 'id' | 'name' | 'isPaidByWeight'>;
  sendOut: SendOutRecord;
  /** Changed in place of a new one. */
  edited?: RetrieveRecord;
  /** Reads the order again; a saved popup stays open until then. */
  refresh: () => unknown;
  onClose: () => void;
}

/** What comes back of a send-out at one time, in a `ProcessPopup`. */
export function RetrieveEditor({ orderId, process, sendOut, edited, refresh, onClose }: Props) {
  const { name, isPaidByWeight } = process;
  // Both cases are brought into the same shape, so the fields below needn't know whether a
  // retrieve is new.
  const [draft, setDraft, latest] = useDraftStateWithRef<RetrieveDraft>(() =>
    edited ? retrieveToEdit(edited) : newRetrieve(sendOut),
  );
  // Builds on the ref, since `draft` in a handler is that of the draw it came from: with a weight
  // and then a date changed before the next draw, the weight would be lost.
  const change = (patch: Partial<RetrieveDraft>) => setDraft({ ...latest.current, ...patch });

  const { isSaving, pressSave } = useProcessOrderSave({
    orderId,
    processId: String(process.id),
    // A weight without a digit is refused, but only where the process is paid by weight. Elsewhere
    // its field isn't drawn, and asking for it would make saving impossible.
    findIssue: () => (isPaidByWeight && !hasDigit(latest.current.amount) ? '公斤数必填' : undefined),
    request() {
      // Read from the ref when the request is made, so that the last thing typed is sent.
      const { rows, outingData, date, amount, finished } = latest.current;
      // Price and fitted cloth come from the edited retrieve where there is one, so a change keeps
      // the values that retrieve has; a new one takes over those of its send-out. The order id is
      // that of the send-out in both cases.
      const retrieve = buildRetrievePayload({
        process_order_id: sendOut.process_order_id,
        date,
        edml_price: (edited ?? sendOut).edml_price,
        kilogram: amount,
        finishes: finished,
        clothFit: (edited ?? sendOut).givenClothFit,
        rows,
        quantities: outingData,
        process_order_retrieve_id: edited?.process_order_retrieve_id,
      });
      // The action has to agree with the payload: 'retrieveUpdate' goes with the id of the edited
      // retrieve, which is undefined for an insert.
      return { action: edited ? 'retrieveUpdate' : 'retrieveInsert', fields: { retrieve } };
    },
    refresh,
    onClose,
  });

  // For the name '缝合' the title is '缝合取回', or '编辑缝合取回' when a retrieve is edited. In the table, a
  // typed quantity replaces the entry of `outingData` whose `key` is the row's id; the other
  // entries are kept as they are, and an id without an entry changes nothing.
  return (
    <ProcessPopupForm
      title={`${edited ? '编辑' : ''}${name}取回`}
      onClose={onClose}
      onConfirm={pressSave}
      isSaving={isSaving}
    >
      {reveal => (
        <>
          <FormRow label={`${name}公司`}>
            <Text style={formStyles.text}>{sendOut.factory_name}</Text>
          </FormRow>
          <FormRow label="取回日期" required={true}>
            <DateField
              label="取回日期"
              date={draft.date}
              onChange={date => change({ date })}
              reveal={reveal}
            />
          </FormRow>
          {isPaidByWeight && (
            <RevealedRow reveal={reveal}>
              {focus => (
                <TextRow
                  label="公斤数"
                  required={true}
                  value={draft.amount}
                  onChangeText={text => change({ amount: typedDecimal(text) })}
                  keyboardType="decimal-pad"
                  selectTextOnFocus={true}
                  {...focus}
                />
              )}
            </RevealedRow>
          )}
          <FormRow label={`${name}完成`}>
            <Switch
              accessibilityLabel={`${name}完成`}
              checked={draft.finished}
              onChange={finished => change({ finished })}
            />
          </FormRow>
          {draft.rows.length > 0 && (
            <View style={styles.table}>
              <ProcessPopupTable
                columns={draft.columns}
                rows={draft.rows}
                sendOut={draft}
                processName={name}
                onChangeQuantity={(rowId, quantity) =>
                  change({
                    outingData: latest.current.outingData.map(entry =>
                      entry.key === rowId ? { ...entry, quantity } : entry,
                    ),
                  })
                }
                onFocusQuantity={reveal.reveal}
              />
            </View>
          )}
        </>
      )}
    </ProcessPopupForm>
  );
}

const styles = StyleSheet.create({ table: { padding: 10 } });
