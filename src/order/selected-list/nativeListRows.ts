/*
 * Flattens the order model into the rows of the native list, together with a map from each action
 * key to the model object behind it. A build goes group by group: makeGroup yields a group's rows
 * and targets, which are then appended to the snapshot. The previous snapshot leads, through
 * madeFor, to the rows made earlier, and unchanged objects get the same row objects back. Reuse
 * compares by identity, so a changed group, colour or line must arrive as a new object; one
 * mutated in place would keep its old texts.
 */
import { resolveProductImageBaseUrl, resolveProductImageFileUrl } from '#/config/productImageUrls';
import { quantityOnlySections, sectionTotalText } from './quantityOnlySections';
import {
  layoutHasSizeRows,
  type OrderSelectedProductColor,
  type OrderSelectedProductGroup,
  type OrderSelectedProductLine,
  type OrderSelectedProductsModel,
  type ReturnAvailability,
} from './selectedProductsModel';

/** The flat rows that the host's list view draws. It doesn't calculate or format: every text comes ready. */

/** Which presses and deletions there is someone to tell of. */
export interface NativeListActions {
  productPress: boolean;
  productItemPress: boolean;
  productDelete: boolean;
  returnChange: boolean;
  colorPress: boolean;
  colorDelete: boolean;
  /**
   * Grants folding of a colour's sizes; it shapes the colour row's toggle and is never sent back
   * as an action.
   */
  colorToggle: boolean;
  skuPress: boolean;
  skuDelete: boolean;
  preview: boolean;
}

type NativeActionName = Exclude<keyof NativeListActions, 'colorToggle'>;

/** The view hands both back when it happens. */
export interface NativeListAction {
  key: string;
  action: NativeActionName;
}

export interface NativeListLine {
  key: string;
  size: string;
  price: string;
  discount: string;
  quantity: string;
  /**
   * Set for lines split by carton, where quantity ends in a multiplication sign and this text
   * follows it.
   */
  capability?: string;
  amount: string;
  mantissa: boolean;
  compare?: string;
  press?: NativeListAction;
  delete?: NativeListAction;
}

export interface NativeListRow {
  key: string;
  type: 'section' | 'product' | 'color' | 'size' | 'carton' | 'quantity' | 'productFooter';
  groupKey?: string;
  sectionKey?: string;
  colorKey?: string;
  quantitySection?: boolean;
  supplierSection?: boolean;
  title?: string;
  isPromotion?: boolean;
  warehouse?: string;
  quantity?: string;
  amount?: string;
  returnAvailability?: ReturnAvailability;
  returnChange?: NativeListAction;
  image?: string;
  isReturn?: boolean;
  preview?: NativeListAction;
  withSizes?: boolean;
  fullWidthDivider?: boolean;
  press?: NativeListAction;
  /**
   * What a press folds when the row has no press action of its own.
   */
  toggle?: 'product' | 'color';
  delete?: NativeListAction;
  contentHeight?: number;
  /**
   * Empty for section and product rows, which carry their texts in the fields above.
   */
  lines: readonly NativeListLine[];
}

/** What the key of an action stands for. */
export type NativeListTarget =
  | { type: 'product'; group: OrderSelectedProductGroup }
  | { type: 'color'; group: OrderSelectedProductGroup; color: OrderSelectedProductColor }
  | { type: 'sku'; line: OrderSelectedProductLine }
  | { type: 'image'; url: string };

export interface NativeProductsSnapshot {
  rows: readonly NativeListRow[];
  targets: ReadonlyMap<string, NativeListTarget>;
}

interface MadeGroup {
  group: OrderSelectedProductGroup;
  sectionKey: string | undefined;
  rows: readonly NativeListRow[];
  /**
   * Kept beside the rows because the target map is filled anew for each snapshot, even from groups
   * that are reused.
   */
  targets: readonly (readonly [string, NativeListTarget])[];
}

