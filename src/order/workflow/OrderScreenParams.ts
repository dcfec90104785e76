/** What the four order pages are opened with; all of it may come from the host, which sends texts or numbers. */
export interface OrderScreenParams {
  /** "create" when absent or unknown. */
  mode?: 'create' | 'edit' | 'view';
  id?: string | number;
  sale_order_id?: string | number;
  saleOrderId?: string | number;
  orderId?: string | number;
  /** What a new order is made from, and that document's id. */
  source?: string;
  sourceId?: string | number;
  sys_id?: string | number;
  order_type?: string | number;
  /** The product to bring into view. */
  productId?: string | number;
  productID?: string | number;
  product_id?: string | number;
}
