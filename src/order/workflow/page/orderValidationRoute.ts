import type { OrderValidationIssue } from '#/order/draft/OrderWorkflowConfig';

/** Where the issues of an order are shown. */
export interface OrderValidationRoute {
  /** By field of the "more" form. */
  fieldErrors?: Record<string, string>;
  focusFieldKey?: string;
  revealsSelectedProducts: boolean;
}

/** `entryIssue` keeps products from being entered; it comes first. */
export function routeOrderIssues(
  entryIssue: OrderValidationIssue | null | undefined,
  validationIssues: readonly OrderValidationIssue[],
  isPrimaryFieldRevealed: boolean,
): OrderValidationRoute {
  const issues = entryIssue ? [entryIssue, ...validationIssues] : validationIssues;
  const fieldErrors: Record<string, string> = {};
  for (const { message, fieldKey, revealPrimaryField } of issues) {
    if (fieldKey && !revealPrimaryField) fieldErrors[fieldKey] ??= message;
  }
  const [firstKey] = Object.keys(fieldErrors);
  return {
    fieldErrors: firstKey === undefined ? undefined : fieldErrors,
    focusFieldKey: isPrimaryFieldRevealed ? undefined : firstKey,
    revealsSelectedProducts: validationIssues.some(issue => issue.revealSelectedProducts),
  };
}
