import type { OrderViewAction } from '#/order/draft/OrderWorkflowContext';
import { OrderDetailNavigationHeader } from './OrderDetailNavigationHeader';
import { OrderEditNavigationHeader, type OrderEditNavigationHeaderProps } from './OrderEditNavigationHeader';

interface Props extends OrderEditNavigationHeaderProps {
  viewActions: readonly OrderViewAction[];
  onViewAction: (action: OrderViewAction) => void;
}

/** The bar of every order screen: with its actions while the order is viewed, else with the save button. */
export function OrderNavigationHeader({ viewActions, onViewAction, ...rest }: Props) {
  if (rest.mode !== 'view') return <OrderEditNavigationHeader {...rest} />;
  return (
    <OrderDetailNavigationHeader
      config={rest.config}
      actions={viewActions}
      onBack={rest.onBack}
      onViewAction={onViewAction}
    />
  );
}
