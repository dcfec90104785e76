/*
 * Drives the price editor as a user would, by label, and checks what reaches onConfirm and
 * onClose. The tests share these two mocks, which are emptied before each one. A rerender keeps
 * the same editor mounted, so figures typed earlier in a test stay in it while the props change
 * around them, and several expectations build on that. The hidden state goes through the app's own
 * storage, which lets one test unmount the editor and find the choice again in a new one.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { SaleInfo } from '#/order/lines/saleInfo';
import { appKeyValueStorage } from '#/store/keyValueStorage';
import { TestScreen } from '#standin/jest/TestScreen';
import { OrderProductCartPriceEditor, type PriceEditorProps } from './OrderProductCartPriceEditor';

const saleInfo: SaleInfo = {
  price: 12.5,
  discountPercent: 10,
  isPromotion: false,
  recentPriceOptions: [
    {
      key: 'last_client_price',
      label: 'recent_price_client',
      price: 9,
      displayPriceText: '9.00',
      currencySymbol: '€',
      isPromotion: true,
    },
  ],
  priceOptions: [],
};
const onConfirm = jest.fn();
const onClose = jest.fn();
/**
 * The given props are spread last, so a test can replace any of these defaults.
 */
const editor = (props: Partial<PriceEditorProps>) => (
  <OrderProductCartPriceEditor
    visible={true}
    mode="priceDiscount"
    saleInfo={saleInfo}
    canEditDiscount={true}
    priceDisplay={{ visible: true, currencySymbol: '€', priceLength: 2 }}
    onClose={onClose}
    onConfirm={onConfirm}
    {...props}
  />
);
const open = (props: Partial<PriceEditorProps> = {}) => render(editor(props), { wrapper: TestScreen });
const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
const press = (label: string) => fireEvent.press(screen.getByLabelText(label));
const confirm = () => press('Confirm');
/**
 * Both fields have to be on screen, as getByLabelText throws otherwise, so this suits the
 * priceDiscount mode alone.
 */
const values = () => ['Unit price', 'Discount'].map(label => screen.getByLabelText(label).props.value);

beforeEach(() => {
  // A reset also drops prepared return values, such as the false that the last test asks for.
  onConfirm.mockReset();
  onClose.mockReset();
});

test('a price that comes late fills only what the user has left alone', () => {
  const { rerender } = open({
    saleInfo: { ...saleInfo, price: 0, discountPercent: 0 },
    priceOptionsLoading: true,
  });
  type('Discount', '15');
  // The defaults now bring 12.5 and 10: the price is taken over, while the typed 15 stays.
  rerender(editor({}));
  expect(values()).toEqual(['12.5', '15']);
  // 12.5 less 15 % is 10.625, shown with two decimals.
  expect(screen.getByText('10.63 €')).toBeTruthy();
  type('Unit price', '8');
  rerender(editor({ saleInfo: { ...saleInfo, price: 20 } }));
  expect(values()).toEqual(['8', '15']);
  confirm();
  expect(onConfirm).toHaveBeenCalledWith(8, 15, { quantity: undefined, wholeDiscount: false });
  expect(onClose).toHaveBeenCalledTimes(1);
});

test('only what was to be entered is handed over, and a price only once it has come', () => {
  const { rerender } = open({ mode: 'discount' });
  type('Discount', '15');
  confirm();
  expect(onConfirm).toHaveBeenLastCalledWith(undefined, 15, expect.anything());
  rerender(editor({ mode: 'price' }));
  type('Unit price', '8');
  confirm();
  expect(onConfirm).toHaveBeenLastCalledWith(8, undefined, expect.anything());
  const unknown = { saleInfo: { ...saleInfo, price: 0 } };
  // An emptied price counts as touched, so it stays empty whatever the sale info says. While
  // prices are loading it is handed over as undefined, afterwards as 0. The 15 is still there from
  // the first step.
  type('Unit price', '');
  rerender(editor({ ...unknown, priceOptionsLoading: true }));
  confirm();
  expect(onConfirm).toHaveBeenLastCalledWith(undefined, 15, expect.anything());
  rerender(editor(unknown));
  confirm();
  expect(onConfirm).toHaveBeenLastCalledWith(0, 15, expect.anything());
});

test.each(['price', 'discount', 'priceDiscount'] as const)(
  'a confirmation of nothing leaves sizes that differ as they are (%s)',
  mode => {
    open({ mode });
    confirm();
    expect([onConfirm.mock.calls, onClose.mock.calls.length]).toEqual([[], 1]);
  },
);

test('hidden prices stay hidden, and can still be taken', () => {
  const key = 'reference_price_hidden_["1","2"]';
  const { unmount } = open({ referencePriceVisibilityKey: key, clientId: '3' });
  // The mark takes a customer as well as the option's own flag.
  expect(screen.getByTestId('product-selection-cart-recent-price-promotion-last_client_price')).toBeTruthy();
  expect(screen.getByText('9 €')).toBeTruthy();
  press('product-selection-cart-reference-price-visibility');
  unmount();
  // A new editor has made no choice of its own yet, so the mask can only come from the storage.
  open({ referencePriceVisibilityKey: key });
  expect(screen.getByText('*** €')).toBeTruthy();
  press('product-selection-cart-recent-price-option-last_client_price');
  expect(values()).toEqual(['9', '10']);

  // With a full storage, too, as long as the editor is open.
  const store = jest.spyOn(appKeyValueStorage, 'set').mockImplementation(() => {
    throw new Error('Full');
  });
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  press('product-selection-cart-reference-price-visibility');
  expect(screen.getByText('9 €')).toBeTruthy();
  store.mockRestore();
  warn.mockRestore();
});

test('a quantity beyond the stock is lowered first, and confirmed by a second press', async () => {
  const onLimitExceeded = jest.fn();
  open({ quantityEditor: { value: 7, label: 'Quantity', maxQuantity: 5, onLimitExceeded } });
  // The first press turns 7 into 5 and stops. That lowering counts as an edit, so the second press
  // isn't taken for a confirmation of nothing.
  confirm();
  expect(onLimitExceeded).toHaveBeenCalledWith(5, true);
  expect(onConfirm).not.toHaveBeenCalled();
  onConfirm.mockReturnValueOnce(false);
  await act(async () => confirm());
  expect(onConfirm).toHaveBeenCalledWith(12.5, 10, { quantity: 5, wholeDiscount: false });
  expect(onClose).not.toHaveBeenCalled();
});
