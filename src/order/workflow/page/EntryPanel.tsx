/*
 * Lays out a row with a button that opens the product selection, a scan button where the order
 * allows it, and an optional accessory. It keeps no state: which buttons appear and how tall they
 * are follows from the order's config and the app's fixed config, and presses go straight to the
 * caller's callbacks. Both buttons get the same height, so the row stays even.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { EntryButtonGradient } from '#/ui/EntryButtonGradient';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { orderPageStyles } from './orderPageStyles';

const BUTTON_HEIGHT = 50;
const SPACE_AROUND = 25;

interface Props {
  config: OrderWorkflowConfig;
  onSelect: () => void;
  /** The finger is down: the scanner can be loaded already. */
  onBeforeScan: () => void;
  onScan: () => void;
  /** A further control of the order type. */
  accessory?: ReactNode;
}

/** Where products come into an order. */
export function EntryPanel({ config, onSelect, onBeforeScan, onScan, accessory }: Props) {
  const t = useTranslate();
  const { boolValueForNestedKeyPath } = useAppFixedConfig();
  const { orderType, productEntry } = config;
  // Return orders and pre-orders can scan whatever the app's config says; other order types need
  // the barcode setting.
  const canScan =
    orderType === 'return-order' ||
    orderType === 'pre-order' ||
    boolValueForNestedKeyPath('config.barcode', '1');
  // The order type's own height counts only beside an accessory. With 64 configured and an
  // accessory, the buttons are 64 and the row 64 + 25 = 89 high; without an accessory they stay at
  // 50 and the row at 75.
  const height = accessory ? (productEntry?.entryButtonHeight ?? BUTTON_HEIGHT) : BUTTON_HEIGHT;
  return (
    <View style={[orderPageStyles.entryRow, { height: height + SPACE_AROUND }]}>
      <EntryButton height={height} text={t(selectionLabelKey(config))} onPress={onSelect} />
      {canScan && (
        <EntryButton height={height} text={t('scan_barcode')} onPressIn={onBeforeScan} onPress={onScan} />
      )}
      {accessory}
    </View>
  );
}

/** What the button that opens the product selection is called. */
export function selectionLabelKey({ productEntry }: OrderWorkflowConfig): string {
  // A translation key, not finished text: the panel passes it through t().
  return productEntry?.selectionLabelKey ?? 'Select product';
}

interface ButtonProps {
  height: number;
  text: string;
  onPressIn?: () => void;
  onPress: () => void;
}

function EntryButton({ height, text, onPressIn, onPress }: ButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={text}
      onPressIn={onPressIn}
      onPress={onPress}
      style={({ pressed }) => [orderPageStyles.entryButton, { height }, pressed && orderPageStyles.pressed]}
    >
      <EntryButtonGradient />
      <Text
        numberOfLines={1}
        adjustsFontSizeToFit={true}
        minimumFontScale={0.7}
        style={orderPageStyles.entryButtonText}
      >
        {text}
      </Text>
    </Pressable>
  );
}
