import type { CartProduct, ProductSupplier } from '#/order/lines/cartProduct';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { CartLine } from '#/order/lines/orderItemConversions';
import type { OrderType, SaleInfo } from '#/order/lines/saleInfo';
import type { SkuKey } from '#/order/lines/skuKeys';
import type { SkuQuantities } from '#/order/lines/skuQuantities';
import type { SkuRow } from '#/order/lines/skuRow';
import type { WarehouseOption } from '#/order/lines/warehouseOption';
import type { ColorSizeOptionDraft, ProductListItem, ProductOptionChanges } from '#/products/productTypes';
import type { OrderSaleHistoryResult } from './saleHistory';

/** The products that are being entered, until they are written into the order. */
export interface OrderProductCart {
  /** This record from the newest state: for whoever has waited, or asks for quantities. All else is as last drawn. */
  latest(): OrderProductCart;
  /** For views that follow single figures; the same object for as long as the cart lives. */
  live: LiveCart;

  orderType: OrderType;
  editingSalesOrder: boolean;
  multiWarehouseEnabled: boolean;
  stockLimitEnabled: boolean;
  allowNegativeQuantity: boolean;
  returnAvailabilityEnabled: boolean;

  /** Higher with every change by the user. */
  changeVersion: number;
  /** By product id. */
  selectedQuantities: Record<string, number>;
  /** With the rows of every warehouse. */
  selectedProducts: CartSelectedProduct[];
  selectedLines: CartLine[];
  /**
   * The order's lines that the cart stands for, as they came in or were last written, by the identity of their line in
   * the cart. All others are none of its business.
   */
  orderLines: Readonly<Record<string, OrderItem>>;
  /** The cart has been written into the order. */
  setOrderLines(lines: Readonly<Record<string, OrderItem>>): void;
  /** With the rows of the selected warehouse. */
  activeProduct: CartSelectedProduct | null;
  /** Whom a stock-in order buys the product of, and in which currency. */
  purchaseSupplierOf(product: CartProduct): ProductSupplier;

  hasUnpricedQuantities: boolean;
  /** What was taken has no price, or one that the server has yet to answer about: the order can't be saved. */
  awaitsAnswers: boolean;
  /** False also while the last requests got no answer. */
  areAnswersComing: boolean;
  hasPendingPriceRequest: boolean;
  hasPendingStorageRequest: boolean;
  isProductPriceRequestPending(productId: string): boolean;
  isProductStorageRequestPending(productId: string): boolean;
  isProductInventoryVisible(productId: string): boolean;
  /** Quantities were cut to the stock that is left. */
  stockAdjustmentNotice: StockAdjustmentNotice | null;
  clearStockAdjustmentNotice(): void;

  /** Empty where the company runs one warehouse. */
  warehouses: WarehouseOption[];
  /** May be empty, like the selected one. */
  defaultWarehouseId: string;
  selectedWarehouseId: string;
  selectedWarehouse: WarehouseOption | null;
  /** One entry for each line, so ids may repeat. */
  getProductWarehousesWithQuantity(productId: string): string[];
  selectWarehouse(warehouseId: string): void;
  showAllSkuRows(): void;

  addProduct(product: CartProduct, options?: CartAddProductOptions): Promise<void>;
  /** `fallback` completes what the database knows of the product, or stands in for it. */
  addProductById(
    productId: string,
    fallback?: ProductListItem | CartProduct,
    options?: CartAddProductOptions,
  ): Promise<CartProduct | null>;
  /** Answers with one product for each line. */
  addOrderItems(lines: readonly OrderItem[], options?: CartHydrationOptions): Promise<CartProduct[]>;
  getProductById(productId: string, warehouseId?: string): Promise<CartProduct | null>;
  getProductByNo(productNo: string, warehouseId?: string): Promise<CartProduct | null>;
  /** The same object until the history changes. */
  getProductSaleHistory(productId: string): OrderSaleHistoryResult | undefined;

  addProductQuantity(productId: string): void;
  subtractProductQuantity(productId: string): void;
  addColorQuantity(productId: string, colorName: string, skuKeys?: readonly SkuKey[]): void;
  subtractColorQuantity(productId: string, colorName: string, skuKeys?: readonly SkuKey[]): void;
  setColorQuantity(productId: string, colorName: string, quantity: number, skuKeys?: readonly SkuKey[]): void;
  /** These three answer with the row's quantity after the call: limits may have refused a part. */
  addSkuQuantity(productId: string, skuKey: SkuKey): number;
  subtractSkuQuantity(productId: string, skuKey: SkuKey): number;
  setSkuQuantity(
    productId: string,
    skuKey: SkuKey,
    quantity: number,
    source?: 'input' | 'calculated',
  ): number;
  setSkuQuantities(productId: string, quantities: readonly { skuKey: SkuKey; quantity: number }[]): void;
  clearProductQuantities(productId: string, skuKeys?: readonly SkuKey[]): void;
  clearOrderItems(lines: readonly OrderItem[]): void;

