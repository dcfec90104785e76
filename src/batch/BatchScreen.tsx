/*
 * Holds the state of one batch edit and ties toolbar, list and action bar together. The search
 * text decides the rows of the current tab, presses change that tab's selection, and applying an
 * action turns selection and products into a new list of lines. That list goes to onFinish or else
 * to the host, and the page closes once it is taken. One finisher guards the handover from start
 * to end: leaving, losing focus or unmounting aborts it, so a late answer closes no other page.
 */
import { useEffect, useLayoutEffect, useState } from 'react';
import { Keyboard, LayoutAnimation, StyleSheet, View } from 'react-native';
import { goBack, smartGoBack } from '#/bridge/nativeHelpers';
import { productOriginalImageUrl } from '#/config/productImageUrls';
import type { BatchProduct } from '#/order/lines/orderItemConversions';
import { useAppActions } from '#/store/useAppStore';
import { HeaderTabs } from '#/ui/header/HeaderTabs';
import { CustomBackButton, HeaderCenterPart } from '#/ui/header/navigationHeader';
import { ImageViewer } from '#/ui/image/ImageViewer';
import type { ImageViewerImage } from '#/ui/image/normalizeImage';
import { useTranslate } from '#/ui/language/useTranslate';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import type { AppNavigation } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { BatchActionBar } from './BatchActionBar';
import type { BatchProductLine } from './BatchCartLine';
import { BatchColumnHeadings, BatchList, BatchSelectionContext } from './BatchList';
import { BatchToolbar } from './BatchToolbar';
import type { BatchAction, BatchActionName } from './batchActions';
import { batchFinisher } from './batchFinisher';
import { productBatchOperationFinish } from './batchHost';
import {
  type BatchPanel,
  type BatchPanelRules,
  closedPanel,
  isPanelOpen,
  offeredActions,
} from './batchPanel';
import type { BatchPermission, BatchPricePermission } from './batchPermissions';
import { cartProductsToNativePayload } from './batchProducts';
import { matchingProductLines, matchingProductNos, matchingSkuRows, needleOf } from './batchSearch';
import {
  type BatchTab,
  isEverySelected,
  nothingSelected,
  type Selection,
  selectableKeys,
  toggled,
} from './batchSelection';
import { type BatchLook, BatchRowSettingsContext } from './rows/BatchRowSettings';
import type { BatchSkuRow } from './skuRows';
import { useBatchListScroll } from './useBatchListScroll';

interface Props {
  navigation: AppNavigation;
  /** Undefined until they are read. */
  products: readonly BatchProduct[] | undefined;
  /**
   * These and skuRows must be built from the same products, because the keys chosen in the rows
   * are later matched against those products.
   */
  productLines: readonly BatchProductLine[];
  skuRows: readonly BatchSkuRow[];
  /** Lines that nobody may choose. */
  locked?: Selection;
  permission: BatchPermission;
  prices: BatchPricePermission;
  showWarehouse: boolean;
  look: BatchLook;
  panelRules: BatchPanelRules;
  /**
   * Returns the whole order after the change, with deleted lines missing, and not just the lines
   * it touched.
   */
  applyBatchAction: (
    products: readonly BatchProduct[],
    action: BatchAction,
    productLines: readonly BatchProductLine[],
  ) => BatchProduct[];
  /** Takes the result; without it the host does. */
  onFinish?: (rows: readonly BatchProduct[], signal: AbortSignal) => unknown;
}

/**
 * Every change makes a new object, even for equal text. It goes to the scroll hook as wantedBy, so
 * picking the same product twice can be told from not picking at all.
 */
interface Search {
  text: string;
  /** Others may hold its number as well. */
  pickedProductNo?: string;
}

/**
 * Each tab has its own selection because the keys differ: product line ids in one, cart keys in
 * the other. It also serves as the reset value, so it must not be mutated.
 */
const nothingInBoth: Record<BatchTab, Selection> = { product: nothingSelected, sku: nothingSelected };

