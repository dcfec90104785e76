/*
 * Drives the product entry the way an order's page does, against a simulated server and host, and
 * checks what the page gets to see. Page holds the draft twice: in state, so that a change is
 * drawn, and in the shared page object, so that getDraft and the tests read it without waiting for
 * a render. The same object collects the controls and the mocks that receive the reports. One test
 * follows a product from the list into the order and then unmounts; the other lets a host page
 * answer after its request has been given up.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { useState } from 'react';
import { AppFixedConfigProvider } from '#/config/AppFixedConfigProvider';
import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import type { OrderType } from '#/order/lines/saleInfo';
import { withSampleCompany } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { OrderProductEntryController, type OrderProductEntryControls } from './OrderProductEntryController';

const company = withSampleCompany();
jest.setTimeout(60_000);

interface TestPage {
  draft: OrderDraft;
  controls: OrderProductEntryControls | null;
  reports: Record<'covered' | 'choosing' | 'pending', jest.Mock>;
}

function Page({ page, orderType }: { page: TestPage; orderType: OrderType }) {
  const [draft, setDraft] = useState(page.draft);
  const [config] = useState(() => ({
    orderType,
    titles: { create: '', edit: '', view: '' },
    createDefaultDraft: () => page.draft,
  }));
  const change: ChangeDraft = patch => {
    // Written before the state, so a getDraft call later in the same event already sees the patch.
    page.draft = { ...page.draft, ...patch };
    setDraft(page.draft);
  };
  return (
    <OrderProductEntryController
      config={config}
      mode="create"
      draft={draft}
      getDraft={() => page.draft}
      onDraftChange={change}
      productSaleHistoryContext={{ clientId: '12', currencyId: '2', orderDate: '2026-12-23' }}
      setActiveTab={() => {}}
      onControlsChange={controls => {
        page.controls = controls;
      }}
      onBlockingOverlayChange={page.reports.covered}
      onProductSelectionVisibleChange={page.reports.choosing}
      onPriceRequestPendingChange={page.reports.pending}
    />
  );
}

async function openPage(orderType: OrderType = 'sales-order') {
  const page: TestPage = {
    draft: createBasicOrderDraft(),
    controls: null,
    reports: { covered: jest.fn(), choosing: jest.fn(), pending: jest.fn() },
  };
  const view = render(
    <AppFixedConfigProvider>
      <TestScreen>
        <Page page={page} orderType={orderType} />
      </TestScreen>
    </AppFixedConfigProvider>,
  );
  // Lets promises that are already settled run their follow-up inside act before the test goes on.
  await act(async () => {});
  return { page, view };
}

test('a tapped product gets its quantities in the sheet, and its lines are in the order once that has closed', async () => {
  // Just the first answer is late, which keeps the price pending while the first close is tried.
  company.server.behave('/App/saleStorage', { delay: 1000, times: 1 });
  const { page, view } = await openPage();
  act(() => page.controls?.openProductSelection());
  fireEvent.press(await screen.findByText('C26067', {}, { timeout: 10_000 }));
  await screen.findByTestId('order-product-cart', {}, { timeout: 10_000 });
  const [plus] = await screen.findAllByLabelText('product-selection-cart-plus');
  if (!plus) throw new Error('No sizes');
  fireEvent.press(plus);
  fireEvent.press(plus);
  // Its price is still on the way.
  fireEvent.press(screen.getByLabelText('product-selection-close'));
  // The false comes from the mount and the true from the opening. A third entry would mean that
  // the refused close had hidden the sheet.
  expect(page.reports.choosing.mock.calls).toEqual([[false], [true]]);
  expect(page.draft.items).toEqual([]);
  await waitFor(() => expect(page.controls?.hasPendingPriceRequest()).toBe(false));
  fireEvent.press(screen.getByLabelText('product-selection-close'));
  await waitFor(() => expect(page.draft.items).toMatchObject([{ productNo: 'C26067', quantity: 2 }]));
  expect(screen.queryByTestId('order-product-selection-sheet')).toBeNull();
  expect(page.controls?.cartQuantity()).toBe(2);

  act(() => page.controls?.openProductSelection());
  view.unmount();
  expect(page.controls).toBeNull();
  // Reports that were true, such as the one for the sheet just opened, have to be taken back on
  // unmount.
  for (const report of Object.values(page.reports)) expect(report).toHaveBeenLastCalledWith(false);
});

test('a host page for a new product that closes without a word holds the list up for two seconds', async () => {
  const { page } = await openPage('return-order');
  act(() => page.controls?.openProductSelection());
  const product = await screen.findByText('C26067', {}, { timeout: 10_000 });
  const add = screen.getByLabelText('product-list-add');
  const opened = () =>
    company.host.calls.filter(({ args }) => JSON.stringify(args).includes('newProductAction'));
  fireEvent.press(add);
  fireEvent.press(add);
  fireEvent.press(product);
  await act(async () => {});
  // Three presses, one page: the second "+" and the product both fall within the two seconds.
  expect(opened()).toHaveLength(1);

  const now = Date.now();
  // The page was opened at or before this reading of the clock, so at least 2000 ms seem to have
  // passed, and the limit itself already counts as over.
  jest.spyOn(Date, 'now').mockReturnValue(now + 2000);
  fireEvent.press(product);
  jest.restoreAllMocks();
  await screen.findByTestId('order-product-cart', {}, { timeout: 10_000 });
  const [request] = opened().map(({ args }) => args[2] as { requestId: string });
  // Emptied after the request id has been read, so the last check sees just the calls that follow
  // the late answer.
  company.host.calls.length = 0;
  await act(async () =>
    company.host.sendRouteResult(request?.requestId ?? '', { success: true, data: { id: '999' } }),
  );
  // The product press has taken the place of the "+" attempt, so the created product's id must not
  // be used in a call to the host.
  expect(JSON.stringify(company.host.calls)).not.toContain('"999"');
});
