/*
 * Stacks the parts of a sheet's body: primary actions, a grid of ordinary actions, a row with the
 * print title and the language list, a grid of print actions, and whatever the caller adds. It
 * keeps no state of its own. A press goes to the handler of its group, and a chosen language goes
 * out as a key that must come back as the `language` prop before the row shows it.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { CustomDropdown } from '../dropdown/CustomDropdown';
import { ChevronDownIcon } from '../icons/ChevronDownIcon';
import { Text } from '../Text';
import { normalColors } from '../theme';
import { ActionGrid, type ActionHandler, type MoreActionSheetAction } from './ActionGrid';
import { languageList } from './languageList';
import { OrderSaveSuccessActions } from './OrderSaveSuccessActions';

interface Props {
  /**
   * When left out, an empty list is handed on, so the component for it is rendered either way.
   */
  primaryActions?: readonly MoreActionSheetAction[];
  actions: readonly MoreActionSheetAction[];
  /**
   * Keys need to be unique only within this list, as the ordinary actions stand in a grid of their
   * own with their own handler.
   */
  printActions: readonly MoreActionSheetAction[];
  printTitle: string;
  /** The key of the print language. */
  language: string;
  /** The key that the opened list marks. */
  languageModelValue?: string;
  showLanguageSelector?: boolean;
  /**
   * Without it a choice changes nothing here, since the language shown comes from the props.
   */
  onLanguageChange?: (key: string) => void;
  onPrimaryActionPress?: ActionHandler;
  onActionPress: ActionHandler;
  onPrintActionPress: ActionHandler;
  /** Stands after the title of the print actions. */
  printSettings?: ReactNode;
  /** Stands on the picture of a print action. */
  printBadge?: (key: string) => ReactNode;
  /**
   * Reaches the print grid only; the ordinary actions are given no such check.
   */
  isPrintDisabled?: (key: string) => boolean;
  /** Below everything else. */
  children?: ReactNode;
}

/** The sheet's body for documents that can be printed. It closes nothing by itself. */
export function MoreActionSheetMenuContent({
  primaryActions = [],
  actions,
  printActions,
  printTitle,
  language,
  languageModelValue = language,
  showLanguageSelector = true,
  onLanguageChange,
  onPrimaryActionPress,
  onActionPress,
  onPrintActionPress,
  printSettings,
  printBadge,
  isPrintDisabled,
  children,
}: Props) {
  // The row's label is looked up by `language`, not by the key that the opened list marks, so the
  // two may differ. A key that `languageList` doesn't hold gives an empty label and no error.
  return (
    <View style={styles.content}>
      <OrderSaveSuccessActions actions={primaryActions} onActionPress={onPrimaryActionPress} />
      <ActionGrid actions={actions} onPress={onActionPress} pauses={true} />
      <View style={styles.printRow}>
        <View style={styles.printHeading}>
          <Text style={styles.printTitle}>{printTitle}</Text>
          {printSettings}
        </View>
        {showLanguageSelector && (
          <CustomDropdown
            actions={languageList}
            modelValue={languageModelValue}
            placement="top"
            onSelect={chosen => onLanguageChange?.(chosen.key)}
          >
            <View style={styles.language}>
              <Text numberOfLines={1} style={styles.languageText}>
                {languageList.find(({ key }) => key === language)?.label ?? ''}
              </Text>
              <ChevronDownIcon width={18} height={11} />
            </View>
          </CustomDropdown>
        )}
      </View>
      <ActionGrid
        actions={printActions}
        onPress={onPrintActionPress}
        pauses={true}
        printing={true}
        badge={printBadge}
        isDisabled={isPrintDisabled}
      />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  content: { width: '100%' },
  printRow: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginHorizontal: 15,
    marginTop: 10,
    paddingTop: 10,
    paddingBottom: 12,
    borderTopWidth: 1,
    borderTopColor: '#d2d2d2',
  },
  printHeading: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  printTitle: { fontSize: 16 },
  language: {
    width: 120,
    height: 30,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 12,
    borderRadius: 5,
    backgroundColor: normalColors.white,
  },
  languageText: { fontSize: 16 },
});
