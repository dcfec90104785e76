import { Dimensions } from 'react-native';
import type { ScanFrameArea } from '#/ui/camera/useFrameFocus';

const { width, height } = Dimensions.get('window');

const SIDE = Math.min(220, width - 96);
const BARCODE_WIDTH = Math.min(292, width - 44);
const BARCODE_HEIGHT = 118;

/** For the square code of an order. */
export const orderFrame: ScanFrameArea = {
  left: (width - SIDE) / 2,
  top: Math.round(height * 0.28),
  width: SIDE,
  height: SIDE,
};

/** For the lines of a product's label, on the same middle line. */
export const labelFrame: ScanFrameArea = {
  left: (width - BARCODE_WIDTH) / 2,
  top: orderFrame.top + Math.round((SIDE - BARCODE_HEIGHT) / 2),
  width: BARCODE_WIDTH,
  height: BARCODE_HEIGHT,
};

export const INFRARED_HINT_TOP = height * 0.42;
export const SCAN_TYPE_POPUP_WIDTH = width * 0.75;
