import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';

/**
 * Takes the phone's back button for as long as `isActive`, unless another screen lies over its own. Of several takers
 * the newest is asked first.
 */
export function useBackButton(isActive: boolean, onBack: () => void): void {
  const screen = useContext(NavigationContext);
  const goBack = useEffectEvent(() => {
    if (screen?.isFocused() === false) return false;
    onBack();
    return true;
  });
  useEffect(() => {
    if (!isActive) return;
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => goBack());
    return () => subscription.remove();
  }, [isActive]);
}
