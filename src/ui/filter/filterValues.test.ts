/*
 * Checks how filter values are prepared for the screen, how unfinished typing is merged into them,
 * and when a range counts as chosen.
 */
import { confirmedFilterValues, type FilterPopupConfig, shownRange, withTypedText } from './filterValues';

/**
 * With state '2' the tax_no field is hidden, and no value is given for delivered, so one
 * confirmation covers a reset field and an empty range.
 */
const configs: FilterPopupConfig[] = [
  { type: 'dropdown', key: 'state' },
  { type: 'textInput', key: 'tax_no', hideWhen: values => values.state === '2' },
  { type: 'dateRange', key: 'ordered' },
  { type: 'dateRange', key: 'delivered' },
];
const reset = { state: '1', tax_no: 'none' };

test('a confirmed filter has its dates as texts and its hidden fields reset', () => {
  // Date counts months from 0, so 4 is May.
  const ordered = { start: new Date(2024, 4, 6), end: new Date(2024, 4, 7) };
  const values = { state: '2', tax_no: 'IT1', ordered };
  expect(confirmedFilterValues(configs, values, reset, 'EUROPEAN_SLASH')).toEqual({
    state: '2',
    tax_no: 'none',
    ordered: { start: '06/05/24', end: '07/05/24' },
    delivered: { start: '', end: '' },
  });
});

test('a text that is still being typed counts, an unchanged one keeps its row', () => {
  const values = { factory: { id: '5', value: 'Rossi' } };
  expect(withTypedText(values, { key: 'factory', text: 'Ros' }).factory).toEqual({ id: '', value: 'Ros' });
  // toBe asks for the very same object: with an equal text the map comes back untouched, and the
  // id '5' survives.
  expect(withTypedText(values, { key: 'factory', text: 'Rossi' })).toBe(values);
});

test('a range shows once both of its ends are there', () => {
  expect(shownRange({ start: new Date(2024, 4, 6), end: new Date(2024, 4, 7) }, 'ISO')).toEqual({
    start: '2024-05-06',
    end: '2024-05-07',
  });
  expect(shownRange({ start: '', end: '' }, 'ISO')).toBeUndefined();
});
