/*
 * Asks for a colour, a size, the pieces per box and the number of boxes, and passes them to
 * onConfirm as one specification. The outer component mounts OpenDialog while visible; all that is
 * typed or chosen lives in there. Selectors open an option list laid over the panel, one at a
 * time. Confirming checks the numbers first, then hands them over, and shows a toast if either
 * step reports a problem.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import type { CartonSpecification, CartonSpecificationFailure } from '#/order/cart/OrderProductCart';
import { OrderSingleActionDialog } from '#/order/form/OrderSingleActionDialog';
import { showToast } from '#/store/showToast';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { TextInput, type TextInputProps } from '#/ui/input/TextInput';
import { afterKeyboard } from '#/ui/keyboard/afterKeyboard';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { type CartonRules, cartonFailureText, cartonSpecificationError, isCartonNumber } from './cartonInput';

type Kind = 'color' | 'size';

interface Option {
  id: string;
  name: string;
}

/**
 * The inherited CartonRules aren't used one by one: OpenDialog gathers them as rules for the
 * checks.
 */
interface Props extends CartonRules {
  visible: boolean;
  showColor: boolean;
  showSize: boolean;
  colorOptions: readonly Option[];
  sizeOptions: readonly Option[];
  onRequestClose: () => void;
  /** Nothing when it was added. */
  onConfirm: (specification: CartonSpecification) => CartonSpecificationFailure | null | undefined;
}

/**
 * These sizes serve both the styles and the arithmetic for the panel's height and the list's
 * position, so a size changed in one place only would misplace them. With colour and size shown,
 * the panel is 2 × 18 + 44.5 + 4 × 44 = 256.5 high.
 */
const PADDING = 18;
const ROW_HEIGHT = 44;
/**
 * A control of 36 sits centred in a row of 44, leaving 4 above it. That puts the first control's
 * lower edge at 18 + 4 + 36 = 58, where the list begins; for a size below a colour it is 102.
 */
const CONTROL_HEIGHT = 36;
const LABEL_WIDTH = 84;
const BUTTON_HEIGHT = 44.5;

/** Adds cartons that the product isn't packed in yet. */
export function OrderCartonSpecificationDialog({ visible, ...props }: Props) {
  // Other colours or sizes begin anew; the same ones read again don't take away what was typed.
  const options = JSON.stringify([props.colorOptions, props.sizeOptions]);
  // The options are compared as text, since new arrays with equal content would differ by
  // identity. Hiding the dialog unmounts it, so the next opening starts with empty fields.
  return visible ? <OpenDialog key={options} {...props} /> : null;
}

function OpenDialog({
  showColor,
  showSize,
  colorOptions,
  sizeOptions,
  onRequestClose,
  onConfirm,
  ...rules
}: Omit<Props, 'visible'>) {
  const t = useTranslate();
  // The first option is chosen from the start. With no options this is undefined, and empty
  // strings are sent for it.
  const [color, setColor] = useState(colorOptions[0]);
  const [size, setSize] = useState(sizeOptions[0]);
  // Both numbers are held as text, so that unfinished input such as '2.' can stay in the field.
  // They become numbers in confirm.
  const [capability, setCapability] = useState('');
  const [quantity, setQuantity] = useState('');
  const [openList, setOpenList] = useState<Kind>();
  // The two number rows are always there; each selector shown adds one.
  const rowCount = 2 + Number(showColor) + Number(showSize);

  // Pressing the selector of the open list closes it. Opening goes through afterKeyboard, so the
  // list may appear a moment after the press.
  function toggle(kind: Kind) {
    if (openList === kind) setOpenList(undefined);
    // The end of a long list would lie behind it.
    else afterKeyboard(() => setOpenList(kind));
  }

  function confirm() {
    // Runs before the numbers are converted; a message stops here and onConfirm isn't called.
    const error = cartonSpecificationError(capability, quantity, rules);
    if (error !== undefined) {
      showToast(error);
      return;
    }
    // A hidden selector still has its first option in state, so the show flags decide: what the
    // user couldn't see is sent as empty strings.
    const failure = onConfirm({
      colorId: (showColor && color?.id) || '',
      colorName: (showColor && color?.name) || '',
      sizeId: (showSize && size?.id) || '',
      sizeName: (showSize && size?.name) || '',
      capability: Number(capability),
      quantity: Number(quantity),
    });
    // An empty result shows nothing and doesn't close the dialog either: that is left to the
    // owner, through visible.
    if (failure) showToast(cartonFailureText(failure));
  }

  return (
    <OrderSingleActionDialog
      visible={true}
      dismissAccessibilityLabel="carton-spec-dismiss"
      confirmAccessibilityLabel="carton-spec-confirm"
      panelStyle={[styles.panel, { height: 2 * PADDING + BUTTON_HEIGHT + ROW_HEIGHT * rowCount }]}
      contentStyle={styles.content}
      onRequestClose={onRequestClose}
      onConfirm={confirm}
    >
      {showColor && (
        <Selector kind="color" label={t('Colour')} chosen={color} onPress={() => toggle('color')} />
      )}
      {showSize && <Selector kind="size" label={t('Size')} chosen={size} onPress={() => toggle('size')} />}
      <NumberRow
        label={t('Quantity per box')}
        accessibilityLabel="carton-spec-capability-input"
        value={capability}
        onChangeText={text => setCapability(text.replaceAll(',', '.'))}
        onSubmitEditing={confirm}
      />
      <NumberRow
        label={t('Total box quantity')}
        accessibilityLabel="carton-spec-quantity-input"
        value={quantity}
        onChangeText={text => {
          // Keyboards of some languages type a comma, which Number() can't read: '2,5' becomes
          // '2.5'.
          const typed = text.replaceAll(',', '.');
          // Text that doesn't pass is dropped, and the field keeps its previous value. The
          // capability above has no such filter; it is checked on confirming.
          if (isCartonNumber(typed, rules.quantityDecimalPlaces)) setQuantity(typed);
        }}
        onSubmitEditing={confirm}
      />
      {openList && (
        <OptionList
          kind={openList}
          top={PADDING + 4 + CONTROL_HEIGHT + (openList === 'size' && showColor ? ROW_HEIGHT : 0)}
          options={openList === 'color' ? colorOptions : sizeOptions}
          onChoose={option => {
            setOpenList(undefined);
            // openList still has the value of this render, although the line before asked for it
            // to be cleared. So the choice reaches the right field.
            if (openList === 'color') setColor(option);
            else setSize(option);
          }}
          onClose={() => setOpenList(undefined)}
        />
      )}
    </OrderSingleActionDialog>
  );
}

