import type { ColorSizeGroupChange } from './colorSizeCommands';
import type { ColorSizeChangeSet } from './colorSizeOptions';
import type { ColorSizeGroup } from './colorSizeQueries';
import type { ColorSizeActionPermissions } from './colorSizeRights';
import type { ColorSizeKind, ColorSizeOption } from './productTypes';

export interface ColorSizeBindingOptions {
  allowUnbind?: boolean;
  includeInvalid?: boolean;
  showBoundTag?: boolean;
}

export interface ColorSizePickerResult {
  colors: ColorSizeOption[];
  sizes: ColorSizeOption[];
  /** Absent without the ids that were there before. */
  changeSet?: ColorSizeChangeSet;
}

export interface ColorSizePickerSheetProps {
  visible: boolean;
  kinds?: readonly ColorSizeKind[];
  initialKind?: ColorSizeKind;
  mode?: 'bind-product' | 'select' | 'manage';
  title?: string;
  colorItems?: readonly ColorSizeOption[];
  sizeItems?: readonly ColorSizeOption[];
  colorGroups?: readonly ColorSizeGroup[];
  sizeGroups?: readonly ColorSizeGroup[];
  selectedColorIds?: readonly string[];
  selectedSizeIds?: readonly string[];
  originalColorIds?: readonly string[];
  originalSizeIds?: readonly string[];
  boundColorIds?: readonly string[];
  boundSizeIds?: readonly string[];
  lockedColorIds?: readonly string[];
  lockedSizeIds?: readonly string[];
  bindingOptions?: ColorSizeBindingOptions;
  permissions?: Record<ColorSizeKind, ColorSizeActionPermissions>;
  initialLoading?: boolean;
  loading?: boolean;
  loadingKinds?: readonly ColorSizeKind[];
  closeDuration?: number;
  onConfirm?: (result: ColorSizePickerResult) => unknown;
  onRequestClose: () => void;
  onOpenAnimationEnd?: () => void;
  onKindRequest?: (kind: ColorSizeKind) => unknown;
  onCreatePress?: (
    kind: ColorSizeKind,
    text: string,
  ) => ColorSizeOption | undefined | Promise<ColorSizeOption | undefined>;
  onEditOption?: (kind: ColorSizeKind, id: string) => void;
  onDeleteOption?: (kind: ColorSizeKind, id: string) => void;
  onManageGroupsSave?: (
    kind: ColorSizeKind,
    groups: readonly { name: string }[],
    changes: readonly ColorSizeGroupChange[],
  ) => unknown;
  onManageGroupDelete?: (kind: ColorSizeKind, name: string) => unknown;
  onMoveSelectedToGroup?: (kind: ColorSizeKind, groupName: string, ids: readonly string[]) => unknown;
  onReorderSizeOptions?: (all: readonly ColorSizeOption[], changed: readonly ColorSizeOption[]) => unknown;
  onManageGroupsValidationError?: (message: string) => void;
}

export function ColorSizePickerSheet(_props: ColorSizePickerSheetProps) {
  return null;
}
