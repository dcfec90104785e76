import { useEffect, useEffectEvent, useState } from 'react';
import { Alert } from 'react-native';
import { isAnswered, isOrderSubmissionRepeat } from '#/network/answers';

/**
 * For a screen that saves with tokens. If an answer was lost, the next press sends the same token again: the server then
 * stores nothing, and repeats its first answer, also if something has changed since.
 */
function createSentSaves() {
  let apiToken = '';
  let contents = '';
  let hasChanged = false;
  let isUnheard = false;
  return {
    /** Before a request goes out. */
    remember(token: string, request: object): void {
      const next = JSON.stringify(request);
      hasChanged = token === apiToken && (hasChanged || next !== contents);
      apiToken = token;
      contents = next;
      isUnheard = true;
    },
    /** Whatever came back, an error too. */
    hear(answer: unknown): void {
      if (isAnswered(answer)) isUnheard = false;
    },
    /** After an accepted answer: tells the user of changes that weren't stored, and whether there are any. */
    tellUnsaved(answer: unknown): boolean {
      const isUnsaved = hasChanged && isOrderSubmissionRepeat(answer);
      if (isUnsaved) Alert.alert('提示', '之前的提交已保存，此后的修改未保存，请核对');
      return isUnsaved;
    },
    /** The server may have stored something of which the app knows nothing. */
    isUnheard: () => isUnheard,
  };
}

/**
 * Who gives up after a lost answer must see what the server has stored, or enters it a second time: `refresh` then reads
 * it for the screen below.
 */
export function useSentSaves(refresh: () => unknown) {
  const [saves] = useState(createSentSaves);
  const leave = useEffectEvent(() => {
    if (saves.isUnheard()) void refresh();
  });
  useEffect(() => () => leave(), []);
  return saves;
}
