/*
 * Confirms the deletion, holds back the answer of `remove`, and counts the host's `goBack` calls
 * once it arrives: one if the page is still mounted, none if it was unmounted in between.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { AppNavigation } from '#/ui/ScreenProps';
import { installTestHost } from '#standin/jest/host';
import { useSavedOrderDeletion } from './useSavedOrderDeletion';

test.each([
  ['is left', 1, () => {}],
  ['that the host has closed meanwhile closes no other', 0, (close: () => void) => close()],
])('the page of a deleted order %s', async (_, times, meanwhile) => {
  const host = installTestHost();
  const navigation = { canGoBack: () => false } as AppNavigation;
  let answer = (_isGone: boolean) => {};
  // Keeps `resolve` in `answer`, so that `meanwhile` can run while the deletion is under way.
  const remove = () => new Promise<boolean>(resolve => (answer = resolve));
  const { result, unmount } = renderHook(() => useSavedOrderDeletion({ orderId: '7', navigation, remove }));
  const { onConfirm } = result.current.deleteQuestion.props as { onConfirm: () => void };
  act(onConfirm);
  meanwhile(unmount);
  await act(async () => answer(true));
  expect(host.calls.filter(({ method }) => method === 'goBack')).toHaveLength(times);
});
