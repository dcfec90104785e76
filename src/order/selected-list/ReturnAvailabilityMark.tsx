import { Image, Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { returnUnavailablePicture } from '#/assets/appPictures';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useSelectedProductsRow } from './SelectedProductsRowContext';
import type { OrderSelectedProductGroup } from './selectedProductsModel';
import { orderSelectedProductsStyles } from './selectedProductsStyles';

interface Props {
  group: OrderSelectedProductGroup;
  iconStyle?: StyleProp<ViewStyle>;
}

/** Whether returned goods may be sold again: a switch, or where nothing can be changed a mark of those that may not. */
export function ReturnAvailabilityMark({ group, iconStyle }: Props) {
  const t = useTranslate();
  const change = useSelectedProductsRow().actions.onProductReturnAvailabilityChange;
  const isAvailable = group.returnAvailability === '1';
  if (!group.returnAvailability) return null;
  if (!change) {
    return isAvailable ? null : (
      <View style={iconStyle}>
        <Image
          source={returnUnavailablePicture}
          testID={`order-selected-product-unavailable-${group.key}`}
          accessibilityLabel={t('unavailable')}
          style={styles.iconPicture}
        />
      </View>
    );
  }
  const knob = <View style={styles.knob} />;
  return (
    <Pressable
      accessibilityRole="switch"
      accessibilityLabel={`order-selected-product-return-availability-${group.key}`}
      aria-checked={isAvailable}
      hitSlop={8}
      onPress={() => change(group, isAvailable ? '2' : '1')}
      style={({ pressed }) => [
        styles.switch,
        isAvailable ? styles.available : styles.unavailable,
        pressed && orderSelectedProductsStyles.pressed,
      ]}
    >
      {!isAvailable && knob}
      <Text numberOfLines={2} adjustsFontSizeToFit={true} minimumFontScale={0.75} style={styles.text}>
        {t(isAvailable ? 'available' : 'unavailable')}
      </Text>
      {isAvailable && knob}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  iconPicture: { width: 16, height: 16 },
  switch: {
    minWidth: 70,
    maxWidth: 130,
    minHeight: 25,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 4,
    padding: 2,
    borderRadius: 13,
  },
  available: { backgroundColor: normalColors.themePrimary },
  unavailable: { backgroundColor: normalColors.danger },
  knob: { width: 21, height: 21, borderRadius: 10.5, backgroundColor: normalColors.white },
  text: {
    flexShrink: 1,
    flexGrow: 1,
    paddingHorizontal: 3,
    fontSize: 13,
    fontWeight: 'bold',
    textAlign: 'center',
    color: normalColors.white,
  },
});
