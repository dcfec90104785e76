import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Alert } from 'react-native';
import { createSubmission, type Submission } from '#/network/createSubmission';

/**
 * For what a screen or popup stores. Who leaves it after a lost answer must see what the server has, or enters it a
 * second time: `refresh` then reads it for the screen below, once the save has ended.
 */
export function useSubmission(refresh: () => unknown) {
  const [submission] = useState(createSubmission);
  const isSending = useRef(false);
  const hasLeft = useRef(false);

  function showUnheard(): void {
    if (hasLeft.current && !isSending.current && submission.isUnheard()) void refresh();
  }

  const leave = useEffectEvent(() => {
    hasLeft.current = true;
    showUnheard();
  });
  useEffect(() => {
    hasLeft.current = false;
    return () => leave();
  }, []);

  const send: Submission['send'] = (record, post) => {
    isSending.current = true;
    return submission.send(record, post).finally(() => {
      isSending.current = false;
      showUnheard();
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
