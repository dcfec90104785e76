/*
 * Builds the message for a required field left empty; without a `fieldKey` that property is
 * absent.
 */
import { t } from '#/bridge/platform';
import type { OrderValidationIssue } from '#/order/draft/OrderWorkflowConfig';

export function requiredIssue(labelKey: string, fieldKey?: string): OrderValidationIssue {
  return { ...(fieldKey && { fieldKey }), message: `${t(labelKey)}：${t('Can not be empty')}` };
}
