/*
 * Shows the return state of a product as a switch if the owner accepts changes, and otherwise as
 * an icon for unavailable goods only. The state itself stays with the owner.
 */
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { returnUnavailablePicture } from '#/assets/appPictures';
import { useTranslate } from '#/ui/language/useTranslate';
import { ReturnAvailabilitySwitch } from './ReturnAvailabilitySwitch';
import { useSelectedProductsRow } from './SelectedProductsRowContext';
import type { OrderSelectedProductGroup } from './selectedProductsModel';

interface Props {
  group: OrderSelectedProductGroup;
  iconStyle?: StyleProp<ViewStyle>;
}

/** Whether returned goods may be sold again: a switch, or where nothing can be changed a mark of those that may not. */
export function ReturnAvailabilityMark({ group, iconStyle }: Props) {
  const t = useTranslate();
  const change = useSelectedProductsRow().actions.onProductReturnAvailabilityChange;
  // Only '1' means available; another non-empty value is shown as unavailable.
  const isAvailable = group.returnAvailability === '1';
  // A product without a state gets neither switch nor icon. The return stands after the hooks,
  // which must run in each render.
  if (!group.returnAvailability) return null;
  if (change) {
    // A press asks for the opposite: '1' becomes '2', and everything else becomes '1'. The mark
    // changes only when the group comes back with the new value.
    return (
      <ReturnAvailabilitySwitch
        isAvailable={isAvailable}
        onPress={() => change(group, isAvailable ? '2' : '1')}
        accessibilityLabel={`order-selected-product-return-availability-${group.key}`}
      />
    );
  }
  // Available goods need no mark where nothing can be changed.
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

const styles = StyleSheet.create({
  iconPicture: { width: 16, height: 16 },
});
