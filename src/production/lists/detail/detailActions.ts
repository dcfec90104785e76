/*
 * Builds the groups of actions offered for an order or for one of its send-outs, and carries out
 * the one picked. Requests pass through `answerOf`, which turns a rejection into undefined; most
 * outcomes then go to `tellAndReload`, which shows a toast and reads the order again. Deleting the
 * order differs: there is nothing left to read, so the opening list and the screen are told
 * instead. A question is only attached to its action here; asking it is up to the one who runs the
 * action.
 */
import {
  completePicture,
  copyPicture,
  deletePicture,
  editPicture,
  printOrderPicture,
  wechatPicture,
} from '#/assets/appPictures';
import { isAccepted, messageText } from '#/network/answers';
import { SESSION_EXPIRED } from '#/network/envelope';
import type { ApiEnvelope } from '#/network/HttpClient';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import type { AppNavigation } from '#/ui/ScreenProps';
import { completedProcessFlow } from '../../yarn/processFlow';
import {
  deleteYarnProduction,
  setFinishDetailState,
  shareProcessOrder,
  shareYarnProduction,
} from '../../yarn/productionApi';
import type { ProductionDetailParams } from '../../yarn/productionRoutes';
import type { ProductionProcess } from '../../yarn/productionSettings';
import { printYarnProduction, shareOnWechat } from '../../yarn/shareProduction';
import type { RetrieveRecord, SendOutRecord, YarnProduction } from '../../yarn/yarnProduction';
import { type ProcessOrderAction, sendProcessOrderAction } from '../processOrders';
import type { ActionGroup, RowAction } from '../RowActionSheet';

/**
 * Completion is offered below this state: at 1 it is, at 2 no longer.
 */
const COMPLETED_FROM = 2;

export interface DetailControl {
  order: YarnProduction;
  navigation: AppNavigation;
  /** Of the list from which the order was opened. */
  opener: Pick<ProductionDetailParams, 'date' | 'onDelete' | 'onComplete'>;
  reloadProductionDetail: (resetTab?: boolean) => Promise<void>;
  onDeleted: () => void;
}

/** What can be done with the order itself. */
export function orderActions({
  order,
  navigation,
  opener,
  reloadProductionDetail,
  onDeleted,
}: DetailControl): ActionGroup[] {
  const { id, yarn_production_state } = order;
  const { date = '', onDelete, onComplete } = opener;
  // Returns a function, so the form opens when the action runs and not while the list is built.
  // Its refresh passes no argument and so doesn't ask for the tab to be reset.
  const openForm = (type: 'edit' | 'copy') => () =>
    navigation.navigate('newProduct', { id, date, type, onRefresh: () => void reloadProductionDetail() });

  async function deleteOrder(): Promise<void> {
    const answer = await answerOf(deleteYarnProduction({ id }));
    // Without an answer, or with an expired session, nothing is told from here and the order
    // counts as still there.
    if (!answer || answer.status === SESSION_EXPIRED) return;
    if (!tell(answer, '删除成功', '删除失败')) return;
    // The list is told first, then the screen. `date` is the one handed over on opening, or empty
    // where there was none.
    onDelete?.(date, id);
    onDeleted();
  }

  async function completeOrder(): Promise<void> {
    const answer = await answerOf(setFinishDetailState({ ids: [id] }));
    if (!answer) return;
    // False for a refused answer, and then the list isn't told of a completion. The order is read
    // again either way.
    const processes = isAccepted(answer) && completedProcessFlow(answer);
    if (processes) onComplete?.(id, processes);
    await tellAndReload(answer, completion(), () => reloadProductionDetail());
  }

  const complete: RowAction = {
    ...labels.complete('生产'),
    question: { title: '确定生产已完成？', message: '将自动取消待外发数量并完成工序单' },
    run: completeOrder,
  };
  // The state is compared with undefined and not just tested, so that a state of 0 still offers
  // completion; an unknown state doesn't.
  return [
    {
      actions: [
        { ...labels.edit, run: openForm('edit') },
        { ...labels.delete, question: { title: '确定要删除该生产单吗？' }, run: deleteOrder },
        ...(yarn_production_state !== undefined && yarn_production_state < COMPLETED_FROM ? [complete] : []),
        { ...labels.wechat, run: () => shareOnWechat(navigation, () => shareYarnProduction({ id })) },
        { ...labels.print, run: () => printYarnProduction(id) },
        { ...labels.copy, run: openForm('copy') },
      ],
    },
  ];
}

