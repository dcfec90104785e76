/*
 * Answers for the native camera packages with objects that keep to their calls but deliver no
 * picture. A factory makes sessions, and a session takes the camera through the shared holder when
 * it is configured with connections. Only then does a start reach its listeners, so `configure`
 * has to come before `start`. Outputs and gesture controllers are empty objects.
 */
import { hasCamera, takeCamera } from '../host/cameraHolder';
import type { AnyFunction } from './realm';

/**
 * For events that never come here: the listener is dropped, and the subscription can still be
 * removed.
 */
const subscribe = () => ({ remove() {} });

/** A camera on the phone's back, without low-light boost. It sees nothing. */
const device = {
  id: '0',
  position: 'back',
  type: 'wide-angle',
  mediaTypes: ['video'],
  hasTorch: true,
  hasFlash: true,
  supportsLowLightBoost: false,
};

const controller = {
  device,
  async configure({ enableLowLightBoost }: { enableLowLightBoost?: boolean }) {
    // It refuses even to turn off what it doesn't have.
    if (enableLowLightBoost !== undefined) throw new Error('Low-light boost is not supported');
  },
  async focusTo() {},
  async setTorchMode() {},
  addSubjectAreaChangedListener: subscribe,
  dispose() {},
};

/**
 * Each session has its own listeners, while the holder of the camera is shared among them.
 */
function createSession(): object {
  const started = new Set<() => void>();
  const stopped = new Set<() => void>();
  const listen = (to: Set<() => void>) => (listener: () => void) => {
    to.add(listener);
    return { remove: () => to.delete(listener) };
  };
  const tell = async (listeners: Set<() => void>) => {
    // Goes through a copy, so that a listener may add or remove listeners without changing this
    // round.
    for (const listener of [...listeners]) listener();
  };
  const session = {
    async configure(connections: unknown[]) {
      // An empty list of connections gives the camera up.
      takeCamera(connections.length > 0 ? session : undefined);
      // One controller answers for the whole list, however many connections it has.
      return connections.length > 0 ? [controller] : [];
    },
    // Without the camera nobody is told that the session started, and the promise still resolves.
    start: async () => hasCamera(session) && tell(started),
    stop: () => tell(stopped),
    addOnStartedListener: listen(started),
    addOnStoppedListener: listen(stopped),
    addOnErrorListener: subscribe,
    addOnInterruptionStartedListener: subscribe,
    addOnInterruptionEndedListener: subscribe,
    dispose: () => takeCamera(),
  };
  return session;
}

/** What the packages for camera and codes create by name. */
export const cameraFactories: Record<string, AnyFunction> = {
  CameraFactory: () => ({
    cameraPermissionStatus: 'authorized',
    createCameraSession: async () => createSession(),
    createPreviewOutput: () => ({}),
    createTapToFocusGestureController: () => ({}),
    createOrientationManager: () => ({
      source: 'device',
      currentOrientation: 'up',
      startOrientationUpdates() {},
      stopOrientationUpdates() {},
      addOnOrientationChangedListener: subscribe,
    }),
    createDeviceFactory: async () => ({
      cameraDevices: [device],
      getDefaultCamera: () => device,
      addOnCameraDevicesChangedListener: subscribe,
    }),
  }),
  BarcodeScannerFactory: () => ({ createBarcodeScannerOutput: () => ({}) }),
  FrameConverter: () => ({}),
};
