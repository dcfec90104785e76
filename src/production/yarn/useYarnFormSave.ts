import { useRef } from 'react';
import { Alert } from 'react-native';
import { isAccepted } from '#/network/answers';
import type { ApiEnvelope } from '#/network/HttpClient';
import { useSave } from '#/network/useSave';
import { useAppActions } from '#/store/useAppStore';
import type { YarnFormStore } from './createYarnForm';
import { typedKnitterIssue } from './processSendOuts';
import { insertYarnProduction, updateYarnProduction } from './productionApi';
import { useSubmission } from './useSubmission';
import { saveIssue, todayOf } from './yarnForm';

const TIMEOUT = 7500;

interface Options {
  form: YarnFormStore;
  isEdit: boolean;
  /** The screen was left after a save that failed. */
  onLeftUnsaved: (mayBeStored: boolean) => void;
  /** `hasUnsaved`: the server has stored an earlier version, as the user has been told. */
  onSaved: (answer: ApiEnvelope, hasUnsaved: boolean) => void;
}

export function useYarnFormSave({ form, isEdit, onLeftUnsaved, onSaved }: Options) {
  const { showToast, hideToast } = useAppActions();
  const submission = useSubmission(onLeftUnsaved);
  /** The form stays filled after a save, and would be stored as a second order. */
  const stored = useRef<{ contents: string; answer: ApiEnvelope }>(undefined);
  const save = useSave({
    async send() {
      const issue = saveIssue(form.getState()) ?? typedKnitterIssue(form.getState());
      if (issue) {
        showToast({ message: issue });
        return null;
      }
      // The day alone makes it no other order.
      const undated = form.payload('');
      const contents = JSON.stringify(undated);
      if (stored.current?.contents === contents) return stored.current.answer;
      const answer = await submission.send(
        form.payload(todayOf(form.getState())),
        body => inTime(signal => (isEdit ? updateYarnProduction : insertYarnProduction)(body, { signal })),
        undated,
      );
      if (answer === 'late') {
        hideToast();
        Alert.alert('提示', '网络超时，请稍后重试');
        return null;
      }
      if (isAccepted(answer)) stored.current = { contents, answer };
      return answer;
    },
    onSaved: answer => onSaved(answer, submission.tellUnsaved()),
    // An edited order is left after a moment: until then a press would store it once more.
    staysOpen: !isEdit,
  });
  function beginNext(): void {
    stored.current = undefined;
    form.reset();
  }
  return { ...save, beginNext };
}

/** Gives a request up that takes too long. */
async function inTime<Answer>(request: (signal: AbortSignal) => Promise<Answer>): Promise<Answer | 'late'> {
  const abort = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<'late'>(resolve => {
    timer = setTimeout(() => {
      resolve('late');
      abort.abort();
    }, TIMEOUT);
  });
  try {
    return await Promise.race([request(abort.signal), late]);
  } finally {
    clearTimeout(timer);
  }
}
