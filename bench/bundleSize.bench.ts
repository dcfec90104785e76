/*
 * Builds the app for Android and the web and reports both sizes against limits, then the ten
 * heaviest modules of the web bundle, which have none.
 */
import { type Built, buildForAndroid } from '../scripts/buildApp';
import type { Bench, Row } from './Row';

const LARGEST = 10;

/** How much the host ships and the phone loads, and what weighs most in it. */
export async function measure(bench: Bench): Promise<Row[]> {
  const android = await buildForAndroid('build/bench/android');
  const web = await bench.buildApp();
  return [
    { what: 'Android bytecode', ...kilobytes(android.bytes), limit: 9000 },
    { what: 'Web bundle', ...kilobytes(web.bytes), limit: 6000 },
    ...largest(web).map(({ name, bytes }) => ({ what: `Web bundle: ${name}`, ...kilobytes(bytes) })),
  ];
}

function largest({ modules }: Built): Built['modules'] {
  // Sorts a copy, as sort would otherwise reorder the build's own list.
  return [...modules].sort((a, b) => b.bytes - a.bytes).slice(0, LARGEST);
}

function kilobytes(bytes: number) {
  // A kB is 1,000 bytes here: 8,450,000 bytes give 8450, under the Android limit of 9000.
  return { figure: bytes / 1000, unit: 'kB' };
}