/** What was made for a snapshot, for the next one. */
interface Made {
  /** All that rows depend on besides their group. */
  signature: string;
  /**
   * By the model's group key, and started empty for each snapshot, so groups that have gone are
   * let go.
   */
  groups: Map<string, MadeGroup>;
  /**
   * The three weak maps pass from one snapshot to the next while the signature holds; their
   * entries vanish with the model objects they hang on.
   */
  lines: WeakMap<OrderSelectedProductLine, NativeListLine>;
  colors: WeakMap<OrderSelectedProductColor, NativeListRow>;
  /**
   * Keyed by the made line, not the model's, so a size row can be found again just when lineOf
   * returned its earlier line.
   */
  sizes: WeakMap<NativeListLine, NativeListRow>;
}

/**
 * Held outside the snapshot, so callers see rows and targets alone, and the caches are freed along
 * with it. A copy of a snapshot isn't found here and leads to a full rebuild.
 */
const madeFor = new WeakMap<NativeProductsSnapshot, Made>();

interface Build {
  model: OrderSelectedProductsModel;
  actions: NativeListActions;
  made: Made;
}

/**
 * JSON keeps the parts of a key apart whatever characters they contain: group A gives
 * ["product","A"], which can't equal a colour or line key.
 */
export function nativeProductKey(groupKey: string): string {
  return JSON.stringify(['product', groupKey]);
}

/** Rows of groups, colours and lines that didn't change are those of the previous snapshot. */
export function buildNativeProductsSnapshot(
  model: OrderSelectedProductsModel,
  actions: NativeListActions,
  previousSnapshot?: NativeProductsSnapshot | null,
): NativeProductsSnapshot {
  const { layout, orderType, permission, showMoney, sectionSummaries } = model;
  // Anything outside the group that a cached row reads must be listed here, or rows would go
  // stale. The image base address counts because rows hold resolved picture addresses. Section
  // summaries needn't be listed, as section rows are made afresh on each build.
  const signature = JSON.stringify([
    layout,
    orderType,
    permission,
    showMoney,
    actions,
    resolveProductImageBaseUrl(),
  ]);
  const old = previousSnapshot ? madeFor.get(previousSnapshot) : undefined;
  // One difference in the signature discards all earlier rows, not just the affected ones.
  const reused = old?.signature === signature ? old : undefined;
  const made: Made = {
    signature,
    groups: new Map(),
    lines: reused?.lines ?? new WeakMap(),
    colors: reused?.colors ?? new WeakMap(),
    sizes: reused?.sizes ?? new WeakMap(),
  };
  const build: Build = { model, actions, made };
  const rows: NativeListRow[] = [];
  const targets = new Map<string, NativeListTarget>();
  // A group is taken over whole if both its object and its section are unchanged. Otherwise
  // makeGroup runs, and may still reuse single colours, lines and sizes.
  const addGroup = (group: OrderSelectedProductGroup, sectionKey: string | undefined) => {
    const former = reused?.groups.get(group.key);
    const isSame = former?.group === group && former.sectionKey === sectionKey;
    const own = isSame ? former : makeGroup(build, group, sectionKey);
    made.groups.set(group.key, own);
    for (const row of own.rows) rows.push(row);
    for (const [key, target] of own.targets) targets.set(key, target);
  };

  if (layout === 'quantity') {
    for (const section of quantityOnlySections(model)) {
      const row = quantitySectionRow(model, section);
      rows.push(row);
      for (const group of section.groups) addGroup(group, row.key);
    }
  } else {
    for (const group of model.groups) {
      const { sectionSummaryKey } = group;
      // A header needs both a group that starts a section and a summary for it; without the
      // summary the groups follow with no header.
      const summary = group.startsSection && sectionSummaries?.[sectionSummaryKey ?? ''];
      if (summary) {
        rows.push({
          key: JSON.stringify(['section', summary.key]),
          type: 'section',
          sectionKey: summary.key,
          title: summary.headerText,
          quantity: summary.totalQuantityText,
          amount: showMoney ? summary.totalAmountText : '',
          lines: [],
        });
      }
      addGroup(group, sectionSummaryKey);
    }
  }
  const snapshot = { rows, targets };
  // Registered before it is returned, so that passing this snapshot to the next build finds its
  // rows.
  madeFor.set(snapshot, made);
  return snapshot;
}

