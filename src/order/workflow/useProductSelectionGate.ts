import { useEffect, useState } from 'react';

/** The chosen products reach the order only after their sheet has closed. */
const SETTLING_TIME = 1500;

/** Keeps the save button out of reach while products are being chosen. */
export function useProductSelectionGate() {
  const [state, setState] = useState<'free' | 'choosing' | 'settling'>('free');

  useEffect(() => {
    if (state !== 'settling') return;
    const timer = setTimeout(() => setState('free'), SETTLING_TIME);
    return () => clearTimeout(timer);
  }, [state]);

  return {
    isClosed: state !== 'free',
    reportProductSelection(visible: boolean) {
      setState(present => {
        if (visible) return 'choosing';
        return present === 'choosing' ? 'settling' : present;
      });
    },
  };
}
