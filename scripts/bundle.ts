/*
 * Builds the app into build/android and prints the bytecode's size, or exits with 1.
 */
import { buildForAndroid } from './buildApp';

buildForAndroid('build/android').then(
  ({ bytes }) =>
    console.log(`build/android holds what the host ships: ${Math.round(bytes / 1024)} kB of bytecode.`),
  error => {
    console.error(error instanceof Error ? error.message : error);
    process.exit(1);
  },
);
