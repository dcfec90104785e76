/*
 * Brings colours and sizes that arrive as bare ids or as records with varying key names into one
 * option shape, and works out what a selection adds to a product and takes from it. Ids are
 * compared as trimmed texts, so the number 2 and the text '2' are the same option. Lists keep the
 * order of their input, and of several entries with one id the first wins.
 */
import { firstTextValue } from '#/order/lines/orderTexts';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import type { ColorSizeKind, ColorSizeOption, ProductOptionChanges } from './productTypes';

/** What the user changed of a product's colours and sizes, and what it comes in now. */
export interface ColorSizeChangeSet extends ProductOptionChanges {
  /**
   * Kept and added ones alike, in the order of the selection.
   */
  currentColorIds: string[];
  currentSizeIds: string[];
  /**
   * This and the next three repeat `colors`, `sizes`, `removeColorIds` and `removeSizeIds`.
   * `buildColorSizeChangeSet` puts the same array under both names, so changing one in place
   * changes the other.
   */
  addColorArr: readonly ColorSizeOption[];
  addSizeArr: readonly ColorSizeOption[];
  removeColorIDArr: readonly string[];
  removeSizeIDArr: readonly string[];
}

/** Reads an option of whatever shape; a text or a number is an id. */
export function normalizeColorSizeOption(value: unknown, kind: ColorSizeKind): ColorSizeOption | null {
  if (typeof value === 'string' || typeof value === 'number') {
    const id = trimmedText(value);
    return id === '' ? null : { id, name: id };
  }
  if (!isRecord(value)) return null;
  const first = (...names: string[]) => firstTextValue(...names.map(name => value[name]));
  // Only the id key of the asked kind is tried: a record with nothing but `size_id` is no colour.
  const id = first('id', 'pid', `${kind}_id`);
  if (id === '') return null;
  // Read ahead of the name, which falls back to it and then to the id: `{ color_id: '7', color_no:
  // 'R' }` is named 'R'.
  const code = first('code', 'autoNumber', `${kind}_no`);
  return {
    id,
    name: first('name', 'show_name', `${kind}_name`) || code || id,
    ...present({
      code,
      groupName: first('groupName', 'group_name'),
      toHide: first('toHide', 'to_hide'),
      sort: first('sort', 'edit_sort'),
      lockVersion: first('lockVersion', 'lock_version'),
      isDefault: first('isDefault', 'is_default', 'is_size_default'),
    }),
    ...flag('selected', value.selected, false),
    ...flag('canUnselect', value.canUnselect ?? value.isCanCancelSelect, true),
    ...flag('productBound', value.productBound ?? value.isProductBound, false),
  };
}

/** Deleted, and to be had back. */
export function isColorSizeOptionInvalid({ toHide }: Pick<ColorSizeOption, 'toHide'>): boolean {
  // An option without the mark counts as in use, just as one with '1' does; any other text, such
  // as '2', makes it invalid.
  const text = trimmedText(toHide);
  return text !== '' && text !== '1';
}

export function idArrFromOptionArr(options: readonly unknown[], kind: ColorSizeKind): string[] {
  return uniqueOptions(options, kind).map(({ id }) => id);
}

/**
 * Entries that can't be read or have no id are skipped. A later entry with a known id doesn't
 * complete the first one, so a bare id ahead of a full record leaves the id as the name.
 */
export function uniqueOptions(options: readonly unknown[], kind: ColorSizeKind): ColorSizeOption[] {
  const byId = new Map<string, ColorSizeOption>();
  for (const entry of options) {
    const option = normalizeColorSizeOption(entry, kind);
    if (option && !byId.has(option.id)) byId.set(option.id, option);
  }
  return [...byId.values()];
}

/**
 * Trimming comes before the set, so that ' 2' and 2 fall together.
 */
export function uniqueIds(ids: readonly unknown[]): string[] {
  return [...new Set(ids.map(trimmedText))].filter(id => id !== '');
}

/**
 * With originals 1 and 2 and a selection of 2 and 3, 3 is added, 1 is removed, and 2 and 3 are
 * current.
 */
export function buildColorSizeChangeSet({
  originalColorIds,
  originalSizeIds,
  selectedColors,
  selectedSizes,
}: {
  originalColorIds: readonly unknown[];
  originalSizeIds: readonly unknown[];
  selectedColors: readonly unknown[];
  selectedSizes: readonly unknown[];
}): ColorSizeChangeSet {
  const colors = changesOf('color', originalColorIds, selectedColors);
  const sizes = changesOf('size', originalSizeIds, selectedSizes);
  return {
    colors: colors.added,
    sizes: sizes.added,
    removeColorIds: colors.removedIds,
    removeSizeIds: sizes.removedIds,
    currentColorIds: colors.currentIds,
    currentSizeIds: sizes.currentIds,
    addColorArr: colors.added,
    addSizeArr: sizes.added,
    removeColorIDArr: colors.removedIds,
    removeSizeIDArr: sizes.removedIds,
  };
}

function changesOf(kind: ColorSizeKind, originalIds: readonly unknown[], selected: readonly unknown[]) {
  const before = uniqueIds(originalIds);
  const current = uniqueOptions(selected, kind);
  const currentIds = current.map(({ id }) => id);
  // An option on both sides is in neither list, even if its name or another member differs now.
  return {
    added: current.filter(({ id }) => !before.includes(id)),
    removedIds: before.filter(id => !currentIds.includes(id)),
    currentIds,
  };
}

/** Without the members that hold an empty text. */
export function present<Texts extends Record<string, string>>(texts: Texts): Partial<Texts> {
  // A missing member lets readers fall back with `??`: `reorderedSizes` takes the position for an
  // absent `sort`, but would keep an empty text.
  return Object.fromEntries(Object.entries(texts).filter(([, text]) => text !== '')) as Partial<Texts>;
}

/** Yes and no come as 1 and 2, too. */
function flag(
  name: 'selected' | 'canUnselect' | 'productBound',
  value: unknown,
  whenEmpty: boolean,
): Partial<ColorSizeOption> {
  // Unknown stays apart from no: the member is left out instead of being set to false.
  if (value == null) return {};
  if (typeof value === 'boolean') return { [name]: value };
  const text = trimmedText(value);
  // A blank text takes the default of its member: not selected, but free to be unselected. Any
  // text other than the three listed is a yes.
  return { [name]: text === '' ? whenEmpty : !['0', 'false', '2'].includes(text) };
}
