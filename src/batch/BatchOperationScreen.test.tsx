import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';

const company = withSampleCompany();
const line = { product_no: 'A1', color_name: 'Red', price: '10', quantity: '3' };

/** The host takes the lines when the test says so. */
function heldFinish() {
  // Each handover adds one entry, so the length counts the calls and a test can settle any of
  // them.
  const answers: { resolve: (answer?: unknown) => void; reject: (error: Error) => void }[] = [];
  company.host.answer('AppRouter', 'productBatchOperationFinish', () => {
    return new Promise((resolve, reject) => answers.push({ resolve, reject }));
  });
  return answers;
}

const timesAsked = (method: string) => company.host.calls.filter(call => call.method === method).length;

/** On the screen on top. */
function pressLast(text: string) {
  // A page lower in the stack stays mounted and can show the same text; the last match belongs to
  // the page on top.
  const found = screen.getAllByText(text).at(-1);
  if (found) fireEvent.press(found);
}

/**
 * Stops at the question, so each test decides when Confirm is pressed.
 */
async function deleteAll() {
  fireEvent.press(await screen.findByText('A1'));
  fireEvent.press(screen.getByText('Delete'));
}

test('the host gets the lines once; after a failure it gets them again', async () => {
  const answers = heldFinish();
  await openScreen(company, 'BatchOperation', { products: [line] });
  await deleteAll();
  fireEvent.press(screen.getByText('Confirm'));
  // The first promise is still open here, so this press must not hand the lines over again.
  fireEvent.press(screen.getByText('Confirm'));
  expect(answers).toHaveLength(1);
  await act(async () => answers[0]?.reject(new Error('The host is busy')));
  // The failure has left the question open, and the next press makes a second entry.
  fireEvent.press(screen.getByText('Confirm'));
  expect(answers).toHaveLength(2);
  await act(async () => answers[1]?.resolve());
  await waitFor(() => expect(timesAsked('goBack')).toBe(1));
  expect(screen.queryByText('Confirm')).toBeNull();
});

test('who left while the host took the lines closes no second page', async () => {
  const answers = heldFinish();
  // Counted before the page opens, so only this test's calls matter: Back makes one, and the late
  // answer must add none.
  const asked = timesAsked('goBack');
  await openScreen(company, 'BatchOperation', { products: [line] });
  await deleteAll();
  fireEvent.press(screen.getByText('Confirm'));
  fireEvent.press(screen.getByLabelText('Back'));
  await act(async () => answers[0]?.resolve());
  expect(timesAsked('goBack')).toBe(asked + 1);
});

test('an order page whose line is paid for keeps it; its other lines go back once, and leaving drops them', async () => {
  const signals: AbortSignal[] = [];
  const finished: (() => void)[] = [];
  const onFinish = jest.fn((_rows: readonly unknown[], signal?: AbortSignal) => {
    if (signal) signals.push(signal);
    return new Promise<void>(resolve => finished.push(resolve));
  });
  // The fund_state of 1 locks this line. Neither the press on B2 nor Select all chooses it, so
  // deleting takes only the open line and leaves [paid].
  const paid = { ...line, __lineKey: 'paid', product_no: 'B2', fund_state: 1 };
  const products = [{ ...line, __lineKey: 'open' }, paid];
  // A page underneath gives popToTop somewhere to go, and the single route at the end shows that
  // the late answer didn't close that one too.
  const navigation = await openScreen(company, 'BatchOperation');
  await act(async () => navigation.push('BatchOperationRN', { getProducts: async () => products, onFinish }));
  fireEvent.press(await screen.findByText('B2'));
  pressLast('Select all');
  pressLast('Delete');
  fireEvent.press(screen.getByText('Confirm'));
  fireEvent.press(screen.getByText('Confirm'));
  expect(onFinish.mock.calls.map(([rows]) => rows)).toEqual([[paid]]);
  expect(signals[0]?.aborted).toBe(false);
  await act(async () => navigation.popToTop());
  expect(signals[0]?.aborted).toBe(true);
  await act(async () => finished[0]?.());
  expect(navigation.getState().routes).toHaveLength(1);
});

test('lines come from the first source that has any; a host that fails has none', async () => {
  // The first source rejects and the second holds an empty list, so the lines have to come from
  // the payload key.
  await openScreen(company, 'BatchOperationRN', {
    getProducts: () => Promise.reject(new Error('The order is gone')),
    products: '[]',
    productPayloadKey: '1',
  });
  expect(await screen.findByText(/^C26001/)).toBeVisible();
  screen.unmount();
  // With its only source failing, the page must say that there are no lines instead of waiting on.
  company.host.answer('AppRouter', 'getProductBatchOperationProducts', () => Promise.reject(new Error('No')));
  await openScreen(company, 'BatchOperationRN', { productPayloadKey: '1' });
  expect(await screen.findByText('No lines')).toBeVisible();
});
