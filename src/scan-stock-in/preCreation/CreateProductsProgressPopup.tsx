/*
 * Shows how far the creation of products has come and which of them failed. The outer component
 * keeps `visible` and `onClose` for the popup's frame and passes everything else to `Progress`,
 * which draws title, hint, bar, count and failures. The counts come in as props; the only thing
 * kept here is the animated filling of `Bar`.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useTranslate } from '#/ui/language/useTranslate';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { clamp } from '#/utils/clamp';
import { PRE_CREATION_POPUP_WIDTH } from './ConfigMismatchPopup';
import type { FailedProduct } from './preCreationProgress';

/**
 * Adds what the frame needs to what `Progress` draws; a new field in `ProgressProps` reaches
 * `Progress` without a change to the outer component.
 */
interface Props extends ProgressProps {
  visible: boolean;
  /** The back button puts it away; the work goes on. */
  onClose: () => void;
}

interface ProgressProps {
  title: string;
  /**
   * Governs the bar and the count only; failures are listed even when it is false.
   */
  showProgress: boolean;
  /**
   * Printed as it comes, even if it exceeds the total; only the bar's ratio is clamped.
   */
  createdCount: number;
  totalCount: number;
  failedTasks: readonly FailedProduct[];
}

export function CreateProductsProgressPopup({ visible, onClose, ...progress }: Props) {
  return (
    <AutoHeightCustomPopup
      visible={visible}
      onClose={onClose}
      position="center"
      center={true}
      width={PRE_CREATION_POPUP_WIDTH}
      overlayOpacity={0.72}
      maskClosable={false}
    >
      <Progress {...progress} />
    </AutoHeightCustomPopup>
  );
}

/**
 * With a total of 0 the ratio is set to 0, as 0 / 0 would give NaN and no valid width. 2 of 5
 * gives 0.4, and 6 of 5 is held at 1. Failures are joined into one text, such as "S1 (Taken)、S2
 * (Too long)".
 */
function Progress({ title, showProgress, createdCount, totalCount, failedTasks }: ProgressProps) {
  const t = useTranslate();
  return (
    <View style={styles.content}>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.hint}>{t('instock_create_progress_hint')}</Text>
      {showProgress && (
        <>
          <Bar ratio={totalCount > 0 ? clamp(createdCount / totalCount, 0, 1) : 0} />
          <Text style={styles.count}>
            {`${t('instock_create_progress_created')} `}
            <Text style={styles.highlighted}>{createdCount}</Text>
            {` / ${totalCount}`}
          </Text>
        </>
      )}
      {failedTasks.length > 0 && (
        <Text style={styles.failed}>
          {t('instock_create_progress_failed')}
          <Text style={styles.failedNames}>
            {failedTasks.map(({ product_no, error }) => `${product_no} (${error})`).join('、')}
          </Text>
        </Text>
      )}
    </View>
  );
}

/** Lives as long as the popup shows: each time it fills from nothing. */
function Bar({ ratio }: { ratio: number }) {
  // A shared value, so the frames of the animation don't render the component again.
  const filled = useSharedValue(0);
  // Runs on mount and whenever the ratio changes. A new ratio starts from where the bar stands:
  // after 2 of 5, a third product moves it from 0.4 to 0.6.
  useEffect(() => {
    filled.set(withTiming(ratio, { duration: 280 }));
  }, [filled, ratio]);
  // A share of the track's width: 0.4 becomes "40%".
  const width = useAnimatedStyle(() => ({ width: `${filled.get() * 100}%` }));
  return (
    <View style={styles.bar}>
      <Animated.View style={[styles.fill, width]} />
    </View>
  );
}

/**
 * `minHeight` keeps the popup from shrinking much when bar and count are left out.
 */
const styles = StyleSheet.create({
  content: { minHeight: 150, alignItems: 'center', justifyContent: 'center', gap: 10, padding: 20 },
  title: { fontSize: 17, fontWeight: 'bold', textAlign: 'center', color: normalColors.emphasis },
  hint: { fontSize: 14, textAlign: 'center', color: normalColors.grayText },
  bar: {
    alignSelf: 'stretch',
    height: 6,
    marginTop: 8,
    borderRadius: 3,
    overflow: 'hidden',
    backgroundColor: normalColors.pageBg,
  },
  fill: { height: 6, borderRadius: 3, backgroundColor: normalColors.themePrimary },
  count: { fontSize: 15, color: normalColors.emphasis },
  highlighted: { color: normalColors.themePrimary },
  failed: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: normalColors.grayText },
  failedNames: { color: normalColors.danger },
});
