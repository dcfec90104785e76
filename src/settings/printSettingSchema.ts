import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import { isLocalPrintConfigKey, type LocalPrintConfig, type LocalPrintConfigKey } from './localPrintConfig';

/** The account's print options as the server describes them. */
export interface PrintSettingSchema {
  schemaVersion: number;
  sections: readonly PrintSettingSection[];
}

export interface PrintSettingSection {
  id: string;
  titleKey: string;
  items: readonly PrintSettingItem[];
}

export interface PrintSettingItem {
  id: string;
  /** Stands in place of the translated key. */
  title?: string;
  titleKey: string;
  /** "singleSelect", "radio", "switch" or "multiSelect", which any other text is taken for. */
  control: string;
  /** Of the item's value; a multiple choice has a key for each option instead. */
  configKey?: string;
  /** The value is the device's, not the account's. */
  localConfigKey?: string;
  optionSource?: string;
  /** The path of the value that chooses among `optionSets`. */
  dependsOn?: string;
  optionSets?: Readonly<Record<string, PrintOptionSet>>;
  value?: string;
  defaultValue?: string;
  options: readonly PrintSettingOption[];
  itemVisibilityConditions?: VisibilityConditions;
  optionVisibilityConditions?: VisibilityConditions;
  /** A key takes over these values of another one. */
  checkStatusRelationKeys?: Readonly<Record<string, CheckStatusRelation>>;
}

export interface PrintSettingOption {
  value: string;
  label?: string;
  labelKey: string;
  /** Holds whether this option of a multiple choice is ticked: "1" or "0". */
  configKey?: string;
  defaultValue?: string;
}

interface PrintOptionSet {
  source?: string;
  options?: readonly PrintSettingOption[];
}

interface CheckStatusRelation {
  relation_key: string;
  related_check_value: readonly string[];
}

/** By item or option; `relation_key` holds a rule for each path, such as {thermal_paper: {show: "0", hide: "1"}}. */
type VisibilityConditions = Readonly<Record<string, { relation_key?: unknown }>>;

/** The account's values by key; ticks are "1" and "0". */
export type PrintSettingValues = Readonly<Record<string, string>>;

/** The sizes that the host reports for the printer. */
export const NATIVE_PAPER_SIZES = 'nativePaperSizes';

/** Throws for a schema that lacks items or options. */
export function createPrintSettingValuesFromSchema(schema: PrintSettingSchema): PrintSettingValues {
  const values: Record<string, string> = {};
  for (const section of schema.sections) {
    for (const { configKey, value, defaultValue, options } of section.items) {
      if (configKey) values[configKey] = textOf(value ?? defaultValue ?? options[0]?.value);
      for (const option of options) {
        if (option.configKey) values[option.configKey] = textOf(option.value ?? option.defaultValue ?? '0');
      }
    }
  }
  return normalizePrintSettingCheckStatusValues(schema, values);
}

export function normalizePrintSettingCheckStatusValues(
  schema: PrintSettingSchema,
  values: PrintSettingValues,
): PrintSettingValues {
  return schema.sections
    .flatMap(section => section.items)
    .reduce((current, item) => normalizePrintSettingItemCheckStatusValues(item, current), values);
}

/** The values once the ticks that follow others have done so; with changed keys, only what follows those. */
export function normalizePrintSettingItemCheckStatusValues(
  item: PrintSettingItem,
  values: PrintSettingValues,
  changedKeys: readonly string[] = [],
): PrintSettingValues {
  if (!item.checkStatusRelationKeys) return values;
  const relations = Object.entries(item.checkStatusRelationKeys);
  const next = { ...values };
  const changed = changedKeys.filter(key => key !== '');
  if (changed.length > 0) followChanges(relations, next, changed);
  else followAll(relations, next);
  return next;
}

type Relations = readonly [key: string, relation: CheckStatusRelation][];

function followAll(relations: Relations, values: Record<string, string>): void {
  // A chain is through after as many passes as it has links. In a circle values could chase each other for ever.
  for (let pass = 0; pass < relations.length; pass += 1) {
    let isSettled = true;
    for (const [key, { relation_key, related_check_value }] of relations) {
      const leading = relation_key ? values[relation_key] : undefined;
      if (leading === undefined || values[key] === leading || !related_check_value.includes(leading))
        continue;
      values[key] = leading;
      isSettled = false;
    }
    if (isSettled) return;
  }
}

