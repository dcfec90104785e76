import { useEffect, useState } from 'react';
import { type CameraDevice, getDefaultCameraDevice } from 'react-native-vision-camera';

interface Probe {
  device: CameraDevice | undefined;
  /** Until then nobody knows whether the phone has a camera. */
  isProbed: boolean;
}

/** The camera on the phone's back; a terminal may have none. */
export function useBackCamera(screenName: string): Probe {
  const [probe, setProbe] = useState<Probe>({ device: undefined, isProbed: false });
  useEffect(() => {
    let isWanted = true;
    getDefaultCameraDevice('back')
      .catch(error => {
        console.warn(`[${screenName}] probe back camera failed:`, error);
        return undefined;
      })
      .then(device => {
        if (isWanted) setProbe({ device, isProbed: true });
      });
    return () => {
      isWanted = false;
    };
  }, [screenName]);
  return probe;
}
