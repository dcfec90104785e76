/*
 * Picks a factory for a process by its class, and makes up a repeatable price for the two.
 */
import type { ServerState } from './businessServer';

const factoryClasses: Record<string, number> = { '7': 5, '2': 5, '3': 6, '6': 6 };
const IRONING_CLASS = 8;

/** One that the company's settings offer for the process. */
export function defaultFactory({ rows }: ServerState, type: string, place = 0): string {
  const factories = rows(
    'SELECT DISTINCT factory_id FROM factory_class_info WHERE factory_class_id = :factoryClass ORDER BY factory_id',
    { factoryClass: factoryClasses[type] ?? IRONING_CLASS },
  );
  // The place wraps round, so 1 with a single factory gives that one again; no factories give ''.
  return String(factories[place % factories.length]?.factory_id ?? '');
}

/** Every fourth factory has told none. */
export function priceOfFactory(factoryId: unknown, type: string): string {
  // Factory 6 with type '7' costs 0.5 + 13 / 10 = 1.80.
  const number = Number(factoryId);
  return number % 4 === 0 ? '0.00' : (0.5 + ((number + Number(type)) % 30) / 10).toFixed(2);
}
