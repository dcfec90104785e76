/*
 * Draws one field of the form: its label, its value or editor, a divider and an error tip below.
 * `orderMoreEditor` decides whether the value is edited in place, in a panel that the form opens,
 * or not at all. A field may add a drawing of its own, which gets the draft and the means to
 * change it and to scroll. The row's view is shared with the editors, which use it for scrolling
 * and for placing their list.
 */
import { createRef, type ReactNode, type RefObject, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMoreFormFieldConfig } from '#/order/draft/orderMoreForm';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { trimmedText } from '#/utils/textOf';
import { FieldErrorTip } from './FieldErrorTip';
import type { OrderMorePage } from './OrderMoreForm';
import { OrderMoreAutoComplete, OrderMoreInput } from './OrderMoreInputs';
import { OrderMoreValueText } from './orderMorePieces';
import {
  orderMoreEditor,
  orderMoreLabel,
  orderMorePlaceholder,
  orderMoreValueText,
} from './orderMoreSections';

interface Props {
  field: OrderMoreFormFieldConfig;
  draft: OrderDraft;
  getDraft: () => OrderDraft;
  isFormEditable: boolean;
  message?: string;
  isInFocus: boolean;
  /** The form is to scroll to this row as soon as its anchor stands. */
  isScrollTarget: boolean;
  onOpenPanel: (field: OrderMoreFormFieldConfig, kind: 'date' | 'text') => void;
  onRequestScroll: (field: OrderMoreFormFieldConfig, anchor: RefObject<View | null>) => void;
  onScrollTo: (anchor: RefObject<View | null>) => void;
  isMarkRed: boolean;
  page: OrderMorePage;
}

/**
 * Has to match the end of a label exactly, space included, for the red mark to be drawn.
 */
const REQUIRED_MARK = ' *';

