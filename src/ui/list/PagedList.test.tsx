/*
 * Tests what `PagedList` shows in each loading state, when it asks for rows and how it clears the
 * keyboard, then how `rowsUnderHeadings` groups names. The list tests draw through `draw`, which
 * fills in default props and returns a function that redraws the same list with others.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ActivityIndicator, RefreshControl, StyleSheet } from 'react-native';
import { useAppStore } from '#/store/useAppStore';
import { Text } from '../Text';
import { PagedList, type PagedListProps } from './PagedList';
import { isHeadingRow, rowsUnderHeadings } from './rowsUnderHeadings';

/**
 * Both default texts begin with "No", so one pattern can show that neither is on the screen.
 */
const list = (props: Partial<PagedListProps<string>>) => (
  <PagedList
    data={[]}
    renderItem={({ item }) => <Text>{item}</Text>}
    emptyText="No orders"
    failedText="No network"
    {...props}
  />
);
/** The rows are laid out after the first drawing. */
async function draw(props: Partial<PagedListProps<string>>) {
  const { rerender } = render(list(props));
  await act(async () => {});
  return async (next: typeof props) => {
    rerender(list(next));
    await act(async () => {});
  };
}
/**
 * Matches the large spinner of an empty list as well as the small one below the rows.
 */
const isSpinning = () => screen.UNSAFE_queryAllByType(ActivityIndicator).length > 0;

// Each case gives its name, the props, the text to be found (null: neither the empty nor the
// failure text) and whether a spinner turns. A pulled list has no spinner although it loads, since
// the refresh sign stands for it.
test.each<[string, Partial<PagedListProps<string>>, string | null, boolean]>([
  ['the first page comes', { isLoading: true }, null, true],
  ['it has failed', { hasFailed: true }, 'No network', false],
  ['there is nothing', {}, 'No orders', false],
  ['the list is pulled', { isRefreshing: true, isLoading: true }, null, false],
  ['a further page comes', { data: ['a'], isLoading: true, loadingText: 'More' }, 'More', true],
  ['a further page has failed', { data: ['a'], hasFailed: true, endText: false }, 'a', false],
  ['all rows are here', { data: ['a'], endText: 'That is all' }, 'That is all', false],
])('what shows when %s', async (_, props, text, spins) => {
  await draw({ ...props, onRefresh: jest.fn() });
  if (text) screen.getByText(text);
  else expect(screen.queryByText(/No/)).toBeNull();
  expect(isSpinning()).toBe(spins);
});

test('a tap on the failure loads anew, and the sign shows until that has ended', async () => {
  let end = () => {};
  // The promise stays open until the test calls `end`, so the state during the load can be looked
  // at.
  const onRefresh = jest.fn(() => new Promise<void>(resolve => (end = resolve)));
  await draw({ hasFailed: true, onRefresh });
  const isRefreshing = () => screen.UNSAFE_getByType(RefreshControl).props.refreshing;
  fireEvent.press(screen.getByText('No network'));
  expect(onRefresh).toHaveBeenCalledTimes(1);
  expect(isRefreshing()).toBe(true);
  // Awaited, because the sign goes only in the `finally` that follows the resolved promise.
  await act(async () => end());
  expect(isRefreshing()).toBe(false);
});

test('after a page that failed, another pull at the end asks again', async () => {
  const onLoadMore = jest.fn();
  const data = ['a'];
  // Nothing is left below the view: 1600 - 1000 - 600 = 0, which is within the default threshold
  // of 0.2 * 600 = 120.
  const pullAtEnd = () =>
    fireEvent(screen.getByTestId('list'), 'scrollEndDrag', {
      nativeEvent: {
        contentOffset: { y: 1000 },
        contentSize: { height: 1600 },
        layoutMeasurement: { height: 600 },
      },
    });
  const redraw = await draw({ testID: 'list', data, isLoading: true, onLoadMore });
  pullAtEnd();
  // The drag reaches the end, but a load in progress holds the request back.
  expect(onLoadMore).not.toHaveBeenCalled();
  await redraw({ testID: 'list', data, hasFailed: true, onLoadMore });
  pullAtEnd();
  expect(onLoadMore).toHaveBeenCalledTimes(1);
});

test('the last row can be scrolled clear of the keyboard', async () => {
  await draw({ data: ['a'] });
  await act(async () => useAppStore.getState().actions.setKeyboardHeight(260));
  // Only host views count; the component around each carries the same style and would be found a
  // second time.
  const heights = screen.root.findAll(
    view => typeof view.type === 'string' && StyleSheet.flatten(view.props.style)?.height === 260,
  );
  expect(heights).toHaveLength(1);
  // The store outlives the test, so the height is put back for those that follow.
  await act(async () => useAppStore.getState().actions.setKeyboardHeight(0));
});

test('rows of one heading stand together below it, and each heading can be found', () => {
  const names = ['Albania', 'Åland', 'Algeria', 'Chile'];
  const naming = {
    idOf: (name: string) => name,
    // The pattern knows only A to Z without accents, so "Åland" goes under "#".
    headingOf: (name: string) => (/^[A-Z]/.test(name) ? name.charAt(0) : '#'),
  };
  // Headings stand in the order in which their first name comes, and "Algeria" joins "A" although
  // "Åland" lies between.
  const { rows, positions } = rowsUnderHeadings(names, naming);
  expect(rows.map(row => (row.type === 'heading' ? row.title : row.item))).toEqual([
    'A',
    'Albania',
    'Algeria',
    '#',
    'Åland',
    'C',
    'Chile',
  ]);
  // Positions count the headings too: "A" and its two names fill rows 0 to 2, so "#" is at 3.
  expect([...positions]).toEqual([
    ['A', 0],
    ['#', 3],
    ['C', 5],
  ]);
  expect(rows.filter(isHeadingRow)).toHaveLength(3);
  const plain = rowsUnderHeadings(names, { ...naming, hasHeadings: false });
  expect(plain.rows).toHaveLength(4);
  // Without headings a position is that of the group's first name; "Chile" is the last of four
  // rows.
  expect(plain.positions.get('C')).toBe(3);
});
