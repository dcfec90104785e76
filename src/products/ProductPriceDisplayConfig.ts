/** Whether this user sees prices, and how they are written. */
export interface ProductPriceDisplayConfig {
  visible: boolean;
  /** Stands behind every price; may be empty. */
  currencySymbol: string;
  /** Decimals. */
  priceLength: number;
}
