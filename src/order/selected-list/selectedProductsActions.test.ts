/*
 * Renders the hook with ever new callbacks and checks that its result stays the same object while
 * the newest callback is reached.
 */
import { renderHook } from '@testing-library/react-native';
import { useStableActions } from './selectedProductsActions';

test('an owner’s new functions change nothing for the rows, which call the newest', () => {
  const told: string[] = [];
  const owner = (name: string) => ({ onSkuPress: () => told.push(name), onPreview: () => {} });
  const { result, rerender } = renderHook(useStableActions, { initialProps: owner('first') });
  const given = result.current;
  rerender(owner('second'));
  expect(result.current).toBe(given);
  // `told` holds 'second' alone, although `given` dates from the render with 'first'.
  given.onSkuPress?.({} as never);
  expect(told).toEqual(['second']);
  rerender({ ...owner('third'), onPreview: undefined });
  expect(result.current.onPreview).toBeUndefined();
});
