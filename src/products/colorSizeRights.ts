/*
 * Reads from the configuration which actions are allowed on colours and sizes, and whether their
 * numbers are typed in.
 */
import { type ConfigReader, firstConfigText } from '#/order/lines/configReading';
import { trimmedText } from '#/utils/textOf';
import type { ColorSizeKind } from './productTypes';

export interface ColorSizeActionPermissions {
  insert: boolean;
  update: boolean;
  delete: boolean;
  sort: boolean;
}

/** `enforce`: whether the configuration has been loaded; until then everything is allowed. */
export function resolveColorSizePermissions(
  read: ConfigReader,
  enforce: boolean,
): Record<ColorSizeKind, ColorSizeActionPermissions> {
  return {
    color: resolveColorSizeActionPermissions(read, 'color', enforce),
    size: resolveColorSizeActionPermissions(read, 'size', enforce),
  };
}

export function resolveColorSizeActionPermissions(
  read: ConfigReader,
  kind: ColorSizeKind,
  enforce: boolean,
): ColorSizeActionPermissions {
  const granted = read(kind === 'color' ? 'purview.Color' : 'purview.Size');
  // Anything but a list grants no verb, so under `enforce` a missing or plain text entry forbids
  // all four actions. ' Insert ' counts as 'insert'.
  const verbs = Array.isArray(granted) ? granted.map(verb => trimmedText(verb).toLowerCase()) : [];
  const allows = (verb: string) => !enforce || verbs.includes(verb);
  return {
    insert: allows('insert'),
    update: allows('update'),
    delete: allows('delete'),
    sort: allows('sort'),
  };
}

/** Whether the company gives its colours, or sizes, their numbers itself. */
export function hasTypedCodes(read: ConfigReader, kind: ColorSizeKind): boolean {
  // For colours this is `setauto_color_no`, asked for under `config.` and by itself. Only the text
  // '2' means yes, so a missing setting is a no.
  const key = `setauto_${kind}_no`;
  return firstConfigText(read, [`config.${key}`, key]) === '2';
}