function quantitySectionRow(
  { orderType, permission, showMoney, sectionSummaries }: OrderSelectedProductsModel,
  section: ReturnType<typeof quantityOnlySections>[number],
): NativeListRow {
  const key = JSON.stringify(['section', section.key]);
  const summary = sectionSummaries?.[section.sectionSummaryKey ?? ''];
  // The supplier heading is for stock-in orders. Where it is missing or empty, the title falls
  // back to the warehouse name if there are several storages, and else to an empty text.
  const supplier = orderType === 'stock-in-order' ? summary?.headerText : '';
  // The summary's text wins, even an empty one; the total is worked out from the section when that
  // text is null or undefined, with a moneyLength of 2 by default. As a function, it costs nothing
  // while money is hidden.
  const amount = () =>
    summary?.totalAmountText ?? sectionTotalText(section, 'amount', permission.moneyLength ?? 2);
  return {
    key,
    type: 'section',
    sectionKey: key,
    quantitySection: true,
    supplierSection: Boolean(supplier),
    title: supplier || (permission.multiStorage ? section.warehouseName : ''),
    quantity: summary?.totalQuantityText ?? sectionTotalText(section, 'quantity', 0),
    amount: showMoney ? amount() : '',
    lines: [],
  };
}

function makeGroup(
  build: Build,
  group: OrderSelectedProductGroup,
  sectionKey: string | undefined,
): MadeGroup {
  const { layout } = build.model;
  const key = nativeProductKey(group.key);
  // Grows as a side effect of pictureOf and linesOf below, so both must run for each row whose
  // picture or lines can be acted on.
  const targets: [string, NativeListTarget][] = [[key, { type: 'product', group }]];
  const place = { groupKey: key, sectionKey };
  /** The picture of the row with this key, which a press enlarges. */
  const pictureOf = (rowKey: string, color: OrderSelectedProductColor | undefined) => {
    const image = resolveProductImageFileUrl(color?.picUrl, { size: 'medium' });
    const imageKey = JSON.stringify(['image', rowKey]);
    // Registered even when the address is empty, so that a press can still be answered with the
    // placeholder.
    targets.push([imageKey, { type: 'image', url: image }]);
    return {
      image,
      isReturn: color?.isReturn ?? false,
      preview: actionOf(build, 'preview', imageKey),
    };
  };
  const linesOf = (color: OrderSelectedProductColor) =>
    color.lines.map(line => {
      // The line may come from the cache, but its target has to be added each time, since this
      // list is new.
      const own = lineOf(build, group.key, line);
      targets.push([own.key, { type: 'sku', line }]);
      return own;
    });
  // One promoted colour is enough to mark the whole product.
  const isPromotion = group.colors.some(color => color.isPromotion);
  const whole = {
    returnAvailability: group.returnAvailability,
    returnChange: actionOf(build, 'returnChange', key),
    press: actionOf(build, 'productPress', key),
    delete: actionOf(build, 'productDelete', key),
  };

  if (layout === 'quantity') {
    // The product is a single row here, with the lines of all its colours inside. Lines are copied
    // before their press, deletion and mantissa are overridden, because the originals sit in the
    // cache.
    const row: NativeListRow = {
      key,
      type: 'quantity',
      sectionKey,
      groupKey: key,
      title: group.productNo,
      ...pictureOf(key, group.colors[0]),
      isPromotion,
      ...whole,
      fullWidthDivider: true,
      lines: group.colors
        .flatMap(linesOf)
        .map(line => ({ ...line, mantissa: false, press: whole.press, delete: undefined })),
    };
    return { group, sectionKey, rows: [row], targets };
  }

  const rows: NativeListRow[] = [productRow(build, group, place, whole, isPromotion)];
  if (layout === 'carton') {
    // With a listener for item presses, each line reports the product; without one, the lines keep
    // their own sku press.
    const press = actionOf(build, 'productItemPress', key);
    rows.push({
      key: JSON.stringify(['carton', group.key]),
      type: 'carton',
      isPromotion,
      ...place,
      ...pictureOf(key, group.colors[0]),
      fullWidthDivider: true,
      lines: group.colors.flatMap(linesOf).map(line => (press ? { ...line, press } : line)),
    });
    return { group, sectionKey, rows, targets };
  }
  // A group without colours ends up as its product row alone.
  for (const [at, color] of group.colors.entries()) {
    const colorKey = JSON.stringify(['color', group.key, color.renderKey]);
    // Points at the current group, even if the colour's row below is an earlier one made under a
    // former group object.
    targets.push([colorKey, { type: 'color', group, color }]);
    // Lines and picture are made before the reuse check, not inside its callback: they register
    // targets, which would be lost whenever the row is reused.
    const lines = linesOf(color);
    const picture = pictureOf(colorKey, color);
    const endsGroup = at === group.colors.length - 1;
    // A colour object that hasn't changed may still have moved, for example from last to second
    // last, and then its divider differs. These fields are what reuse compares.
    const wanted = { ...place, colorKey, fullWidthDivider: endsGroup };
    rows.push(
      reuse(build.made.colors, color, wanted, () =>
        colorRow(build, color, { ...place, colorKey }, picture, endsGroup, lines),
      ),
    );
    if (layoutHasSizeRows(layout)) {
      for (const [nth, line] of lines.entries()) {
        // The full divider closes the product. With two colours of 3 and 2 sizes, it goes to the
        // size row with at 1 and nth 1, while the last size of the first colour doesn't get it.
        const ends = { ...place, colorKey, fullWidthDivider: endsGroup && nth === lines.length - 1 };
        rows.push(reuse(build.made.sizes, line, ends, () => sizeRow(line, ends)));
      }
    }
  }
  return { group, sectionKey, rows, targets };
}