function followChanges(
  relations: Relations,
  values: Record<string, string>,
  changed: readonly string[],
): void {
  const queue = [...changed];
  // No key follows two others, so each change reaches a key once; more often only in a circle.
  const longest = changed.length * (relations.length + 1);
  for (let at = 0; at < queue.length && at < longest; at += 1) {
    const source = queue[at] ?? '';
    const leading = values[source] ?? '0';
    for (const [key, { relation_key, related_check_value }] of relations) {
      if (relation_key !== source || values[key] === leading || !related_check_value.includes(leading))
        continue;
      values[key] = leading;
      queue.push(key);
    }
  }
}

/** Where the item's value lives on the device; none for a value of the account. */
export function getItemLocalConfigKey({
  localConfigKey,
  configKey,
}: PrintSettingItem): LocalPrintConfigKey | undefined {
  const key = localConfigKey || configKey || '';
  if (isLocalPrintConfigKey(key)) return key;
  return configKey === 'sale_print_paper_size' ? 'sale_paper_size' : undefined;
}

/** A multiple choice has none of its own. */
export function hasOwnValue(item: PrintSettingItem): boolean {
  return Boolean(item.configKey) || getItemLocalConfigKey(item) !== undefined;
}

export function itemValue(
  item: PrintSettingItem,
  localConfig: LocalPrintConfig,
  values: PrintSettingValues,
): string {
  const localKey = getItemLocalConfigKey(item);
  return (localKey ? localConfig[localKey] : values[item.configKey ?? '']) ?? '';
}

/** "local.print_method" is the device's value, "pc.sale_print_lang" the account's; a bare key is looked up in this order. */
export function resolvePrintSettingPathValue(
  path: string,
  localConfig: LocalPrintConfig,
  values: PrintSettingValues,
): string {
  const dot = path.indexOf('.');
  const [head, rest] = dot < 0 ? [path, ''] : [path.slice(0, dot), path.slice(dot + 1)];
  if (head === 'local' && isLocalPrintConfigKey(rest)) return localConfig[rest] ?? '';
  if (head === 'pc' && rest !== '') return values[rest] ?? '';
  if (isLocalPrintConfigKey(path)) return localConfig[path] ?? '';
  return values[path] ?? '';
}

export function resolveItemOptionConfig(
  item: PrintSettingItem,
  localConfig: LocalPrintConfig,
  values: PrintSettingValues,
): { source: string; options: readonly PrintSettingOption[] } {
  const { dependsOn, optionSets } = item;
  const value = dependsOn ? resolvePrintSettingPathValue(dependsOn, localConfig, values) : '';
  const set = (value === '' ? undefined : optionSets?.[value]) ?? optionSets?.default;
  return {
    source: set?.source ?? item.optionSource ?? 'schema',
    options: set?.options ?? item.options,
  };
}

/** What is hidden keeps its value, which is saved like the others. */
export function filterVisiblePrintSettingSections(
  { sections }: Pick<PrintSettingSchema, 'sections'>,
  localConfig: LocalPrintConfig,
  values: PrintSettingValues,
): PrintSettingSection[] {
  const readPath = (path: string) => resolvePrintSettingPathValue(path, localConfig, values);
  const visibleItem = (item: PrintSettingItem): PrintSettingItem[] => {
    if (isHidden(item.itemVisibilityConditions, item.configKey || item.id, readPath)) return [];
    const options = item.options.filter(
      option => !isHidden(item.optionVisibilityConditions, option.configKey || option.value, readPath),
    );
    // Nothing hidden, which is so for a switch, too: it has no options.
    if (options.length === item.options.length) return [item];
    return options.length === 0 ? [] : [{ ...item, options }];
  };
  return sections
    .map(section => ({ ...section, items: section.items.flatMap(visibleItem) }))
    .filter(({ items }) => items.length > 0);
}

function isHidden(
  conditions: VisibilityConditions | undefined,
  key: string,
  readPath: (path: string) => string,
): boolean {
  const condition = conditions?.[key]?.relation_key;
  if (!isRecord(condition)) return false;
  return Object.entries(condition).some(([path, rule]) => {
    if (!isRecord(rule)) return false;
    const value = readPath(path);
    return String(Object.hasOwn(rule, value) ? rule[value] : usualFlag(rule, value)) === '0';
  });
}

function usualFlag({ show, hide }: Record<string, unknown>, value: string): unknown {
  if (value === '1') return show;
  return value === '0' ? hide : undefined;
}
