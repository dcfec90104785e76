const weekdayKeys = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

/** Short names, Sunday first: the platform's where it knows the language, else the translated ones. */
export function weekdayNames(): string[] {
  return (
    platformNames(appLang.getLocale()) ??
    weekdayKeys.map(key => t(key).replace(/^星期([一二三四五六日])$/, '周$1'))
  );
}

function platformNames(locale: string): string[] | undefined {
  if (!locale) return undefined;
  try {
    const formatter = new Intl.DateTimeFormat(locale, { weekday: 'short' });
    if (languageOf(formatter.resolvedOptions().locale) !== languageOf(locale)) return undefined;
    // 4 January 1970 was a Sunday.
    return weekdayKeys.map((_, day) => formatter.format(new Date(1970, 0, 4 + day, 12)));
  } catch {
    // A locale that the platform can't read has translated names.
    return undefined;
  }
}

function languageOf(locale: string): string | undefined {
  return locale.split('-')[0]?.toLowerCase();
}
