/** A tag that was read, with the product that its code stands for. */
export interface ResolvedRfidTag {
  epc: string;
  /** Empty for a code of unknown form. */
  orderIds: Partial<EpcOrderIds>;
  skuIds: EpcSkuIds;
}

/** A tag to be counted. */
export interface RfidMergeTag extends ResolvedRfidTag {
  /** -1 takes a piece off. */
  quantityDelta: number;
  supplierId?: string;
  supplierName?: string;
}

/** The ids that a tag's code holds: those of whoever made the goods. */
export interface EpcOrderIds {
  orderProductId: string;
  orderColorId: string;
  orderSizeId: string;
}

/** The same goods here; empty texts where they are unknown. */
export interface EpcSkuIds {
  product_id: string;
  color_id: string;
  size_id: string;
}
