/*
 * Holds the order page's styles and the heights they share, so that tabs, indicators, entry row
 * and footer line up. Several styles only alter a base style, such as `tabBarWithoutSpacing`,
 * `tabBadgeLowered` or `footerWithOperationMenu`, and must come after it in a style array, as
 * later entries win. The tab panels lie over each other and are told apart by `zIndex` and
 * `opacity`, so a hidden one keeps its layout. The footer is laid over the page and sets no height
 * itself, so its height and the room for it have to come from where it is used.
 */
import { StyleSheet } from 'react-native';
import { normalColors } from '#/ui/theme';
import { primaryFieldHeight } from '../collapsiblePrimaryField';

/**
 * Height of the statistics bar without extra lines, and also the least height of the operation
 * menu's content, so that the menu's row is as high as the bare bar. A change here moves both
 * together.
 */
const BAR_HEIGHT = 55;
/**
 * What each extra line adds to the statistics bar, and the `lineHeight` of the footer's pay text.
 * The two agree, so one more row of that text takes just what one extra line adds.
 */
const LINE_HEIGHT = 20;
/**
 * The entry row is 25 higher than its buttons, 75 in all, and centres them, which leaves 12.5
 * above and below. Raising this raises the row as well.
 */
const ENTRY_BUTTON_HEIGHT = 50;
/**
 * Height of the tabs alone. The bar is 44 + 8 = 52 high with the band and 44 without it. With the
 * band, the 3-high indicator track sits at `bottom: 8`, just on top of it;
 * `tabContentIndicatorTrackWithoutSpacing` puts the track at 0, so the two styles without spacing
 * belong together.
 */
const TAB_HEIGHT = 44;
/** The band under the tabs that sets them off from what follows. */
const TAB_SPACING = 8;

/**
 * Fill of the entry buttons, which sets them off from the white row under a label in the theme's
 * colour.
 */
const softBlue = '#E6F0FF';
/**
 * White at 45 percent, so the hairline on top of the footer lets the theme's colour through and
 * shows as a paler blue instead of plain white.
 */
const dividerBlue = 'rgba(255, 255, 255, 0.45)';

/** The statistics bar ends at the window's edge: it takes no inset. */
export function getOrderStatisticBarHeight(extraLines: number, _bottomInset?: number): number {
  // No extra line gives 55, two give 55 + 2 × 20 = 95. The count is taken as it comes, neither
  // rounded nor held at 0 or above, so callers should pass a whole number from 0 up.
  return BAR_HEIGHT + LINE_HEIGHT * extraLines;
}

