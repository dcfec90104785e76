/*
 * Lays out the bar for creating or editing an order, with back button, title and save button. The
 * side areas report their layout to `useHeaderTitleWidth`, and the title gets the resulting width.
 * Where a collapse offset is given and the order isn't a stock-in order, the title is wrapped so
 * that the customer's name can replace it; otherwise it stands alone. The smaller components below
 * draw the single parts and know nothing of the draft.
 */
import { View } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { OrderType } from '#/order/lines/saleInfo';
import { HeaderNextButton } from '#/ui/header/HeaderNextButton';
import { AdaptiveBackButton, AdaptiveNavigationHeader } from '#/ui/header/navigationHeader';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { CustomerNavigationTitle } from './CustomerNavigationTitle';
import { navigationHeaderStyles } from './navigationHeaderStyles';
import {
  resolveOrderBackLabel,
  resolveOrderEditTitle,
  resolveOrderPrimaryActionLabel,
  resolveOrderTitle,
} from './orderHeaderTexts';
import { useHeaderTitleWidth } from './useHeaderTitleWidth';

export interface OrderEditNavigationHeaderProps {
  /** How far the field below the bar has gone up under it. */
  primaryFieldCollapseOffset?: SharedValue<number>;
  /**
   * Only 'edit' takes its title from the draft; any other mode gets the title for creating.
   */
  mode: OrderMode;
  config: OrderWorkflowConfig;
  draft: OrderDraft;
  onBack: () => void;
  onSave: () => void;
  /** Takes no touches, but looks as always. */
  saveDisabled?: boolean;
  /** Keeps its place, so that the title doesn't jump. */
  saveHidden?: boolean;
}

export function OrderEditNavigationHeader({
  primaryFieldCollapseOffset,
  mode,
  config,
  draft,
  onBack,
  onSave,
  saveDisabled = false,
  saveHidden = false,
}: OrderEditNavigationHeaderProps) {
  const t = useTranslate();
  const { titleWidth, onLeftLayout, onRightLayout } = useHeaderTitleWidth();
  // Blocks saving in three ways: the area takes no touches, is hidden from screen readers and
  // passes no `onSave`. Only `saveHidden` also makes it transparent; it still takes part in the
  // layout, so the measured width remains.
  const isBlocked = saveDisabled || saveHidden;
  // Texts, so that the bar isn't drawn again with each change of the order.
  const titleText =
    mode === 'edit' ? resolveOrderEditTitle(config, draft, t) : resolveOrderTitle(config, 'create', t);
  // The id decides whether a customer is chosen. A name without an id is dropped, and the empty
  // text keeps the title in place.
  const customerName = draft.customerId ? draft.customerName : '';
  const title = <OrderEditHeaderTitle orderType={config.orderType} text={titleText} />;
  // Asks whether a shared value was given, not how far it has moved: it is an object, so an offset
  // of 0 still brings in the customer's name.
  const showsCustomer = config.orderType !== 'stock-in-order' && primaryFieldCollapseOffset;

  return (
    <AdaptiveNavigationHeader
      left={
        <View testID="order-edit-header-back-area" onLayout={onLeftLayout}>
          <OrderEditBackButton label={resolveOrderBackLabel(config, t)} onPress={onBack} />
        </View>
      }
      title={
        <View testID="order-edit-header-title" pointerEvents="none" style={{ width: titleWidth }}>
          {showsCustomer ? (
            <CustomerNavigationTitle
              title={title}
              customerName={customerName}
              collapseOffset={primaryFieldCollapseOffset}
              width={titleWidth}
            />
          ) : (
            title
          )}
        </View>
      }
      right={
        <View
          testID="order-header-save-touch-area"
          onLayout={onRightLayout}
          aria-hidden={isBlocked}
          pointerEvents={isBlocked ? 'none' : 'auto'}
          style={{ opacity: saveHidden ? 0 : 1 }}
        >
          <OrderHeaderSaveButton
            label={resolveOrderPrimaryActionLabel(config, t)}
            onPress={isBlocked ? undefined : onSave}
          />
        </View>
      }
    />
  );
}

interface BackButtonProps {
  label?: string;
  onPress: () => void;
}

/**
 * An empty label counts as none, so no empty text is put into the button.
 */
export function OrderEditBackButton({ label, onPress }: BackButtonProps) {
  return (
    <AdaptiveBackButton onPress={onPress}>
      {label ? (
        <Text
          numberOfLines={1}
          adjustsFontSizeToFit={true}
          minimumFontScale={0.7}
          style={navigationHeaderStyles.title}
        >
          {label}
        </Text>
      ) : null}
    </AdaptiveBackButton>
  );
}

interface TitleProps {
  orderType: OrderType;
  text: string;
}

/**
 * Only the title of a return order shrinks to fit, down to 0.7 of its size; others are cut off at
 * one line. Return and sales orders share the tighter line style.
 */
export function OrderEditHeaderTitle({ orderType, text }: TitleProps) {
  const isReturn = orderType === 'return-order';
  return (
    <Text
      numberOfLines={1}
      adjustsFontSizeToFit={isReturn}
      minimumFontScale={isReturn ? 0.7 : undefined}
      style={[
        navigationHeaderStyles.title,
        (isReturn || orderType === 'sales-order') && navigationHeaderStyles.tightLine,
      ]}
    >
      {text}
    </Text>
  );
}

interface SaveButtonProps {
  label: string;
  onPress?: () => void;
}

/**
 * The button is always handed a function. Without `onPress`, as when saving is blocked, a press
 * that still arrives does nothing.
 */
export function OrderHeaderSaveButton({ label, onPress }: SaveButtonProps) {
  return <HeaderNextButton label={label} onPress={() => onPress?.()} />;
}
