/*
 * Lets the user pick a supplier from a searched, paged list, or create one on a page of the host.
 * A picked row goes straight to onSelect. Creating takes a detour: the typed name is kept in a
 * ref, the host page opens after a short delay, and the host's later notice is matched with that
 * ref, completed from the database and handed to the same onSelect. Closing the popup clears the
 * ref, so that late notices and late answers are dropped.
 */
import { useEffect, useRef, useState } from 'react';
import { Dimensions, Keyboard, StyleSheet, View } from 'react-native';
import { openHostPage } from '#/bridge/openHostPage';
import type { HostRecord } from '#/bridge/platform';
import { useNewRecordNotice } from '#/bridge/useNativeEvent';
import { copyNewRecord } from '#/data/copyNewRecord';
import { usePages } from '#/data/usePages';
import { fetchSupplierCandidates, type SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import { OrderPopup } from '#/order/form/OrderPopup';
import { firstTextValue } from '#/order/lines/orderTexts';
import { PlusIcon } from '#/ui/icons/PlusIcon';
import { SearchField } from '#/ui/input/SearchField';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { Pressable } from '#/ui/Pressable';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { trimmedText } from '#/utils/textOf';

interface Props {
  visible: boolean;
  onClose: () => void;
  /** The owner closes the popup: without its movement where the supplier comes from a host page. */
  onSelect: (supplier: SupplierCandidate, options?: { closeWithoutAnimation: true }) => void;
}

/**
 * Also the limit of the look-up for a newly created supplier, which reads the first page only.
 */
const PAGE_SIZE = 160;
/**
 * Milliseconds without typing before a search runs; an emptied field is searched at once.
 */
const TYPING_PAUSE = 470;
/** So that the keyboard is gone by then. */
const PAGE_DELAY = 50;
/**
 * Measured once when the module loads, so a later change of the window's size doesn't reach it.
 */
const POPUP_HEIGHT = Math.round(Dimensions.get('window').height * 0.8);

/** The supplier whose goods are entered next, where products belong to none. */
export function StockInSupplierSelectionPopup({ visible, onClose, onSelect }: Props) {
  const t = useTranslate();
  const [closesAtOnce, setClosesAtOnce] = useState(false);
  const [wasVisible, setWasVisible] = useState(visible);
  // Setting state while rendering makes React render again before children are drawn, so an
  // opening popup never shows the old value. The flag is reset on opening only: it must outlast
  // the change to invisible, as that is when the closing movement is skipped.
  if (visible !== wasVisible) {
    setWasVisible(visible);
    if (visible) setClosesAtOnce(false);
  }
  /** The host's page for a new supplier was asked for, with the name that was typed. */
  const asked = useRef<{ name: string }>(undefined);
  // The cleanup runs when visible turns false and also on unmounting, so both end a pending
  // request.
  useEffect(() => {
    if (!visible) return undefined;
    return () => {
      asked.current = undefined;
    };
  }, [visible]);

  useNewRecordNotice('NativeNotNewFactory', async notice => {
    const id = firstTextValue(notice.factoryID);
    // Kept as an object because it is compared by identity after the wait: pressing Add again,
    // even with the same name, makes a new request and outdates this one.
    const request = asked.current;
    if (!request || id === '') return;
    const supplier = await createdSupplier(id, notice, request.name);
    // Closed meanwhile, or left.
    if (asked.current !== request) return;
    // Cleared before the owner is told, so that a second notice for the same request finds nothing
    // to answer and onSelect runs once.
    asked.current = undefined;
    // Comes before onSelect, as the owner reacts by turning visible off and the popup must know by
    // then not to animate.
    setClosesAtOnce(true);
    onSelect(supplier, { closeWithoutAnimation: true });
  });

  return (
    <OrderPopup
      visible={visible}
      onClose={onClose}
      disableCloseAnimation={closesAtOnce}
      popupStyle={styles.popup}
    >
      <PopupTitleBar title={t('supplier2')} right={{ text: t('close'), onPress: onClose }} />
      <SupplierSearch
        onSelect={supplier => onSelect(supplier)}
        onCreate={name => {
          // Stored before the page is opened, so the request already stands whenever the notice
          // comes.
          asked.current = { name };
          Keyboard.dismiss();
          setTimeout(openSupplierPage, PAGE_DELAY, name);
        }}
      />
    </OrderPopup>
  );
}

interface SearchProps {
  onSelect: (supplier: SupplierCandidate) => void;
  onCreate: (name: string) => void;
}

/** Lives for one opening: the popup draws it only while it is open. */
function SupplierSearch({ onSelect, onCreate }: SearchProps) {
  const t = useTranslate();
  const [text, setText] = useState('');
  const { rows, hasMore, isLoading, failure, loadMore } = usePages({
    query: text.trim(),
    pause: text.trim() === '' ? 0 : TYPING_PAUSE,
    pageSize: PAGE_SIZE,
    // Pages count from 1: with 160 rows to a page, page 1 starts at offset 0 and page 2 at 160.
    async read({ query, page, listRows }) {
      const part = { limit: listRows, offset: (page - 1) * listRows };
      const found = await fetchSupplierCandidates(query, part);
      return { rows: found.suppliers, hasMore: found.hasMore };
    },
    // The id and not the name identifies a row, as two suppliers may share a name.
    keyOf: ({ id }) => id,
  });
  const hasFailed = failure !== undefined;

  return (
    <>
      <View style={styles.search}>
        <SearchField
          value={text}
          onChangeText={setText}
          placeholder={t('Search')}
          clearsWhileEditing={true}
          style={styles.searchField}
        />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('add')}
          onPress={() => onCreate(text.trim())}
          style={({ pressed }) => [styles.add, pressed && styles.pressed]}
        >
          <PlusIcon width={24} height={24} color={normalColors.themePrimary} />
        </Pressable>
      </View>
      <PagedList
        // Also when only a further page has failed: the one that is looked for may be on it.
        data={hasFailed ? [] : rows}
        keyExtractor={({ id }) => `stock-in-supplier-${id}`}
        renderItem={({ item }) => <SupplierRow supplier={item} onSelect={onSelect} />}
        isLoading={isLoading}
        hasFailed={hasFailed}
        failedText={failureText(failure)}
        emptyText={t('no_data')}
        emptyPicture={null}
        loadingText="加载中..."
        endText={hasMore && '继续上滑加载更多'}
        // Early, as a fling through so many short rows soon comes to their end.
        onScrollBeginDrag={loadMore}
        onMomentumScrollBegin={loadMore}
        onLoadMore={loadMore}
        onEndReachedThreshold={1.2}
      />
    </>
  );
}

