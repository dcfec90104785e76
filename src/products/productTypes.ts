import type { CartProduct } from '#/order/lines/cartProduct';
import type { SkuRow } from '#/order/lines/skuRow';

/** A product as the product list shows it; the cart takes it as it is. */
export interface ProductListItem extends CartProduct {
  imageFileUrl: string;
  /** Only stock-in orders ask for purchase prices. */
  stockInPrices?: ProductStockInPrice[];
}

export interface ProductStockInPrice {
  currencyId: string;
  currencySymbol: string;
  price: number;
}

export type ColorSizeKind = 'color' | 'size';

/** A colour or a size. What it doesn't have is absent, never an empty text. */
export interface ColorSizeOption {
  id: string;
  name: string;
  code?: string;
  /** Without a group it is unclassified. */
  groupName?: string;
  /** "1", or nothing, in use; anything else deleted. */
  toHide?: string;
  /** Sizes only, as are the two that follow. */
  sort?: string;
  lockVersion?: string;
  /** "1" yes, "2" no. */
  isDefault?: string;
  selected?: boolean;
  canUnselect?: boolean;
  productBound?: boolean;
}

/** A colour or a size as the user typed it. */
export interface ColorSizeOptionDraft {
  /** None for a new one. */
  id?: string;
  kind: ColorSizeKind;
  name: string;
  code?: string;
  groupName?: string;
  lockVersion?: string;
  /** Sizes only: "1" yes, "2" no. */
  isDefault?: string;
}

/** Which colours and sizes a product gains and loses. */
export interface ProductOptionChanges {
  colors: readonly ColorSizeOption[];
  sizes: readonly ColorSizeOption[];
  removeColorIds: readonly string[];
  removeSizeIds: readonly string[];
}

/** A combination of colour and size that the product has just got: nothing is known of it but its names. */
export type NewSkuRow = Pick<SkuRow, 'key' | 'colorId' | 'colorName' | 'sizeId' | 'sizeName' | 'stock'>;
