import { createContext } from 'react';
import type { SharedValue } from 'react-native-reanimated';

export interface VisibleSwipeRow {
  actionsWidth: number;
  /** Vertical bounds on the screen. */
  top: number;
  bottom: number;
}

export interface ListSwipeActionContextValue {
  /** The row that is open, moving or dragged; empty when none is. */
  activeSwipeIdValue: SharedValue<string>;
  swipeTranslateX: SharedValue<number>;
  /** Each raise asks every mounted row for its bounds. */
  swipeTouchEpoch: SharedValue<number>;
  visibleSwipeRows: SharedValue<Record<string, VisibleSwipeRow>>;
  close(): void;
}

export const ListSwipeActionContext = createContext<ListSwipeActionContextValue | null>(null);
