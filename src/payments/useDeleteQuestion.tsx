/*
 * One index is the whole state: a number opens the dialog, `undefined` closes it, and
 * `askToDelete` is the setter itself.
 */
import { type ReactElement, useState } from 'react';
import { ConfirmDialog } from '#/ui/dialog/ConfirmDialog';
import { useTranslate } from '#/ui/language/useTranslate';

/** Asks before the entry at an index goes. The owner draws the question. */
export function useDeleteQuestion(remove: (index: number) => void): {
  askToDelete: (index: number) => void;
  deleteQuestion: ReactElement;
} {
  const t = useTranslate();
  const [index, setIndex] = useState<number>();
  const deleteQuestion = (
    <ConfirmDialog
      visible={index !== undefined}
      message={t('Are you sure you want to delete it')}
      cancelText={t('Cancel')}
      confirmText={t('Confirm')}
      onCancel={() => setIndex(undefined)}
      onConfirm={() => {
        // Clearing takes effect at the next render, so `index` below still holds the entry that
        // was asked about.
        setIndex(undefined);
        // Compared with `undefined` because 0 is a valid index.
        if (index !== undefined) remove(index);
      }}
    />
  );
  return { askToDelete: setIndex, deleteQuestion };
}
