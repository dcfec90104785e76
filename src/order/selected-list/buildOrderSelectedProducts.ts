/*
 * Turns the flat lines of an order into products that hold colours that hold lines, with finished
 * texts and totals. Lines of one group key form a bucket, and each bucket is split again by
 * colour. What a call worked with is remembered under the model it returned; handing that model
 * back lets the next call skip the grouping when no line moved, and return old objects for parts
 * that are equal. Order items are compared by identity, so a changed line has to arrive as a new
 * object.
 */
import { serverNumber } from '#/data/serverValues';
import { firstCurrencyText } from '#/order/lines/currencies';
import { formatTrim } from '#/order/lines/decimalUnits';
import { formatDiscountPercent } from '#/order/lines/discountPercent';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import type { OrderItemChangeSet } from '#/order/lines/orderItemChanges';
import { configEnabledByNonZero } from '#/order/lines/orderValueHelpers';
import type { ProductConfig } from '#/order/lines/productConfig';
import type { OrderType } from '#/order/lines/saleInfo';
import { skuOptionDisplayName } from '#/order/lines/skuRow';
import { groupedBy } from '#/utils/groupedBy';
import { formatNumberToEn } from '#/utils/numberText';
import { oncePerObject } from '#/utils/oncePerObject';
import { trimmedText } from '#/utils/textOf';
import { lineTotal } from './lineTotals';
import {
  buildReturnOrderProductGroupKeys,
  groupKey,
  lineCurrency,
  productGroupKey,
} from './productGroupKeys';
import {
  layoutFromConfigType,
  type OrderSelectedProductColor,
  type OrderSelectedProductGroup,
  type OrderSelectedProductLine,
  type OrderSelectedProductSectionSummary,
  type OrderSelectedProductsModel,
  type ReturnAvailability,
} from './selectedProductsModel';
import type { OrderSelectedProductsPermission } from './selectedProductsPermission';

export interface OrderSelectedProductsBuildOptions {
  /**
   * Lines are read, not altered. Editing one in place would leave its cached keys and its old
   * display record in use.
   */
  items: readonly OrderItem[];
  displayConfig: Pick<ProductConfig, 'configType' | 'capabilityEnabled'>;
  permission: OrderSelectedProductsPermission;
  currencySymbol?: string;
  returnAvailabilityEnabled?: boolean;
  defaultReturnAvailability?: ReturnAvailability;
  orderType?: OrderType;
  /** What the last call gave. All other options but the lines must have been the same. */
  previousModel?: OrderSelectedProductsModel | null;
  /** How `items` came out of the lines of the last call. */
  itemChanges?: OrderItemChangeSet | null;
  /** Only neighbouring lines join: one product may then stand in several places. */
  preserveSourceOrder?: boolean;
  /**
   * Pictures are left out just when this is false; undefined keeps them.
   */
  showDraftImages?: boolean;
}

interface BuildRecord {
  /**
   * Kept to check by identity that a change set starts from exactly this array.
   */
  items: readonly OrderItem[];
  /**
   * From a line's key to its bucket's key. Lines that share a key take one entry: three lines with
   * two different keys leave a size of 2, which shows unchangedGrouping that the map can't be
   * relied on.
   */
  groupKeys: ReadonlyMap<string, string>;
  lineKeys: LineKeys;
}

/** Made once for each line: they are long texts, and a reader adds to hundreds of lines many times a second. */
interface LineKeys {
  /** Not for returns, whose lines depend on one another. */
  groupOf: (line: OrderItem) => string;
  /** Empty for a line without a supplier. */
  supplierSummaryOf: (line: OrderItem) => string;
}

/** What each model was made of, for the next one. */
const buildRecords = new WeakMap<OrderSelectedProductsModel, BuildRecord>();

/** The lines of one product or colour. */
interface Bucket {
  /**
   * Differs from bucket to bucket within one result of bucketsOf; buildGroups and buildColors find
   * their former objects by it.
   */
  key: string;
  /**
   * Holds at least one line, since a bucket is opened by the line that needs it. Callers let the
   * first line speak for the whole bucket.
   */
  lines: readonly OrderItem[];
}

