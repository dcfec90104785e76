import { StyleSheet } from 'react-native';
import { normalColors } from '#/ui/theme';

export const IMAGE_SIZE = 65;
export const IMAGE_GAP = 8;
export const H_PADDING = 12;
export const PRODUCT_HEADER_HORIZONTAL_PADDING = 14;
export const SECTION_HEADER_MIN_HEIGHT = 39;

/** Where the texts beside a picture begin. */
export const TEXT_INDENT = H_PADDING + IMAGE_SIZE + IMAGE_GAP;
/** Of each total over the columns beside a picture, as part of their width. */
export const TOTAL_WIDTH = 0.3;
/** Long names are written smaller. */
const LONG_NAME = 15;

/** The width of the columns beside a picture: headings stand over them. */
export function infoWidthOf(windowWidth: number): number {
  return windowWidth - 2 * H_PADDING - IMAGE_SIZE - IMAGE_GAP;
}

/** What the totals leave of a product's heading. */
export function headingWidthOf(infoWidth: number, showMoney: boolean): number {
  const totals = infoWidth * TOTAL_WIDTH * (showMoney ? 2 : 1);
  return TEXT_INDENT + infoWidth + H_PADDING - 2 * PRODUCT_HEADER_HORIZONTAL_PADDING - totals;
}

export function nameSize(name: string): { fontSize: number } {
  return { fontSize: name.length > LONG_NAME ? 13 : 16 };
}

/** What the rows of all selected-products lists have in common. */
export const orderSelectedProductsStyles = StyleSheet.create({
  list: { flex: 1, backgroundColor: normalColors.white },
  /** What a divider lies in. */
  separatorContainer: { position: 'relative', backgroundColor: normalColors.white },
  divider: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: StyleSheet.hairlineWidth,
    height: StyleSheet.hairlineWidth,
    backgroundColor: normalColors.hairlineSeparator,
    zIndex: 1,
  },
  dividerUnderText: { left: TEXT_INDENT, right: 11 },

  header: {
    position: 'relative',
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: SECTION_HEADER_MIN_HEIGHT,
    paddingHorizontal: PRODUCT_HEADER_HORIZONTAL_PADDING,
    paddingVertical: 5,
    backgroundColor: '#f2f2f2',
  },
  headerTitle: { flex: 1 },
  sectionTitle: { fontSize: 16, fontWeight: '500', color: normalColors.emphasis },
  productNo: { flexShrink: 1, fontSize: 16, color: normalColors.ink },
  warehouseName: { flexShrink: 1, fontSize: 15, color: normalColors.grayText },
  headerText: { fontSize: 15, textAlign: 'right', color: normalColors.emphasis },
  headerLabel: { color: normalColors.grayText },

  pictureRow: {
    flexDirection: 'row',
    paddingLeft: H_PADDING,
    paddingRight: 11,
    paddingVertical: 9,
  },
  /** Every line is a row of its own, up to the edges of the picture row. */
  info: { flex: 1, minHeight: IMAGE_SIZE, marginVertical: -9 },
  centered: { justifyContent: 'center' },
  /** Name and figures of a single line, beside the middle of the picture. */
  twoLineInfo: { flex: 1, minHeight: IMAGE_SIZE, justifyContent: 'center', gap: 8 },
  name: { paddingLeft: 3, color: normalColors.emphasis, lineHeight: 20 },
  pressed: { opacity: 0.75 },
});
