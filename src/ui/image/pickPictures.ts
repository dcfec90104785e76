// biome-ignore lint/correctness/useReactNativePlatformComponents: the app runs on Android alone.
import { PermissionsAndroid } from 'react-native';
import type { Asset, CameraOptions } from 'react-native-image-picker';

export type PickFailureCode =
  'E_PICKER_CANCELLED' | 'E_NO_CAMERA_PERMISSION' | 'E_NO_LIBRARY_PERMISSION' | 'E_PICKER_FAILED';

/** The user picked nothing, or couldn't. */
export class PickFailure extends Error {
  constructor(
    readonly code: PickFailureCode,
    message: string = code,
  ) {
    super(message);
  }
}

export interface PickedPicture {
  /** Lies in a temporary folder: copy what has to stay. */
  path: string;
  mime: string | undefined;
  width: number;
  height: number;
  /** In bytes. */
  size: number | undefined;
  filename: string | undefined;
  /** Only if asked for. */
  data: string | undefined;
}

interface PickOptions {
  source: 'camera' | 'album';
  /** The most pictures of one visit to the album. */
  limit?: number;
  /** Larger pictures are scaled to fit into a square of this side. */
  maxSide?: number;
  /** From 0 to 1. */
  quality?: number;
  includeBase64?: boolean;
}

/** Lets the user take one picture, or pick some from the album; fails with a `PickFailure`. */
export async function pickPictures({
  source,
  limit = 1,
  maxSide = 0,
  quality = 1,
  includeBase64 = false,
}: PickOptions): Promise<PickedPicture[]> {
  const picker = require('react-native-image-picker') as typeof import('react-native-image-picker');
  const options: CameraOptions = {
    mediaType: 'photo',
    maxWidth: maxSide,
    maxHeight: maxSide,
    quality: quality as CameraOptions['quality'],
    includeBase64,
  };
  if (source === 'camera') await askForCamera();
  const answer = await (source === 'camera'
    ? picker.launchCamera(options)
    : picker.launchImageLibrary({ ...options, selectionLimit: limit }));
  if (answer.errorCode === 'permission') {
    throw new PickFailure(source === 'camera' ? 'E_NO_CAMERA_PERMISSION' : 'E_NO_LIBRARY_PERMISSION');
  }
  if (answer.errorCode) throw new PickFailure('E_PICKER_FAILED', answer.errorMessage ?? answer.errorCode);
  if (!answer.assets?.length) throw new PickFailure('E_PICKER_CANCELLED');
  return answer.assets.map(asset => pictureOf(asset, quality));
}

/** An app that names the camera among its permissions may open the phone's camera only with this one granted. */
async function askForCamera(): Promise<void> {
  const answer = await PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS.CAMERA);
  if (answer !== PermissionsAndroid.RESULTS.GRANTED) throw new PickFailure('E_NO_CAMERA_PERMISSION');
}

function pictureOf(asset: Asset, quality: number): PickedPicture {
  const { uri = '', width = 0, height = 0, fileSize, fileName, base64 } = asset;
  const mime = writtenType(asset, quality);
  return { path: uri, mime, width, height, size: fileSize, filename: fileName, data: base64 };
}

/**
 * Below full quality the picker makes a JPEG of all but PNG, and goes on naming the former type. What it can't read stays
 * as it was, and has no width.
 */
function writtenType({ type, width = 0 }: Asset, quality: number): string | undefined {
  return type && type !== 'image/png' && width > 0 && quality < 1 ? 'image/jpeg' : type;
}
