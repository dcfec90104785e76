/** The languages in which documents are printed, each by its own name. */
export const languageList = [
  { key: 'cn', label: '中文' },
  { key: 'en', label: 'English' },
  { key: 'de', label: 'Deutsch' },
  { key: 'it', label: 'Italiano' },
  { key: 'es', label: 'Español' },
] as const;
