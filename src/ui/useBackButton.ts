import { useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';

/** Takes the phone's back button for as long as `isActive`. Of several takers the newest is asked first. */
export function useBackButton(isActive: boolean, onBack: () => void): void {
  const goBack = useEffectEvent(onBack);
  useEffect(() => {
    if (!isActive) return;
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      goBack();
      return true;
    });
    return () => subscription.remove();
  }, [isActive]);
}
