/*
 * Shows one saved sales order as a flat list with a footer, header buttons and an action sheet.
 * The route's parameters give the order's id, a hook loads the order, and the rows are built from
 * it under the display flags. The rows get flags and handlers through a context, while the screen
 * holds what is folded, previewed and chosen for printing. Printing, sharing and product pages are
 * opened in the host; the customer's page is reached by navigation within the app.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useLayoutEffect, useRef, useState } from 'react';
import { findNodeHandle, LayoutAnimation, StyleSheet, useWindowDimensions, View } from 'react-native';
import { openHostPage } from '#/bridge/openHostPage';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { productOriginalImageUrl } from '#/config/productImageUrls';
import { salesOrderPrintLanguage } from '#/order/saved/salesOrderSheetActions';
import { OrderDetailHeaderActions } from '#/order/workflow/OrderDetailNavigationHeader';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { NetworkRetryFill } from '#/ui/fill/NetworkRetryFill';
import { CustomBackButton } from '#/ui/header/navigationHeader';
import { ChatIcon } from '#/ui/icons/ChatIcon';
import { MoreIcon } from '#/ui/icons/MoreIcon';
import { PrintIcon } from '#/ui/icons/PrintIcon';
import { ImageViewer } from '#/ui/image/ImageViewer';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import type { ScreenProps } from '#/ui/ScreenProps';
import { normalColors } from '#/ui/theme';
import { useBackButton } from '#/ui/useBackButton';
import { useGoBack } from '#/ui/useGoBack';
import { textOf } from '#/utils/textOf';
import { buildSaleDetailRows, type SaleDetailRow } from './buildSaleDetailRows';
import { openSaleDetailHostPage } from './openSaleDetailHostPage';
import { renderSaleDetailRow } from './renderSaleDetailRow';
import {
  SaleDetailActionSheet,
  type SaleDetailActionSheetHandle,
  SUCCESS_SHOWN,
} from './SaleDetailActionSheet';
import { SaleDetailFooter } from './SaleDetailFooter';
import { type SaleDetailView, SaleDetailViewContext } from './SaleDetailViewContext';
import { foldsProducts, saleDetailDisplayFlags } from './saleDetailDisplayFlags';
import { useSaleDetailOrder } from './useSaleDetailOrder';
import { useScrollToProduct } from './useScrollToProduct';

interface SaleDetailParams {
  /** The order's, under any of three names. */
  id?: unknown;
  sale_order_id?: unknown;
  saleOrderId?: unknown;
  /** The product to begin with. */
  productID?: unknown;
  product_id?: unknown;
  printLang?: unknown;
  fromClientDetail?: boolean;
}

/**
 * Adds this route to the shared parameter map, from which `ScreenProps<'SaleDetail'>` takes the
 * type of `route.params`.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    SaleDetail: SaleDetailParams | undefined;
  }
}

/** A row's picture with its gap, and the edges beside it. */
const BESIDE_COLUMNS = 96;
const DRAWN_AHEAD = 600;
/** Before a screen without an order is left. */
const MISSING_SHOWN = 1500;

/**
 * Each `key` must have its namesake in the `press` record below; a button without one does
 * nothing.
 */
const headerActions = [
  { key: 'wechat', labelKey: 'wechat', icon: ChatIcon },
  { key: 'print', labelKey: 'Print', icon: PrintIcon },
  { key: 'more', labelKey: 'more', icon: MoreIcon },
];

