/** One product of a supplier's document, with this company's own item, colours, sizes and prices for it. */
export interface AssociationRow {
  upstream: UpstreamProduct;
  local: LocalItem;
  /** The server knows the product and each of its SKUs. */
  isRelated: boolean;
}

/** As the supplier names it. */
export interface UpstreamProduct {
  /** Identifies the row. */
  key: string;
  /** Its place in the document, from 1. */
  lineIndex: number;
  supplierProductNo: string;
  factory_pic: string | null;
  imageUrl: string | null;
  skus: readonly UpstreamSku[];
  /** The different prices of its SKUs, joined by "、". */
  saleUnitPriceLabel: string;
}

export interface UpstreamSku {
  colorName: string;
  /** May be blank. */
  sizeName: string;
  saleUnitPrice: string;
}

/** What it is here; empty texts where that isn't known yet. */
export interface LocalItem {
  localProductId: string;
  localProductNo: string;
  product_pic: AssociationPicture | null;
  imageUrl: string | null;
  priceFields: readonly AssociationPriceField[];
  /** By `skuMappingKey` of the supplier's colour and size. */
  skuMappings: Readonly<Record<string, SkuMapping>>;
  /** Pictures by local colour id, or one for all under "default". */
  autoLinkPicMap?: ColorImageMap;
}

/** The local colour and size of one supplier's SKU. */
export interface SkuMapping {
  localColorId: string;
  localColorName: string;
  localSizeId: string;
  localSizeName: string;
  /** Chosen for this product itself, so that choices for others leave it alone. */
  colorTouched?: boolean;
  sizeTouched?: boolean;
}

export interface AssociationPicture {
  /** The whole address. */
  file_url: string;
  pics_path: '';
  cover: number;
}

export type ColorImageMap = Readonly<Record<string, string>>;

export interface AssociationPriceField {
  /** Price type, client type and currency. */
  key: string;
  label: string;
  /** Empty where there is none. */
  value: string;
  kind: 'purchase' | 'sale';
  clientType?: string;
  currencyId?: string;
  /** By the user, since the item was chosen. */
  isTyped?: boolean;
}

/** Nothing is stored yet: the rows travel on, and the server learns them from the stock-in. */
export async function saveAssociationDraft(
  rows: readonly AssociationRow[],
): Promise<readonly AssociationRow[]> {
  return rows;
}
