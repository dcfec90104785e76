/*
 * Checks the product list through what a user sees and does, and its sorting and filtering
 * directly on shownProducts. Most cases draw the list once with open and then play the caller:
 * they fire an event on the search field and pass in the props that a caller would give next. The
 * order of these updates is the point of the tests, since opening a product, keeping a search and
 * moving the focus depend on what was typed, found or covered before.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { TextInput } from 'react-native';
import { AppFixedConfigProvider } from '#/config/AppFixedConfigProvider';
import { installTestHost } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { ProductListView, type ProductListViewProps } from './ProductListView';
import type { ProductSortDirection, ProductSortKey } from './productListPreferences';
import { clearProductSearchHistory, loadProductSearchHistory } from './productSearchHistory';
import type { ProductListItem } from './productTypes';
import { shownProducts } from './shownProducts';

installTestHost();

/**
 * The id serves as the number, too, and the name contains "Coat", so a search for that word finds
 * the product unless fields change the name.
 */
function product(id: string, fields: Partial<ProductListItem> = {}): ProductListItem {
  return {
    id,
    productNo: id,
    productName: `Coat ${id}`,
    inventory: 1,
    sales: 0,
    lastInstockDate: '',
    createTime: '',
    price: 10,
    imageFileUrl: '',
    isPromotion: false,
    ...fields,
  };
}
/**
 * An empty async act lets waiting promises and the state changes they cause finish before the test
 * goes on.
 */
const settle = () => act(async () => {});
const field = () => screen.getByPlaceholderText(t('enter_product_no_or_name'));
async function open(props: ProductListViewProps) {
  const view = (changes: Partial<ProductListViewProps> = {}) => (
    <AppFixedConfigProvider>
      <TestScreen>
        <ProductListView {...props} {...changes} />
      </TestScreen>
    </AppFixedConfigProvider>
  );
  render(view());
  await settle();
  // Changes go on top of the first props and don't add up: what one update sets is gone in the
  // next unless it is given again.
  return async (changes: Partial<ProductListViewProps>) => {
    screen.rerender(view(changes));
    await settle();
  };
}

test.each<[ProductSortKey, ProductSortDirection, string]>([
  ['createTime', 'desc', 'cabd'],
  ['createTime', 'asc', 'acbd'],
  ['sales', 'desc', 'cabd'],
  ['productNo', 'desc', 'dcba'],
])('by %s, %s; no date comes last', (sortKey, sortDirection, order) => {
  // Only a and c have a real date. Descending gives c, a and ascending a, c, while b and d follow
  // in both.
  const dates = { a: '2026-05-01 10:00:00', b: '', c: '2026-05-02', d: '0000-00-00' };
  const items = Object.entries(dates).map(([id, createTime]) =>
    product(id, { createTime, sales: id === 'c' ? 5 : 1 }),
  );
  const choice = {
    remoteData: false,
    hideOutOfStockProducts: true,
    keyword: ' COAT ',
    sortKey,
    sortDirection,
  };
  // Neither may appear: x is out of stock, and y has the keyword in neither its number nor its
  // name.
  const others = [product('x', { inventory: 0 }), product('y', { productName: 'Shirt' })];
  // Taken before the spy is set, so that the replacement calls the real function and not itself.
  const { parse } = Date;
  // The phone's engine reads "0000-00-00", too.
  const engine = jest
    .spyOn(Date, 'parse')
    .mockImplementation(text => parse(text.replace('0000-00-00', '0001-01-01')));
  const shown = shownProducts([...items, ...others], choice);
  // Restored before the comparison, so that a failed one doesn't leave the replacement to later
  // tests.
  engine.mockRestore();
  expect(shown.map(({ id }) => id).join('')).toBe(order);
});

test('an order in dollars shows its own sign with the prices of the list', async () => {
  const update = await open({ items: [product('AB-01')] });
  expect(screen.getByTestId('product-list-price')).toHaveTextContent('10.00 €');
  // The items stay the same, so this also shows that a card is redrawn for a new sign alone.
  await update({ currencySymbol: '$' });
  expect(screen.getByTestId('product-list-price')).toHaveTextContent('10.00 $');
});

test('the one product of a typed number opens once, as soon as the search has ended', async () => {
  const onProductPress = jest.fn();
  const props = {
    remoteData: true,
    autoSelectExactProductNo: true,
    onProductPress,
    onKeywordChange: jest.fn(),
  };
  const items = [product('AB-01')];
  // The keyword matches already, but nobody has typed it, so nothing may open.
  const update = await open({ ...props, items, keyword: 'ab-01' });
  expect(onProductPress).not.toHaveBeenCalled();
  // Typing permits one opening. The next three updates each hold it back: a search under way, more
  // pages to come, and a second product in the list.
  fireEvent.changeText(field(), 'AB-01 ');
  await update({ keyword: 'AB-01 ', searchHistoryResult: null });
  await update({ keyword: 'AB-01 ', hasMore: true });
  await update({ keyword: 'AB-01 ', items: [...items, product('AB-012')] });
  expect(onProductPress).not.toHaveBeenCalled();
  // Back to the single first item with nothing pending, which opens it. The update after this
  // brings a new array with the same product and must not open it again.
  await update({ keyword: 'AB-01 ' });
  await update({ keyword: 'AB-01 ', items: [product('AB-01')] });
  expect(onProductPress).toHaveBeenCalledTimes(1);
});

test('what found something is kept for the user when the field is left, also where the answer comes later', async () => {
  // Has to equal the scope that the list derives from its config, or the last line would read
  // another user's searches.
  const scope = '88:anna';
  await clearProductSearchHistory(scope);
  const update = await open({ items: [], remoteData: true, searchHistoryEnabled: true, keyword: '' });
  // The field is left while the result is still null, so the keyword has to wait until the last
  // update brings the count.
  const search = async (keyword: string, resultCount: number) => {
    fireEvent(field(), 'focus');
    fireEvent.changeText(field(), keyword);
    await update({ keyword, searchHistoryResult: null });
    fireEvent(field(), 'blur');
    await update({ keyword, searchHistoryResult: { keyword, resultCount } });
  };
  await search('coat', 3);
  await search('nothing', 0);
  await search('shirt', 1);
  // The newest comes first, and the search with 0 results is left out.
  expect(await loadProductSearchHistory(scope)).toEqual(['shirt', 'coat']);
});

test('a list that is covered before its search has the focus leaves the keyboard to what covers it', async () => {
  const focus = jest.spyOn(TextInput.prototype as unknown as { focus(): void }, 'focus');
  // A busy machine may take longer to draw than the list waits.
  jest.useFakeTimers();
  // A key above 0 asks for the focus at the first draw, which starts the delay in the search box.
  const list = { items: [], remoteData: true, focusSearchRequestKey: 1 };
  const update = await open(list);
  await update({ active: false });
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(focus).not.toHaveBeenCalled();
  // Leaves out active, so the list is uncovered again, and the new key asks for the focus once
  // more.
  await update({ focusSearchRequestKey: 2 });
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(focus).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
