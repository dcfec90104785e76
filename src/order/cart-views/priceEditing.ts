import { ExactDecimal, type QuantityValidationMode, sumOrderQuantities } from '#/order/lines/orderArithmetic';
import type { SaleInfo } from '#/order/lines/saleInfo';
import { skuQuantityExceedsMaxDigits } from '#/ui/numberpad/skuQuantityRules';

export type PriceEditorMode = 'price' | 'discount' | 'priceDiscount';

/** Prices and discounts that several lines have in common; absent where they differ. */
export interface PartialEditValues {
  price?: number;
  discountPercent?: number;
}

export interface EditedQuantity {
  value: number;
  label: string;
  /** 3 when absent. */
  decimalPlaces?: number;
  allowNegative?: boolean;
  minQuantity?: number;
  maxQuantity?: number;
  /** What is wrong with a quantity, if anything. */
  validateQuantity?: (quantity: number, source: QuantityValidationMode) => string | undefined;
  /** `adjusted`: the quantity was lowered to the limit, not only kept from rising. */
  onLimitExceeded?: (limit: number, adjusted: boolean) => void;
  onMaxDigitsExceeded?: () => void;
}

export interface PriceEditorConfirmation {
  /** Absent where none was to be entered. */
  quantity?: number;
  /** The discount is meant for all lines of the order. */
  wholeDiscount: boolean;
  /** With partial values only: what was left as it is, whatever the lines have. */
  preservePrice?: boolean;
  preserveDiscount?: boolean;
}

export interface PriceEditorFields {
  price: string;
  discount: string;
  quantity: number;
  wholeDiscount: boolean;
}

export interface PriceEditorRules {
  mode: PriceEditorMode;
  canEditDiscount: boolean;
  showWholeDiscount: boolean;
  partialEditValues?: PartialEditValues;
  quantityEditor?: EditedQuantity;
}

export function editsPrice({ mode }: Pick<PriceEditorRules, 'mode'>): boolean {
  return mode !== 'discount';
}

export function editsDiscount({
  mode,
  canEditDiscount,
}: Pick<PriceEditorRules, 'mode' | 'canEditDiscount'>): boolean {
  return mode !== 'price' && canEditDiscount;
}

/** What the fields hold before anything is typed. Nothing to correct is an empty field. */
export function untouchedFields(
  saleInfo: SaleInfo | undefined,
  initialWholeDiscount: boolean,
  { canEditDiscount, partialEditValues: partial, quantityEditor }: PriceEditorRules,
): PriceEditorFields {
  const discount = canEditDiscount && saleInfo ? saleInfo.discountPercent : 0;
  return {
    price: partial ? numberText(partial.price) : priceInputText(saleInfo?.price ?? 0),
    discount: partial ? numberText(partial.discountPercent) : discount > 0 ? String(discount) : '',
    quantity: new ExactDecimal(quantityEditor?.value || 0).toDecimalPlaces(8).toNumber(),
    wholeDiscount: initialWholeDiscount,
  };
}

function numberText(value: number | undefined): string {
  return value === undefined ? '' : String(value);
}

export function priceInputText(price: number): string {
  return price > 0 ? new ExactDecimal(price).toDecimalPlaces(8).toFixed() : '';
}

/** The quantity after a press on plus or minus; the same one when nothing comes of it. */
export function steppedQuantity(quantity: number, step: 1 | -1, editor: EditedQuantity): number {
  const sum = sumOrderQuantities([quantity, step]);
  const wanted = editor.allowNegative ? sum : Math.max(0, sum);
  const allowed = withinLimits(wanted, editor);
  if (allowed < wanted) editor.onLimitExceeded?.(allowed, step > 0 && quantity > allowed);
  if (!skuQuantityExceedsMaxDigits(allowed)) return allowed;
  editor.onMaxDigitsExceeded?.();
  return quantity;
}

/** Why a typed quantity isn't taken, nor the limit in its place. */
export function typedQuantityError(quantity: number, editor: EditedQuantity): string | undefined {
  const allowed = withinLimits(quantity, editor);
  return (
    editor.validateQuantity?.(quantity, 'quantity-input') ??
    (allowed === quantity ? undefined : editor.validateQuantity?.(allowed, 'calculated'))
  );
}

/** The quantity, or the nearest that is allowed; says so where it lowers it. */
export function limitedQuantity(quantity: number, editor: EditedQuantity): number {
  const allowed = withinLimits(quantity, editor);
  if (allowed < quantity) editor.onLimitExceeded?.(allowed, true);
  return allowed;
}

function withinLimits(quantity: number, { minQuantity, maxQuantity }: EditedQuantity): number {
  const raised = Number.isFinite(minQuantity) ? Math.max(quantity, minQuantity ?? 0) : quantity;
  return Number.isFinite(maxQuantity) ? Math.min(raised, maxQuantity ?? 0) : raised;
}

export interface ConfirmedPriceEdit {
  /** Absent where it wasn't to be entered: what the lines have stays. */
  price?: number;
  discountPercent?: number;
  details: PriceEditorConfirmation;
}

/** What is confirmed; undefined while a field can't be read, "unchanged" where there is nothing to hand over. */
export function confirmedPriceEdit(
  fields: PriceEditorFields,
  rules: PriceEditorRules,
): ConfirmedPriceEdit | 'unchanged' | undefined {
  const { partialEditValues: partial, quantityEditor } = rules;
  const price = Number(fields.price);
  const discount = Number(fields.discount);
  const canRead = Number.isFinite(price) && discount >= 0 && discount <= 100;
  if (!canRead || (quantityEditor && !quantityEditor.allowNegative && fields.quantity < 0)) return undefined;

  const wholeDiscount = editsDiscount(rules) && rules.showWholeDiscount && fields.wholeDiscount;
  const preserved = partial && {
    preservePrice: !editsPrice(rules) || fields.price === '' || price === partial.price,
    preserveDiscount:
      !editsDiscount(rules) ||
      fields.discount === '' ||
      (!wholeDiscount && discount === partial.discountPercent),
  };
  if (preserved?.preservePrice && preserved.preserveDiscount) return 'unchanged';
  return {
    price: editsPrice(rules) ? price : undefined,
    discountPercent: rules.mode === 'price' ? undefined : rules.canEditDiscount ? discount : 0,
    details: { quantity: quantityEditor && fields.quantity, wholeDiscount, ...preserved },
  };
}
