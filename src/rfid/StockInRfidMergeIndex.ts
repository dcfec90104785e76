import { isUsableCurrencyId } from '#/order/lines/currencies';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import type { OrderItemChangeSet } from '#/order/lines/orderItemChanges';
import { firstTextValue } from '#/order/lines/orderTexts';
import { trimmedText } from '#/utils/textOf';
import { type EpcEntry, EpcIndex } from './epcIndex';
import type { RfidMergeTag } from './ResolvedRfidTag';
import type { RfidPriceMap } from './rfidPriceMap';
import { rfidLocalSkuPriceKey } from './rfidSkuKeys';

/**
 * The lines of one stock-in order by goods and tags, so that each batch touches only the lines that it concerns.
 * It lives as long as the order's page.
 */
export class StockInRfidMergeIndex {
  items: readonly OrderItem[] = [];
  /** Of lines that name none. */
  private supplierId = '';
  /** Positions by goods, price and discount: such lines become one. */
  private groups = new Map<string, Set<number>>();
  private epcs = new EpcIndex();
  private lineKeys = new Map<string, number>();
  private duplicateLineKeys = 0;
  /** Of each supplier a line that names the currency. */
  private currencySources = new Map<string, OrderItem>();
  private missingCurrencyPositions = new Set<number>();
  /** Never begins again: an id that was given out once stays taken. */
  private nextLineId = 0;

  sync(items: readonly OrderItem[], supplierId: string | undefined): void {
    const supplier = trimmedText(supplierId);
    if (items === this.items && supplier === this.supplierId) return;
    this.supplierId = supplier;
    this.rebuild(items);
  }

  groupKey({ supplierId, productId, colorId, sizeId, price, discount }: OrderItem): string {
    const supplier = firstTextValue(supplierId, this.supplierId);
    return rfidLocalSkuPriceKey(supplier, productId, colorId, sizeId, price, discount ?? 0);
  }

  /** Also by the beginning of the stored code, or by a longer one. */
  findEpc(epc: string, deductibleOnly = false): (EpcEntry & { item: OrderItem }) | undefined {
    const entry = this.epcs.find(epc, deductibleOnly);
    const item = entry && this.items[entry.position];
    return item && { ...entry, item };
  }

  /** Of every line that the tags may change. */
  affectedPositions(tags: readonly RfidMergeTag[], prices: RfidPriceMap): number[] {
    const positions = new Set<number>();
    for (const tag of tags) {
      const key = tag.quantityDelta === -1 ? this.holdingGroup(tag) : this.groupOfTag(tag, prices);
      for (const position of this.groups.get(key ?? '') ?? []) positions.add(position);
    }
    return [...positions].sort((a, b) => a - b);
  }

  private holdingGroup({ epc }: RfidMergeTag): string | undefined {
    const holder = this.findEpc(epc, true);
    return holder && this.groupKey(holder.item);
  }

  private groupOfTag({ epc, skuIds, supplierId }: RfidMergeTag, prices: RfidPriceMap): string {
    const known = prices.get(normalizedEpc(epc));
    return rfidLocalSkuPriceKey(
      firstTextValue(known?.supplierId, supplierId, this.supplierId),
      skuIds.product_id,
      skuIds.color_id,
      skuIds.size_id,
      known?.salePrice,
      known?.discount ?? 0,
    );
  }

  /** Lines that lack their supplier's currency. */
  pendingCurrencies(except: readonly number[]): Map<number, OrderItem> {
    const excepted = new Set(except);
    const pending = new Map<number, OrderItem>();
    for (const position of this.missingCurrencyPositions) {
      const item = this.items[position];
      if (item && !excepted.has(position)) pending.set(position, item);
    }
    return pending;
  }

  /** Lines that name the currencies of these lines' suppliers. */
  knownCurrencies(lines: readonly OrderItem[]): OrderItem[] {
    const sources = lines.map(({ supplierId }) => this.currencySources.get(trimmedText(supplierId)));
    return [...new Set(sources)].filter(source => source !== undefined);
  }

