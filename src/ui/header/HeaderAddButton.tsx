import { PlusIcon } from '../icons/PlusIcon';
import { Pressable } from '../Pressable';

interface Props {
  /** What it adds, for screen readers. */
  label: string;
  onPress: () => void;
}

/** The plus at the right of a list's header. */
export function HeaderAddButton({ label, onPress }: Props) {
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={label} hitSlop={10} onPress={onPress}>
      <PlusIcon />
    </Pressable>
  );
}
