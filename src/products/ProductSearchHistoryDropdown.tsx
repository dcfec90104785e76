/*
 * Shows a user's kept searches in a dropdown at the search field, where each can be chosen or
 * removed and all can be cleared. Opening mounts a fresh component that reads the store once;
 * removing and clearing change the drawn list at once and the store behind it. A counter of
 * changes ties the two together: it keeps a slow read from bringing back what was just removed,
 * and a failed write from undoing a newer change. Closing is left to the parent, which has to set
 * visible to false.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { PortalAnchoredDropdown } from '#/ui/anchored/PortalAnchoredDropdown';
import type { AnchorRef } from '#/ui/anchored/useAnchorFrame';
import { CloseIcon } from '#/ui/icons/CloseIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import {
  clearProductSearchHistory,
  loadProductSearchHistory,
  removeProductSearchHistory,
} from './productSearchHistory';

interface Props {
  visible: boolean;
  /** The search field. */
  anchorRef: AnchorRef;
  /** Whose searches they are. */
  scope: string;
  onSelect: (keyword: string) => void;
  /**
   * Asks the parent to close. The dropdown doesn't hide itself on this call.
   */
  onRequestClose: () => void;
}

/** The last searches that found something, below the empty search field. */
export function ProductSearchHistoryDropdown({ visible, ...props }: Props) {
  // Each time it opens, and for each user, it reads anew.
  return visible && <OpenDropdown key={props.scope} {...props} />;
}

/**
 * Lives as long as the dropdown is open for one scope. The key above keeps scope fixed during that
 * life, which is why the effect below can do without it as a dependency.
 */
function OpenDropdown({ anchorRef, scope, onSelect, onRequestClose }: Omit<Props, 'visible'>) {
  const t = useTranslate();
  const [entries, setEntries] = useState<string[]>([]);
  // Goes up with each removal or clearing. A number and not a flag, so that a read or write can
  // tell whether another change came after it.
  const changes = useRef(0);
  // Read by promises that may end after the dropdown has closed.
  const isShown = useRef(true);

  function load(): void {
    // Remembered before the read starts. If an entry is removed meanwhile, the count goes from 0
    // to 1 and the loaded list, which may still hold the entry, is dropped.
    const before = changes.current;
    loadProductSearchHistory(scope).then(
      loaded => {
        if (isShown.current && changes.current === before) setEntries(loaded);
      },
      error => console.error('[ProductSearchHistoryDropdown] load failed:', error),
    );
  }
  useEffect(() => {
    // Set again here and not just at the start: in strict mode React runs the cleanup and then the
    // effect once more on the same refs.
    isShown.current = true;
    load();
    return () => {
      isShown.current = false;
    };
  }, []);

  // Takes the entries that remain and the write, which has already begun when this is called. The
  // name is used in the error message.
  function change(left: string[], store: Promise<void>, name: string): void {
    changes.current += 1;
    const own = changes.current;
    // Drawn without waiting for the store, so the row disappears at the press.
    setEntries(left);
    store.catch(error => {
      console.error(`[ProductSearchHistoryDropdown] ${name} failed:`, error);
      // Reads back what is really stored, but only after the newest change. If change 1 fails when
      // change 2 has been made, a reload could bring back rows that change 2 is still removing.
      if (changes.current === own) load();
    });
  }

  // Stays hidden while there are no entries: before the first read has ended, with an empty
  // history, and after clearing. The rows use their text as key, so an entry may occur only once.
  return (
    <PortalAnchoredDropdown
      visible={entries.length > 0}
      anchorRef={anchorRef}
      offsetY={5}
      maxHeight={250}
      passTouchesToAnchor={true}
      useScrollView={false}
      onRequestClose={onRequestClose}
    >
      <View testID="product-search-history-header" style={styles.header}>
        <Text style={styles.title}>{t('recent_searches')}</Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="product-search-history-clear"
          hitSlop={10}
          onPress={() => change([], clearProductSearchHistory(scope), 'clear')}
        >
          <Text style={styles.clear}>{t('Clear')}</Text>
        </Pressable>
      </View>
      <ScrollView keyboardShouldPersistTaps="always" style={styles.list}>
        {entries.map(entry => (
          <View key={entry} style={styles.row}>
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={`product-search-history-${entry}`}
              onPress={() => onSelect(entry)}
              style={({ pressed }) => [styles.entry, pressed && styles.pressed]}
            >
              <Text numberOfLines={2} style={styles.text}>
                {entry}
              </Text>
            </Pressable>
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={`product-search-history-delete-${entry}`}
              onPress={() =>
                change(
                  entries.filter(other => other !== entry),
                  removeProductSearchHistory(entry, scope),
                  'remove',
                )
              }
              style={styles.remove}
            >
              <View style={styles.circle}>
                <CloseIcon width={12} height={12} color={normalColors.white} />
              </View>
            </Pressable>
          </View>
        ))}
      </ScrollView>
    </PortalAnchoredDropdown>
  );
}

/**
 * The header of 40 and the list of at most 200 make 240, within the dropdown's maxHeight of 250.
 * The rows scroll in their own ScrollView, so the header with its clear button stays in view.
 */
const styles = StyleSheet.create({
  header: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 12,
  },
  title: { fontSize: 13, color: normalColors.grayText },
  clear: { fontSize: 13, color: normalColors.themePrimary },
  list: { flexGrow: 0, maxHeight: 200 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
  },
  entry: { flex: 1, minHeight: 44, justifyContent: 'center', paddingVertical: 6, paddingLeft: 12 },
  pressed: { opacity: 0.6 },
  text: { fontSize: 15, color: normalColors.emphasis },
  remove: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  circle: {
    width: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    backgroundColor: normalColors.placeholderGray,
  },
});
