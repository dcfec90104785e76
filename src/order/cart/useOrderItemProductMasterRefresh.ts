/*
 * Keeps one refresher per mounted component, hands it changed input after the commit, and
 * refreshes when the app becomes active again while `enabled` holds.
 */
import { useEffect, useLayoutEffect, useState } from 'react';
import { AppState } from 'react-native';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { createProductMasterRefresh, type ProductMasterRefreshInput } from './orderProductMaster';

/** Keeps the lines' product numbers and names current; answers with a way to ask for it. */
export function useOrderItemProductMasterRefresh({
  enabled,
  items,
  onItemsChange,
}: ProductMasterRefreshInput): () => void {
  const { executeSql } = useAppNativeChannel();
  const [master] = useState(() => createProductMasterRefresh(executeSql));

  useLayoutEffect(
    () => master.update({ enabled, items, onItemsChange }),
    [master, enabled, items, onItemsChange],
  );
  useEffect(() => {
    if (!enabled) return undefined;
    const subscription = AppState.addEventListener('change', state => {
      if (state === 'active') master.refresh();
    });
    return () => subscription.remove();
  }, [master, enabled]);
  // The cleanup is the method itself, which React calls without `this`, so `cancel` must work
  // detached from `master`.
  useEffect(() => master.cancel, [master]);

  return master.request;
}
