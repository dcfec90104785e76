import type { OrderDraft } from '#/order/draft/OrderDraft';
import type {
  OrderDocumentNumberConfig,
  OrderMode,
  OrderWorkflowConfig,
} from '#/order/draft/OrderWorkflowConfig';
import type { OrderMoreFormFieldConfig } from '#/order/draft/orderMoreForm';
import type { OrderDocumentNumberPolicy } from '#/order/lines/salesOrderDocumentNumber';
import { trimmedText } from '#/utils/textOf';

/** When an order's number can be seen, changed and sent; and what the page is called. */

export function createOrderDocumentNumberField(config: OrderDocumentNumberConfig): OrderMoreFormFieldConfig {
  const access = (draft: OrderDraft) => resolveOrderDocumentNumberAccess(config.resolvePolicy(draft), draft);
  return {
    key: 'orderNo',
    // Read at each drawing, since the language may change.
    get label() {
      return `${config.labelKey ? t(config.labelKey) : (config.label ?? '')} *`;
    },
    type: 'text',
    inputPlaceholder: '',
    getValue: draft => draft.orderNo,
    setValue: (_, value) => ({ orderNo: value }),
    visible: draft => access(draft).visible,
    editable: draft => access(draft).editable,
  };
}

export function resolveOrderDocumentNumberAccess(
  { assignment, edit }: OrderDocumentNumberPolicy,
  draft: OrderDraft,
): { visible: boolean; editable: boolean } {
  const isSaved = trimmedText(draft.document.meta.id) !== '';
  const isOpen = isSaved ? edit === 'editable' : assignment !== 'server';
  return { visible: isOpen, editable: isOpen };
}

export function shouldSubmitOrderDocumentNumber(
  { assignment, edit }: OrderDocumentNumberPolicy,
  operation: 'insert' | 'update',
): boolean {
  return operation === 'insert' ? assignment !== 'server' : edit === 'editable';
}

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
