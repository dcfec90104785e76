import type { ConfigReader } from '#/order/lines/configReading';
import type { OrderDraft } from './OrderDraft';
import type { OrderValidationIssue } from './OrderWorkflowConfig';

/** A value, or how it follows from the draft and the configuration. Read by `resolveOrderConfigValue`. */
export type DraftDependent<T> = T | ((draft: OrderDraft, read: ConfigReader) => T);

/** What may be done with an order's products. */
export interface OrderProductEntryConfig {
  /** True when absent, like the next one. */
  allowProductAddition?: DraftDependent<boolean>;
  allowProductQuantityEdit?: DraftDependent<boolean>;
  /** False when absent: a whole product at once. */
  allowProductHeaderDelete?: DraftDependent<boolean>;
  /** True when absent: single lines and colours. */
  allowProductLineDelete?: DraftDependent<boolean>;
  allowNegativeQuantity?: DraftDependent<boolean>;
  /** Whether lines say if returned goods may be sold again: "1" yes, also when absent, "2" no. */
  returnAvailability?: { enabled?: DraftDependent<boolean>; defaultValue?: DraftDependent<string> };
  /** An issue keeps product selection and scanner closed. */
  validateBeforeOpen?(draft: OrderDraft, read: ConfigReader): OrderValidationIssue | null | undefined;
  /** "Select product" when absent. */
  selectionLabelKey?: string;
  /** "{product_action}" in the hint stands for the entry button's label. */
  selectedProductsEmptyState?: { titleKey: string; hintKey: string };
  selectedTabBadgeLowered?: DraftDependent<boolean>;
  /** Counts while another control stands beside the button. */
  entryButtonHeight?: number;
  selectedProductHeaderBackgroundColor?: string;
  selectedProductNoColor?: string;
}

/** The supplier, with their currency, whose products are about to be entered. */
export interface ProductEntryOpenContext {
  supplierId?: string;
  supplierName?: string;
  currencyId?: string;
  currencyName?: string;
  currencySymbol?: string;
}