interface SendOutEditing {
  editSendOut: (sendOut: SendOutRecord) => void;
  editRetrieve: (sendOut: SendOutRecord, retrieve: RetrieveRecord) => void;
}

/** What can be done with a send-out, and with each retrieve of it. */
export function sendOutActions(
  control: DetailControl,
  process: Pick<ProductionProcess, 'id' | 'name' | 'isRetrieved'>,
  sendOut: SendOutRecord,
  { editSendOut, editRetrieve }: SendOutEditing,
): ActionGroup[] {
  const { order, navigation, reloadProductionDetail } = control;
  const { process_order_id, process_order_no, retrieve: retrieves } = sendOut;
  // Names the send-out for both uses: sharing takes it as an object, printing as a path.
  const document = {
    id: order.id,
    order_print_type: 'processOrder',
    process_order_type: process.id,
    process_order_id,
  } as const;

  // The reload is handed on as it is, so it gets the success of the request as `resetTab`: a
  // deletion that worked resets the tab, a failed one leaves it.
  const remove = (action: ProcessOrderAction, fields: Record<string, unknown>) => () =>
    changeProcessOrder(order.id, action, process.id, reloadProductionDetail, fields);

  // Type 1 finishes the send-out, type 2 takes that back.
  const finish = (type: 1 | 2) => async () => {
    const fields = { process_order_id, type };
    const answer = await answerOf(
      sendProcessOrderAction(order.id, 'setFinishDetailState', process.id, fields),
    );
    // Resets the tab whatever the answer was, unlike `remove`.
    await tellAndReload(answer, completion(), () => reloadProductionDetail(true));
  };

  // Typed as a record over `SendOutAction`, so a new kind of action doesn't compile until it has
  // an entry. Which of them are shown, and in what order, is decided by `offeredActions`.
  const all: Record<SendOutAction, RowAction> = {
    edit: { ...labels.edit, run: () => editSendOut(sendOut) },
    delete: {
      ...labels.delete,
      question: { title: '确定要删除该外发吗？' },
      run: remove('delete', { outside: [{ id: sendOut.id, process_order_id }] }),
    },
    complete: {
      ...labels.complete(process.name),
      question: { title: `确定要完成该${process.name}吗？` },
      run: finish(1),
    },
    cancelComplete: {
      key: 'cancelComplete',
      label: `${process.name}未完成`,
      icon: completePicture,
      question: { title: `确定要取消完成该${process.name}吗？` },
      run: finish(2),
    },
    wechat: { ...labels.wechat, run: () => shareOnWechat(navigation, () => shareProcessOrder(document)) },
    print: {
      ...labels.print,
      run: () => printYarnProduction(order.id, `YarnProduction/view/${pathOf(document)}`),
    },
  };
  const actions = offeredActions(sendOut, process.isRetrieved).map(key => all[key]);
  // Where nothing is retrieved, one group headed by the send-out's number is enough. Otherwise the
  // send-out and each of its retrieves get a group of their own, as each retrieve is edited and
  // deleted by itself.
  if (!process.isRetrieved) return [{ title: process_order_no, actions }];

  return [
    { title: '外发单', actions },
    ...retrieves.map(retrieve => ({
      title: `取回单(${retrieve.fmd_process_order_retrieve_date})`,
      actions: [
        { ...labels.edit, run: () => editRetrieve(sendOut, retrieve) },
        {
          ...labels.delete,
          question: { title: '确定要删除该取回吗？' },
          run: remove('retrieveDelete', {
            retrieve: [{ process_order_retrieve_id: retrieve.process_order_retrieve_id, process_order_id }],
          }),
        },
      ],
    })),
  ];
}

type SendOutAction = 'edit' | 'delete' | 'complete' | 'cancelComplete' | 'wechat' | 'print';
/**
 * Neither state can be finished; only `FINISHED` can be reopened.
 */
