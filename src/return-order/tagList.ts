import { distinctTexts } from '#/sales-order/submittedLines';
import { textOf } from '#/utils/textOf';

/** Readers and servers write one tag in small or capital letters. */
export function tagList(tags: readonly unknown[]): string[] {
  return distinctTexts(tags.map(tag => textOf(tag).toUpperCase()));
}
