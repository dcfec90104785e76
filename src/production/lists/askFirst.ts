import { Alert } from 'react-native';

export interface Question {
  title: string;
  message?: string;
}

export interface Answers {
  no: string;
  yes: string;
}

/** For the screens whose texts are the same in every language. */
export const chineseAnswers: Answers = { no: '取消', yes: '确定' };

/** Only a yes goes on. */
export function askFirst({ title, message }: Question, { no, yes }: Answers, goOn: () => void): void {
  Alert.alert(title, message, [
    { text: no, style: 'cancel' },
    { text: yes, style: 'destructive', onPress: goOn },
  ]);
}
