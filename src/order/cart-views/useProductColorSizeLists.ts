import { useEffect, useRef, useState } from 'react';
import { useAppNativeChannel } from '#/bridge/appChannels';
import {
  type ColorSizeGroup,
  queryColorSizeGroups,
  queryColorSizeOptions,
  queryProductBoundColorSizeIds,
  queryStockedColorSizeIds,
} from '#/products/colorSizeQueries';
import type { ColorSizeKind, ColorSizeOption } from '#/products/productTypes';
import { showFailure } from './showFailure';

export type OptionIds = Record<ColorSizeKind, readonly string[]>;

interface OptionList {
  items: readonly ColorSizeOption[];
  groups: readonly ColorSizeGroup[];
}

/** Known together or not at all: what isn't ticked is taken from the product. */
export interface ProductOptionIds {
  bound: OptionIds;
  /** In stock, in whichever warehouse: they stay with the product. */
  stocked: OptionIds;
}

const emptyList: OptionList = { items: [], groups: [] };

/** The colours and sizes to choose from for a product: those in use, and deleted ones that it still has. */
export function useProductColorSizeLists(productId: string, isOpen: boolean) {
  const { executeSql } = useAppNativeChannel();
  const [productIds, setProductIds] = useState<ProductOptionIds>();
  const [lists, setLists] = useState<Record<ColorSizeKind, OptionList>>({
    color: emptyList,
    size: emptyList,
  });
  const [loadingKinds, setLoadingKinds] = useState<readonly ColorSizeKind[]>([]);
  /** What has been asked for. A failed request is forgotten, so that the next one tries again. */
  const requests = useRef<
    { productIds?: Promise<ProductOptionIds> } & Partial<Record<ColorSizeKind, Promise<void>>>
  >({});
  const isWatched = useRef(false);
  useEffect(() => {
    isWatched.current = isOpen;
    return () => {
      isWatched.current = false;
    };
  }, [isOpen]);

  function change(kind: ColorSizeKind, next: (list: OptionList) => OptionList) {
    setLists(shown => ({ ...shown, [kind]: next(shown[kind]) }));
  }

  async function readProductIds(): Promise<ProductOptionIds> {
    const [color, size, stocked] = await Promise.all([
      queryProductBoundColorSizeIds(executeSql, productId, 'color'),
      queryProductBoundColorSizeIds(executeSql, productId, 'size'),
      queryStockedColorSizeIds(executeSql, productId),
    ]);
    const ids = { bound: { color, size }, stocked };
    setProductIds(ids);
    return ids;
  }

  function knownProductIds(): Promise<ProductOptionIds> {
    const known =
      requests.current.productIds ??
      readProductIds().catch(error => {
        requests.current.productIds = undefined;
        throw error;
      });
    requests.current.productIds = known;
    return known;
  }

  /** Groups that no option is in yet are known to the caller alone, and come first in its order. */
  async function reload(kind: ColorSizeKind, extraGroups: readonly { name: string }[] = []) {
    const ids = await knownProductIds();
    const bound = ids.bound[kind];
    const valid = { includeInvalidBoundOnly: true, boundIds: bound };
    const [{ items }, groups] = await Promise.all([
      queryColorSizeOptions(executeSql, {
        kind,
        ...valid,
        includeInvalid: true,
        buildIndex: false,
        selectedIds: bound,
        lockedIds: ids.stocked[kind],
      }),
      queryColorSizeGroups(executeSql, kind, '', valid),
    ]);
    change(kind, () => ({ items, groups: mergedGroups(extraGroups, groups) }));
  }

  /** Once for each kind. */
  async function load(kind: ColorSizeKind) {
    if (requests.current[kind]) return;
    setLoadingKinds(loading => [...loading, kind]);
    const request = reload(kind);
    requests.current[kind] = request;
    await request.catch(error => {
      requests.current[kind] = undefined;
      if (isWatched.current) showFailure(error);
    });
    setLoadingKinds(loading => loading.filter(other => other !== kind));
  }

  return { productIds, lists, loadingKinds, load, reload, change };
}

function mergedGroups(
  extra: readonly { name: string }[],
  queried: readonly ColorSizeGroup[],
): ColorSizeGroup[] {
  const groups = new Map<string, ColorSizeGroup>();
  for (const group of [...extra, ...queried]) {
    const name = group.name.trim();
    const key = name.toLowerCase();
    if (name !== '' && !groups.has(key)) groups.set(key, { selected: false, ...group, name });
  }
  return [...groups.values()];
}
