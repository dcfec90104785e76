/*
 * Draws the two dialogs of a stock count: one makes the user give back locks left over from an
 * earlier count, the other asks before the counted quantities are saved. Neither keeps state of
 * its own: visibility, the number and the switch come in as props and presses go out through
 * callbacks, so the owner must change the props for a dialog to close. Both put their content into
 * SmallPopup, which fixes place, width and animation.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '#/ui/Button';
import { useTranslate } from '#/ui/language/useTranslate';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { Switch } from '#/ui/Switch';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface UnlockProps {
  visible: boolean;
  lockedCount: number;
  onConfirm: () => void;
}

/** The user's own locks of an earlier count keep colleagues from counting: there is no way around it. */
export function UnlockAllProductsPopup({ visible, lockedCount, onConfirm }: UnlockProps) {
  const t = useTranslate();
  // With the mask closed to taps and an onClose that just answers false, Confirm is the one
  // control here that reaches the owner.
  return (
    <SmallPopup visible={visible} maskClosable={false} onClose={() => false}>
      <Text style={styles.title}>
        {t('stocktaking_locked_product_count_prefix')} <Text style={styles.count}>{lockedCount}</Text>{' '}
        {t('stocktaking_locked_product_count_suffix')}
      </Text>
      <Text style={styles.hint}>{t('stocktaking_unlock_after_confirm')}</Text>
      <Button text={t('Confirm')} onPress={onConfirm} style={styles.button} />
    </SmallPopup>
  );
}

interface SaveProps {
  visible: boolean;
  /**
   * Held by the owner: after a Cancel the switch keeps its value for the next opening unless the
   * owner resets it.
   */
  setUnscannedSkuToZero: boolean;
  onSetUnscannedSkuToZero: (value: boolean) => void;
  onClose: () => void;
  onConfirm: () => void;
}

/**
 * Cancel and the popup's own closing both end in onClose, so the owner can't tell them apart.
 * Confirm calls onConfirm without onClose.
 */
export function SaveStocktakingPopup({
  visible,
  setUnscannedSkuToZero,
  onSetUnscannedSkuToZero,
  onClose,
  onConfirm,
}: SaveProps) {
  const t = useTranslate();
  return (
    <SmallPopup visible={visible} onClose={onClose}>
      <Text style={styles.title}>{t('stocktaking_confirm_adjust_quantity')}</Text>
      <View style={styles.option}>
        <Text style={styles.optionText}>{t('stocktaking_unscanned_skus_zero')}</Text>
        <Switch
          accessibilityLabel={t('stocktaking_unscanned_skus_zero')}
          checked={setUnscannedSkuToZero}
          onChange={onSetUnscannedSkuToZero}
          trackColor={{ false: '#b8b8b8', true: normalColors.themePrimary }}
        />
      </View>
      <View style={styles.buttons}>
        <Button text={t('Cancel')} outlined={true} onPress={onClose} style={styles.half} />
        <Button text={t('Confirm')} onPress={onConfirm} style={styles.half} />
      </View>
    </SmallPopup>
  );
}

interface SmallPopupProps {
  visible: boolean;
  maskClosable?: boolean;
  /**
   * Unknown, so that a handler may return nothing, or false as that of the unlock popup does.
   */
  onClose: () => unknown;
  children: ReactNode;
}

/**
 * The caller's props are spread first, so the fixed look below wins over them. A maskClosable that
 * was left out is absent from the spread, which leaves the choice to AutoHeightCustomPopup.
 */
function SmallPopup({ children, ...popup }: SmallPopupProps) {
  return (
    <AutoHeightCustomPopup
      {...popup}
      position="center"
      center={true}
      width={300}
      animationType="fade"
      popupStyle={styles.popup}
    >
      {children}
    </AutoHeightCustomPopup>
  );
}

const styles = StyleSheet.create({
  popup: { gap: 16, padding: 20, borderRadius: 8, backgroundColor: normalColors.white },
  title: { fontSize: 17, lineHeight: 24, textAlign: 'center', color: normalColors.emphasis },
  count: { fontSize: 17, fontWeight: 'bold', color: normalColors.themePrimary },
  hint: { fontSize: 14, textAlign: 'center', color: normalColors.grayText },
  option: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  optionText: { flex: 1, fontSize: 15, color: normalColors.emphasis },
  buttons: { flexDirection: 'row', gap: 12 },
  button: { height: 44 },
  half: { flex: 1, height: 44 },
});
