import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { useSameFunction } from '#/utils/useSameFunction';

interface LogicalInput {
  /** Compared by identity. */
  id: object;
  dismiss: () => void;
}

export interface InputFocusCoordinator {
  activate(input: LogicalInput): void;
  deactivate(id: object): void;
  dismissActive(): void;
}

/** At most one input without native keyboard focus is active at a time; nothing redraws when it changes. */
export function createInputFocusCoordinator(): InputFocusCoordinator {
  let active: LogicalInput | null = null;

  function dismissActive() {
    const dismissed = active;
    // Cleared first, so that a dismissed input may activate or deactivate again.
    active = null;
    dismissed?.dismiss();
  }

  return {
    activate(input) {
      if (active?.id !== input.id) dismissActive();
      active = input;
    },
    deactivate(id) {
      if (active?.id === id) active = null;
    },
    dismissActive,
  };
}

const CoordinatorContext = createContext<InputFocusCoordinator | null>(null);

export function InputFocusCoordinatorProvider({ children }: { children: ReactNode }) {
  const [coordinator] = useState(createInputFocusCoordinator);
  return <CoordinatorContext value={coordinator}>{children}</CoordinatorContext>;
}

/**
 * For a control that takes input without the native keyboard focus, or that owns a dropdown: `dismiss` is
 * called when another input becomes active.
 */
export function useLogicalInputFocus(dismiss: () => void): { activate(): void; deactivate(): void } {
  const coordinator = useContext(CoordinatorContext);
  const latestDismiss = useSameFunction(dismiss);
  const [input] = useState(() => ({ id: {}, dismiss: latestDismiss }));

  useEffect(() => () => coordinator?.deactivate(input.id), [coordinator, input]);

  return {
    activate: () => coordinator?.activate(input),
    deactivate: () => coordinator?.deactivate(input.id),
  };
}

/**
 * Around the text input of a control that is a logical input itself: taking the focus must not dismiss the control,
 * which dismisses the others as it becomes active.
 */
export function OwnLogicalFocus({ children }: { children: ReactNode }) {
  return <CoordinatorContext value={null}>{children}</CoordinatorContext>;
}

/** Closes whatever logical input is active; nothing outside a provider. */
export function useDismissActiveLogicalInput(): (() => void) | undefined {
  return useContext(CoordinatorContext)?.dismissActive;
}
