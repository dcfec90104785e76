/*
 * Flattens the model of selected products into the rows that a list draws. The layout decides the
 * path: the quantity layout goes through its own sections, and the others go group by group
 * through a heading and a body that folding can shorten. The rows of a group are remembered by the
 * group object, so a model that keeps its unchanged groups also keeps their rows. The remaining
 * functions look up places in the finished rows.
 */
import { trimmedText } from '#/utils/textOf';
import { type QuantityOnlySection, quantityOnlySections } from './quantityOnlySections';
import {
  layoutHasSizeRows,
  type OrderSelectedProductColor,
  type OrderSelectedProductGroup,
  type OrderSelectedProductLine,
  type OrderSelectedProductSectionSummary,
  type OrderSelectedProductsModel,
  type SelectedProductsLayout,
} from './selectedProductsModel';

type Group = OrderSelectedProductGroup;

/** One row of the list. Lists keep and recycle their views by `key` and `type`. */
export type SelectedListItem = { key: string } & (
  | { type: 'sectionHeader'; summary: OrderSelectedProductSectionSummary }
  | { type: 'productHeader'; group: Group; collapsed: boolean }
  | { type: 'carton'; group: Group }
  | {
      /**
       * The layout alone decides between the two: a colour whose sizes are folded away is still
       * `colorWithSizes`.
       */
      type: 'color' | 'colorWithSizes';
      group: Group;
      color: OrderSelectedProductColor;
      sizesExpanded: boolean;
      /**
       * Marks the last row of the product's body. With two unfolded colours of two and three sizes
       * it is the third size of the second colour; once that colour is folded, it is the colour's
       * own row.
       */
      endsProduct: boolean;
    }
  | { type: 'size'; line: OrderSelectedProductLine; endsProduct: boolean }
  | { type: 'quantityHeader'; section: QuantityOnlySection; summary?: OrderSelectedProductSectionSummary }
  | { type: 'quantityProduct'; group: Group }
  | { type: 'productFooter'; group: Group }
);

/** Keys of groups and render keys of colours whose rows are hidden. */
export type FoldedKeys = ReadonlySet<string>;

export function selectedListItems(
  model: OrderSelectedProductsModel,
  folded: FoldedKeys,
  hasFooters: boolean,
): SelectedListItem[] {
  // Footers are added outside the remembered rows, so a change of `hasFooters` needs no new
  // product rows.
  const footerOf = (group: Group): SelectedListItem[] =>
    hasFooters ? [{ key: `product-footer:${group.key}`, type: 'productFooter', group }] : [];
  // Folding has no effect in this layout, since `folded` isn't read here.
  if (model.layout === 'quantity') {
    return quantityOnlySections(model).flatMap(section => [
      {
        key: `quantity-header:${section.key}`,
        type: 'quantityHeader' as const,
        section,
        summary: model.sectionSummaries?.[section.sectionSummaryKey ?? ''],
      },
      ...section.groups.flatMap(group => [
        { key: `quantity-product:${group.key}`, type: 'quantityProduct' as const, group },
        ...footerOf(group),
      ]),
    ]);
  }
  return model.groups.flatMap(group => {
    // Only the group that starts a section can bring its heading, and it brings none when the
    // model has no summary for it.
    const summary = group.startsSection && model.sectionSummaries?.[group.sectionSummaryKey ?? ''];
    return [
      ...(summary ? [{ key: `section-header:${summary.key}`, type: 'sectionHeader' as const, summary }] : []),
      ...productItems(group, model.layout, folded),
      ...footerOf(group),
    ];
  });
}

/** The places of the headings that stay at the top while their products are read. */
export function stickyItems(items: readonly SelectedListItem[]): number[] {
  return items.flatMap(({ type }, at) => (type === 'productHeader' || type === 'quantityHeader' ? [at] : []));
}

/** The items last made of each group: rows that didn't change are the same objects. */
const madeItems = new WeakMap<Group, { state: string; items: SelectedListItem[] }>();

function productItems(group: Group, layout: SelectedProductsLayout, folded: FoldedKeys): SelectedListItem[] {
  const collapsed = folded.has(group.key);
  // All that shapes the rows besides the group itself. In the carton layout, an open group with
  // the first of two colours folded gives "carton,false,true,false". Anything new that the rows
  // depend on must be added here, or stale rows come back.
  const state = [layout, collapsed, ...group.colors.map(color => folded.has(color.renderKey))].join();
  const made = madeItems.get(group);
  if (made?.state === state) return made.items;
  const items: SelectedListItem[] = [
    { key: `product-header:${group.key}`, type: 'productHeader', group, collapsed },
    ...(collapsed ? [] : bodyItems(group, layout, folded)),
  ];
  // Replaces the former entry, so folding and unfolding again makes new row objects.
  madeItems.set(group, { state, items });
  return items;
}

function bodyItems(group: Group, layout: SelectedProductsLayout, folded: FoldedKeys): SelectedListItem[] {
  if (layout === 'carton') return [{ key: `carton:${group.key}`, type: 'carton', group }];
  const hasSizes = layoutHasSizeRows(layout);
  return group.colors.flatMap((color, at): SelectedListItem[] => {
    const isLast = at === group.colors.length - 1;
    const sizesExpanded = !folded.has(color.renderKey);
    // A folded colour and a layout without sizes both give no lines, and then the colour row
    // itself may end the product.
    const lines = hasSizes && sizesExpanded ? color.lines : [];
    return [
      {
        key: `color:${color.renderKey}`,
        type: hasSizes ? 'colorWithSizes' : 'color',
        group,
        color,
        sizesExpanded,
        endsProduct: isLast && lines.length === 0,
      },
      ...lines.map((line, nth) => ({
        key: `size:${line.renderKey}`,
        type: 'size' as const,
        line,
        endsProduct: isLast && nth === lines.length - 1,
      })),
    ];
  });
}

/** The heading of the product that a list shall begin with; -1 when no line is of that product. */
export function indexOfProduct(items: readonly SelectedListItem[], productId: string): number {
  // A collapsed product is found too, because its heading stays in the list.
  return items.findIndex(
    item =>
      (item.type === 'productHeader' || item.type === 'quantityProduct') &&
      holdsProduct(item.group, productId),
  );
}

export function holdsProduct({ sourceItems }: Group, productId: string): boolean {
  // The second id is read only when the first is null or undefined; an empty first id doesn't lead
  // to it. The line's id is trimmed but the wanted one isn't, so callers must pass it without
  // spaces.
  return sourceItems.some(line => trimmedText(line.productId ?? line.orderProductId) === productId);
}
