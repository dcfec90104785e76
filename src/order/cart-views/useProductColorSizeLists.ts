import { useEffect, useRef, useState } from 'react';
import { useAppNativeChannel } from '#/bridge/appChannels';
import {
  type ColorSizeGroup,
  queryColorSizeGroups,
  queryColorSizeOptions,
  queryProductBoundColorSizeIds,
} from '#/products/colorSizeQueries';
import type { ColorSizeKind, ColorSizeOption } from '#/products/productTypes';
import { showFailure } from './showFailure';

export type OptionIds = Record<ColorSizeKind, readonly string[]>;

interface OptionList {
  items: readonly ColorSizeOption[];
  groups: readonly ColorSizeGroup[];
}

const kinds = ['color', 'size'] as const;
const noIds: OptionIds = { color: [], size: [] };
const emptyList: OptionList = { items: [], groups: [] };

/** The colours and sizes to choose from for a product: those in use, and deleted ones that it still has. */
export function useProductColorSizeLists(productId: string, lockedIds: OptionIds, isOpen: boolean) {
  const { executeSql } = useAppNativeChannel();
  const [boundIds, setBoundIds] = useState<OptionIds>(noIds);
  const [lists, setLists] = useState<Record<ColorSizeKind, OptionList>>({
    color: emptyList,
    size: emptyList,
  });
  const [loadingKinds, setLoadingKinds] = useState<readonly ColorSizeKind[]>([]);
  /** What has been asked for. A failed request is forgotten, so that the next one tries again. */
  const requests = useRef<{ boundIds?: Promise<OptionIds> } & Partial<Record<ColorSizeKind, Promise<void>>>>(
    {},
  );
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

  async function readBoundIds(): Promise<OptionIds> {
    const [color, size] = await Promise.all(
      kinds.map(kind => queryProductBoundColorSizeIds(executeSql, productId, kind)),
    );
    const ids = { color: color ?? [], size: size ?? [] };
    setBoundIds(ids);
    return ids;
  }

  function knownBoundIds(): Promise<OptionIds> {
    const known =
      requests.current.boundIds ??
      readBoundIds().catch(error => {
        requests.current.boundIds = undefined;
        throw error;
      });
    requests.current.boundIds = known;
    return known;
  }

  /** Groups that no option is in yet are known to the caller alone, and come first in its order. */
  async function reload(kind: ColorSizeKind, extraGroups: readonly { name: string }[] = []) {
    const bound = (await knownBoundIds())[kind];
    const valid = { includeInvalidBoundOnly: true, boundIds: bound };
    const [{ items }, groups] = await Promise.all([
      queryColorSizeOptions(executeSql, {
        kind,
        ...valid,
        includeInvalid: true,
        buildIndex: false,
        selectedIds: bound,
        lockedIds: lockedIds[kind],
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

  return { boundIds, lists, loadingKinds, load, reload, change };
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
