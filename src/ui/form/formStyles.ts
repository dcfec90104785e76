import { StyleSheet } from 'react-native';
import { normalColors } from '../theme';

const row = { flexDirection: 'row', alignItems: 'center' } as const;

/** The rows of a form and what stands in them. */
export const formStyles = StyleSheet.create({
  sectionTitle: { paddingHorizontal: 16, paddingVertical: 8, fontSize: 14, color: normalColors.grayText },
  row: {
    ...row,
    minHeight: 48,
    gap: 8,
    paddingHorizontal: 16,
    backgroundColor: normalColors.white,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  label: { width: 118, fontSize: 15, color: normalColors.grayText },
  wideLabel: { flex: 1, fontSize: 15, color: normalColors.grayText },
  required: { color: normalColors.danger },

  // In the browser an input never gets narrower than its natural width without `minWidth`.
  input: { flex: 1, minWidth: 0, height: 44, padding: 0, fontSize: 15, color: normalColors.emphasis },
  shortInput: {
    width: 90,
    height: 44,
    padding: 0,
    fontSize: 15,
    textAlign: 'right',
    color: normalColors.emphasis,
  },
  /** The kit insets the text of its search fields. At the right it keeps its distance from the glass. */
  searchField: { flex: 1, marginLeft: -5 },
  searchText: { paddingLeft: 0, fontSize: 15 },
  text: { flex: 1, fontSize: 15, color: normalColors.emphasis },
  rightText: { textAlign: 'right' },
  placeholder: { color: normalColors.placeholderGray },
  unit: { fontSize: 14, color: normalColors.grayText },

  choice: { fontSize: 14, color: normalColors.emphasis },
  tick: { ...row, minHeight: 36, gap: 8 },
  tickLabel: { fontSize: 15, color: normalColors.emphasis },
});
