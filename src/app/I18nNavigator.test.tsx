/*
 * Starts the app through AppRoot and checks how pages move and which page the host's properties
 * lead to. Pages are opened by the developer menu, by a captured navigation object or by the
 * initial route. Where a movement matters, runAfterStableLayout tells when it is over. The console
 * is silenced at the start of each test and restored at its end.
 */
import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { installTestHost } from '#standin/jest/host';
import { AppRoot } from './roots';

// The first start loads the whole app.
jest.setTimeout(60_000);

test('work that waits for the layout runs when a page has left, not while it leaves', async () => {
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
  const settle = () => act(() => new Promise<void>(resolve => runAfterStableLayout(resolve)));
  // A covered page stays mounted but hidden, so hidden elements have to be counted: two pages
  // after the push, one after going back.
  const pages = () => screen.getAllByText('当前是RN页面', { includeHiddenElements: true }).length;
  render(<AppRoot baseUrl="http://standin.invalid/api.php" initialRouteName="DevScreen" />);
  fireEvent.press(await screen.findByText('测试跳转 DevScreen', {}, { timeout: 30_000 }));
  await settle();
  expect(pages()).toBe(2);
  fireEvent.press(screen.getByLabelText('Back'));
  await settle();
  // Had the waiting work run during the movement, the leaving page would still be there and the
  // count would be 2.
  expect(pages()).toBe(1);
  jest.restoreAllMocks();
});

test('two quick presses on the back button leave one page, not the app', async () => {
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
  const host = installTestHost();
  render(<AppRoot baseUrl="http://standin.invalid/api.php" initialRouteName="DevScreen" />);
  fireEvent.press(await screen.findByText('测试跳转 DevScreen'));
  await act(() => new Promise<void>(resolve => runAfterStableLayout(resolve)));
  // The same element is pressed twice, so the second press uses a handler from before the first
  // had any effect.
  const back = screen.getByLabelText('Back');
  // Both reach the app before it has drawn anything new.
  act(() => {
    fireEvent.press(back);
    fireEvent.press(back);
  });
  await act(async () => {});
  // The first press closes the upper page. If the second went on to the host, a goBack call would
  // be recorded.
  expect(host.calls.filter(call => call.method === 'goBack')).toHaveLength(0);
  jest.restoreAllMocks();
});

test.each([
  [true, -1],
  [false, 1],
])('choosing a supplier with fromPrev %s comes in from side %i', async (fromPrev, side) => {
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
  let navigation: NavigationProp<ParamListBase> | undefined;
  jest.spyOn(require('./DevScreen'), 'DevScreen').mockImplementation(() => {
    navigation = useNavigation();
    return null;
  });
  render(<AppRoot baseUrl="http://standin.invalid/api.php" initialRouteName="DevScreen" />);
  await act(async () => {});
  // The card is examined right after this, while it is still at the side it comes in from.
  act(() => navigation?.navigate('SelectSupplier', { fromPrev }));
  let card = screen.getByText(t('Select manufacturer'), { includeHiddenElements: true }).parent;
  // Climbs from the title to the nearest ancestor with a transform, which is the moving card.
  while (card && !StyleSheet.flatten(card.props.style)?.transform) card = card.parent;
  const [{ translateX }] = StyleSheet.flatten(card?.props.style).transform;
  // The offset may be a plain number or an animated value, which has to be asked for its number. A
  // negative one lies to the left of the screen, a positive one to the right.
  expect(Math.sign(typeof translateX === 'number' ? translateX : translateX.__getValue())).toBe(side);
  jest.restoreAllMocks();
});

// A host may send null for the parameters. The first navigation state turns it into undefined, and
// the page must be able to open with that.
test.each(['SalesOrder', 'Stocktaking'])('%s opens though the host has no parameters for it', async route => {
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
  installTestHost();
  const host = { baseUrl: 'http://standin.invalid/api.php', baseQuery: { session_id: 'none' } };
  render(<AppRoot {...host} initialRouteName={route} initialRouteParams={null} />);
  expect(await screen.findByText(t('Preservation'))).toBeOnTheScreen();
  jest.restoreAllMocks();
});

test('a page that the host starts on gets the title of its stock-in mode once the configuration is there', async () => {
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
  installTestHost();
  render(
    <AppRoot
      baseUrl="http://standin.invalid/api.php"
      baseQuery={{ session_id: 'cloth' }}
      initialRouteName="ProductAssociation"
      initialRouteParams={{ factoryClassId: 2 }}
    />,
  );
  // The title is looked for with waiting, as the page is drawn before the configuration is in the
  // store.
  expect(await screen.findByText(t('no_relation_instock_cloth_association'))).toBeOnTheScreen();
  jest.restoreAllMocks();
});
