/*
 * Stacks a title line over a customer line in a window of the bar's height that clips what sticks
 * out. The shared offset shrinks the title line, and the customer line takes whatever height is
 * left, so the name moves up as the title closes.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { ANDROID_HEADER_HEIGHT } from '#/ui/header/navigationHeader';
import { Text } from '#/ui/Text';
import { primaryFieldMotionHeight } from './collapsiblePrimaryField';
import { navigationHeaderStyles } from './navigationHeaderStyles';

interface Props {
  title: ReactNode;
  /** Empty while no customer has been chosen: the title then stays. */
  customerName: string;
  /**
   * At 0 the title fills the bar; at `primaryFieldMotionHeight` its line has no height left.
   */
  collapseOffset: SharedValue<number>;
  width: number;
}

/** As the customer's field goes up under the bar, the customer's name takes the title's place. */
export function CustomerNavigationTitle({ title, customerName, collapseOffset, width }: Props) {
  const hasCustomer = customerName !== '';
  // The offset is read inside the animated style, so the line follows it without a React render.
  // At half the motion height, 1 - 0.5 leaves each line half of the bar.
  const titleLine = useAnimatedStyle(() => ({
    height: ANDROID_HEADER_HEIGHT * (hasCustomer ? 1 - collapseOffset.get() / primaryFieldMotionHeight : 1),
  }));
  return (
    <View style={[styles.viewport, { width }]}>
      <Animated.View style={[styles.titleLine, titleLine]}>
        <View style={styles.title}>{title}</View>
      </Animated.View>
      <View style={styles.customerLine}>
        <OrderNavigationCustomerLabel customerName={customerName} />
      </View>
    </View>
  );
}

/**
 * Wraps to two lines and shrinks to 0.8 of its size before the end of a long name is cut off.
 */
export function OrderNavigationCustomerLabel({ customerName }: { customerName: string }) {
  return (
    <Text
      testID="sales-order-navigation-customer"
      numberOfLines={2}
      ellipsizeMode="tail"
      adjustsFontSizeToFit={true}
      minimumFontScale={0.8}
      style={[navigationHeaderStyles.title, styles.customer]}
    >
      {customerName}
    </Text>
  );
}

/**
 * The title keeps the full bar height and may not shrink: its line clips it while closing instead
 * of squeezing it.
 */
const styles = StyleSheet.create({
  viewport: { height: ANDROID_HEADER_HEIGHT, overflow: 'hidden' },
  titleLine: { width: '100%', justifyContent: 'center', overflow: 'hidden' },
  title: { flexShrink: 0, height: ANDROID_HEADER_HEIGHT, justifyContent: 'center' },
  customerLine: { flex: 1, justifyContent: 'center', overflow: 'hidden' },
  customer: { width: '100%', maxHeight: 40, includeFontPadding: false },
});
