/*
 * Draws one message: its glyph with a dot while unread, title and time on the first line, the
 * content below. A press hands the record's id to the owner.
 */
import { memo } from 'react';
import { View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { formatMessageTime } from './formatMessageTime';
import { MessageIcon } from './MessageIcon';
import { messageCenterStyles as styles } from './messageCenterStyles';
import type { MessageRecord } from './messageSource';

interface Props {
  item: MessageRecord;
  /** When the list was read. */
  now: Date;
  /**
   * Takes the id, so one function can serve every row and no closure per row has to be passed in.
   */
  onPress: (id: MessageRecord['id']) => void;
}

/**
 * With memo a row is drawn anew only when a prop changes identity or its language hook asks for
 * it. A changed record must therefore come as a new object, not be altered in place.
 */
export const MessageRow = memo(function MessageRow({ item, now, onPress }: Props) {
  const t = useTranslate();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onPress(item.id)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.firstLine}>
        <View style={styles.badge}>
          <MessageIcon type={item.type} />
          {!item.read && (
            <View accessible={true} accessibilityLabel={t('mc_unread')} style={styles.unreadDot} />
          )}
        </View>
        <Text style={styles.messageTitle}>{item.title}</Text>
        <Text style={styles.time}>{item.displayTime ?? formatMessageTime(item.timestamp, now)}</Text>
      </View>
      {item.content !== '' && <Text style={styles.content}>{item.content}</Text>}
    </Pressable>
  );
});
