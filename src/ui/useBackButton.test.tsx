/*
 * Checks who gets the back button when one popup is open inside another. Both register through
 * `useBackButton`, and the outer one hands its children to the portal, so the inner one is mounted
 * from there. Key presses are imitated by emitting the event directly.
 */
import { NavigationContext, type NavigationProp, type ParamListBase } from '@react-navigation/native';
import { act, render } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { DeviceEventEmitter } from 'react-native';
import { TestScreen } from '#standin/jest/TestScreen';
import { ScreenPortal } from './portal/OverlayPortal';
import { usePortalContent } from './portal/usePortalContent';
import { useBackButton } from './useBackButton';

function Popup({ onBack, children }: { onBack: () => void; children?: ReactNode }) {
  useBackButton(true, onBack);
  usePortalContent('popup', children);
  return null;
}

test('a popup and what is open in it leave the button alone while another screen lies above', () => {
  // `isFocused` reads this variable at each call, so changing it takes effect without a new
  // render.
  let isInFront = false;
  const navigation = { isFocused: () => isInFront } as NavigationProp<ParamListBase>;
  const closed: string[] = [];
  render(
    <TestScreen>
      <NavigationContext value={navigation}>
        <ScreenPortal>
          <Popup onBack={() => closed.push('popup')}>
            <Popup onBack={() => closed.push('menu')} />
          </Popup>
        </ScreenPortal>
      </NavigationContext>
    </TestScreen>,
  );
  const pressBack = () => act(() => DeviceEventEmitter.emit('hardwareBackPress'));
  pressBack();
  expect(closed).toEqual([]);
  isInFront = true;
  pressBack();
  // The menu is asked first and handles the press, which ends the search before the popup is
  // reached.
  expect(closed).toEqual(['menu']);
});
