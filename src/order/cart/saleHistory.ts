/** An earlier sale or return of a product, as the server sends it. */
export interface SaleHistoryRecord {
  /** The order's id stands in the first of these that is set. */
  id?: unknown;
  sale_order_id?: unknown;
  return_sale_order_id?: unknown;
  order_id?: unknown;
  /** "2" is a return. */
  order_type?: unknown;
  fmd_order_date_format?: unknown;
  fdml_price?: unknown;
  currency_symbol?: unknown;
  dml_sum_quantity?: unknown;
  corporate_name?: unknown;
  post_code?: unknown;
  city?: unknown;
  [field: string]: unknown;
}

export interface OrderSaleHistoryResult {
  items: readonly SaleHistoryRecord[];
  /** The last page that is here; 0 for none. */
  pageInfo: { nowPage: number; totalPages: number };
}

/** What of the order decides which earlier sales count. */
export interface ProductSaleHistoryContext {
  clientId?: string;
  clientTypeId?: string;
  currencyId?: string;
  basicId?: string;
  countryId?: string;
  orderDate?: string;
  /** The order that is being edited. */
  excludeSaleOrderIds?: string;
}
