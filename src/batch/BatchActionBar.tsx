/*
 * Draws the bar at the foot of a batch screen: a row of actions and, when one is open, a box above
 * it with the count of chosen lines and a field for the amount. The bar keeps no state of its own.
 * The parent holds the panel; presses and typing produce a new one through the functions of
 * batchPanel and hand it up by onChange, and it comes back as a prop. Only a confirmed amount
 * reaches onApply.
 */
import { StyleSheet, View } from 'react-native';
import { formatDiscountInputValue } from '#/order/lines/discountPercent';
import { showToast } from '#/store/showToast';
import { HEADER_HORIZONTAL_PADDING } from '#/ui/header/navigationHeader';
import { useTranslate } from '#/ui/language/useTranslate';
import { PseudoNumericInput } from '#/ui/numberpad/PseudoNumericInput';
import { Pressable } from '#/ui/Pressable';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { BatchActionName } from './batchActions';
import {
  type BatchPanel,
  type BatchPanelRules,
  confirmedValue,
  isPanelOpen,
  offeredActions,
  panelAfterPress,
} from './batchPanel';
import type { BatchPricePermission } from './batchPermissions';
import type { BatchTab } from './batchSelection';

interface Props {
  tab: BatchTab;
  /**
   * Counts products or single lines, depending on the tab; the box names the unit accordingly.
   */
  selectedCount: number;
  permission: BatchPricePermission;
  rules: BatchPanelRules;
  /**
   * The action chosen and the text typed for it. Treated as read-only here: changes go out as new
   * objects.
   */
  panel: BatchPanel;
  onChange: (panel: BatchPanel) => void;
  /**
   * The value may be null as well as a number, so the receiver has to handle both.
   */
  onApply: (action: BatchActionName, value: number | null) => void;
}

/**
 * Translation keys, not texts. The Record type makes an action without a label a compile error.
 */
const labels: Record<BatchActionName, string> = {
  discount: 'batch_change_discount',
  price: 'batch_change_price',
  add_price: 'batch_add_price',
  sub_price: 'batch_sub_price',
  delete: 'delete',
};

