/*
 * Prices a product list in an effect and decides during render how far the last outcome still fits
 * the present list and rules. Each outcome is stored with the list and the rules key it was made
 * for, so an outdated one is recognised without being cleared. A weak map beside the state holds
 * prices by item object, which lets a longer list reuse those already found.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { failureText } from '#/network/answers';
import type { ProductListItem } from './productTypes';
import { type PricedItems, priceItems, type SelectionPriceRules } from './selectionPrices';

export interface SalesProductSelectionPriceOptions extends SelectionPriceRules {
  /** A new list is priced anew; items that stay the same objects keep their prices. */
  items: ProductListItem[];
  enabled: boolean;
}

export interface SalesProductSelectionPrices {
  items: ProductListItem[];
  loading: boolean;
  /** Further items are being priced; the earlier ones stay. */
  loadingMore?: boolean;
  error?: string;
}

/**
 * One finished run: either priced or error is set, never both.
 */
interface Result {
  source: ProductListItem[];
  rulesKey: string;
  priced?: ProductListItem[];
  error?: string;
}

/** The listed products at the prices that the order's customer pays. */
export function useSalesProductSelectionPrices({
  items,
  enabled,
  ...rules
}: SalesProductSelectionPriceOptions): SalesProductSelectionPrices {
  const { executeSql } = useAppNativeChannel();
  const { standardCurrency, multiClient, clientId, clientTypeId, priceLength } = rules;
  // The rest object is new on every render, so the rules are compared by value through this
  // string.
  const rulesKey = JSON.stringify([standardCurrency, multiClient, clientId, clientTypeId, priceLength]);
  const cache = useRef<{ rulesKey: string; priced: PricedItems } | null>(null);
  const [result, setResult] = useState<Result | null>(null);
  const isNeeded = enabled && items.length > 0;

  // Reads the current items and rules without making them dependencies of the effect, which names
  // its own triggers.
  const price = useEffectEvent((isWanted: () => boolean) => {
    // New rules start a new map. A run still under way keeps writing to its own old map and can't
    // mix its prices into the new one.
    const held = cache.current?.rulesKey === rulesKey ? cache.current : { rulesKey, priced: new WeakMap() };
    cache.current = held;
    priceItems(executeSql, items, rules, held.priced, isWanted).then(
      () => {
        const priced = items.map(item => held.priced.get(item) ?? item);
        // A run overtaken by a newer list or by unmounting must not replace the newer state.
        if (isWanted()) setResult({ source: items, rulesKey, priced });
      },
      error => {
        const message = failureText(error, t('data_acquisition_failed_please_check_the_network'));
        if (isWanted()) setResult({ source: items, rulesKey, error: message });
      },
    );
  });

  useEffect(() => {
    if (!isNeeded) {
      cache.current = null;
      return undefined;
    }
    let isWanted = true;
    price(() => isWanted);
    return () => {
      isWanted = false;
    };
  }, [isNeeded, items, rulesKey]);

  if (!isNeeded) return { items, loading: false };
  // Also true before the first outcome, when result is null, so the lines below can rely on a
  // result.
  if (result?.rulesKey !== rulesKey) return { items: nothing, loading: true };
  const { source, priced, error } = result;
  if (source === items) return { items: priced ?? nothing, loading: false, ...(error && { error }) };
  // The old list must be the start of the new one, object for object: [a, b] continues into [a, b,
  // c], but not into [b, a, c].
  const isContinued = source.length <= items.length && source.every((item, at) => item === items[at]);
  return priced && isContinued
    ? { items: priced, loading: false, loadingMore: true }
    : { items: nothing, loading: true };
}

const nothing: ProductListItem[] = [];
