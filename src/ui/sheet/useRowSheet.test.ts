/*
 * Plays through a press that lands just before a closing sheet reports itself closed: the
 * `onClosed` of the earlier render must leave the newer sheet alone.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useRowSheet } from './useRowSheet';

test('a row that is pressed just as its sheet closes has a new one', () => {
  const { result } = renderHook(() => useRowSheet<string>());
  act(() => result.current.open('TH1'));
  const { opened: former, onClosed } = result.current;
  act(() => result.current.open('TH1'));
  act(onClosed);
  expect(result.current.opened?.row).toBe('TH1');
  expect(result.current.opened?.key).not.toBe(former?.key);
  act(() => result.current.onClosed());
  expect(result.current.opened).toBeUndefined();
});
