/*
 * Draws a sheet over the order with up to two tabs: goods that must still be linked, and goods
 * that can be taken over as they are. `useAssociationTabs` says which tab is chosen, which have
 * been drawn and when the content is ready, and the two list hooks are told whether their own tab
 * is the one in sight. `goods` holds the unlinked products with their edits. Two editors work on
 * rows made from them, one for a single product and one that covers the sheet for all, and both
 * give their rows back through `goods.apply`. Which editor is open is local state, which is
 * dropped as soon as the sheet is hidden.
 */
import { type ReactNode, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { OrderPopup } from '#/order/form/OrderPopup';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { HeaderTabs } from '#/ui/header/HeaderTabs';
import { useTranslate } from '#/ui/language/useTranslate';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { normalColors } from '#/ui/theme';
import { useBackButton } from '#/ui/useBackButton';
import { useSameFunction } from '#/utils/useSameFunction';
import { AssociationPopup } from './AssociationPopup';
import { associationProductKey } from './associationKeys';
import type { AssociationProduct, ImportedGroup } from './associationRecords';
import { ImportedProductList } from './ImportedProductList';
import type { ImportedGroupOrder } from './reuseImportedProductGroups';
import { storageProductToAssociationRow } from './storageProductToAssociationRow';
import { type OpenedProduct, UnlinkedProductEditor } from './UnlinkedProductEditor';
import { UnlinkedProductList } from './UnlinkedProductList';
import { useAssociationTabs } from './useAssociationTabs';
import { useImportedRows } from './useImportedRows';
import { useUnlinkedGoods } from './useUnlinkedGoods';

export type AssociationTab = 'unlinked' | 'imported';

export interface StorageImportAssociationProps {
  visible: boolean;
  /** In milliseconds. */
  closeDuration?: number;
  onClose: () => void;
  /** Called just before a tab is first drawn: its lists needn't be built earlier. */
  onPrepareTab?: (tab: AssociationTab) => void;

  importedCount?: number;
  importedGroups?: readonly ImportedGroup[];
  /**
   * Left out, it counts as 'stable'.
   */
  importedGroupOrder?: ImportedGroupOrder;
  importedLabel?: string;
  showImportedAdd?: boolean;
  /** No band after each product. */
  compactImportedProducts?: boolean;
  showOnlyOrderProductImageForImported?: boolean;
  /** Gets one product, cut down to the colour or size that was chosen. */
  onAddImportedProducts?: (products: readonly AssociationProduct[]) => unknown;
  onImportedOrderPress?: (group: ImportedGroup) => void;
  requireSupplierForImportedAdd?: boolean;

  /** Goods that aren't linked yet are a tab of their own, which is there only above 0. */
  unlinkedCount?: number;
  unlinkedProducts?: readonly AssociationProduct[];
  /**
   * With this set, closing the sheet is left to the caller; without it, confirming does no more
   * than call `onClose`.
   */
  onConfirmImport?: (products: readonly AssociationProduct[]) => void;
  /**
   * Left out, it counts as true. Without the footer the list itself has to keep clear of the
   * bottom inset.
   */
  showFooter?: boolean;
  supplierId?: string;
  supplierName?: string;
  purchaseUnitPrice?: string | number;
  manualSupplierRequired?: boolean;
  /**
   * One product without a supplier is then enough to stop the whole import with a toast.
   */
  requireSupplierOnImport?: boolean;
  productFactoryEnabled?: boolean;
  includeAssociatedProductsInEditor?: boolean;
  useFactoryPicForAssociation?: boolean;
  onRequestPurchaseUnitPrice?: (wanted: {
    productId: string;
    supplierId?: string;
  }) => Promise<number | undefined>;
  /**
   * The unlinked list makes use of it only when a supplier with an id is chosen while the batch
   * switch is on.
   */
  onRequestPurchaseUnitPriceList?: (wanted: {
    productIds: readonly string[];
    supplierId: string;
    currencyId: string;
  }) => Promise<{ requestSucceeded: boolean; prices: ReadonlyMap<string, number> }>;
  onRequestProductSupplier?: (
    productId: string,
  ) => Promise<{ supplierId: string; supplierName: string } | undefined>;
}

/** Where the order behind the sheet stays in sight. */
const ROOM_ABOVE = 44;
/**
 * Kept outside the component so that an absent prop gives the same array at every render. A new
 * `[]` each time would look like new goods to a hook that compares by identity.
 */
const noGroups: readonly ImportedGroup[] = [];
const noProducts: readonly AssociationProduct[] = [];

/** Goods of other documents: some can be taken into the order, others must first be linked to the company's own. */
export function StorageImportAssociation(panel: StorageImportAssociationProps) {
  const { visible, onClose, unlinkedCount = 0, importedCount = 0 } = panel;
  const t = useTranslate();
  const { height } = useActualDimensions();
  const { top } = useSafeAreaInsets();
  const { active, isReady, drawn, select } = useAssociationTabs(panel);
  // False for both tabs until the content is ready, so neither list hook is told it is in sight
  // before that.
  const isShown = (tab: AssociationTab) => isReady && active === tab;
  const importedRows = useImportedRows(
    isShown('imported'),
    panel.importedGroups ?? noGroups,
    panel.importedGroupOrder ?? 'stable',
  );
  // Both list hooks run at every render, whatever the tab, because React needs the same hooks in
  // the same order. The first argument is what tells them apart from being in sight.
  const goods = useUnlinkedGoods(isShown('unlinked'), panel.unlinkedProducts ?? noProducts, panel);
  // A copy of the rows for the single editor, undefined while it is closed. Changes made there
  // stay in this copy until they are confirmed, so closing the editor throws them away.
  const [opened, setOpened] = useState<OpenedProduct>();
  const [isLinkingAll, setLinkingAll] = useState(false);
  // Set while rendering, so React starts over before anything is drawn with the old state. The
  // check on the state itself is what ends this: without it each render would ask for another.
  // Without the reset, an editor left open would be back when the sheet is shown again.
  if (!visible && opened) setOpened(undefined);
  if (!visible && isLinkingAll) setLinkingAll(false);

  const confirmImport = useSameFunction((products: readonly AssociationProduct[]) => {
    // A second tap may come while the sheet leaves, with goods that have been taken over.
    if (!visible) return;
    if (panel.onConfirmImport) panel.onConfirmImport(products);
    else onClose();
  });

  const stopLinkingAll = () => setLinkingAll(false);
  // The cover for linking all is a plain view within the sheet, so it asks for the back button
  // itself, with the same handler as its own close.
  useBackButton(isLinkingAll, stopLinkingAll);

  // The position in the list goes along with each product, as `storageProductToAssociationRow`
  // takes it as its second argument.
  const editorRows = (products: readonly AssociationProduct[]) =>
    products.map((product, at) =>
      storageProductToAssociationRow(product, at, panel.useFactoryPicForAssociation),
    );
  // The product that was tapped may be older than the last edit, so it is looked up by key among
  // the latest ones. All of them go into the editor, for the user to step through. With three
  // products, a tap on the second gives index 1; a key that is no longer there gives -1, which is
  // raised to 0 and opens the first.
  function openProduct(product: AssociationProduct) {
    const products = goods.latestProducts();
    const key = associationProductKey(product);
    const index = products.findIndex(own => associationProductKey(own) === key);
    setOpened({ rows: editorRows(products), index: Math.max(0, index) });
  }

  // An empty `importedLabel` falls back to the translation too, as `||` is used and not `??`. The
  // active one of these is also the title of the sheet, which is all there is to read when only
  // one kind of goods exists and the tabs are left out.
  const labels = {
    unlinked: `${t('instock_unlinked')}（${unlinkedCount}）`,
    imported: `${panel.importedLabel || t('goods_received')}（${importedCount}）`,
  };
  // The height leaves the top inset and `ROOM_ABOVE` free: a height of 800 with an inset of 47
  // gives 800 - 47 - 44 = 709, and a very small height gives 0, not a negative number. The editor
  // for one product stands beside the popup and not in it, and is there only while unlinked goods
  // exist.
  return (
    <>
      <OrderPopup
        visible={visible}
        onClose={onClose}
        openDuration={160}
        closeDuration={panel.closeDuration}
        popupStyle={[styles.popup, { height: Math.max(0, height - top - ROOM_ABOVE) }]}
      >
        <View aria-hidden={isLinkingAll} style={styles.content}>
          <PopupTitleBar title={labels[active]} right={{ text: t('close'), onPress: onClose }}>
            {unlinkedCount > 0 && importedCount > 0 ? (
              <HeaderTabs
                tabs={[
                  { id: 'unlinked', label: labels.unlinked },
                  { id: 'imported', label: labels.imported },
                ]}
                active={active}
                onChange={tab => {
                  // The tab that is left stays mounted, and with it the field that was typed in,
                  // so the keyboard has to be sent away by hand.
                  Keyboard.dismiss();
                  select(tab);
                }}
              />
            ) : undefined}
          </PopupTitleBar>
          <View style={styles.content}>
            {drawn.includes('unlinked') && (
              <TabPanel isActive={active === 'unlinked'}>
                <UnlinkedProductList
                  goods={goods}
                  panel={panel}
                  onLink={openProduct}
                  onLinkAll={() => setLinkingAll(true)}
                  onConfirm={confirmImport}
                />
              </TabPanel>
            )}
            {drawn.includes('imported') && (
              <TabPanel isActive={active === 'imported'}>
                <ImportedProductList rows={importedRows} {...panel} />
              </TabPanel>
            )}
            <LoadingOverlay visible={!isReady} />
          </View>
        </View>
        {isLinkingAll && (
          <View style={styles.cover}>
            <AssociationPopup
              params={{
                supplier: {
                  id: panel.supplierId ?? '',
                  comp_name: panel.supplierName ?? '',
                  currency_id: '',
                },
              }}
              initialRows={editorRows(goods.products)}
              includeAssociatedProducts={panel.includeAssociatedProductsInEditor}
              showSupplierImageIndex={true}
              onClose={stopLinkingAll}
              onConfirm={async rows => {
                // The cover goes only after the rows have been taken over, so the list is not seen
                // in between with its old links. Should this reject, the next line isn't reached
                // and the cover stays open with the user's work.
                await goods.apply(rows);
                stopLinkingAll();
              }}
            />
          </View>
        )}
        <LoadingOverlay visible={goods.isApplying} backgroundColor="rgba(255, 255, 255, 0.7)" />
      </OrderPopup>
      {unlinkedCount > 0 && (
        <UnlinkedProductEditor
          opened={opened}
          change={setOpened}
          panel={panel}
          onConfirm={rows => {
            // Here the editor closes first and nothing waits for `apply`; the overlay for
            // `goods.isApplying` covers the sheet in the meantime.
            setOpened(undefined);
            goods.apply(rows);
          }}
        />
      )}
    </>
  );
}

/** The tab that isn't chosen stays as it is, out of sight and reach. */
function TabPanel({ isActive, children }: { isActive: boolean; children: ReactNode }) {
  // Hiding by opacity keeps the children mounted, and with them their scroll position and typed
  // text. A transparent view still takes touches, hence `pointerEvents`, and screen readers still
  // find it, hence `aria-hidden`. Both panels fill the same space, one upon the other.
  return (
    <View
      aria-hidden={!isActive}
      pointerEvents={isActive ? 'auto' : 'none'}
      style={[styles.cover, !isActive && styles.hidden]}
    >
      {children}
    </View>
  );
}

/**
 * `cover` serves the tab panels and the editor for all goods alike: its solid background keeps
 * what lies beneath from showing through.
 */
const styles = StyleSheet.create({
  popup: {
    overflow: 'hidden',
    borderTopLeftRadius: 9,
    borderTopRightRadius: 9,
    backgroundColor: normalColors.white,
  },
  content: { flex: 1 },
  cover: { ...StyleSheet.absoluteFill, backgroundColor: normalColors.white },
  hidden: { opacity: 0 },
});
