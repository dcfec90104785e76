/*
 * Shows a popup in which the user searches for a country and picks its telephone area code. The
 * search text goes two ways: to useCountryCodes, which loads the countries, and to the filter over
 * what has been loaded. The filtered countries become one flat list of headings and rows, together
 * with the position of each heading, by which the letters at the edge scroll the list. A failed
 * load empties the list, so that the message and a retry button can take its place. A pick is
 * handed to the caller, and the popup asks to be closed.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { AlphabetIndex } from '#/ui/AlphabetIndex';
import { Button } from '#/ui/Button';
import { SearchField } from '#/ui/input/SearchField';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { type HeadedRow, isHeadingRow, rowsUnderHeadings } from '#/ui/list/rowsUnderHeadings';
import { Pressable } from '#/ui/Pressable';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { filterCountries, letterOf } from './countryRows';
import { useCountryCodes } from './useCountryCodes';
import type { CountryCodeRow } from './userServices';

interface Props {
  visible: boolean;
  /** The chosen area code, without "+". */
  value?: string;
  /**
   * Gets a search term and resolves to the countries; useCountryCodes decides when it is called.
   */
  fetchCountries: (term: string) => Promise<CountryCodeRow[]>;
  /**
   * Reaches useCountryCodes as `loadsOnce`. The loaded rows are filtered by the search text here
   * in either case.
   */
  enableInitialDataFilter?: boolean;
  /**
   * Governs two things together: whether the list is told which rows are headings, and whether the
   * letters at the edge are visible.
   */
  enableAlphabetSticky?: boolean;
  /**
   * Whether headings are put between the countries at all. It is separate from the flag above,
   * which concerns how they are used.
   */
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
  // Comes from the hook, so the popup follows when the window changes. It takes 85 percent: 680 of
  // a height of 800.
  const { height } = useWindowDimensions();
  const list = useRef<FlashListRef<HeadedRow<CountryCodeRow>>>(null);
  // Emptied by a pick. Closing in another way leaves the text for as long as the component stays
  // mounted.
  const [search, setSearch] = useState('');
  const { countries, isLoading, error, retry } = useCountryCodes({
    visible,
    search,
    fetchCountries,
    loadsOnce: enableInitialDataFilter,
  });
  // Headings count as rows, and `positions` leads from a letter to its index among them. If A
  // stands at 0 with two countries below it, B stands at 3. Both have to come from the same call,
  // or the letters would scroll to the wrong place.
  const { rows, positions } = rowsUnderHeadings(filterCountries(countries, search), {
    idOf: country => country.id,
    headingOf: letterOf,
    hasHeadings: enableAlphabetGrouping,
  });

  // The search is cleared first, so the next opening starts with the full list; the caller has the
  // country before it is asked to close.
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
      <PopupTitleBar title={t('countries_and_regions')} right={{ text: t('close'), onPress: onClose }} />
      <View style={styles.searchBox}>
        <SearchField
          value={search}
          onChangeText={setSearch}
          placeholder={t('countryOrArea')}
          placeholderTextColor={normalColors.placeholderGray}
          hasIcon={false}
          style={styles.field}
        />
      </View>
      <PagedList
        ref={list}
        data={error ? [] : rows}
        isHeading={enableAlphabetSticky ? isHeadingRow : undefined}
        extraData={value}
        keyExtractor={row => row.id}
        drawDistance={250}
        renderItem={({ item: row }) =>
          row.type === 'heading' ? (
            <View style={styles.letterRow}>
              <Text style={styles.letter}>{row.title}</Text>
            </View>
          ) : (
            <CountryRow country={row.item} isChosen={row.item.area_code === value} onPick={pick} />
          )
        }
        isLoading={isLoading}
        emptyText={t('no_data')}
        emptyPicture={null}
        emptyView={
          error && (
            <View style={styles.failure}>
              <Text style={styles.notice}>{error.message}</Text>
              <Button text={t('retry')} onPress={retry} style={styles.retry} textStyle={styles.retryText} />
            </View>
          )
        }
      />
      <View pointerEvents="box-none" style={styles.rail}>
        <AlphabetIndex
          visible={enableAlphabetSticky}
          items={[...positions.keys()]}
          onItemPress={letter => {
            // The first heading may stand at 0, so the check is for undefined and not for a falsy
            // value.
            const index = positions.get(letter);
            // Jumps without animation. The promise isn't awaited, as nothing here depends on the
            // arrival.
            if (index !== undefined) void list.current?.scrollToIndex({ index, animated: false });
          }}
        />
      </View>
    </AutoHeightCustomPopup>
  );
}

interface CountryRowProps {
  country: CountryCodeRow;
  /**
   * Decided by area code, not by country: where several share one, such as +1 for the United
   * States and Canada, each of them is marked.
   */
  isChosen: boolean;
  onPick: (country: CountryCodeRow) => void;
}

function CountryRow({ country, isChosen, onPick }: CountryRowProps) {
  // Empty names drop out before the joining, so no comma is left over: "Japan" and "日本" give
  // "Japan,日本", one alone stands by itself. With neither, `country_name` is shown.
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

/**
 * The letters lie over the list's right edge, since `rail` is positioned absolutely. Country rows
 * therefore keep 34 free at that side, so that the codes stay clear of them.
 */
const styles = StyleSheet.create({
  popup: {
    overflow: 'hidden',
    borderTopLeftRadius: 9,
    borderTopRightRadius: 9,
    backgroundColor: normalColors.white,
  },
  searchBox: {
    paddingHorizontal: 18,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  field: { height: 36, paddingHorizontal: 10, borderRadius: 5, backgroundColor: '#eeeeee' },
  failure: { alignItems: 'center', gap: 16, padding: 24 },
  notice: { fontSize: 14, textAlign: 'center', color: normalColors.grayText },
  retry: { minWidth: 78, minHeight: 32 },
  retryText: { fontSize: 14 },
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
