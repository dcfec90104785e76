/*
 * Turns a list of actions into buttons and passes the pressed action back whole, so one handler
 * can serve them all and tell them apart by key. It holds no state: what is disabled and which
 * badge stands on a picture is asked of the caller by key at each render. A flag gives print
 * actions a white disc behind the picture and smaller type for long labels.
 */
import type { ReactNode } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors, normalStyles } from '../theme';

export interface MoreActionSheetAction {
  /**
   * Also the React key, so it must be unique within one grid.
   */
  key: string;
  label: string;
  /**
   * Without a picture no badge is drawn either, as it stands in the picture's view.
   */
  icon?: ImageSourcePropType;
  /** A primary button that is filled and wider. */
  emphasized?: boolean;
}

export type ActionHandler = (action: MoreActionSheetAction) => void;

interface Props {
  actions: readonly MoreActionSheetAction[];
  onPress: ActionHandler;
  /** Each of them opens something of the host's. */
  pauses?: boolean;
  /**
   * A label of 14 characters keeps the size of 12.5, one of 15 is set in 10.
   */
  printing?: boolean;
  badge?: (key: string) => ReactNode;
  /**
   * Asked twice per action in a render, to block the press and to dim the button, so both calls
   * must give the same answer.
   */
  isDisabled?: (key: string) => boolean;
}

/** Buttons with a picture above their text, side by side. */
export function ActionGrid({ actions, onPress, pauses, printing = false, badge, isDisabled }: Props) {
  return (
    <View style={[normalStyles.moreSheetActionsRow, styles.grid]}>
      {actions.map(action => (
        <Pressable
          key={action.key}
          accessibilityRole="button"
          accessibilityLabel={action.label}
          disabled={isDisabled?.(action.key)}
          pauses={pauses}
          onPress={() => onPress(action)}
          style={[normalStyles.actionButton, isDisabled?.(action.key) && styles.disabled]}
        >
          {action.icon && (
            <View>
              <Image
                source={action.icon}
                resizeMode="contain"
                style={[normalStyles.actionIcon, printing && styles.disc]}
              />
              {badge?.(action.key)}
            </View>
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
  grid: { width: '100%' },
  disabled: { opacity: 0.45 },
  /** "WhatsApp" just fits a fifth of the sheet on the narrowest devices. */
  label: { fontSize: 12.5 },
  longLabel: { fontSize: 10 },
  disc: { borderRadius: 25, backgroundColor: normalColors.white },
});