type Place = Pick<NativeListRow, 'groupKey' | 'sectionKey' | 'colorKey'>;

function productRow(
  { model }: Build,
  group: OrderSelectedProductGroup,
  place: Place,
  whole: Pick<NativeListRow, 'returnAvailability' | 'returnChange' | 'press' | 'delete'>,
  isPromotion: boolean,
): NativeListRow {
  // The promotion mark stands here in the quantityColorSize layout and on the colour rows in the
  // others that have them. Folding is offered just when nobody listens for product presses.
  return {
    key: nativeProductKey(group.key),
    type: 'product',
    ...place,
    title: group.productNo,
    isPromotion: isPromotion && model.layout === 'quantityColorSize',
    warehouse: model.permission.multiStorage ? group.warehouseName : undefined,
    quantity: group.totalQuantityText,
    amount: model.showMoney ? group.totalAmountText : '',
    ...whole,
    toggle: whole.press ? undefined : 'product',
    lines: [],
  };
}

function colorRow(
  build: Build,
  color: OrderSelectedProductColor,
  place: Place & { colorKey: string },
  picture: Pick<NativeListRow, 'image' | 'isReturn' | 'preview'>,
  endsGroup: boolean,
  lines: readonly NativeListLine[],
): NativeListRow {
  const { model, actions } = build;
  const { colorKey } = place;
  const withSizes = layoutHasSizeRows(model.layout);
  // Set when the colour has exactly one line, undefined for none or several.
  const [only] = lines.length === 1 ? lines : [];
  // With size rows below, this row shows the colour's totals and deletes the colour. Without them
  // it shows the lines themselves: a single line hands its deletion to the row, while several keep
  // their own and the row has none. Folding needs size rows, colorToggle and no listener for
  // colour presses.
  return {
    key: colorKey,
    type: 'color',
    ...place,
    title: color.colorName,
    isPromotion: color.isPromotion && model.layout !== 'quantityColorSize',
    ...picture,
    withSizes,
    fullWidthDivider: endsGroup,
    press: actionOf(build, 'colorPress', colorKey),
    toggle: withSizes && !actions.colorPress && actions.colorToggle ? 'color' : undefined,
    delete: withSizes ? actionOf(build, 'colorDelete', colorKey) : only?.delete,
    lines: withSizes
      ? [summaryLine(model, color, colorKey)]
      : // The row itself is swiped.
        only
        ? [{ ...only, delete: undefined }]
        : lines,
  };
}

