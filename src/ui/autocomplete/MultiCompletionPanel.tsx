/*
 * Draws the list for a multiple choice: each row has a tick box and a name as separate press
 * targets, and a confirm bar stands below the scrolling rows. It keeps no state, so the ticks are
 * worked out from `chosen` on each render and every press is handed to the caller. Touches within
 * the panel are reported beside the presses, which lets the caller tell a touch here from a wish
 * to leave the field.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import type { CompleteRow } from '#/data/autoCompleteSources';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { TickBox } from '../TickBox';
import { normalColors } from '../theme';
import { completionPanelStyles, panelNotice } from './CompletionPanel';

interface Props {
  rows: readonly CompleteRow[];
  isLoading: boolean;
  error: Error | null;
  /**
   * May hold records that `rows` lacks, such as ones ticked under an earlier search term; they are
   * not drawn, but stay chosen.
   */
  chosen: readonly CompleteRow[];
  confirmLabel: string;
  /**
   * A touch and not a press: it is also told when the finger scrolls or lands between the buttons.
   */
  onTouchStart: () => void;
  onTouchEnd: () => void;
  /**
   * The box: flips this record and leaves the panel open for more.
   */
  onTick: (row: CompleteRow) => void;
  /** The name: this record at once. */
  onPick: (row: CompleteRow) => void;
  onConfirm: () => void;
}

export function MultiCompletionPanel(props: Props) {
  const { rows, chosen } = props;
  const t = useTranslate();
  // A notice takes the place of the rows only. The confirm bar lies outside the scroll view, so
  // ticks can be confirmed while a search is loading or has failed.
  const notice = panelNotice(t, rows, props.isLoading, props.error);
  return (
    <View onTouchStart={props.onTouchStart} onTouchEnd={props.onTouchEnd} style={completionPanelStyles.panel}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        nestedScrollEnabled={true}
        showsVerticalScrollIndicator={false}
        style={styles.rows}
      >
        {notice !== undefined ? (
          <Text style={styles.notice}>{notice}</Text>
        ) : (
          rows.map(row => {
            // Matched by id, because a new answer brings new objects for the same records.
            const isChosen = chosen.some(({ id }) => id === row.id);
            return (
              <View key={row.id} style={styles.row}>
                <Pressable
                  accessibilityRole="checkbox"
                  accessibilityLabel={row.value}
                  accessibilityState={{ checked: isChosen }}
                  hitSlop={20}
                  // Low rows are ticked one after the other.
                  kind="tick"
                  onPress={() => props.onTick(row)}
                >
                  <TickBox checked={isChosen} filled={true} />
                </Pressable>
                <Pressable
                  accessibilityRole="button"
                  onPress={() => props.onPick(row)}
                  style={({ pressed }) => [styles.name, pressed && styles.pressed]}
                >
                  <Text numberOfLines={1} style={styles.nameText}>
                    {row.value}
                  </Text>
                </Pressable>
              </View>
            );
          })
        )}
      </ScrollView>
      <Pressable accessibilityRole="button" onPress={props.onConfirm} style={styles.confirm}>
        <Text style={styles.confirmText}>{props.confirmLabel}</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  rows: { maxHeight: 400, flexShrink: 1 },
  row: { minHeight: 42, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 12 },
  name: { flex: 1, minHeight: 42, justifyContent: 'center' },
  nameText: { fontSize: 16, color: '#333' },
  pressed: { opacity: 0.7 },
  notice: { padding: 12, fontSize: 14, textAlign: 'center', color: '#999' },
  confirm: {
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: normalColors.themePrimary,
  },
  confirmText: { fontSize: 16, color: normalColors.white },
});
