/*
 * Collects a translated message for each required head field that is still empty, in a fixed
 * order; an empty list means that nothing here stands in the way of saving.
 */
import { hasDigit } from '#/utils/numberText';
import type { InstockDraft } from './instockDraft';
import type { HeaderFlags } from './newInstockSettings';

/** What has to be filled in before the stock-in can be saved: a line for each field. */
export function instockIssues(
  draft: InstockDraft,
  { requireWarehouse, requireLogistics }: HeaderFlags,
  translate: (key: string) => string,
): string[] {
  // A supplier whose name is blank counts as missing even with an id: id "7" with the name " " is
  // still reported.
  const isNameless = draft.supplier.comp_name.trim() === '';
  const required: [label: string, value: string, isRequired: boolean][] = [
    ['supplier2', isNameless ? '' : draft.supplier.id, true],
    ['Currency', draft.currencyId, true],
    ['Date of storage', draft.instockDate, true],
    ['warehouse', draft.warehouseId, requireWarehouse],
    ['Logistics company', draft.logisticsId, requireLogistics],
    ['Freight', hasDigit(draft.freightAmount) ? draft.freightAmount : '', requireLogistics],
    ['Freight currency', draft.freightCurrencyId, requireLogistics],
  ];
  // Blank text counts as empty. A freight of "." has no digit and was already turned into an empty
  // value above.
  return required
    .filter(([, value, isRequired]) => isRequired && value.trim() === '')
    .map(([label]) => `${translate(label)}：${translate('Can not be empty')}`);
}
