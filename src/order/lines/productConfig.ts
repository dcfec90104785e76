/*
 * Turns loosely typed settings into one fixed description of how products are counted on a sale or
 * a stock-in document. The resolvers differ only in where the settings come from and how the
 * document kind is chosen; they all end in the same function, which looks values up, converts them
 * and derives the dependent fields. Values that cannot be read become defaults instead of errors.
 * The small predicates at the end work on the finished description, so they need no access to
 * settings.
 */
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { isRecord } from '#/utils/isRecord';
import { type ConfigReader, firstSetValue, isOneSwitch, readFixedConfig } from './configReading';

export type DocumentKind = 'sale' | 'instock';

export type ProductConfigType =
  | 'QUANTITY_COLOR_SIZE'
  | 'QUANTITY_COLOR'
  | 'QUANTITY_SIZE'
  | 'QUANTITY'
  | 'CARTON'
  | 'CARTON_COLOR'
  | 'CARTON_SIZE'
  | 'CARTON_COLOR_SIZE'
  | 'OTHER';

/** How products are counted on one kind of document. */
export interface ProductConfig {
  /** 1 counts pieces; from 2 on cartons. */
  storageFormat: number;
  colorEnabled: boolean;
  sizeEnabled: boolean;
  mantissaEnabled: boolean;
  /**
   * True from storage format 2 upwards, while splitting cartons needs exactly 2.
   */
  capabilityEnabled: boolean;
  /** A line must make whole pieces. */
  requiresWholeSkuQuantity: boolean;
  /**
   * This and the other two counts of decimals are whole numbers from 0 to 8.
   */
  quantityDecimalPlaces: number;
  capabilityDecimalPlaces: number;
  cartonSplitDecimalPlaces: number;
  configType: ProductConfigType;
}

/**
 * A larger setting is cut to this, so '12' gives 8 places.
 */
const MOST_DECIMALS = 8;

/**
 * Stands in when a caller passes undefined, as happens with a null snapshot. Each setting then
 * takes its default: format 1, no colours or sizes, type QUANTITY and two quantity decimals.
 */
const nothing: ConfigReader = () => undefined;

export function resolveProductConfig(read: ConfigReader = nothing, kind: DocumentKind): ProductConfig {
  const section = firstSetValue(read, [`config.${kind}`, kind]);
  // The section object is asked first, then the flat paths. Only null or undefined moves on, so an
  // empty string in the section stops the search and later becomes the default.
  const setting = (name: string, ...further: string[]) =>
    (isRecord(section) ? section[name] : undefined) ??
    firstSetValue(read, [`config.${kind}.${name}`, `${kind}.${name}`, ...further]);
  const global = (name: string) => firstSetValue(read, [`config.${name}`, name]);

  // Only the storage format may fall back to the general setting; colour, size and mantissa are
  // looked up for this kind of document alone.
  const storageFormat = finiteNumber(setting('storage_format', 'config.storage_format', 'storage_format'), 1);
  const colorEnabled = isOneSwitch(setting('color'));
  const sizeEnabled = isOneSwitch(setting('size'));
  const quantityFormat = finiteNumber(global('quantity_format'), 0);
  const capabilityFormat = finiteNumber(global('capability_format'), 0);
  const quantityLength = decimalPlaces(global('quantity_length'));
  // Whole pieces are waived only when capability_format is 2 and, on a sale, quantity_format is
  // also 1. A sale with formats 2 and 0 still requires them, a stock-in with the same settings
  // does not.
  return {
    storageFormat,
    colorEnabled,
    sizeEnabled,
    mantissaEnabled: isOneSwitch(setting('mantissa')),
    capabilityEnabled: storageFormat >= 2,
    requiresWholeSkuQuantity: capabilityFormat !== 2 || (kind === 'sale' && quantityFormat !== 1),
    quantityDecimalPlaces: quantityFormat === 1 ? 0 : quantityLength,
    capabilityDecimalPlaces: capabilityFormat === 2 ? quantityLength : 0,
    cartonSplitDecimalPlaces: capabilityFormat === 1 ? 0 : quantityLength,
    configType: resolveSaleProductConfigType(colorEnabled, sizeEnabled, storageFormat),
  };
}

