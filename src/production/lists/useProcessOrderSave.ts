import { isAccepted, messageText } from '#/network/answers';
import { useSave } from '#/network/useSave';
import { showToast } from '#/store/showToast';
import { useAppActions } from '#/store/useAppStore';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { useSubmission } from '../yarn/useSubmission';
import { type ProcessOrderAction, sendProcessOrderAction } from './processOrders';

interface Options {
  orderId: string;
  processId: string;
  /** Why it can't be sent as it is. */
  findIssue: () => string | undefined;
  request: () => { action: ProcessOrderAction; fields: Record<string, unknown> };
  /** Reads the order again, also after a refusal, when nothing was stored. A saved popup stays open until then. */
  refresh: (mayBeStored: boolean) => unknown;
  onClose: () => void;
}

/** Stores what a popup holds of send-outs or of what came back. */
export function useProcessOrderSave({ orderId, processId, findIssue, request, refresh, onClose }: Options) {
  const { showLoadingToast, hideToast } = useAppActions();
  const submission = useSubmission(refresh);
  return useSave({
    async send() {
      const issue = findIssue();
      if (issue) {
        showToast(issue, 2000);
        return null;
      }
      const { action, fields } = request();
      showLoadingToast('保存中...');
      const answer = await submission.send(fields, body =>
        sendProcessOrderAction(orderId, action, processId, body),
      );
      hideToast();
      if (!isAccepted(answer)) {
        const message = messageText(answer.info) || '保存失败';
        runAfterStableLayout(() => showToast(message, 2000));
      }
      return answer;
    },
    async onSaved() {
      await refresh(true);
      if (!submission.tellUnsaved()) showToast('保存成功', 1000);
      onClose();
    },
  });
}
