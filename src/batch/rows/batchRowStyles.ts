/*
 * Holds the sizes and styles that the batch rows share, so that marks, pictures and indented lines
 * stay aligned from one kind of row to the next.
 */
import { StyleSheet } from 'react-native';
import { IMAGE_GAP, IMAGE_SIZE } from '#/order/selected-list/selectedProductsStyles';
import { HEADER_HORIZONTAL_PADDING } from '#/ui/header/navigationHeader';
import { normalColors } from '#/ui/theme';

/**
 * With the gap after it a mark takes 26 points of the row's width.
 */
export const MARK_SIZE = 18;
export const MARK_GAP = 8;
/** Where the rows under a picture begin. */
export const FOLLOW_INDENT = HEADER_HORIZONTAL_PADDING + IMAGE_SIZE + IMAGE_GAP;
/** The lowest that a finger hits well. */
const LINE_HEIGHT = 40;

/**
 * followRow is laid over row and must come later in a style list. It has no vertical padding, so
 * the height of such a row comes from the minimum of 40 in figures.
 */
export const batchRowStyles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: HEADER_HORIZONTAL_PADDING,
    paddingVertical: 9,
    backgroundColor: normalColors.white,
  },
  followRow: { paddingLeft: FOLLOW_INDENT, paddingVertical: 0 },
  /** Price at the left, quantity at the right. */
  figures: { flexDirection: 'row', alignItems: 'center', minHeight: LINE_HEIGHT },
  text: { flex: 1, justifyContent: 'center' },
  besidePicture: { minHeight: IMAGE_SIZE },
  name: { color: normalColors.emphasis },
  figure: { fontSize: 15, textAlign: 'right', color: normalColors.emphasis },
  grayFigure: { fontSize: 15, color: normalColors.grayText },
  pressed: { opacity: 0.75 },
});
