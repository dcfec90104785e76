import { type StyleProp, View, type ViewStyle } from 'react-native';
import { orderSelectedProductsStyles } from './selectedProductsStyles';

/** Lies along the bottom of its parent; `style` may move it. */
export function SelectedProductsDivider({ style }: { style?: StyleProp<ViewStyle> }) {
  return <View pointerEvents="none" style={[orderSelectedProductsStyles.divider, style]} />;
}
