import { useEffect, useLayoutEffect, useState } from 'react';
import { useAppStore } from '#/store/useAppStore';
import { createNeedScroll, type NeedScrollController, type NeedScrollOptions } from './needScroll';

/** Its functions stay the same for the caller's lifetime and use the latest options. */
export function useNeedScroll(options: NeedScrollOptions): NeedScrollController {
  const [{ controller, follow }] = useState(() => {
    let latest = options;
    return {
      controller: createNeedScroll(
        () => latest,
        () => useAppStore.getState().ui,
      ),
      follow(next: NeedScrollOptions) {
        latest = next;
      },
    };
  });

  useLayoutEffect(() => follow(options));
  useEffect(() => controller.abortNeedScroll, [controller]);
  return controller;
}