/** The options, with what is the same for all lines. */
interface Build extends OrderSelectedProductsBuildOptions {
  currencySymbol: string;
  orderType: OrderType;
  isStockIn: boolean;
  /** Cartons are told apart by colour alone, whatever they cost. */
  joinsPrices: boolean;
  /** Written once for all lines that cost the same. */
  priceNumbers: Map<string, string>;
  /**
   * Handed on from model to model together with the keys already made.
   */
  lineKeys: LineKeys;
}

/**
 * The view model of an order's lines. Whatever didn't change since `previousModel` comes back as the same
 * objects, so that lists needn't draw it again.
 */
export function buildOrderSelectedProducts(
  options: OrderSelectedProductsBuildOptions,
): OrderSelectedProductsModel {
  const { items, displayConfig, permission, previousModel, orderType = 'sales-order' } = options;
  const layout = layoutFromConfigType(displayConfig.configType);
  // The line keys taken from the former record were made with the permission, order type and
  // currency symbol of an earlier call. With other values here, cached keys would no longer fit,
  // hence the demand on previousModel.
  const build: Build = {
    ...options,
    currencySymbol: options.currencySymbol ?? '',
    orderType,
    isStockIn: orderType === 'stock-in-order',
    joinsPrices: orderType === 'sales-order' && layout === 'cartonColor',
    priceNumbers: new Map(),
    lineKeys:
      (previousModel && buildRecords.get(previousModel)?.lineKeys) ??
      lineKeysFor(permission, orderType, options.currencySymbol ?? ''),
  };
  const keyOf = groupKeyReader(build);
  // Two ways lead to the buckets: the former grouping with its changed lines put in, or a full
  // pass over all lines. buildGroups treats both alike and decides for itself which products can
  // be reused.
  const unchanged = unchangedGrouping(build, keyOf);
  const buckets = unchanged?.buckets ?? bucketsOf(items, keyOf, options.preserveSourceOrder);
  const totals = totalsOf(build, items);
  const model: OrderSelectedProductsModel = {
    orderType,
    layout,
    permission,
    quantityLabelKey: displayConfig.capabilityEnabled ? 'number of package' : 'Quantity',
    showMoney: permission.money,
    ...totals,
    groups: buildGroups(build, build.isStockIn ? bySupplier(build, buckets) : buckets),
    ...(build.isStockIn && { sectionSummaries: buildSummaries(build, buckets, totals) }),
  };
  // A reused grouping keeps its map as well, because no line has changed its bucket.
  const groupKeys = unchanged?.groupKeys ?? groupKeysOf(buckets);
  // The map is weak, so this record can go as soon as nobody holds the model.
  buildRecords.set(model, { items, groupKeys, lineKeys: build.lineKeys });
  return model;
}

function lineKeysFor(
  permission: OrderSelectedProductsPermission,
  orderType: OrderType,
  currencySymbol: string,
): LineKeys {
  return {
    groupOf: oncePerObject(line => productGroupKey(line, permission, orderType, currencySymbol)),
    supplierSummaryOf: oncePerObject(line => {
      // An empty supplier is returned as it stands, so a currency alone never makes a section.
      const supplier = supplierOf(line);
      return supplier && groupKey(supplier, lineCurrency(line, currencySymbol));
    }),
  };
}

/**
 * Keys of a return order come from all of its lines together, so they are worked out at each call
 * and then looked up by line key; a line without an entry falls under the empty key. Other orders
 * read each line by itself.
 */
function groupKeyReader({ items, orderType, lineKeys }: Build): (line: OrderItem) => string {
  if (orderType !== 'return-order') return lineKeys.groupOf;
  const keys = buildReturnOrderProductGroupKeys(items);
  return line => keys.get(orderItemKey(line)) ?? '';
}