/** A saved sales order in the host's older way: to be read, while the host's own pages print, share and change it. */
export function SaleDetailScreen({ navigation, route }: ScreenProps<'SaleDetail'>) {
  const t = useTranslate();
  const { params = {} } = route;
  // The first name with a text that isn't empty wins. With none the id is empty, the header gets
  // no buttons and the delay for a missing order applies.
  const firstId = [params.id, params.sale_order_id, params.saleOrderId].map(textOf).find(Boolean) ?? '';
  const { id, order, isLoading, errorText, reload } = useSaleDetailOrder(firstId);
  const { width } = useWindowDimensions();
  const configuration = useAppStore(state => state.fixConfiguration);
  const { apiUrl, picPath, baseQuery } = useAppStore(state => state.settings);
  const flags = saleDetailDisplayFlags(configuration);
  // Cutting "/api.php" from the API address leaves the root under which the pictures stand.
  const settings = {
    flags,
    baseUrl: apiUrl.replace('/api.php', ''),
    picPath,
    language: textOf(baseQuery?.l),
  };
  // Until the order is there, an empty record goes in and no rows come out, so the list is simply
  // blank under the loading overlay.
  const rows = buildSaleDetailRows(order ?? {}, settings);

  const list = useRef<FlashListRef<SaleDetailRow>>(null);
  const sheet = useRef<SaleDetailActionSheetHandle>(null);
  // Holds keys of headings. The goods rows name their heading in `productGroupKey` and are
  // filtered out by it; headings have no such field and therefore stay, to be unfolded again. As
  // the keys outlast a reload, so does the folding.
  const [collapsed, setCollapsed] = useState<ReadonlySet<string>>(new Set());
  const [preview, setPreview] = useState<{ images: string[]; index: number }>();
  const [printLanguage, setPrintLanguage] = usePrintLanguage(textOf(params.printLang));
  const { root, rnTag } = useViewTag();

  const [isDeleted, setDeleted] = useState(false);
  const missingShown = id === '' ? MISSING_SHOWN : undefined;
  // A deletion comes before a missing id. While neither holds, no delay is passed.
  const goBack = useGoBack(navigation, isDeleted ? SUCCESS_SHOWN : missingShown);
  useBackButton(params.fromClientDetail === true, goBack);
  useLayoutEffect(() => {
    navigation.setOptions({ headerLeft: () => <CustomBackButton onPress={goBack} /> });
  }, [navigation, goBack]);
  // `product_id` counts only when `productID` is null or undefined; an empty `productID` still
  // takes precedence.
  useScrollToProduct(list, rows, textOf(params.productID ?? params.product_id));

  // The print button closes over the language, so the buttons are set again when it changes. The
  // sheet is read from its ref only at the press, when it has long been mounted.
  useLayoutEffect(() => {
    if (id === '') return;
    const press: Record<string, () => void> = {
      wechat: () => openSaleDetailHostPage('wechat', id),
      print: () => openSaleDetailHostPage('order', id, { lang: printLanguage }),
      more: () => sheet.current?.open(),
    };
    navigation.setOptions({
      headerRight: () => (
        <OrderDetailHeaderActions actions={headerActions} onActionPress={({ key }) => press[key]?.()} />
      ),
    });
  }, [navigation, id, printLanguage]);

  const view: SaleDetailView = {
    flags,
    colorInfoWidth: width - BESIDE_COLUMNS,
    enableFold: foldsProducts(flags),
    onToggle(key) {
      // This has to run before the rows go, because it looks the heading up in the data and layout
      // that the list has now.
      showPinnedProduct(list.current, key);
      // FlashList must be told before the animation is configured, since recycled views would
      // otherwise disturb it.
      list.current?.prepareForLayoutAnimationRender();
      LayoutAnimation.configureNext(LayoutAnimation.Presets.easeInEaseOut);
      // The updater form keeps quick presses from undoing each other, as each starts from the
      // latest set.
      setCollapsed(current => withToggled(current, key));
    },
    // The rows show smaller pictures and the viewer the originals; the order stays, so the index
    // still fits.
    onPreview: (urls, index) => setPreview({ images: urls.map(productOriginalImageUrl), index }),
    onClientPress({ client_id, client_name, client_type_name }) {
      // Checked at the press rather than in the row, so that the user is told why nothing opens.
      if (!flags.client) {
        showToast(t('Without permission'));
        return;
      }
      navigation.navigate('ClientDetail', {
        from: 'SaleDetail',
        client: { id: client_id, comp_name: client_name, client_type_name },
        timestamp: new Date().toISOString(),
      });
    },
    onProductPress: ({ product_id, product_no }) =>
      openHostPage('NativeSaleOrderDetail', 'toProductDeAction', {
        productId: product_id,
        productNo: product_no,
        rnTag,
      }),
  };

  // `collapsable={false}` keeps Android from flattening the root view away, which would leave no
  // native view for the tag handed to the host.
  return (
    <View ref={root} collapsable={false} style={styles.screen}>
      {errorText !== '' ? (
        <NetworkRetryFill text={errorText} onRetry={reload} />
      ) : (
        <>
          <SaleDetailViewContext value={view}>
            <PagedList<SaleDetailRow>
              ref={list}
              data={rows.filter(row => !('productGroupKey' in row && collapsed.has(row.productGroupKey)))}
              keyExtractor={row => row.key}
              getItemType={row => row.type}
              isHeading={isPinned}
              renderItem={({ item }) => renderSaleDetailRow(item, collapsed.has(item.key))}
              drawDistance={DRAWN_AHEAD}
              emptyText=""
              emptyView={null}
            />
          </SaleDetailViewContext>
          <SaleDetailFooter order={order} flags={flags} />
        </>
      )}
      <LoadingOverlay visible={isLoading} />
      <SaleDetailActionSheet
        ref={sheet}
        orderId={id}
        order={order}
        rnTag={rnTag}
        printLanguage={printLanguage}
        onLanguageChange={setPrintLanguage}
        onDeleted={() => setDeleted(true)}
      />
      {preview && (
        <ImageViewer
          visible={true}
          images={preview.images}
          initialIndex={preview.index}
          showPageIndicator={false}
          onClose={() => setPreview(undefined)}
        />
      )}
    </View>
  );
}

