/*
 * Tries the scanning camera with its frame, torch and focus, and shows the last code read. The
 * torch and focus hooks get the camera's ref, and the camera reports its start and stop back to
 * the torch hook. Pressing the text at the bottom brings up the permission notice, which nothing
 * here takes away again.
 */
import { useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { CameraNotice } from '#/ui/camera/CameraNotice';
import { PRODUCT_CODE_FORMATS, ScanCamera, type ScanCameraHandle } from '#/ui/camera/ScanCamera';
import { ScanFrame } from '#/ui/camera/ScanFrame';
import { TorchButton } from '#/ui/camera/TorchButton';
import { useBackCamera } from '#/ui/camera/useBackCamera';
import { useCameraTorch } from '#/ui/camera/useCameraTorch';
import { useFrameFocus } from '#/ui/camera/useFrameFocus';
import { Pressable } from '#/ui/Pressable';
import { playScanFeedback } from '#/ui/sound/playScanFeedback';
import { Text } from '#/ui/Text';
import { useAppActive } from '#/utils/useAppActive';

/**
 * A refusal that can be asked again: each request resolves to false, and hasPermission stays
 * false.
 */
const permission = { hasPermission: false, canRequestPermission: true, requestPermission: async () => false };

export function CameraPart() {
  const { width } = useWindowDimensions();
  const camera = useRef<ScanCameraHandle>(null);
  const { device } = useBackCamera('UiKit');
  const isActive = useAppActive();
  const [torchOn, setTorchOn] = useState(false);
  const [code, setCode] = useState('');
  const [isCovered, setCovered] = useState(false);
  const torch = useCameraTorch(camera, isActive, Boolean(device?.hasTorch), torchOn, setTorchOn);
  // Leaves 30 on either side: a window 390 wide gives a frame 330 wide. The same numbers place the
  // frame on the screen and go to the focus hook, so both speak of one area.
  const frame = { left: 30, top: 60, width: width - 60, height: 118 };
  const focus = useFrameFocus(camera, isActive, frame);
  const take = (text: string) => {
    // A code reported again is ignored; only a change is shown and sounded. After a failure the
    // state holds the error's text, so the same code is then taken anew.
    if (text === code) return;
    setCode(text);
    playScanFeedback(text ? 'success' : 'error');
  };
  // Stands after all the hooks, since React needs them called in the same order on every render,
  // with or without a device.
  if (!device) return null;
  return (
    <View style={styles.page}>
      <ScanCamera
        ref={camera}
        device={device}
        formats={PRODUCT_CODE_FORMATS}
        isActive={isActive}
        onScan={take}
        onScanFailure={error => setCode(String(error))}
        onStarted={torch.onCameraStarted}
        onStopped={torch.onCameraStopped}
      />
      <Pressable onPress={focus} style={[styles.frame, frame]}>
        <ScanFrame width={frame.width} height={frame.height} isActive={isActive} />
      </Pressable>
      <TorchButton
        isOn={torchOn}
        canToggle={torch.canToggleTorch}
        onPress={() => setTorchOn(!torchOn)}
        style={styles.torch}
      />
      <Text testID="told" style={styles.told} onPress={() => setCovered(true)}>
        {code || 'Hold a code before the camera (F2)'}
      </Text>
      {isCovered && <CameraNotice permission={permission} screenName="UiKit" />}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: 'black' },
  frame: { position: 'absolute' },
  torch: { position: 'absolute', right: 16, top: 12 },
  told: { position: 'absolute', bottom: 40, alignSelf: 'center', fontSize: 16, color: 'white' },
});
