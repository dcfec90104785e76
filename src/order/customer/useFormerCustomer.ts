import { useEffect, useRef } from 'react';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';

type WithCustomer = Pick<OrderDraft, 'customerId'>;

/** Remembers whoever is being typed over: chosen again after a slip, they are no other customer. */
export function useFormerCustomer(mode: OrderMode) {
  const typedOver = useRef('');
  useEffect(() => {
    typedOver.current = '';
  }, [mode]);
  const idBefore = ({ customerId }: WithCustomer) => customerId || typedOver.current;
  return {
    idBefore,
    typeOver(draft: WithCustomer): void {
      typedOver.current = idBefore(draft);
    },
    forget(): void {
      typedOver.current = '';
    },
  };
}
