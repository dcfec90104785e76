import { normalizedEpc } from '#/order/lines/normalizedEpc';
import type { OrderItem } from '#/order/lines/OrderItem';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { firstTextValue } from '#/order/lines/orderTexts';
import { trimmedText } from '#/utils/textOf';
import { epcSet } from './orderEpcs';
import type { RfidMergeTag } from './ResolvedRfidTag';
import type { RfidPriceInfo, RfidPriceMap, Supplier, UpstreamGoods } from './rfidPriceMap';
import { joinedIds, rfidLocalSkuPriceKey, rfidSkuKey } from './rfidSkuKeys';

/** Which lines and tags become one line. */
export interface RfidGroupingRules {
  /** The supplier of lines and tags that name none. */
  supplierId?: string;
  supplierName?: string;
  /** Else negative lines leave the order. */
  allowNegativeQuantity?: boolean;
  /** Goods of different upstream ids stay apart. */
  preserveUpstreamOrderSku?: boolean;
  mergeByLocalSkuAndPrice?: boolean;
  /** Discounts are in percent then. */
  mergeByLocalSkuPriceAndDiscount?: boolean;
  /** Lines are never merged with one another. */
  preserveOrderItemIdentity?: boolean;
  /** With it: of a specification's lines the first takes the tags, else the last. */
  preferFirstSkuItem?: boolean;
  /** With it: only lines in the warehouse of those goods' first line take tags. */
  preferFirstWarehouse?: boolean;
}

/** What becomes one line. */
export interface RfidMergeGroup extends Supplier, UpstreamGoods {
  key: string;
  productId: string;
  colorId: string;
  sizeId: string;
  quantity: number;
  epcTags: Set<string>;
  price?: number;
  priceInfo?: RfidPriceInfo;
  /** The lines that it was made from. */
  lines: OrderItem[];
}

type Goods = Omit<RfidMergeGroup, 'key' | 'quantity' | 'epcTags' | 'priceInfo' | 'lines'>;

export interface RfidMergeGroups {
  /** In the order's order; those that tags begin come last. */
  groups: Map<string, RfidMergeGroup>;
  holders: Map<string, RfidMergeGroup>;
  /** Where lines keep their identity: by specification the one that takes the tags. */
  targets: Map<string, RfidMergeGroup>;
}

const upstreamFields = [
  'orderProductId',
  'orderProductNo',
  'orderColorId',
  'orderColorName',
  'orderSizeId',
  'orderSizeName',
] as const satisfies (keyof UpstreamGoods)[];

export function groupLines(items: readonly OrderItem[], rules: RfidGroupingRules): RfidMergeGroups {
  const book: RfidMergeGroups = { groups: new Map(), holders: new Map(), targets: new Map() };
  const warehouses = new Map<string, string | undefined>();
  for (const line of items) {
    if (trimmedText(line.productId) === '') continue;
    const goods: Goods = {
      supplierId: firstTextValue(line.supplierId, rules.supplierId),
      supplierName: firstTextValue(line.supplierName, rules.supplierName),
      productId: trimmedText(line.productId),
      colorId: trimmedText(line.colorId),
      sizeId: trimmedText(line.sizeId),
      ...upstreamGoods(rules, line),
      price: rules.preserveOrderItemIdentity || isGroupedByPrice(rules) ? line.price : undefined,
    };
    const skuKey = rfidGroupKey(goods, line.discount, rules);
    const key = rules.preserveOrderItemIdentity ? JSON.stringify([skuKey, line.id]) : skuKey;
    const group = takeGroup(book, key, goods);
    const quantity = Number(line.quantity) || 0;
    group.lines.push(line);
    addPieces(group, rules.allowNegativeQuantity ? quantity : Math.max(0, quantity));
    for (const epc of epcSet(line.epcTags ?? [])) {
      group.epcTags.add(epc);
      book.holders.set(epc, group);
    }

    // A piece that is sold doesn't make up for one that came back.
    if (!rules.preserveOrderItemIdentity || quantity < 0) continue;
    if (!warehouses.has(skuKey)) warehouses.set(skuKey, line.warehouseId);
    const isElsewhere = rules.preferFirstWarehouse && warehouses.get(skuKey) !== line.warehouseId;
    const isTaken = rules.preferFirstSkuItem && book.targets.has(skuKey);
    if (!isElsewhere && !isTaken) book.targets.set(skuKey, group);
  }
  return book;
}

