/** Kept, for on Android `localeCompare` sets up its order of letters anew for each two texts. */
export const collators = {
  /** Of the phone's language. */
  plain: new Intl.Collator(),
  /** With 9 before 10. */
  numeric: new Intl.Collator(undefined, { numeric: true }),
  /** Chinese names by their pinyin. */
  chinese: new Intl.Collator('zh-Hans-CN'),
};