function SupplierRow({
  supplier,
  onSelect,
}: Pick<SearchProps, 'onSelect'> & { supplier: SupplierCandidate }) {
  // Trimmed once for both the shown text and the accessibility label, so the two can't differ.
  const name = supplier.comp_name.trim();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={name}
      onPress={() => onSelect(supplier)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Text numberOfLines={1} style={styles.name}>
        {name}
      </Text>
    </Pressable>
  );
}

/** As the phone's database has the new supplier, if it has come there already. */
async function createdSupplier(
  id: string,
  notice: HostRecord,
  typedName: string,
): Promise<SupplierCandidate> {
  // The host's name goes before the typed one, since the user may have changed it on the page.
  const comp_name = firstTextValue(notice.factoryName, typedName);
  const told = { id, comp_name, currency_id: firstTextValue(notice.currency_id, notice.currencyID) };
  // Only a notice without a currency needs the record copied first; otherwise what was told is
  // enough to go on with. The copy must come before the search, which is to find the new row.
  if (told.currency_id === '') await copyNewRecord('supplier', id);
  try {
    // Searched by name but chosen by id: another supplier with the same or a similar name may be
    // among the rows. If the id isn't there, the supplier is returned as it was told.
    const { suppliers } = await fetchSupplierCandidates(comp_name, { limit: PAGE_SIZE });
    return suppliers.find(supplier => trimmedText(supplier.id) === id) ?? told;
  } catch (error) {
    // A failed look-up costs only the database's details; the supplier that the user has just
    // created is still selected.
    console.warn('[StockInSupplierSelectionPopup] load created supplier failed:', error);
    return told;
  }
}

function openSupplierPage(factoryName: string): void {
  openHostPage('NativeYarnProductionDetail', 'newFactoryAction', { factoryName, skipDefaultFrom: '1' });
}

/**
 * An Error speaks through its message and other values through their text; whatever comes out
 * empty gets the fixed wording.
 */
function failureText(failure: unknown): string {
  return (failure instanceof Error ? failure.message : trimmedText(failure)) || '加载失败';
}

const styles = StyleSheet.create({
  popup: {
    height: POPUP_HEIGHT,
    overflow: 'hidden',
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
    backgroundColor: normalColors.white,
  },
  search: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingLeft: 14, paddingVertical: 4 },
  searchField: { flex: 1 },
  add: { width: 52, height: 44, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
  row: {
    height: 48,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  name: { fontSize: 16, color: normalColors.emphasis },
});
