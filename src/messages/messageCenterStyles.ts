/*
 * Holds the styles shared by the message screen, its filter bar, header actions and rows. Several
 * sizes depend on one another across entries, so changing one may call for changing its partner.
 * Styles for a special state, such as the long label or the pressed row, hold just what differs
 * and come after their base style in the array, where the later value wins.
 */
import { StyleSheet } from 'react-native';
import { normalColors } from '#/ui/theme';

/**
 * For the secondary text: time, content and the empty notice.
 */
const grey = '#8b8d98';

/**
 * The content's left margin of 31 is the badge's 23 plus the gap of 8, which puts it under the
 * title. The measured labels are positioned absolutely and fully transparent, so they get a size
 * without taking up room in the bar. Their font size matches the chip text, and their padding adds
 * 17 on each side: a label 60 wide asks for a menu of 94.
 */
export const messageCenterStyles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },

  title: { color: normalColors.white, fontSize: 17, textAlign: 'center' },
  headerActions: { flexDirection: 'row', justifyContent: 'flex-end', alignItems: 'center', gap: 8 },
  markAll: {
    flexShrink: 1,
    height: 28,
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: 4,
    backgroundColor: normalColors.white,
  },
  markAllText: { color: normalColors.themePrimary, fontSize: 13 },
  markAllLongText: { fontSize: 11 },
  settings: { width: 28, height: 28, alignItems: 'center', justifyContent: 'center' },

  filters: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  chips: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 12, paddingVertical: 7 },
  chip: {
    height: 36,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 14,
    borderRadius: 18,
    backgroundColor: normalColors.pageBg,
  },
  chipText: { fontSize: 14, color: normalColors.emphasis },
  reset: {
    height: 44,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderLeftWidth: StyleSheet.hairlineWidth,
    borderLeftColor: normalColors.sectionBorderColor,
  },
  resetText: { fontSize: 13, color: normalColors.themePrimary },
  /** In a row the unseen labels may be wider than the chip. */
  menuChip: { flexDirection: 'row' },
  measured: { position: 'absolute', opacity: 0 },
  measuredLabel: { paddingHorizontal: 17, fontSize: 14 },

  row: {
    paddingHorizontal: 15,
    paddingVertical: 13,
    gap: 8,
    backgroundColor: normalColors.white,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  pressed: { opacity: 0.7 },
  firstLine: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  badge: {
    width: 23,
    height: 23,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: normalColors.themePrimary,
  },
  unreadDot: {
    position: 'absolute',
    top: -2,
    right: -2,
    width: 7,
    height: 7,
    borderRadius: 4,
    backgroundColor: '#e60020',
  },
  messageTitle: { flex: 1, fontSize: 15, color: normalColors.emphasis },
  time: { fontSize: 14, color: grey },
  content: { marginLeft: 31, fontSize: 14, lineHeight: 20, color: grey },

  empty: { alignItems: 'center', justifyContent: 'center', gap: 12, paddingTop: 160, paddingBottom: 90 },
  emptyText: { fontSize: 14, color: grey },
  footer: { padding: 16, alignItems: 'center' },
  retryText: { fontSize: 14, color: normalColors.themePrimary },
});