/** Adds a piece for each tag that isn't among `current`, or takes off one that is. */
export function countTags(
  { groups, holders, targets }: RfidMergeGroups,
  tags: readonly RfidMergeTag[],
  current: Set<string>,
  prices: RfidPriceMap,
  rules: RfidGroupingRules,
): void {
  for (const tag of tags) {
    const epc = normalizedEpc(tag.epc);
    const isDeduction = tag.quantityDelta === -1;
    if (current.has(epc) !== isDeduction) continue;
    const known = prices.get(epc);
    const goods = goodsOfTag(tag, known, rules);
    const key = rfidGroupKey(goods, known?.discount, rules);
    if (isDeduction) {
      current.delete(epc);
      // Loaded lines of the same goods share their tags: the piece leaves one that still has any.
      const sharing = [...groups.values()].filter(({ epcTags }) => epcTags.delete(epc));
      const group =
        sharing.length > 0
          ? sharing.findLast(({ quantity }) => quantity > 0)
          : (targets.get(key) ?? groups.get(key));
      if (group && group.quantity > 0) addPieces(group, -Math.min(1, group.quantity));
      continue;
    }
    const isPriced = isGroupedByPrice(rules);
    const group =
      targets.get(key) ?? takeGroup({ groups }, key, { ...goods, price: isPriced ? goods.price : undefined });
    if (isPriced && group.lines.length === 0) group.priceInfo ??= known;
    group.supplierName ||= goods.supplierName;
    current.add(epc);
    group.epcTags.add(epc);
    holders.set(epc, group);
    addPieces(group, 1);
  }
}

function goodsOfTag(tag: RfidMergeTag, known: RfidPriceInfo | undefined, rules: RfidGroupingRules): Goods {
  return {
    supplierId: firstTextValue(known?.supplierId, tag.supplierId, rules.supplierId),
    supplierName: firstTextValue(known?.supplierName, tag.supplierName, rules.supplierName),
    productId: tag.skuIds.product_id,
    colorId: tag.skuIds.color_id,
    sizeId: tag.skuIds.size_id,
    ...upstreamGoods(rules, known, tag.orderIds),
    price: known?.salePrice,
  };
}

function upstreamGoods(
  rules: RfidGroupingRules,
  ...sources: (Partial<UpstreamGoods> | undefined)[]
): UpstreamGoods {
  return Object.fromEntries(
    upstreamFields.map(field => [
      field,
      rules.preserveUpstreamOrderSku ? firstTextValue(...sources.map(source => source?.[field])) : '',
    ]),
  ) as unknown as UpstreamGoods;
}

function isGroupedByPrice(rules: RfidGroupingRules): boolean {
  return Boolean(rules.mergeByLocalSkuAndPrice || rules.mergeByLocalSkuPriceAndDiscount);
}

function rfidGroupKey(goods: Goods, discount: number | undefined, rules: RfidGroupingRules): string {
  const { supplierId, productId, colorId, sizeId, orderProductId, orderColorId, orderSizeId } = goods;
  if (isGroupedByPrice(rules)) {
    const ownDiscount = rules.mergeByLocalSkuPriceAndDiscount ? (discount ?? 0) : undefined;
    return rfidLocalSkuPriceKey(supplierId, productId, colorId, sizeId, goods.price, ownDiscount);
  }
  const key = rfidSkuKey(productId, colorId, sizeId, supplierId);
  const isFromUpstream = [orderProductId, orderColorId, orderSizeId].some(id => id !== '');
  return isFromUpstream ? `${key}#${joinedIds(orderProductId, orderColorId, orderSizeId)}` : key;
}

function takeGroup({ groups }: Pick<RfidMergeGroups, 'groups'>, key: string, goods: Goods): RfidMergeGroup {
  const existing = groups.get(key);
  if (existing) return existing;
  const group: RfidMergeGroup = { ...goods, key, quantity: 0, epcTags: new Set(), lines: [] };
  groups.set(key, group);
  return group;
}

function addPieces(group: RfidMergeGroup, pieces: number): void {
  group.quantity = sumOrderQuantities([group.quantity, pieces]);
}
