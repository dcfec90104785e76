import { useAppLanguageRevision } from './useAppLanguageRevision';

/**
 * `t` for a view whose texts change with the language while it is open. It is another function after each
 * switch: a compiled view keeps forever what the global `t` once gave it.
 */
export function useTranslate(): typeof t {
  return translatorOf(useAppLanguageRevision());
}

function translatorOf(_languageRevision: number): typeof t {
  return (key, fallback) => t(key, fallback);
}
