/*
 * Draws the two actions at the right of the message header, each only when its prop allows it.
 * Pressing calls straight back to the owner, which also decides when marking is blocked.
 */
import { View } from 'react-native';
import { SettingsIcon } from '#/ui/icons/SettingsIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { messageCenterStyles as styles } from './messageCenterStyles';

interface Props {
  /**
   * Room left beside the title; the label of the marking button shrinks to stay within it.
   */
  maxWidth: number;
  hasUnread: boolean;
  isMarkingBlocked: boolean;
  canSettings: boolean;
  onMarkAll: () => void;
  onSettings: () => void;
}

/**
 * Counted in characters of the translated label: 8 keep the font size of 13, while 9 start at 11.
 * Either may then be scaled down to 0.8 of its size, so 11 goes no lower than 8.8.
 */
const LONG_LABEL = 8;

export function MessageHeaderActions(props: Props) {
  const t = useTranslate();
  const markAll = t('mc_mark_all_read');
  return (
    <View style={[styles.headerActions, { maxWidth: props.maxWidth }]}>
      {props.hasUnread && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={markAll}
          disabled={props.isMarkingBlocked}
          hitSlop={8}
          onPress={props.onMarkAll}
          style={styles.markAll}
        >
          <Text
            numberOfLines={1}
            adjustsFontSizeToFit={true}
            minimumFontScale={0.8}
            style={[styles.markAllText, markAll.length > LONG_LABEL && styles.markAllLongText]}
          >
            {markAll}
          </Text>
        </Pressable>
      )}
      {props.canSettings && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('notification_settings')}
          hitSlop={8}
          onPress={props.onSettings}
          style={styles.settings}
        >
          <SettingsIcon />
        </Pressable>
      )}
    </View>
  );
}
