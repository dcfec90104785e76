import type { StockInRfidException } from '#/order/draft/rfidExceptions';

/** Goods of another document, with the company's own product, colour and size that each stands for. */
export interface AssociationProduct {
  /** Identity that the caller chose; else the texts below tell products apart. */
  associationKey?: string;
  /** As the other document names it. */
  productNo: string;
  linkedProductId?: string | number;
  linkedProductNo?: string;
  linkedImageUrl?: string;
  supplierId?: string | number;
  supplierName?: string;
  purchaseUnitPrice?: string | number;
  quantity: number;
  colors: readonly AssociationColor[];
  /** Taken over under a supplier that the user chose for it. */
  supplierSelectedForImport?: boolean;
  /** The user chose, typed or emptied the supplier: none other takes its place. */
  hasEditedSupplier?: boolean;
  /** In the supplier's system. */
  orderProductId?: string;
  orderProductNo?: string;
}

export interface AssociationColor {
  associationKey?: string;
  colorName: string;
  linkedColorId?: string | number;
  linkedColorName?: string;
  linkedImageUrl?: string;
  /** The other document's own picture. */
  imageUrl?: string;
  factoryPic?: string;
  /** In the supplier's system. */
  orderColorId?: string;
  orderColorName?: string;
  quantity: number;
  sizes: readonly AssociationSize[];
}

export interface AssociationSize {
  associationKey?: string;
  sizeName: string;
  linkedSizeId?: string | number;
  linkedSizeName?: string;
  quantity: number;
  epcList?: readonly string[];
  /** Colour and size were chosen for this product itself, so that choices for others leave them alone. */
  colorTouched?: boolean;
  sizeTouched?: boolean;
  /** In the supplier's system. */
  orderSizeId?: string;
  orderSizeName?: string;
  /** The tags' records that fell into this size: of one specification there may be several prices. */
  sources?: readonly StockInRfidException[];
}

/** What one other document holds. */
export interface ImportedGroup {
  orderNo: string;
  operatorName: string;
  products: readonly AssociationProduct[];
  /** The stock-in order that holds the goods. */
  instockId?: string;
}
