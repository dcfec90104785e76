import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { languageTable } from './languageTables';

const sources = path.join(__dirname, '../../src');

/**
 * The texts inside a call of the translation function, without what they are compared with. One with a fallback may be
 * unknown to a host.
 */
function keysOf(source: string): string[] {
  const calls = source.match(/(?<![\w.])(?:t|translate)\((?:[^()]|\([^()]*\))*\)/g) ?? [];
  return calls
    .filter(call => !/,\s*'/.test(call))
    .flatMap(call =>
      [...call.replace(/[=!]==? '[^']*'/g, '').matchAll(/'([^']+)'/g)].map(([, key]) => key ?? ''),
    );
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
