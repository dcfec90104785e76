/*
 * Draws the content of the action sheet for a sales order, together with a panel for changing how
 * many copies a print gets. The counts and the loading and editing flags live in the printCopies
 * object passed in by the parent, so nothing is held in state here. While editing is off, the
 * counts appear as badges on the print actions, next to a button that turns editing on. While it
 * is on, badges and button give way to rows that write back through step, update and normalize.
 * The remaining props pass straight through to MoreActionSheetMenuContent.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { SettingsIcon } from '#/ui/icons/SettingsIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { PseudoNumericInput } from '#/ui/numberpad/PseudoNumericInput';
import { Pressable } from '#/ui/Pressable';
import type { MoreActionSheetAction } from '#/ui/sheet/ActionGrid';
import { MoreActionSheetMenuContent } from '#/ui/sheet/MoreActionSheetMenuContent';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import {
  isSalesPrintCopiesKey,
  normalizeSalesPrintCopies,
  type SalesPrintCopiesKey,
} from './salesOrderPrintCopies';
import type { SalesOrderPrintCopies } from './useSalesOrderPrintCopies';

/**
 * Everything here except printCopies is spread onto MoreActionSheetMenuContent, so a prop added or
 * renamed here has to fit that component as well.
 */
interface Props {
  printCopies: SalesOrderPrintCopies;
  /** Only after a save. */
  primaryActions?: readonly MoreActionSheetAction[];
  actions: readonly MoreActionSheetAction[];
  printActions: readonly MoreActionSheetAction[];
  printTitle: string;
  language: string;
  languageModelValue?: string;
  onLanguageChange: (key: string) => void;
  onPrimaryActionPress: (action: MoreActionSheetAction) => void;
  onActionPress: (action: MoreActionSheetAction) => void;
  onPrintActionPress: (action: MoreActionSheetAction) => void;
}

/** What can be done with a sales order, with the number of copies of each print. */
export function SalesOrderMoreMenu({ printCopies, ...menu }: Props) {
  const t = useTranslate();
  const { copies, loading, editing, hideWaybillCopies } = printCopies;
  const unit = copiesUnit(t('copies_unit'));

  // Gives the badge for one print action, or null where none belongs. With a held count of 2 and
  // the fallback unit it reads "2份"; while the counts load, a small spinner takes the place of the
  // text.
  function badge(key: string) {
    // The key check has to come before copies[key] is read, because the menu passes the keys of
    // its print actions as plain strings and some may have no count. hideWaybillCopies also
    // removes the waybill row from the panel, so a hidden count can be neither seen nor edited.
    if (editing || !isSalesPrintCopiesKey(key) || (key === 'waybill' && hideWaybillCopies)) return null;
    return (
      <View style={styles.badge}>
        {loading ? (
          <ActivityIndicator size={12} color={normalColors.white} />
        ) : (
          <Text style={styles.badgeText}>{copies[key] + unit}</Text>
        )}
      </View>
    );
  }

  // While the counts load, the prints that have a count are disabled, so none goes out with a
  // number that is not known yet; prints without a count stay pressable. Nothing here turns
  // editing off again: that is left to the owner of printCopies.
  return (
    <MoreActionSheetMenuContent
      {...menu}
      printBadge={badge}
      isPrintDisabled={key => loading && isSalesPrintCopiesKey(key)}
      printSettings={
        !editing && (
          <Pressable
            accessibilityRole="button"
            hitSlop={10}
            onPress={() => printCopies.setEditing(true)}
            style={styles.settings}
          >
            <SettingsIcon width={18} height={18} color={normalColors.themePrimary} />
            <Text style={styles.settingsText}>{t('set_copies')}</Text>
          </Pressable>
        )
      }
    >
      {editing && (
        <View style={styles.panel}>
          <CopiesRow label={t('waybill_copies')} copiesKey="sticker" printCopies={printCopies} />
          {!hideWaybillCopies && (
            <CopiesRow label={t('route_sheet_copies')} copiesKey="waybill" printCopies={printCopies} />
          )}
          <CopiesRow label={t('sales_order_copies')} copiesKey="order" printCopies={printCopies} />
        </View>
      )}
    </MoreActionSheetMenuContent>
  );
}

interface CopiesRowProps {
  label: string;
  /**
   * Label and key do not match word for word: the row labelled waybill_copies edits 'sticker',
   * while the one labelled route_sheet_copies edits 'waybill'. Go by the key when tracing a count
   * to its print.
   */
  copiesKey: SalesPrintCopiesKey;
  printCopies: SalesOrderPrintCopies;
}

