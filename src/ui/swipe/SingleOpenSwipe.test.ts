/*
 * Checks the controller with bare objects that have only a `close`, since it tells rows apart by
 * identity.
 */
import { createSingleOpenSwipeController } from './SingleOpenSwipe';

test('a scope holds the one row that opened last and lets go of a closed one', () => {
  const scope = createSingleOpenSwipeController();
  const [first, second] = [{ close: jest.fn() }, { close: jest.fn() }];
  scope.closePrevious(first);
  scope.closePrevious(first);
  expect(first.close).not.toHaveBeenCalled();
  scope.closePrevious(second);
  expect(first.close).toHaveBeenCalledTimes(1);
  // `first` is no longer the active row, so this must not let go of `second`.
  scope.clearActive(first);
  scope.closeAll();
  expect(second.close).toHaveBeenCalledTimes(1);
  scope.closePrevious(first);
  scope.clearActive(first);
  scope.closeAll();
  expect(first.close).toHaveBeenCalledTimes(1);
});