export function resolveSaleProductConfigType(
  colorEnabled: boolean,
  sizeEnabled: boolean,
  storageFormat: number,
): ProductConfigType {
  // Formats below 1 ignore the colour and size switches. Above that, 1 counts pieces and anything
  // else cartons, so format 2 with size only gives CARTON_SIZE.
  if (storageFormat < 1) return 'OTHER';
  const counted = storageFormat === 1 ? 'QUANTITY' : 'CARTON';
  if (colorEnabled) return sizeEnabled ? `${counted}_COLOR_SIZE` : `${counted}_COLOR`;
  return sizeEnabled ? `${counted}_SIZE` : counted;
}

export const resolveSaleProductConfig = (read?: ConfigReader) => resolveProductConfig(read, 'sale');
export const resolveSaleProductConfigFromAccessor = () => resolveProductConfig(readFixedConfig, 'sale');
export const resolveSaleProductConfigFromFixedConfig = (snapshot?: AppFixedConfigSnapshot | null) =>
  resolveProductConfig(snapshot?.objectForNestedKeyPath, 'sale');

export const resolveStockInProductConfig = (read?: ConfigReader) => resolveProductConfig(read, 'instock');
export const resolveStockInProductConfigFromAccessor = () => resolveProductConfig(readFixedConfig, 'instock');
export const resolveStockInProductConfigFromFixedConfig = (snapshot?: AppFixedConfigSnapshot | null) =>
  resolveProductConfig(snapshot?.objectForNestedKeyPath, 'instock');

export const resolveOrderProductConfig = (orderType: string, read?: ConfigReader) =>
  resolveProductConfig(read, documentKind(orderType));
export const resolveOrderProductConfigFromAccessor = (orderType: string) =>
  resolveProductConfig(readFixedConfig, documentKind(orderType));
export const resolveOrderProductConfigFromFixedConfig = (
  orderType: string,
  snapshot?: AppFixedConfigSnapshot | null,
) => resolveProductConfig(snapshot?.objectForNestedKeyPath, documentKind(orderType));

/**
 * Without a reader this one uses the live configuration, unlike the product resolvers above, which
 * then use defaults.
 */
export function resolveOrderPriceDecimalPlaces(read: ConfigReader = readFixedConfig): number {
  return decimalPlaces(read('config.price_length'));
}

/** Pieces per carton; 1 for whatever is no positive number. */
export function saleProductQuantityMultiplier(capability: unknown): number {
  // The fallback covers text and blanks; the check after it covers zero and negative numbers,
  // which are finite and would otherwise pass.
  const pieces = finiteNumber(capability, 1);
  return pieces > 0 ? pieces : 1;
}

export function saleProductSupportsCartonSplitting(config: ProductConfig): boolean {
  return config.storageFormat === 2;
}

export function saleProductUsesGroupedSkuRows(config: ProductConfig): boolean {
  return config.configType === 'QUANTITY_COLOR_SIZE' || config.configType === 'CARTON_COLOR_SIZE';
}

/**
 * Every order type except 'stock-in-order' counts as a sale, including ones not known here.
 */
function documentKind(orderType: string): DocumentKind {
  return orderType === 'stock-in-order' ? 'instock' : 'sale';
}

function decimalPlaces(value: unknown): number {
  // Fractions are cut, not rounded: '3.9' gives 3. A negative gives 0, and a missing or unreadable
  // value gives 2.
  return Math.min(MOST_DECIMALS, Math.max(0, Math.floor(finiteNumber(value, 2))));
}

function finiteNumber(value: unknown, fallback: number): number {
  // Blank text has to be caught first because Number('') is 0, which would hide the fallback.
  // Booleans, null and objects are refused too, though Number would convert some of them.
  if (typeof value === 'string' ? value.trim() === '' : typeof value !== 'number') return fallback;
  return Number.isFinite(Number(value)) ? Number(value) : fallback;
}
