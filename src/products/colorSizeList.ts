import { collators } from '#/utils/collators';
import { isColorSizeOptionInvalid } from './colorSizeOptions';
import { comparedName, isNoGroup } from './groupRows';
import type { ColorSizeOption } from './productTypes';

/** In place of a group's name: the ticked options. */
export const COLOR_SIZE_SELECTED_GROUP_KEY = '__color_size_selected__';

export interface ColorSizeBindingOptions {
  /** For the caller. */
  allowUnbind?: boolean;
  /** Deleted options are in the list and can be had back. */
  includeInvalid?: boolean;
  showBoundTag?: boolean;
}

export interface ColorSizeListItem {
  id: string;
  name: string;
  code: string;
  selected: boolean;
  /** Its tick can't be changed. */
  locked: boolean;
  invalid: boolean;
  bound: boolean;
  removable: boolean;
  restorable: boolean;
}

interface ListState {
  selectedIds: readonly string[];
  lockedIds: readonly string[];
  boundIds: readonly string[];
  bindingOptions: ColorSizeBindingOptions;
  canDelete: boolean;
  canRestore: boolean;
}

export function colorSizeListItems(
  options: readonly ColorSizeOption[],
  { bindingOptions, canDelete, canRestore, ...ids }: ListState,
): ColorSizeListItem[] {
  const selected = new Set(ids.selectedIds);
  const locked = new Set(ids.lockedIds);
  const bound = new Set(ids.boundIds);
  return options.map(option => {
    const { id, name, code = '' } = option;
    const invalid = isColorSizeOptionInvalid(option);
    return {
      id,
      name,
      code,
      selected: selected.has(id),
      locked: locked.has(id) || option.canUnselect === false,
      invalid,
      bound: bindingOptions.showBoundTag === true && (bound.has(id) || option.productBound === true),
      removable: canDelete && !invalid,
      restorable: canRestore && bindingOptions.includeInvalid === true && invalid,
    };
  });
}

export function withToggled(selectedIds: readonly string[], id: string): string[] {
  return selectedIds.includes(id) ? selectedIds.filter(other => other !== id) : [...selectedIds, id];
}

export interface SelectAll {
  isTicked: boolean;
  /** Nothing that is shown can be changed. */
  isLocked: boolean;
  /** What is ticked after a press. What isn't shown stays as it is. */
  next: string[];
}

export function selectAll(rows: readonly ColorSizeListItem[], selectedIds: readonly string[]): SelectAll {
  const free = rows.filter(({ locked }) => !locked);
  const counted = free.length > 0 ? free : rows;
  const isTicked = counted.length > 0 && counted.every(({ selected }) => selected);
  const freeIds = new Set(free.map(({ id }) => id));
  const others = selectedIds.filter(id => !freeIds.has(id));
  return {
    isTicked,
    isLocked: free.length === 0,
    next: isTicked ? others : [...new Set([...selectedIds, ...freeIds])],
  };
}

interface Filter {
  searchText: string;
  groupName: string;
  /** For the group of the ticked. */
  chosenIds: readonly string[];
  /** The translated name of the group of those without one. */
  unclassified: string;
}

export function filterColorSizeOptions(
  options: readonly ColorSizeOption[],
  { searchText, groupName, chosenIds, unclassified }: Filter,
): ColorSizeOption[] {
  const wanted = comparedName(searchText);
  const group = groupName.trim();
  const chosen = new Set(chosenIds);
  const isInGroup = (option: ColorSizeOption) => {
    if (group === '') return true;
    if (group === COLOR_SIZE_SELECTED_GROUP_KEY) return chosen.has(option.id);
    return (option.groupName ?? '').trim() === (isNoGroup(group, unclassified) ? '' : group);
  };
  return options.filter(
    option =>
      isInGroup(option) &&
      (comparedName(option.name).includes(wanted) || comparedName(option.code ?? '').includes(wanted)),
  );
}

/** The option in use that has this name already. */
export function namesakeOf(options: readonly ColorSizeOption[], name: string): ColorSizeOption | undefined {
  const wanted = comparedName(name);
  if (wanted === '') return undefined;
  return options.find(option => comparedName(option.name) === wanted && !isColorSizeOptionInvalid(option));
}

/**
 * The sizes after one has been put elsewhere. They share out the places that they had among all sizes, so that
 * those of other groups keep theirs.
 */
export function reorderedSizes(
  sizes: readonly ColorSizeOption[],
  from: number,
  to: number,
): { all: ColorSizeOption[]; changed: ColorSizeOption[] } {
  const places = sizes.map(({ sort }, at) => sort ?? String(at));
  const areDistinct = new Set(places).size === places.length;
  const moved = [...sizes];
  moved.splice(to, 0, ...moved.splice(from, 1));
  const all = moved.map((size, at) => ({ ...size, sort: areDistinct ? places[at] : String(at) }));
  return { all, changed: all.filter(({ id }, at) => !areDistinct || id !== sizes[at]?.id) };
}

/** The groups that the options name. */
export function groupsOf(options: readonly ColorSizeOption[]): { name: string }[] {
  const names = new Set(options.map(({ groupName = '' }) => groupName.trim()).filter(Boolean));
  return [...names].sort(collators.chinese.compare).map(name => ({ name }));
}
