/*
 * Lets the user pick the default scan type in a centred popup. The outer component holds the
 * popup, the inner one the mark. Tapping a row only moves the mark; the type reaches the caller
 * through onConfirm, while Cancel reports through onClose. Neither closes anything by itself: the
 * caller has to set visible to false.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '#/ui/Button';
import { DefaultRadioIndicator } from '#/ui/DefaultRadioIndicator';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { SCAN_TYPE_POPUP_WIDTH } from './scanFrame';
import { type ScanType, scanTypeOptions } from './scanTypes';

interface Props {
  visible: boolean;
  offered: readonly ScanType[];
  /**
   * Marked at first. If it isn't among the offered types, no row is marked, and Confirm still
   * hands it over.
   */
  defaultType: ScanType;
  onClose: () => void;
  /**
   * Gets the marked type, which may be the unchanged default.
   */
  onConfirm: (type: ScanType) => void;
}

/** With what the scanner opens from now on. */
export function DefaultScanTypePopup({ visible, onClose, ...choice }: Props) {
  return (
    <AutoHeightCustomPopup
      visible={visible}
      onClose={onClose}
      position="center"
      center={true}
      width={SCAN_TYPE_POPUP_WIDTH}
      overlayOpacity={0.42}
    >
      <Choice onClose={onClose} {...choice} />
    </AutoHeightCustomPopup>
  );
}

/** Lives for one opening. */
function Choice({ offered, defaultType, onClose, onConfirm }: Omit<Props, 'visible'>) {
  const t = useTranslate();
  // The prop counts only when this component mounts. With product_instock as the default, a tap on
  // product changes the mark alone, and Cancel then leaves the default untouched.
  const [marked, setMarked] = useState(defaultType);
  return (
    <View style={styles.content}>
      <Text accessibilityRole="header" style={styles.title}>
        {t('instock_default_scan_type')}
      </Text>
      {offered.map(type => (
        <Pressable
          key={type}
          accessibilityRole="radio"
          accessibilityState={{ checked: type === marked }}
          onPress={() => setMarked(type)}
          style={styles.option}
        >
          <DefaultRadioIndicator isOn={type === marked} />
          <Text style={styles.label}>{t(scanTypeOptions[type].labelKey)}</Text>
        </Pressable>
      ))}
      <View style={styles.buttons}>
        <Button text={t('Cancel')} outlined={true} onPress={onClose} style={styles.button} />
        <Button text={t('Confirm')} onPress={() => onConfirm(marked)} style={styles.button} />
      </View>
    </View>
  );
}

/**
 * Both buttons have flex 1, so they share equally what the padding of 18 on each side and the gap
 * of 12 leave.
 */
const styles = StyleSheet.create({
  content: { paddingHorizontal: 18, paddingVertical: 20 },
  title: { marginBottom: 8, fontSize: 17, textAlign: 'center', color: normalColors.emphasis },
  option: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 46 },
  label: { flex: 1, fontSize: 16, color: normalColors.emphasis },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 14 },
  button: { flex: 1, height: 42 },
});
