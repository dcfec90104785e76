import type { ReactElement } from 'react';
import { useQuestion } from '#/ui/dialog/useQuestion';
import { useTranslate } from '#/ui/language/useTranslate';

/** Asks before the entry at an index goes. The owner draws the question. */
export function useDeleteQuestion(remove: (index: number) => void): {
  askToDelete: (index: number) => void;
  deleteQuestion: ReactElement;
} {
  const t = useTranslate();
  const { ask, question } = useQuestion();
  return {
    askToDelete: index => ask(t('Are you sure you want to delete it'), () => remove(index)),
    deleteQuestion: question,
  };
}
