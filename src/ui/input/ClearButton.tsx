/*
 * Draws a cross whose touch area reaches 12 points beyond it, and leaves the emptying itself to
 * the owner's `onPress`.
 */
import { CloseIcon } from '../icons/CloseIcon';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';

interface Props {
  /**
   * What a screen reader says, in place of the translated 'Clear'.
   */
  label?: string;
  onPress: () => void;
  onPressIn?: () => void;
  size?: number;
}

/** Empties the field that it stands in. */
export function ClearButton({ label, onPress, onPressIn, size = 18 }: Props) {
  const t = useTranslate();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label ?? t('Clear')}
      hitSlop={12}
      onPressIn={onPressIn}
      onPress={onPress}
    >
      <CloseIcon width={size} height={size} />
    </Pressable>
  );
}
