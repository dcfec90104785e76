import { type ReactElement, useState } from 'react';
import { useTranslate } from '../language/useTranslate';
import { ConfirmDialog } from './ConfirmDialog';

interface Question {
  message: string;
  onConfirm: () => unknown;
}

/**
 * Asks before something is done; the owner draws the question. Unlike after the phone's own question box, a second tap
 * on an answer reaches nothing beneath.
 */
export function useQuestion(): {
  ask: (message: string, onConfirm: () => unknown) => void;
  isAsking: boolean;
  question: ReactElement;
} {
  const t = useTranslate();
  const [asked, setAsked] = useState<Question>();
  const isAsking = asked !== undefined;
  const question = (
    <ConfirmDialog
      visible={isAsking}
      message={asked?.message ?? ''}
      cancelText={t('Cancel')}
      confirmText={t('Confirm')}
      onCancel={() => setAsked(undefined)}
      onConfirm={() => {
        setAsked(undefined);
        void asked?.onConfirm();
      }}
    />
  );
  return { ask: (message, onConfirm) => setAsked({ message, onConfirm }), isAsking, question };
}
