/*
 * Lists what the user still has to fill in before a return order can be saved. A missing customer
 * or an empty order is reported alone; otherwise company, salesman and date are checked together,
 * so several issues can come back at once. An empty list means that these checks found nothing.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderValidationIssue } from '#/order/draft/OrderWorkflowConfig';
import { requiredIssue } from '#/order/form/requiredIssue';
import {
  hasDefaultReference,
  salesOrderSupportsMultipleBasics,
  salesOrderUserBasicIds,
} from '#/order/lines/salesOrderPolicies';
import { salesmanRequired } from '#/sales-order/salesOrderSettings';
import { unknownCustomerIssue } from '#/sales-order/salesOrderValidation';
import { trimmedText } from '#/utils/textOf';

/** What keeps a return order from being saved. The first two leave nothing else to check. */
export function returnOrderValidationIssues(draft: OrderDraft): OrderValidationIssue[] {
  if (isEmpty(draft.customerId)) {
    const { message } = unknownCustomerIssue(draft) ?? requiredIssue('Customers');
    return [{ message }];
  }
  if (draft.items.length === 0) {
    return [{ message: t('Please add product first'), revealSelectedProducts: true }];
  }
  // Either the id or the name is enough to count as a company.
  const lacksCompany = isEmpty(draft.basicId) && isEmpty(draft.basicName);
  // A user with exactly one company has nothing to choose and isn't asked; with none or several
  // the field is required.
  const choosesCompany = salesOrderSupportsMultipleBasics() && salesOrderUserBasicIds().length !== 1;
  const issues = [
    lacksCompany && choosesCompany && requiredIssue('Corporate name', 'basicName'),
    salesmanRequired() &&
      !hasDefaultReference(draft.salesmanId, draft.salesmanName) &&
      requiredIssue('Salesman', 'salesman'),
    isEmpty(draft.saleDate) && requiredIssue('return_date', 'saleDate'),
  ];
  // Each condition that doesn't apply leaves false in the list, which is dropped here.
  return issues.filter(issue => issue !== false);
}

function isEmpty(value: unknown): boolean {
  return trimmedText(value) === '';
}
