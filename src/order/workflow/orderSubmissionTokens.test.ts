/*
 * Checks the rules for repeated saves: which lock version comes next, which answers count as a
 * repeat, and which part of the stored patch is handed on when the server may have kept an earlier
 * version.
 */
import { isOrderSubmissionRepeat } from '#/network/answers';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import { emptyOrder } from '#standin/jest/orderPhone';
import { assertOrderSavedAsSent, resolveNextOrderLockVersion, withSentDraft } from './orderSubmissionTokens';

// An empty answer counts as none, so the insert keeps '4'. An empty current version reads as 0 and
// becomes '1', while 'v4' is no number and stays.
test.each([
  ['4', undefined, 'update', '5'],
  ['4', ' 9 ', 'update', '9'],
  ['4', '', 'insert', '4'],
  ['v4', undefined, 'update', 'v4'],
  ['', undefined, 'update', '1'],
] as const)('of version %p and the answer %p, an %s makes %p', (current, told, operation, next) => {
  expect(resolveNextOrderLockVersion(current, told, operation)).toBe(next);
});

test.each([
  [{ is_request_repeat: 1 }, true],
  [{ data: { rs: { is_request_repeat: '1' } } }, true],
  [{ is_request_repeat: 'true' }, false],
  ['timeout', false],
])('the answer %j tells of a repeat: %p', (answer, isRepeat) => {
  expect(isOrderSubmissionRepeat(answer)).toBe(isRepeat);
});

describe('a repeated save', () => {
  const first = { ...emptyOrder(), orderNo: 'A1' };
  const renamed = { ...first, orderNo: 'A2' };
  const edited = { ...first, remark: 'soon' };
  const stored = { document: { ...first.document, meta: { id: '7', lockVersion: '1' } }, orderNo: 'A1' };
  // Feeds the drafts through withSentDraft in order: sent(first, renamed) remembers renamed and
  // marks that several versions went out.
  const sent = (...drafts: (typeof first)[]) =>
    drafts.reduce<OrderSubmissionContext>(withSentDraft, { apiToken: 'token' });

  test.each([
    ['nothing, when the order is the same', sent(first), { ...first }, undefined],
    ['the stored number', sent(first), edited, stored],
    ['no number that the user has changed since', sent(first), renamed, { document: stored.document }],
    [
      'no number when either version may be stored',
      sent(first, renamed),
      renamed,
      { document: stored.document },
    ],
  ])('hands on %s', (_, submission, draft, patch) => {
    // Stays undefined when nothing is thrown, which is what the first row expects.
    let told: unknown;
    try {
      assertOrderSavedAsSent(submission, draft, { is_request_repeat: 1 }, stored);
    } catch (error) {
      told = (error as { patch: unknown }).patch;
    }
    expect(told).toEqual(patch);
  });
});
