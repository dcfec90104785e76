/*
 * Runs one browser build for the first command-line argument and prints `bytes`.
 */
import { buildForBrowser } from '../scripts/buildApp';
process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'testing';
process.env.REACT_COMPILER_LENIENT = '1';
buildForBrowser(process.argv[2]!).then(r => { console.log(r.bytes); process.exit(0); });
