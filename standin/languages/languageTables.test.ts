import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { languageTable } from './languageTables';

const sources = path.join(__dirname, '../../src');

/** The texts inside a call of the translation function, without what they are compared with. */
function keysOf(source: string): string[] {
  const calls = source.match(/(?<![\w.])(?:t|translate)\((?:[^()]|\([^()]*\))*\)/g) ?? [];
  return calls.flatMap(call => {
    const firstArgument = call.replace(/[=!]==? '[^']*'/g, '').split(/,\s*'/)[0] ?? '';
    return [...firstArgument.matchAll(/'([^']+)'/g)].map(([, key]) => key ?? '');
  });
}

test('every text of the app is there in English and Chinese', () => {
  const files = readdirSync(sources, { recursive: true, encoding: 'utf8' }).filter(
    file => /\.tsx?$/.test(file) && !file.includes('.test.'),
  );
  const keys = new Set(files.flatMap(file => keysOf(readFileSync(path.join(sources, file), 'utf8'))));
  expect(keys.size).toBeGreaterThan(50);
  for (const locale of ['en', 'zh'] as const) {
    const { texts } = languageTable(locale);
    expect([...keys].filter(key => !texts[key])).toEqual([]);
  }
});
