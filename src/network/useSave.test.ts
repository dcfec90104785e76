/*
 * Runs the save hook of a screen under fake timers, against a `send` that takes its results from a
 * queue. `openScreen` renders the hook and hands back the calls that were made and the means to
 * type, press and let time pass. A press counts only once time is moved on, since the hook waits
 * before it sends and `send` itself takes half a second. The toast lives in the app's store, which
 * the tests share, so it is cleared before each one.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useAppStore } from '#/store/useAppStore';
import { AppUpgradeRequiredError } from './envelope';
import { type Save, useSave } from './useSave';

const toast = () => useAppStore.getState().ui.toast;
const refused = { status: 0 };
const accepted = { status: 1 };

/** A screen that holds a text; `answers` are those of the server, one after the other. */
function openScreen(answers: unknown[], staysOpen = false) {
  // Gets the text at the moment of sending, so it shows both how often and with which render's
  // `send` the hook worked.
  const sent: string[] = [];
  const onSaved = jest.fn();
  const { result, rerender } = renderHook(
    ({ text }: { text: string }) => {
      const save: Save<unknown> = {
        async send() {
          sent.push(text);
          // With the hook's own 100 ms this ends 600 ms after a press, well inside the default
          // `wait` of 1000.
          await new Promise(resolve => setTimeout(resolve, 500));
          const answer = answers.shift();
          // An `Error` in the queue is thrown, as for a failed request; other values are returned
          // as the answer.
          if (answer instanceof Error) throw answer;
          return answer;
        },
        onSaved,
        staysOpen,
      };
      return useSave(save);
    },
    { initialProps: { text: '' } },
  );
  return {
    sent,
    onSaved,
    type: (text: string) => rerender({ text }),
    isSaving: () => result.current.isSaving,
    // Reads `result.current` at the time of the press, so the newest render's `pressSave` is
    // called.
    press: () => act(async () => result.current.pressSave()),
    wait: (time = 1000) => act(() => jest.advanceTimersByTimeAsync(time)),
  };
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockImplementation();
  // A toast left by an earlier test would keep the hook from showing its own for an unreadable
  // answer.
  useAppStore.getState().actions.hideToast();
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

test('a record is stored once, with the text that its field hands over at last', async () => {
  const { sent, onSaved, type, press, wait } = openScreen([accepted]);
  await press();
  type('typed');
  await press();
  // At 300 ms the sending began 200 ms ago and is still under way, so the next press must be
  // ignored.
  await wait(300);
  await press();
  await wait();
  // The screen is leaving.
  await press();
  await wait();
  expect(sent).toEqual(['typed']);
  expect(onSaved.mock.calls).toEqual([[accepted]]);
});

test('after a save that failed, or on a screen that stays, one can save again', async () => {
  // Three ways not to be stored, with `null` for nothing sent, then two accepted saves, hence two
  // calls of `onSaved`.
  const answers = [refused, new Error('Network Error'), null, accepted, accepted];
  const { sent, onSaved, isSaving, press, wait } = openScreen(answers, true);
  for (let attempt = 0; attempt < 5; attempt += 1) {
    await press();
    expect(isSaving()).toBe(true);
    await wait();
    expect(isSaving()).toBe(false);
  }
  expect(sent).toHaveLength(5);
  expect(onSaved).toHaveBeenCalledTimes(2);
});

test.each([
  ['the wish for a newer app, told by the host', new AppUpgradeRequiredError('请升级APP'), undefined],
  ['a fault of the screen', new TypeError('undefined is not a function'), 'Save failed'],
])('after %s one can save again', async (_, failure, told) => {
  const { onSaved, press, wait } = openScreen([failure, accepted]);
  // The loading toast has to go in both cases: hidden for the upgrade error, replaced by the
  // failure message for the other.
  useAppStore.getState().actions.showLoadingToast('Loading');
  await press();
  await wait();
  expect(toast()?.message).toBe(told && t(told));
  await press();
  await wait();
  expect(onSaved).toHaveBeenCalledTimes(1);
});

test.each([
  ['a web page in place of an answer', '<html>Bad gateway</html>', 'Save failed'],
  ['an empty answer', {}, 'Save failed'],
  ['a refusal, told by the client', refused, undefined],
])('after %s the user knows', async (_, answer, told) => {
  const { press, wait } = openScreen([answer]);
  await press();
  await wait();
  expect(toast()?.message).toBe(told && t(told));
});

test('what goes wrong after an accepted save doesn’t lead to a second record', async () => {
  const { sent, onSaved, press, wait } = openScreen([accepted, accepted]);
  // `onSaved` fails after the answer was accepted, so the hook must stay locked although an error
  // was caught.
  onSaved.mockRejectedValue(new Error('The list below could not be read'));
  await press();
  await wait();
  await press();
  await wait();
  expect(sent).toHaveLength(1);
});
