/*
 * Drives the customer row of an order through user input, host events and SQL against a sample
 * company, and checks what it reports. `open` renders the row inside `Order`, which keeps the
 * customer in state and hands every report back as props, as a real order form would. `type` and
 * `tell` then play the user and the host, and `changes` records the name and source of each
 * reported customer. Lookups run in the background, so most tests await `orderChoicesMade` or a
 * short pause before they look at `changes`.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { useState } from 'react';
import { Keyboard, View } from 'react-native';
import { followOrderChoice, orderChoicesMade } from '#/order/form/orderChoices';
import type { CustomerSelection } from '#/order/lines/customerPatches';
import { withSampleCompany } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { SalesOrderHeaderTitle } from './SalesOrderHeaderTitle';

const company = withSampleCompany();
const queries = new QueryClient();
afterAll(() => queries.clear());
const changes = jest.fn();
let chosen: CustomerSelection | null;
beforeEach(() => {
  changes.mockClear();
  // There is no native layout in Jest, so the mock calls back at once with a fixed frame: x 0, y
  // 0, 300 wide, 49 high, at 10, 100 on the page.
  jest
    .spyOn(View.prototype as never as { measure: (tell: (...frame: number[]) => void) => void }, 'measure')
    .mockImplementation(tell => tell(0, 0, 300, 49, 10, 100));
});

interface Settings {
  customer?: { id: string; name: string };
  isNew?: boolean;
  editable?: boolean;
}

/**
 * Typing empties the id but keeps the text, so the row loses its customer until `onCustomerChange`
 * brings one. This lets the tests see whether a choice was really reported, and not only shown.
 */
function Order({ customer: first = { id: '', name: '' }, isNew, editable }: Settings) {
  const [customer, setCustomer] = useState(first);
  return (
    <SalesOrderHeaderTitle
      customerId={customer.id}
      customerName={customer.name}
      customerEditable={editable}
      autoLoadDefaultCustomer={isNew}
      onCustomerChange={(next, meta) => {
        // Not reset between tests, so it is read only after `changes` has shown that this test
        // made a choice.
        chosen = next;
        changes(next?.name, meta?.source);
        setCustomer({ id: next?.id ?? '', name: next?.name ?? '' });
      }}
      onCustomerInputChange={name => setCustomer({ id: '', name })}
    />
  );
}

function open(settings: Settings = {}) {
  render(
    <QueryClientProvider client={queries}>
      <TestScreen>
        <Order {...settings} />
      </TestScreen>
    </QueryClientProvider>,
  );
}

const input = () => screen.getByLabelText(t('select_customer'));
/**
 * Real time passes inside `act`, so state updates from timers and answers in between are applied
 * before the test goes on.
 */
const wait = (time: number) => act(async () => new Promise(resolve => setTimeout(resolve, time)));
const tell = (payload: object) => act(async () => company.host.emit('NativeNotNewClient', payload));

/** The phone answers nothing until the function is called that this gives. */
function lockDatabase(): () => void {
  const host = company.host.modules.AppHostBridge as { call: (...args: unknown[]) => unknown };
  const { call } = host;
  const waiting: (() => void)[] = [];
  // Each call is kept with its arguments and reaches the real function only when the lock is
  // released.
  host.call = (...args) => new Promise(resolve => waiting.push(() => resolve(call(...args))));
  return () => {
    // The real function goes back first, so calls made from now on pass straight through; the
    // waiting ones are then sent in their old order.
    host.call = call;
    for (const answer of waiting) answer();
  };
}

function type(text: string) {
  fireEvent(input(), 'focus');
  fireEvent.changeText(input(), text);
}

test('a new order starts with the default customer; cleared by the user, it stays away', async () => {
  open({ isNew: true });
  await waitFor(() => expect(changes).toHaveBeenCalledWith('Kowalski Odzież', 'autoDefault'));
  // The order is without a customer again, just as at the start. The pause gives a second default
  // time to arrive, and the count of 1 shows that none did.
  type('');
  await wait(400);
  expect(changes).toHaveBeenCalledTimes(1);
  expect(input().props.value).toBe('');
});

test('a name typed in full chooses its customer by itself, after a pause', async () => {
  open();
  // The space at the end keeps this from being the full name: nothing is chosen in 500 ms. Once
  // the space is gone, the same wait for a pause ends in a choice.
  type('Conti Boutique ');
  await wait(500);
  expect(changes).not.toHaveBeenCalled();
  fireEvent.changeText(input(), 'Conti Boutique');
  await waitFor(() => expect(changes).toHaveBeenCalledWith('Conti Boutique', undefined));
  expect(screen.queryByRole('menuitem', { includeHiddenElements: true })).toBeNull();
});

