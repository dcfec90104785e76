import { AppFixedConfigAccessor } from '#/config/AppFixedConfigAccessor';
import { trimmedText } from '#/utils/textOf';
import { type ConfigReader, firstSetValue, isOneSwitch, readFixedConfig } from './configReading';
import { sumOrderQuantities } from './orderArithmetic';

/** What order screens ask the configuration, and how they read numbers and texts of servers and databases. */

const MOST_DECIMALS = 8;

export function allowOversellEnabled(read: ConfigReader = readFixedConfig): boolean {
  return configEnabledByNonZero(
    firstSetValue(read, [
      'config.allow_oversell',
      'allow_oversell',
      'config.negative_storage',
      'negative_storage',
    ]),
  );
}

export function multiWarehouseEnabled(read: ConfigReader = readFixedConfig): boolean {
  return isOneSwitch(firstSetValue(read, ['config.multi_storage', 'multi_storage']));
}

/** On until the configuration says otherwise. */
export function multiClientEnabled(): boolean {
  if (!AppFixedConfigAccessor.rawData()) return true;
  return configEnabledByNonZero(firstConfigValue('config.multi_client', 'multi_client'));
}

export function productListPriceSqlField(): 'retail_price' | 'sale_price' {
  return multiClientEnabled() ? 'retail_price' : 'sale_price';
}

export function defaultWarehouseIdFromConfig(): string {
  return trimmedText(firstConfigValue('config.default_warehouse_id', 'default_warehouse_id'));
}

export function productEditEnabled(
  read: ConfigReader = readFixedConfig,
  loaded: boolean = AppFixedConfigAccessor.rawData() !== undefined,
): boolean {
  const verbs = read('purview.Product') ?? read('purview.product');
  if (verbs == null) return !loaded;
  return Array.isArray(verbs) && verbs.some(verb => trimmedText(verb).toLowerCase() === 'edit');
}

export function firstConfigValue(...paths: string[]): unknown {
  return firstSetValue(readFixedConfig, paths);
}

/** 0 for what is no number. Unlike for `serverNumber`, a text with a comma is none. */
export function numberValue(value: unknown): number {
  return presentNumberValue(value) ?? 0;
}

export function firstNumberValue(...values: unknown[]): number {
  for (const value of values) {
    const number = presentNumberValue(value);
    if (number !== undefined) return number;
  }
  return 0;
}

export function firstNonZeroNumberValue(...values: unknown[]): number {
  return firstNumberValue(...values.filter(value => presentNumberValue(value) !== 0));
}

/** What lies outside of 0 to 100 is no discount. */
export function discountPercentValue(value: unknown): number {
  const percent = firstNumberValue(value);
  return percent > 0 && percent <= 100 ? percent : 0;
}

export const orderItemDiscountPercentValue = discountPercentValue;
export const editableDiscountPercentValue = discountPercentValue;

/** Blanks stay. */
export function textValue(value: unknown, fallback = ''): string {
  return value == null || value === '' ? fallback : String(value);
}

/** On for a number other than 0, as a number or a text, and for "true". */
export function configEnabledByNonZero(value: unknown): boolean {
  if (typeof value === 'boolean') return value;
  if (typeof value === 'number') return value !== 0;
  if (typeof value !== 'string') return false;
  const text = value.trim();
  const number = Number(text);
  return Number.isFinite(number) ? number !== 0 : text.toLowerCase() === 'true';
}

export function normalizeQuantity(
  value: unknown,
  {
    decimalPlaces = 0,
    allowNegative = false,
  }: { decimalPlaces?: number | null; allowNegative?: boolean } = {},
): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return 0;
  const places = Math.min(MOST_DECIMALS, Math.max(0, Math.floor(decimalPlaces ?? 0)));
  const quantity = places === 0 ? Math.floor(value) : Number(value.toFixed(places));
  return allowNegative ? quantity : Math.max(0, quantity);
}

export function quantityTotal(quantities: Record<string, number>): number {
  return sumOrderQuantities(Object.values(quantities));
}

/** None where nothing is written, or no number. */
export function presentNumberValue(value: unknown): number | undefined {
  if (value == null || value === '') return undefined;
  const number = Number(value);
  return Number.isFinite(number) ? number : undefined;
}

/** Leaves out what holds nothing: the server takes an empty value for a change. */
export function whenSet<Fields extends Record<string, unknown>>(fields: Fields): Partial<Fields> {
  const entries = Object.entries(fields).filter(([, value]) => value != null && value !== '' && value !== 0);
  return Object.fromEntries(entries) as Partial<Fields>;
}
