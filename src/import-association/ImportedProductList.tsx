import { FlashList } from '@shopify/flash-list';
import { useRef } from 'react';
import { StyleSheet } from 'react-native';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { useSameFunction } from '#/utils/useSameFunction';
import { type AssociationListRow, associationRowKey, associationRowType } from './associationListRows';
import type { AssociationProduct, ImportedGroup } from './associationRecords';
import { ImportedRow } from './ImportedRow';

interface Props {
  rows: readonly AssociationListRow[];
  showImportedAdd?: boolean;
  compactImportedProducts?: boolean;
  showOnlyOrderProductImageForImported?: boolean;
  onAddImportedProducts?: (products: readonly AssociationProduct[]) => unknown;
  onImportedOrderPress?: (group: ImportedGroup) => void;
}

/** The goods by document, product, colour and size, each with a button that takes it into the order. */
export function ImportedProductList({
  rows,
  showImportedAdd = true,
  compactImportedProducts = false,
  showOnlyOrderProductImageForImported = false,
  onAddImportedProducts,
  onImportedOrderPress,
}: Props) {
  const isAdding = useRef(false);
  const bottomInset = usePortalBottomInset();

  const add = useSameFunction(async (product: AssociationProduct) => {
    if (!onAddImportedProducts || isAdding.current) return;
    isAdding.current = true;
    try {
      await onAddImportedProducts([product]);
    } catch (error) {
      // The owner has told the user; the goods stay to be taken again.
      console.error('[StorageImportAssociation] add imported products failed:', error);
    }
    isAdding.current = false;
  });
  const pressOrder = useSameFunction((group: ImportedGroup) => onImportedOrderPress?.(group));
  const orderPress = onImportedOrderPress && pressOrder;

  return (
    <FlashList
      data={rows}
      renderItem={({ item }) => (
        <ImportedRow
          row={item}
          isCompact={compactImportedProducts}
          showsOrderPicture={showOnlyOrderProductImageForImported}
          onAdd={showImportedAdd ? add : undefined}
          onOrderPress={orderPress}
        />
      )}
      keyExtractor={associationRowKey}
      getItemType={associationRowType}
      drawDistance={250}
      maxItemsInRecyclePool={40}
      maintainVisibleContentPosition={{ disabled: true }}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      contentContainerStyle={{ paddingBottom: bottomInset }}
      style={styles.list}
    />
  );
}

const styles = StyleSheet.create({ list: { flex: 1 } });
