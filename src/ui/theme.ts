import { StyleSheet } from 'react-native';

export const normalColors = {
  /** Placeholder text of inputs. */
  placeholderGray: '#bfbfbf',
  /** Secondary text: labels, hints, section titles. */
  grayText: '#818186',
  /** The brand blue: header, primary buttons, links, selected states, spinners. */
  themePrimary: '#2288fe',
  /** Hairline rules between rows and sections. */
  hairlineSeparator: '#e6e6e6',
  /** Light borders of search bars and list rows. */
  normalBorderColor: '#f2f2f2',
  emphasis: '#111111',
  /** Deleting, refusals, the mark of a required field. */
  danger: '#FC3D32',
  /** What wants care, such as editing; found parts of a text. */
  warning: '#FD8624',
  /** Pages, image placeholders, read-only fields. */
  pageBg: '#f0f0f0',
  white: '#ffffff',
  ink: '#000000',
  /** The rule above a section of the save-success sheet. */
  sectionBorderColor: '#D2D2D2',
  /** The lightest page background. */
  pageBgColor: '#F8F8F8',
} as const;

export const normalStyles = StyleSheet.create({
  largeText: { fontSize: 18 },
  bigText: { fontSize: 17 },
  normalText: { fontSize: 16 },
  mediumText: { fontSize: 15 },
  xsText: { fontSize: 14 },
  commonText: { fontSize: 14 },
  smallText: { fontSize: 13 },
  tinytext: { fontSize: 11 },

  normalTextColor: { color: normalColors.grayText },
  commonTextColor: { color: '#333' },
  weightText: { fontWeight: 'bold' },
  placeholderGray: { color: normalColors.placeholderGray },
  themePrimaryText: { color: normalColors.themePrimary },
  emphasisText: { color: normalColors.emphasis },

  hairlineSeparator: { borderBottomColor: normalColors.hairlineSeparator },
  mutedRingBorder: { borderColor: '#c8c8c8' },
  inkBorder: { borderColor: normalColors.ink },

  readOnlyColor: { backgroundColor: normalColors.pageBg },
  themePrimaryBg: { backgroundColor: normalColors.themePrimary },
  whiteBg: { backgroundColor: normalColors.white },
  inkFill: { backgroundColor: normalColors.ink },

  FlexContent: { flex: 1, justifyContent: 'center' },
  centerContainer: { flex: 1, justifyContent: 'center', alignItems: 'center', backgroundColor: '#eeeeee' },
  rowAlignCenter: { flexDirection: 'row', alignItems: 'center' },

  filterIcon: { width: 23, height: 23 },

  moreSheetActionsRow: { flexDirection: 'row', flexWrap: 'wrap' },
  actionButton: {
    // At 20 % a rounded-up pixel would push the fifth button into the next row.
    width: '19.99%',
    flexShrink: 0,
    boxSizing: 'border-box',
    alignItems: 'center',
    justifyContent: 'flex-start',
    paddingVertical: 10,
  },
  actionIcon: { width: 45, height: 45, marginBottom: 10 },
  actionText: { color: normalColors.ink, textAlign: 'center', fontWeight: '400' },

  saveSuccessPopup: { backgroundColor: '#f2f2f2' },
  /** Icon, title and number float above the sheet. */
  saveSuccessHero: { position: 'absolute', top: -226, left: 0, right: 0, alignItems: 'center' },
  saveSuccessIcon: { width: 45, height: 45 },
  saveSuccessTitle: { marginTop: 15, color: normalColors.white, fontSize: 18 },
  saveSuccessNo: { marginTop: 4, color: normalColors.white, fontSize: 15, fontWeight: 'bold' },
  saveSuccessSheet: {
    marginHorizontal: 13,
    paddingTop: 17,
    paddingHorizontal: 13,
    paddingBottom: 22,
    minHeight: 292,
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
  },
  saveSuccessPrimaryActions: { flexDirection: 'row', gap: 12, marginBottom: 9 },
  saveSuccessPrimaryAction: {
    flex: 1,
    height: 40,
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: normalColors.themePrimary,
    borderRadius: 4,
    backgroundColor: normalColors.white,
  },
  saveSuccessPrimaryActionActive: { flex: 1.8, backgroundColor: normalColors.themePrimary },
  saveSuccessPrimaryActionText: { color: normalColors.themePrimary, fontSize: 16, textAlign: 'center' },
  saveSuccessPrimaryActionActiveText: { color: normalColors.white },
  saveSuccessPrimaryActionLongText: { fontSize: 13 },
  saveSuccessSectionHeader: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginTop: 9,
    paddingVertical: 9,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.sectionBorderColor,
  },
  saveSuccessSectionTitle: { color: normalColors.grayText, fontSize: 16, flexShrink: 1 },
  saveSuccessIconActionLongText: { fontSize: 10 },

  /** Stands on the blue header. */
  saveButton: {
    height: 32,
    paddingHorizontal: 12,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    backgroundColor: 'rgba(255, 255, 255, 0.25)',
  },
  saveButtonText: { color: '#FFFD44', fontSize: 15 },
});