/** What can be done with the chosen lines, with the amount for it above. */
export function BatchActionBar(props: Props) {
  const { tab, selectedCount, permission, rules, panel, onChange, onApply } = props;
  const t = useTranslate();
  // Added to the bar's own 8 points of bottom padding: an inset of 34 makes 42.
  const bottomInset = usePortalBottomInset();
  const isAnySelected = selectedCount > 0;
  // Derived at each render from panel, selection and rules, so there is no second flag that could
  // fall out of step with them.
  const isOpen = isPanelOpen(panel, isAnySelected, rules);
  // Both the carets and the buttons are laid out from this one list, which keeps each caret over
  // its own button.
  const actions = offeredActions(permission);

  const askForSelection = () =>
    showToast(t(tab === 'product' ? 'please_select_product_first' : 'please_select_sku_first'));

  // The panel is handed up even when the user is also asked to select something first;
  // panelAfterPress decides on both.
  function press(action: BatchActionName) {
    const next = panelAfterPress(panel, action, isAnySelected, rules);
    onChange(next.panel);
    if (next.asks) askForSelection();
  }

  // Takes the text as an argument because `panel.text` is that of the last render. Deleting needs
  // no amount and passes an empty text.
  function confirm(text: string) {
    // Tested apart from `isOpen`, which also depends on the panel and the rules and so does not by
    // itself vouch for a selection.
    if (!isAnySelected) {
      askForSelection();
      return;
    }
    const { value, missing } = confirmedValue({ ...panel, text }, permission.length, rules);
    // `missing` is the key of a message, shown in place of applying. The other branch compares
    // with undefined and not for truth, so that 0 and null still get through to onApply.
    if (missing !== undefined) showToast(t(missing));
    else if (panel.action && value !== undefined) onApply(panel.action, value);
  }

  function type(text: string) {
    // Only a discount under a limiting rule is reshaped while typing; prices and unlimited
    // discounts are taken as typed.
    const isLimited = panel.action === 'discount' && rules.limitsDiscount;
    // Gets the old text beside the new one, and the number of decimals the user's permission
    // allows.
    const next = isLimited ? formatDiscountInputValue(text, panel.text, permission.length) : text;
    onChange({ ...panel, text: next });
  }

  // The field is keyed by the action, so going from discount to price mounts a new field and
  // carries over nothing of its inner state.
  return (
    <View style={[styles.bar, { paddingBottom: 8 + bottomInset }]}>
      {isOpen && (
        <>
          <View style={styles.summary}>
            <Text style={styles.count}>
              {`${t('Selected')} ${selectedCount} ${tab === 'product' ? t('Products') : 'SKU'}`}
            </Text>
            {panel.action === 'delete' ? (
              <Pressable accessibilityRole="button" onPress={() => confirm('')} style={styles.confirm}>
                <Text style={styles.confirmText}>{t('Confirm')}</Text>
              </Pressable>
            ) : (
              <PseudoNumericInput
                key={panel.action}
                value={panel.text}
                onChangeText={type}
                onConfirm={confirm}
                decimalPlaces={permission.length}
                placeholder={t(panel.action === 'discount' ? 'discount' : 'Unit Price')}
                placement="top"
                selectAllOnFocus={true}
                confirmButtonText={t('Confirm')}
                suffix={panel.action === 'discount' && <Text style={styles.percent}>%</Text>}
                style={styles.amount}
                pseudoInputStyle={styles.amountField}
              />
            )}
          </View>
          {/* In cells like those of the actions: it hangs over the middle of its own. */}
          <View style={[styles.actions, styles.carets]}>
            {actions.map(action => (
              <View key={action} style={styles.caretCell}>
                {action === panel.action && <OpPanelCaretDown />}
              </View>
            ))}
          </View>
        </>
      )}
      <View style={styles.actions}>
        {actions.map(action => {
          // Needs both: a closed panel may still name an action, and its button must then look
          // like the others.
          const isActive = isOpen && action === panel.action;
          return (
            <Pressable
              key={action}
              accessibilityRole="button"
              aria-expanded={isActive}
              onPress={() => press(action)}
              style={({ pressed }) => [
                styles.action,
                isActive && styles.activeAction,
                pressed && styles.pressed,
              ]}
            >
              <Text
                numberOfLines={2}
                adjustsFontSizeToFit={true}
                minimumFontScale={0.82}
                style={[styles.actionText, isActive && styles.activeActionText]}
              >
                {t(labels[action])}
              </Text>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

/** Ties the box above to the action below its tip. */
function OpPanelCaretDown() {
  // A box without size whose top border is coloured and whose side borders are transparent shows
  // as a triangle pointing down, 14 wide and 7 high, in the colour of the box above.
  return <View style={styles.caret} />;
}

/**
 * The bar is positioned absolutely and takes no room in the layout, so it lies over whatever its
 * parent has at the bottom. The caret row reuses the `actions` style: the same gap of 6 and equal
 * flex give its cells the widths of the buttons.
 */
const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingTop: 8,
    paddingHorizontal: HEADER_HORIZONTAL_PADDING,
    borderTopWidth: 1,
    borderTopColor: normalColors.hairlineSeparator,
    backgroundColor: normalColors.white,
  },
  summary: {
    minHeight: 62,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 10,
    paddingHorizontal: 12,
    borderRadius: 6,
    backgroundColor: normalColors.normalBorderColor,
  },
  count: { flexShrink: 1, fontSize: 15, color: normalColors.emphasis },
  confirm: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 12 },
  confirmText: { fontSize: 16, color: normalColors.themePrimary },
  amount: { width: 150 },
  amountField: { minHeight: 40 },
  percent: { marginLeft: 'auto', fontSize: 15, color: normalColors.grayText },
  actions: { flexDirection: 'row', gap: 6 },
  carets: { height: 7, marginBottom: 6 },
  caretCell: { flex: 1, alignItems: 'center' },
  caret: {
    width: 0,
    height: 0,
    borderTopWidth: 7,
    borderLeftWidth: 7,
    borderRightWidth: 7,
    borderTopColor: normalColors.normalBorderColor,
    borderLeftColor: 'transparent',
    borderRightColor: 'transparent',
  },
  action: {
    flex: 1,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 2,
    borderWidth: 1,
    borderColor: '#c8c8c8',
    borderRadius: 22,
    backgroundColor: normalColors.white,
  },
  activeAction: { borderColor: normalColors.themePrimary, backgroundColor: normalColors.themePrimary },
  actionText: { fontSize: 13, textAlign: 'center', color: normalColors.grayText },
  activeActionText: { color: normalColors.white },
  pressed: { opacity: 0.75 },
});
