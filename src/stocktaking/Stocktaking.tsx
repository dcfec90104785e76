/*
 * Draws the counting screen and ties its controls to the actions of `useStocktaking`. The hook
 * owns the count and its state; the screen itself keeps only the open dialog and a handle on the
 * list. Product groups are flattened into rows for the list and summed for the strip at the
 * bottom. Saving and clearing go through a dialog first, which closes before the action starts.
 * While a save or a departure runs, a cover takes the touches and the header button is disabled.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useLayoutEffect, useRef, useState } from 'react';
import { Image, Keyboard, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { noDataPicture } from '#/assets/appPictures';
import { ConfirmDialog } from '#/ui/dialog/ConfirmDialog';
import { HeaderNextButton } from '#/ui/header/HeaderNextButton';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import type { ScreenProps } from '#/ui/ScreenProps';
import { StatisticCell } from '#/ui/StatisticCell';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { ProductPickerPopup } from './ProductPickerPopup';
import { StocktakingActionBar } from './StocktakingActionBar';
import { StocktakingFilterBar } from './StocktakingFilterBar';
import { SaveStocktakingPopup, UnlockAllProductsPopup } from './StocktakingPopups';
import { stocktakingTotals } from './StocktakingProductGroup';
import { drawStocktakingRow, type StocktakingRow, stocktakingRowsOf } from './StocktakingRow';
import { formatBeforeAfter, formatDifference } from './stocktakingTexts';
import { FILTER_BAR_HEIGHT, useFilterBarCollapse } from './useFilterBarCollapse';
import { useStocktaking } from './useStocktaking';

/**
 * One state holds these, so no two of them are open together. The popup for leftover locks is not
 * among them, as it follows the count's own state.
 */
type Dialog = 'save' | 'clear' | 'product';