  /** Puts merged lines in the place of the first of their group; what is left of the affected ones goes. */
  apply(
    affected: readonly number[],
    merged: readonly OrderItem[],
    replacements: ReadonlyMap<number, OrderItem> = new Map(),
  ): OrderItemChangeSet {
    const before = this.items;
    const places = new Map<string, number>();
    for (const position of affected) {
      const line = before[position];
      const key = line && this.groupKey(line);
      if (key !== undefined && !places.has(key)) places.set(key, position);
    }
    const replaced = new Map(replacements);
    const removed = new Set(affected);
    const appended: OrderItem[] = [];
    const givenKeys = new Set<string>();
    for (const line of merged) {
      const place = places.get(this.groupKey(line));
      if (place === undefined) {
        const own = this.withFreeKey(line, givenKeys);
        givenKeys.add(orderItemKey(own));
        appended.push(own);
      } else {
        replaced.set(place, line);
        removed.delete(place);
      }
    }

    const changed: OrderItemChangeSet['changed'] = new Map();
    let structureChanged = removed.size > 0 || appended.length > 0 || this.duplicateLineKeys > 0;
    const renewed = [...replaced].filter(([position, line]) => before[position] !== line);
    for (const position of [...removed, ...renewed.map(([at]) => at)]) {
      const line = before[position];
      if (line) changed.set(orderItemKey(line), undefined);
    }
    for (const [position, line] of renewed) {
      const former = before[position];
      if (former && orderItemKey(former) !== orderItemKey(line)) structureChanged = true;
      changed.set(orderItemKey(line), line);
    }
    for (const line of appended) changed.set(orderItemKey(line), line);
    if (changed.size === 0) return { before, after: before, changed, structureChanged: false };

    const after = before.map((line, position) => replaced.get(position) ?? line);
    if (removed.size > 0) {
      this.rebuild([...after.filter((_, position) => !removed.has(position)), ...appended]);
    } else {
      after.push(...appended);
      this.follow(after, renewed, before.length);
    }
    return { before, after: this.items, changed, structureChanged };
  }

  private withFreeKey(line: OrderItem, givenKeys: ReadonlySet<string>): OrderItem {
    const isTaken = (key: string) => this.lineKeys.has(key) || givenKeys.has(key);
    const ownKey = orderItemKey(line);
    if (!isTaken(ownKey)) return line;
    let id: string;
    do {
      this.nextLineId += 1;
      id = JSON.stringify([ownKey, 'rfid', this.nextLineId]);
    } while (isTaken(id));
    return { ...line, id, lineKey: id };
  }

  private rebuild(items: readonly OrderItem[]): void {
    this.items = items;
    this.groups = new Map();
    this.epcs = new EpcIndex();
    this.lineKeys = new Map();
    this.duplicateLineKeys = 0;
    this.currencySources = new Map();
    this.missingCurrencyPositions = new Set();
    items.forEach((line, position) => {
      this.addLine(line, position);
    });
  }

  /** Without a removal all positions stay, and few tags change. */
  private follow(
    after: readonly OrderItem[],
    renewed: readonly [number, OrderItem][],
    appendedFrom: number,
  ): void {
    const before = this.items;
    for (const [position, line] of renewed) {
      const former = before[position];
      if (former) this.removeLine(former, position, line);
    }
    this.items = after;
    for (const [position, line] of renewed) this.addLine(line, position, before[position]);
    for (const [at, line] of after.slice(appendedFrom).entries()) this.addLine(line, appendedFrom + at);
  }

  private addLine(line: OrderItem, position: number, former?: OrderItem): void {
    const group = this.groupKey(line);
    const positions = this.groups.get(group);
    if (positions) positions.add(position);
    else this.groups.set(group, new Set([position]));

    const key = orderItemKey(line);
    const count = (this.lineKeys.get(key) ?? 0) + 1;
    this.lineKeys.set(key, count);
    if (count === 2) this.duplicateLineKeys += 1;

    for (const entry of entriesApartFrom(line, position, former)) this.epcs.add(entry);

    const supplier = trimmedText(line.supplierId);
    if (supplier === '') return;
    if (!hasCurrency(line)) this.missingCurrencyPositions.add(position);
    else if (!this.currencySources.has(supplier)) this.currencySources.set(supplier, line);
  }

  private removeLine(line: OrderItem, position: number, next: OrderItem): void {
    const group = this.groupKey(line);
    const positions = this.groups.get(group);
    positions?.delete(position);
    if (positions?.size === 0) this.groups.delete(group);

    const key = orderItemKey(line);
    const count = this.lineKeys.get(key) ?? 0;
    if (count === 2) this.duplicateLineKeys -= 1;
    if (count > 1) this.lineKeys.set(key, count - 1);
    else this.lineKeys.delete(key);

    for (const entry of entriesApartFrom(line, position, next)) this.epcs.remove(entry);

    this.missingCurrencyPositions.delete(position);
    const supplier = trimmedText(line.supplierId);
    if (this.currencySources.get(supplier) === line) this.currencySources.delete(supplier);
  }
}

/** The line's tags, but for those that the line in its place holds in the same way. */
function entriesApartFrom(line: OrderItem, position: number, other: OrderItem | undefined): EpcEntry[] {
  const deductible = isDeductible(line);
  const isAlike = other !== undefined && isDeductible(other) === deductible;
  return (line.epcTags ?? []).flatMap((tag, tagIndex) => {
    const epc = normalizedEpc(tag);
    const isShared = isAlike && normalizedEpc(other.epcTags?.[tagIndex]) === epc;
    return epc === '' || isShared ? [] : { epc, position, tagIndex, deductible };
  });
}

function isDeductible({ productId, colorId, sizeId }: OrderItem): boolean {
  return [productId, colorId, sizeId].every(id => trimmedText(id) !== '');
}

export function hasCurrency({ currencyId, currencyName, currencySymbol }: OrderItem): boolean {
  return [currencyId, currencyName, currencySymbol].every(isUsableCurrencyId);
}