const [ALL_BACK, FINISHED] = [2, 3];

/** What has brought goods back can't be changed any more, only finished. */
export function offeredActions(
  { process_order_state, retrieve }: Pick<SendOutRecord, 'process_order_state' | 'retrieve'>,
  isRetrieved: boolean,
): SendOutAction[] {
  // For a retrieved process: no retrieves yet gives edit and delete; one retrieve in state 1 gives
  // complete; state 2 with retrieves gives neither; state 3 with retrieves gives cancelComplete.
  // Sharing and printing follow in each case. A process without retrieving keeps edit and delete
  // and can't be finished here.
  const hasRetrieves = retrieve.length > 0;
  const canBeReopened = isRetrieved && process_order_state === FINISHED;
  const canBeFinished =
    isRetrieved && hasRetrieves && process_order_state !== ALL_BACK && process_order_state !== FINISHED;
  return [
    ...(isRetrieved && hasRetrieves ? [] : (['edit', 'delete'] as const)),
    ...(canBeReopened ? (['cancelComplete'] as const) : []),
    ...(canBeFinished ? (['complete'] as const) : []),
    'wechat',
    'print',
  ];
}

/** Takes back, cancels or deletes something of a process. */
export async function changeProcessOrder(
  orderId: string,
  action: ProcessOrderAction,
  processId: string | number,
  reload: (isDone: boolean) => Promise<void>,
  fields?: Record<string, unknown>,
): Promise<void> {
  const { showLoadingToast, hideToast } = useAppStore.getState().actions;
  showLoadingToast('请求数据中...');
  const answer = await answerOf(sendProcessOrderAction(orderId, action, processId, fields));
  // Comes before the outcome is told, as hiding the toast afterwards would take that message away.
  hideToast();
  await tellAndReload(answer, ['删除成功', '删除失败'], reload);
}

/**
 * Also reads the order after a failure: the answer may have been lost, or someone else was quicker. That is told last,
 * since an order that can't be read either takes the message away.
 */
async function tellAndReload(
  answer: ApiEnvelope | undefined,
  [done, failed]: readonly [string, string],
  reload: (isDone: boolean) => Promise<void>,
): Promise<void> {
  // No answer counts as not done: the order is read again, but no toast is shown.
  const isDone = isAccepted(answer);
  if (isDone) tell(answer, done, failed);
  await reload(isDone);
  if (answer && !isDone) tell(answer, done, failed);
}

/**
 * A function, so that `t` translates at the time of use and not when the module loads.
 */
function completion() {
  return ['操作成功', t('Operation failed')] as const;
}

/** It fails only where the app is too old, which the user has been told. */
function answerOf(request: Promise<ApiEnvelope>): Promise<ApiEnvelope | undefined> {
  return request.catch(() => undefined);
}

function tell(answer: ApiEnvelope, done: string, failed: string): boolean {
  const isDone = isAccepted(answer);
  // On failure the server's own message goes first; `failed` is shown where that is empty.
  showToast(isDone ? done : messageText(answer.info) || failed, 2000);
  return isDone;
}

/**
 * Joins names and values in the order in which they stand in the object, without the order's id,
 * which is handed over separately. A process 2 and a send-out 15 give
 * 'order_print_type/processOrder/process_order_type/2/process_order_id/15'.
 */
function pathOf(document: object): string {
  return Object.entries(document)
    .filter(([name]) => name !== 'id')
    .flat()
    .join('/');
}

/**
 * Shared by order and send-out, and spread into an action before its question and run are added.
 */
const labels = {
  edit: { key: 'edit', label: '编辑', icon: editPicture },
  delete: { key: 'delete', label: '删除', icon: deletePicture },
  // Takes the name because it is part of the label: '生产' gives '生产完成'.
  complete: (name: string) => ({ key: 'complete', label: `${name}完成`, icon: completePicture }),
  wechat: { key: 'wechat', label: '微信', icon: wechatPicture },
  print: { key: 'print', label: '打印', icon: printOrderPicture },
  copy: { key: 'copy', label: '复制', icon: copyPicture },
};
