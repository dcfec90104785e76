/*
 * Offers the suppliers of one factory class, with a search, and passes the chosen one to the
 * opener or goes on with a scanned order. Typing changes the field at once and the search term
 * after a pause; the term decides which rows are read, how they are ordered and what is
 * highlighted. A supplier created on the host's page comes back as a native event, which repeats
 * the search or fills in the name. A choice without a callback reads the order, works out the next
 * step and navigates there, provided that this screen is still in front.
 */
import { useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { noDataPicture } from '#/assets/appPictures';
import { closeScreens } from '#/bridge/closeScreens';
import { openHostPage } from '#/bridge/openHostPage';
import { useNativeEvent } from '#/bridge/useNativeEvent';
import { copyNewRecord } from '#/data/copyNewRecord';
import { usePages } from '#/data/usePages';
import { type FactoryClassId, PRODUCT_INSTOCK_FACTORY_CLASS_ID } from '#/instock-lookups/instockModes';
import { fetchSupplierCandidates, type SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import { showToast } from '#/store/showToast';
import { GuideBubble } from '#/ui/GuideBubble';
import { HighlightedText } from '#/ui/HighlightedText';
import { PlusIcon } from '#/ui/icons/PlusIcon';
import { SearchField } from '#/ui/input/SearchField';
import { useTranslate } from '#/ui/language/useTranslate';
import { LetteredList } from '#/ui/list/LetteredList';
import { Pressable } from '#/ui/Pressable';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { textOf, trimmedText } from '#/utils/textOf';
import { useDebounce } from '#/utils/useDebounce';
import { nextScanStep } from '../nextScanStep';
import type { ScannedSaleOrder } from '../scannedSaleOrder';
import { readOrderOfSupplier } from './readOrderOfSupplier';
import { sortSuppliersByName } from './sortSuppliersByName';
import { useSupplierGuide } from './useSupplierGuide';

/**
 * `onSelect` outranks both forms of the order, and `scanTk` outranks `saleOrder`.
 */
interface SelectSupplierParams {
  /** Whose suppliers are offered; those of garments when absent. */
  factoryClassId?: FactoryClassId;
  /** Gets the supplier, and the screen closes. Else the scanned order goes on with him: */
  onSelect?: (supplier: SupplierCandidate) => void;
  /** the whole text of its code, */
  scanTk?: string;
  /** or the order itself. */
  saleOrder?: ScannedSaleOrder;
  /** The user comes back to it: it slides in from the left. */
  fromPrev?: boolean;
}

/**
 * Merges this screen's parameters into the shared route table, which is what types
 * `ScreenProps<'SelectSupplier'>`.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    SelectSupplier: SelectSupplierParams;
  }
}

const TYPING_PAUSE = 300;
/** So that the keyboard is gone by then. */
const PAGE_DELAY = 50;
/**
 * The list is told this height and the row style takes it too; both have to agree.
 */
const ROW_HEIGHT = 56;

/** Whose goods come in. */
export function SelectSupplier({ navigation, route }: ScreenProps<'SelectSupplier'>) {
  const { onSelect, scanTk, saleOrder } = route.params ?? {};
  const factoryClassId = route.params?.factoryClassId ?? PRODUCT_INSTOCK_FACTORY_CLASS_ID;
  const t = useTranslate();
  // `text` is what the field shows, `term` its trimmed form that is searched, up to a pause
  // behind.
  const [text, setText] = useState('');
  const [term, setTerm] = useState('');
  const searchLater = useDebounce((typed: string) => setTerm(typed.trim()), TYPING_PAUSE);
  // A ref changes at once, without a render, so a second press sees it even before the screen is
  // drawn again.
  const isChoosing = useRef(false);

  const { rows, isLoading, search, refresh } = usePages({
    query: term,
    // The whole answer is one page. Without a term the rows are sorted by name, as the list then
    // shows its letters.
    async read({ query }) {
      const { suppliers } = await fetchSupplierCandidates(query, { factoryClassId });
      // A search begins with the best matches.
      return { rows: query === '' ? sortSuppliersByName(suppliers) : suppliers, hasMore: false };
    },
    keyOf: ({ id }) => id,
  });
  // Both are checked because `term` lags: after the field is cleared it still holds the old word
  // for 300 ms. For 'nuova' this is false during the pause and the loading, and true once the
  // answer has no rows.
  const findsNone = text.trim() !== '' && term !== '' && rows.length === 0 && !isLoading;
  const [isGuideVisible, hideGuide] = useSupplierGuide(findsNone);
  // It would cover the first of them.
  if (isGuideVisible && rows.length > 0) hideGuide();

  function type(typed: string) {
    setText(typed);
    searchLater(typed);
  }

  useNativeEvent('NativeNotNewFactory', async ({ factoryID, factoryName }) => {
    if (textOf(factoryID) === '') return;
    // Copied before the list is read again, so that the search can find the new supplier.
    await copyNewRecord('supplier', textOf(factoryID));
    // With an unchanged name the term would stay the same and start no new read, hence the
    // explicit `search`. With another page in front the typed text is left alone.
    const name = trimmedText(factoryName);
    // For whom it was created is known only of the page in front.
    if (name === '' || name === text.trim() || !navigation.isFocused()) void search();
    else type(name);
  });

  // Takes the typed text along as the new supplier's name; it is captured before the delay, so
  // later typing doesn't alter it.
  function createSupplier() {
    Keyboard.dismiss();
    hideGuide();
    const page = { factoryName: text.trim(), factoryClassId };
    setTimeout(openHostPage, PAGE_DELAY, 'NativeYarnProductionDetail', 'newInstockFactoryAction', page);
  }

  async function goOnWith(chosen: SupplierCandidate) {
    // An order that has been read already needs no second request; only the supplier is added to
    // it.
    const order = saleOrder && !scanTk ? { supplier: chosen, saleOrder } : undefined;
    const read = order ?? (await readOrderOfSupplier(scanTk ?? '', chosen, factoryClassId));
    // Each wait gives the user time to leave, so the focus is checked after this one and again
    // before navigating. A result with `message` is a refusal: it is shown and the list stays open
    // for another try.
    if (!read || !navigation.isFocused()) return;
    if ('message' in read) return showToast(read.message, read.duration);
    const step = await nextScanStep({
      ...read,
      factoryClassId,
      backRoute: { screen: 'SelectSupplier', mode: 'goBack' },
    });
    if (navigation.isFocused()) navigation.navigate(...step);
  }

  // With `onSelect` the screen closes at once; otherwise presses are ignored while a choice is in
  // progress.
  async function choose(supplier: SupplierCandidate) {
    if (isChoosing.current) return;
    Keyboard.dismiss();
    if (onSelect) {
      onSelect(supplier);
      closeScreens(navigation);
      return;
    }
    isChoosing.current = true;
    // The failure is caught here, so the line that releases the lock is reached after an error too
    // and the user can choose again.
    await goOnWith(supplier).catch(error => {
      console.warn('[SelectSupplier] fetch scan order after supplier selected failed:', error);
      showToast(t('instock_scan_failed_retry'), 1200);
    });
    isChoosing.current = false;
  }

  return (
    <View style={styles.screen}>
      <View style={styles.bar}>
        <SearchField
          value={text}
          onChangeText={type}
          placeholder={t('Manufacturer')}
          clearsWhileEditing={true}
          style={styles.search}
        />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('add')}
          onPress={createSupplier}
          style={({ pressed }) => [styles.add, pressed && styles.pressed]}
        >
          <PlusIcon color={normalColors.themePrimary} />
        </Pressable>
      </View>
      <LetteredList
        data={rows}
        nameOf={({ comp_name }) => comp_name}
        hasLetters={term === ''}
        rowHeight={ROW_HEIGHT}
        filterKey={term}
        onBrowse={Keyboard.dismiss}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <SupplierRow supplier={item} term={term} onPress={choose} />}
        isLoading={isLoading}
        onRefresh={refresh}
        emptyText={t('no_data')}
        emptyPicture={term === '' ? noDataPicture : null}
        // The bubble stands there and says the same.
        emptyView={isGuideVisible ? null : undefined}
        rail={{ style: styles.rail }}
      />
      <GuideBubble
        visible={isGuideVisible}
        onPress={createSupplier}
        arrowDirection="up"
        backgroundColor="rgba(0, 0, 0, 0.62)"
        text={t('instock_search_empty_add_guide')}
        style={styles.guide}
      />
    </View>
  );
}

interface SupplierRowProps {
  supplier: SupplierCandidate;
  term: string;
  onPress: (supplier: SupplierCandidate) => void;
}

/**
 * The label carries the full name, while the visible text is cut to one line and marks the
 * searched term.
 */
function SupplierRow({ supplier, term, onPress }: SupplierRowProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={supplier.comp_name}
      onPress={() => onPress(supplier)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Text numberOfLines={1} style={styles.name}>
        <HighlightedText text={supplier.comp_name} term={term} />
      </Text>
    </Pressable>
  );
}

/**
 * The guide's top of 56 equals the bar with its 40 high button and 8 of padding above and below,
 * so the bubble starts beneath the button that its arrow points up to.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingLeft: 12,
    paddingRight: 8,
    paddingVertical: 8,
  },
  search: { flex: 1 },
  add: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
  row: {
    height: ROW_HEIGHT,
    justifyContent: 'center',
    paddingLeft: 16,
    paddingRight: 48,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  name: { fontSize: 16, color: normalColors.emphasis },
  rail: { marginRight: 8 },
  guide: { top: 56, right: 8 },
});
