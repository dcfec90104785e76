/*
 * Asks the user how to go on with a scanned order that doesn't fit, in a centred popup with a
 * warning, a prompt, a supplier row where one is asked for, and two buttons. The component keeps
 * no state: visibility and the supplier's name come in as props, and taps go out through the
 * callbacks. It therefore stays open until its owner sets `visible` to false. The create button
 * works without a supplier too, so `onCreate` has to check that itself.
 */
import { Dimensions, StyleSheet, View } from 'react-native';
import { Path } from 'react-native-svg';
import { Button } from '#/ui/Button';
import { Icon } from '#/ui/icons/Icon';
import { SearchIcon } from '#/ui/icons/SearchIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  visible: boolean;
  /** Where products belong to suppliers, it must be known whose they are. */
  asksSupplier: boolean;
  /**
   * Empty until a supplier is chosen; the row then stays tappable with a blank name.
   */
  supplierName: string;
  /**
   * Serves both the Cancel button and the popup's own closing, so either way must let go of the
   * order.
   */
  onCancel: () => void;
  /**
   * Only asks for the choice; its result comes back as a new `supplierName`.
   */
  onSelectSupplier: () => void;
  /**
   * Called on every tap, so repeated taps have to be sorted out by the receiver.
   */
  onCreate: () => void;
}

/**
 * Measured once, when the module loads, so a later change of the window's size doesn't reach it: a
 * window 400 wide gives 336. The progress popup uses it too, which keeps both equally wide.
 */
export const PRE_CREATION_POPUP_WIDTH = Dimensions.get('window').width * 0.84;
/**
 * Counted in characters of the translated label, so it depends on the language: 15 still keep the
 * button's usual text size, 16 get the smaller one.
 */
const LONG_LABEL = 15;

/** The scanned order can't be taken over; its products can, for a stock-in that is typed by hand. */
export function ConfigMismatchPopup({
  visible,
  asksSupplier,
  supplierName,
  onCancel,
  onSelectSupplier,
  onCreate,
}: Props) {
  const t = useTranslate();
  // Kept in a variable because its length also chooses the button's text style.
  const createLabel = t('instock_config_mismatch_manual_instock');
  return (
    <AutoHeightCustomPopup
      visible={visible}
      onClose={onCancel}
      position="center"
      center={true}
      width={PRE_CREATION_POPUP_WIDTH}
      overlayOpacity={0.72}
      maskClosable={false}
    >
      <View style={styles.content}>
        <View style={styles.header}>
          <Icon width={44} height={44} color={normalColors.warning} viewBox="0 0 24 24">
            <Path d="M12 3 2 20.5h20ZM12 10v5M12 17.8v.1" />
          </Icon>
          <Text accessibilityRole="header" style={styles.title}>
            {t('instock_config_mismatch_title')}
          </Text>
          <Text style={styles.subtitle}>{t('instock_config_mismatch_subtitle')}</Text>
        </View>
        <Text style={styles.prompt}>{t('instock_config_mismatch_create_prompt')}</Text>
        {asksSupplier && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('manufacturer')}
            accessibilityValue={{ text: supplierName }}
            onPress={onSelectSupplier}
            style={({ pressed }) => [styles.supplier, pressed && styles.pressed]}
          >
            <Text style={styles.label}>
              {t('manufacturer')}
              <Text style={styles.required}> *</Text>
            </Text>
            <Text numberOfLines={1} style={styles.name}>
              {supplierName}
            </Text>
            <SearchIcon color={normalColors.grayText} />
          </Pressable>
        )}
        <View style={styles.buttons}>
          <Button text={t('Cancel')} outlined={true} onPress={onCancel} style={styles.button} />
          <Button
            text={createLabel}
            onPress={onCreate}
            style={styles.button}
            textStyle={createLabel.length > LONG_LABEL && styles.longLabel}
          />
        </View>
      </View>
    </AutoHeightCustomPopup>
  );
}

/**
 * `name` takes the width that label and icon leave, so a long name is cut off instead of pushing
 * the icon out. The two buttons share their row equally, which is why a long label needs smaller
 * text.
 */
const styles = StyleSheet.create({
  content: { padding: 18 },
  header: { alignItems: 'center', gap: 6 },
  title: { fontSize: 18, fontWeight: 'bold', textAlign: 'center', color: normalColors.emphasis },
  subtitle: { fontSize: 14, textAlign: 'center', color: normalColors.grayText },
  prompt: { marginTop: 16, fontSize: 15, lineHeight: 21, color: normalColors.emphasis },
  supplier: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 44,
    marginTop: 14,
    paddingHorizontal: 10,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.hairlineSeparator,
  },
  pressed: { backgroundColor: normalColors.pageBgColor },
  label: { fontSize: 15, color: normalColors.grayText },
  required: { color: normalColors.danger },
  name: { flex: 1, fontSize: 15, textAlign: 'right', color: normalColors.emphasis },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 20 },
  button: { flex: 1, height: 44 },
  longLabel: { fontSize: 12 },
});
