/*
 * Shows the order's form and attachments in one scroll view and keeps the field in use clear of
 * the keyboard. Edits leave through the page's onDraftChange and return as a new draft, which the
 * form draws deferred and the attachments draw at once. Keyboard height and field focus drive the
 * padding at the end, the revealing of fields and the typing state reported to the parent. Going
 * inactive releases what a field may have left behind: a locked scroll, a reveal target or a
 * waiting scroll request.
 */
import { type RefObject, useDeferredValue, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard, ScrollView, View } from 'react-native';
import { AttachmentSection } from '#/order/attachments/AttachmentSection';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import { OrderMoreForm } from '#/order/form/OrderMoreForm';
import { measureView } from '#/ui/anchored/useAnchorFrame';
import { measurableView } from '#/ui/keyboard/revealFocusedInput';
import { useRevealFocusedInput } from '#/ui/keyboard/useRevealFocusedInput';
import type { AppNavigation } from '#/ui/ScreenProps';
import type { OrderPageEditing } from './orderPageEdits';
import type { PrimaryFieldCollapse } from './primaryFieldCollapse';
import { useFormTyping } from './useFormTyping';

interface Props {
  page: OrderPageEditing;
  draft: OrderDraft;
  mode: OrderMode;
  navigation?: AppNavigation;
  isActive: boolean;
  /** Lists below fields wait until the form has made room. */
  isScreenShort: boolean;
  scrollsToTop?: boolean;
  collapse: PrimaryFieldCollapse;
  /** What covers the form's end. */
  bottomSpace: number;
  /** By field key. */
  validationErrors?: Readonly<Record<string, string>>;
  focusFieldKey?: string;
  /** Another number: the field at the page's top wants the user's attention. */
  primaryFieldRequestId?: number;
  onTypingChange: (isTyping: boolean) => void;
  onPreview: (images: readonly string[], index: number) => void;
}

type FieldRef = RefObject<View | null>;

