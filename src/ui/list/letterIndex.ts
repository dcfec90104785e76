import { getPinyinFirstLetter } from '#/utils/getPinyinFirstLetter';

/** The letters with which the names of a list begin, and where each comes first. */
export function letterIndex(names: readonly string[]): { title: string; row: number }[] {
  const rows = new Map<string, number>();
  for (const [row, name] of names.entries()) {
    const letter = getPinyinFirstLetter(name) || '#';
    if (!rows.has(letter)) rows.set(letter, row);
  }
  return [...rows].map(([title, row]) => ({ title, row }));
}
