/*
 * Lays out the bar of an order being viewed: back button, title and a row of action icons. The
 * side areas report their layout to `useHeaderTitleWidth`, which supplies the width of the title
 * between them. A press on an icon hands the whole action back to the owner, which decides what
 * happens.
 */
import { StyleSheet, View } from 'react-native';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { OrderViewAction } from '#/order/draft/OrderWorkflowContext';
import { AdaptiveBackButton, AdaptiveNavigationHeader } from '#/ui/header/navigationHeader';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { navigationHeaderStyles } from './navigationHeaderStyles';
import { resolveOrderTitle } from './orderHeaderTexts';
import { useHeaderTitleWidth } from './useHeaderTitleWidth';

interface Props {
  config: OrderWorkflowConfig;
  /**
   * Drawn in this order. The keys serve as React keys, so they must differ from one another.
   */
  actions: readonly OrderViewAction[];
  onBack: () => void;
  onViewAction: (action: OrderViewAction) => void;
}

export function OrderDetailNavigationHeader({ config, actions, onBack, onViewAction }: Props) {
  const t = useTranslate();
  // Both layout callbacks must stay on the views that wrap the sides, as these change size with
  // their content, for example with the number of actions.
  const { titleWidth, onLeftLayout, onRightLayout } = useHeaderTitleWidth();
  return (
    <AdaptiveNavigationHeader
      left={
        <View testID="order-detail-header-back-area" onLayout={onLeftLayout}>
          <AdaptiveBackButton onPress={onBack} />
        </View>
      }
      title={
        <View testID="order-detail-header-title" pointerEvents="none" style={{ width: titleWidth }}>
          <Text
            numberOfLines={1}
            adjustsFontSizeToFit={true}
            minimumFontScale={0.6}
            style={navigationHeaderStyles.title}
          >
            {resolveOrderTitle(config, 'view', t)}
          </Text>
        </View>
      }
      right={
        <View testID="order-detail-header-actions-area" onLayout={onRightLayout}>
          <OrderDetailHeaderActions actions={actions} onActionPress={onViewAction} />
        </View>
      }
    />
  );
}

interface ActionsProps {
  actions: readonly OrderViewAction[];
  onActionPress: (action: OrderViewAction) => void;
}

/**
 * Draws icons without text, so the label is given to screen readers: the translated `labelKey`
 * where there is one, otherwise the plain `label`.
 */
export function OrderDetailHeaderActions({ actions, onActionPress }: ActionsProps) {
  const t = useTranslate();
  return (
    <View style={styles.actions}>
      {actions.map((action, index) => {
        // The icon gets a capitalised name because JSX takes a lowercase tag for a built-in
        // element.
        const { key, labelKey, label, icon: ActionIcon } = action;
        // A single action isn't treated as last and keeps the usual width of 30. Of three, the
        // widths are 30, 30 and 24.
        const isLast = index > 0 && index === actions.length - 1;
        return (
          <Pressable
            key={key}
            accessibilityRole="button"
            accessibilityLabel={labelKey ? t(labelKey) : label}
            hitSlop={10}
            // The others print and share.
            pauses={key !== 'more'}
            onPress={() => onActionPress(action)}
            style={({ pressed }) => [
              styles.action,
              index > 0 && styles.furtherAction,
              isLast && styles.lastAction,
              pressed && styles.pressed,
            ]}
          >
            <ActionIcon width={key === 'wechat' ? 25 : 21} height={21} />
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * Later entries in the style array win, so the 24 of `lastAction` replaces the 30 of `action`.
 * Three actions take 30 + 12 + 30 + 12 + 24 = 108.
 */
const styles = StyleSheet.create({
  actions: { flexDirection: 'row', alignItems: 'center' },
  action: { width: 30, alignItems: 'center', justifyContent: 'center' },
  furtherAction: { marginLeft: 12 },
  lastAction: { width: 24 },
  pressed: { opacity: 0.75 },
});
