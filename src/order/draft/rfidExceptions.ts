/** A tag that has been sold already, or on a return order returned already. */
export interface SoldEpcException {
  epc: string;
  productId: string;
  productNo?: string;
  productName?: string;
  colorId: string;
  colorName?: string;
  sizeId: string;
  sizeName?: string;
  imageUrl?: string;
  /** The order that sold it or took it back. */
  saleOrderId: string;
  saleOrderNo: string;
  operatorName: string;
  createdAt: string;
  salePrice: number;
  isPromotion: boolean;
}

/** Tags of one specification that belong to no product here, or came in with another stock-in order. */
export interface StockInRfidException {
  /** The first of `epcList`. */
  epc?: string;
  epcList: readonly string[];
  quantity: number;
  productId?: string;
  colorId?: string;
  sizeId?: string;
  /** The supplier's own ids and names. */
  orderProductId?: string;
  orderColorId?: string;
  orderSizeId?: string;
  orderProductNo?: string;
  orderColorName?: string;
  orderSizeName?: string;
  supplierId?: string;
  supplierName?: string;
  productNo?: string;
  colorName?: string;
  sizeName?: string;
  orderProductPic?: string;
  productPic?: string;
  factoryPic?: string;
  instockId?: string;
  instockNo?: string;
  operatorName?: string;
  price?: number;
}
