/*
 * Renders one scope with a changing list of items, beside an open item outside it that must not
 * count, and compares the whole sequence of notices.
 */
import { render } from '@testing-library/react-native';
import { OverlayScope, OverlayScopeItem } from './OverlayScope';

test('a scope counts the overlays that are open in it; one that goes away counts no longer', () => {
  const onCountChange = jest.fn();
  const onActiveChange = jest.fn();
  const scope = (...open: boolean[]) => (
    <>
      <OverlayScope onCountChange={onCountChange} onActiveChange={onActiveChange}>
        {open.map((active, at) => (
          <OverlayScopeItem key={String(at)} active={active} />
        ))}
      </OverlayScope>
      <OverlayScopeItem active={true} />
    </>
  );
  const { rerender } = render(scope(false, false));
  rerender(scope(true, true));
  rerender(scope(true, false));
  rerender(scope());
  // Both items open in one commit, so the count goes from 0 to 2 without a notice for 1.
  expect(onCountChange.mock.calls).toEqual([[0], [2], [1], [0]]);
  // Going from 2 to 1 leaves the scope active, so it brings no notice here.
  expect(onActiveChange.mock.calls).toEqual([[false], [true], [false]]);
});
