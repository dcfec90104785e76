/*
 * Draws the selected-products list from a few order lines and checks folding, reported presses,
 * the empty state and which rows draw again after an edit. Each draw builds a model and keeps it
 * as the starting point of the next build, so a rerender within a test behaves like an edit of the
 * same order. Rows are found by accessibility labels that carry product, colour or line keys. The
 * text component is wrapped for all tests here, though only the last one reads what the wrapper
 * records.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import type { ReactTestInstance } from 'react-test-renderer';
import type { OrderItem } from '#/order/lines/OrderItem';
import { TestScreen } from '#standin/jest/TestScreen';
import { buildOrderSelectedProducts } from './buildOrderSelectedProducts';
import { SelectedProductsList, type SelectedProductsListProps } from './SelectedProductsList';
import type { OrderSelectedProductsModel } from './selectedProductsModel';

/**
 * The id joins number, colour and size, so the second line is A1redM, the key by which a test
 * presses it.
 */
const line = (productNo: string, colorName: string, sizeName: string): OrderItem => ({
  ...{ id: productNo + colorName + sizeName, productId: productNo, productNo, colorName, sizeName },
  ...{ priceText: '', price: 10, discount: 0, quantity: 1, amount: 10 },
});
const lines = [line('A1', 'red', 'S'), line('A1', 'red', 'M'), line('B2', 'blue', 'L')];

/**
 * Carried from one draw to the next within a test; the reset before each test keeps one order's
 * model out of another's.
 */
let previousModel: OrderSelectedProductsModel | undefined;
beforeEach(() => {
  previousModel = undefined;
});

/**
 * Call it once per render and in the order of the edits, since each call replaces the model that
 * the next one builds on.
 */
function draw(props: Partial<SelectedProductsListProps> = {}, items: readonly OrderItem[] = lines) {
  const permission = {
    price: true,
    money: true,
    discount: true,
    mantissa: true,
    multiStorage: false,
    moneyLength: 2,
  };
  const displayConfig = { configType: 'QUANTITY_COLOR_SIZE', capabilityEnabled: false } as const;
  const model = buildOrderSelectedProducts({ items, permission, displayConfig, previousModel });
  previousModel = model;
  return (
    <TestScreen>
      <GestureHandlerRootView>
        <SelectedProductsList model={model} {...props} />
      </GestureHandlerRootView>
    </TestScreen>
  );
}

/**
 * A label can occur twice when a heading is pinned, so the first match is pressed.
 */
const press = (label: string) => fireEvent.press(screen.getAllByLabelText(label)[0] as ReactTestInstance);

// Runs once with the plain view and once with the scrolling list, because folding must act alike
// in both.
test.each([false, true])(
  'presses fold products and colours that nobody else wants (scrolling: %s)',
  async virtualized => {
    render(draw({ virtualized, renderProductFooter: () => null }));
    // Lets pending effects and promises settle before anything is queried.
    await act(async () => {});
    expect(screen.getAllByText('S')[0]).toBeTruthy();
    press('order-selected-product-color-sale|||A1||red|10|0');
    // Size S occurs only under A1 red, so its absence proves the colour folded while the colour's
    // own row remains.
    expect(screen.queryByText('S')).toBeNull();
    expect(screen.getByText('red')).toBeTruthy();
    press('order-selected-product-header-sale|||A1|');
    expect(screen.queryByText('red')).toBeNull();
    // Its lines change, it stays folded.
    const [first, ...others] = lines;
    screen.rerender(
      draw({ virtualized, renderProductFooter: () => null }, [
        { ...lines[0], ...first, quantity: 7 } as OrderItem,
        ...others,
      ]),
    );
    // The folded heading shows the new total: 7 of the first line and 1 of the second make 8.
    expect(screen.getAllByText('8')[0]).toBeTruthy();
    expect(screen.queryByText('red')).toBeNull();
    expect(screen.getByText('blue')).toBeTruthy();
  },
);

test('a pinned heading folds, and its like in the list unfolds at a quick second tap', async () => {
  render(draw({ virtualized: true }));
  await act(async () => {});
  const headings = () => screen.getAllByLabelText('order-selected-product-header-sale|||A1|');
  const tap = (heading: ReactTestInstance | undefined, timestamp: number) =>
    fireEvent.press(heading as ReactTestInstance, { nativeEvent: { pageX: 50, pageY: 50, timestamp } });
  // One heading is the row in the list, the other its pinned copy on top.
  expect(headings()).toHaveLength(2);
  tap(headings()[1], 1000);
  expect(screen.queryByText('red')).toBeNull();
  // Only 200 ms after the first tap and at the same point, yet it must count as a press of its
  // own.
  tap(headings()[0], 1200);
  expect(screen.getByText('red')).toBeTruthy();
});

test('an owner that wants the presses gets what was pressed', async () => {
  const told: unknown[] = [];
  const tell = (value: unknown) => told.push(value);
  render(draw({ onProductHeaderPress: tell, onColorGroupPress: tell, onSkuPress: tell }));
  await act(async () => {});
  // The figures are a second button of the heading and must report the same product as its name
  // does.
  press('order-selected-product-header-metrics-sale|||A1|');
  press('order-selected-product-color-sale|||B2||blue|10|0');
  press('order-selected-product-sku-A1redM');
  // The heading reports both lines of A1, the colour reports the single line of B2, and the size
  // row reports the order line itself.
  expect(told).toEqual([
    { productId: 'A1', productNo: 'A1', items: lines.slice(0, 2) },
    { productId: 'B2', productNo: 'B2', productName: '', colorName: 'blue', items: lines.slice(2) },
    lines[1],
  ]);
});

test('an order without lines says so, under its page’s header if it has one', async () => {
  // With no header or footer component the empty view takes the place of the list, even though
  // scrolling is asked for.
  render(draw({ virtualized: true, emptyHint: 'Add some' }, []));
  await act(async () => {});
  expect(screen.getByText('No data')).toBeTruthy();
  expect(screen.getByText('Add some')).toBeTruthy();
});

/**
 * The name must begin with "mock", or Jest refuses its use in the hoisted factory. The factory may
 * run before this line does, which works because the array is touched only when a text is drawn.
 */
const mockDrawn: string[] = [];
jest.mock('#/ui/Text', () => {
  const { Text } = jest.requireActual('#/ui/Text');
  return {
    Text: (props: { children?: unknown }) => {
      mockDrawn.push(String(props.children));
      return Text(props);
    },
  };
});

test('one changed line draws the rows of its own product again, though its owner makes everything else anew', async () => {
  // Makes new functions at each call, so a redraw can't be avoided by handlers that happen to stay
  // the same.
  const owner = () => ({ virtualized: true, onSkuPress: () => {}, onPreview: () => {} });
  render(draw(owner()));
  await act(async () => {});
  expect(mockDrawn).toContain('blue');
  // Emptied in place, because the wrapper goes on pushing to this same array.
  mockDrawn.length = 0;
  const [first, ...others] = lines as [OrderItem, ...OrderItem[]];
  screen.rerender(draw(owner(), [{ ...first, quantity: 7 }, ...others]));
  await act(async () => {});
  expect(mockDrawn).toContain('8');
  // M belongs to the changed product, but its own line is untouched, so it must not draw again
  // either.
  expect(mockDrawn.filter(text => ['M', 'blue', 'L', 'B2'].includes(text))).toEqual([]);
});
