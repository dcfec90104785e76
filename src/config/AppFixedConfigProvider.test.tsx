/*
 * Runs the provider against a test host with fake timers and looks at what readers draw and what
 * plain code finds in the published snapshot. Mounting a reader sets off the load, and `settle`
 * lets the pending answers through; the tests then emit host events, let time pass or unmount a
 * root.
 */
import { act, render, screen } from '@testing-library/react-native';
import { useEffect } from 'react';
import { Text } from 'react-native';
import type { Host } from '#standin/host/createHost';
import { installTestHost } from '#standin/jest/host';
import { getAppFixedConfigSnapshot } from './AppFixedConfigAccessor';
import { AppFixedConfigProvider, useAppFixedConfig, useAppFixedConfigValue } from './AppFixedConfigProvider';

let host: Host;
const company = (name: string) => ({ config: { name } });
const shown = () => screen.getByTestId('name').props.children;
/**
 * Advances no time: it only lets promises and timers that are due run, inside `act`.
 */
const settle = () => act(async () => jest.advanceTimersByTimeAsync(0));

function Name() {
  return <Text testID="name">{useAppFixedConfigValue<string>('config.name') ?? 'none'}</Text>;
}

/** How often the host was asked for the configuration. */
const loads = () => host.calls.filter(call => call.method === 'getFixedConfig').length;

/**
 * The version at each drawing of `Version`, whose effect has no dependency list and so runs after
 * every one.
 */
const drawn: number[] = [];
function Version() {
  const { version } = useAppFixedConfig();
  useEffect(() => {
    drawn.push(version);
  });
  return null;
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
  host.answer('AppFixedConfig', 'getFixedConfig', () => ({}));
  act(() => host.emit('AppLogout'));
  await settle();
  expect(shown()).toBe('none');
  // One load at the start, and one because the reader, redrawn after the logout, asks again.
  expect(loads()).toBe(2);
  expect(getAppFixedConfigSnapshot()?.version).toBeGreaterThan(1);
  unmount();
  expect(getAppFixedConfigSnapshot()).toBeNull();
});

test('plain code goes on reading when one of two roots leaves', async () => {
  host.answer('AppFixedConfig', 'getFixedConfig', () => company('Aurora'));
  const staying = await start();
  const leaving = await start();
  // Both roots publish into one slot, so the one that closes has to leave the other's snapshot
  // there.
  leaving.unmount();
  await settle();
  expect(getAppFixedConfigSnapshot()?.objectForNestedKeyPath('config.name')).toBe('Aurora');
  staying.unmount();
  expect(getAppFixedConfigSnapshot()).toBeNull();
});

test('tries again after a failure', async () => {
  let answers = 0;
  host.answer('AppFixedConfig', 'getFixedConfig', () => {
    answers += 1;
    // The first two loads fail and the third answers; a minute of fake time covers the pauses
    // between them.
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
  act(() => host.emit('AppLoginSuccess'));
  await settle();
  // The first load is answered only now, after that of the second account, and mustn't replace it.
  await act(async () => answerFormer(company('First account')));
  await settle();
  expect(shown()).toBe('Second account');
});

test('notices during a load lead to one more, and the same content redraws its readers once', async () => {
  host.answer('AppFixedConfig', 'getFixedConfig', () => company('Aurora'));
  render(
    <AppFixedConfigProvider>
      <Version />
    </AppFixedConfigProvider>,
  );
  await settle();
  drawn.length = 0;
  act(() => {
    for (let notice = 0; notice < 3; notice += 1) host.emit('AppFixedConfigChanged');
  });
  await settle();
  // One load at the start, one for the first notice, and one for the two that came while it ran.
  expect(loads()).toBe(3);
  // Versions 2 and 3 carry the same content, so the reader is drawn once, with the last.
  expect(drawn).toEqual([3]);
});
