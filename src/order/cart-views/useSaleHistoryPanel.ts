import { useState } from 'react';

interface SaleHistoryPanel {
  isOpen: boolean;
  /** The user asked for more: scrolling brings further pages. */
  moreUnlocked: boolean;
  toggle: () => void;
  unlockMore: () => void;
}

interface PanelState {
  of: string;
  /** Undefined until the user has a say. */
  isOpen?: boolean;
  moreUnlocked: boolean;
}

/** Where companies want it, the history opens by itself for each customer and product, until the user closes it. */
export function useSaleHistoryPanel(
  customerAndProduct: string,
  isAvailable: boolean,
  opensByItself: boolean,
): SaleHistoryPanel {
  const [panel, setPanel] = useState<PanelState>({ of: customerAndProduct, moreUnlocked: false });
  if (panel.of !== customerAndProduct) setPanel({ of: customerAndProduct, moreUnlocked: false });
  const isOpen = panel.isOpen ?? opensByItself;
  return {
    isOpen: isAvailable && isOpen,
    moreUnlocked: panel.moreUnlocked,
    toggle: () => setPanel({ ...panel, isOpen: !isOpen, moreUnlocked: false }),
    unlockMore: () => setPanel({ ...panel, moreUnlocked: true }),
  };
}
