import type { CompleteRow } from '#/data/autoCompleteSources';

/** What a `PortalFastAutoComplete` asks of its text. */
export interface FieldRules {
  required?: boolean;
  mustMatchOption?: boolean;
  /** What messages call the field; the placeholder when absent. */
  validationLabel?: string;
  placeholder?: string;
  requiredMessage?: string;
  notFoundMessage?: string;
}

/** Why a text can't stay; empty when it can. `chosen` is the text that stands for an option. */
export function fieldMessage(text: string, chosen: string, rules: FieldRules, translate: typeof t): string {
  const label = rules.validationLabel ?? rules.placeholder ?? '';
  if (text.trim() === '') {
    return rules.required ? (rules.requiredMessage ?? `${label}：${translate('Can not be empty')}`) : '';
  }
  if (!rules.mustMatchOption || text.trim() === chosen.trim()) return '';
  return rules.notFoundMessage ?? `${label}：${translate('not_exist')}`;
}

/** The option that a text names; none where two have the same name. */
export function optionNamed(
  text: string,
  options: readonly CompleteRow[] | undefined,
  ignoresCase = false,
): CompleteRow | undefined {
  const plain = (value: unknown) => (ignoresCase ? String(value).toLowerCase() : String(value)).trim();
  const name = plain(text);
  const named = name === '' ? [] : (options ?? []).filter(({ value }) => plain(value) === name);
  return named.length === 1 ? named[0] : undefined;
}