  /** Null when it was added. */
  addCartonSpecification(
    productId: string,
    specification: CartonSpecification,
  ): CartonSpecificationFailure | null;
  /** Null when the carton was split. */
  splitSkuCarton(productId: string, skuKey: SkuKey, capability: number): CartonSplitFailure | null;

  setProductPrice(productId: string, price: number): void;
  /** What is absent doesn't change: single sizes may have prices and discounts of their own. */
  setProductPriceAndDiscount(productId: string, price?: number, discountPercent?: number): void;
  setSkuDiscount(productId: string, skuKey: SkuKey, discountPercent: number): void;
  /** Prices stay as they are, whatever the order's new currency or customer would make of them. */
  preserveSelectedProductPrices(): void;
  discardUnselectedProductPrices(): void;

  /** "1": returned goods may be sold again, "2": not. */
  setProductReturnAvailability(productId: string, availability: '1' | '2'): void;
  setProductRemark(productId: string, remark: string): void;

  applyProductOptionChanges(productId: string, changes: ProductOptionChanges): Promise<void>;
  createAndAddProductOption(productId: string, option: ColorSizeOptionDraft): Promise<void>;

  clear(): void;
}

export interface LiveCart {
  latest(): OrderProductCart;
  subscribe(listener: () => void): () => void;
}

export interface CartSelectedProduct {
  product: CartProduct;
  productRemark?: string;
  saleInfo: SaleInfo;
  quantity: number;
  skuRows: SkuRow[];
  skuQuantities: SkuQuantities;
  /** Only what differs from the product's own price and discount. */
  skuPrices: Record<SkuKey, number>;
  skuDiscounts: Record<SkuKey, number>;
  returnAvailability: '1' | '2';
}

export interface StockAdjustmentNotice {
  productNo: string;
  requestKey: number;
  /** The cut came from filling a whole product or colour. */
  isManySizeInfo: boolean;
}

/** How order lines come back into the cart. */
export interface CartHydrationOptions {
  signal?: AbortSignal;
  /** The lines themselves say what their products are; the server is asked once one is added again. */
  restoreFromDraft?: boolean;
  /** With `restoreFromDraft`: this product alone. Its number finds lines that have no product id. */
  restoreProductId?: string;
  restoreProductNo?: string;
  /** Sales orders: the lines as the server has them. */
  originalItems?: readonly OrderItem[];
  selectedWarehouseId?: string;
  useCachedNetworkData?: boolean;
  /** Wins over `useCachedNetworkData`. */
  refreshNetwork?: boolean;
}

export interface CartAddProductOptions {
  /** 0 when absent: the product is only opened. */
  quantity?: number;
  /** The selected one when absent. */
  warehouseId?: string;
  signal?: AbortSignal;
  colorId?: string;
  sizeId?: string;
  /** What a scanned code stands for. */
  barcodeTarget?: 'product' | 'color' | 'sku' | 'single';
  /** Adds to the quantity that is there. */
  incrementExistingSku?: boolean;
  /** Fails where no row has the colour and size. */
  requireExactSkuMatch?: boolean;
  limitByStock?: boolean;
  /** A price that the caller has settled. */
  confirmedPrice?: number;
  skipNetworkRefresh?: boolean;
  /** Price and stock are fetched anew. */
  refreshNetwork?: boolean;
  /** Told in place of a failure. */
  onBarcodeQuantityUnavailable?(message: string): void;
  /** Several carton specifications fit: the user has to choose. */
  onBarcodeManualQuantityRequired?(): void;
}

/** Empty texts where colours or sizes don't count. */
export interface CartonSpecification {
  colorId: string;
  colorName: string;
  sizeId: string;
  sizeName: string;
  /** Pieces per carton. */
  capability: number;
  /** Cartons. */
  quantity: number;
}

export type CartonSpecificationFailure =
  'product-not-found' | 'invalid-quantity' | 'invalid-capability' | 'duplicate';

export type CartonSplitFailure = 'sku-not-found' | 'generated' | 'out-of-stock' | 'invalid-capability';
