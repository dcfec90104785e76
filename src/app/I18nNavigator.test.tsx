import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { AppRoot } from './roots';

// The first start loads the whole app.
jest.setTimeout(60_000);

test('work that waits for the layout runs when a page has left, not while it leaves', async () => {
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
  const settle = () => act(() => new Promise<void>(resolve => runAfterStableLayout(resolve)));
  const pages = () => screen.getAllByText('当前是RN页面', { includeHiddenElements: true }).length;
  render(<AppRoot baseUrl="http://standin.invalid/api.php" initialRouteName="DevScreen" />);
  fireEvent.press(await screen.findByText('测试跳转 DevScreen', {}, { timeout: 30_000 }));
  await settle();
  expect(pages()).toBe(2);
  fireEvent.press(screen.getByLabelText('Back'));
  await settle();
  expect(pages()).toBe(1);
  jest.restoreAllMocks();
});
