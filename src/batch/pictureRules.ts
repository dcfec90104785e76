import { textOf } from '#/utils/textOf';
import type { BatchPicture } from './BatchCartLine';

export function isCoverFlag(value: unknown): boolean {
  return value === 1 || value === '1';
}

/** Some servers say it in the kind of the picture. */
export function namesCover({ relation_type }: BatchPicture): boolean {
  return textOf(relation_type).toLowerCase().includes('cover');
}
