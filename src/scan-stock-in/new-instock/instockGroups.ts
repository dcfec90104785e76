/*
 * Gathers the SKU lines of a product into the groups that the list shows, and formats their
 * quantities, prices and discounts. The storage format and the colour and size permissions decide
 * the key of each line; lines with equal keys share a group, whose quantity and amount are sums
 * over them. Nothing is stored here, so a change of format or permissions needs a new grouping.
 */
import { sumOrderAmounts, sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { groupedBy } from '#/utils/groupedBy';
import { deleteDecimalZeroEnd } from '#/utils/numberText';
import type { InstockDetailRow, InstockSkuLine } from './instockDraft';
import type { SkuDisplayPermissions, StorageFormat } from './newInstockSettings';

/** Lines of a product that are shown together: those of a colour or, without colours, of a price. */
export interface InstockSkuGroup {
  /**
   * Unique only within one product.
   */
  key: string;
  /** Empty where colours aren't shown. */
  supplierColorName: string;
  localColorName: string;
  imageUrl: string | null;
  /**
   * Taken from the first line, like the price text and the discount. Where the key holds no
   * prices, the other lines may cost something else.
   */
  unitPrice: number;
  unitPriceText: string;
  discount?: string;
  discountShow?: string;
  missingColor: boolean;
  rolls?: string;
  totalQuantity: number;
  totalAmount: number;
  lines: readonly InstockSkuLine[];
}

export function groupSkuLines(
  { skuLines }: Pick<InstockDetailRow, 'skuLines'>,
  storageFormat: StorageFormat,
  permissions: Pick<SkuDisplayPermissions, 'color' | 'size'>,
): InstockSkuGroup[] {
  const groups = groupedBy(skuLines, line => groupKey(line, storageFormat, permissions));
  return [...groups].map(([key, lines]) => {
    // The cast relies on a key existing only because a line produced it, so no group is empty.
    const [first] = lines as [InstockSkuLine, ...InstockSkuLine[]];
    return {
      key,
      supplierColorName: permissions.color ? first.supplierColorName : '',
      localColorName: permissions.color ? first.localColorName : '',
      imageUrl: lines.find(({ imageUrl }) => imageUrl)?.imageUrl ?? null,
      unitPrice: first.unitPrice,
      unitPriceText: first.unitPriceText,
      discount: first.discount,
      discountShow: first.discountShow,
      missingColor: permissions.color && lines.some(({ missingColor }) => missingColor),
      rolls: storageFormat === 'quantity' ? first.rolls : undefined,
      totalQuantity: sumOrderQuantities(lines.map(({ quantity }) => quantity)),
      totalAmount: sumOrderAmounts(lines.map(({ amount }) => amount)),
      lines,
    };
  });
}

function groupKey(
  line: InstockSkuLine,
  storageFormat: StorageFormat,
  { color, size }: Pick<SkuDisplayPermissions, 'color' | 'size'>,
): string {
  // Without colours a constant takes their place. If no prices follow either, all lines get the
  // same key and the product becomes one group.
  const colors = color ? [line.supplierColorName, line.localColorName] : ['box'];
  // Cartons show their prices line by line, unless the lines are sizes of one colour.
  const prices = storageFormat === 'quantity' || (color && size) ? [line.unitPrice, line.discount ?? ''] : [];
  // The separator is a control character that isn't expected in names: "A" with "BC" and "AB" with
  // "C" stay different keys, which plain joining would make equal.
  return [...colors, ...prices].join('\u001f');
}

/** "16 €"; empty where the supplier names no price. */
export function priceText(
  { unitPriceText, unitPrice }: Pick<InstockSkuLine, 'unitPriceText' | 'unitPrice'>,
  currencySymbol: string,
): string {
  // The supplier's own text wins; the number serves only where that text is empty.
  const price = deleteDecimalZeroEnd(unitPriceText || String(unitPrice));
  return price !== '' && currencySymbol !== '' ? `${price} ${currencySymbol}` : price;
}

/** "-20%"; empty without a discount. */
export function discountBadge({
  discount,
  discountShow = '',
}: Pick<InstockSkuLine, 'discount' | 'discountShow'>): string {
  // An order without a text for it repeats the rate that remains to be paid.
  const told = discountShow === discount ? percentOff(discount) : discountShow;
  const percent = told.trim().replace(/%$/, '');
  if (percent === '' || percent === '0') return '';
  // A text that brings its own minus keeps it, so "-5" gives "-5%" and not "--5%".
  return `${percent.startsWith('-') ? '' : '-'}${percent}%`;
}

function percentOff(remainingRate: string): string {
  // Rounding removes the floating-point remainder: for "0.85" the product is 15.000000000000002,
  // which becomes 15. A rate that isn't a number ends as NaN and gives an empty text below.
  const percent = Number((100 * (1 - Number(remainingRate))).toFixed(8));
  return Number.isFinite(percent) ? String(percent) : '';
}

/** "2 × 12" for cartons. */
export function formatLineQuantityText(line: InstockSkuLine, storageFormat: StorageFormat): string {
  const quantity = figure(line.quantityText || line.quantity);
  if (storageFormat !== 'box' || line.capability === undefined) return quantity;
  return `${quantity} × ${figure(line.capabilityText || line.capability)}`;
}

function figure(value: string | number): string {
  // Only the number 0 turns empty here; a text is judged by deleteDecimalZeroEnd alone.
  return value === 0 ? '' : deleteDecimalZeroEnd(String(value));
}

export function isMantissaSkuLine({ mantissa }: Pick<InstockSkuLine, 'mantissa'>): boolean {
  return mantissa === '2';
}

export function hasSkuSizeLabel(line: InstockSkuLine): boolean {
  // A line whose size is missing counts even if both names are empty.
  return line.supplierSizeName !== '' || line.localSizeName !== '' || line.missingSize;
}
