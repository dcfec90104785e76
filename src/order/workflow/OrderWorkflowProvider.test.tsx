/*
 * Mounts the whole provider with a test host, a fake navigator and fake timers, and checks when an
 * order can be saved, what covers the screen and what the header offers. The probe page copies the
 * workflow context into a shared variable, so that tests can call its callbacks as a real page
 * would and then look at the header, the dialogs and the submit mock. Time moves only through the
 * wait helper. The last test exercises the reappear hook alone.
 */
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react-native';
import { useEffect } from 'react';
import { AppState } from 'react-native';
import { AppFixedConfigProvider } from '#/config/AppFixedConfigProvider';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { OrderWorkflowContext } from '#/order/draft/OrderWorkflowContext';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import { useReportOrderBottomSheet } from '#/order/form/OrderBottomSheetScope';
import { MoreIcon } from '#/ui/icons/MoreIcon';
import type { AppNavigation } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import type { Host } from '#standin/host/createHost';
import { installTestHost } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { OrderWorkflowProvider } from './OrderWorkflowProvider';
import { useOrderWorkflow } from './useOrderWorkflow';
import { useScreenReappear } from './useScreenReappear';

let host: Host;
/** As the page has it. */
let workflow: OrderWorkflowContext;
const submit = jest.fn(async () => {});
/**
 * saveProtection switches on the gate and the hidden button that two of the tests rely on. The
 * order type matters, too: a stock-in order gets the error dialog with a single action.
 */
const config: OrderWorkflowConfig = {
  orderType: 'stock-in-order',
  titles: { create: 'New', edit: 'Edit', view: 'View' },
  primaryActionLabel: 'Store',
  saveProtection: true,
  createDefaultDraft: () => createBasicOrderDraft({ documentKind: 'stock-in-order' }),
  loadViewDraft: async () => createBasicOrderDraft({ documentKind: 'stock-in-order' }),
  submit,
  shouldShowSaveSuccessPopup: () => true,
};

function Page({ isSheetOpen = false }) {
  useReportOrderBottomSheet(isSheetOpen);
  const found = useOrderWorkflow();
  // Without a dependency list this runs after each render of the page, so tests see the newest
  // context.
  useEffect(() => {
    workflow = found;
  });
  return <Text>The page</Text>;
}

/** A screen's place in the stack. */
function createNavigation() {
  const listeners: Record<string, Set<() => void>> = { focus: new Set(), blur: new Set() };
  let isFocused = true;
  // Only these two members are faked, hence the cast below. The tests draw the header in the
  // screen, so the frame doesn't call setOptions.
  const navigation = {
    isFocused: () => isFocused,
    addListener(event: string, listener: () => void) {
      listeners[event]?.add(listener);
      return () => listeners[event]?.delete(listener);
    },
  };
  return {
    navigation: navigation as unknown as AppNavigation,
    // The flag changes before the listeners run, so one that asks isFocused gets the new answer.
    turn(focused: boolean) {
      isFocused = focused;
      for (const listener of listeners[focused ? 'focus' : 'blur'] ?? []) listener();
    },
  };
}

/**
 * The async form also lets promises settle between timers, and act has the resulting state
 * rendered before the test goes on.
 */
const wait = (time = 0) => act(async () => jest.advanceTimersByTimeAsync(time));
const onBlockingOverlayChange = jest.fn();

function order(page = <Page />, params = {}) {
  return (
    <TestScreen>
      <AppFixedConfigProvider>
        <OrderWorkflowProvider
          config={config}
          navigation={createNavigation().navigation}
          route={{ params }}
          renderHeaderInScreen={true}
          onBlockingOverlayChange={onBlockingOverlayChange}
          viewActions={[{ key: 'more', label: 'More', icon: MoreIcon, handledByView: true }]}
        >
          {page}
        </OrderWorkflowProvider>
      </AppFixedConfigProvider>
    </TestScreen>
  );
}

async function openOrder(page = <Page />, params = {}) {
  const view = render(order(page, params));
  await wait(1000);
  return view;
}

async function pressSave() {
  // Hidden elements are included, so that the press is tried even while the button is hidden from
  // accessibility.
  fireEvent.press(screen.getByText('Store', { includeHiddenElements: true }));
  await wait(1000);
}

