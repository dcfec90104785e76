import type { CartProduct } from '#/order/lines/cartProduct';
import type { SaleInfo } from '#/order/lines/saleInfo';
import type { SkuRow } from '#/order/lines/skuRow';
import type { CartAddProductOptions } from './OrderProductCart';
import type { OrderSaleHistoryResult } from './saleHistory';

/** Where the cart gets products, stock and prices from: the host's database and the server. */
export interface ProductCartDataLoader {
  getProductById(productId: string, warehouseId?: string): Promise<CartProduct | null>;
  getProductByNo(productNo: string, warehouseId?: string): Promise<CartProduct | null>;
  getProductIdsByNos(productNos: readonly string[]): Promise<Record<string, string>>;
  getProductLockVersion(productId: string): Promise<string>;
  canLoadProductWarehouse(productId: string, warehouseId: string): boolean;
  loadLocalProductSkuRows(product: CartProduct, warehouseId: string): Promise<SkuRow[]>;
  /** Brings the product's rows into the cart, adds the quantity, and answers with what it has loaded. */
  loadProductSkuRows(
    product: CartProduct,
    quantity?: number,
    replace?: boolean,
    warehouseId?: string,
    options?: CartAddProductOptions,
    isCurrent?: () => boolean,
  ): Promise<SkuRow[]>;
  /** Whether these rows are being read. */
  isLoadingRows(productId: string, warehouseId: string): boolean;
  /** Never fails. Applies the answer unless told otherwise. */
  refreshProductSkuRowsFromNetwork(
    product: CartProduct,
    warehouseId: string,
    isCurrent: () => boolean,
    apply?: boolean,
  ): Promise<NetworkRefreshResult>;
  applyProductNetworkRefresh(product: CartProduct, warehouseId: string, result: NetworkRefreshResult): void;
  getProductSaleHistory(productId: string): OrderSaleHistoryResult | undefined;
  loadProductSaleHistory(productId: string, signal?: AbortSignal, shouldApply?: () => boolean): Promise<void>;
}

export interface NetworkRefreshResult {
  success: boolean;
  /** The server has answered, but with nothing that the order could use. */
  isRefused?: boolean;
  /** The stock of the warehouse; may be empty. */
  rows: SkuRow[];
  saleInfo?: SaleInfo;
  saleHistory?: OrderSaleHistoryResult;
}
