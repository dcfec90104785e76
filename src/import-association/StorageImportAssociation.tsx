import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { OrderPopup } from '#/order/form/OrderPopup';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { useTranslate } from '#/ui/language/useTranslate';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { normalColors } from '#/ui/theme';
import type { AssociationProduct, ImportedGroup } from './associationRecords';
import { ImportedProductList } from './ImportedProductList';
import type { ImportedGroupOrder } from './reuseImportedProductGroups';
import { useImportedRows } from './useImportedRows';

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
  onConfirmImport?: (products: readonly AssociationProduct[]) => void;
  showFooter?: boolean;
  supplierId?: string;
  supplierName?: string;
  purchaseUnitPrice?: string | number;
  manualSupplierRequired?: boolean;
  requireSupplierOnImport?: boolean;
  productFactoryEnabled?: boolean;
  includeAssociatedProductsInEditor?: boolean;
  useFactoryPicForAssociation?: boolean;
  onRequestPurchaseUnitPrice?: (wanted: {
    productId: string;
    supplierId?: string;
  }) => Promise<number | undefined>;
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
const noGroups: readonly ImportedGroup[] = [];

/** Goods of other documents, from which the user takes some into the order. */
export function StorageImportAssociation({
  visible,
  closeDuration,
  onClose,
  onPrepareTab,
  importedCount = 0,
  importedGroups = noGroups,
  importedGroupOrder = 'stable',
  importedLabel,
  ...list
}: StorageImportAssociationProps) {
  const t = useTranslate();
  const { height } = useActualDimensions();
  const { top } = useSafeAreaInsets();
  const isReady = usePreparedTab(visible, 'imported', onPrepareTab);
  const rows = useImportedRows(isReady, importedGroups, importedGroupOrder);
  return (
    <OrderPopup
      visible={visible}
      onClose={onClose}
      openDuration={160}
      closeDuration={closeDuration}
      popupStyle={[styles.popup, { height: Math.max(0, height - top - ROOM_ABOVE) }]}
    >
      <PopupTitleBar
        title={`${importedLabel || t('goods_received')}（${importedCount}）`}
        right={{ text: t('close'), onPress: onClose }}
      />
      <View style={styles.body}>
        {isReady && <ImportedProductList rows={rows} {...list} />}
        <LoadingOverlay visible={!isReady} />
      </View>
    </OrderPopup>
  );
}

/** Whether the tab's lists may be derived. The first time this waits until the sheet has begun to move. */
function usePreparedTab(
  visible: boolean,
  tab: AssociationTab,
  onPrepareTab: ((tab: AssociationTab) => void) | undefined,
): boolean {
  const [prepared, setPrepared] = useState<AssociationTab>();
  const builtBefore = useRef(new Set<AssociationTab>());
  if (!visible && prepared) setPrepared(undefined);
  const isReady = visible && prepared === tab;

  useEffect(() => {
    if (!visible || isReady) return;
    const prepare = () => {
      onPrepareTab?.(tab);
      builtBefore.current.add(tab);
      setPrepared(tab);
    };
    if (builtBefore.current.has(tab)) {
      prepare();
      return;
    }
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(prepare);
    });
    return () => cancelAnimationFrame(frame);
  }, [visible, isReady, tab, onPrepareTab]);

  return isReady;
}

const styles = StyleSheet.create({
  popup: {
    overflow: 'hidden',
    borderTopLeftRadius: 9,
    borderTopRightRadius: 9,
    backgroundColor: normalColors.white,
  },
  body: { flex: 1 },
});
