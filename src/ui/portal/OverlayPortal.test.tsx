/*
 * Exercises the host, its layer and the hooks around them, mostly through the texts they draw. A
 * small screen inside the host leaves the portal it gets in a module variable, and the tests add
 * and remove pieces through that variable. Calls that change the pieces stand in `act`, since they
 * make the layer render through its subscription. The last group prints the bottom inset as text
 * under fixed safe area values.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { Text } from '../Text';
import { ActualDimensionsProvider } from './ActualDimensions';
import {
  OverlayPortal,
  type Portal,
  useOptionalPortal,
  usePortal,
  usePortalBottomInset,
} from './OverlayPortal';

let portal: Portal;
/**
 * Runs on across the tests, so it is compared with an earlier reading and not with a fixed number.
 */
let screenDraws = 0;

function Screen() {
  portal = usePortal();
  screenDraws += 1;
  return null;
}

function Counter({ label }: { label: string }) {
  const [count, setCount] = useState(0);
  return <Text onPress={() => setCount(count + 1)}>{`${label} ${count}`}</Text>;
}

function Optional() {
  return <Text>{useOptionalPortal() ? 'a portal' : 'no portal'}</Text>;
}

function BottomInset({ keptFree }: { keptFree?: number }) {
  return <Text>{String(usePortalBottomInset(keptFree))}</Text>;
}

function renderHost(onActiveChange?: (active: boolean) => void) {
  return render(
    <ActualDimensionsProvider>
      <OverlayPortal.Host onActiveChange={onActiveChange}>
        <Screen />
      </OverlayPortal.Host>
    </ActualDimensionsProvider>,
  );
}

function shownTexts() {
  // The order is that of the tree, where later pieces are drawn on top. `children` is a plain
  // string because the components here pass a single one.
  return screen.queryAllByText(/./).map(text => text.props.children);
}

test('a replaced piece keeps its place, a piece added again comes on top', () => {
  renderHost();
  act(() => {
    portal.addPortal('a', <Text>A1</Text>);
    portal.addPortal('b', <Text>B</Text>);
    // The id is known by now, so its content is swapped in place: A1, B becomes A2, B and not B,
    // A2.
    portal.addPortal('a', <Text>A2</Text>);
  });
  expect(shownTexts()).toEqual(['A2', 'B']);

  act(() => {
    portal.removePortal('a');
    // The removal gave up the old place, so this add appends and the piece ends above B.
    portal.addPortal('a', <Text>A3</Text>);
  });
  expect(shownTexts()).toEqual(['B', 'A3']);
});

test('a piece keeps its state when its content is replaced', () => {
  renderHost();
  act(() => portal.addPortal('a', <Counter label="first" />));
  fireEvent.press(screen.getByText('first 0'));
  // The layer keys its views by id and the component type stays the same, so React keeps the count
  // of 1 and only the label is new.
  act(() => portal.addPortal('a', <Counter label="second" />));
  expect(shownTexts()).toEqual(['second 1']);
});

test('opening and closing pieces neither redraws the screens below nor changes the portal they hold', () => {
  renderHost();
  const [held, draws] = [portal, screenDraws];
  act(() => portal.addPortal('a', <Text>A</Text>));
  act(() => portal.removePortal('a'));
  expect(screenDraws).toBe(draws);
  expect(portal).toBe(held);
});

test('the owner of a host is told when it gets its first piece, loses its last and goes away', () => {
  const notices: boolean[] = [];
  const host = renderHost(active => notices.push(active));
  // An id that isn't held leaves the entries alone, so no notice follows the `false` of the mount.
  act(() => portal.removePortal('unknown'));
  expect(notices).toEqual([false]);

  act(() => portal.addPortal('a', <Text>A</Text>));
  act(() => portal.removePortal('a'));
  expect(notices).toEqual([false, true, false]);

  act(() => portal.addPortal('a', <Text>A</Text>));
  // The piece is still held here: the last `false` comes from the layer's cleanup, not from an
  // emptied list.
  host.unmount();
  expect(notices).toEqual([false, true, false, true, false]);
});

test('touches beside the pieces reach the screen below', () => {
  const pressed = jest.fn();
  render(
    <ActualDimensionsProvider>
      <OverlayPortal.Host>
        <Screen />
        <Text onPress={pressed}>below</Text>
      </OverlayPortal.Host>
    </ActualDimensionsProvider>,
  );
  act(() => portal.addPortal('a', <View />));
  fireEvent.press(screen.getByText('below'));
  expect(pressed).toHaveBeenCalled();
  // `fireEvent` goes to the text itself, whatever covers it, so the property that lets touches
  // through is checked separately.
  expect(portal.getPortalRootHandle()?.props.pointerEvents).toBe('box-none');
});

test('outside a host the portal is an error or absent', () => {
  render(<Optional />);
  expect(shownTexts()).toEqual(['no portal']);

  jest.spyOn(console, 'error').mockImplementation();
  expect(() => render(<Screen />)).toThrow('usePortal must be used within OverlayPortal.Host');
  // The host reads the dimensions itself, so it throws even without children.
  expect(() => render(<OverlayPortal.Host />)).toThrow('useDimensions hook must be used inside provider');
});

describe('the space kept free at the bottom', () => {
  function inHost(bottomSafeAreaHeight: number | undefined, children: ReactNode) {
    return (
      <ActualDimensionsProvider bottomSafeAreaHeight={bottomSafeAreaHeight}>
        <OverlayPortal.Host>{children}</OverlayPortal.Host>
      </ActualDimensionsProvider>
    );
  }

  // Outside a host 34 - 20 gives 14, while 10 - 20 would be negative and stops at 0. A host given
  // a height of 700 hands down 0 whatever the safe area says; one without a height hands down
  // `undefined`, so the full 34 counts.
  test.each([
    ['outside every host', 34, <BottomInset key="a" keptFree={20} />, '14'],
    ['outside every host, with more kept free than needed', 10, <BottomInset key="b" keptFree={20} />, '0'],
    ['in a host that ends above the navigation area', 34, inHost(700, <BottomInset />), '0'],
    ['in a host that reaches under it', 34, inHost(undefined, <BottomInset />), '34'],
  ])('%s', (_where, bottom, tree, expected) => {
    render(
      <SafeAreaInsetsContext value={{ top: 0, left: 0, right: 0, bottom }}>{tree}</SafeAreaInsetsContext>,
    );
    expect(shownTexts()).toEqual([expected]);
  });
});
