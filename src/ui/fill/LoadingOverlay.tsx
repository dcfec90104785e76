/*
 * Draws nothing, a spinner or a tappable failure notice over its parent. visible decides whether
 * anything shows, and the presence of onRefresh swaps the spinner for the notice. No state is kept
 * here, so the spinner returns during a retry only if the owner takes onRefresh away again.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { networkPicture } from '#/assets/appPictures';
import { Pressable } from '../Pressable';
import { normalColors } from '../theme';
import { EmptyFill } from './EmptyFill';

interface Props {
  visible: boolean;
  color?: string;
  backgroundColor?: string;
  /** Given after a failed load: the overlay then offers a tap to retry. */
  onRefresh?: () => void;
  errorText?: string;
}

/** Covers its parent while data loads, or after that failed. */
export function LoadingOverlay({
  visible,
  color = normalColors.themePrimary,
  backgroundColor = 'rgba(255, 255, 255, 1)',
  onRefresh,
  errorText = '网络异常,点击重试',
}: Props) {
  if (!visible) return null;
  if (!onRefresh) {
    return (
      <View style={[styles.layer, { backgroundColor }]}>
        <ActivityIndicator size="large" color={color} />
      </View>
    );
  }
  return (
    <View style={[styles.layer, styles.failed, { backgroundColor }]}>
      <Pressable accessibilityRole="button" onPress={onRefresh}>
        <EmptyFill image={networkPicture} text={errorText} />
      </Pressable>
    </View>
  );
}

/**
 * The zIndex raises the layer above its siblings. The bottom padding shifts the failure notice up
 * from the centre.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, zIndex: 1000, alignItems: 'center', justifyContent: 'center' },
  failed: { height: '100%', paddingBottom: '20%' },
});
