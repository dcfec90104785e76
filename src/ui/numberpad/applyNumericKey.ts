/** The next value of a number field, or undefined when the key can't follow. */
export function applyNumericKey(
  current: string,
  key: string,
  { maxDecimalPlaces }: { maxDecimalPlaces: number },
): string | undefined {
  if (key === 'del') return current.slice(0, -1);
  const [whole = '', fraction] = current.split('.');
  if (key === '.') {
    if (maxDecimalPlaces === 0 || fraction !== undefined) return undefined;
    return `${whole || '0'}.`;
  }
  if (!/^[0-9]$/.test(key)) return undefined;
  if (fraction === undefined) return current === '0' ? key : current + key;
  return fraction.length < maxDecimalPlaces ? current + key : undefined;
}
