import type { ComponentProps } from 'react';
import { SalesOrderHeaderTitle } from '#/order/customer/SalesOrderHeaderTitle';

/** The customer's row of a return order. Customers without a tax rate bring that of their country. */
export function ReturnOrderHeaderTitle(props: ComponentProps<typeof SalesOrderHeaderTitle>) {
  return <SalesOrderHeaderTitle {...props} useEffectiveTaxRate={true} />;
}
