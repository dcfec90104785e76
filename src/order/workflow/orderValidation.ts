/*
 * Gathers the issues that hold up a save or belong to a restored draft, and thins them out as the
 * order changes. The answers of the config's own validators are joined with a check of the "more"
 * form for texts without a chosen record, then merged to one issue for each field. No state is
 * kept here: the caller holds the list and passes it back in after a change.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type {
  OneOrMany,
  OrderValidationIssue,
  OrderWorkflowArgs,
  OrderWorkflowConfig,
} from '#/order/draft/OrderWorkflowConfig';
import type { OrderMoreFormFieldConfig, OrderMoreFormSection } from '#/order/draft/orderMoreForm';
import { trimmedText } from '#/utils/textOf';

/** What keeps an order from being saved. */
export function collectSaveIssues(
  config: OrderWorkflowConfig,
  args: OrderWorkflowArgs,
): OrderValidationIssue[] {
  const own = issuesOf(config.validate?.(args));
  // They come first: the user sees only one of these at a time.
  if (own.some(isToldByToast)) return own;
  return withReferenceIssues(config, args.draft, own);
}

export function collectRestoredIssues(
  config: OrderWorkflowConfig,
  args: OrderWorkflowArgs,
): OrderValidationIssue[] {
  // Unlike at a save, an issue told by toast doesn't hold back the reference issues here.
  return withReferenceIssues(config, args.draft, issuesOf(config.validateRestoredDraft?.(args)));
}

/** Only an issue of a row of the "more" form is shown at its place alone. */
export function isToldByToast({ fieldKey, revealPrimaryField }: OrderValidationIssue): boolean {
  return !fieldKey || revealPrimaryField === true;
}

export function validateOrderMoreFormReferences(
  sections: readonly OrderMoreFormSection[],
  draft: OrderDraft,
): OrderValidationIssue | undefined {
  return collectOrderMoreFormReferenceIssues(sections, draft)[0];
}

/** Fields whose text names no record, since none was chosen. */
export function collectOrderMoreFormReferenceIssues(
  sections: readonly OrderMoreFormSection[],
  draft: OrderDraft,
): OrderValidationIssue[] {
  return sections
    .flatMap(({ fields }) => fields)
    .filter(field => isUnknownReference(field, draft))
    .map(({ key, notFoundMessage, validationLabel, labelKey, label }) => ({
      fieldKey: key,
      message:
        notFoundMessage ||
        `${validationLabel || (labelKey ? t(labelKey) : (label ?? ''))}：${t('not_exist')}`,
    }));
}

function isUnknownReference(field: OrderMoreFormFieldConfig, draft: OrderDraft): boolean {
  // Fields without getSelectionId are free text. Only an explicit false hides a field; one without
  // a visible function is checked.
  if (!field.getSelectionId || field.visible?.(draft) === false) return false;
  const id = trimmedText(field.getSelectionId(draft));
  // An id of '0' counts as none: the text 'Lea' with id '0' is an issue, while an empty text is
  // fine with any id.
  return trimmedText(field.getValue(draft)) !== '' && (id === '' || id === '0');
}

/** What is left of the issues once the user, or the app, has changed the order. */
export function issuesAfterChange(
  issues: readonly OrderValidationIssue[],
  config: OrderWorkflowConfig,
  former: OrderDraft,
  next: OrderDraft,
): readonly OrderValidationIssue[] {
  if (issues.length === 0) return issues;
  // Only the fields of the form as it is for the next draft are compared, each read from both
  // drafts.
  const changed = new Set(
    moreFormSections(config, next)
      .flatMap(({ fields }) => fields)
      .filter(field => field.getValue(former) !== field.getValue(next))
      .map(({ key }) => key),
  );
  return issues.filter(({ fieldKey, revealPrimaryField }) => {
    if (revealPrimaryField && fieldKey) {
      // Here fieldKey names a property of the draft itself. The comparison is by identity, so a
      // list has to be replaced, not altered in place, for its issue to go.
      return former[fieldKey as keyof OrderDraft] === next[fieldKey as keyof OrderDraft];
    }
    // A change outside the "more" form clears all of these. A change of one of its rows clears
    // that row's issue and leaves the others, also those without a field.
    return changed.size > 0 && !(fieldKey && changed.has(fieldKey));
  });
}

function withReferenceIssues(
  config: OrderWorkflowConfig,
  draft: OrderDraft,
  own: readonly OrderValidationIssue[],
): OrderValidationIssue[] {
  // The order matters, as the merge keeps the first: a field with both issues shows the one about
  // its missing record.
  return mergeValidationIssues([
    ...collectOrderMoreFormReferenceIssues(moreFormSections(config, draft), draft),
    ...own,
  ]);
}

/** One for each field, and each other message once. */
export function mergeValidationIssues(issues: readonly OrderValidationIssue[]): OrderValidationIssue[] {
  const first = new Map<string, OrderValidationIssue>();
  for (const issue of issues) {
    // The prefixes keep a field key from colliding with a message of the same text.
    const key = issue.fieldKey ? `field:${issue.fieldKey}` : `hud:${issue.message}`;
    if (!first.has(key)) first.set(key, issue);
  }
  return [...first.values()];
}

function moreFormSections(config: OrderWorkflowConfig, draft: OrderDraft): readonly OrderMoreFormSection[] {
  // An empty list from resolveMoreForm stands; only null or undefined falls back to the fixed
  // form.
  return config.resolveMoreForm?.(draft) ?? config.moreForm ?? [];
}

function issuesOf(answer: OneOrMany<OrderValidationIssue>): OrderValidationIssue[] {
  // An issue without a message is dropped and so doesn't stop a save.
  return listOf(answer).filter(({ message }) => message);
}

export function listOf<Value>(answer: OneOrMany<Value>): readonly Value[] {
  if (answer == null) return [];
  return Array.isArray(answer) ? (answer as readonly Value[]) : [answer as Value];
}
