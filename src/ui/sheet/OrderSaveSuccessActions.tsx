/*
 * Draws a row of buttons, one for each entry of `actions`, and hands the pressed entry itself to
 * `onActionPress`. The component is generic, so callers get their own entry type back, with
 * whatever further fields it has, and need no lookup by key.
 */
import { StyleSheet, View } from 'react-native';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';

interface SaveSuccessAction {
  /**
   * Also the React key of the button, so it must differ within one list.
   */
  key: string;
  label: string;
  /** Filled, and wider than the others. */
  emphasized?: boolean;
}

interface Props<Action extends SaveSuccessAction> {
  actions: readonly Action[];
  onActionPress?: (action: Action) => void;
}

/** Where to go after an order has been saved. */
export function OrderSaveSuccessActions<Action extends SaveSuccessAction>({
  actions,
  onActionPress,
}: Props<Action>) {
  // Without actions the row's margins take no space either.
  if (actions.length === 0) return null;
  return (
    <View style={styles.row}>
      {actions.map(action => (
        <Pressable
          key={action.key}
          accessibilityRole="button"
          pauses={true}
          onPress={() => onActionPress?.(action)}
          style={[styles.action, action.emphasized && styles.emphasized]}
        >
          <Text
            numberOfLines={1}
            adjustsFontSizeToFit={true}
            minimumFontScale={0.6}
            style={[styles.text, action.emphasized && styles.emphasizedText]}
          >
            {action.label}
          </Text>
        </Pressable>
      ))}
    </View>
  );
}

/**
 * Widths are shares of what the gaps leave: one emphasized action beside two plain ones gets 1.8
 * of 3.8 shares, about 47 %.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12, marginHorizontal: 15, marginBottom: 18 },
  action: {
    flex: 1,
    height: 40,
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderWidth: 1,
    borderRadius: 5,
    borderColor: normalColors.themePrimary,
  },
  emphasized: { flex: 1.8, backgroundColor: normalColors.themePrimary },
  text: { fontSize: 16, textAlign: 'center', color: normalColors.themePrimary },
  emphasizedText: { color: normalColors.white },
});
