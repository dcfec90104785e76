/*
 * Presses and types in the whole form, with its rows and popups, and checks the order that
 * results. The draft lives in a module variable and is mirrored in the state of a small wrapper,
 * so a test can read the newest order directly while the form is redrawn from it. `showForm` has
 * to run first in each test, since it resets both the draft and the list of patches.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { useState } from 'react';
import { View } from 'react-native';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderMoreFormFieldConfig } from '#/order/draft/orderMoreForm';
import { DateTimePickerPopup } from '#/ui/date/DateTimePickerPopup';
import { withSampleCompany } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { createBasicOrderDraft } from './basicOrder';
import { createBasicOrderMoreForm } from './basicOrderMoreForm';
import { OrderMoreForm, type OrderMoreFormProps } from './OrderMoreForm';
import { orderChoicesMade } from './orderChoices';

withSampleCompany();
const queries = new QueryClient();
afterAll(() => queries.clear());
beforeEach(() => {
  // No real layout exists here, so a measured view reports itself 300 wide and 49 high, at 10 and
  // 100 of the page. Code that waits for a frame thus gets one at once.
  jest
    .spyOn(View.prototype as never as { measure: (tell: (...frame: number[]) => void) => void }, 'measure')
    .mockImplementation(tell => tell(0, 0, 300, 49, 10, 100));
});

let draft: OrderDraft;
/**
 * The changes as the form sent them, in order, which also shows a change that should not have been
 * sent.
 */
let patches: OrderDraftPatch[];

function Order(props: Omit<OrderMoreFormProps, 'draft' | 'getDraft'>) {
  const [current, setCurrent] = useState(draft);
  return (
    <OrderMoreForm
      editable={true}
      {...props}
      draft={current}
      getDraft={() => draft}
      onDraftChange={patch => {
        patches.push(patch);
        // The variable is replaced before the state, so `getDraft` already gives the new order to
        // a change that comes before the next drawing.
        draft = { ...draft, ...patch };
        setCurrent(draft);
      }}
    />
  );
}

function showForm(sections: OrderMoreFormProps['sections'], props: Partial<OrderMoreFormProps> = {}) {
  patches = [];
  draft = { ...createBasicOrderDraft(), productAmount: 100 };
  render(
    <QueryClientProvider client={queries}>
      <TestScreen>
        <Order sections={sections} {...props} />
      </TestScreen>
    </QueryClientProvider>,
  );
}

/**
 * Lets a query also find elements that are hidden from accessibility.
 */
const hidden = { includeHiddenElements: true };

test('an amount stays as typed until the user leaves it, and the totals follow each key', () => {
  showForm(createBasicOrderMoreForm({}));
  const input = screen.getByTestId('order-more-field-discountAmount-input');
  fireEvent(input, 'focus');
  fireEvent.changeText(input, '12,5');
  // The comma has become a point, but no digit is added while the field has the focus. Only the
  // blur below brings the order's own writing, 12.50.
  expect(input.props.value).toBe('12.5');
  // The goods cost 100, so a discount of 12.5 leaves 87.5 to be received.
  expect(draft).toMatchObject({ discountAmount: 12.5, unreceivedAmount: 87.5 });
  fireEvent(input, 'blur');
  expect(input.props.value).toBe('12.50');
});

test('a carrier is found among the company’s own; a name without one is told below its row', async () => {
  showForm(createBasicOrderMoreForm({ showLogisticsCompany: true }));
  const label = t('Logistics company');
  fireEvent.press(screen.getByRole('combobox', { name: label }));
  const input = await screen.findByLabelText(label);
  fireEvent(input, 'focus');
  fireEvent.changeText(input, 'gl');
  // The list of all carriers may still stand there, and go before it is pressed.
  await waitFor(() => expect(screen.getAllByRole('menuitem', hidden).length).toBe(1));
  fireEvent.press(screen.getByRole('menuitem', { name: 'GLS', ...hidden }));
  expect(draft).toMatchObject({ logisticsId: expect.stringMatching(/^\d+$/), logisticsName: 'GLS' });

  // Gives timers of up to half a second time to run out before the list is opened again.
  await act(async () => new Promise(resolve => setTimeout(resolve, 500)));
  fireEvent.press(screen.getByRole('combobox', { name: label }));
  const again = await screen.findByLabelText(label);
  fireEvent(again, 'focus');
  fireEvent.changeText(again, 'Nobody');
  fireEvent(again, 'blur');
  expect(await screen.findByText(`${label}：${t('not_exist')}`)).toBeTruthy();
  // The name is kept as typed, but the id of the carrier chosen before is gone.
  expect(draft).toMatchObject({ logisticsId: '', logisticsName: 'Nobody' });
});

test('what follows from a date is dropped once another date was chosen, and a save waits for it', async () => {
  // Each confirmed date adds the function that answers its follow-up, so the test decides when the
  // answers arrive.
  const answers: ((patch: OrderDraftPatch) => void)[] = [];
  const dateField: OrderMoreFormFieldConfig = {
    key: 'saleDate',
    label: 'Order date',
    type: 'datePanel',
    getValue: order => order.saleDate,
    setValue: (_, saleDate) => ({ saleDate }),
    onDateConfirm: () => new Promise(resolve => answers.push(resolve)),
  };
  showForm([{ key: 'base', fields: [dateField] }]);
  fireEvent.press(screen.getByRole('button', { name: /Order date/ }));
  const confirm = (text: string) =>
    act(async () => screen.UNSAFE_getByType(DateTimePickerPopup).props.onConfirm(text));
  await confirm('2026-01-01');
  await confirm('2026-01-02');
  // Asked while both follow-ups are open. The remark is read only when the wait ends, so it would
  // not be 'second' if the wait ended too early.
  const remarkAtSave = orderChoicesMade().then(() => draft.remark);
  await act(async () => answers[0]?.({ remark: 'first' }));
  await act(async () => answers[1]?.({ remark: 'second' }));
  expect(await remarkAtSave).toBe('second');
  expect(draft).toMatchObject({ saleDate: '2026-01-02', remark: 'second' });
  // Two dates and one follow-up: the late answer 'first' never became a patch.
  expect(patches).toHaveLength(3);
});

test('a row that opens something can be pressed in a form that is only shown', () => {
  const navigate = jest.fn();
  showForm(createBasicOrderMoreForm({ showShippingAddress: true, orderDateLabel: 'Order date' }), {
    editable: false,
    navigation: { navigate } as never,
  });
  // A date row opens a panel only for editing, so here it is no button at all.
  expect(screen.queryByRole('button', { name: /Order date/ })).toBeNull();
  fireEvent.press(screen.getByRole('button', { name: new RegExp(t('Shipping address')) }));
  const [route, params] = navigate.mock.calls[0];
  expect(route).toBe('AddressInsert');
  act(() => params.onSelectAddress({ contact: 'Ana', country_id: '7', country_name: 'Italy' }));
  expect(draft.shippingAddress).toMatchObject({ receiverName: 'Ana', street1: '', countryId: '7' });
});
