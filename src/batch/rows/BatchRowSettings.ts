import { type ComponentType, createContext, useContext } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { ImageViewerImage } from '#/ui/image/normalizeImage';

/** Shows pictures large; without any the user is told so. */
export type ShowImages = (images: ImageViewerImage[]) => void;

export interface BatchPictureProps {
  picUrl: string | null;
  isReturn?: boolean;
  onImagePress: ShowImages;
}

export interface BatchDividerProps {
  under?: 'product' | 'heading';
  style?: StyleProp<ViewStyle>;
}

/** In what the rows of the two batch screens look different. */
export interface BatchLook {
  Picture: ComponentType<BatchPictureProps>;
  Divider: ComponentType<BatchDividerProps>;
  /** A product's number with its warehouse, which may be empty. */
  ProductTitle: ComponentType<{ productNo: string; warehouseName: string }>;
  discountText(discount: string): string;
  /** Columns of the tab "by product". */
  numberColumn(hasPrices: boolean): ViewStyle;
  quantityColumn: ViewStyle;
  shrinksQuantity: boolean;
}

export interface BatchRowSettings {
  look: BatchLook;
  showPrice: boolean;
  showDiscount: boolean;
  showMantissa: boolean;
  showWarehouse: boolean;
  quantityLabel: string;
}

export const BatchRowSettingsContext = createContext<BatchRowSettings | undefined>(undefined);

export function useBatchRowSettings(): BatchRowSettings {
  const settings = useContext(BatchRowSettingsContext);
  if (!settings) throw new Error('A batch row stands outside of its screen');
  return settings;
}
