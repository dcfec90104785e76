/*
 * Draws the bar with the two order tabs and the line that slides beneath them, and the panels that
 * hold what the tabs show. Which tab is open is not kept here: it comes in as a prop, and presses
 * go out through `onPress`. The bar's own state is a set of measured widths, filled by layout
 * events. From these the underline works out its place and length, so it stays away until the bar
 * and both tabs have been measured.
 */
import { type ReactNode, useLayoutEffect, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { OrderType } from '#/order/lines/saleInfo';
import { RfidExceptionIcon } from '#/rfid/RfidExceptionIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { orderPageStyles } from './orderPageStyles';
import { TabIcon } from './TabIcon';

export type OrderPageTab = 'selected' | 'more';

/**
 * Easing out starts fast and settles slowly, over 200 milliseconds.
 */
const MOTION = { duration: 200, easing: Easing.out(Easing.cubic) };

interface Props {
  config: OrderWorkflowConfig;
  activeTab: OrderPageTab;
  onPress: (tab: OrderPageTab) => void;
  productCount: number;
  /** Sets the tabs off from what follows. */
  hasBand: boolean;
  isBadgeLowered: boolean;
  /** Tags that wait for a decision. */
  exceptionCount: number;
  onExceptionPress?: () => void;
  /** One more tab, of the order type's own. */
  accessory?: ReactNode;
}

export function OrderTabBar(props: Props) {
  // `accessory` may be false as well as undefined, and either counts as none. A bar 360 wide then
  // gives the underline slots of 180, and with an accessory slots of 120.
  const { config, activeTab, onPress, productCount, exceptionCount, hasBand, accessory } = props;
  const { orderType, productEntry } = config;
  const [barWidth, setBarWidth] = useState(0);
  const [widths, setWidths] = useState({ selected: 0, more: 0 });
  // The two tabs report separately, so each update builds on the latest state; otherwise one width
  // could wipe out the other. An unchanged width returns the same object, which spares a render.
  const measure = (tab: OrderPageTab) => (event: LayoutChangeEvent) => {
    const { width } = event.nativeEvent.layout;
    setWidths(known => (known[tab] === width ? known : { ...known, [tab]: width }));
  };
  const tab = { orderType, activeTab, onPress };
  // The exception button lies within the selected tab. The inner `Pressable` takes the touch, so
  // pressing the icon doesn't also change the tab. The band has a fixed style for stock-in orders;
  // other types colour it from their config, if a colour is set there.
  return (
    <View
      accessibilityRole="tablist"
      onLayout={event => setBarWidth(event.nativeEvent.layout.width)}
      style={[orderPageStyles.tabBar, !hasBand && orderPageStyles.tabBarWithoutSpacing]}
    >
      <OrderTab
        {...tab}
        type="selected"
        onLayout={measure('selected')}
        badge={productCount > 0 && <TabBadge count={productCount} isLowered={props.isBadgeLowered} />}
      >
        {exceptionCount > 0 && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="rfid-sold-epc-exceptions"
            hitSlop={12}
            onPress={props.onExceptionPress}
            style={orderPageStyles.rfidExceptionButton}
          >
            <RfidExceptionIcon size={18} />
          </Pressable>
        )}
      </OrderTab>
      <OrderTab {...tab} type="more" onLayout={measure('more')} />
      {accessory && <View style={orderPageStyles.tabAccessory}>{accessory}</View>}
      {hasBand && (
        <View
          style={[
            orderPageStyles.tabIndicator,
            orderType === 'stock-in-order'
              ? orderPageStyles.stockInMoreTabIndicator
              : productEntry?.selectedProductHeaderBackgroundColor && {
                  backgroundColor: productEntry.selectedProductHeaderBackgroundColor,
                },
          ]}
        />
      )}
      <TabUnderline
        activeTab={activeTab}
        slot={barWidth / (accessory ? 3 : 2)}
        widths={widths}
        isAboveBand={hasBand}
      />
    </View>
  );
}

interface TabProps extends Pick<Props, 'activeTab' | 'onPress'> {
  orderType: OrderType;
  type: OrderPageTab;
  onLayout: (event: LayoutChangeEvent) => void;
  /** At the label's corner. */
  badge?: ReactNode;
  children?: ReactNode;
}

/**
 * `onLayout` sits on the inner content and not on the button, because the underline is to match
 * the icon and label, not the whole slot. The type doubles as the translation key of the label.
 * Stock-in labels stay on one line and shrink to 0.7 of their size at most; others may wrap.
 */
