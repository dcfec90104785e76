/*
 * Holds what the detail's popup shows and fills it in one of four ways. Three ask the server first
 * and set the goods only after a usable answer, so a failed request leaves the popup as it was. A
 * new retrieve needs no request, since its send-out is already at hand. `close` compares with the
 * goods of its own render, and therefore each opening has to set a new object.
 */
import { useState } from 'react';
import { generateUniqueKey } from '#/utils/randomText';
import type { RetrieveRecord, SendOutRecord } from '../../yarn/yarnProduction';
import { readRetrieveToEdit, readSendOutProposal, type SendOutProposal } from '../processOrders';
import { useProcessOrderRequest } from '../useProcessOrderRequest';

/** What the detail's popup shows. */
export type EditedGoods = {
  /** Each opening begins anew. */
  key: string;
  /**
   * The process from which the popup was opened, kept because the goods don't name it.
   */
  processId: string;
} & (
  | { kind: 'sendOut'; proposal: SendOutProposal; isCancelled: boolean; edited?: SendOutRecord }
  | { kind: 'retrieve'; sendOut: SendOutRecord; edited?: RetrieveRecord }
);

/** Opens the popup for send-outs and retrieves, for most of them once the server has told of them. */
export function useEditedGoods(orderId: string, isWanted: () => boolean, refresh: () => unknown) {
  const [goods, setGoods] = useState<EditedGoods>();
  const request = useProcessOrderRequest(isWanted, refresh);
  const texts = { loading: '获取数据中...', failed: '获取数据失败' };

  async function openSendOutPopup(processId: string, isCancelled = false): Promise<void> {
    // The field is sent only for cancelled goods, and `isCancelled` is kept with the proposal so
    // that the popup still knows it.
    const fields = isCancelled ? { is_cancel: 1 } : undefined;
    const rs = await request(orderId, 'add', processId, { ...texts, fields });
    if (!rs) return;
    const proposal = readSendOutProposal(rs);
    setGoods({ key: generateUniqueKey(), kind: 'sendOut', processId, proposal, isCancelled });
  }

  async function openSendOutEditor(processId: string, edited: SendOutRecord): Promise<void> {
    const fields = { process_order_id: edited.process_order_id };
    const rs = await request(orderId, 'edit', processId, { ...texts, fields });
    if (!rs) return;
    const proposal = readSendOutProposal(rs);
    // The proposal comes fresh from the server, while `edited` stays the record that the caller
    // had.
    setGoods({ key: generateUniqueKey(), kind: 'sendOut', processId, proposal, isCancelled: false, edited });
  }

  function openRetrievePopup(processId: string, sendOut: SendOutRecord): void {
    setGoods({ key: generateUniqueKey(), kind: 'retrieve', processId, sendOut });
  }

  async function openRetrieveEditor(
    processId: string,
    sendOut: SendOutRecord,
    { process_order_retrieve_id }: RetrieveRecord,
  ): Promise<void> {
    const fields = { process_order_id: sendOut.process_order_id, process_order_retrieve_id };
    // Replaces the loading text of `texts`, so it has to come after the spread.
    const loading = '请求数据中...';
    const rs = await request(orderId, 'retrieveEdit', processId, { ...texts, loading, fields });
    if (!rs) return;
    // Unlike for a send-out, `edited` is read from the answer and not taken from the caller, who
    // gives only its id.
    const edited = readRetrieveToEdit(rs);
    setGoods({ key: generateUniqueKey(), kind: 'retrieve', processId, sendOut, edited });
  }

  return {
    goods,
    openSendOutPopup,
    openSendOutEditor,
    openRetrievePopup,
    openRetrieveEditor,
    /** A save that ends late must not close what was opened since. */
    close: () => setGoods(current => (current === goods ? undefined : current)),
  };
}