/** The former groups with their changed lines, where no line has moved; undefined where one may have. */
function unchangedGrouping(
  { items, previousModel, itemChanges, preserveSourceOrder }: Build,
  keyOf: (line: OrderItem) => string,
): { buckets: Bucket[]; groupKeys: BuildRecord['groupKeys'] } | undefined {
  const record = previousModel && buildRecords.get(previousModel);
  // With preserveSourceOrder a bucket depends on a line's neighbours, which a check of single
  // lines can't cover.
  if (!record || !itemChanges || preserveSourceOrder || itemChanges.structureChanged) return undefined;
  const { groupKeys } = record;
  // Arrays with equal content don't count: the change set must lead from the recorded array to the
  // present one, or changes in between could be missed.
  if (itemChanges.before !== record.items || itemChanges.after !== items) return undefined;
  // Keys that repeat tell nothing.
  if (groupKeys.size !== items.length) return undefined;
  const { changed } = itemChanges;
  const touched = new Set<string | undefined>();
  // One line that is gone, unknown or now of another key is enough to give up, as it would have to
  // leave its bucket or open a new one.
  for (const [lineKey, line] of changed) {
    const key = groupKeys.get(lineKey);
    if (!line || keyOf(line) !== key) return undefined;
    touched.add(key);
  }
  // Untouched products pass on their former array itself, so holdsSame is done after one
  // comparison. In touched ones just the changed lines are swapped, each at its old place.
  const buckets = previousModel.groups.map(({ key, sourceItems }) => ({
    key,
    lines: touched.has(key) ? sourceItems.map(line => changed.get(orderItemKey(line)) ?? line) : sourceItems,
  }));
  return { buckets, groupKeys };
}

/** Lines of one key, or with `inRuns` only neighbours of one key, in order of appearance. */
function bucketsOf(
  lines: readonly OrderItem[],
  keyOf: (line: OrderItem) => string,
  inRuns = false,
): Bucket[] {
  const buckets: { key: string; lines: OrderItem[] }[] = [];
  const byKey = new Map<string, OrderItem[]>();
  let lastKey: string | undefined;
  for (const line of lines) {
    const key = keyOf(line);
    // In runs, a change of key closes the bucket: A, A, B, A gives three buckets, but two without
    // inRuns. The map then holds the newest run of A, so the next neighbour joins that one.
    const open = inRuns && key !== lastKey ? undefined : byKey.get(key);
    lastKey = key;
    if (open) {
      open.push(line);
      continue;
    }
    // The bucket and the map share this array, so a later push through the map also reaches the
    // bucket.
    const own = [line];
    byKey.set(key, own);
    // The position tells runs of one key apart: in A, A, B, A the two runs of A get ["A",0] and
    // ["A",2].
    buckets.push({ key: inRuns ? JSON.stringify([key, buckets.length]) : key, lines: own });
  }
  return buckets;
}

function groupKeysOf(buckets: readonly Bucket[]): Map<string, string> {
  const keys = new Map<string, string>();
  for (const { key, lines } of buckets) for (const line of lines) keys.set(orderItemKey(line), key);
  return keys;
}

/** The products of one supplier stand together, and among them those of one currency. */
function bySupplier(build: Build, buckets: readonly Bucket[]): Bucket[] {
  // Grouped twice, in order of first appearance: S1 EUR, S2 EUR, S1 CNY, S1 EUR becomes S1 EUR, S1
  // EUR, S1 CNY, S2 EUR.
  const suppliers = groupedBy(buckets, ({ lines }) => supplierOf(lines[0]));
  const byCurrency = (own: Bucket[]) =>
    groupedBy(own, ({ lines }) => supplierSummaryKeyFromItem(build, lines[0]));
  return [...suppliers.values()].flatMap(own => [...byCurrency(own).values()].flat());
}

/**
 * The id goes before the name, and || passes over an empty id too. Headings do it the other way
 * round and prefer the name.
 */
function supplierOf(line: OrderItem | undefined): string {
  return trimmedText(line?.supplierId || line?.supplierName);
}

/** Empty for a line without a supplier, and outside stock-in orders. */
function supplierSummaryKeyFromItem(build: Build, line: OrderItem | undefined): string {
  return line && build.isStockIn ? build.lineKeys.supplierSummaryOf(line) : '';
}

