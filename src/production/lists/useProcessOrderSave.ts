import { isAccepted } from '#/network/answers';
import { useSave } from '#/network/useSave';
import { useAppActions } from '#/store/useAppStore';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { textOf } from '#/utils/textOf';
import { useSentSaves } from '../yarn/repeatedSaves';
import { type ProcessOrderAction, sendProcessOrderAction } from './processOrders';

const TOLD_LONGER = 2000;

interface Options {
  orderId: string;
  processId: string;
  /** Why it can't be sent as it is. */
  findIssue: () => string | undefined;
  request: () => { action: ProcessOrderAction; fields: Record<string, unknown> };
  /** The popup stays open until this has ended. */
  onSaved: () => unknown;
  onClose: () => void;
}

/** Stores what a popup holds of send-outs or of what came back. */
export function useProcessOrderSave({ orderId, processId, findIssue, request, onSaved, onClose }: Options) {
  const { showToast, showLoadingToast, hideToast } = useAppActions();
  const sent = useSentSaves(onSaved);
  return useSave({
    async send(api_token) {
      const issue = findIssue();
      if (issue) {
        showToast({ message: issue, duration: TOLD_LONGER });
        return null;
      }
      const { action, fields } = request();
      sent.remember(api_token, fields);
      showLoadingToast('保存中...');
      const answer = await sendProcessOrderAction(orderId, action, processId, { ...fields, api_token });
      hideToast();
      sent.hear(answer);
      if (!isAccepted(answer)) {
        const message = textOf(answer.info) || '保存失败';
        runAfterStableLayout(() => showToast({ message, duration: TOLD_LONGER }));
      }
      return answer;
    },
    async onSaved(answer) {
      await onSaved();
      if (!sent.tellUnsaved(answer)) showToast({ message: '保存成功' });
      onClose();
    },
  });
}
