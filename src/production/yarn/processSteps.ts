import { serverNumber } from '#/data/serverValues';
import { formatDecimalInput } from '#/utils/numberText';
import { DYEING, type ProductionProcess } from './productionSettings';
import { newSendOut, type OutsourcingRow, type SendOutQuantity } from './sendOuts';
import type { YarnProcessEntry } from './yarnProduction';

/** One process of the form: whether the goods pass through it, and what goes to its factories. */
export interface ProcessStep {
  id: number;
  name: string;
  factoryClassId: string;
  isRequired: boolean;
  isActive: boolean;
  processConfig: {
    /** Sent out already, of an order that is being edited. */
    OutingQuantity: number;
    Outsourcin: readonly OutsourcingRow[];
  };
  /** What the server has stored of it, of an order that is being edited. */
  backendData?: { process_name: string; readonly: boolean; price: string };
}

const YARN_PROCESS_DEFAULTS: Record<number, { isRequired: boolean; isActive: boolean }> = {
  7: { isRequired: true, isActive: true },
  2: { isRequired: false, isActive: true },
  3: { isRequired: false, isActive: true },
  6: { isRequired: false, isActive: true },
  9: { isRequired: false, isActive: false },
  5: { isRequired: true, isActive: true },
};

interface StepContext {
  isColored: boolean;
  /** In the user's form. */
  today: string;
  /** What a send-out without quantities holds. */
  noQuantities: readonly SendOutQuantity[];
}

export function newStep(
  { id, name, factoryClassId }: ProductionProcess,
  { isColored, today, noQuantities }: StepContext,
): ProcessStep {
  const { isRequired, isActive } = YARN_PROCESS_DEFAULTS[id] ?? { isRequired: false, isActive: false };
  return {
    id,
    name,
    factoryClassId,
    isRequired,
    isActive: isActive && !(id === DYEING && isColored),
    processConfig: { OutingQuantity: 0, Outsourcin: [newSendOut(today, [...noQuantities])] },
  };
}

/** A process that the record doesn't name is no part of the order. */
export function stepOfStored(
  process: ProductionProcess,
  entry: YarnProcessEntry | undefined,
  context: StepContext,
): ProcessStep {
  const step = newStep(process, { ...context, noQuantities: [] });
  if (!entry) return { ...step, isActive: false };
  return {
    ...step,
    isActive: !(step.id === DYEING && context.isColored),
    processConfig: { ...step.processConfig, OutingQuantity: serverNumber(entry.sum_quantity) },
    backendData: {
      process_name: entry.process_name || step.name,
      readonly: entry.readonly,
      price: storedPrice(entry),
    },
  };
}

/** The copy goes to the same factories. */
export function stepOfCopied(
  process: ProductionProcess,
  entry: YarnProcessEntry | undefined,
  context: StepContext,
): ProcessStep {
  const step = newStep(process, context);
  if (!entry) return { ...step, isActive: false };
  const company = { id: entry.factory_id, value: entry.factory_name };
  const price = formatDecimalInput(storedPrice(entry));
  return withSendOuts({ ...step, isActive: !(step.id === DYEING && context.isColored) }, sendOuts =>
    sendOuts.map(sendOut => ({ ...sendOut, company, price })),
  );
}

export function withSendOuts(
  step: ProcessStep,
  change: (sendOuts: readonly OutsourcingRow[]) => OutsourcingRow[],
): ProcessStep {
  const { processConfig } = step;
  return { ...step, processConfig: { ...processConfig, Outsourcin: change(processConfig.Outsourcin) } };
}

function storedPrice({ price }: YarnProcessEntry): string {
  return String(serverNumber(price) || '');
}