function buildGroups(build: Build, buckets: readonly Bucket[]): OrderSelectedProductGroup[] {
  // Without a previous model this map is empty, and each product is made new.
  const former = new Map(build.previousModel?.groups.map(group => [group.key, group]));
  // Carried from bucket to bucket, so the order of buckets matters. With the suppliers S1, S1,
  // none, S1 the first and the last start a section, because the empty key in between resets it.
  let lastSummaryKey = '';
  return buckets.map(({ key, lines }) => {
    const [first] = lines;
    const sectionSummaryKey = supplierSummaryKeyFromItem(build, first);
    const startsSection = sectionSummaryKey !== '' && sectionSummaryKey !== lastSummaryKey;
    lastSummaryKey = sectionSummaryKey;
    const warehouseName = build.permission.multiStorage
      ? trimmedText(first?.warehouseName || first?.warehouseNo || first?.warehouseId)
      : '';
    const warehouse = warehouseName || 'default';
    const place = {
      sectionKey: build.isStockIn ? groupKey(warehouse, sectionSummaryKey) : warehouse,
      startsSection,
      sectionSummaryKey: sectionSummaryKey || undefined,
    };
    // The same lines aren't enough for reuse: when the product before it is removed, an untouched
    // product may become the first of its section and needs a new object with startsSection set.
    const old = former.get(key);
    if (
      old &&
      old.sectionKey === place.sectionKey &&
      old.startsSection === startsSection &&
      old.sectionSummaryKey === place.sectionSummaryKey &&
      holdsSame(old.sourceItems, lines)
    ) {
      return old;
    }
    return {
      key,
      ...place,
      productNo: trimmedText(first?.productNo),
      productName: trimmedText(first?.productName),
      warehouseName,
      returnAvailability: returnAvailabilityFromItems(build, lines),
      ...totalsOf(build, lines),
      colors: buildColors(build, key, lines, old),
      sourceItems: lines,
    };
  });
}

/** In orders that aren't returns only their returned lines count. */
function returnAvailabilityFromItems(
  { returnAvailabilityEnabled, defaultReturnAvailability = '1', orderType }: Build,
  lines: readonly OrderItem[],
): ReturnAvailability | undefined {
  if (!returnAvailabilityEnabled) return undefined;
  const returned = orderType === 'return-order' ? lines : lines.filter(isNegative);
  if (returned.length === 0) return undefined;
  // The first returned line with a mark decides for the product. If that mark is neither '1' nor
  // '2', the default is taken, and later lines aren't asked.
  const known = returned.map(line => trimmedText(line.is_use || line.isUse)).find(text => text !== '');
  return known === '1' || known === '2' ? known : defaultReturnAvailability;
}

function buildColors(
  build: Build,
  group: string,
  lines: readonly OrderItem[],
  old: OrderSelectedProductGroup | undefined,
): OrderSelectedProductColor[] {
  // Counts how often a line key has come, to keep render keys apart: two lines with one key get
  // the occurrences 0 and 1.
  const seen = new Map<string, number>();
  const renderKeys = new Map<OrderItem, string>();
  /** A price is compared with the customer type's once in each product. */
  const firstOfPrice = new Map<string, OrderItem>();
  for (const line of lines) {
    // Lines without a key get null in their render key and are counted together under the empty
    // text.
    const key = orderItemKey(line) || null;
    const occurrence = seen.get(key ?? '') ?? 0;
    seen.set(key ?? '', occurrence + 1);
    renderKeys.set(line, JSON.stringify([group, key, occurrence]));
    const price = priceKey(line);
    if (!firstOfPrice.has(price)) firstOfPrice.set(price, line);
  }
  // Compares line objects, so a later line of the same price doesn't count as the first.
  const isFirstOfPrice = (line: OrderItem | undefined) =>
    line !== undefined && firstOfPrice.get(priceKey(line)) === line;

  const former = old && new Map(old.colors.map(color => [color.key, color]));
  const keyOf = (line: OrderItem) => colorGroupKey(line, build.joinsPrices);
  // Colours follow preserveSourceOrder as well: a colour that comes back after another one then
  // gets a second entry.
  return bucketsOf(lines, keyOf, build.preserveSourceOrder).map(bucket => {
    // The product's key goes in front because the same colour key can occur in several products.
    const key = `${group}|${bucket.key}`;
    const showsCompare = isFirstOfPrice(bucket.lines[0]);
    // Where prices are joined, a colour may hold several of them, so each line is judged by
    // itself. Elsewhere a colour has one price, and its first line alone can carry the flag.
    const wanted = bucket.lines.map((line, at) => ({
      line,
      renderKey: renderKeys.get(line) ?? '',
      showComparePrice: build.joinsPrices ? isFirstOfPrice(line) : at === 0 && showsCompare,
    }));
    return buildColor(build, key, bucket, showsCompare, wanted, former?.get(key));
  });
}

