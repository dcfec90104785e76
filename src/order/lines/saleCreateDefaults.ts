import type { ConfigReader } from './configReading';
import {
  hasDefaultReference,
  resolveSalesOrderCreateBasicPatch,
  resolveSalesOrderCreateSalesmanPatch,
  type SalesmanPatch,
  salesOrderCreateSalesmanConfig,
} from './salesOrderPolicies';

/** Company and salesman of a new order, for a configuration that arrives when the order is open already. */

interface CreateDraft {
  basicId?: string;
  basicName?: string;
  salesmanId?: string;
  salesmanName?: string;
  customerId?: string;
  document?: { kind?: string };
}

/** Whether the user has left these fields alone, so that a late default may still fill them. */
type CanFill = (
  ...keys: ('basicId' | 'basicName' | 'salesmanId' | 'salesmanName' | 'customerId')[]
) => boolean;

/** Differs whenever another salesman would be proposed. */
export function saleCreateSalesmanConfigKey(read: ConfigReader): string {
  const { mode, value } = salesOrderCreateSalesmanConfig(read);
  return JSON.stringify({ mode, value });
}

export function resolveMissingSaleCompany(
  draft: CreateDraft,
  read: ConfigReader,
  canApply: CanFill,
): { basicId?: string } {
  if (hasDefaultReference(draft.basicId, draft.basicName) || !canApply('basicId', 'basicName')) return {};
  return resolveSalesOrderCreateBasicPatch(read, draft.document?.kind);
}

export async function resolveMissingSaleSalesman(
  draft: CreateDraft,
  read: ConfigReader,
  { canApply }: { canApply: CanFill },
): Promise<SalesmanPatch> {
  const mayFill = () => canApply('salesmanId', 'salesmanName');
  if (hasDefaultReference(draft.salesmanId, draft.salesmanName) || !mayFill()) return {};
  const { mode, value } = salesOrderCreateSalesmanConfig(read);
  // In this mode a customer brings their own salesman.
  const followsCustomer = mode === '3';
  if (value === '' || (followsCustomer && hasDefaultReference(draft.customerId, ''))) return {};

  const patch = await resolveSalesOrderCreateSalesmanPatch(read);
  return mayFill() && (!followsCustomer || canApply('customerId')) ? patch : {};
}
