/*
 * Draws the floating list at a placement worked out elsewhere: a spinner, a line of text or the
 * rows, with an optional footer button below. Touches are reported through `onTouch` and kept from
 * the views around the list, and a row reports the finger going down before its pick is told. The
 * caller can therefore know that the list was touched before it has to judge a lost focus. Rows
 * are drawn by a FlatList or, on request, by the gesture library's scroll view.
 */
import { ActivityIndicator, FlatList, StyleSheet, View } from 'react-native';
import { ScrollView as GestureScrollView } from 'react-native-gesture-handler';
import type { CompleteRow } from '#/data/autoCompleteSources';
import { failureMessage } from '#/network/failureMessage';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors, normalStyles } from '../theme';
import { CompletionRow, completionPanelStyles } from './CompletionPanel';
import { LIST_FOOTER_HEIGHT, LIST_ROW_HEIGHT, type ListPlacement } from './portalListGeometry';

interface Props {
  placement: ListPlacement;
  formKey?: string;
  options: readonly CompleteRow[];
  isLoading: boolean;
  error: Error | null;
  /** All rows in a scroll view of the gesture system, for lists above one that swipes. */
  usesGestureScroll: boolean;
  /**
   * Drawn below whatever the content is, so it can be pressed during loading and with no rows at
   * all.
   */
  footer?: { label: string; onPress: () => void };
  /**
   * Called many times for one gesture: on touch start, on each move, on the end, on press-in and
   * when a drag begins. It has to be cheap and harmless to repeat.
   */
  onTouch: () => void;
  onPick: (option: CompleteRow) => void;
}

/** The list that floats above the form. Whatever is touched in it stays with it. */
export function PortalCompletionList(props: Props) {
  const { placement, footer, onTouch } = props;
  // Stopping the event keeps handlers of outer views from seeing a touch that belongs to the list.
  const touched = (event: { stopPropagation(): void }) => {
    event.stopPropagation();
    onTouch();
  };
  return (
    <View
      accessibilityRole="menu"
      onTouchStart={touched}
      onTouchMove={touched}
      onTouchEnd={touched}
      style={[completionPanelStyles.panel, styles.panel, placement.panel]}
    >
      <Content {...props} />
      {footer && (
        <Pressable
          accessibilityRole="button"
          onPressIn={onTouch}
          onPress={footer.onPress}
          style={({ pressed }) => [styles.footer, pressed && styles.pressed]}
        >
          <Text numberOfLines={1} style={[normalStyles.normalText, styles.footerText]}>
            {footer.label}
          </Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * Loading comes first. An error is told only when there are no options: rows that are still held
 * stay usable after a failure, unlike in `panelNotice`, where the error replaces them.
 */
function Content({
  placement,
  formKey,
  options,
  isLoading,
  error,
  usesGestureScroll,
  onTouch,
  onPick,
}: Props) {
  const t = useTranslate();
  if (isLoading) {
    return (
      <View style={styles.notice}>
        <ActivityIndicator testID="portal-fast-autocomplete-loading" color={normalColors.themePrimary} />
      </View>
    );
  }
  if (options.length === 0) {
    return (
      <Text style={[styles.notice, styles.reason]}>
        {error ? failureMessage(error, 'request_failed') : t('no_data')}
      </Text>
    );
  }

  // The position makes the key unique even if two options share id and value. Without a form key,
  // or with an empty one, option 3 'Lisbon' at position 2 gets 'list_ac_3_Lisbon_2'.
  const keyOf = (option: CompleteRow, at: number) =>
    [formKey || 'list_ac', option.id, option.value, at].join('_');
  const rowOf = (option: CompleteRow, at: number) => (
    <CompletionRow key={keyOf(option, at)} row={option} onPressIn={onTouch} onPress={() => onPick(option)} />
  );
  const height = { height: placement.rowsHeight };
  // The gesture scroll view mounts every option at once, while the FlatList mounts rows as they
  // are needed. Both let taps through with the keyboard up; otherwise the first tap would close
  // the keyboard instead of choosing a row.
  return usesGestureScroll ? (
    <GestureScrollView
      keyboardShouldPersistTaps="always"
      nestedScrollEnabled={false}
      onScrollBeginDrag={onTouch}
      style={[styles.rows, height]}
    >
      {options.map(rowOf)}
    </GestureScrollView>
  ) : (
    <FlatList
      data={options}
      keyExtractor={keyOf}
      renderItem={({ item, index }) => rowOf(item, index)}
      keyboardShouldPersistTaps="always"
      keyboardDismissMode="none"
      nestedScrollEnabled={true}
      onScrollBeginDrag={onTouch}
      style={[styles.rows, height]}
    />
  );
}

/**
 * When room is short the rows shrink and the footer keeps its full height.
 */
const styles = StyleSheet.create({
  panel: { position: 'absolute', zIndex: 1000 },
  rows: { flexGrow: 0, flexShrink: 1 },
  notice: { minHeight: LIST_ROW_HEIGHT, justifyContent: 'center', paddingHorizontal: 15, paddingVertical: 8 },
  reason: { fontSize: 14, color: normalColors.grayText },
  footer: {
    height: LIST_FOOTER_HEIGHT,
    flexShrink: 0,
    justifyContent: 'center',
    paddingHorizontal: 15,
    backgroundColor: normalColors.themePrimary,
  },
  footerText: { color: normalColors.white, textAlign: 'center' },
  pressed: { opacity: 0.82 },
});