/**
 * One line of the panel. Typing goes to update with each change of the text, and normalize follows
 * on confirming, so the text may be unfinished in between. During loading the field is replaced by
 * a spinner and both buttons are disabled, so no step is taken from a count that is about to be
 * replaced.
 */
function CopiesRow({ label, copiesKey, printCopies }: CopiesRowProps) {
  const { copies, loading, step } = printCopies;
  // The buttons are judged by the normalized number, while the field shows the held text as it is.
  // Half-typed text therefore doesn't decide by itself whether a step is possible.
  const count = Number(normalizeSalesPrintCopies(copiesKey, copies[copiesKey]));
  // 'order' and 'waybill' stop at 5: with a count of 5 the plus button is disabled, with 4 it
  // still works. 'sticker' has no upper end here. The lower end is 1 for all three.
  const isMost = copiesKey !== 'sticker' && count >= 5;
  return (
    <View style={styles.copiesRow}>
      <Text numberOfLines={1} adjustsFontSizeToFit={true} minimumFontScale={0.65} style={styles.copiesLabel}>
        {label}
      </Text>
      <StepButton
        text="-"
        label={`${label} -`}
        disabled={loading || count <= 1}
        onPress={() => step(copiesKey, -1)}
      />
      <View style={styles.count}>
        {loading ? (
          <ActivityIndicator size="small" color={normalColors.themePrimary} />
        ) : (
          <PseudoNumericInput
            value={copies[copiesKey]}
            decimalPlaces={0}
            placement="top"
            placeholder=""
            confirmButtonText="确定"
            selectAllOnFocus={true}
            onChangeText={text => printCopies.update(copiesKey, text)}
            onConfirm={() => printCopies.normalize(copiesKey)}
            pseudoInputStyle={styles.countInput}
            textStyle={styles.countText}
          />
        )}
      </View>
      <StepButton
        text="+"
        label={`${label} +`}
        disabled={loading || isMost}
        onPress={() => step(copiesKey, 1)}
      />
    </View>
  );
}

interface StepButtonProps {
  text: string;
  /**
   * Read out by screen readers. The visible sign alone would not tell which row the button belongs
   * to.
   */
  label: string;
  disabled: boolean;
  onPress: () => void;
}

/**
 * The one disabled flag both blocks the press and dims the button to 0.4.
 */
function StepButton({ text, label, disabled, onPress }: StepButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      style={[styles.step, disabled && styles.disabledStep]}
    >
      <Text style={styles.stepText}>{text}</Text>
    </Pressable>
  );
}

/** Hosts without the text hand back its key, some with a prefix. */
function copiesUnit(text: string): string {
  // A bare key is replaced by 份, so that a badge doesn't read "2copies_unit"; a real translation
  // is used unchanged.
  return ['', 'copies_unit', 'RN_copies_unit'].includes(text) ? '份' : text;
}

/**
 * In a row the two step buttons and the count take 36 + 60 + 36 = 132 of the width, and the label
 * gets what remains after its margin and the padding. A long label shrinks to at most 0.65 of its
 * size, from 15 to about 9.75, before it is cut.
 */
const styles = StyleSheet.create({
  settings: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  settingsText: { color: normalColors.themePrimary, fontSize: 14 },
  badge: {
    position: 'absolute',
    top: -4,
    right: -10,
    minWidth: 24,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderRadius: 9,
    backgroundColor: normalColors.themePrimary,
  },
  badgeText: { color: normalColors.white, fontSize: 11, lineHeight: 14 },
  panel: { marginHorizontal: 15, marginTop: 6, borderRadius: 6, backgroundColor: normalColors.white },
  copiesRow: { flexDirection: 'row', alignItems: 'center', height: 50, paddingHorizontal: 12 },
  copiesLabel: { flex: 1, marginRight: 8, fontSize: 15 },
  step: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    backgroundColor: normalColors.pageBg,
  },
  disabledStep: { opacity: 0.4 },
  stepText: { fontSize: 20, lineHeight: 24, color: normalColors.emphasis },
  count: { width: 60, alignItems: 'center', justifyContent: 'center' },
  countInput: { width: 52, height: 36, justifyContent: 'center' },
  countText: { fontSize: 16, textAlign: 'center' },
});
