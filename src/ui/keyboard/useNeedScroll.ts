import { useEffect, useState } from 'react';
import { useAppStore } from '#/store/useAppStore';
import { useSameFunction } from '#/utils/useSameFunction';
import { createNeedScroll, type NeedScrollController, type NeedScrollOptions } from './needScroll';

/** Its functions stay the same for the caller's lifetime and use the latest options. */
export function useNeedScroll(options: NeedScrollOptions): NeedScrollController {
  const latestOptions = useSameFunction(() => options);
  const [controller] = useState(() => createNeedScroll(latestOptions, () => useAppStore.getState().ui));
  useEffect(() => controller.abortNeedScroll, [controller]);
  return controller;
}