/** Of the page on which every order is edited; the detail views borrow the footer. */
export const orderPageStyles = StyleSheet.create({
  page: { flex: 1, overflow: 'hidden', backgroundColor: normalColors.themePrimary },

  primaryFieldViewport: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    zIndex: 2,
    height: primaryFieldHeight,
    overflow: 'hidden',
  },
  primaryField: { height: primaryFieldHeight, backgroundColor: normalColors.themePrimary },
  primaryFieldContent: {
    height: primaryFieldHeight,
    justifyContent: 'center',
    backgroundColor: normalColors.themePrimary,
  },

  /** The blue behind shows around the round corners of the entry row. */
  orderProductContentViewport: { flex: 1, overflow: 'hidden', backgroundColor: normalColors.themePrimary },
  orderProductContent: { flex: 1 },

  entryRow: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 15,
    height: ENTRY_BUTTON_HEIGHT + 25,
    paddingHorizontal: 15,
    borderTopLeftRadius: 15,
    borderTopRightRadius: 15,
    backgroundColor: normalColors.white,
  },
  entryButton: {
    flex: 1,
    height: ENTRY_BUTTON_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    paddingHorizontal: 8,
    borderRadius: 8,
    backgroundColor: softBlue,
  },
  entryButtonText: { color: normalColors.themePrimary, fontSize: 17, fontWeight: '600' },

  tabBar: {
    zIndex: 10,
    flexDirection: 'row',
    alignItems: 'flex-start',
    height: TAB_HEIGHT + TAB_SPACING,
    backgroundColor: normalColors.white,
  },
  tabBarWithoutSpacing: { height: TAB_HEIGHT },
  tabButton: { flex: 1, height: TAB_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  selectedTabButton: { zIndex: 1 },
  tabAccessory: { flex: 1, height: TAB_HEIGHT, justifyContent: 'center' },
  currencyTabButton: { flex: 1, height: TAB_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  tabContent: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', height: 30 },
  stockInTabContent: { maxWidth: '100%', paddingHorizontal: 4 },
  stockInTabLabel: { flexShrink: 1 },
  tabIcon: { marginRight: 5 },
  tabText: { color: normalColors.grayText, fontSize: 16, textAlign: 'center' },
  tabTextActive: { color: normalColors.themePrimary, fontWeight: '600' },
  tabIndicator: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: TAB_SPACING,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
    backgroundColor: normalColors.pageBg,
  },
  stockInMoreTabIndicator: { backgroundColor: normalColors.pageBgColor },
  tabContentIndicatorTrack: { position: 'absolute', left: 0, bottom: TAB_SPACING, zIndex: 2, height: 3 },
  tabContentIndicatorTrackWithoutSpacing: { bottom: 0 },
  tabContentIndicator: { height: 3, backgroundColor: normalColors.themePrimary },
  tabBadge: {
    minWidth: 16,
    height: 16,
    marginLeft: 10,
    paddingHorizontal: 4,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    backgroundColor: normalColors.danger,
  },
  /** At the label's upper right corner. */
  tabBadgeOnSelectedTab: {
    position: 'absolute',
    top: 0,
    left: '100%',
    zIndex: 2,
    marginLeft: 0,
    transform: [{ translateX: '-50%' }, { translateY: '-100%' }],
  },
  tabBadgeLowered: { transform: [{ translateX: '-50%' }, { translateY: '-75%' }] },
  tabBadgeText: { color: normalColors.white, fontSize: 10, lineHeight: 14 },
  rfidExceptionButton: {
    width: 18,
    height: 20,
    marginLeft: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  currencyText: { maxWidth: 60 },

  tabScenes: { flex: 1, backgroundColor: normalColors.white },
  tabPanel: { ...StyleSheet.absoluteFill },
  tabPanelActive: { zIndex: 1, opacity: 1 },
  tabPanelHidden: { zIndex: 0, opacity: 0 },
  selectedProductsTopFill: { height: 3, backgroundColor: normalColors.pageBgColor },

  footer: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    zIndex: 3,
    overflow: 'hidden',
    backgroundColor: normalColors.themePrimary,
  },
  /** The menu's shadow lies above the footer. */
  footerWithOperationMenu: { overflow: 'visible' },
  footerTopSeparator: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    zIndex: 3,
    height: StyleSheet.hairlineWidth,
    backgroundColor: dividerBlue,
  },
  statisticRow: { flex: 1, flexDirection: 'row', alignItems: 'stretch' },
  statisticContent: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  statisticContentFull: { paddingHorizontal: 0 },
  operationToggle: {
    width: 44,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#4A9EFE',
  },
  /** In the toggle's place. */
  operationCollapse: { width: 44, alignItems: 'center', justifyContent: 'center' },
  operationRow: {
    ...StyleSheet.absoluteFill,
    zIndex: 2,
    flexDirection: 'row',
    backgroundColor: normalColors.white,
  },
  operationRowTopShadow: { position: 'absolute', top: -6, left: 0, right: 0, height: 6 },
  operationScrollContent: {
    width: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: BAR_HEIGHT,
    paddingHorizontal: 10,
  },
  operationItem: {
    flex: 1,
    minHeight: 40,
    minWidth: 80,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 6,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: normalColors.themePrimary,
    borderRadius: 4,
  },
  operationBatchItem: { flex: 1.4 },
  operationItemText: { color: normalColors.themePrimary, fontSize: 15, textAlign: 'center' },
  operationItemDanger: { borderColor: normalColors.danger },
  operationItemTextDanger: { color: normalColors.danger },

  footerTrigger: { flex: 1, alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center' },
  footerAddPayText: {
    color: normalColors.white,
    fontSize: 16,
    lineHeight: LINE_HEIGHT,
    textAlign: 'center',
  },
  pressed: { opacity: 0.75 },

  discountInputRow: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  discountLabel: { fontSize: 16, color: normalColors.emphasis },
  discountInput: {
    width: 80,
    height: 30,
    marginLeft: 50,
    paddingVertical: 0,
    paddingHorizontal: 6,
    fontSize: 16,
    textAlign: 'right',
    borderBottomWidth: 1,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  discountPercent: { width: 25, fontSize: 16, textAlign: 'center', color: normalColors.emphasis },
});
