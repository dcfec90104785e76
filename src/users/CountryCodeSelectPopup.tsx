import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { useRef, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { AlphabetIndex } from '#/ui/AlphabetIndex';
import { ClearButton } from '#/ui/input/ClearButton';
import { TextInput } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { type CountryListRow, countryListRows, filterCountries } from './countryRows';
import { useCountryCodes } from './useCountryCodes';
import type { CountryCodeRow } from './userServices';

interface Props {
  visible: boolean;
  /** The chosen area code, without "+". */
  value?: string;
  fetchCountries: (term: string) => Promise<CountryCodeRow[]>;
  enableInitialDataFilter?: boolean;
  enableAlphabetSticky?: boolean;
  enableAlphabetGrouping?: boolean;
  onClose: () => void;
  onPick: (country: CountryCodeRow) => void;
}

/** Countries with their telephone area codes, by letter. */
export function CountryCodeSelectPopup({
  visible,
  value,
  fetchCountries,
  enableInitialDataFilter = false,
  enableAlphabetSticky = true,
  enableAlphabetGrouping = true,
  onClose,
  onPick,
}: Props) {
  const t = useTranslate();
  const { height } = useWindowDimensions();
  const list = useRef<FlashListRef<CountryListRow>>(null);
  const [search, setSearch] = useState('');
  const { countries, isLoading, error, retry } = useCountryCodes({
    visible,
    search,
    fetchCountries,
    loadsOnce: enableInitialDataFilter,
  });
  const { rows, letterPositions, stickyIndices } = countryListRows(filterCountries(countries, search), {
    grouped: enableAlphabetGrouping,
    sticky: enableAlphabetSticky,
  });

  const pick = (country: CountryCodeRow) => {
    setSearch('');
    onPick(country);
    onClose();
  };

  return (
    <AutoHeightCustomPopup
      visible={visible}
      onClose={onClose}
      popupStyle={[styles.popup, { height: height * 0.85 }]}
    >
      <View style={styles.bar}>
        <View style={styles.barSide} />
        <Text style={styles.title}>{t('countries_and_regions')}</Text>
        <Pressable accessibilityRole="button" hitSlop={12} onPress={onClose} style={styles.barSide}>
          <Text style={styles.close}>{t('close')}</Text>
        </Pressable>
      </View>
      <View style={styles.searchBox}>
        <TextInput
          value={search}
          onChangeText={setSearch}
          placeholder={t('countryOrArea')}
          placeholderTextColor={normalColors.placeholderGray}
          returnKeyType="search"
          autoCorrect={false}
          suffix={search === '' ? null : <ClearButton onPress={() => setSearch('')} size={20} />}
          containerStyle={styles.field}
          inputStyle={styles.input}
        />
      </View>
      <View style={styles.list}>
        {isLoading && rows.length === 0 ? (
          <ActivityIndicator size="large" color={normalColors.themePrimary} style={styles.spinner} />
        ) : error ? (
          <View style={styles.failure}>
            <Text style={styles.notice}>{error.message}</Text>
            <Pressable accessibilityRole="button" onPress={retry} style={styles.retry}>
              <Text style={styles.retryText}>{t('retry')}</Text>
            </Pressable>
          </View>
        ) : (
          <FlashList
            ref={list}
            data={rows}
            extraData={value}
            keyExtractor={row => row.id}
            getItemType={row => row.type}
            drawDistance={250}
            stickyHeaderIndices={stickyIndices}
            keyboardShouldPersistTaps="handled"
            renderItem={({ item: row }) =>
              row.type === 'header' ? (
                <View style={styles.letterRow}>
                  <Text style={styles.letter}>{row.title}</Text>
                </View>
              ) : (
                <CountryRow country={row.item} isChosen={row.item.area_code === value} onPick={pick} />
              )
            }
            ListEmptyComponent={<Text style={[styles.notice, styles.empty]}>{t('no_data')}</Text>}
          />
        )}
      </View>
      <View pointerEvents="box-none" style={styles.rail}>
        <AlphabetIndex
          visible={enableAlphabetSticky}
          items={[...letterPositions.keys()]}
          onItemPress={letter => {
            const index = letterPositions.get(letter);
            if (index !== undefined) void list.current?.scrollToIndex({ index, animated: false });
          }}
        />
      </View>
    </AutoHeightCustomPopup>
  );
}

interface CountryRowProps {
  country: CountryCodeRow;
  isChosen: boolean;
  onPick: (country: CountryCodeRow) => void;
}

function CountryRow({ country, isChosen, onPick }: CountryRowProps) {
  const names = [country.district_name_en, country.district_name].filter(Boolean).join(',');
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityState={{ selected: isChosen }}
      onPress={() => onPick(country)}
      style={[styles.country, isChosen && styles.chosen]}
    >
      <Text numberOfLines={1} style={styles.name}>
        {names || country.country_name}
      </Text>
      <Text style={styles.code}>{`+${country.area_code}`}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  popup: {
    overflow: 'hidden',
    borderTopLeftRadius: 9,
    borderTopRightRadius: 9,
    backgroundColor: normalColors.white,
  },
  bar: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 12,
    backgroundColor: normalColors.themePrimary,
  },
  barSide: { minWidth: 44 },
  title: { flex: 1, fontSize: 16, textAlign: 'center', color: normalColors.white },
  close: { fontSize: 15, textAlign: 'right', color: normalColors.white },
  searchBox: {
    paddingHorizontal: 18,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  field: {
    height: 36,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 10,
    borderRadius: 5,
    backgroundColor: '#eeeeee',
  },
  input: { flex: 1, height: 36, padding: 0, fontSize: 15, color: normalColors.emphasis },
  list: { flex: 1 },
  spinner: { marginTop: 60 },
  failure: { alignItems: 'center', gap: 16, padding: 24 },
  notice: { fontSize: 14, textAlign: 'center', color: normalColors.grayText },
  empty: { marginTop: 42 },
  retry: {
    minWidth: 78,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    backgroundColor: normalColors.themePrimary,
  },
  retryText: { fontSize: 14, color: normalColors.white },
  letterRow: {
    height: 32,
    justifyContent: 'center',
    paddingHorizontal: 18,
    backgroundColor: normalColors.pageBg,
  },
  letter: { fontSize: 15, color: '#333' },
  country: {
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingLeft: 18,
    paddingRight: 34,
    backgroundColor: normalColors.white,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  chosen: { backgroundColor: '#eaf4ff' },
  name: { flex: 1, fontSize: 15, color: normalColors.emphasis },
  code: { fontSize: 15, color: normalColors.emphasis },
  rail: { position: 'absolute', top: 60, right: 5, bottom: 8, justifyContent: 'center' },
});
