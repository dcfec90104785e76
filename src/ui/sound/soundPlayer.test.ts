/*
 * Runs the sound player and the scan feedback against a test host that records native calls, and
 * compares the order of those calls. The player keeps its sounds in a map that outlives a single
 * test, so `beep` is released before each one.
 */
import { Vibration } from 'react-native';
import { installTestHost } from '#standin/jest/host';
import { playScanFeedback } from './playScanFeedback';
import { playSound, preloadSound, releaseSound } from './soundPlayer';

const host = installTestHost();
const beep = { key: 'beep', androidRaw: 'beep' };
/**
 * This timer is set after those of the pending answers and so fires after them.
 */
const loaded = () => new Promise(resolve => setTimeout(resolve));
const asked = () =>
  host.calls
    .filter(call => call.module === 'RNSound')
    .map(call => call.method)
    .filter(method => ['prepare', 'stop', 'play', 'release'].includes(method));
const warn = jest.spyOn(console, 'warn').mockImplementation();

beforeEach(async () => {
  // The release comes before the list of calls is emptied, so that it doesn't count in the test.
  releaseSound('beep');
  await loaded();
  host.calls.length = 0;
  warn.mockClear();
});

test('a sound is loaded once; while it loads further wishes are dropped, later ones start it anew', async () => {
  playSound(beep);
  playSound(beep);
  await loaded();
  expect(asked()).toEqual(['prepare', 'play']);
  playSound(beep);
  expect(asked()).toEqual(['prepare', 'play', 'stop', 'play']);
});

test('a sound loaded ahead stays silent until it is wanted', async () => {
  preloadSound(beep);
  await loaded();
  expect(asked()).toEqual(['prepare']);
  playSound(beep);
  expect(asked()).toEqual(['prepare', 'stop', 'play']);
});

test('what fails to load or to play is told in the log, given back and loaded again', async () => {
  // Answered on a timer, not at once: the loader's callback compares with the sound that the
  // constructor is still to return.
  host.answer('RNSound', 'prepare', (_file, _key, _options, done) => setTimeout(() => done('no such file')));
  playSound(beep);
  await loaded();
  expect(warn).toHaveBeenCalledWith(
    '[playSound] load sound failed:',
    expect.objectContaining({ key: 'beep' }),
  );
  host.answer('RNSound', 'prepare', (_file, _key, _options, done) => setTimeout(() => done(null, {})));
  host.answer('RNSound', 'play', (_key, done) => done(false));
  playSound(beep);
  await loaded();
  expect(warn).toHaveBeenLastCalledWith('[playSound] play sound failed:', expect.anything());
  playSound(beep);
  // The first wish gives one `prepare`, which fails. The second gives `prepare` and `play`, whose
  // false answer leads to `release`. The third finds nothing held and prepares anew.
  expect(asked()).toEqual(['prepare', 'prepare', 'play', 'release', 'prepare']);
  playSound({});
  expect(warn).toHaveBeenLastCalledWith('[playSound] resolve sound source failed:', {});
  host.answer('RNSound', 'play', (_key, done) => done(true));
});

test('a taken code is felt and heard, a refused one only heard', async () => {
  const vibrate = jest.spyOn(Vibration, 'vibrate').mockImplementation();
  playScanFeedback('success');
  expect(vibrate).toHaveBeenCalledWith(80);
  playScanFeedback('error');
  await loaded();
  expect(vibrate).toHaveBeenCalledTimes(1);
  // Both sounds are asked for before either has loaded, hence two `prepare` calls ahead of the
  // first `play`.
  expect(asked()).toEqual(['prepare', 'prepare', 'play', 'play']);
});
