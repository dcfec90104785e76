/*
 * Draws a calculator pad and keeps the typed chain as text in its own state. A press turns that
 * text into the next one with `applyNumberPadKey`; `getCalculationState` then works out the
 * result, which goes to the owner through `onChangeText` unless it breaks the digit limit. OK
 * hands over the result of the drawn text, or tells the owner why it can't. The `value` prop is
 * read on mounting, so a new start value needs a newly mounted pad.
 */
import Decimal from 'decimal.js';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BackspaceIcon } from '../icons/BackspaceIcon';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';
import {
  applyNumberPadKey,
  type CalculationState,
  clampDecimalPlaces,
  exceedsIntegerDigits,
  getCalculationState,
  type NumberPadKey,
} from './numberPadExpression';

const CELL = 60;
const GAP = 1;
const COLUMNS = 5;
const ROWS = 4;

/**
 * `spanOf` is hoisted but reads `CELL` and `GAP`, so both must be declared above this line. Five
 * columns give 5 × 60 + 4 × 1 = 304.
 */
export const NUMBER_PAD_PANEL_WIDTH = spanOf(COLUMNS);
/**
 * The display takes one cell and one gap above the four rows: 60 + 1 + 243 = 304.
 */
export const NUMBER_PAD_PANEL_HEIGHT = CELL + GAP + spanOf(ROWS);
export const NUMBER_PAD_PANEL_BACKGROUND_COLOR = '#f5f5f5';
export const NUMBER_PAD_PANEL_BORDER_COLOR = '#d4d4d9';
export const NUMBER_PAD_PANEL_BORDER_RADIUS = 4;
/** An arrow below takes the white of the lowest keys. */
export const NUMBER_PAD_PANEL_ARROW_BACKGROUND_COLORS = { down: '#fff' };

interface Props {
  /** Where the pad starts; each showing is a fresh pad. */
  value?: string;
  /**
   * Left out, it is 2; otherwise it is cut to a whole number from 0 to 10.
   */
  decimalPlaces?: number;
  /** The most digits before the point. */
  maxDigits?: number;
  /**
   * Off, a negative result still reaches `onChangeText`; it is OK that turns it away.
   */
  allowNegative?: boolean;
  disableAndroidTouchSound?: boolean;
  /**
   * Gets the rounded result, not the chain: "12×6+3" arrives as "75".
   */
  onChangeText: (result: string) => void;
  /**
   * Called after mounting as well, then whenever one of the state's four fields changes.
   */
  onCalculationStateChange?: (state: CalculationState) => void;
  onConfirm?: (result: string) => void;
  onMaxDigitsExceeded?: (maxDigits: number) => void;
  onNegativeResult?: () => void;
}

/**
 * `row` and `column` count from 0 below the display; `rows` and `columns` are spans, 1 when left
 * out.
 */
interface PadKey {
  value: NumberPadKey | 'ok';
  name: string;
  row: number;
  column: number;
  rows?: number;
  columns?: number;
  tone: 'number' | 'operator' | 'action' | 'confirm';
}

/**
 * Column 0 is left to the operators. "6" has `at` = 5, so it lands in row 1, column 1 + 2 = 3.
 */
const digitKeys: PadKey[] = (['1', '2', '3', '4', '5', '6', '7', '8', '9'] as const).map((digit, at) => ({
  value: digit,
  name: digit,
  row: Math.floor(at / 3),
  column: 1 + (at % 3),
  tone: 'number',
}));

const keys: PadKey[] = [
  ...digitKeys,
  { value: '×', name: 'multiply', row: 0, column: 0, tone: 'operator' },
  { value: '-', name: 'subtract', row: 1, column: 0, tone: 'operator' },
  { value: '+', name: 'add', row: 2, column: 0, rows: 2, tone: 'operator' },
  { value: 'delete', name: 'delete', row: 0, column: 4, tone: 'action' },
  { value: 'clear', name: 'clear', row: 1, column: 4, tone: 'action' },
  { value: 'ok', name: 'ok', row: 2, column: 4, rows: 2, tone: 'confirm' },
  { value: '0', name: '0', row: 3, column: 1, columns: 2, tone: 'number' },
  { value: '.', name: 'decimal', row: 3, column: 3, tone: 'number' },
];