/** What a line's record depends on besides the options. */
interface WantedLine {
  line: OrderItem;
  renderKey: string;
  showComparePrice: boolean;
}

function buildColor(
  build: Build,
  key: string,
  bucket: Bucket,
  showComparePrice: boolean,
  wanted: readonly WantedLine[],
  old: OrderSelectedProductColor | undefined,
): OrderSelectedProductColor {
  // Found by the item object: an edited line is a new object, has no record here and is written
  // again.
  const former = old && new Map(old.lines.map(line => [line.sourceItem, line]));
  const lines = wanted.map((own, at) => {
    const record = former?.get(own.line);
    // Without a record the comparison is between undefined and a text, so it fails and the line is
    // built.
    return record?.renderKey === own.renderKey && record.showComparePrice === own.showComparePrice
      ? record
      : buildLine(build, own, groupKey(bucket.key, at));
  });
  // If all records were taken over, the new array matches the old one entry by entry, and the
  // former colour is returned whole.
  if (old && old.showComparePrice === showComparePrice && holdsSame(old.lines, lines)) return old;

  const [first] = bucket.lines;
  // The smallest render key stands for the colour. It doesn't depend on the order of the lines or
  // on the price, so a new price for the whole colour changes `key` but not this one, by which the
  // colour is folded.
  const [firstRenderKey] = wanted.map(line => line.renderKey).sort();
  const picture =
    build.showDraftImages !== false &&
    trimmedText(first?.upstreamOrderImageUrl || first?.imageFileUrl || first?.imageUrl);
  return {
    key,
    renderKey: JSON.stringify(['color', firstRenderKey]),
    colorName: trimmedText(
      skuOptionDisplayName(first?.colorName ?? '') || first?.productName || first?.productNo,
    ),
    priceText: lines[0]?.priceText ?? '',
    discountText: lines[0]?.discountText ?? '',
    ...totalsOf(build, bucket.lines),
    picUrl: picture || null,
    isReturn:
      build.orderType !== 'return-order' && bucket.lines.some(line => line.isReturn || isNegative(line)),
    isPromotion: bucket.lines.some(line => line.isPromotion || configEnabledByNonZero(line.is_promotion)),
    compareResult: first?.compareResult,
    showComparePrice,
    lines,
    sourceItems: bucket.lines,
  };
}

function buildLine(
  build: Build,
  { line, renderKey, showComparePrice }: WantedLine,
  placeKey: string,
): OrderSelectedProductLine {
  const { permission, displayConfig } = build;
  const quantityText = formatQuantity(serverNumber(line.quantity));
  // A missing or zero capability counts as 1, so a quantity of 1234.5 reads "1234.5 × 1".
  const capabilityText = formatQuantity(serverNumber(line.capability || 1));
  // Gives a text above 0 and up to 100 inclusive; a discount of 150 leaves it empty.
  const discount = serverNumber(line.discount);
  return {
    key: orderItemKey(line) || placeKey,
    renderKey,
    sizeName: trimmedText(line.sizeName || line.sizeId || line.colorName || line.productNo),
    priceText: formatPrice(build, line),
    discountText:
      permission.discount && discount > 0 && discount <= 100
        ? `-${formatDiscountPercent(discount, permission.priceLength ?? 2)}%`
        : '',
    quantityText,
    displayQuantityText: displayConfig.capabilityEnabled
      ? `${quantityText} × ${capabilityText}`
      : quantityText,
    amountText: formatMoney(build, serverNumber(line.amount)),
    capabilityText,
    showMantissa: permission.mantissa && trimmedText(line.mantissa) === '2',
    compareResult: line.compareResult,
    showComparePrice,
    isCartonSplit: line.cartonSplit != null,
    sourceItem: line,
  };
}

