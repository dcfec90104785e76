/*
 * Gives header text a white, centred title style and a tight line without extra font padding.
 */
import { StyleSheet } from 'react-native';
import { normalColors } from '#/ui/theme';

export const navigationHeaderStyles = StyleSheet.create({
  title: { color: normalColors.white, fontSize: 17, fontWeight: 'normal', textAlign: 'center' },
  tightLine: { lineHeight: 20, includeFontPadding: false },
});