// The two mocks live as long as the module, so their calls would add up from test to test.
// mockClear forgets the calls but keeps what submit does.
beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation();
  host = installTestHost();
  submit.mockClear();
  onBlockingOverlayChange.mockClear();
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('waits for the configuration, and loads it again on a tap', async () => {
  // An answer without a config keeps the page from being mounted, yet the header with its title is
  // there even after a minute.
  host.answer('AppFixedConfig', 'getFixedConfig', () => ({}));
  await openOrder();
  await wait(60_000);
  expect(screen.getByText('New')).toBeOnTheScreen();
  host.answer('AppFixedConfig', 'getFixedConfig', () => ({ config: { currency: '1' } }));
  fireEvent.press(screen.getByText('Network error. Tap to try again.'));
  await wait(1000);
  expect(screen.getByText('The page')).toBeOnTheScreen();
});

test('nothing is saved while a price is on its way', async () => {
  await openOrder();
  act(() => workflow.onPriceRequestPendingChange(true));
  await pressSave();
  expect(submit).not.toHaveBeenCalled();
  expect(onBlockingOverlayChange).toHaveBeenLastCalledWith(true);
  // This closes the question only. The price still counts as pending until the flag is cleared
  // below.
  fireEvent.press(screen.getByText('Confirm'));
  expect(onBlockingOverlayChange).toHaveBeenLastCalledWith(false);
  act(() => workflow.onPriceRequestPendingChange(false));
  await pressSave();
  expect(submit).toHaveBeenCalledTimes(1);
});

test('the save button waits until the chosen products have reached the order', async () => {
  await openOrder();
  const report = (visible: boolean) => act(() => workflow.onProductSelectionVisibleChange?.(visible));
  // Selection opens and closes, opens again a second later and closes after two more. A press 400
  // ms after that last closing must not save. pressSave itself then lets 1000 ms pass, and with
  // the 200 ms below the second press comes 1600 ms after the closing, when the gate has to be
  // open.
  report(true);
  report(false);
  await wait(1000);
  report(true);
  await wait(2000);
  report(false);
  await wait(400);
  await pressSave();
  expect(submit).not.toHaveBeenCalled();
  await wait(200);
  await pressSave();
  expect(submit).toHaveBeenCalledTimes(1);
});

test('an open sheet hides the save button from everybody', async () => {
  const { rerender } = await openOrder(<Page isSheetOpen={true} />);
  // Queries by role skip elements hidden from accessibility, so null here doesn't prove that the
  // button is unmounted.
  expect(screen.queryByRole('button', { name: 'Store' })).toBeNull();
  rerender(order());
  expect(screen.getByRole('button', { name: 'Store' })).toBeOnTheScreen();
});

test('a refused save is told until the user has read it', async () => {
  submit.mockRejectedValueOnce(new Error('The period is closed.'));
  await openOrder();
  await pressSave();
  // Pressing beside the dialog must leave the message up; only the button below takes it away.
  fireEvent.press(screen.getByLabelText('stock-in-submit-error-dismiss', { includeHiddenElements: true }));
  expect(screen.getByText('The period is closed.')).toBeOnTheScreen();
  fireEvent.press(screen.getByRole('button', { name: '好' }));
  expect(screen.queryByText('The period is closed.')).toBeNull();
});

test('a viewed order has its own actions, which the page answers', async () => {
  // undefined selects the default page, so that only the route's parameters differ from the other
  // tests.
  await openOrder(undefined, { mode: 'view', id: 7 });
  expect(screen.getByText('View')).toBeOnTheScreen();
  fireEvent.press(screen.getByRole('button', { name: 'More' }));
  await wait();
  expect(workflow.viewAction).toMatchObject({ action: { key: 'more' }, requestId: 1 });
});

test('a screen hears when the user comes back to it, not when it first appears', async () => {
  Object.assign(AppState, { currentState: 'active' });
  const onReappear = jest.fn();
  const { navigation, turn } = createNavigation();
  // The screen loses focus before the hook is mounted, so the first focus is its first appearance.
  // Only the second, after another blur, counts as coming back.
  turn(false);
  renderHook(() => useScreenReappear(navigation, onReappear));
  act(() => turn(true));
  expect(onReappear).not.toHaveBeenCalled();
  act(() => turn(false));
  act(() => turn(true));
  expect(onReappear).toHaveBeenCalledTimes(1);
});