/** Cut, not rounded: a price must not look higher than it is. */
function formatPrice(build: Build, line: OrderItem): string {
  const { permission, isStockIn, priceNumbers } = build;
  // The ?? falls through for null and undefined, not for a price of 0. A priceText of "12×3" gives
  // "12".
  const price = trimmedText(line.price ?? line.priceText?.split('×')[0]);
  if (!permission.price || price === '') return '';
  // Cached without its currency, since lines of a stock-in order may bring their own symbols for
  // the same number.
  const number = priceNumbers.get(price) ?? formatTrim(price, permission.priceLength ?? 2);
  priceNumbers.set(price, number);
  const currency = trimmedText((isStockIn && line.currencySymbol) || build.currencySymbol);
  return currency ? `${number} ${currency}` : number;
}

/** Without `colorOnly` another price or discount makes another colour. */
function colorGroupKey(line: OrderItem, colorOnly: boolean): string {
  // Red at 10 and red at 12 are two colours, or one with `colorOnly`. Lines with neither colour id
  // nor name meet under 'default'.
  const color = line.colorId || line.colorName || 'default';
  return colorOnly ? groupKey(color) : groupKey(color, line.price ?? line.priceText, line.discount);
}

/**
 * The price as it came, not as it is shown: 12.341 and 12.349 both read 12.34 with two decimals,
 * yet count as two prices.
 */
function priceKey(line: OrderItem): string {
  return trimmedText(line.price ?? line.priceText);
}

/** All lines of a bucket have one supplier and currency. */
function buildSummaries(
  build: Build,
  buckets: readonly Bucket[],
  totals: ReturnType<typeof totalsOf>,
): Record<string, OrderSelectedProductSectionSummary> {
  const summaries: Record<string, OrderSelectedProductSectionSummary> = {};
  // With a single key all lines belong to it, so the order's totals are used again instead of
  // being added up twice.
  const suppliers = groupedBy(buckets, ({ lines }) => supplierSummaryKeyFromItem(build, lines[0]));
  for (const [key, own] of suppliers) {
    // Lines without a supplier get no summary, but their empty key counts in the size, so a lone
    // supplier beside them is still added up by itself.
    if (key === '') continue;
    const first = own[0]?.lines[0];
    const supplier = trimmedText(first?.supplierName || first?.supplierId);
    const currency = firstCurrencyText(first?.currencyName, first?.currencyId);
    const summary = {
      key,
      headerText: currency ? `${supplier} (${currency})` : supplier,
      ...(suppliers.size === 1
        ? totals
        : totalsOf(
            build,
            own.flatMap(({ lines }) => lines),
          )),
    };
    // Compared by text, as the summary has just been made. Returning the old object spares the
    // memoized section header a redraw.
    const old = build.previousModel?.sectionSummaries?.[key];
    const isSame =
      old?.headerText === summary.headerText &&
      old.totalQuantityText === summary.totalQuantityText &&
      old.totalAmountText === summary.totalAmountText;
    summaries[key] = isSame ? old : summary;
  }
  return summaries;
}

/**
 * No lines give '0' pieces and, with two decimals, '0.00' in money.
 */
function totalsOf(build: Build, lines: readonly OrderItem[]) {
  return {
    totalQuantityText: formatQuantity(lineTotal(lines, 'quantity')),
    totalAmountText: formatMoney(build, lineTotal(lines, 'amount')),
  };
}

/** With all of its decimals, and without groups of three. */
function formatQuantity(quantity: number): string {
  // The formatter sets commas, which are taken out again: "1,200" becomes "1200".
  return formatNumberToEn(quantity, 0).replaceAll(',', '');
}

/**
 * Here the commas stay: 1224.5 becomes "1,224.50" with two decimals, the number used when
 * moneyLength is missing.
 */
function formatMoney({ permission }: Build, amount: number): string {
  return formatNumberToEn(amount, permission.moneyLength ?? 2, false);
}

function isNegative(line: OrderItem): boolean {
  return serverNumber(line.quantity) < 0;
}

/**
 * Order counts, and entries are compared by identity. The lengths must be checked too, because
 * walking the old entries alone would miss lines added at the end.
 */
function holdsSame<Entry>(old: readonly Entry[], next: readonly Entry[]): boolean {
  return old === next || (old.length === next.length && old.every((entry, at) => entry === next[at]));
}
