import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Alert } from 'react-native';
import { isRefused } from '#/network/answers';
import { createSubmission, type Submission } from '#/network/createSubmission';

/**
 * For what a screen or popup stores. Who leaves it after a lost answer must see what the server has, or enters it a
 * second time; after a refusal, too, since a colleague may have been quicker. `refresh` then reads it for the screen
 * below, once the save has ended.
 */
export function useSubmission(refresh: (mayBeStored: boolean) => unknown) {
  const [submission] = useState(createSubmission);
  const isSending = useRef(false);
  const wasRefused = useRef(false);
  const hasLeft = useRef(false);

  function showUnsaved(): void {
    if (!hasLeft.current || isSending.current) return;
    const mayBeStored = submission.isUnheard();
    if (mayBeStored || wasRefused.current) void refresh(mayBeStored);
  }

  const leave = useEffectEvent(() => {
    hasLeft.current = true;
    showUnsaved();
  });
  useEffect(() => {
    hasLeft.current = false;
    return () => leave();
  }, []);

  const send: Submission['send'] = (record, post, contents) => {
    isSending.current = true;
    return submission
      .send(record, post, contents)
      .then(answer => {
        wasRefused.current = isRefused(answer);
        return answer;
      })
      .finally(() => {
        isSending.current = false;
        showUnsaved();
      });
  };

  return {
    send,
    /** After an accepted answer: tells the user of changes that weren't stored, and whether there are any. */
    tellUnsaved(): boolean {
      if (submission.isOutdated()) Alert.alert('提示', '之前的提交已保存，此后的修改未保存，请核对');
      return submission.isOutdated();
    },
  };
}
