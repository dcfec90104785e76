/*
 * Checks which layouts of the provider's root view are published as the usable size and which are
 * passed over. A reader inside the provider stores the value of its latest render in a module
 * variable; the tests send layout events to the root by hand and compare that variable afterwards.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Dimensions } from 'react-native';
import {
  ActualDimensionsProvider,
  type ActualDimensionsRecord,
  useActualDimensions,
} from './ActualDimensions';

const window = Dimensions.get('window');
let published: ActualDimensionsRecord;

function Reader() {
  published = useActualDimensions();
  return null;
}

function renderRoot(bottomSafeAreaHeight?: number) {
  render(
    <ActualDimensionsProvider bottomSafeAreaHeight={bottomSafeAreaHeight}>
      <Reader />
    </ActualDimensionsProvider>,
  );
}

function layOut(width: number, height: number) {
  fireEvent(screen.root, 'layout', { nativeEvent: { layout: { x: 0, y: 0, width, height } } });
}

test.each([
  ['the window’s own size, within a unit', window.width + 1, window.height - 1],
  ['a root that the keyboard has shrunk', window.width, window.height - 300],
  ['a collapsed root', 5, window.height + 100],
])('%s is not taken for the actual size, and the next layout still counts', (_what, width, height) => {
  renderRoot();
  layOut(width, height);
  expect(published).toMatchObject({ width: window.width, height: window.height });

  // Forty units over the window is beyond the tolerance of one, so this layout is accepted. That
  // also shows that the rejected one left the handler in place.
  layOut(window.width, window.height + 40);
  expect(published).toMatchObject({ width: window.width, height: window.height + 40 });
});

test('after the first actual size a rotation changes nothing', () => {
  renderRoot();
  layOut(window.width, window.height + 40);
  // The handler is gone once a size is stored, so this event changes nothing.
  layOut(window.height + 40, window.height + 80);
  expect(published).toMatchObject({ width: window.width, height: window.height + 40 });
});

test('the height ends above the system navigation area when that is known', () => {
  renderRoot(window.height - 60);
  layOut(window.width, window.height + 40);
  // The smaller of `window.height + 40` and `window.height - 60` is published.
  expect(published).toMatchObject({ height: window.height - 60, excludesBottomInset: true });
});
