/*
 * Holds one style sheet for rows, section heads, input fields and radio groups, with its colours
 * taken mostly from the theme. Entries that lay their children side by side spread the common
 * `row` object first and add to it.
 */
import { StyleSheet } from 'react-native';
import { normalColors } from '#/ui/theme';

/**
 * `as const` keeps the literal types; widened to `string`, these values would no longer fit the
 * style types where they are spread.
 */
const row = { flexDirection: 'row', alignItems: 'center' } as const;
/**
 * Used as a minimum only, so that a row whose content wraps can still grow.
 */
const ROW_HEIGHT = 45.5;

/** The looks that the print and share settings share. */
export const settingStyles = StyleSheet.create({
  page: { flex: 1, backgroundColor: normalColors.pageBgColor },

  loading: { height: 160 },
  headerActions: { ...row, gap: 12 },
  reload: { height: 44, justifyContent: 'center' },

  sectionHead: { ...row, minHeight: ROW_HEIGHT, gap: 4, paddingHorizontal: 16, backgroundColor: '#eaf4ff' },
  sectionTitle: { fontSize: 15, fontWeight: 'bold', color: normalColors.emphasis },

  row: { minHeight: ROW_HEIGHT },
  lastRow: { borderBottomWidth: 0 },
  pressed: { opacity: 0.6 },
  value: { flex: 1, fontSize: 15, textAlign: 'right', color: normalColors.emphasis },

  remark: {
    paddingHorizontal: 16,
    paddingBottom: 8,
    fontSize: 12,
    textAlign: 'right',
    color: normalColors.grayText,
    backgroundColor: normalColors.white,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  field: { flex: 1, height: 44 },
  fieldText: { textAlign: 'right' },

  /** What doesn't fit beside the title goes below it. */
  wrappingRow: { flexWrap: 'wrap', paddingVertical: 4 },
  rowTitle: { fontSize: 15, color: normalColors.grayText },

  /** Something stays for the row's label. */
  radios: {
    ...row,
    maxWidth: '76%',
    marginLeft: 'auto',
    flexShrink: 1,
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    columnGap: 12,
  },
  radio: { ...row, minHeight: 44, gap: 6 },
  radioLabel: { flexShrink: 1, fontSize: 15, color: normalColors.emphasis },
  dimmed: { opacity: 0.55 },
});
