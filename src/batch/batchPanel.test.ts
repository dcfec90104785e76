/*
 * Runs the panel's pure functions under two sets of rules side by side, one for an order and one
 * for the host's lines, so that a table row shows where the two differ. The first table plays a
 * series of presses and condenses the outcome into a short text. The second feeds typed amounts to
 * the confirmation, with two decimal places.
 */
import type { BatchActionName } from './batchActions';
import { closedPanel, confirmedValue, isPanelOpen, panelAfterPress } from './batchPanel';

const ofOrder = { opensEmpty: false, limitsDiscount: true };
const ofHost = { opensEmpty: true, limitsDiscount: false };

/** What is prepared after these presses, in brackets while it waits for lines; "?" where the user was asked for them. */
function pressed(actions: BatchActionName[], isAnySelected: boolean, rules: typeof ofOrder): string {
  let panel = closedPanel;
  let asked = '';
  for (const action of actions) {
    const next = panelAfterPress(panel, action, isAnySelected, rules);
    panel = next.panel;
    asked += next.asks ? '?' : '';
  }
  const name = panel.action ?? 'closed';
  // An action can be held while the panel is not open: 'price' with nothing chosen gives
  // '?(price)' over an order.
  return asked + (panel.action && !isPanelOpen(panel, isAnySelected, rules) ? `(${name})` : name);
}

// In the last row 'price' over an order asks and waits, then 'delete' asks and closes. Over the
// host's lines 'price' opens at once, and 'delete' asks but leaves it open, hence '?price'.
test.each<[BatchActionName[], boolean, string, string]>([
  [['price'], true, 'price', 'price'],
  [['price', 'price'], true, 'closed', 'closed'],
  [['price', 'delete'], true, 'delete', 'delete'],
  [['price'], false, '?(price)', 'price'],
  [['price', 'price'], false, '??(price)', 'closed'],
  [['price', 'delete'], false, '??closed', '?price'],
])(
  '%j pressed with lines chosen (%s): %s over an order, %s over the host’s lines',
  (actions, isAnySelected, ...expected) => {
    expect([ofOrder, ofHost].map(rules => pressed(actions, isAnySelected, rules))).toEqual(expected);
  },
);

// A row without a fourth value expects the same from both sets of rules.
test.each([
  ['discount', '12.345', { value: 12.35 }, { value: 12.345 }],
  ['discount', '100.5', {}, { value: 100.5 }],
  ['discount', ' ', { missing: 'please_fill_discount' }],
  ['price', '', { missing: 'Please enter unit price' }],
  ['price', '0', { value: 0 }],
  ['sub_price', '', { value: null }],
  ['delete', '', { value: null }],
] as const)('%s of "%s"', (action, text, asOrder, asHost: object = asOrder) => {
  expect([ofOrder, ofHost].map(rules => confirmedValue({ action, text }, 2, rules))).toEqual([
    asOrder,
    asHost,
  ]);
});
