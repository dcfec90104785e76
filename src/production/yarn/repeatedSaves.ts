import { Alert } from 'react-native';
import { isOrderSubmissionRepeat } from '#/network/answers';

/**
 * For a screen that saves with tokens. If an answer was lost, the next press sends the same token again: the server then
 * stores nothing, and repeats its first answer, also if something has changed since.
 */
export function createSentSaves() {
  let apiToken = '';
  let contents = '';
  let hasChanged = false;
  return {
    /** Before a request goes out. */
    remember(token: string, request: object): void {
      const next = JSON.stringify(request);
      hasChanged = token === apiToken && (hasChanged || next !== contents);
      apiToken = token;
      contents = next;
    },
    /** After an accepted answer: tells the user of changes that weren't stored, and whether there are any. */
    tellUnsaved(answer: unknown): boolean {
      const isUnsaved = hasChanged && isOrderSubmissionRepeat(answer);
      if (isUnsaved) Alert.alert('提示', '之前的提交已保存，此后的修改未保存，请核对');
      return isUnsaved;
    },
  };
}