export function OrderMoreRow(props: Props) {
  const { field, draft, getDraft, isFormEditable, isInFocus, isScrollTarget, onRequestScroll, page } = props;
  const { onFieldFocus } = page;
  const t = useTranslate();
  const row = useRef<View>(null);
  /** Kept as state, since the rows' own drawings get it while they are drawn. */
  const [scrollAnchor] = useState(() => createRef<View>());
  // Set by the validation of the list of options; other editors leave it empty.
  const [ownMessage, setOwnMessage] = useState('');
  // A message from the form comes first. An empty one lets the row's own through, which `??` would
  // not.
  const message = props.message || ownMessage;
  const value = field.getValue(draft);
  const label = orderMoreLabel(field, t);
  const editor = orderMoreEditor(field, draft, isFormEditable);

  useEffect(() => {
    // Runs when the row comes into focus, not at each drawing. A new `onFieldFocus` while it is in
    // focus scrolls again.
    if (isInFocus) onFieldFocus?.(row, { align: 'nearest' });
  }, [isInFocus, onFieldFocus]);

  function press() {
    // Editing ends and the scroll is prepared before the field's own action, which may leave the
    // screen.
    page.onFieldBlur?.();
    onRequestScroll(field, scrollAnchor);
    // The action gets the order of this moment and a function for the newest, because it may
    // answer much later, such as from a screen where an address is chosen.
    void field.onPress?.({
      draft: getDraft(),
      getLatestDraft: getDraft,
      value,
      editable: isFormEditable,
      navigation: page.navigation,
      onDraftChange: page.onDraftChange,
    });
  }

  const ownValue = field.renderValue?.({
    draft,
    getDraft,
    value,
    editable: isFormEditable,
    onDraftChange: page.onDraftChange,
    onFieldFocus,
    onFieldBlur: page.onFieldBlur,
    scrollAnchorRef: scrollAnchor,
    // Lets a control inside the drawing start the same scroll as a press on the row. The layout
    // callback after it is given only to the row being scrolled to, so that other rows' layouts
    // don't use up the request.
    requestScrollOnPress: () => onRequestScroll(field, scrollAnchor),
    onScrollAnchorLayout: isScrollTarget ? () => props.onScrollTo(scrollAnchor) : undefined,
  });
  const input = {
    field,
    value: orderMoreValueText(value),
    placeholder: orderMorePlaceholder(field, draft, label),
    row,
    label,
    getDraft,
    page,
  };

  let content: ReactNode;
  if (editor === 'autocomplete') {
    // With `selectOnly` the field's drawing goes inside the input as its suffix, otherwise beside
    // it. A choice is lacking only for fields that have a selection id at all.
    content = (
      <>
        <OrderMoreAutoComplete
          {...input}
          suffix={field.selectOnly ? ownValue : undefined}
          lacksChoice={field.getSelectionId !== undefined && !hasId(field.getSelectionId(draft))}
          onMessage={setOwnMessage}
        />
        {!field.selectOnly && ownValue}
      </>
    );
  } else if (editor === 'input') {
    content = (
      <>
        <OrderMoreInput {...input} />
        {ownValue}
      </>
    );
  } else if (field.type === 'autocomplete' || ownValue === undefined) {
    // Nothing is edited in place here, so the plain text stands in for a missing drawing. A
    // `renderValue` that returns null counts as a drawing and leaves the row without text, except
    // in an autocomplete field, which shows both.
    content = (
      <>
        <OrderMoreValueText>{orderMoreValueText(value)}</OrderMoreValueText>
        {ownValue}
      </>
    );
  } else content = ownValue;

  // Stays undefined for a row with nothing to open, which is then no button.
  let onPress: (() => void) | undefined;
  // A panel takes precedence over the field's own `onPress`. That one doesn't ask whether the form
  // is editable, only whether the field refuses, so an address can still be opened in a form that
  // is only shown.
  if (editor === 'date' || editor === 'text') onPress = () => props.onOpenPanel(field, editor);
  else if (field.onPress && field.editable?.(draft) !== false) onPress = press;

  // A function is asked only when there is a message. A yes puts the bubble 74 from the right edge
  // instead of 14.
  const tipStandsBefore =
    typeof field.validationTipBeforeSuffix === 'function'
      ? message !== '' && field.validationTipBeforeSuffix(message, draft)
      : field.validationTipBeforeSuffix;
  const style = [
    styles.row,
    field.tall && styles.tall,
    field.flexibleAmount && styles.wrapping,
    field.fullWidthValue && styles.group,
  ];
  const drawing = (
    <>
      {!field.fullWidthValue && field.labelVisible?.(draft) !== false && (
        <Label text={label} isMarkRed={props.isMarkRed} />
      )}
      <View
        style={[
          styles.value,
          field.flexibleAmount ? styles.growingValue : styles.restValue,
          !field.flexibleAmount && !field.fullWidthValue && styles.besideLabel,
        ]}
      >
        {content}
      </View>
      <View pointerEvents="none" style={styles.divider} />
    </>
  );
  // Either way `row` is on the outer view, since scrolling and the list need its frame.
  // `collapsable={false}` keeps Android from removing the plain view from the native tree, where
  // it could not be measured.
  return (
    <>
      {onPress ? (
        <Pressable
          ref={row}
          accessibilityRole="button"
          onPress={onPress}
          style={({ pressed }) => [style, pressed && styles.pressed]}
        >
          {drawing}
        </Pressable>
      ) : (
        <View ref={row} collapsable={false} style={style}>
          {drawing}
        </View>
      )}
      <FieldErrorTip message={message} style={tipStandsBefore && styles.tipBefore} />
    </>
  );
}

/**
 * An id of '0' means that nothing was chosen, just like an empty one; '7' is a choice.
 */
function hasId(id: unknown): boolean {
  return !['', '0'].includes(trimmedText(id));
}

function Label({ text, isMarkRed }: { text: string; isMarkRed: boolean }) {
  // 'Order date *' loses its last two characters, and a star in its own colour follows 'Order
  // date'. When no red mark is asked for, the text keeps its star in the label's grey.
  const hasRedMark = isMarkRed && text.endsWith(REQUIRED_MARK);
  return (
    <Text style={styles.label}>
      {hasRedMark ? text.slice(0, -REQUIRED_MARK.length) : text}
      {hasRedMark && <Text style={styles.required}>*</Text>}
    </Text>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 49,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 15,
    backgroundColor: normalColors.white,
  },
  tall: { minHeight: 86, paddingVertical: 12 },
  wrapping: { flexWrap: 'wrap', alignContent: 'center', columnGap: 12, rowGap: 4, paddingVertical: 8 },
  group: { paddingVertical: 0 },
  label: { maxWidth: '45%', fontSize: 16, color: normalColors.grayText },
  required: { fontSize: 16, color: normalColors.danger },
  value: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  restValue: { flex: 1 },
  besideLabel: { marginLeft: 12 },
  /** Wraps below a label that leaves it too little: what could shrink would never wrap on a phone. */
  growingValue: { flexGrow: 1, maxWidth: '100%' },
  /** Above the content, which may have a colour of its own. */
  divider: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    left: 0,
    height: StyleSheet.hairlineWidth,
    backgroundColor: normalColors.hairlineSeparator,
  },
  pressed: { opacity: 0.7 },
  tipBefore: { marginRight: 74 },
});
