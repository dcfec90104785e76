/*
 * Lays a dark cover with a message over the scanner, choosing text and button from the permission
 * alone. With the permission granted, the message is that no camera is available and there is no
 * button. Without it, the button asks for the permission while the system still allows asking, and
 * otherwise opens the app's settings.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { PermissionState } from 'react-native-vision-camera';
import { Button } from '../Button';
import { useTranslate } from '../language/useTranslate';
import { openAppSettings } from '../openAppSettings';
import { Text } from '../Text';
import { normalColors } from '../theme';

interface Props {
  permission: Pick<PermissionState, 'hasPermission' | 'canRequestPermission' | 'requestPermission'>;
  /** For the log. */
  screenName: string;
  /** Such as a way back. */
  children?: ReactNode;
}

/** Covers a scanner that can't see: the permission is missing, or else the camera. */
export function CameraNotice({ permission, screenName, children }: Props) {
  const t = useTranslate();
  const { hasPermission, canRequestPermission, requestPermission } = permission;
  // A failed request is only logged: the notice stays as it is, and the button can be pressed
  // again.
  const ask = () =>
    requestPermission().catch(error =>
      console.warn(`[${screenName}] request camera permission failed:`, error),
    );
  return (
    <View style={styles.cover}>
      <Text style={styles.text}>
        {t(hasPermission ? 'instock_no_camera_available' : 'instock_camera_permission_required')}
      </Text>
      {!hasPermission && (
        <Button
          text={t(canRequestPermission ? 'instock_authorize_camera' : 'instock_go_system_settings')}
          onPress={canRequestPermission ? ask : () => openAppSettings(screenName)}
          style={styles.button}
        />
      )}
      {children}
    </View>
  );
}

/**
 * The cover fills its parent and lets what lies behind shine through faintly.
 */
const styles = StyleSheet.create({
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 20,
    paddingHorizontal: 32,
    backgroundColor: 'rgba(0,0,0,0.72)',
  },
  text: { fontSize: 16, textAlign: 'center', color: normalColors.white },
  button: { minWidth: 128, height: 44 },
});
