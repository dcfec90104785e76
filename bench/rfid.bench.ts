/*
 * Runs the shared carton measurement on the sales order route.
 */
import { measureCarton } from './measureCarton';
import type { Bench } from './Row';

export const measure = (bench: Bench) => measureCarton(bench, { name: 'RFID', route: 'SalesOrder' });
