import type { CustomerProfile } from '#/order/lines/customerPatches';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { OrderItemChangeSet } from '#/order/lines/orderItemChanges';
import type { ShippingAddress } from '#/order/lines/shippingAddress';
import type { OrderAttachment } from './OrderAttachment';
import type { OrderDocumentDescriptor } from './OrderDocumentDescriptor';
import type { ExtraCharge, PaymentDetail } from './orderPayments';
import type { SoldEpcException, StockInRfidException } from './rfidExceptions';

/**
 * The order that a screen shows or edits, whatever its type. Plain data, since it is stored as JSON; never
 * changed in place, since changes are told by identity.
 */
export interface OrderDraft {
  document: OrderDocumentDescriptor;

  /** Empty while a name has only been typed. */
  customerId: string;
  customerName: string;
  customerTypeId: string;
  customerTypeName: string;
  customerProfile: CustomerProfile | null;
  /** Sales and return orders: whose name is being typed over. */
  formerCustomer?: { id: string; discount?: string };
  currencyId: string;
  /** The code, such as EUR; the id until it is known. */
  currencyName: string;
  currencySymbol: string;
  /** The own company that issues the order. */
  basicId: string;
  basicName: string;
  logisticsId: string;
  logisticsName: string;
  /** Sales orders: the carrier whose name is being typed over; empty while the parcel has no carrier's data. */
  formerLogisticsId?: string;
  orderNo: string;
  /** "0" stands for no salesman. */
  salesmanId: string;
  salesmanName: string;
  /** Dates are written as the installation shows them. */
  saleDate: string;
  deliveryDate: string;
  salesOrderTypeId: string;
  salesOrderTypeName: string;
  createdAt: string;
  createdByName: string;

  /** Returned and sold pieces apart where both occur, such as "-2 +5". */
  totalQuantityText: string;
  productAmount: number;
  extraFeeAmount: number;
  taxEnabled: boolean;
  taxableAmount: number;
  /** In percent, as entered. */
  taxRate: string;
  taxAmount: number;
  taxPaidAmount: number;
  taxOwedAmount: number;
  /** How the tax is paid. */
  taxType: string;
  /** Only the first record ever counts. */
  taxPaymentDetails: readonly PaymentDetail[];
  actualPayableAmount: number;
  discountAmount: number;
  receivedAmount: number;
  unreceivedAmount: number;
  extraCharges: readonly ExtraCharge[];
  paymentDetails: readonly PaymentDetail[];

  shippingAddress: ShippingAddress;
  items: readonly OrderItem[];
  remark: string;
  attachments: readonly OrderAttachment[];

  /** Sales orders: a tag that is read takes a piece off. */
  rfidDeductionEnabled?: boolean;
  /** The tags of sales and return orders, as last saved and now. */
  rfidOriginalEpcs?: readonly string[];
  rfidCurrentEpcs?: readonly string[];
  /** Tags sold elsewhere that the user let into this sales order. */
  rfidAcceptedSoldEpcs?: readonly string[];
  /** Tags of sales and return orders that wait for the user's decision. */
  rfidExceptions?: readonly SoldEpcException[];

  /** Return orders: the sales that the goods came from. */
  relatedSalesOrders?: readonly RelatedSalesOrder[];

  /** Stock-in orders: what the goods cost in each currency. */
  currencyTotals?: readonly StockInCurrencyTotal[];
  stockInRfidUnlinkedEpcs?: readonly StockInRfidException[];
  stockInRfidInstockedEpcs?: readonly StockInRfidException[];

  /** Only sales orders that were loaded to be viewed have it. */
  detailView?: SalesOrderViewDetail;
}

/** Its fields replace those of the draft whole, also nested records and lists. */
export type OrderDraftPatch = Partial<OrderDraft>;

// biome-ignore lint/suspicious/noConfusingVoidType: so that a function which returns nothing fits too
export type PatchOrNothing = OrderDraftPatch | void;

/** `source` "system" marks what the user didn't do: it leaves the touched fields and the saved state alone. */
export type ChangeDraft = (
  patch: OrderDraftPatch,
  options?: { source?: 'system'; itemChanges?: OrderItemChangeSet },
) => void;

export interface RelatedSalesOrder {
  id: string;
  orderNo: string;
}

export interface StockInCurrencyTotal {
  currencyId: string;
  currencyName: string;
  currencySymbol: string;
  amount: number;
}

export interface SalesOrderViewDetail {
  returnItems: readonly OrderItem[];
  summary: SalesOrderDetailSummary;
}

export interface SalesOrderDetailSummary {
  productCount: string;
  /** In pieces; the two "box" texts count as entered, in cartons where those are used. */
  saleQuantityText: string;
  returnQuantityText: string;
  saleBoxQuantityText: string;
  returnBoxQuantityText: string;
  receivedAmount: number;
}
