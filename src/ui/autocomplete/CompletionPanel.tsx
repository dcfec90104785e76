/*
 * Draws the bordered menu of options for a field and holds the pieces other lists build on: the
 * pressable row, the choice between a notice and the rows, and the frame's style. The panel asks
 * `panelNotice` first; a text replaces the rows entirely, and undefined lets them show. Nothing is
 * stored here: a press on a row goes straight to the caller with that row.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { CompleteRow } from '#/data/autoCompleteSources';
import { failureMessage } from '#/network/failureMessage';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';

interface Props {
  rows: readonly CompleteRow[];
  isLoading: boolean;
  error: Error | null;
  /**
   * Goes into the React keys of the rows and nowhere else.
   */
  formKey?: string;
  onPick: (row: CompleteRow) => void;
  /**
   * Drawn below the scroll view, so it stays in place while the rows move.
   */
  children?: ReactNode;
}

export function CompletionPanel({ rows, isLoading, error, formKey, onPick, children }: Props) {
  const t = useTranslate();
  const notice = panelNotice(t, rows, isLoading, error);

  return (
    <View accessibilityRole="menu" style={completionPanelStyles.panel}>
      <ScrollView keyboardShouldPersistTaps="handled" showsVerticalScrollIndicator={true} style={styles.rows}>
        {notice !== undefined ? (
          <Text style={styles.notice}>{notice}</Text>
        ) : (
          rows.map(row => (
            <CompletionRow key={`${formKey}-${row.id}-${row.value}`} row={row} onPress={() => onPick(row)} />
          ))
        )}
      </ScrollView>
      {children}
    </View>
  );
}

interface RowProps {
  row: CompleteRow;
  onPress: () => void;
  /** The field loses its focus as soon as a finger is down; the pick comes later. */
  onPressIn?: () => void;
}

export function CompletionRow({ row, onPress, onPressIn }: RowProps) {
  return (
    <Pressable
      accessibilityRole="menuitem"
      onPressIn={onPressIn}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Text style={styles.value}>{row.value}</Text>
    </Pressable>
  );
}

/**
 * The order of the checks matters. Loading hides an error or rows that are still held from before,
 * and an error wins over the rows. With neither, zero rows give the 'no_data' text, while a single
 * row gives undefined, which is the caller's sign to draw the list.
 */
export function panelNotice(
  translate: typeof t,
  rows: readonly CompleteRow[],
  isLoading: boolean,
  error: Error | null,
): string | undefined {
  if (isLoading) return translate('loading_ellipsis');
  if (error) return failureMessage(error, 'request_failed');
  return rows.length === 0 ? translate('no_data') : undefined;
}

/** The frame of everything that an autocomplete field opens. */
export const completionPanelStyles = StyleSheet.create({
  panel: {
    flexShrink: 1,
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: '#E5E7EB',
    backgroundColor: normalColors.white,
    boxShadow: '0 10px 8px rgba(0, 0, 0, 0.25)',
    elevation: 8,
  },
});

const styles = StyleSheet.create({
  rows: { maxHeight: 400, flexShrink: 1 },
  row: { minHeight: 38, paddingHorizontal: 15, paddingVertical: 8, backgroundColor: normalColors.white },
  pressed: { opacity: 0.7 },
  value: { fontSize: 16, color: '#333' },
  notice: { paddingHorizontal: 15, paddingVertical: 12, fontSize: 14, textAlign: 'center', color: '#999' },
});
