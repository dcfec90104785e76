import type { ReactNode } from 'react';
import {
  Dimensions,
  type GestureResponderEvent,
  StatusBar,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { initialWindowMetrics, useSafeAreaInsets } from 'react-native-safe-area-context';
import { BackArrowIcon } from '../icons/BackArrowIcon';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';

/** The bar below the status bar. */
export const ANDROID_HEADER_HEIGHT = 44;
export const HEADER_ACTION_HEIGHT = 44;
export const HEADER_HORIZONTAL_PADDING = 15;

/** While the safe-area layer has not measured the status bar yet. */
const fallbackTopInset = initialWindowMetrics?.insets.top ?? StatusBar.currentHeight ?? 0;

const TITLE_TOUCH_MARGIN = 12;

interface NavigationHeaderProps {
  left?: ReactNode;
  title?: ReactNode;
  right?: ReactNode;
}

/** The blue bar. The title stays in the middle of the screen whatever the widths of the sides. */
export function AdaptiveNavigationHeader({ left, title, right }: NavigationHeaderProps) {
  const top = useSafeAreaInsets().top || fallbackTopInset;
  return (
    <View style={[styles.bar, { height: top + ANDROID_HEADER_HEIGHT, paddingTop: top }]}>
      <View style={styles.left}>{left}</View>
      <View style={[styles.title, { top }]} pointerEvents="box-none">
        {title}
      </View>
      <View style={styles.right}>{right}</View>
    </View>
  );
}

interface BackButtonProps {
  onPress?: (event: GestureResponderEvent) => void;
  /** A label after the arrow. */
  children?: ReactNode;
}

/** A wide touch area at the bar's left. */
export function CustomBackButton({ onPress, children }: BackButtonProps) {
  return (
    <BackButton onPress={onPress} style={styles.wideBackButton}>
      {children}
    </BackButton>
  );
}

interface AdaptiveBackButtonProps extends BackButtonProps {
  maxWidth?: number;
  style?: StyleProp<ViewStyle>;
}

/** For bars whose left part must stay narrow. */
export function AdaptiveBackButton({ onPress, children, maxWidth, style }: AdaptiveBackButtonProps) {
  return (
    <BackButton onPress={onPress} style={[styles.narrowBackButton, { maxWidth }, style]}>
      {children}
    </BackButton>
  );
}

interface HeaderCenterPartProps {
  label: string;
  onPress?: (event: GestureResponderEvent) => void;
}

export function HeaderCenterPart({ label, onPress }: HeaderCenterPartProps) {
  const text = <Text style={[styles.titleText, { fontSize: titleSize(label) }]}>{label}</Text>;
  // A title that does nothing must not take presses from the buttons that it reaches over.
  if (!onPress) {
    return (
      <View accessibilityRole="header" pointerEvents="none">
        {text}
      </View>
    );
  }
  return (
    <Pressable
      accessibilityRole="button"
      hitSlop={TITLE_TOUCH_MARGIN}
      onPress={onPress}
      style={({ pressed }) => pressed && styles.pressed}
    >
      {text}
    </Pressable>
  );
}

type HeaderPart = ReactNode | (() => ReactNode);

interface ScreenNavigationHeaderProps {
  headerShown?: boolean;
  title?: string;
  /** Absent gives the back button or the title; an empty value gives nothing. */
  headerLeft?: HeaderPart;
  headerTitle?: HeaderPart;
  headerRight?: HeaderPart;
  onBack?: () => void;
}

/** The bar of a route's header options. */
export function ScreenNavigationHeader({
  headerShown = true,
  title,
  headerLeft,
  headerTitle,
  headerRight,
  onBack,
}: ScreenNavigationHeaderProps) {
  if (!headerShown) return null;
  return (
    <AdaptiveNavigationHeader
      left={headerLeft === undefined ? onBack && <CustomBackButton onPress={onBack} /> : drawn(headerLeft)}
      title={
        headerTitle === undefined ? title ? <HeaderCenterPart label={title} /> : null : drawn(headerTitle)
      }
      right={drawn(headerRight)}
    />
  );
}

function drawn(part: HeaderPart): ReactNode {
  return typeof part === 'function' ? part() : part;
}

interface BackButtonFrameProps extends BackButtonProps {
  style: StyleProp<ViewStyle>;
}

function BackButton({ onPress, children, style }: BackButtonFrameProps) {
  const t = useTranslate();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('Back')}
      // At the stack's bottom a second press would ask the host once more, which may close the page below.
      pauses={true}
      onPress={onPress}
      style={({ pressed }) => [styles.backButton, style, pressed && styles.pressed]}
    >
      <BackArrowIcon />
      {children ? <View style={styles.label}>{labelElement(children)}</View> : null}
    </Pressable>
  );
}

function labelElement(label: ReactNode): ReactNode {
  if (typeof label !== 'string') return label;
  return (
    <Text numberOfLines={1} style={styles.labelText}>
      {label}
    </Text>
  );
}

function titleSize(label: string): number {
  if (label.length > 15) return 13;
  return label.length > 7 ? 15 : 17;
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    backgroundColor: normalColors.themePrimary,
  },
  left: { flexShrink: 1, minWidth: 0, justifyContent: 'center' },
  title: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    alignItems: 'center',
    justifyContent: 'center',
  },
  titleText: { color: normalColors.white, textAlign: 'center' },
  right: {
    flexShrink: 1,
    height: HEADER_ACTION_HEIGHT,
    justifyContent: 'center',
    paddingRight: HEADER_HORIZONTAL_PADDING,
  },
  backButton: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-start',
    height: HEADER_ACTION_HEIGHT,
    paddingLeft: HEADER_HORIZONTAL_PADDING,
  },
  wideBackButton: { minWidth: Dimensions.get('window').width * 0.2 },
  narrowBackButton: { minWidth: HEADER_ACTION_HEIGHT },
  label: { flexShrink: 1, marginLeft: 6 },
  labelText: { color: normalColors.white, fontSize: 17 },
  pressed: { opacity: 0.75 },
});