/** The order's fields beside its lines, and its pictures. */
export function MoreTab(props: Props) {
  const { page, mode, isActive, isScreenShort, collapse, bottomSpace, onTypingChange } = props;
  // A typed key is drawn by its own field first; the rest of the form follows.
  const draft = useDeferredValue(props.draft);
  // Taken from the current draft, not the deferred one, so a changed list of pictures shows
  // without delay.
  const { attachments } = props.draft;
  const { config, getDraft, onDraftChange } = page;
  const isEditable = mode !== 'view';
  const [isScrollEnabled, setScrollEnabled] = useState(true);
  // The form can switch scrolling off through setScrollEnabled; if the tab is left before it is
  // switched on again, the lock would remain. Setting state during render can't loop here, because
  // the condition is false in the render that follows.
  if (!isActive && !isScrollEnabled) setScrollEnabled(true);
  const [viewportHeight, setViewportHeight] = useState(0);
  const typing = useFormTyping(isActive);
  const { scrollViewRef, contentRef, clearActiveTarget, ...reveal } = useRevealFocusedInput({
    align: 'top',
    bottomOffset: bottomSpace,
    extraOffset: 8,
    animated: false,
    restoreOnKeyboardHide: true,
    restoreAnimated: false,
  });
  const { keyboardHeight, overlaySpacerHeight, revealVersion } = reveal;
  const scrollFieldToWindowY = useFieldScroll(scrollViewRef, contentRef, keyboardHeight, isActive);

  const { isTyping } = typing;
  // A layout effect tells the parent before the frame is painted, so its layout can change
  // together with the form's.
  useLayoutEffect(() => onTypingChange(isTyping), [onTypingChange, isTyping]);
  useEffect(() => {
    if (!isActive) clearActiveTarget();
  }, [isActive, clearActiveTarget]);
  // Runs for each new number, so a repeated request closes the keyboard again; undefined means
  // that none was made.
  useEffect(() => {
    if (props.primaryFieldRequestId !== undefined) Keyboard.dismiss();
  }, [props.primaryFieldRequestId]);

  // With the keyboard up, the padding is at least one viewport, so even the last field can be
  // brought to the top, as align asks. For a keyboard of 300 and a viewport of 600 it is 600;
  // without a keyboard only the overlay's spacer is added.
  const coveredHeight = keyboardHeight > 0 ? Math.max(keyboardHeight, viewportHeight) : overlaySpacerHeight;
  return (
    <ScrollView
      {...collapse}
      ref={scrollViewRef}
      scrollEnabled={isScrollEnabled}
      scrollsToTop={props.scrollsToTop}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="none"
      scrollEventThrottle={16}
      onScroll={event => {
        // This handler replaces the one spread in from collapse, so both have to be called here.
        reveal.onScroll(event);
        collapse.onScroll(event);
      }}
      onContentSizeChange={reveal.onContentSizeChange}
      onLayout={({ nativeEvent }) => {
        const { height } = nativeEvent.layout;
        // A difference below 1 keeps the old value, which gives React nothing to update: 600
        // followed by 600.4 stays 600.
        setViewportHeight(known => (Math.abs(known - height) < 1 ? known : height));
      }}
      contentContainerStyle={{ paddingBottom: bottomSpace + coveredHeight }}
    >
      <View ref={contentRef} collapsable={false}>
        <OrderMoreForm
          draft={draft}
          getDraft={getDraft}
          sections={config.resolveMoreForm?.(draft) ?? config.moreForm ?? []}
          navigation={props.navigation}
          editable={isEditable}
          onDraftChange={onDraftChange}
          requiredMarkRed={config.moreFormRequiredMarkRed}
          validationErrors={props.validationErrors}
          focusFieldKey={isActive ? props.focusFieldKey : undefined}
          setScrollEnabled={setScrollEnabled}
          onFieldFocus={reveal.reveal}
          onFieldBlur={clearActiveTarget}
          scrollFieldToWindowY={isActive ? scrollFieldToWindowY : undefined}
          onKeyboardInputFocus={() => typing.begin(keyboardHeight > 0)}
          onKeyboardInputBlur={() => {
            typing.end();
            clearActiveTarget();
          }}
          autocompleteDropdownRevealReady={!isScreenShort || typing.isSettled}
          repositionSignal={`${revealVersion}:${typing.isSettled}`}
        />
        {config.attachmentsEnabled !== false && (
          <AttachmentSection
            draft={{ attachments }}
            editable={isEditable}
            closeDuration={config.orderType === 'sales-order' ? 0 : undefined}
            attachmentScope={{ orderType: config.orderType, kind: mode === 'edit' ? 'edit' : 'create' }}
            onDraftChange={onDraftChange}
            onPreview={props.onPreview}
          />
        )}
      </View>
    </ScrollView>
  );
}

/** Scrolls a field to a height of the window, once no keyboard is in the way. */
function useFieldScroll(
  scrollView: RefObject<ScrollView | null>,
  content: FieldRef,
  keyboardHeight: number,
  isActive: boolean,
): (field: FieldRef, windowY: number) => void {
  // Holds one request at most, and a later one replaces it.
  const waiting = useRef<{ field: FieldRef; windowY: number }>(undefined);

  async function scrollTo(field: FieldRef, windowY: number) {
    const [view, top, target] = await Promise.all([
      measureView(measurableView(scrollView.current)),
      measureView(content.current),
      measureView(field.current),
    ]);
    if (!view || !top || !target || view.height <= 0 || target.height <= 0) return;
    // view.y - top.y is how far the content is scrolled now; the rest is how far the field's
    // middle lies from windowY. With view.y 100, top.y -200, target.y 500, height 40 and windowY
    // 320 this gives 300 + 520 - 320 = 500, and scrolling on by 200 moves the middle from 520 to
    // 320. The floor of 0 means a field near the start may stay higher up than asked.
    const y = Math.max(0, view.y - top.y + target.y + target.height / 2 - windowY);
    scrollView.current?.scrollTo({ y, animated: false });
  }

  // Has no dependency list, because writing to the ref triggers nothing: it looks after every
  // render, and the first one with a keyboard height of 0 carries the request out. The request is
  // cleared before scrolling, so it runs once; in an inactive tab it is dropped.
  useLayoutEffect(() => {
    const request = waiting.current;
    if (isActive && keyboardHeight > 0) return;
    waiting.current = undefined;
    if (request && isActive) void scrollTo(request.field, request.windowY);
  });

  return (field, windowY) => {
    if (keyboardHeight > 0) waiting.current = { field, windowY };
    else void scrollTo(field, windowY);
  };
}
