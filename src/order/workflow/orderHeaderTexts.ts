import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { trimmedText } from '#/utils/textOf';

/** Views hand over their own `translate`: what they read without it stays in the language of the first drawing. */
type Translate = typeof t;

export function resolveOrderTitle(
  { titleKeys, titles }: OrderWorkflowConfig,
  mode: OrderMode,
  translate: Translate = t,
): string {
  const key = titleKeys?.[mode];
  return key ? translate(key) : titles[mode];
}

export function resolveOrderEditTitle(
  config: OrderWorkflowConfig,
  draft: OrderDraft,
  translate: Translate = t,
): string {
  const own = config.header?.editTitle?.(draft);
  if (own) return own;
  const title = resolveOrderTitle(config, 'edit', translate);
  const { documentNumber } = config;
  if (!documentNumber || documentNumber.appendToEditTitle === false) return title;
  return `${title} ${trimmedText(draft.orderNo)}`.trimEnd();
}

export function resolveOrderPrimaryActionLabel(
  { primaryActionLabelKey, primaryActionLabel = '' }: OrderWorkflowConfig,
  translate: Translate = t,
): string {
  return primaryActionLabelKey ? translate(primaryActionLabelKey) : primaryActionLabel;
}

/** Stands beside the back arrow while an order is entered. */
export function resolveOrderBackLabel({ header }: OrderWorkflowConfig, translate: Translate = t): string {
  return header?.backLabelKey ? translate(header.backLabelKey) : (header?.backLabel ?? '');
}
