/*
 * Draws an order's visible fields as rows in sections and owns what the rows share: a date popup,
 * a text popup and a scroll that waits for its target row. Rows ask for these by callbacks. A
 * confirmed value goes through the field's `setValue`, which makes a patch from the newest draft,
 * and leaves by `onDraftChange`. The order itself belongs to the parent, so a change is seen once
 * a new `draft` comes down. A date can have an asynchronous follow-up, which is applied only while
 * that date still stands.
 */
import { type RefObject, useContext, useEffect, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import type {
  OrderMoreFormFieldConfig,
  OrderMoreFormSection,
  RevealOrderField,
} from '#/order/draft/orderMoreForm';
import { measureView } from '#/ui/anchored/useAnchorFrame';
import { DateTimePickerPopup } from '#/ui/date/DateTimePickerPopup';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { normalColors } from '#/ui/theme';
import { latestOnly } from '#/utils/latestOnly';
import { BottomTextInputPopup } from './BottomTextInputPopup';
import { OrderBottomSheetPresence, OrderBottomSheetRegistrationContext } from './OrderBottomSheetScope';
import { OrderMoreRow } from './OrderMoreRow';
import { followOrderChoice } from './orderChoices';
import {
  orderMoreDatePrecision,
  orderMoreLabel,
  orderMorePlaceholder,
  orderMoreValueText,
  resolveOrderMoreVisibleSections,
  settingOf,
} from './orderMoreSections';

export interface OrderMoreFormProps extends OrderMorePage {
  draft: OrderDraft;
  /** The newest, which is drawn later: every change starts from it. The same function for the form's life. */
  getDraft: () => OrderDraft;
  sections: readonly OrderMoreFormSection[];
  requiredMarkRed?: boolean;
  /** By field key. */
  validationErrors?: Readonly<Record<string, string>>;
  /** This field is brought into view. */
  focusFieldKey?: string;
  editable?: boolean;
  /** Scrolls until the view's middle stands at this height of the window. */
  scrollFieldToWindowY?: (target: RefObject<View | null>, windowY: number) => void;
}

/** What rows ask of the page around the form. */
export interface OrderMorePage {
  navigation?: AppNavigation;
  onDraftChange?: ChangeDraft;
  setScrollEnabled?: (enabled: boolean) => void;
  onFieldFocus?: RevealOrderField;
  onFieldBlur?: () => void;
  onKeyboardInputFocus?: () => void;
  onKeyboardInputBlur?: () => void;
  /** The lists of options may be seen. */
  autocompleteDropdownRevealReady?: boolean;
  /** Changes whenever the page has moved the form. */
  repositionSignal?: unknown;
}

/** A panel keeps its field while it leaves the screen. */
interface Panel {
  field: OrderMoreFormFieldConfig;
  isOpen: boolean;
}

/** An order's fields beside its lines, as its type describes them. */
export function OrderMoreForm(props: OrderMoreFormProps) {
  const { draft, getDraft, validationErrors, focusFieldKey, editable = false } = props;
  const { onDraftChange, onFieldBlur, scrollFieldToWindowY } = props;
  // Unlike the properties it stays the same from key to key, and so do the fields that are not being edited.
  const page: OrderMorePage = {
    navigation: props.navigation,
    onDraftChange,
    setScrollEnabled: props.setScrollEnabled,
    onFieldFocus: props.onFieldFocus,
    onFieldBlur,
    onKeyboardInputFocus: props.onKeyboardInputFocus,
    onKeyboardInputBlur: props.onKeyboardInputBlur,
    autocompleteDropdownRevealReady: props.autocompleteDropdownRevealReady,
    repositionSignal: props.repositionSignal,
  };
  const t = useTranslate();
  const sections = currentSections(props.sections, [t, useAppFixedConfig().rawData]);
  const registerSheet = useContext(OrderBottomSheetRegistrationContext);

  // Keys of the choice fields that have been visible once. The set only grows while the form
  // lives, and is handed to the next decision on what is visible.
  const [stickyKeys, setStickyKeys] = useState<ReadonlySet<string>>(new Set());
  // Fields with an error and the one to be focused are handed over as forced. A key counts here
  // even if its message is empty.
  const forcedKeys = new Set(Object.keys(validationErrors ?? {}));
  if (focusFieldKey !== undefined) forcedKeys.add(focusFieldKey);
  const shown = resolveOrderMoreVisibleSections(sections, draft, stickyKeys, forcedKeys);
  const newKeys = shown
    .flatMap(section => section.fields)
    .filter(field => field.getSelectionId && !stickyKeys.has(field.key))
    .map(field => field.key);
  // State is set while drawing, so React draws again at once, before the children. The guard ends
  // this: the second time the keys are in the set and nothing is new. Without it each drawing
  // would make another set, without end.
  if (newKeys.length > 0) setStickyKeys(new Set([...stickyKeys, ...newKeys]));

  const [datePanel, setDatePanel] = useState<Panel>();
  const [textPanel, setTextPanel] = useState<Panel>();
  // The function is passed, not called: React calls it for the first drawing, and all
  // confirmations of this form then share one sequence.
  const [dateFollowUp] = useState(latestOnly);
  // `cancel` itself is the cleanup, so it is called when the form goes away with a follow-up still
  // under way.
  useEffect(() => dateFollowUp.cancel, [dateFollowUp]);

  const [pendingScroll, setPendingScroll] = useState<{ fieldKey: string; windowY: number }>();
  // Without the page's function the scroll could never be carried out, so the request is dropped.
  if (pendingScroll && !scrollFieldToWindowY) setPendingScroll(undefined);

  // The date's own patch goes out at once, the follow-up's only after the wait. If 2026-01-02 is
  // confirmed while the answer for 2026-01-01 is still open, the first answer is dropped when it
  // comes and the second is applied.
  async function confirmDate(field: OrderMoreFormFieldConfig, value: string) {
    const isLatest = dateFollowUp.next();
    const draftBefore = getDraft();
    const patch = field.setValue?.(draftBefore, value) ?? {};
    // The order as this date leaves it. The follow-up is asked with it, and the field's value is
    // compared with it afterwards.
    const dated = { ...draftBefore, ...patch };
    onDraftChange?.(patch);
    const followUp = await field.onDateConfirm?.({ draft: dated, value });
    // Catches a value that was changed in another way than by a second confirmation, which
    // `isLatest` tells. The comparison is strict, so a field whose `getValue` builds a new object
    // each time would never pass.
    const isUnchanged = field.getValue(getDraft()) === field.getValue(dated);
    if (!followUp || !isLatest() || !isUnchanged) return;
    // A function gets the order as it is after the wait, so what was edited meanwhile is its
    // starting point.
    onDraftChange?.(typeof followUp === 'function' ? followUp(getDraft()) : followUp);
  }

  function openPanel(field: OrderMoreFormFieldConfig, kind: 'date' | 'text') {
    if (kind === 'date') {
      Keyboard.dismiss();
      setDatePanel({ field, isOpen: true });
    } else {
      onFieldBlur?.();
      setTextPanel({ field, isOpen: true });
    }
  }

  function requestScroll(field: OrderMoreFormFieldConfig, anchor: RefObject<View | null>) {
    const fieldKey = field.scrollToFieldOnPress;
    if (fieldKey === undefined) return;
    // Asked for before the keyboard is dismissed, since its leaving may move the page. The row's
    // middle is remembered: a frame at 100 with a height of 49 gives 124.5. Without a frame, or
    // with one of no height, nothing is scrolled.
    void measureView(anchor.current).then(frame => {
      if (frame && frame.height > 0 && scrollFieldToWindowY) {
        setPendingScroll({ fieldKey, windowY: frame.y + frame.height / 2 });
      }
    });
    Keyboard.dismiss();
  }

  function scrollTo(anchor: RefObject<View | null>) {
    if (!pendingScroll) return;
    // Cleared first, so that later layouts of the same row don't scroll again.
    setPendingScroll(undefined);
    scrollFieldToWindowY?.(anchor, pendingScroll.windowY);
  }

  // The panel remembers its field, not the value, so the popup follows the order's current date.
  const dateText = datePanel ? orderMoreValueText(datePanel.field.getValue(draft)) : '';
  const textLabel = textPanel ? orderMoreLabel(textPanel.field, t) : '';
  // Outside a scope there is no function to register with, and the popups get no accessory.
  const presence = registerSheet && <OrderBottomSheetPresence register={registerSheet} />;
  return (
    <View>
      {shown.map((section, at) => (
        <View key={section.key} style={at > 0 && styles.laterSection}>
          {section.fields.map(field => (
            <OrderMoreRow
              key={field.key}
              field={field}
              draft={draft}
              getDraft={getDraft}
              isFormEditable={editable}
              message={validationErrors?.[field.key]}
              isInFocus={field.key === focusFieldKey}
              isScrollTarget={field.key === pendingScroll?.fieldKey}
              onOpenPanel={openPanel}
              onRequestScroll={requestScroll}
              onScrollTo={scrollTo}
              isMarkRed={props.requiredMarkRed ?? false}
              page={page}
            />
          ))}
        </View>
      ))}
      <DateTimePickerPopup
        visible={datePanel?.isOpen ?? false}
        initialDate={dateText}
        precision={
          (datePanel && settingOf(datePanel.field.datePrecision, draft)) ?? orderMoreDatePrecision(dateText)
        }
        maskClosable={true}
        portalAccessory={presence}
        onConfirm={value => {
          // The promise is handed on so that `orderChoicesMade`, which a save waits for, also
          // covers the follow-up.
          if (datePanel) followOrderChoice(confirmDate(datePanel.field, value));
        }}
        onClose={() => {
          onFieldBlur?.();
          // Only the flag changes: the field still supplies the popup's date and precision while
          // it closes.
          if (datePanel) setDatePanel({ ...datePanel, isOpen: false });
        }}
      />
      <BottomTextInputPopup
        visible={textPanel?.isOpen ?? false}
        title={(textPanel && settingOf(textPanel.field.inputTitle, draft)) ?? textLabel}
        value={textPanel && orderMoreValueText(textPanel.field.getValue(draft))}
        placeholder={textPanel && orderMorePlaceholder(textPanel.field, draft, textLabel)}
        maxLength={textPanel?.field.inputMaxLength}
        keyboardType={textPanel?.field.type === 'numberPanel' ? 'decimal-pad' : 'default'}
        multiline={textPanel?.field.type !== 'numberPanel'}
        confirmButtonAutoWidth={textPanel?.field.textPanelConfirmButtonAutoWidth}
        headerButtonTextAutoFit={textPanel?.field.textPanelHeaderButtonTextAutoFit}
        closeDuration={textPanel?.field.textPanelCloseDuration}
        portalAccessory={presence}
        onConfirm={text => {
          // Built when the text is confirmed, from the newest order. A field without `setValue`
          // sends nothing.
          const patch = textPanel?.field.setValue?.(getDraft(), text);
          if (patch) onDraftChange?.(patch);
        }}
        onClose={() => {
          if (textPanel) setTextPanel({ ...textPanel, isOpen: false });
        }}
      />
    </View>
  );
}

/** Fields also ask the language and the configuration, which the compiler can't see. */
function currentSections(
  sections: readonly OrderMoreFormSection[],
  _asked: unknown[],
): OrderMoreFormSection[] {
  // The second argument is there only to make the result depend on it. New objects on both levels
  // let whatever compares sections or fields by reference see a change of language or
  // configuration.
  return sections.map(section => ({ ...section, fields: section.fields.map(field => ({ ...field })) }));
}

const styles = StyleSheet.create({
  laterSection: { borderTopWidth: 8, borderTopColor: normalColors.pageBg },
});
