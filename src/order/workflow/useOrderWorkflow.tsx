import { createContext, type ReactNode, useContext, useLayoutEffect, useState } from 'react';
import { createStore, type StoreApi, useStore } from 'zustand';
import type { OrderWorkflowContext } from '#/order/draft/OrderWorkflowContext';

/** Holds the store, not the order itself: React would search the whole page for readers at every typed key. */
const WorkflowStore = createContext<StoreApi<OrderWorkflowContext> | undefined>(undefined);

interface Props {
  value: OrderWorkflowContext;
  children?: ReactNode;
}

export function OrderWorkflow({ value, children }: Props) {
  const [store] = useState(() => createStore(() => value));
  useLayoutEffect(() => store.setState(value, true), [store, value]);
  return <WorkflowStore value={store}>{children}</WorkflowStore>;
}

/** The order of the screen that the caller is drawn in. */
export function useOrderWorkflow(): OrderWorkflowContext {
  const store = useContext(WorkflowStore);
  if (!store) throw new Error('useOrderWorkflow must be used inside OrderWorkflowProvider');
  return useStore(store);
}
