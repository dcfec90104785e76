import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ActivityIndicator, FlatList, Pressable, StyleSheet, View } from 'react-native';
import { getDistrictTopCountryByNameComplete } from '#/data/autoCompleteSources';
import { SearchIcon } from '#/ui/icons/SearchIcon';
import { ClearButton } from '#/ui/input/ClearButton';
import { TextInput, type TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { isRecord } from '#/utils/isRecord';
import { useDebounce } from '#/utils/useDebounce';
import { closeScreens } from './closeScreens';

const MOST_ROWS = 500;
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
  const listView = useRef<FlatList<CountryRow>>(null);
  /** What is in the box now; an answer for anything else is late. */
  const currentTerm = useRef('');
  const [text, setText] = useState('');
  const [rows, setRows] = useState<CountryRow[]>([]);
  const [isLoading, setLoading] = useState(true);

  async function search(term: string): Promise<void> {
    setLoading(true);
    const found = await getDistrictTopCountryByNameComplete({ term, limit: MOST_ROWS }).catch(() => null);
    if (currentTerm.current !== term) return;
    if (found) {
      setRows(normalizeRows(found));
      requestAnimationFrame(() => listView.current?.scrollToOffset({ offset: 0, animated: false }));
    }
    setLoading(false);
  }

  const searchLater = useDebounce((term: string) => {
    void search(term);
  }, 300);
  const type = (next: string) => {
    setText(next);
    currentTerm.current = next;
    searchLater(next);
  };

  const searchAll = useEffectEvent(() => search(''));
  useEffect(() => {
    void searchAll();
    const timer = setTimeout(() => input.current?.focus(), FOCUS_DELAY);
    return () => clearTimeout(timer);
  }, []);

  const pick = ({ id, value }: CountryRow) => {
    if (id === '') return;
    route.params?.onPick?.({ id, name: value });
    closeScreens(navigation);
  };

  return (
    <View style={styles.screen}>
      <View style={styles.bar}>
        <TextInput
          ref={input}
          value={text}
          onChangeText={type}
          placeholder={t('countries_and_regions')}
          placeholderTextColor={normalColors.grayText}
          returnKeyType="search"
          autoCorrect={false}
          prefix={<SearchIcon width={18} height={18} />}
          suffix={text === '' ? null : <ClearButton onPress={() => type('')} size={16} />}
          containerStyle={styles.field}
          inputStyle={styles.input}
        />
      </View>
      {isLoading && rows.length === 0 ? (
        <ActivityIndicator size="large" color={normalColors.themePrimary} style={styles.spinner} />
      ) : (
        <FlatList
          ref={listView}
          data={rows}
          keyExtractor={row => row.id || row.value}
          keyboardShouldPersistTaps="handled"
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
          ListEmptyComponent={<Text style={styles.empty}>{t('no_matching_countries_and_regions')}</Text>}
        />
      )}
    </View>
  );
}

function normalizeRows(rows: unknown): CountryRow[] {
  if (!Array.isArray(rows)) return [];
  return rows.map(row => {
    const { id, value } = isRecord(row) ? row : {};
    return { id: String(id ?? ''), value: String(value ?? '') };
  });
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
  bar: {
    padding: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 38,
    paddingHorizontal: 10,
    gap: 8,
    borderRadius: 19,
    backgroundColor: normalColors.pageBg,
  },
  input: { flex: 1, height: 38, padding: 0, fontSize: 15, color: normalColors.emphasis },
  spinner: { marginTop: 120 },
  row: {
    minHeight: 50,
    justifyContent: 'center',
    paddingHorizontal: 15,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  pressed: { backgroundColor: normalColors.pageBgColor },
  name: { fontSize: 16, color: normalColors.emphasis },
  empty: { paddingTop: 40, fontSize: 15, textAlign: 'center', color: normalColors.grayText },
});
