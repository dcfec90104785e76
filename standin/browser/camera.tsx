/*
 * Plays the phone's camera and barcode scanner with the browser's means. While the view is active,
 * a loop takes the held code and whatever ZXing reads in the current video frame, and hands both
 * to the callback in the scanner's options. It looks only while the shared camera holder names
 * this view, and ends once the view is inactive or gone.
 */
import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { View } from 'react-native';
import type { CameraViewProps } from 'react-native-vision-camera';
import type { Barcode, BarcodeScannerOutputOptions } from 'react-native-vision-camera-barcode-scanner';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import { hasCamera, setUpCamera } from '../host/cameraHolder';
import { cameraDevice, type HeldCode, heldCode } from './heldCode';

/**
 * The app's names on the left, ZXing's on the right. codesIn goes through the table both ways, so
 * a format must stand here to be read from the video.
 */
const formats = {
  'code-128': 'Code128',
  'code-39': 'Code39',
  'ean-13': 'EAN13',
  'ean-8': 'EAN8',
  'qr-code': 'QRCode',
} as const;
type Format = keyof typeof formats;

const LOOK_INTERVAL = 100;

// Must be set before the first readBarcodes, which loads the WebAssembly file and would look for
// it at the library's default address.
prepareZXingModule({ overrides: { locateFile: (file: string) => `/standin/codes/${file}` } });

export const getDefaultCameraDevice = async () => cameraDevice();

const permission = {
  hasPermission: true,
  canRequestPermission: false,
  requestPermission: async () => true,
};
export const useCameraPermission = () => permission;
/**
 * Passes the options through as they are: Camera finds the wanted formats and the callback in its
 * outputs.
 */
export const useBarcodeScannerOutput = (options: BarcodeScannerOutputOptions) => options as never;

/** Sees what the browser's own camera sees, if there is one, and the code that is held before it. */
export function Camera({ ref, style, isActive, outputs, onStarted, onStopped }: CameraViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  const [isLit, setLit] = useState(false);
  const [seen, setSeen] = useState<HeldCode>();
  const [scanner] = outputs as unknown as BarcodeScannerOutputOptions[];
  useImperativeHandle(
    ref,
    () =>
      ({
        focusTo: async () => {},
        controller: { setTorchMode: async (mode: string) => setLit(mode === 'on') },
      }) as never,
  );
  // One object for as long as the view is mounted: the camera holder tells views apart by it.
  const [self] = useState({});
  useEffect(() => setUpCamera(self), [self]);
  // As an effect event it sees the outputs of the latest render, though the loop that calls it may
  // have begun many renders ago.
  const look = useEffectEvent(async () => {
    const wanted = (scanner?.barcodeFormats ?? []) as Format[];
    const held = heldCode();
    setSeen(held);
    // With only qr-code wanted, a held code-128 still shows its label but isn't reported.
    const codes = held ? [held].filter(({ format }) => wanted.includes(format as Format)) : [];
    // The width is 0 until the stream has told its size, and stays 0 without a camera; no image
    // data can be taken from an empty canvas.
    if (video.current?.videoWidth) codes.push(...(await codesIn(video.current, wanted)));
    const found = codes.map(({ text, format }) => ({ rawValue: text, displayValue: text, format }));
    if (found.length > 0) scanner?.onBarcodeScanned(found as Barcode[]);
  });
  const started = useEffectEvent(() => onStarted?.());
  const stopped = useEffectEvent(() => onStopped?.());
  useEffect(() => {
    if (!isActive) return;
    // Each run of the effect has its own flag, so an old loop that is still waiting ends even if a
    // new one has begun.
    let isOver = false;
    const run = async () => {
      const stream = await openCamera();
      if (video.current) video.current.srcObject = stream;
      let isStarted = false;
      while (!isOver) {
        // Without the camera the loop waits on instead of ending, and so resumes when the camera
        // comes to this view. The start is told once for each activation, on the first turn that
        // has it.
        if (hasCamera(self)) {
          if (!isStarted) started();
          isStarted = true;
          // Awaited, so that looks never overlap: the interval counts from the end of one to the
          // start of the next.
          await look();
        }
        await new Promise(resolve => setTimeout(resolve, LOOK_INTERVAL));
      }
      // If the view goes while the browser is still opening the camera, the loop is skipped and
      // the new stream is stopped here.
      for (const track of stream?.getTracks() ?? []) track.stop();
    };
    void run();
    return () => {
      isOver = true;
      stopped();
    };
  }, [isActive, self]);
  return (
    <View style={style} testID="camera">
      <video
        ref={video}
        autoPlay={true}
        muted={true}
        playsInline={true}
        style={{ ...picture, background: isLit ? '#777' : '#333' }}
      />
      {seen && <span style={label}>{seen.text}</span>}
    </View>
  );
}

async function openCamera(): Promise<MediaStream | null> {
  try {
    return await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } });
  } catch {
    // Held codes are seen all the same.
    return null;
  }
}

async function codesIn(video: HTMLVideoElement, wanted: readonly Format[]): Promise<HeldCode[]> {
  const canvas = new OffscreenCanvas(video.videoWidth, video.videoHeight);
  const context = canvas.getContext('2d');
  if (!context) return [];
  context.drawImage(video, 0, 0);
  const found = await readBarcodes(context.getImageData(0, 0, canvas.width, canvas.height), {
    formats: wanted.map(format => formats[format]),
  });
  // Turns ZXing's names back into the app's: EAN13 is reported as ean-13.
  return found.map(({ text, format }) => ({
    text,
    format: Object.keys(formats).find(name => formats[name as Format] === format) ?? 'unknown',
  }));
}

const picture = { width: '100%', height: '100%', objectFit: 'cover' } as const;
const label = {
  position: 'absolute',
  top: '24%',
  left: '50%',
  translate: '-50%',
  padding: 8,
  background: 'white',
  fontFamily: 'monospace',
} as const;
