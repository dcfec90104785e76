/*
 * Runs the field under a small owner component with fake timers, and checks what the owner is
 * told, which messages appear and how often data is fetched. `showField` renders it and returns
 * the array that collects each told option; `visit` then plays focus, optional typing and blur.
 * All tests share one query client, which is emptied after each so that no answer reaches the next
 * test.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { View } from 'react-native';
import type { CompleteRow } from '#/data/autoCompleteSources';
import { useAppStore } from '#/store/useAppStore';
import { TestScreen } from '#standin/jest/TestScreen';
import { PortalFastAutoComplete, type PortalFastAutoCompleteProps } from './PortalFastAutoComplete';

const queries = new QueryClient();
beforeEach(() => {
  jest.useFakeTimers();
  // There is no native layout under Jest, so each view answers at once: 300 wide and 36 high, at
  // 10, 100 on the page.
  jest
    .spyOn(View.prototype as never as { measure: (tell: (...frame: number[]) => void) => void }, 'measure')
    .mockImplementation(tell => tell(0, 0, 300, 36, 10, 100));
});
afterEach(() => {
  queries.clear();
  jest.useRealTimers();
});

/**
 * The async variant lets promises settle between timers, and `act` applies the state changes they
 * cause.
 */
const wait = (time: number) => act(async () => jest.advanceTimersByTimeAsync(time));
const input = () => screen.getByPlaceholderText('Warehouse', { includeHiddenElements: true });

/**
 * The spread comes before `value` and `onValueChange`, so a test can replace the fetch but not the
 * owner's bookkeeping.
 */
function Owner({ told, ...props }: Partial<PortalFastAutoCompleteProps> & { told: CompleteRow[] }) {
  const [value, setValue] = useState('');
  return (
    <PortalFastAutoComplete
      placeholder="Warehouse"
      alwaysRenderInput={true}
      fetchDataApi={async () => []}
      {...props}
      value={value}
      onValueChange={option => {
        told.push(option);
        setValue(option.value);
      }}
    />
  );
}

async function showField(props: Partial<PortalFastAutoCompleteProps>) {
  const told: CompleteRow[] = [];
  render(
    <QueryClientProvider client={queries}>
      <TestScreen>
        <Owner told={told} {...props} />
      </TestScreen>
    </QueryClientProvider>,
  );
  return told;
}

/**
 * Without an argument nothing is typed; an empty string would count as typing.
 */
async function visit(typed?: string) {
  fireEvent(input(), 'focus');
  await wait(100);
  if (typed !== undefined) fireEvent.changeText(input(), typed);
  await wait(100);
  fireEvent(input(), 'blur');
  await wait(100);
}

// The first visit fails, the second asks again and gets an empty list, and the third reuses that
// list: two calls for three visits.
test('an empty answer is kept for the next opening, one made of a failure is not', async () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  const fetchDataApi = jest.fn(async (): Promise<unknown> => ({ list: [] }));
  fetchDataApi.mockRejectedValueOnce(new Error('Wrong status'));
  await showField({ fetchDataApi });
  await visit();
  expect(warn).toHaveBeenCalledWith(
    'PortalFastAutoComplete API response error (treated as no data):',
    'Wrong status',
  );
  expect(screen.queryByRole('menu', { includeHiddenElements: true })).toBeNull();
  await visit();
  await visit();
  expect(fetchDataApi).toHaveBeenCalledTimes(2);
});

// The owner holds '' before and after, so its `value` never changes; the field must still drop
// 'Lisbon'.
test('a refused text is told, and the field shows again what its owner holds', async () => {
  const told = await showField({ mustMatchOption: true, required: true });
  await visit('Lisbon');
  expect(useAppStore.getState().ui.toast?.message).toBe("Warehouse：doesn't exist");
  expect(told).toEqual([{ id: '', value: '' }]);
  expect(input().props.value).toBe('');
  await visit();
  expect(useAppStore.getState().ui.toast?.message).toBe("Warehouse：This can't be empty");
});

// 'Lisbon' names two options, so the first visit tells an empty choice. 'Porto ' finds its option
// despite the trailing space.
test('the one option of a typed name is chosen, of two equal ones none', async () => {
  const options = [
    { id: 1, value: 'Porto' },
    { id: 2, value: 'Lisbon' },
    { id: 3, value: 'Lisbon' },
  ];
  const told = await showField({ autoSelectExactMatch: true, fetchDataApi: async () => options });
  await visit('Lisbon');
  await visit('Porto ');
  expect(told).toEqual([{ id: '', value: '' }, options[0]]);
});

// `blurReturn` is on, yet the owner is told nothing: the typed text goes to the footer's handler
// and not into a free entry.
test('a list with a footer stays without a match, so that what is missing can be made', async () => {
  const onDropdownFooterPress = jest.fn();
  const told = await showField({ blurReturn: true, dropdownFooterLabel: '+ New', onDropdownFooterPress });
  fireEvent(input(), 'focus');
  await wait(100);
  fireEvent.changeText(input(), 'Faro');
  await wait(100);
  screen.getByText(t('no_data'));
  fireEvent.press(screen.getByText('+ New'));
  await wait(500);
  expect(onDropdownFooterPress).toHaveBeenCalledWith('Faro');
  expect(told).toEqual([]);
});
