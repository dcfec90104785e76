/*
 * Turns rules and callbacks into a request for the shared input panel and draws the number pad in
 * it. Each opening has its own closure, which keeps the pad's last calculation state and whether a
 * negative result was already warned of. Keys flow through the pad to the panel's value and to the
 * preview, unchecked by the rules. OK and cancelling both go through one commit, which checks the
 * number and either passes it on or refuses it.
 */
import {
  type CustomInputPanelHandle,
  type CustomInputPanelRequest,
  useCustomInputPanel,
} from '../inputpanel/CustomInputPanelProvider';
import {
  NUMBER_PAD_PANEL_ARROW_BACKGROUND_COLORS,
  NUMBER_PAD_PANEL_BACKGROUND_COLOR,
  NUMBER_PAD_PANEL_BORDER_COLOR,
  NUMBER_PAD_PANEL_BORDER_RADIUS,
  NUMBER_PAD_PANEL_HEIGHT,
  NUMBER_PAD_PANEL_WIDTH,
  NumberPadPanel,
} from './NumberPadPanel';
import type { CalculationState } from './numberPadExpression';

export interface NumberInputRules {
  /**
   * Negatives are allowed unless this is exactly false.
   */
  allowNegative?: boolean;
  decimalPlaces?: number;
  maxIntegerDigits?: number;
  min?: number;
  max?: number;
  /** Nothing accepts; a text refuses and is shown. */
  validate?: (value: number) => string | null | undefined;
}

/** A refusal without a message is silent. */
export interface NumberInputMessages {
  maxIntegerDigitsExceeded?: string;
  negativeNotAllowed?: string;
  belowMinimum?: string;
  aboveMaximum?: string;
}

interface Options {
  rules: NumberInputRules;
  messages?: NumberInputMessages;
  onCommit: (value: number) => void;
  /** The live result of each key. */
  onPreview?: (value: number) => void;
  disableAndroidTouchSound?: boolean;
}

interface OpenRequest
  extends Pick<CustomInputPanelRequest, 'anchorLayout' | 'anchorRef' | 'placement' | 'showArrow'> {
  value: string | number;
}

/** Opens the number pad beside what it edits. OK and a tap outside commit alike, so no valid result is lost. */
export function useNumberInputPanel(options: Options) {
  const panel = useCustomInputPanel();
  return {
    open: (request: OpenRequest) => panel.open(numberInputRequest(request, options)),
    close: panel.close,
  };
}

type Hud = Pick<CustomInputPanelHandle, 'showHud'>;

function numberInputRequest(request: OpenRequest, options: Options): CustomInputPanelRequest {
  const { rules, messages = {}, onCommit, onPreview, disableAndroidTouchSound } = options;
  const allowNegative = rules.allowNegative !== false;
  const value = startingText(request.value);
  const start = Number(value) || 0;
  // Serves until the pad reports its first state, so cancelling an untouched pad commits the
  // starting number; an empty or unreadable start counts as 0.
  let calculation: CalculationState = {
    canConfirm: true,
    resultLimitExceeded: false,
    resultValue: String(start),
    isNegativeResult: start < 0,
  };
  let warnedOfNegative = false;

  const tell = (hud: Hud, message: string | undefined) => {
    if (message) hud.showHud(message);
  };

  /** Hands the number over when every rule lets it pass. */
  function commit(text: string, hud: Hud): boolean {
    // An empty text becomes 0 here and goes on to the checks as such.
    const number = Number(text);
    const refusal = refusalOf(number);
    if (refusal) {
      tell(hud, refusal.message);
      return false;
    }
    onCommit(number);
    return true;
  }

  // Undefined lets the number pass; an empty object refuses without a word. The pad's own limit
  // comes first, and `validate` sees only finite numbers that lie within the range.
  function refusalOf(number: number): { message?: string } | undefined {
    if (calculation.resultLimitExceeded) return { message: messages.maxIntegerDigitsExceeded };
    if (!Number.isFinite(number) || !calculation.canConfirm) return {};
    if (!allowNegative && number < 0) return { message: messages.negativeNotAllowed };
    if (rules.min !== undefined && number < rules.min) return { message: messages.belowMinimum };
    if (rules.max !== undefined && number > rules.max) return { message: messages.aboveMaximum };
    const message = rules.validate?.(number);
    // Null or undefined accepts. An empty text still refuses, but `tell` shows nothing for it.
    return message == null ? undefined : { message };
  }

  return {
    anchorLayout: request.anchorLayout,
    anchorRef: request.anchorRef,
    placement: request.placement,
    showArrow: request.showArrow,
    commitMode: 'confirm',
    disableAndroidTouchSound,
    panelBackgroundColor: NUMBER_PAD_PANEL_BACKGROUND_COLOR,
    panelBorderColor: NUMBER_PAD_PANEL_BORDER_COLOR,
    panelBorderRadius: NUMBER_PAD_PANEL_BORDER_RADIUS,
    panelArrowBackgroundColors: NUMBER_PAD_PANEL_ARROW_BACKGROUND_COLORS,
    panelSize: { width: NUMBER_PAD_PANEL_WIDTH, height: NUMBER_PAD_PANEL_HEIGHT },
    value,
    // The number leaves through `onCommit` alone.
    onValueChange() {},
    // Cancelling brings no text, so the last calculated result is committed; the answer says
    // whether it was accepted.
    onCancel: hud => commit(calculation.resultValue, hud),
    renderPanel: handle => (
      <NumberPadPanel
        value={handle.value}
        allowNegative={allowNegative}
        decimalPlaces={rules.decimalPlaces}
        maxDigits={rules.maxIntegerDigits}
        disableAndroidTouchSound={disableAndroidTouchSound}
        onCalculationStateChange={state => {
          // `refusalOf` and the cancel path read this later, so every report must replace it.
          calculation = state;
          const isNegative = !allowNegative && state.isNegativeResult;
          if (isNegative && !warnedOfNegative) tell(handle, messages.negativeNotAllowed);
          // Remembered so that only the step into a negative result warns: results of -1, -2, 3,
          // -4 warn at -1 and -4.
          warnedOfNegative = isNegative;
        }}
        onChangeText={text => {
          handle.setValue(text);
          const number = Number(text);
          // A text such as "-" is not a number and gives no preview; an empty one previews 0.
          if (Number.isFinite(number)) onPreview?.(number);
        }}
        onConfirm={text => {
          // A refused number leaves the panel unconfirmed, so the user can correct it.
          if (commit(text, handle)) handle.confirm(text);
        }}
        onMaxDigitsExceeded={() => tell(handle, messages.maxIntegerDigitsExceeded)}
        onNegativeResult={() => tell(handle, messages.negativeNotAllowed)}
      />
    ),
  };
}

function startingText(value: string | number): string {
  if (typeof value === 'string') return value;
  // NaN and the infinities start the pad empty instead of showing as words.
  return Number.isFinite(value) ? String(value) : '';
}