test.each([
  ['field', () => fireEvent(input(), 'blur')],
  ['page', () => screen.unmount()],
])('a name typed in full is chosen, too, when the %s is left at once', async (_, leave) => {
  const closeKeyboard = jest.spyOn(Keyboard, 'dismiss');
  open();
  type('Conti Boutique');
  leave();
  // Leaving only starts the lookup. Without this wait the check would run before the answer, and
  // in the "page" case the report has to come even though the row is already unmounted.
  await act(orderChoicesMade);
  expect(changes.mock.calls).toEqual([['Conti Boutique', undefined]]);
  // By now it may be the next field's.
  expect(closeKeyboard).not.toHaveBeenCalled();
});

test('a full name counts once the field is left, though longer ones begin with it, but not that of two', async () => {
  open();
  // "Moda Conti 2" also begins with this text, so a pause alone settles nothing; leaving the field
  // does.
  type('Moda Conti ');
  await wait(500);
  expect(changes).not.toHaveBeenCalled();
  fireEvent(input(), 'blur');
  await act(orderChoicesMade);
  expect(changes.mock.calls).toEqual([['Moda Conti', undefined]]);

  // Gives the name "Fashions Bennett" a second owner. The name then no longer tells which customer
  // is meant, so the count below stays at 1.
  await company.host.sql(`INSERT INTO company (id, comp_name, comp_type, to_hide)
    VALUES (77777, 'Fashions Bennett', 1, 1)`);
  type('Fashions Bennett');
  fireEvent(input(), 'blur');
  await act(orderChoicesMade);
  expect(changes).toHaveBeenCalledTimes(1);
});

test.each([
  ['goes on typing', () => type('Conti Boutique Due')],
  ['has typed only a part of a name', () => {}, 'Conti Bout'],
])('who %s has not chosen by leaving the field', async (_, goOn, name = 'Conti Boutique') => {
  open();
  type(name);
  fireEvent(input(), 'blur');
  // Runs directly after the blur, while the lookup is still open, so a choice under way must give
  // up when the text changes.
  goOn();
  await act(orderChoicesMade);
  expect(changes).not.toHaveBeenCalled();
});

test('a choice that the host never answers holds up no save for good', async () => {
  // The fake timers have to be in place before the two calls, so that the time limit on waiting is
  // set on them and 5000 ms pass at once. The promise itself never settles.
  jest.useFakeTimers();
  followOrderChoice(new Promise(() => {}));
  const made = orderChoicesMade();
  await jest.advanceTimersByTimeAsync(5000);
  await made;
  jest.useRealTimers();
});

test('who goes on typing after a choice has not chosen', async () => {
  open();
  type('conti');
  const rows = await screen.findAllByRole('menuitem', { includeHiddenElements: true });
  fireEvent.press(rows[0] as never);
  // Typed before the details of the pressed row have been read, so the late answer must neither be
  // reported nor overwrite the text.
  type('other');
  await wait(300);
  expect(changes).not.toHaveBeenCalled();
  expect(input().props.value).toBe('other');
});

test('a customer of the host’s form is taken once, even before the phone knows it', async () => {
  open({ customer: { id: '1', name: 'Kowalski Odzież' } });
  // The host sends the id once as a number and once as text. Both mean the same customer, so one
  // report is expected; the extra 100 ms would bring a second one to light.
  await tell({ clientID: 99_999, clientName: 'Just created' });
  await tell({ clientID: '99999', clientName: 'Just created' });
  await waitFor(() => expect(changes).toHaveBeenCalledWith('Just created', undefined));
  await wait(100);
  expect(changes).toHaveBeenCalledTimes(1);
});

test('a letter taken off a name chooses no other customer, unless that name is then typed in full', async () => {
  open({ customer: { id: '214', name: 'Moda Conti 2' } });
  const leave = async () => {
    fireEvent(input(), 'blur');
    await act(orderChoicesMade);
  };
  // Each step only takes a character off "Moda Conti 2". The rest happens to be another customer's
  // full name, yet leaving the field must not switch to that customer.
  type('Moda Conti ');
  await leave();
  type('Moda Conti');
  await leave();
  expect(changes).not.toHaveBeenCalled();

  // Here the text grows letter by letter into the name, which makes it a deliberate entry, unlike
  // the same text reached by deleting.
  for (const text of ['M', 'Moda Cont', 'Moda Conti']) type(text);
  await leave();
  expect(changes.mock.calls).toEqual([['Moda Conti', undefined]]);
});

// In the first case the text shrinks by two characters at once. In the second the last step does
// take a letter off, but off the user's own text and not off the former name.
test.each([
  ['in one piece, as some keyboards write it', ['Moda Conti']],
  ['with a slip', ['M', 'Moda Contii', 'Moda Conti']],
])('a shorter name counts when it is written over the former one %s', async (_, texts) => {
  open({ customer: { id: '214', name: 'Moda Conti 2' } });
  for (const text of texts) type(text);
  fireEvent(input(), 'blur');
  await act(orderChoicesMade);
  expect(changes.mock.calls).toEqual([['Moda Conti', undefined]]);
});

