/*
 * Draws an order page whose primary field lies over a scrolling list. The collapse hook is fed the
 * list's scroll and touch events and the field's own interaction changes, and gives back one
 * animated style for the field and one for the content.
 */
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { Text } from '#/ui/Text';
import { primaryFieldHeight } from './collapsiblePrimaryField';
import type { OrderPageProps } from './OrderPageSettings';
import { useCollapsiblePrimaryField } from './useCollapsiblePrimaryField';

export function PlainOrderPage(props: OrderPageProps) {
  const { primaryField, draft, mode, onDraftChange } = props;
  // Without a primary field, or in view mode, there is nothing to collapse. The key changes with
  // the order type and the mode, for example from sales-order:view to sales-order:edit.
  const collapse = useCollapsiblePrimaryField({
    enabled: mode !== 'view' && primaryField !== undefined,
    sharedCollapseOffset: props.primaryFieldCollapseOffset,
    resetKey: `${props.config.orderType}:${mode}`,
  });
  return (
    <View style={{ flex: 1, overflow: 'hidden' }}>
      <Animated.View style={[styles.field, collapse.primaryFieldAnimatedStyle]}>
        {primaryField?.render({
          ...props,
          onInteractionChange: collapse.handleInteractionChange,
          // Both handlers come after the spread props and so replace any of the same name; this
          // one does nothing here.
          preserveProductPrices: () => {},
        })}
      </Animated.View>
      <Animated.View style={[{ flex: 1 }, collapse.contentAnimatedStyle]}>
        <ScrollView
          scrollEventThrottle={16}
          onScroll={collapse.handleScroll}
          onScrollBeginDrag={collapse.handleScrollBeginDrag}
          onScrollEndDrag={collapse.handleScrollEndDrag}
          onTouchStart={collapse.handleTouchStart}
          onTouchMove={collapse.handleTouchMove}
          onTouchEnd={collapse.handleTouchEnd}
          onTouchCancel={collapse.handleTouchCancel}
        >
          <Pressable onPress={() => onDraftChange({ remark: `${draft.remark}x` })}>
            <Text>{`remark ${draft.remark}`}</Text>
          </Pressable>
          {Array.from({ length: 60 }, (_, index) => (
            <Text key={String(index)} style={{ height: 30 }}>
              {String(index)}
            </Text>
          ))}
        </ScrollView>
      </Animated.View>
    </View>
  );
}

/**
 * An absolute field takes up no room in the column, so only the content's animated style can bring
 * the list out from under it.
 */
const styles = StyleSheet.create({
  field: { position: 'absolute', top: 0, left: 0, right: 0, height: primaryFieldHeight, zIndex: 1 },
});
