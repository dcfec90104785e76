/*
 * Draws the production steps one below the other, each as a switch with its section beside it: a
 * single price, a card for each send-out, or nothing. What is shown comes from the form store, and
 * input goes back to it through `change`, `sendOutsOf` and `chooseFactory`. A toggle is first put
 * to `toggleRefusal`, and a refusal appears as a toast instead of changing the form. Quantities
 * aren't entered here: a card passes its place to `onOpen`, and the page opens the popup.
 */
import { Keyboard, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import { getFactoryComplete } from '#/data/autoCompleteSources';
import { useAppStore } from '#/store/useAppStore';
import { Button } from '#/ui/Button';
import { ChevronRightIcon } from '#/ui/icons/ChevronRightIcon';
import { TextInput } from '#/ui/input/TextInput';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { totalQuantity } from './colorRows';
import type { YarnFormStore } from './createYarnForm';
import { DateField } from './DateField';
import { FactoryField } from './FactoryField';
import { PriceTagIcon } from './PriceTagIcon';
import type { FieldReveal } from './ProcessPopup';
import { sectionOf, toggleRefusal, withToggledProcess } from './processSendOuts';
import type { ProcessStep } from './processSteps';
import { RevealedRow } from './SendOutFields';
import { type OutsourcingRow, sumOfSendOut, type TypedPrice, typedPrice, withSendOut } from './sendOuts';
import type { NewRecords } from './useNewRecords';

/** One send-out of one process. */
export interface SendOutPlace {
  /**
   * The `id` of the step; `key` names the send-out within it. The pair still finds the send-out
   * after a change has replaced its object in the store.
   */
  processId: number;
  key: string;
}

interface Props {
  form: YarnFormStore;
  reveal: FieldReveal;
  newRecords: NewRecords;
  /** Opens the popup with the quantities. */
  onOpen: (place: SendOutPlace) => void;
}

/** The processes that the goods pass through, each with its factories or its price. */
export function ProcessSections({ form, ...props }: Props) {
  const processes = useStore(form, state => state.processes);
  // The sections are joined into one string because a selector that returned a new array each time
  // would never compare equal, and the component would render without end. A string compares by
  // value. "price sendOuts" splits back into one entry for each process, which works as long as no
  // section name contains a space.
  const sections = useStore(form, state =>
    state.processes.map((_, at) => sectionOf(state, at)).join(' '),
  ).split(' ');

  // Both the check and the change use the store's state at the press, not that of the last render.
  // After a refusal the form stays as it was.
  function toggle(step: ProcessStep) {
    const refusal = toggleRefusal(form.getState(), step);
    if (refusal) useAppStore.getState().actions.showToast(refusal);
    else form.change(state => withToggledProcess(state, step.id));
  }

  // The number counts the active steps up to and including this one: with the first and third
  // active and the second not, the third shows 2. An arrow stands above each step but the first,
  // and a line fills the space below each but the last, however tall its section grows.
  return (
    <View style={styles.steps}>
      {processes.map((step, at) => (
        <View key={step.id} style={styles.step}>
          <View style={styles.buttons}>
            {at > 0 && <Text style={styles.arrow}>↓</Text>}
            <StepButton
              step={step}
              number={processes.slice(0, at + 1).filter(({ isActive }) => isActive).length}
              onPress={() => toggle(step)}
            />
            {at < processes.length - 1 && <View style={styles.connector} />}
          </View>
          <View style={styles.section}>
            {sections[at] === 'price' && <PriceCard form={form} step={step} reveal={props.reveal} />}
            {sections[at] === 'sendOuts' &&
              step.processConfig.Outsourcin.map(sendOut => (
                <SendOutCard key={sendOut.key} {...props} form={form} step={step} sendOut={sendOut} />
              ))}
          </View>
        </View>
      ))}
    </View>
  );
}

interface StepButtonProps {
  step: ProcessStep;
  /** Among the active ones. */
  number: number;
  onPress: () => void;
}

/**
 * An inactive step gets a number too but shows only its name. The mark for a required step is
 * there in both states.
 */
function StepButton({ step: { name, isActive, isRequired }, number, onPress }: StepButtonProps) {
  return (
    <Pressable
      accessibilityRole="switch"
      accessibilityLabel={name}
      accessibilityState={{ checked: isActive }}
      onPress={onPress}
      style={({ pressed }) => [styles.button, isActive && styles.active, pressed && styles.pressed]}
    >
      <Text style={[styles.buttonText, isActive && styles.activeText]}>
        {isActive ? `${number} ${name}` : name}
      </Text>
      {isRequired && <Text style={[styles.required, isActive && styles.activeRequired]}>(必选)</Text>}
    </Pressable>
  );
}

interface PriceProps {
  label: string;
  value: string;
  reveal: FieldReveal;
  /**
   * Gets the typed text as a patch for a send-out, which the callers spread into it or hand
   * straight to `set`.
   */
  onChange: (price: TypedPrice) => void;
}

/**
 * `focus` holds the props by which RevealedRow follows the input, so they must go on the TextInput
 * itself and not on the view around it.
 */
function PriceInput({ label, value, reveal, onChange }: PriceProps) {
  return (
    <RevealedRow reveal={reveal}>
      {focus => (
        <View style={styles.field}>
          <TextInput
            accessibilityLabel={label}
            placeholder={label}
            placeholderTextColor={normalColors.placeholderGray}
            value={value}
            onChangeText={text => onChange(typedPrice(text))}
            keyboardType="decimal-pad"
            selectTextOnFocus={true}
            style={styles.input}
            {...focus}
          />
          <PriceTagIcon />
        </View>
      )}
    </RevealedRow>
  );
}

/** One price for all that goes to this process's factories. */
function PriceCard({ form, step, reveal }: { form: YarnFormStore; step: ProcessStep; reveal: FieldReveal }) {
  // Shows the price of the first send-out, or an empty field if there is none, and writes what is
  // typed to every send-out of the step. After an entry they therefore all carry the same price.
  return (
    <View style={styles.card}>
      <PriceInput
        label={`${step.name}单价`}
        value={step.processConfig.Outsourcin[0]?.price ?? ''}
        reveal={reveal}
        onChange={price =>
          form.sendOutsOf(step.id)(sendOuts => sendOuts.map(sendOut => ({ ...sendOut, ...price })))
        }
      />
    </View>
  );
}

interface CardProps extends Props {
  step: ProcessStep;
  sendOut: OutsourcingRow;
}

function SendOutCard({ form, step, sendOut, reveal, newRecords, onOpen }: CardProps) {
  const { id: processId, name, factoryClassId } = step;
  const { key, company, date, price, mark } = sendOut;
  const showsPrices = useStore(form, state => state.settings.showsPrices);
  // Merges a patch into this one send-out, found by its `key`; the others of the process are left
  // to `withSendOut` unchanged.
  const set = (patch: Partial<OutsourcingRow>) =>
    form.sendOutsOf(processId)(sendOuts => withSendOut(sendOuts, key, patch));
  // The choice goes through the store's own method instead of `set`. It is also handed to
  // `openNewFactory`, so a factory that has just been created lands in the card from which it was
  // opened.
  const chooseFactory = (chosen: OutsourcingRow['company']) => form.chooseFactory(processId, key, chosen);
  // Shared by the status line and the button. The keyboard is dismissed first, so that it isn't
  // left standing over the popup.
  const open = () => {
    Keyboard.dismiss();
    onOpen({ processId, key });
  };

  return (
    <View style={styles.card}>
      <Pressable accessibilityRole="button" hitSlop={8} onPress={open} style={styles.status}>
        <Text style={styles.pending}>{`待${name}`}</Text>
        <PlannedCount form={form} sendOut={sendOut} />
        <ChevronRightIcon />
      </Pressable>
      <View style={styles.line}>
        <View style={[styles.field, styles.factory]}>
          <FactoryField
            processName={name}
            placeholder={`${name}公司`}
            debounce={true}
            company={company}
            onChoose={chooseFactory}
            fetchFactories={query => getFactoryComplete(query, factoryClassId)}
            onNewFactory={factoryName =>
              newRecords.openNewFactory({ factoryName, processID: processId }, chooseFactory)
            }
            reveal={reveal}
          />
        </View>
        <Button
          text="分货"
          outlined={true}
          onPress={open}
          style={styles.divide}
          textStyle={styles.divideText}
        />
      </View>
      <View style={styles.field}>
        <DateField label={`${name}日期`} date={date} onChange={text => set({ date: text })} reveal={reveal} />
      </View>
      {showsPrices && <PriceInput label={`${name}单价`} value={price} reveal={reveal} onChange={set} />}
      <RevealedRow reveal={reveal}>
        {focus => (
          <TextInput
            placeholder={`填写${name}注意事项`}
            placeholderTextColor={normalColors.placeholderGray}
            value={mark}
            onChangeText={text => set({ mark: text })}
            multiline={true}
            numberOfLines={3}
            textAlignVertical="top"
            style={[styles.field, styles.notes]}
            {...focus}
          />
        )}
      </RevealedRow>
    </View>
  );
}

/** All that is planned, until the send-out has quantities of its own. */
function PlannedCount({ form, sendOut }: { form: YarnFormStore; sendOut: OutsourcingRow }) {
  // Subscribes here and not in the card, so that a new planned total draws only this text again.
  // With quantities of 30 and 20 it shows 50, whatever is planned; with nothing divided yet and
  // 120 planned, it shows 120.
  const planned = useStore(form, state => totalQuantity(state.rows));
  return <Text style={styles.count}>{sumOfSendOut(sendOut) || planned}</Text>;
}

/**
 * `as const` keeps the literal types; widened to `string`, the values would no longer fit the
 * style types where this is spread.
 */
const row = { flexDirection: 'row', alignItems: 'center' } as const;

/**
 * Where styles are given as an array, the later one wins: `notes` after `field` replaces the
 * height of 44 with 70.
 */
const styles = StyleSheet.create({
  steps: { paddingHorizontal: 10 },
  step: { flexDirection: 'row', gap: 16 },
  buttons: { width: 90, alignItems: 'center' },
  arrow: { height: 18, lineHeight: 18, fontSize: 14, color: normalColors.grayText },
  button: {
    width: 90,
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 4,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.themePrimary,
    backgroundColor: normalColors.white,
  },
  active: { backgroundColor: normalColors.themePrimary },
  pressed: { opacity: 0.75 },
  buttonText: { fontSize: 15, textAlign: 'center', color: normalColors.themePrimary },
  activeText: { color: normalColors.white },
  required: { fontSize: 12, color: normalColors.grayText },
  activeRequired: { color: 'rgba(255, 255, 255, 0.7)' },
  connector: { flexGrow: 1, width: 2, minHeight: 12, backgroundColor: '#d7d7d7' },

  section: { flex: 1, minWidth: 0, minHeight: 66, gap: 12, paddingBottom: 12 },
  card: { gap: 8, padding: 8, borderRadius: 6, backgroundColor: normalColors.pageBgColor },
  status: { ...row, minHeight: 32, gap: 8 },
  pending: { fontSize: 15, color: normalColors.grayText },
  count: { flex: 1, fontSize: 16, color: normalColors.themePrimary },
  line: { ...row, gap: 8 },
  field: {
    ...row,
    height: 44,
    paddingHorizontal: 8,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.hairlineSeparator,
    backgroundColor: normalColors.white,
  },
  factory: { flex: 1 },
  input: { flex: 1, minWidth: 0, height: 42, padding: 0, fontSize: 15, color: normalColors.emphasis },
  notes: { height: 70, paddingVertical: 8, fontSize: 15 },
  divide: { minHeight: 44, paddingHorizontal: 8 },
  divideText: { fontSize: 14 },
});
