/*
 * Translates what the native list view reports into the callbacks of the list's owner. A press or
 * deletion comes with a target already looked up from its row key, and the target's type decides
 * which callbacks are possible. Scrolls and touches are rebuilt in React Native's event shapes, so
 * the owner's handlers read the same fields as with a JavaScript list. Nothing is stored between
 * calls.
 */
import type {
  GestureResponderEvent,
  NativeScrollEvent,
  NativeSyntheticEvent,
  NativeTouchEvent,
} from 'react-native';
import type { NativeListTarget } from './nativeListRows';
import type {
  NativeListItemActionEvent,
  NativeListScrollEvent,
  NativeListTouchEvent,
} from './nativeListView';
import { colorGroupPressPayload, productHeaderPressPayload } from './pressPayloads';
import type { SelectedProductsListProps } from './SelectedProductsListProps';
import type { SelectedProductsActions } from './selectedProductsActions';

/** What the host's list reports, told as the app's own list tells it. */

type Scrolling = Pick<SelectedProductsListProps, 'onScroll' | 'onScrollBeginDrag' | 'onScrollEndDrag'>;
type Touching = Pick<
  SelectedProductsListProps,
  'onTouchStart' | 'onTouchMove' | 'onTouchEnd' | 'onTouchCancel'
>;

export function tellItemAction(
  action: NativeListItemActionEvent['action'],
  target: NativeListTarget | undefined,
  owner: SelectedProductsActions,
  showPlaceholder: () => void,
): void {
  // An undefined target matches no case, so an action on a row that has gone is dropped silently.
  switch (target?.type) {
    case 'product': {
      // A return change flips '1' to '2' and any other set value to '1'; a group without
      // availability reports nothing.
      const { group } = target;
      if (action === 'productPress') owner.onProductHeaderPress?.(productHeaderPressPayload(group));
      else if (action === 'productItemPress') owner.onProductItemPress?.(productHeaderPressPayload(group));
      else if (action === 'productDelete') owner.onProductDelete?.(productHeaderPressPayload(group));
      else if (action === 'returnChange' && group.returnAvailability)
        owner.onProductReturnAvailabilityChange?.(group, group.returnAvailability === '1' ? '2' : '1');
      break;
    }
    case 'color': {
      const { productNo, productName } = target.group;
      // A function, so that the payload is built just for the action that has a listener: the
      // optional call skips its argument when the callback is absent.
      const payload = () => colorGroupPressPayload(productNo, productName, target.color);
      if (action === 'colorPress') owner.onColorGroupPress?.(payload());
      else if (action === 'colorDelete') owner.onColorDelete?.(payload());
      break;
    }
    case 'sku':
      if (action === 'skuPress') owner.onSkuPress?.(target.line.sourceItem);
      else if (action === 'skuDelete') owner.onSkuDelete?.(target.line.sourceItem);
      break;
    case 'image':
      // Without an onPreview listener the placeholder isn't shown either.
      if (action !== 'preview' || !owner.onPreview) break;
      if (target.url) owner.onPreview([target.url], 0);
      else showPlaceholder();
  }
}

export function tellScroll(event: NativeSyntheticEvent<NativeListScrollEvent>, owner: Scrolling): void {
  const { phase, offset, width, height, contentHeight } = event.nativeEvent;
  // The list reports a vertical offset alone, so x, the insets and the zoom are filled with
  // neutral constants.
  const nativeEvent: NativeScrollEvent = {
    contentOffset: { x: 0, y: offset },
    contentInset: { top: 0, right: 0, bottom: 0, left: 0 },
    contentSize: { width, height: contentHeight },
    layoutMeasurement: { width, height },
    zoomScale: 1,
  };
  const told = { ...event, nativeEvent };
  // Any phase besides 'begin' and 'end' counts as ordinary scrolling.
  if (phase === 'begin') owner.onScrollBeginDrag?.(told);
  else if (phase === 'end') owner.onScrollEndDrag?.(told);
  else owner.onScroll?.(told);
}

export function tellTouch(event: NativeSyntheticEvent<NativeListTouchEvent>, owner: Touching): void {
  const { phase, locationX, locationY, pageX, pageY, timestamp, target } = event.nativeEvent;
  const place = { locationX, locationY, pageX, pageY, timestamp, target };
  // The touch's own lists stay empty, which keeps it from containing itself once it is put into
  // the event's lists below.
  const touch: NativeTouchEvent = { identifier: '0', ...place, changedTouches: [], touches: [] };
  // After an end or a cancel no finger is left in touches, while changedTouches still names the
  // one that was lifted.
  const isDown = phase === 'start' || phase === 'move';
  const nativeEvent = { ...touch, touches: isDown ? [touch] : [], changedTouches: [touch] };
  const told = { ...event, nativeEvent } as unknown as GestureResponderEvent;
  if (phase === 'start') owner.onTouchStart?.(told);
  else if (phase === 'move') owner.onTouchMove?.(told);
  else if (phase === 'end') owner.onTouchEnd?.(told);
  else owner.onTouchCancel?.(told);
}