/** Counts the pieces of a warehouse by their tags, and makes what was counted its stock. */
export function Stocktaking(props: ScreenProps<'Stocktaking'>) {
  const { navigation } = props;
  const t = useTranslate();
  const list = useRef<FlashListRef<StocktakingRow>>(null);
  const { isCollapsed, barStyle, contentStyle, open: openFilterBar, touches } = useFilterBarCollapse();
  // The callback lets the hook bring the list back to its top and the filter bar back into view in
  // one go. Before the list is mounted the scroll is skipped.
  const { count, state, isScanning, hasWarehouses, userId } = useStocktaking(props, () => {
    list.current?.scrollToOffset({ offset: 0, animated: false });
    openFilterBar();
  });
  // Undefined while none is open.
  const [dialog, setDialog] = useState<Dialog>();
  const closeDialog = () => setDialog(undefined);
  // `filter` is undefined while all products count; the filter bar and the picker then get an
  // empty text.
  const { groups, filter, leftoverLocks, isSaving, isLeaving } = state;
  // Leaving counts as well, since the screen stays open until its products have been unlocked.
  const isBusy = isSaving || isLeaving;
  const saveLabel = t('Preservation');
  // A layout effect sets the button before the screen is painted. Its dependencies are the plain
  // label and the busy flag, so the header is set again when the language or that flag changes,
  // but not for each tag that comes in.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerRight: () => (
        <HeaderNextButton
          label={saveLabel}
          disabled={isBusy}
          onPress={() => {
            // A half typed warehouse counts as none.
            Keyboard.dismiss();
            setDialog('save');
          }}
        />
      ),
    });
  }, [navigation, saveLabel, isBusy]);

  // Each group gives its rows in one stretch, so groups stay together in the list. Rows of type
  // 'product' act as its headings.
  const rows = groups.flatMap(stocktakingRowsOf);
  // Summed from the groups themselves, so the figures do not depend on how the groups are split
  // into rows.
  const totals = stocktakingTotals(groups);

  // The filter bar lies over the content, and `box-none` lets touches beside its fields through.
  // The list's footer is as high as that bar while the bar is open and shrinks to 0 once it has
  // collapsed. The cover stands after the screen's content, so it is drawn above it.
  return (
    <View style={styles.screen}>
      <View style={styles.main}>
        <Animated.View pointerEvents="box-none" style={[styles.filterBar, barStyle]}>
          <StocktakingFilterBar
            hasWarehouses={hasWarehouses}
            userId={userId}
            warehouse={state.warehouse}
            onWarehouseChange={count.chooseWarehouse}
            productNo={filter?.productNo ?? ''}
            onProductPress={() => setDialog('product')}
          />
        </Animated.View>
        <Animated.View style={[styles.content, contentStyle]}>
          <StocktakingActionBar
            isScanning={isScanning}
            onScanPress={() => void count.toggleScanFromButton()}
            onClearPress={() => setDialog('clear')}
          />
          <View style={styles.list} {...touches}>
            <PagedList
              ref={list}
              data={rows}
              isHeading={({ type }) => type === 'product'}
              getItemType={({ type }) => type}
              keyExtractor={({ key }) => key}
              renderItem={drawStocktakingRow}
              drawDistance={500}
              showsVerticalScrollIndicator={false}
              emptyText=""
              emptyView={<StocktakingEmptyState />}
              footer={<View style={{ height: isCollapsed ? 0 : FILTER_BAR_HEIGHT }} />}
            />
          </View>
        </Animated.View>
      </View>
      <View style={styles.summary}>
        <StatisticCell label="SKU" value={String(totals.skus)} />
        <StatisticCell
          separator="divider"
          label={t('stocktaking_before_after')}
          value={formatBeforeAfter(totals)}
        />
        <StatisticCell separator="divider" label={t('difference')} value={formatDifference(totals, true)} />
      </View>
      {isBusy && <View accessibilityViewIsModal={true} style={styles.cover} />}

      <UnlockAllProductsPopup
        visible={leftoverLocks.length > 0}
        lockedCount={leftoverLocks.length}
        // The failure was told, and the popup stays.
        onConfirm={() => void count.unlockOwnLeftoverLocks().catch(() => {})}
      />
      <SaveStocktakingPopup
        visible={dialog === 'save'}
        setUnscannedSkuToZero={state.setUnscannedSkuToZero}
        onSetUnscannedSkuToZero={count.setUnscannedSkuToZero}
        onClose={closeDialog}
        onConfirm={() => {
          // Closed first, so a second tap cannot confirm again while the save is running. The save
          // is not awaited; its progress comes back through `state.isSaving`.
          closeDialog();
          void count.saveStocktaking();
        }}
      />
      <ConfirmDialog
        visible={dialog === 'clear'}
        message={t('stocktaking_clear_products_confirm')}
        cancelText={t('Cancel')}
        confirmText={t('Confirm')}
        onCancel={closeDialog}
        onConfirm={() => {
          // As with saving, the dialog is gone before the work begins.
          closeDialog();
          void count.clearStocktaking();
        }}
      />
      <ProductPickerPopup
        visible={dialog === 'product'}
        initialProductNo={filter?.productNo ?? ''}
        onClose={closeDialog}
        onSelectProduct={count.selectFilterProduct}
        onSearchChange={text => {
          // Only emptying the field lifts the filter. With a filter on 'A12', shortening the text
          // to 'A1' keeps it, and '' clears it. Without a filter there is nothing to do.
          if (text === '' && filter) count.clearFilter();
        }}
      />
    </View>
  );
}

/**
 * Shown in place of the list's own empty text, which is set to ''. The picture is hidden from
 * screen readers, so they are left with the text.
 */
function StocktakingEmptyState() {
  return (
    <View style={styles.empty}>
      <Image source={noDataPicture} resizeMode="contain" accessible={false} style={styles.emptyPicture} />
      <Text style={styles.emptyText}>暂无产品</Text>
    </View>
  );
}

/**
 * The filter bar is taken out of the layout, so the content has the full height of `main` and does
 * not change size when the bar collapses. Where the two stand to each other is left to the
 * animated styles.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.themePrimary },
  main: { flex: 1, overflow: 'hidden' },
  filterBar: { position: 'absolute', top: 0, left: 0, right: 0, zIndex: 1 },
  content: {
    flex: 1,
    overflow: 'hidden',
    borderTopLeftRadius: 15,
    borderTopRightRadius: 15,
    backgroundColor: normalColors.white,
  },
  list: { flex: 1 },
  summary: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: normalColors.themePrimary,
  },
  /** Takes all touches: what goes out is what the user saw. */
  cover: { ...StyleSheet.absoluteFill, zIndex: 2 },
  empty: { minHeight: 240, alignItems: 'center', justifyContent: 'center', paddingBottom: 30 },
  emptyPicture: { width: 80, height: 80, marginBottom: 8 },
  emptyText: { fontSize: 14, fontWeight: '500', color: '#C4CAD0' },
});
