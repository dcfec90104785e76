import type { OrderType } from '#/order/lines/saleInfo';

/** Which document a draft belongs to. */
export interface OrderDocumentDescriptor {
  kind: OrderType;
  meta: OrderDocumentMeta;
  /** Holds the record of its own order type alone; on a new order that is empty. */
  modules: OrderDocumentModules;
  /** JSON values, each under its area and a name: "sales.isAppOrderTransform". */
  extensions: Readonly<Record<string, unknown>>;
}

/** Empty for a new document. */
export interface OrderDocumentMeta {
  /** With an id, every save is an update. */
  id?: string;
  /** The server refuses an update of another version than its own. */
  lockVersion?: string;
  status?: string;
  createdAt?: string;
  createdByName?: string;
}

export interface OrderDocumentModules {
  sales?: SalesDocumentModule;
  preOrder?: Record<string, never>;
  returnOrder?: Record<string, never>;
  stockIn?: StockInDocumentModule;
}

export interface SalesDocumentModule {
  /** The return that is offset against this sale. */
  returnSaleOrderId?: string;
  offsetReturnSaleOrderNo?: string;
  offsetReturnAmount?: string;
  /** The document that this one was made from. */
  relationId?: string;
  relationNo?: string;
  /** "7" a pre-order, "8" a production order. */
  sourceOrderType?: string;
  sourceFileToken?: string;
  invoiceId?: string;
  markId?: string;
}

export interface StockInDocumentModule {
  warehouseId?: string;
  warehouseName?: string;
  receiptNo?: string;
  /** The container that the order came from settles the receipt number. */
  loadContainerId?: string;
  /** Both above 0: made from a production order. */
  instockType?: string;
  relationId?: string;
  /** The supplier's sale, in the supplier's system. */
  upstreamSaleOrderId?: string;
  upstreamSystemId?: string;
  /** As typed. */
  freightAmount?: string;
  freightCurrencyId?: string;
  freightCurrencyName?: string;
  exchangeRates?: readonly StockInExchangeRate[];
  /** Only in drafts that older versions stored; now each line has its own. */
  supplierId?: string;
  supplierName?: string;
}

export interface StockInExchangeRate {
  key: string;
  fromCurrencyNo: string;
  toCurrencyNo: string;
  /** Empty until entered. */
  rate: string;
}
