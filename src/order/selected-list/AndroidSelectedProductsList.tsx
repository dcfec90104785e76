/*
 * Keeps a host-drawn list in step with the order model and carries its events back to the owner. A
 * render derives actions, settings and footer rows; a layout effect then hands them to the feed
 * and sends the transaction it returns. Events from the host name a row by key, and the same feed
 * turns that key into the target for the owner's actions. Header, footer and product footers stay
 * React children: their measured heights return as props of the host list or as part of the next
 * footer rows, so a footer that grows leads to another update.
 */
import { memo, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { missingPicture } from '#/assets/appPictures';
import { useAppFixedConfigLoaded } from '#/config/AppFixedConfigProvider';
import { ImageViewer } from '#/ui/image/ImageViewer';
import { useTranslate } from '#/ui/language/useTranslate';
import { countTap } from '#/ui/quickTaps';
import { trimmedText } from '#/utils/textOf';
import { tellItemAction, tellScroll, tellTouch } from './nativeListEvents';
import { createNativeListFeed } from './nativeListFeed';
import { type NativeListActions, nativeProductKey } from './nativeListRows';
import { hasOwnPage, nativeListSettings } from './nativeListSettings';
import { findHostList, hostListCommands, type NativeListTouchEvent } from './nativeListView';
import type { RenderProductFooter } from './SelectedListRow';
import type { SelectedProductsListProps } from './SelectedProductsListProps';
import { holdsProduct } from './selectedListItems';
import { type SelectedProductsActions, useStableActions } from './selectedProductsActions';
import type { OrderSelectedProductGroup, OrderSelectedProductsModel } from './selectedProductsModel';
import { orderSelectedProductsStyles } from './selectedProductsStyles';
import { useOrderSelectedProductImages } from './useOrderSelectedProductImages';

/**
 * The lines of an order, drawn by the host. It is sent only what changes; folding, swiping and the place in the list
 * are its own affair.
 */
export const AndroidSelectedProductsList = memo(function AndroidSelectedProductsList(
  props: SelectedProductsListProps,
) {
  const { renderProductFooter, onNativeSwipeCloserReady } = props;
  const t = useTranslate();
  // Looked up once, through the state initializer, so the component type keeps its identity.
  // Another type on a later render would make React unmount the list and build it again.
  const [HostList] = useState(findHostList);
  // One feed for as long as the component is mounted: the updates and the lookup of a pressed key
  // must go through the same instance.
  const [feed] = useState(createNativeListFeed);
  const view = useRef<View>(null);
  // The last touch start, waiting for the item action it may lead to. A ref is enough, as nothing
  // drawn depends on it.
  const latestTouch = useRef<NativeListTouchEvent>(undefined);
  // Undefined until the first layout, which differs from a measured height of 0: focusing on a
  // full page waits for the former and accepts the latter.
  const [headerHeight, setHeaderHeight] = useState<number>();
  const [footerHeight, setFooterHeight] = useState(0);
  // Heights by footer key. A footer that has not been laid out yet goes to the feed with a height
  // of 0 and gets its real one in the update after its layout.
  const [productFooterHeights, setProductFooterHeights] = useState<Readonly<Record<string, number>>>({});
  const [isPlaceholderOpen, setPlaceholderOpen] = useState(false);

  const model = useOrderSelectedProductImages(props.model);
  const owner = useStableActions(props);
  const actions = nativeActions(owner, props.allowColorGroupToggle);
  // As text the settings compare by value among the effect's dependencies, so an equal object
  // built anew doesn't count as a change.
  const settings = JSON.stringify(nativeListSettings(props, model, t));
  const footers = productFooters(model, renderProductFooter);
  const footerRows = footers.map(({ key, groupKey }) => ({
    key,
    groupKey,
    contentHeight: productFooterHeights[key] ?? 0,
  }));
  // The addresses of pictures depend on it.
  const isConfigLoaded = useAppFixedConfigLoaded();
  // Must stay above the focusing effect: React runs the layout effects of a component in their
  // order, so the host has received the rows before it is asked to focus one. A null transaction
  // means there is nothing to send. The loaded flag isn't read inside; it is a dependency just to
  // run the feed again.
  useLayoutEffect(() => {
    if (!view.current) return;
    const transaction = feed.next(model, actions, footerRows, settings);
    if (transaction !== null) hostListCommands.applyUpdate(view.current, transaction);
  }, [feed, model, actions, footerRows, settings, isConfigLoaded]);

  const fullPage = hasOwnPage(props);
  const focused = focusedGroupKey(model, props.focusProductId);
  // Above rows of a page the header must have its height first.
  const canFocus = !fullPage || headerHeight !== undefined;
  // Runs when the focused key changes, not with each new model, so an edit of the order doesn't
  // pull the list back to that product. A product that joins the order later turns the key from
  // undefined into a value and is focused then.
  useLayoutEffect(() => {
    if (view.current && focused !== undefined && canFocus)
      hostListCommands.focusRow(view.current, nativeProductKey(focused));
  }, [focused, fullPage, canFocus]);

  useEffect(() => {
    if (!onNativeSwipeCloserReady) return;
    // The closer reads the ref when it is called, so a call without a mounted view does nothing.
    // The cleanup hands over null, which tells the owner to drop the closer.
    onNativeSwipeCloserReady(() => {
      if (view.current) hostListCommands.closeSwipeActions(view.current);
    });
    return () => onNativeSwipeCloserReady(null);
  }, [onNativeSwipeCloserReady]);

  // An embedded list without product footers gets no children at all, and both heights are then
  // sent as 0 whatever was measured before.
  const hasChildren = fullPage || footers.length > 0;
  return (
    <>
      <HostList
        ref={view}
        testID="order-selected-products-native"
        style={orderSelectedProductsStyles.list}
        headerHeight={hasChildren ? (headerHeight ?? 0) : 0}
        footerHeight={hasChildren ? footerHeight : 0}
        onItemAction={({ nativeEvent: { key, action } }) => {
          // Taken and cleared at once, so one touch start vouches for one action at most. An
          // action without a touch start before it passes undefined to the tap count, and a
          // refused tap goes no further.
          const touch = latestTouch.current;
          latestTouch.current = undefined;
          if (!countTap(`${action} ${key}`, touch && { nativeEvent: touch })) return;
          tellItemAction(action, feed.targetOf(key), owner, () => setPlaceholderOpen(true));
        }}
        onListScroll={event => tellScroll(event, props)}
        onListTouch={event => {
          // Other phases leave the stored start alone but are still reported to the owner.
          if (event.nativeEvent.phase === 'start') latestTouch.current = event.nativeEvent;
          tellTouch(event, props);
        }}
      >
        {hasChildren && (
          <>
            <PlacedByHost testID="order-selected-products-native-header" onHeightChange={setHeaderHeight}>
              {props.listHeaderComponent}
            </PlacedByHost>
            <PlacedByHost testID="order-selected-products-native-footer" onHeightChange={setFooterHeight}>
              {props.listFooterComponent}
            </PlacedByHost>
            {footers.map(({ key, group, content }) => (
              <PlacedByHost
                key={key}
                nativeID={key}
                testID={`order-selected-products-native-product-footer-${group.key}`}
                onHeightChange={height =>
                  setProductFooterHeights(heights =>
                    heights[key] === height ? heights : { ...heights, [key]: height },
                  )
                }
              >
                {content}
              </PlacedByHost>
            ))}
          </>
        )}
      </HostList>
      <ImageViewer
        visible={isPlaceholderOpen}
        images={[missingPicture]}
        showPageIndicator={false}
        onClose={() => setPlaceholderOpen(false)}
      />
    </>
  );
});

interface PlacedByHostProps {
  nativeID?: string;
  testID: string;
  onHeightChange: (height: number) => void;
  children: ReactNode;
}

/** The app lays it out; the host moves it to its place among the rows. */
function PlacedByHost({ onHeightChange, ...props }: PlacedByHostProps) {
  // The wrapper must remain a real native view, hence collapsable is false: React Native may
  // flatten a plain layout view on Android, and the host would have nothing to move.
  return (
    <View
      {...props}
      collapsable={false}
      onLayout={({ nativeEvent }) => onHeightChange(nativeEvent.layout.height)}
      style={styles.placedByHost}
    />
  );
}

/**
 * The host learns which actions have a handler, not the handlers themselves. Folding of colours
 * needs none, so it follows the flag alone, and an undefined flag counts as allowed.
 */
function nativeActions(owner: SelectedProductsActions, allowColorGroupToggle = true): NativeListActions {
  return {
    productPress: owner.onProductHeaderPress !== undefined,
    productItemPress: owner.onProductItemPress !== undefined,
    productDelete: owner.onProductDelete !== undefined,
    returnChange: owner.onProductReturnAvailabilityChange !== undefined,
    colorPress: owner.onColorGroupPress !== undefined,
    colorDelete: owner.onColorDelete !== undefined,
    colorToggle: allowColorGroupToggle,
    skuPress: owner.onSkuPress !== undefined,
    skuDelete: owner.onSkuDelete !== undefined,
    preview: owner.onPreview !== undefined,
  };
}

interface NativeProductFooter {
  key: string;
  groupKey: string;
  group: OrderSelectedProductGroup;
  content: ReactNode;
}

function productFooters(
  { groups }: OrderSelectedProductsModel,
  render: RenderProductFooter | undefined,
): NativeProductFooter[] {
  if (!render) return [];
  return groups.flatMap(group => {
    const content = render(group);
    // A renderer declines a footer with null, undefined or false, and the group then adds no
    // entry. Other values, even an empty string, make a footer.
    if (content == null || content === false) return [];
    // The tag in the key tells footers from other rows: group "a" gives ["productFooter","a"] as
    // text. The group's own row key goes along so that the footer can be tied to its product.
    const key = JSON.stringify(['productFooter', group.key]);
    return [{ key, groupKey: nativeProductKey(group.key), group, content }];
  });
}

function focusedGroupKey(
  { groups }: OrderSelectedProductsModel,
  productId: SelectedProductsListProps['focusProductId'],
): string | undefined {
  // An id without text means no focus. Otherwise the first group holding the product wins, and an
  // id found in no group also gives undefined.
  const wanted = trimmedText(productId);
  return wanted === '' ? undefined : groups.find(group => holdsProduct(group, wanted))?.key;
}

/**
 * Out of the normal flow, so one child's height doesn't shift the next. Left and right at 0 give
 * the full width, at which the reported height is measured.
 */
const styles = StyleSheet.create({
  placedByHost: { position: 'absolute', top: 0, left: 0, right: 0 },
});
