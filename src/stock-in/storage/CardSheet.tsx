import type { ReactNode } from 'react';
import { StatusBar, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Pressable } from '#/ui/Pressable';
import { usePortalContent } from '#/ui/portal/usePortalContent';
import { useBackButton } from '#/ui/useBackButton';

interface Props {
  visible: boolean;
  children: ReactNode;
  /** By the back button, or a tap above the card. The owner hides it. */
  onClose: () => void;
  /** Between the screen's top and the card; the status bar's height if absent. */
  topOffset?: number;
  maskColor?: string;
  statusBarMaskColor?: string;
  panelStyle?: StyleProp<ViewStyle>;
}

/** The card stands in front of the header, which takes the safe area's inset from what lies below it. */
const STATUS_BAR = StatusBar.currentHeight ?? 0;

/** A card down to the screen's bottom over everything, there at once. */
export function CardSheet({
  visible,
  children,
  onClose,
  topOffset = STATUS_BAR,
  maskColor = 'rgba(0, 0, 0, 0.45)',
  statusBarMaskColor = '#73000000',
  panelStyle,
}: Props) {
  useBackButton(visible, onClose);
  usePortalContent(
    'card-sheet',
    visible && (
      <View pointerEvents="box-none" style={StyleSheet.absoluteFill}>
        <StatusBar translucent={true} backgroundColor={statusBarMaskColor} barStyle="light-content" />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="关闭"
          onPress={onClose}
          style={[StyleSheet.absoluteFill, { backgroundColor: maskColor }]}
        />
        <View accessibilityViewIsModal={true} style={[styles.panel, { top: topOffset }, panelStyle]}>
          {children}
        </View>
      </View>
    ),
  );
  return null;
}

/** Leaves a strip of the page in view. */
export function StorageCardSheet(props: Omit<Props, 'topOffset'>) {
  return <CardSheet {...props} topOffset={STATUS_BAR + 83} />;
}

const styles = StyleSheet.create({ panel: { position: 'absolute', left: 0, right: 0, bottom: 0 } });
