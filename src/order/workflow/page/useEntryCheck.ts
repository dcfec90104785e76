import { useState } from 'react';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderValidationIssue, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';

/** What has to be entered before products are, such as the company. The form shows it once it has stood in the way. */
export function useEntryCheck(
  { productEntry }: OrderWorkflowConfig,
  draft: OrderDraft,
  getDraft: () => OrderDraft,
) {
  const { objectForNestedKeyPath: read } = useAppFixedConfig();
  const [isAsked, setAsked] = useState(false);
  return {
    entryIssue: isAsked ? productEntry?.validateBeforeOpen?.(draft, read) : undefined,
    findEntryIssue(): OrderValidationIssue | null | undefined {
      const issue = productEntry?.validateBeforeOpen?.(getDraft(), read);
      if (issue) setAsked(true);
      return issue;
    },
  };
}