/**
 * Headings over a whole warehouse are product headers too, but are built unpinned and scroll away
 * with their rows.
 */
function isPinned(row: SaleDetailRow): boolean {
  return row.type === 'product_header' && row.isPinned;
}

/** Its heading stays under the finger when the rows on the screen fold away. */
function showPinnedProduct(list: FlashListRef<SaleDetailRow> | null, key: string): void {
  const rows = list?.props.data ?? [];
  const index = rows.findIndex(row => row.key === key);
  const row = rows[index];
  const top = list?.getLayout(index)?.y;
  if (!list || !row || !isPinned(row) || top === undefined) return;
  // Only a heading whose own place lies above the visible part needs this: with its top at 400 and
  // the list scrolled to 900, the list jumps to 400. At an offset of 300 nothing moves.
  if (top < list.getAbsoluteLastScrollOffset()) list.scrollToOffset({ offset: top, animated: false });
}

function withToggled(keys: ReadonlySet<string>, key: string): ReadonlySet<string> {
  // A copy, because React would take the same set, changed in place, for no change at all.
  const next = new Set(keys);
  // `delete` answers false when the key wasn't there, and then it is added.
  if (!next.delete(key)) next.add(key);
  return next;
}

/** The chosen one, else the opener's, in which "system" stands for the user's own. */
function usePrintLanguage(given: string): [string, (key: string) => void] {
  const read = useAppFixedConfig().objectForNestedKeyPath;
  const session = useAppStore(({ settings }) => settings.baseQuery);
  const [chosen, setChosen] = useState<string>();
  // An empty language, whether given or worked out for "system", falls through to "cn" below. A
  // choice made on the sheet outranks both.
  const usual = given === 'system' ? salesOrderPrintLanguage(read, session) : given;
  return [chosen ?? (usual || 'cn'), setChosen];
}

/** The number under which the host finds the page's view. */
function useViewTag() {
  const root = useRef<View>(null);
  const [rnTag, setTag] = useState<number>();
  // The native view exists only after the first commit, so the tag is undefined during the first
  // render; setting it here renders once more before anything is painted.
  useLayoutEffect(() => {
    setTag(findNodeHandle(root.current) ?? undefined);
  }, []);
  return { root, rnTag };
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.pageBgColor },
});
