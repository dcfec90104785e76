/*
 * Paints a vertical gradient from clear at the top to 8 % black at the bottom. It lets touches
 * through to what lies beneath. The fill finds the gradient by its id, so the two strings must
 * match.
 */
import { View } from 'react-native';
import { Defs, LinearGradient, Rect, Stop, Svg } from 'react-native-svg';
import { orderPageStyles } from './orderPageStyles';

/** Sets the menu off from the lines above it. */
export function OperationMenuTopShadow() {
  return (
    <View pointerEvents="none" style={orderPageStyles.operationRowTopShadow}>
      <Svg width="100%" height="100%">
        <Defs>
          <LinearGradient id="salesOrderOperationMenuTopShadow" x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor="#000000" stopOpacity={0} />
            <Stop offset="1" stopColor="#000000" stopOpacity={0.08} />
          </LinearGradient>
        </Defs>
        <Rect width="100%" height="100%" fill="url(#salesOrderOperationMenuTopShadow)" />
      </Svg>
    </View>
  );
}
