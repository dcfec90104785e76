/*
 * Draws the texts of an order's card in two variants. A yarn order has one block with its product,
 * client and number; the other kind has a heading with number and badges, and below it a block
 * with product, client, delivery and deadline. Both blocks stand in the same pressable frame,
 * which takes the tap and names the order for screen readers. The heading stays outside that
 * frame, so the button placed in it gets its own taps.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppLanguageRevision } from '#/ui/language/useAppLanguageRevision';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { deadlineOf, deliveryText } from './deadline';
import { PrintedMark } from './PrintedMark';
import type { ProductionListItem } from './productionListItem';

/**
 * The one relation_type that gives the heading its round badge; other values show none.
 */
const ADVANCE_ORDER = 3;

interface SummaryProps {
  order: ProductionListItem;
  onPress: () => void;
}

/**
 * A long product or order number is cut to one line and shrinks, so that the mark beside it keeps
 * its full width. The printing count is compared with 0 instead of being used as the condition
 * itself, because React Native fails on a bare 0 drawn outside a Text.
 */
export function YarnOrderSummary({ order, onPress }: SummaryProps) {
  const t = useTranslate();
  return (
    <SummaryFrame order={order} onPress={onPress}>
      <View style={styles.line}>
        <Text numberOfLines={1} style={styles.product}>
          {order.product_no}
        </Text>
        {order.is_urgent && <Text style={styles.urgent}>{t('urgent')}</Text>}
      </View>
      <Text numberOfLines={1} style={styles.text}>
        {order.client_name}
      </Text>
      <View style={styles.line}>
        <Text numberOfLines={1} style={styles.text}>
          {order.production_order_no}
        </Text>
        {order.printing_times > 0 && <PrintedMark />}
      </View>
    </SummaryFrame>
  );
}

/** The order's number with its badges, and at the right end the button of the card. */
export function ProductionOrderHeading({
  order,
  children,
}: {
  order: ProductionListItem;
  children: ReactNode;
}) {
  // The number shown is internal_no, or production_order_no where that is empty. The language
  // decides only on the text of the badge.
  const isChinese = useIsChinese();
  return (
    <View style={[styles.line, styles.heading]}>
      <Text numberOfLines={1} style={styles.number}>
        {order.internal_no || order.production_order_no}
      </Text>
      {order.relation_type === ADVANCE_ORDER && <Text style={styles.advance}>{isChinese ? '预' : 'AP'}</Text>}
      {order.printing_times > 0 && <PrintedMark />}
      <View style={styles.end}>{children}</View>
    </View>
  );
}

export function ProductionOrderSummary({
  order,
  remindDay,
  onPress,
}: SummaryProps & {
  remindDay: number;
}) {
  const t = useTranslate();
  // An empty text means that there is nothing to say about the delivery. If the deadline is
  // missing too, the whole line is left out, since an empty one would still take up the gap of the
  // frame.
  const delivery = deliveryText(order, t);
  // The result carries its text and whether the day has passed: an overdue deadline is white on a
  // filled ground, another one is only outlined.
  const deadline = deadlineOf(order, remindDay, t);
  return (
    <SummaryFrame order={order} onPress={onPress}>
      <Text numberOfLines={1} style={styles.product}>
        {order.product_no}
      </Text>
      <Text numberOfLines={1} style={styles.text}>
        {order.client_name}
      </Text>
      {(delivery !== '' || deadline) && (
        <View style={[styles.line, styles.wrapping]}>
          {delivery !== '' && <Text style={styles.text}>{delivery}</Text>}
          {deadline && (
            <Text style={[styles.deadline, deadline.isOverdue && styles.overdue]}>{deadline.text}</Text>
          )}
        </View>
      )}
    </SummaryFrame>
  );
}

/**
 * The label is set here because it replaces what would be read from the texts inside: for order P7
 * and product K2 it is "P7 K2". The frame takes the width that the picture beside it leaves.
 */
function SummaryFrame({ order, onPress, children }: SummaryProps & { children: ReactNode }) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${order.production_order_no} ${order.product_no}`}
      onPress={onPress}
      style={({ pressed }) => [styles.summary, pressed && styles.pressed]}
    >
      {children}
    </Pressable>
  );
}

/**
 * The locale comes from a global that React doesn't watch. Reading the revision through a hook
 * ties the component to it, so that the badge is worked out again when the revision changes.
 */
function useIsChinese(): boolean {
  return isChineseAt(useAppLanguageRevision());
}

/** Named by the revision, since the compiler keeps what depends on nothing. */
function isChineseAt(_languageRevision: number): boolean {
  // Only the beginning counts, in either case: zh, zh-CN and ZH_TW match, en doesn't.
  return /^zh/i.test(appLang.getLocale());
}

const styles = StyleSheet.create({
  heading: { marginBottom: 10 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  wrapping: { flexWrap: 'wrap', rowGap: 2 },
  end: { flexGrow: 1, alignItems: 'flex-end' },
  summary: { flex: 1, justifyContent: 'center', gap: 5 },
  pressed: { opacity: 0.6 },
  number: { flexShrink: 1, fontSize: 14, color: normalColors.grayText },
  product: { flexShrink: 1, fontSize: 16, fontWeight: 'bold', color: normalColors.emphasis },
  text: { flexShrink: 1, fontSize: 14, color: '#333333' },
  urgent: {
    paddingHorizontal: 4,
    fontSize: 11,
    lineHeight: 16,
    borderRadius: 3,
    color: normalColors.white,
    backgroundColor: normalColors.danger,
  },
  advance: {
    minWidth: 20,
    height: 20,
    fontSize: 11,
    lineHeight: 20,
    textAlign: 'center',
    borderRadius: 10,
    color: normalColors.white,
    backgroundColor: normalColors.warning,
  },
  deadline: {
    paddingHorizontal: 4,
    fontSize: 12,
    lineHeight: 16,
    borderWidth: 1,
    borderRadius: 3,
    borderColor: normalColors.danger,
    color: normalColors.danger,
  },
  overdue: { color: normalColors.white, backgroundColor: normalColors.danger },
});
