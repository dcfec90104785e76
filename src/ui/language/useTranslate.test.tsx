/*
 * Checks that a language switch redraws open views and that the views share one host subscription.
 * The global `t` and `appLang` are replaced by fakes before each test, and `switchLanguage` plays
 * the host.
 */
import { act, render, renderHook, screen } from '@testing-library/react-native';
import { Text } from '../Text';
import { useAppLanguageRevision } from './useAppLanguageRevision';
import { useTranslate } from './useTranslate';

let texts: Record<string, string>;
const listeners = new Set<() => void>();

beforeEach(() => {
  texts = { Back: 'Back' };
  listeners.clear();
  Object.assign(globalThis, {
    t: (key: string) => texts[key] ?? key,
    appLang: {
      subscribe(listener: () => void) {
        listeners.add(listener);
        return () => listeners.delete(listener);
      },
    },
  });
});

function switchLanguage(next: Record<string, string>) {
  act(() => {
    // The texts change first, because the redraw that the listeners start reads them through `t`.
    texts = next;
    for (const listener of listeners) listener();
  });
}

function Label() {
  const t = useTranslate();
  return <Text>{t('Back')}</Text>;
}

test('an open view shows the texts of a new language at once', () => {
  render(<Label />);
  switchLanguage({ Back: '返回' });
  expect(screen.getByText('返回')).toBeOnTheScreen();
});

test('one subscription serves all views, ends with the last and starts again with the next', () => {
  const views = [renderHook(useAppLanguageRevision), renderHook(useAppLanguageRevision)];
  expect(listeners.size).toBe(1);
  for (const view of views) view.unmount();
  expect(listeners.size).toBe(0);

  const { result } = renderHook(useAppLanguageRevision);
  // The counter belongs to the module and keeps its value from test to test, so only the
  // difference can be checked.
  const before = result.current;
  switchLanguage({});
  expect(result.current).toBe(before + 1);
});
