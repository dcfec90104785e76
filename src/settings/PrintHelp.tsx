/*
 * Draws a question mark button that opens a bubble of printing tips below itself. One flag,
 * isShown, drives three things at once: the bubble, the shade over the screen and the handling of
 * the back button. A tap on the button sets the flag, and a single close function clears it for
 * the bubble and the back button alike.
 */
import { useRef, useState } from 'react';
import { Keyboard, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { AnchoredPopover } from '#/ui/anchored/AnchoredPopover';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { usePortalContent } from '#/ui/portal/usePortalContent';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useBackButton } from '#/ui/useBackButton';
import { QuestionIcon } from './settingIcons';

/** What each way to print needs. */
const PRINT_TIPS = [
  { titleKey: 'LAN', tips: ['lan_print_tip_1', 'lan_print_tip_2'] },
  { titleKey: 'WAN', tips: ['wan_print_tip_1'] },
  { titleKey: 'vy_print', tips: ['vy_print_tip_1', 'vy_print_tip_2', 'vy_print_tip_3'] },
];

/**
 * Sizes follow the window, so they change with a rotation: a window 390 wide gives a bubble of 390
 * - 90 = 300, and at a height of 800 the tips scroll once they are taller than 800 * 0.7 = 560.
 */
export function PrintHelp() {
  const t = useTranslate();
  const { width, height } = useWindowDimensions();
  const button = useRef<View>(null);
  const [isShown, setShown] = useState(false);
  const close = () => setShown(false);
  useBackButton(isShown, close);
  // Goes through the portal because drawn here it would fill no more than the button's own parent.
  // While the tips are hidden the content is false, so nothing is drawn. It takes no touches
  // itself.
  usePortalContent('print-help-shade', isShown && <View pointerEvents="none" style={styles.shade} />);

  return (
    <>
      <Pressable
        ref={button}
        accessibilityRole="button"
        accessibilityLabel={t('Help')}
        onPress={() => {
          // Put away first, as an open keyboard could take the room below the button where the
          // tips appear.
          Keyboard.dismiss();
          setShown(true);
        }}
        style={styles.button}
      >
        <QuestionIcon />
      </Pressable>
      <AnchoredPopover
        visible={isShown}
        anchorRef={button}
        onRequestClose={close}
        placement="bottom"
        width={width - 90}
        borderColor="#9fcbff"
        offset={-6}
      >
        <ScrollView style={{ maxHeight: height * 0.7 }} contentContainerStyle={styles.tips}>
          {PRINT_TIPS.map(({ titleKey, tips }) => (
            <View key={titleKey} style={styles.section}>
              <Text style={styles.title}>{`${t(titleKey)}:`}</Text>
              {tips.map(tip => (
                <View key={tip} style={styles.tip}>
                  <Text style={styles.text}>•</Text>
                  <Text style={[styles.text, styles.tipText]}>{t(tip)}</Text>
                </View>
              ))}
            </View>
          ))}
        </ScrollView>
      </AnchoredPopover>
    </>
  );
}

const styles = StyleSheet.create({
  /** As large as a finger. */
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  shade: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0, 0, 0, 0.2)' },
  tips: { gap: 12, padding: 14 },
  section: { gap: 4 },
  title: { fontSize: 15, fontWeight: 'bold', color: normalColors.themePrimary },
  tip: { flexDirection: 'row', gap: 6 },
  text: { fontSize: 14, lineHeight: 20, color: normalColors.emphasis },
  tipText: { flex: 1 },
});
