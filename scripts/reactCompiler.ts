/*
 * Runs the React Compiler's Babel plugin over source files only to hear what it reports, and
 * returns the compile errors as `file:line: reason`. Files go one after another, so the list keeps
 * their order.
 */
import { transformFileAsync } from '@babel/core';
import type { LoggerEvent } from 'babel-plugin-react-compiler';

/** What the React Compiler would pass over in these files, each with its place and reason. */
export async function uncompiledParts(files: readonly string[]): Promise<string[]> {
  // A set, since the same message for the same line should be listed once.
  const found = new Set<string>();
  for (const file of files) {
    const logger = {
      logEvent(_: string | null, event: LoggerEvent) {
        if (event.kind !== 'CompileError') return;
        const { detail, fnLoc } = event;
        // Without an exact place in the error, the line where the function starts stands in.
        const place = detail.primaryLocation() ?? fnLoc;
        const line = typeof place === 'object' ? place?.start.line : fnLoc?.start.line;
        found.add(`${file}:${line}: ${detail.reason}`);
      },
    };
    await transformFileAsync(file, {
      configFile: false,
      code: false,
      parserOpts: { plugins: file.endsWith('x') ? ['typescript', 'jsx'] : ['typescript'] },
      plugins: [['babel-plugin-react-compiler', { target: '19', panicThreshold: 'none', logger }]],
    });
  }
  return [...found];
}
