import { Vibration } from 'react-native';
import { scanErrorSound, scanSuccessSound } from '#/assets/scanSounds';
import { playSound } from './soundPlayer';

/** Tells by ear and hand whether a scanned code was taken. */
export function playScanFeedback(kind: 'success' | 'error'): void {
  if (kind === 'success') {
    Vibration.vibrate(80);
    playSound({ key: 'scan_success_beep', asset: scanSuccessSound });
  } else {
    playSound({ key: 'scan_error_beep', asset: scanErrorSound });
  }
}
