/*
 * Checks three decisions of the form without rendering it: which sections and fields are shown,
 * how precisely a date is picked, and which editor a field gets. The cases start from a minimal
 * field and a new basic draft, and add only what they are about.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMoreFormFieldConfig } from '#/order/draft/orderMoreForm';
import { createBasicOrderDraft } from './basicOrder';
import {
  orderMoreDatePrecision,
  orderMoreEditor,
  resolveOrderMoreVisibleSections,
} from './orderMoreSections';

/**
 * `further` is spread last, so a case can replace any default, the type included.
 */
const field = (key: string, further: Partial<OrderMoreFormFieldConfig> = {}): OrderMoreFormFieldConfig => ({
  key,
  type: 'text',
  getValue: draft => draft.remark,
  ...further,
});
const hasCarrier = { visible: (draft: OrderDraft) => draft.logisticsName !== '' };

test('a choice stays on screen once shown, and so does what a message speaks of', () => {
  // Both conditional fields have the same rule, but only `carrier` has `getSelectionId`, and a
  // sticky key works only with that.
  const sections = [
    {
      key: 'base',
      fields: [field('carrier', { ...hasCarrier, getSelectionId: draft => draft.logisticsId })],
    },
    { key: 'rest', fields: [field('no', hasCarrier), field('remark')] },
  ];
  const shown = (sticky?: string[], forced?: string[]) =>
    resolveOrderMoreVisibleSections(sections, createBasicOrderDraft(), new Set(sticky), new Set(forced)).map(
      section => [section.key, ...section.fields.map(({ key }) => key)].join(' '),
    );
  // "base" goes together with its only field.
  expect(shown()).toEqual(['rest remark']);
  // `no` is sticky too, yet stays hidden because it isn't a choice.
  expect(shown(['carrier', 'no'])).toEqual(['base carrier', 'rest remark']);
  expect(shown([], ['no'])).toEqual(['rest no remark']);
});

// The last digits count as an hour only after a space, so the final "01" of "2026-05-01" still
// means a day.
test.each([
  ['2026-05-01 10:20:30', 'second'],
  ['01/05/2026 10:20', 'minute'],
  ['2026-05-01 10', 'hour'],
  ['2026-05-01', 'day'],
  ['', 'day'],
])('the date %s is picked by the %s', (text, precision) => {
  expect(orderMoreDatePrecision(text)).toBe(precision);
});

test.each([
  [{}, true, undefined],
  [{ setValue: () => ({}) }, true, 'input'],
  [{ setValue: () => ({}) }, false, undefined],
  [{ setValue: () => ({}), editable: () => false }, true, undefined],
  [{ setValue: () => ({}), type: 'numberPanel' }, true, 'text'],
  [{ setValue: () => ({}), type: 'autocomplete', fetchOptions: async () => [] }, true, 'autocomplete'],
  [{ setValue: () => ({}), type: 'readonly' }, true, undefined],
] as const)(
  'a field with %j in a form that is editable: %s has the editor %s',
  (further, isEditable, editor) => {
    expect(orderMoreEditor(field('any', further), createBasicOrderDraft(), isEditable)).toBe(editor);
  },
);
