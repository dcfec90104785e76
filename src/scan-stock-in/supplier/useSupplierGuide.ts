import { useEffect, useRef, useState } from 'react';
import { keyValueStorageAdapter } from '#/store/keyValueStorage';

const SHOWN_KEY = 'SUPPLIER_GUIDE';

/** Whether to point at the button for a new supplier: the first time ever that a search finds none. */
export function useSupplierGuide(findsNone: boolean): [isVisible: boolean, hide: () => void] {
  const [isVisible, setVisible] = useState(false);
  /** Also where the device can't keep it. */
  const wasShown = useRef(false);

  useEffect(() => {
    if (!findsNone || wasShown.current) return;
    let isWanted = true;
    keyValueStorageAdapter.getItem(SHOWN_KEY).then(shown => {
      if (!isWanted || shown === 'true') return;
      wasShown.current = true;
      setVisible(true);
      keyValueStorageAdapter
        .setItem(SHOWN_KEY, 'true')
        .catch(error => console.error('[SelectSupplier] persist guide dismissed failed:', error));
    });
    return () => {
      isWanted = false;
    };
  }, [findsNone]);

  return [isVisible, () => setVisible(false)];
}