/** Many lines of an order, chosen by product or one by one, and changed or deleted at once. */
export function BatchScreen(props: Props) {
  const { navigation, products, productLines, permission, prices, panelRules, onFinish } = props;
  const locked = props.locked ?? nothingSelected;
  const t = useTranslate();
  const bottomInset = usePortalBottomInset();
  const { showToast } = useAppActions();
  // Passed as an initializer, so the page keeps one finisher for life. A new one per render could
  // not abort what an earlier one had started.
  const [finisher] = useState(batchFinisher);
  const [tab, setTab] = useState<BatchTab>('product');
  const [selections, setSelections] = useState(nothingInBoth);
  const [panel, setPanel] = useState(closedPanel);
  const [search, setSearch] = useState<Search>({ text: '' });
  const [images, setImages] = useState<ImageViewerImage[]>([]);

  const hasOneList = permission.storageFormatIsQty && !permission.color && !permission.size;
  // Setting state while rendering makes React render again before the children do, so the tab
  // without a list is never drawn, even if the configuration changes while the page is open.
  if (hasOneList && tab !== 'product') setTab('product');
  // Prices can change under an open panel; an action no longer on offer must not stay ready to be
  // applied.
  if (panel.action && !offeredActions(prices).includes(panel.action)) setPanel(closedPanel);
  const [shownProducts, setShownProducts] = useState(products);
  // Compared by identity: a new array clears both selections and the panel, whatever it holds,
  // because the old keys may not fit it. The owner has to keep the array stable between renders,
  // or the choice would be lost each time.
  if (shownProducts !== products) {
    setShownProducts(products);
    setSelections(nothingInBoth);
    setPanel(closedPanel);
  }

  const selection = selections[tab];
  // The candidates are the keys of the rows that the search leaves, without locked ones, so Select
  // all reaches neither hidden nor locked lines.
  const { rows, candidates, foundProductNo } = useShownRows(props, tab, search.text, locked);
  const { list, onScroll, restore, toTop } = useBatchListScroll({
    tab,
    rows,
    products,
    wantedProductNo: search.pickedProductNo ?? foundProductNo,
    wantedBy: search,
  });
  // Only the list's bottom space depends on this here: 120 plus the inset, and 64 more under an
  // open panel, so the last rows can still be scrolled into view.
  const isOpen = isPanelOpen(panel, selection.size > 0, panelRules);

  function changeTab(next: BatchTab) {
    setTab(next);
    // The list is keyed by tab and mounts anew on a change, so the next tab's scroll position has
    // to be brought back.
    restore(next);
  }

  function leave() {
    // Aborted before the page goes, or a handover that ends later would navigate a second time.
    finisher.abort();
    smartGoBack(navigation);
  }

  // A layout effect sets the header before the frame is painted, so the marked tab doesn't lag
  // behind the list.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerLeft: () => <CustomBackButton onPress={leave} />,
      headerTitle: () =>
        hasOneList ? (
          <HeaderCenterPart label={t('batch_operation')} />
        ) : (
          <HeaderTabs
            tabs={[
              { id: 'product', label: t('By Product') },
              { id: 'sku', label: t('by_sku') },
            ]}
            active={tab}
            onChange={changeTab}
          />
        ),
    });
  }, [navigation, t, hasOneList, tab]);

  useEffect(() => {
    // Covers ways out that don't pass through leave, such as popToTop. The method is handed over
    // detached, so it must work without its object as this.
    const stopListening = navigation.addListener('blur', finisher.abort);
    return () => {
      stopListening();
      finisher.abort();
    };
  }, [navigation, finisher]);

  function choose(keys: readonly string[]) {
    // Changes only the current tab; what was chosen in the other one is still there on return.
    setSelections(current => ({ ...current, [tab]: toggled(current[tab], keys) }));
  }

  function toggle(keys: readonly string[]) {
    // Must come before the state change: FlashList has to stop recycling for the next render, or
    // the layout animation would move reused views. Select all goes straight to choose and isn't
    // animated.
    list.current?.prepareForLayoutAnimationRender();
    LayoutAnimation.configureNext(LayoutAnimation.Presets.easeInEaseOut);
    choose(keys);
  }

  function changeSearch(text: string) {
    // If the field reports the text that a pick has just set, a new search would drop
    // pickedProductNo. After picking 'A1', a reported 'A1' therefore changes nothing.
    if (text === search.text) return;
    setSearch({ text });
    if (text === '') toTop();
  }

  function changePanel(next: BatchPanel) {
    // Only closing hides the keyboard; moving from one action to another leaves it up.
    if (!next.action) Keyboard.dismiss();
    setPanel(next);
  }

  // Plain strings are turned into addresses of the original image, while objects go to the viewer
  // as they are. The viewer shows only when it has images, so a row without one gets a toast.
  function showImages(pressed: ImageViewerImage[]) {
    if (pressed.length === 0) showToast({ message: t('no_image') });
    else
      setImages(pressed.map(image => (typeof image === 'string' ? productOriginalImageUrl(image) : image)));
  }

  function apply(action: BatchActionName, value: number | null) {
    const chosen = [...selection];
    // Only the field that fits the tab is filled, because the mode decides which one is read when
    // the lines are looked up.
    const meant = tab === 'product' ? { productLineIds: chosen } : { cartKeys: chosen };
    const batchAction = { action, value, mode: tab, ...meant, fractionDigits: prices.length };
    const result = cartProductsToNativePayload(
      props.applyBatchAction(products ?? [], batchAction, productLines),
    );
    // A second confirm during an open handover starts nothing. The panel is closed only in the
    // second callback, after success, so a failed handover leaves it open for another try.
    void finisher.run(
      signal => (onFinish ? onFinish(result, signal) : productBatchOperationFinish(result)),
      () => {
        changePanel(closedPanel);
        return onFinish ? smartGoBack(navigation) : goBack();
      },
    );
  }

  return (
    <BatchRowSettingsContext
      value={{
        look: props.look,
        showPrice: prices.price,
        showDiscount: prices.discount,
        showMantissa: permission.mantissa,
        showWarehouse: props.showWarehouse,
        quantityLabel: t(permission.storageFormatIsQty ? 'Quantity' : 'number of package'),
      }}
    >
      <View style={styles.page}>
        <BatchToolbar
          isAllSelected={isEverySelected(candidates, selection)}
          onSelectAll={() => choose(candidates)}
          searchText={search.text}
          onSearch={changeSearch}
          onPickProduct={productNo => setSearch({ text: productNo, pickedProductNo: productNo })}
          productNosLike={term => matchingProductNos(productLines, term)}
        />
        {tab === 'product' && <BatchColumnHeadings />}
        <BatchSelectionContext value={selection}>
          <View style={styles.list}>
            {productLines.length > 0 ? (
              <BatchList
                key={tab}
                ref={list}
                rows={rows}
                drawDistance={tab === 'product' ? 400 : 500}
                bottomSpace={120 + bottomInset + (isOpen ? 64 : 0)}
                onScroll={onScroll}
                locked={locked}
                onToggle={toggle}
                onImagePress={showImages}
              />
            ) : (
              products && <Text style={styles.empty}>{t('no_detail_data')}</Text>
            )}
          </View>
        </BatchSelectionContext>
        <BatchActionBar
          tab={tab}
          selectedCount={selection.size}
          permission={prices}
          rules={panelRules}
          panel={panel}
          onChange={changePanel}
          onApply={apply}
        />
      </View>
      <ImageViewer visible={images.length > 0} images={images} onClose={() => setImages([])} />
    </BatchRowSettingsContext>
  );
}

/** By itself, so that choosing lines doesn't search thousands of them anew. */
function useShownRows(
  { productLines, skuRows }: Pick<Props, 'productLines' | 'skuRows'>,
  tab: BatchTab,
  searchText: string,
  locked: Selection,
) {
  // Without hooks inside the compiler wants to be asked.
  'use memo';
  const rows =
    tab === 'product'
      ? matchingProductLines(productLines, searchText)
      : matchingSkuRows(skuRows, productLines, searchText);
  // A search without a needle finds no product, so an order with a single product isn't scrolled
  // to it before anyone has searched. If a text fits both 'A1' and 'A12', there is no found
  // product either.
  const found = needleOf(searchText) === '' ? [] : matchingProductNos(productLines, searchText);
  return {
    rows,
    candidates: selectableKeys(rows, locked),
    /** Of a search that only one product answers. */
    foundProductNo: found.length === 1 ? found[0] : undefined,
  };
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: normalColors.white },
  list: { flex: 1 },
  empty: { padding: 24, fontSize: 15, textAlign: 'center', color: normalColors.grayText },
});