/** The colour's totals, over the rows of its sizes. */
function summaryLine(
  { permission, showMoney }: OrderSelectedProductsModel,
  color: OrderSelectedProductColor,
  key: string,
): NativeListLine {
  // Price and discount come from the first size; an empty text there, or a colour without lines,
  // falls back to the colour's own text.
  const [first] = color.lines;
  return {
    key,
    size: '',
    price: permission.price ? first?.priceText || color.priceText : '',
    discount: permission.discount ? first?.discountText || color.discountText : '',
    quantity: color.totalQuantityText,
    amount: showMoney ? color.totalAmountText : '',
    mantissa: false,
    compare: permission.showComparePrice && color.showComparePrice ? color.compareResult : undefined,
  };
}

function sizeRow(line: NativeListLine, place: Place & { fullWidthDivider: boolean }): NativeListRow {
  // The row takes the key of its line and repeats the line's press and deletion, so acting on
  // either reaches the same sku target.
  const { fullWidthDivider, ...keys } = place;
  return {
    key: line.key,
    type: 'size',
    ...keys,
    press: line.press,
    delete: line.delete,
    fullWidthDivider,
    lines: [line],
  };
}

function lineOf(build: Build, groupKey: string, line: OrderSelectedProductLine): NativeListLine {
  const { permission, showMoney } = build.model;
  // The group is part of the key, so equal renderKeys in two products stay apart, and a line that
  // moves to another group is made anew.
  const key = JSON.stringify(['sku', groupKey, line.renderKey]);
  // A split line with quantityText 3 shows "3 × " followed by its capability; any other line shows
  // displayQuantityText and no capability. Hidden prices, discounts and amounts become empty
  // texts, whereas a hidden comparison is left undefined.
  return reuse(build.made.lines, line, { key }, () => ({
    key,
    size: line.sizeName,
    price: permission.price ? line.priceText : '',
    discount: permission.discount ? line.discountText : '',
    quantity: line.isCartonSplit ? `${line.quantityText} × ` : line.displayQuantityText,
    capability: line.isCartonSplit ? line.capabilityText : undefined,
    amount: showMoney ? line.amountText : '',
    mantissa: line.showMantissa,
    compare: permission.showComparePrice && line.showComparePrice ? line.compareResult : undefined,
    press: actionOf(build, 'skuPress', key),
    delete: actionOf(build, 'skuDelete', key),
  }));
}

/**
 * Undefined when nobody listens, which leaves the row or line without that action.
 */
function actionOf({ actions }: Build, action: NativeActionName, key: string): NativeListAction | undefined {
  return actions[action] ? { key, action } : undefined;
}

/** What was made of this very part before, if it still stands in the same place. */
function reuse<Part extends object, Row extends object>(
  made: WeakMap<Part, Row>,
  part: Part,
  place: Partial<Row>,
  make: () => Row,
): Row {
  // Every field in place must match exactly, an undefined one included. Other fields aren't
  // compared, so they must follow from the part itself or from the signature.
  const former = made.get(part);
  if (former && Object.entries(place).every(([name, value]) => former[name as keyof Row] === value)) {
    return former;
  }
  const row = make();
  // Replaces the former row: one part remembers just its latest place.
  made.set(part, row);
  return row;
}
