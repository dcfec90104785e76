import { Image, type ImageSourcePropType, Pressable, StyleSheet, View } from 'react-native';
import { CustomDropdown } from '../dropdown/CustomDropdown';
import { ChevronDownIcon } from '../icons/ChevronDownIcon';
import { Text } from '../Text';
import { normalColors, normalStyles } from '../theme';
import { languageList } from './languageList';

export interface MoreActionSheetAction {
  key: string;
  label: string;
  icon?: ImageSourcePropType;
  /** A primary button that is filled and wider. */
  emphasized?: boolean;
}

type ActionHandler = (action: MoreActionSheetAction) => void;

interface Props {
  primaryActions?: readonly MoreActionSheetAction[];
  actions: readonly MoreActionSheetAction[];
  printActions: readonly MoreActionSheetAction[];
  printTitle: string;
  /** The key of the print language. */
  language: string;
  /** The key that the opened list marks. */
  languageModelValue?: string;
  showLanguageSelector?: boolean;
  onLanguageChange?: (key: string) => void;
  onPrimaryActionPress?: ActionHandler;
  onActionPress: ActionHandler;
  onPrintActionPress: ActionHandler;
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
}: Props) {
  return (
    <View style={styles.content}>
      {primaryActions.length > 0 && (
        <View style={styles.primaryRow}>
          {primaryActions.map(action => (
            <Pressable
              key={action.key}
              accessibilityRole="button"
              onPress={() => onPrimaryActionPress?.(action)}
              style={[styles.primary, action.emphasized && styles.emphasized]}
            >
              <Text style={[styles.primaryText, action.emphasized && styles.emphasizedText]}>
                {action.label}
              </Text>
            </Pressable>
          ))}
        </View>
      )}
      <ActionGrid actions={actions} onPress={onActionPress} />
      <View style={styles.printRow}>
        <Text style={styles.printTitle}>{printTitle}</Text>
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
      <ActionGrid actions={printActions} onPress={onPrintActionPress} printing={true} />
    </View>
  );
}

interface GridProps {
  actions: readonly MoreActionSheetAction[];
  onPress: ActionHandler;
  printing?: boolean;
}

function ActionGrid({ actions, onPress, printing = false }: GridProps) {
  return (
    <View style={[normalStyles.moreSheetActionsRow, styles.grid]}>
      {actions.map(action => (
        <Pressable
          key={action.key}
          accessibilityRole="button"
          accessibilityLabel={action.label}
          onPress={() => onPress(action)}
          style={normalStyles.actionButton}
        >
          {action.icon && (
            <Image
              source={action.icon}
              resizeMode="contain"
              style={[normalStyles.actionIcon, printing && styles.disc]}
            />
          )}
          <Text
            style={[
              normalStyles.actionText,
              printing && action.label.length > 14 ? styles.longLabel : styles.label,
            ]}
          >
            {action.label}
          </Text>
        </Pressable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  content: { width: '100%' },
  primaryRow: { flexDirection: 'row', gap: 12, marginHorizontal: 15, marginBottom: 18 },
  primary: {
    flex: 1,
    height: 40,
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 5,
    borderColor: normalColors.themePrimary,
  },
  emphasized: { flex: 1.8, backgroundColor: normalColors.themePrimary },
  primaryText: { fontSize: 16, textAlign: 'center', color: normalColors.themePrimary },
  emphasizedText: { color: normalColors.white },
  grid: { width: '100%' },
  label: { fontSize: 13 },
  longLabel: { fontSize: 10 },
  disc: { borderRadius: 25, backgroundColor: normalColors.white },
  printRow: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    zIndex: 1,
    marginHorizontal: 15,
    marginTop: 10,
    paddingTop: 10,
    paddingBottom: 12,
    borderTopWidth: 1,
    borderTopColor: '#d2d2d2',
  },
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
