import { act, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import type { Host } from '#standin/host/createHost';
import { installTestHost } from '#standin/jest/host';
import { getAppFixedConfigSnapshot } from './AppFixedConfigAccessor';
import { AppFixedConfigProvider, useAppFixedConfigValue } from './AppFixedConfigProvider';

let host: Host;
const company = (name: string) => ({ config: { name } });
const shown = () => screen.getByTestId('name').props.children;
const settle = () => act(async () => jest.advanceTimersByTimeAsync(0));

function Name() {
  return <Text testID="name">{useAppFixedConfigValue<string>('config.name') ?? 'none'}</Text>;
}

async function start() {
  const view = render(
    <AppFixedConfigProvider>
      <Name />
    </AppFixedConfigProvider>,
  );
  await settle();
  return view;
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation();
  host = installTestHost();
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

test('is loaded by its first reader, and gone with the logout and the provider', async () => {
  host.answer('AppFixedConfig', 'getFixedConfig', () => ({ data: company('Aurora') }));
  const { unmount } = await start();
  expect(shown()).toBe('Aurora');
  host.emit('AppLogout');
  await settle();
  expect(getAppFixedConfigSnapshot()?.version).toBeGreaterThan(1);
  unmount();
  expect(getAppFixedConfigSnapshot()).toBeNull();
});

test('tries again after a failure', async () => {
  let answers = 0;
  host.answer('AppFixedConfig', 'getFixedConfig', () => {
    answers += 1;
    if (answers < 3) throw new Error('The host is not ready');
    return company('Aurora');
  });
  await start();
  expect(shown()).toBe('none');
  await act(async () => jest.advanceTimersByTimeAsync(60_000));
  expect(shown()).toBe('Aurora');
});

test('a login drops the answer that was asked for the account before', async () => {
  let answerFormer = (_: unknown) => {};
  host.answer('AppFixedConfig', 'getFixedConfig', () => new Promise(resolve => (answerFormer = resolve)));
  await start();
  host.answer('AppFixedConfig', 'getFixedConfig', () => company('Second account'));
  host.emit('AppLoginSuccess');
  await settle();
  await act(async () => answerFormer(company('First account')));
  await settle();
  expect(shown()).toBe('Second account');
});
