import type { CartonSplit } from './skuRow';

/** One product of an order in one warehouse, colour, size and carton specification. Never changed in place. */
export interface OrderItem {
  id: string;
  /** The line's identity where it has one, else `id`. */
  lineKey?: string;
  /** The server's id of a saved line. */
  serverLineId?: string;
  productId?: string;
  productNo?: string;
  productName?: string;
  productRemark?: string;
  supplierId?: string;
  supplierName?: string;
  currencyId?: string;
  currencyName?: string;
  currencySymbol?: string;
  imageFileUrl?: string;
  imageUrl?: string;
  productImageFileUrl?: string;
  upstreamOrderImageUrl?: string;
  isPromotion?: boolean;
  /** The same in the server's form. */
  is_promotion?: string | boolean;
  /** Returned goods: "1" may be sold again, "2" not. */
  is_use?: string;
  isUse?: string;
  warehouseId?: string;
  warehouseNo?: string;
  warehouseName?: string;
  colorId?: string;
  colorName?: string;
  sizeId?: string;
  sizeName?: string;
  /** The matching line of a supplier's document, in that document's terms. */
  orderProductId?: string;
  orderProductNo?: string;
  orderColorId?: string;
  orderColorName?: string;
  orderSizeId?: string;
  orderSizeName?: string;
  /** Price, quantity and discount as shown. */
  priceText: string;
  /** Of one piece. */
  price: number;
  clientTypePrice?: number;
  /** "1" above the client type's price, "2" below, empty when equal. */
  compareResult?: string;
  /** Percent off. */
  discount: number;
  discountManuallyChanged?: boolean;
  /** Cartons or pieces; negative for a return inside a sales order. */
  quantity: number;
  /** What a saved line held when it was loaded. */
  originalQuantity?: number;
  stock?: number;
  /** Unrounded. */
  amount: number;
  capability?: number;
  dozen?: number;
  mantissa?: string;
  deliveryFeeDetail?: string;
  perSize?: string;
  perCapability?: string;
  cartonSplit?: CartonSplit;
  isReturn?: boolean;
  epcTags?: string[];
  /** "1": the supplier's funds lock the line. */
  fundState?: string;
}

export function orderItemKey(line: Pick<OrderItem, 'id' | 'lineKey'>): string {
  return line.lineKey || line.id;
}

/** A purchase whose supplier has been paid for it: nobody may change it. */
export function isLockedByFunds({ fundState }: Pick<OrderItem, 'fundState'>): boolean {
  return fundState === '1';
}