test('a customer whose name was erased and who is chosen again can be edited as before', async () => {
  open({ customer: { id: '8', name: 'Moda Conti' } });
  type('');
  // The same customer must be reported again although nothing differs from before: `Order` lost
  // the id when the name was erased, and the Edit button needs an id.
  fireEvent.press(await screen.findByText('Moda Conti', { includeHiddenElements: true }));
  await act(orderChoicesMade);
  expect(screen.getByLabelText(t('Edit'))).toBeTruthy();
});

test.each([
  ['told by the host', 'Moda Conti 2', () => tell({ clientID: 214, clientName: 'Moda Conti 2' })],
  [
    'told by the host, with the same name',
    'Moda Conti',
    () => tell({ clientID: 214, clientName: 'Moda Conti' }),
  ],
  [
    'picked',
    'Moda Conti 2',
    async () => fireEvent.press(screen.getByText('Moda Conti 2', { includeHiddenElements: true })),
  ],
])('a customer %s takes the former one’s place before the phone has read them', async (_, name, choose) => {
  open({ customer: { id: '8', name: 'Moda Conti' } });
  fireEvent(input(), 'focus');
  await screen.findByText('Moda Conti 2', { includeHiddenElements: true });
  // Locked only after the suggestions are there, since the list itself is read from the database.
  const free = lockDatabase();
  await choose();
  const shown = input().props.value;
  const hasCustomer = screen.queryByLabelText(t('Edit')) !== null;
  // Released before the checks, so that a failing one doesn't leave the database locked for later
  // tests.
  free();
  // The new name already stands there, but Edit is gone: until the details are read there is no
  // id, and the former customer can't be opened under the new name. In the case with the same
  // name, the database then corrects it to "Moda Conti 2".
  expect([shown, hasCustomer]).toEqual([name, false]);
  await act(orderChoicesMade);
  expect(changes.mock.calls).toEqual([['Moda Conti 2', undefined]]);
  expect(chosen).toMatchObject({ id: '214' });
  expect(screen.getByLabelText(t('Edit'))).toBeTruthy();
});

describe('a customer who is created while the phone is slow to hear of it', () => {
  // Replaced by the resolver of the sync's promise once the row asks for a sync; calling it tells
  // the row that the data has arrived.
  let copied = (_: unknown) => {};
  beforeEach(async () => {
    company.host.answer('AppDataRepository', 'syncDataWithServer', () => {
      return new Promise(resolve => {
        copied = resolve;
      });
    });
    // Each test of this group inserts this row, so it has to go before the next one can start with
    // an unknown customer.
    await company.host.sql('DELETE FROM company WHERE id = 88888');
    open({ customer: { id: '1', name: 'Kowalski Odzież' } });
    await tell({ clientID: '88888', clientName: 'New shop' });
    await waitFor(() => expect(input().props.value).toBe('New shop'));
    expect(changes).not.toHaveBeenCalled();
  });
  const arrive = () =>
    act(async () => {
      // The row must exist before the sync reports success, because the customer is read after
      // that.
      await company.host.sql(`INSERT INTO company (id, comp_name, comp_type, discount, to_hide)
        VALUES (88888, 'New shop', 1, 10, 1)`);
      copied('sync_success');
    });

  test('brings the own terms, and a save waits for them', async () => {
    // Asked for before the data arrives, so it has to stay open until then. The discount of 10 can
    // only come from the inserted row.
    const made = orderChoicesMade();
    await arrive();
    await act(() => made);
    expect(changes.mock.calls).toEqual([['New shop', undefined]]);
    expect(chosen).toMatchObject({ id: '88888', discount: '10' });
  });

  test.each([
    ['types another name', 'Conti Bout', []],
    ['chooses another one', 'Conti Boutique', [['Conti Boutique', undefined]]],
  ])('makes way for a user who %s', async (_, name, expected) => {
    type(name);
    // Long enough for a fully typed name to be chosen. The created customer arrives only
    // afterwards and must change neither the report nor the text.
    await wait(500);
    await arrive();
    await act(orderChoicesMade);
    expect(changes.mock.calls).toEqual(expected);
    expect(input().props.value).toBe(name);
  });
});

test('an order that keeps its customer can’t be given another one', async () => {
  open({ customer: { id: '1', name: 'Kowalski Odzież' }, editable: false });
  expect(screen.queryByLabelText(t('Edit'))).toBeNull();
  expect(input().props.editable).toBe(false);
  // The lock holds for the host's events as well as for the user's typing.
  await tell({ clientID: 23, clientName: 'Conti Boutique' });
  await wait(200);
  expect(changes).not.toHaveBeenCalled();
});
