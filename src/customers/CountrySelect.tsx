/*
 * Lets the user pick a country from a searchable list. On mounting it searches with an empty term,
 * and later typing starts a new search after a pause of 300 ms. Answers may arrive in any order,
 * so `currentTerm` holds what the box contains now and `search` drops an answer that belongs to
 * another text. A pick goes to the `onPick` function from the route's parameters, and then the
 * screen closes.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { closeScreens } from '#/bridge/closeScreens';
import { getDistrictTopCountryByNameComplete } from '#/data/autoCompleteSources';
import { SearchField } from '#/ui/input/SearchField';
import type { TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { Pressable } from '#/ui/Pressable';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import { useDebounce } from '#/utils/useDebounce';

/**
 * Upper limit for one answer. The list loads no further pages, so countries beyond it are reached
 * by typing a narrower term.
 */
const MOST_ROWS = 500;
/**
 * Milliseconds from mounting until the search field takes the focus.
 */
const FOCUS_DELAY = 500;

interface CountryRow {
  id: string;
  value: string;
}

interface CountrySelectParams {
  onPick: (country: { id: string; name: string }) => void;
}

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    CountrySelect: CountrySelectParams;
  }
}

/** All countries by name, narrowed while the user types. */
export function CountrySelect({ navigation, route }: ScreenProps<'CountrySelect'>) {
  const t = useTranslate();
  const input = useRef<TextInputHandle>(null);
  const listView = useRef<FlashListRef<CountryRow>>(null);
  /** What is in the box now; an answer for anything else is late. */
  const currentTerm = useRef('');
  const [text, setText] = useState('');
  const [rows, setRows] = useState<CountryRow[]>([]);
  // True from the first draw, before the effect has started a search, so the list isn't presented
  // as finished and empty.
  const [isLoading, setLoading] = useState(true);

  async function search(term: string): Promise<void> {
    setLoading(true);
    // A failed request becomes null, which keeps the rows already shown and just ends the loading
    // state.
    const found = await getDistrictTopCountryByNameComplete({ term, limit: MOST_ROWS }).catch(() => null);
    // If "it" is answered when the box already holds "ita", the answer is dropped here. The
    // loading state stays on, because the search for "ita" will end it.
    if (currentTerm.current !== term) return;
    if (found) {
      setRows(normalizeRows(found));
      // Waits for the next frame, so that the list has the new rows before it is moved to the top.
      requestAnimationFrame(() => listView.current?.scrollToOffset({ offset: 0, animated: false }));
    }
    setLoading(false);
  }

  const searchLater = useDebounce((term: string) => {
    void search(term);
  }, 300);
  const type = (next: string) => {
    setText(next);
    // Set at once and not after the pause: otherwise an answer for the previous text could still
    // replace the rows while the new term waits.
    currentTerm.current = next;
    searchLater(next);
  };

  // An effect event lets the effect below run once on mounting without naming `search`, which is a
  // new function on each draw, as a dependency.
  const searchAll = useEffectEvent(() => search(''));
  useEffect(() => {
    void searchAll();
    const timer = setTimeout(() => input.current?.focus(), FOCUS_DELAY);
    // Cancels the focus if the screen is left within the delay.
    return () => clearTimeout(timer);
  }, []);

  const pick = ({ id, value }: CountryRow) => {
    // A row without an id can be listed, under its name as key, but pressing it does nothing.
    if (id === '') return;
    // The choice is handed over before the screen closes; a route without parameters just closes.
    route.params?.onPick?.({ id, name: value });
    closeScreens(navigation);
  };

  return (
    <View style={styles.screen}>
      <View style={styles.bar}>
        <SearchField
          ref={input}
          value={text}
          onChangeText={type}
          placeholder={t('countries_and_regions')}
          clearsWhileEditing={true}
        />
      </View>
      <PagedList
        ref={listView}
        data={rows}
        isLoading={isLoading}
        emptyText={t('no_matching_countries_and_regions')}
        emptyPicture={null}
        keyExtractor={row => row.id || row.value}
        renderItem={({ item }) => (
          <Pressable
            accessibilityRole="button"
            onPress={() => pick(item)}
            style={({ pressed }) => [styles.row, pressed && styles.pressed]}
          >
            <Text numberOfLines={1} style={styles.name}>
              {item.value}
            </Text>
          </Pressable>
        )}
      />
    </View>
  );
}

/**
 * Accepts whatever the source returns: anything but an array gives no rows, and entries that
 * aren't records are left out. Ids become text, which the check for an empty id in `pick` relies
 * on.
 */
function normalizeRows(rows: unknown): CountryRow[] {
  if (!Array.isArray(rows)) return [];
  return rows.filter(isRecord).map(({ id, value }) => ({ id: textOf(id), value: textOf(value) }));
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
  bar: {
    padding: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  row: {
    minHeight: 50,
    justifyContent: 'center',
    paddingHorizontal: 15,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  pressed: { backgroundColor: normalColors.pageBgColor },
  name: { fontSize: 16, color: normalColors.emphasis },
});
