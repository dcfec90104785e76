import type { ColorSizeGroupChange } from './colorSizeCommands';

/** The groups of a kind while they are being edited. */
export interface GroupRow {
  /** The same for as long as the list is open. */
  id: string;
  /** Empty for a new group. */
  originalName: string;
  name: string;
  hasError?: boolean;
}

/** Two names that differ only in letter case or blanks are one to the user. */
export function comparedName(name: string): string {
  return name.replace(/\s/g, '').toUpperCase();
}

export function isSameGroupName(a: string, b: string): boolean {
  return comparedName(a) === comparedName(b);
}

/** Those that hold the text; all without one. */
export function matchingGroups<Group>(
  groups: readonly Group[],
  text: string,
  nameOf: (group: Group) => string,
): Group[] {
  const wanted = comparedName(text);
  return groups.filter(group => comparedName(nameOf(group)).includes(wanted));
}

/**
 * The rows for these groups. What was typed and added since the former ones stays; a new group that has meanwhile been
 * stored takes the place of its row.
 */
export function groupRows(names: readonly string[], former: readonly GroupRow[] = []): GroupRow[] {
  const stored = [...new Set(names.map(name => name.trim()))].filter(
    name => name !== '' && !isNoGroup(name, t('unclassified')),
  );
  const formerRow = (name: string) => former.find(({ originalName }) => originalName === name);
  // A group that was listed before may show another name by now, and leave its own to a new one.
  const storedSince = stored.filter(name => !formerRow(name));
  const added = former.filter(
    row => row.originalName === '' && !storedSince.some(name => isSameGroupName(name, row.name)),
  );
  return [...added, ...stored.map(name => formerRow(name) ?? { id: name, originalName: name, name })];
}

/** Options without a group are listed under a name, too: the translated one, or either that servers use. */
export function isNoGroup(name: string, unclassified: string): boolean {
  return [unclassified.trim(), '未分组'].includes(name) || name.toLowerCase() === 'unclassified';
}

/** What is wrong with the names, as texts to show, and the rows with their mistakes marked. */
export function checkGroupRows(rows: readonly GroupRow[]): { rows: GroupRow[]; problems: string[] } {
  const names = rows.map(({ name }) => comparedName(name));
  const isEmpty = (at: number) => names[at] === '';
  const isRepeated = (at: number) => !isEmpty(at) && names.filter(name => name === names[at]).length > 1;
  return {
    rows: rows.map((row, at) => ({
      ...row,
      name: row.name.trim(),
      hasError: isEmpty(at) || isRepeated(at),
    })),
    problems: [
      ...(rows.some((_, at) => isEmpty(at)) ? [t('group_name_empty')] : []),
      ...(rows.some((_, at) => isRepeated(at)) ? [t('group_name_repeated')] : []),
    ],
  };
}

export function groupRenames(rows: readonly GroupRow[]): ColorSizeGroupChange[] {
  return rows
    .filter(({ originalName, name }) => originalName !== '' && originalName !== name.trim())
    .map(({ originalName, name }) => ({ name: originalName, showName: name.trim() }));
}
