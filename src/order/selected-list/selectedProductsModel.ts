import type { OrderItem } from '#/order/lines/OrderItem';
import type { ProductConfigType } from '#/order/lines/productConfig';
import type { OrderType } from '#/order/lines/saleInfo';
import type { OrderSelectedProductsPermission } from './selectedProductsPermission';

/** An order's lines as its lists show them: by product, colour and size, every figure written out. */
export interface OrderSelectedProductsModel {
  orderType: OrderType;
  layout: SelectedProductsLayout;
  permission: OrderSelectedProductsPermission;
  /** The translation key over the quantities. */
  quantityLabelKey: 'Quantity' | 'number of package';
  showMoney: boolean;
  totalQuantityText: string;
  totalAmountText: string;
  groups: readonly OrderSelectedProductGroup[];
  /** Of stock-in orders, by `sectionSummaryKey`. */
  sectionSummaries?: Readonly<Record<string, OrderSelectedProductSectionSummary>>;
}

export type SelectedProductsLayout =
  | 'quantity'
  | 'quantityColor'
  | 'quantityColorSize'
  | 'size'
  | 'carton'
  | 'cartonColor'
  | 'cartonSize'
  | 'cartonColorSize'
  | 'other';

const layouts: Record<ProductConfigType, SelectedProductsLayout> = {
  QUANTITY: 'quantity',
  QUANTITY_COLOR: 'quantityColor',
  QUANTITY_COLOR_SIZE: 'quantityColorSize',
  QUANTITY_SIZE: 'size',
  CARTON: 'carton',
  CARTON_COLOR: 'cartonColor',
  CARTON_SIZE: 'cartonSize',
  CARTON_COLOR_SIZE: 'cartonColorSize',
  OTHER: 'other',
};

export function layoutFromConfigType(configType: ProductConfigType): SelectedProductsLayout {
  return layouts[configType] ?? 'other';
}

/** The lines of a colour stand under it, one row for each size. */
export function layoutHasSizeRows(layout: SelectedProductsLayout): boolean {
  return ['size', 'quantityColorSize', 'cartonSize', 'cartonColorSize'].includes(layout);
}

export interface OrderSelectedProductGroup {
  key: string;
  /** Warehouse, in stock-in orders with supplier and currency. */
  sectionKey: string;
  startsSection: boolean;
  sectionSummaryKey?: string;
  productNo: string;
  productName: string;
  warehouseName: string;
  /** "1": returned goods may be sold again; "2": not. */
  returnAvailability?: ReturnAvailability;
  totalQuantityText: string;
  totalAmountText: string;
  colors: readonly OrderSelectedProductColor[];
  sourceItems: readonly OrderItem[];
}

export type ReturnAvailability = '1' | '2';

export interface OrderSelectedProductColor {
  key: string;
  /** Stays with the colour while its price or discount changes. */
  renderKey: string;
  colorName: string;
  priceText: string;
  discountText: string;
  totalQuantityText: string;
  totalAmountText: string;
  picUrl: string | null;
  isReturn: boolean;
  isPromotion: boolean;
  compareResult?: string;
  showComparePrice: boolean;
  lines: readonly OrderSelectedProductLine[];
  sourceItems: readonly OrderItem[];
}

export interface OrderSelectedProductLine {
  key: string;
  renderKey: string;
  sizeName: string;
  priceText: string;
  discountText: string;
  quantityText: string;
  /** With the pieces per carton where stock is kept in cartons. */
  displayQuantityText: string;
  amountText: string;
  capabilityText: string;
  showMantissa: boolean;
  compareResult?: string;
  showComparePrice: boolean;
  isCartonSplit: boolean;
  sourceItem: OrderItem;
}

/** What a stock-in order holds of one supplier in one currency. */
export interface OrderSelectedProductSectionSummary {
  key: string;
  headerText: string;
  totalQuantityText: string;
  totalAmountText: string;
}

/** Translation keys of an order without lines. */
export const orderSelectedProductsEmptyState = {
  titleKey: 'no_products',
  hintKey: 'selected_products_empty_hint',
} as const;