/** A keypad that also works out short chains such as 12×6+3. */
export function NumberPadPanel(props: Props) {
  const { allowNegative = true, disableAndroidTouchSound, onConfirm, onMaxDigitsExceeded } = props;
  const t = useTranslate();
  const decimalPlaces = clampDecimalPlaces(props.decimalPlaces);
  // Undefined, NaN and Infinity leave the digits unlimited; 0 becomes 1, and 6.9 becomes 6.
  const maxDigits = Number.isFinite(props.maxDigits)
    ? Math.max(1, Math.floor(Number(props.maxDigits)))
    : undefined;
  const [expression, setExpression] = useState(() => startingExpression(props.value));
  /** The number that the pad opened with gives way to the first digit. */
  const [replaces, setReplaces] = useState(expression !== '');
  const state = getCalculationState(expression, decimalPlaces, maxDigits);

  // `state` is a new object on each render, so the effect below compares its four plain values
  // instead. The effect event still reads the newest state and callback.
  const report = useEffectEvent(() => props.onCalculationStateChange?.(state));
  const { canConfirm, isNegativeResult, resultLimitExceeded, resultValue } = state;
  useEffect(() => {
    report();
  }, [canConfirm, isNegativeResult, resultLimitExceeded, resultValue]);

  function press(key: NumberPadKey) {
    // With "12" just opened, 5 gives "5", while + goes on to "12+" and delete leaves "1".
    const base = replaces && /[\d.]/.test(key) ? '' : expression;
    setReplaces(false);
    const next = applyNumberPadKey(base, key, { decimalPlaces });
    // True for a digit that changed the text while a single number stood there. With `maxDigits`
    // 2, a 3 after "12" is turned away here; after "12+12" it is let in as "12+123", and the state
    // then marks the limit.
    const typesOneNumber = /^\d$/.test(key) && next !== base && /^-?\d*\.?\d*$/.test(base);
    if (maxDigits !== undefined && typesOneNumber && exceedsIntegerDigits(next, maxDigits)) {
      onMaxDigitsExceeded?.(maxDigits);
      return;
    }
    setExpression(next);
    // `state` still belongs to the drawn text, so the result of `next` has to be worked out here.
    const nextState = getCalculationState(next, decimalPlaces, maxDigits);
    if (!nextState.resultLimitExceeded) props.onChangeText(nextState.resultValue);
  }

  // The limit is looked at first: a result both too long and negative reports just the limit. It
  // can't be exceeded without `maxDigits`, so the 0 merely satisfies the type. The sign is that of
  // the unrounded result, so -0.001 counts as negative though it reads "0".
  function confirm() {
    if (resultLimitExceeded) onMaxDigitsExceeded?.(maxDigits ?? 0);
    else if (!allowNegative && isNegativeResult) props.onNegativeResult?.();
    else onConfirm?.(resultValue);
  }

  return (
    <View style={styles.panel}>
      <View style={styles.display}>
        <Text
          numberOfLines={1}
          adjustsFontSizeToFit={true}
          accessibilityLabel="number-pad-display"
          style={[styles.expression, !canConfirm && styles.tooLong]}
        >
          {expression}
        </Text>
      </View>
      {keys
        .filter(({ value }) => value !== '.' || decimalPlaces > 0)
        .map(key => {
          // Without the point key, 0 also covers column 3 and is 3 × 60 + 2 = 182 wide.
          const columns = key.value === '0' && decimalPlaces === 0 ? 3 : (key.columns ?? 1);
          return (
            <Pressable
              key={key.value}
              kind="number pad"
              accessibilityRole="button"
              accessibilityLabel={`number-pad-key-${key.name}`}
              android_disableSound={disableAndroidTouchSound}
              onPress={() => (key.value === 'ok' ? confirm() : press(key.value))}
              style={({ pressed }) => [
                styles.key,
                toneStyles[key.tone],
                {
                  left: key.column * (CELL + GAP),
                  top: (key.row + 1) * (CELL + GAP),
                  width: spanOf(columns),
                  height: spanOf(key.rows ?? 1),
                },
                pressed && styles.pressed,
              ]}
            >
              {key.value === 'delete' ? (
                <BackspaceIcon />
              ) : (
                <Text style={[styles.symbol, symbolStyles[key.tone]]}>{keyText(key.value, t)}</Text>
              )}
            </Pressable>
          );
        })}
    </View>
  );
}

/**
 * Only the drawn sign becomes "−"; the expression keeps "-", which its functions look for.
 */
function keyText(key: PadKey['value'], translate: typeof t): string {
  if (key === 'clear') return translate('Clear');
  if (key === 'ok') return 'OK';
  return key === '-' ? '−' : key;
}

/** A zero, or what is no number, opens an empty pad. */
function startingExpression(value = ''): string {
  // "−1,234.5" opens as "-1234.5": `Number` reads neither the commas nor the long minus.
  const text = value.trim().replace(/,/g, '').replace(/−/g, '-');
  if (!Number.isFinite(Number(text)) || Number(text) === 0) return '';
  // The rest of a sum may read "5.6e-17": the pad would take it for 5.6.
  return /e/i.test(text) ? new Decimal(text).toFixed() : text;
}

/**
 * Gaps count between the cells, not outside them: 2 cells give 121.
 */
function spanOf(cells: number): number {
  return cells * CELL + (cells - 1) * GAP;
}

/**
 * The keys are positioned absolutely and don't stretch the panel, so it needs a fixed width and
 * height.
 */
const styles = StyleSheet.create({
  panel: {
    width: NUMBER_PAD_PANEL_WIDTH,
    height: NUMBER_PAD_PANEL_HEIGHT,
    backgroundColor: NUMBER_PAD_PANEL_BACKGROUND_COLOR,
  },
  display: {
    width: 284,
    height: 40,
    marginTop: 10,
    alignSelf: 'center',
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderWidth: 1,
    borderColor: NUMBER_PAD_PANEL_BORDER_COLOR,
    backgroundColor: normalColors.white,
  },
  expression: { fontSize: 28, textAlign: 'right', color: normalColors.emphasis },
  tooLong: { color: '#d93025' },
  key: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  pressed: { backgroundColor: '#d9dbe0' },
  symbol: { fontSize: 26 },
});

const toneStyles = StyleSheet.create({
  number: { backgroundColor: normalColors.white },
  operator: { backgroundColor: '#eceef2' },
  action: { backgroundColor: '#eceef2' },
  confirm: { backgroundColor: '#eceef2' },
});

/**
 * Looked up by `tone` and applied after `styles.symbol`, so the sizes 17 and 22 win over its 26.
 */
const symbolStyles = StyleSheet.create({
  number: { color: normalColors.emphasis },
  operator: { color: normalColors.themePrimary },
  action: { fontSize: 17, color: normalColors.themePrimary },
  confirm: { fontSize: 22, fontWeight: 'bold', color: normalColors.themePrimary },
});