function OrderTab({ type, orderType, activeTab, onPress, onLayout, badge, children }: TabProps) {
  const t = useTranslate();
  const isActive = activeTab === type;
  const isStockIn = orderType === 'stock-in-order';
  return (
    <Pressable
      accessibilityRole="tab"
      accessibilityLabel={t(type)}
      accessibilityState={{ selected: isActive }}
      onPress={() => onPress(type)}
      style={[orderPageStyles.tabButton, type === 'selected' && orderPageStyles.selectedTabButton]}
    >
      <View
        onLayout={onLayout}
        style={[orderPageStyles.tabContent, isStockIn && orderPageStyles.stockInTabContent]}
      >
        <View style={orderPageStyles.tabIcon}>
          <TabIcon type={type} active={isActive} />
        </View>
        <View style={isStockIn && orderPageStyles.stockInTabLabel}>
          <Text
            numberOfLines={isStockIn ? 1 : undefined}
            adjustsFontSizeToFit={isStockIn}
            minimumFontScale={0.7}
            style={[orderPageStyles.tabText, isActive && orderPageStyles.tabTextActive]}
          >
            {t(type)}
          </Text>
          {badge}
        </View>
        {children}
      </View>
    </Pressable>
  );
}

/**
 * The caller leaves it out at a count of 0. The number is written in full, without a cap.
 */
function TabBadge({ count, isLowered }: { count: number; isLowered: boolean }) {
  return (
    <View
      style={[
        orderPageStyles.tabBadge,
        orderPageStyles.tabBadgeOnSelectedTab,
        isLowered && orderPageStyles.tabBadgeLowered,
      ]}
    >
      <Text style={orderPageStyles.tabBadgeText}>{String(count)}</Text>
    </View>
  );
}

interface UnderlineProps {
  activeTab: OrderPageTab;
  /** The width that each tab has. */
  slot: number;
  /** Of what the tabs show. */
  widths: Record<OrderPageTab, number>;
  isAboveBand: boolean;
}

/** Slides from tab to tab, and takes on the width of what it underlines. */
function TabUnderline({ activeTab, slot, widths, isAboveBand }: UnderlineProps) {
  // 0 is under the first tab, 1 under the second, and fractions lie between. It starts at the
  // active tab, so the line doesn't slide in when it first appears.
  const place = useSharedValue(activeTab === 'more' ? 1 : 0);
  useLayoutEffect(() => {
    place.set(withTiming(activeTab === 'more' ? 1 : 0, MOTION));
  }, [place, activeTab]);

  // The track is as wide as the wider label and the bar inside it is scaled. The movement
  // therefore changes transforms alone and needs no new layout per frame.
  const width = Math.max(widths.selected, widths.more);
  const { selected, more } = widths;
  // Centres the track in its slot, then shifts it by whole slots. With slot 180 and width 90 it
  // stands at 45 under the first tab, at 225 under the second and at 135 halfway.
  const trackStyle = useAnimatedStyle(() => ({
    transform: [{ translateX: (slot - width) / 2 + slot * place.get() }],
  }));
  // With contents of 90 and 60 the scale runs from 1 to about 0.67, passing 75 / 90 halfway. `||
  // 1` prevents a division by zero before anything is measured.
  const barStyle = useAnimatedStyle(() => ({
    transform: [{ scaleX: (selected + (more - selected) * place.get()) / (width || 1) }],
  }));
  // Must stay below the hooks, which have to run in every render, measured or not.
  if (slot <= 0 || selected <= 0 || more <= 0) return null;
  return (
    <Animated.View
      pointerEvents="none"
      style={[
        orderPageStyles.tabContentIndicatorTrack,
        !isAboveBand && orderPageStyles.tabContentIndicatorTrackWithoutSpacing,
        { width },
        trackStyle,
      ]}
    >
      <Animated.View style={[orderPageStyles.tabContentIndicator, barStyle]} />
    </Animated.View>
  );
}

interface PanelProps {
  type: OrderPageTab;
  isActive: boolean;
  children: ReactNode;
}

/** What a tab shows. Another tab's stays as it is, out of sight and reach. */
export function OrderTabPanel({ type, isActive, children }: PanelProps) {
  // The children are rendered either way, so typed text and scroll position outlast a change of
  // tab. Hiding takes three parts: the style for the eye, `aria-hidden` for screen readers and
  // `pointerEvents` for touches.
  return (
    <View
      accessibilityLabel={`order-tab-panel-${type}`}
      aria-hidden={!isActive}
      pointerEvents={isActive ? 'auto' : 'none'}
      style={[
        orderPageStyles.tabPanel,
        isActive ? orderPageStyles.tabPanelActive : orderPageStyles.tabPanelHidden,
      ]}
    >
      {children}
    </View>
  );
}
