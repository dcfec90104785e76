import type { ToastOptions } from '#/store/useAppStore';
import { hasColoredYarn, sendOutRows, totalQuantity } from './colorRows';
import { type ProcessStep, withSendOuts } from './processSteps';
import { DYEING } from './productionSettings';
import { quantityOf } from './quantities';
import { newSendOut, type OutsourcingRow, quantityOfRow, remaindersOf, sumOfSendOut } from './sendOuts';
import { todayOf, type YarnForm } from './yarnForm';
import { KNITTING } from './yarnOrderPayload';

/** What can be changed in the form's processes and their send-outs. */

/** What a step of the form shows: its send-outs, one price for all of them, or nothing. */
export function sectionOf(form: YarnForm, at: number): 'sendOuts' | 'price' | 'nothing' {
  const { processes, settings, isEdit } = form;
  if (isEdit || !processes[at]?.isActive) return 'nothing';
  const total = totalQuantity(form.rows);
  const before = processes[at - 1]?.processConfig.OutingQuantity;
  const isReached = at === 0 || (total !== 0 && before === total);
  if (isReached && at < processes.length - 1) return 'sendOuts';
  return settings.showsPrices ? 'price' : 'nothing';
}

/** A typed name alone names no knitter: the order would be stored without its send-out. */
export function typedKnitterIssue(form: YarnForm): string | undefined {
  const isTyped = ({ company: { id, value } }: OutsourcingRow) => id === '' && value.trim() !== '';
  const hasTyped = form.processes.some(
    ({ id, processConfig }, at) =>
      id === KNITTING && sectionOf(form, at) === 'sendOuts' && processConfig.Outsourcin.some(isTyped),
  );
  return hasTyped ? '工序公司必填' : undefined;
}

/** Why a process stays as it is. */
export function toggleRefusal(form: YarnForm, step: ProcessStep): ToastOptions | undefined {
  const { id, name, isRequired, isActive, backendData } = step;
  if (isRequired) return { message: `${name}工序必选，不可跳过` };
  if (id === DYEING && hasColoredYarn(form.columns)) return { message: '色纱无需染洗', duration: 2000 };
  if (form.isEdit && isActive && backendData?.readonly) {
    return { message: `产品已${backendData.process_name}，无法取消`, duration: 2000 };
  }
  return undefined;
}

/** Nothing stays of the send-outs of a process that is switched off. */
export function withToggledProcess(form: YarnForm, processId: number): YarnForm {
  return withStep(form, processId, step => {
    if (!step.isActive) return { ...step, isActive: true };
    const cleared = withSendOuts(step, sendOuts =>
      sendOuts.map(({ key }) => ({ ...newSendOut('', []), key })),
    );
    return { ...cleared, isActive: false, processConfig: { ...cleared.processConfig, OutingQuantity: 0 } };
  });
}

export function withChangedSendOuts(
  form: YarnForm,
  processId: number,
  change: (sendOuts: readonly OutsourcingRow[]) => OutsourcingRow[],
): YarnForm {
  return withStep(form, processId, step => withSendOuts(step, change));
}

/** The send-outs to be edited. The one that was opened is offered all that is planned, unless it has quantities. */
export function openedSendOuts(
  form: YarnForm,
  sendOuts: readonly OutsourcingRow[],
  openedKey: string,
): OutsourcingRow[] {
  return sendOuts.map(sendOut =>
    sendOut.key === openedKey && !sendOut.outingData.some(({ quantity }) => quantityOf(quantity) > 0)
      ? { ...sendOut, outingData: remaindersOf(rowsOf(form), [], '') }
      : sendOut,
  );
}

/** A further send-out with what the others leave. */
export function remainingSendOut(form: YarnForm, sendOuts: readonly OutsourcingRow[]): OutsourcingRow {
  return newSendOut(todayOf(form), remaindersOf(rowsOf(form), sendOuts, ''));
}

/** Takes over the edited send-outs, with a further one for what they leave. The next process gets the first's goods. */
export function withConfirmedSendOuts(
  form: YarnForm,
  processId: number,
  edited: readonly OutsourcingRow[],
): YarnForm {
  const rest = remainingSendOut(form, edited);
  const sendOuts = [...edited, rest].filter((sendOut, at) => at === 0 || sumOfSendOut(sendOut) > 0);
  const next = withChangedSendOuts(form, processId, () => sendOuts);
  const [first] = sendOuts;
  const active = form.processes.filter(({ isActive }) => isActive);
  const place = active.findIndex(({ id }) => id === processId);
  const following = place < 0 ? undefined : active[place + 1];
  if (!first || !following) return next;
  return withChangedSendOuts(next, following.id, current =>
    current.map(sendOut => ({
      ...sendOut,
      // Being switched off took its rows away, and the last process doesn't get those that are added.
      outingData: rowsOf(form).map(({ id }) => {
        const source = first.outingData.some(({ key }) => key === id) ? first : sendOut;
        return { key: id, quantity: quantityOfRow(source, id) };
      }),
    })),
  );
}

export function rowsOf({ columns, rows, settings }: YarnForm) {
  return sendOutRows(columns, rows, settings.greige);
}

function withStep(form: YarnForm, processId: number, change: (step: ProcessStep) => ProcessStep): YarnForm {
  return { ...form, processes: form.processes.map(step => (step.id === processId ? change(step) : step)) };
}
