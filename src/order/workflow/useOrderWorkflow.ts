import { createContext, useContext } from 'react';
import type { OrderWorkflowContext } from '#/order/draft/OrderWorkflowContext';

export const OrderWorkflow = createContext<OrderWorkflowContext | undefined>(undefined);

/** The order of the screen that the caller is drawn in. */
export function useOrderWorkflow(): OrderWorkflowContext {
  const workflow = useContext(OrderWorkflow);
  if (!workflow) throw new Error('useOrderWorkflow must be used inside OrderWorkflowProvider');
  return workflow;
}
