import { isRecord } from '#/utils/isRecord';
import { percentEncoded } from '#/utils/percentEncoded';

/** Nested members travel under bracketed names, such as "detail[0][product_id]". */

type Field = [name: string, value: unknown];

/** What the two server clients write differently; the server's actions rely on either. */
interface FlatteningRules {
  /** An empty list becomes a pair "name[]" with no value. */
  keepsEmptyLists?: boolean;
  /** A missing element of a list is written all the same. */
  keepsMissingElements?: boolean;
  isFile?: (value: unknown) => boolean;
  /** The name of a member of what stands under `prefix`; an empty prefix is the form itself. */
  nameOf?: (prefix: string, member: string | number) => string;
}

export function isFileValue(value: unknown): boolean {
  return value instanceof Blob;
}

export function formUrlEncoded(value: unknown, rules: Pick<FlatteningRules, 'keepsEmptyLists'>): string {
  const encoded = new Map<string | number, string>();
  // Large orders repeat the same few names thousands of times.
  const encode = (member: string | number) => {
    const name = encoded.get(member) ?? percentEncoded(String(member));
    encoded.set(member, name);
    return name;
  };
  const nameOf = (prefix: string, member: string | number) =>
    prefix === '' ? encode(member) : `${prefix}%5B${encode(member)}%5D`;
  return flatten(value, { ...rules, nameOf })
    .map(([name, text]) => `${name}=${percentEncoded(String(text))}`)
    .join('&');
}

/** A form that is built already stays as it is. */
export function multipartForm(value: unknown, rules: Omit<FlatteningRules, 'keepsEmptyLists'>): FormData {
  if (value instanceof FormData) return value;
  const form = new FormData();
  for (const [name, field] of flatten(value, rules)) {
    // React Native's form takes a described file ({uri, name, type}) as it is; the types know only blobs.
    form.append(name, (rules.isFile?.(field) ? field : String(field)) as string);
  }
  return form;
}

function plainNameOf(prefix: string, member: string | number): string {
  return prefix === '' ? String(member) : `${prefix}[${member}]`;
}

function flatten(value: unknown, rules: FlatteningRules, prefix = ''): Field[] {
  const nameOf = (member: string | number) => (rules.nameOf ?? plainNameOf)(prefix, member);
  if (rules.isFile?.(value)) return [[prefix, value]];
  if (Array.isArray(value)) {
    if (value.length === 0) return rules.keepsEmptyLists && prefix !== '' ? [[nameOf(''), '']] : [];
    return value.flatMap((element, at): Field[] =>
      element == null && rules.keepsMissingElements
        ? [[nameOf(at), element]]
        : flatten(element, rules, nameOf(at)),
    );
  }
  if (isRecord(value)) {
    return Object.entries(value).flatMap(([member, nested]) => flatten(nested, rules, nameOf(member)));
  }
  return value == null || prefix === '' ? [] : [[prefix, value]];
}