interface SelectorProps {
  kind: Kind;
  label: string;
  chosen: Option | undefined;
  onPress: () => void;
}

/**
 * The button with the current choice. With nothing chosen, the name stays blank.
 */
function Selector({ kind, label, chosen, onPress }: SelectorProps) {
  return (
    <View style={styles.row}>
      <Text style={styles.label}>{label}:</Text>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`carton-spec-${kind}-selector`}
        onPress={onPress}
        style={({ pressed }) => [styles.control, styles.selector, pressed && styles.pressed]}
      >
        <Text numberOfLines={1} style={styles.chosen}>
          {chosen?.name}
        </Text>
        <ChevronDownIcon />
      </Pressable>
    </View>
  );
}

/**
 * The caller's input props come after the defaults and can replace them. The style comes last, so
 * the field keeps the common size whatever is passed.
 */
function NumberRow({ label, ...input }: TextInputProps & { label: string }) {
  return (
    <View style={styles.row}>
      <Text numberOfLines={2} style={styles.label}>
        {label}:
      </Text>
      <TextInput
        keyboardType="decimal-pad"
        returnKeyType="done"
        selectTextOnFocus={true}
        {...input}
        style={[styles.control, styles.input]}
      />
    </View>
  );
}

interface OptionListProps {
  kind: Kind;
  top: number;
  options: readonly Option[];
  onChoose: (option: Option) => void;
  onClose: () => void;
}

/**
 * Lies over the dialog: a menu of the page would lie below its window. Where it reaches beyond the panel, Android gives
 * it no touches; the gesture system does.
 */
function OptionList({ kind, top, options, onChoose, onClose }: OptionListProps) {
  return (
    <>
      <Pressable
        accessibilityLabel="carton-spec-selector-backdrop"
        onPress={onClose}
        style={styles.listBackdrop}
      />
      <ScrollView
        testID="carton-spec-selector-menu"
        bounces={false}
        keyboardShouldPersistTaps="always"
        style={[styles.list, { top }]}
      >
        {options.map(option => (
          <Pressable
            key={option.id}
            accessibilityRole="menuitem"
            accessibilityLabel={`carton-spec-${kind}-option-${option.id}`}
            onPress={() => onChoose(option)}
            style={({ pressed }) => [styles.option, pressed && styles.pressedOption]}
          >
            <Text numberOfLines={1} style={styles.optionText}>
              {option.name}
            </Text>
          </Pressable>
        ))}
      </ScrollView>
    </>
  );
}

/**
 * The raised zIndex on content lifts the open list over siblings of the content. The backdrop
 * reaches 2000 beyond its parent on each side, so that a press well outside the panel closes the
 * list too. The list starts at 18 + 84 = 102 from the left, level with the controls, and shows
 * seven options of 40 before it scrolls.
 */
const styles = StyleSheet.create({
  /** The open list is longer than the panel. */
  panel: { width: 320, overflow: 'visible' },
  content: { zIndex: 1, padding: PADDING },
  row: { height: ROW_HEIGHT, flexDirection: 'row', alignItems: 'center' },
  label: { width: LABEL_WIDTH, fontSize: 14, color: normalColors.grayText },
  control: {
    flex: 1,
    minWidth: 0,
    height: CONTROL_HEIGHT,
    paddingHorizontal: 10,
    paddingVertical: 0,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.hairlineSeparator,
  },
  selector: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  pressed: { opacity: 0.75 },
  chosen: { flex: 1, fontSize: 16, color: normalColors.emphasis },
  input: { fontSize: 16, color: normalColors.emphasis },
  listBackdrop: { position: 'absolute', top: -2000, bottom: -2000, left: -2000, right: -2000 },
  list: {
    position: 'absolute',
    left: PADDING + LABEL_WIDTH,
    right: PADDING,
    maxHeight: 280,
    borderRadius: 4,
    backgroundColor: normalColors.white,
    elevation: 8,
    boxShadow: '0 2px 10px rgba(0, 0, 0, 0.25)',
  },
  option: { height: 40, justifyContent: 'center', paddingHorizontal: 10 },
  pressedOption: { backgroundColor: normalColors.pageBg },
  optionText: { fontSize: 16, color: normalColors.emphasis },
});
