import { RecyclerViewManager } from '@shopify/flash-list/dist/recyclerview/RecyclerViewManager';

/**
 * While React draws a shorter list in the background (`useDeferredValue`, `startTransition`), FlashList has already
 * forgotten the places of rows that are still on the screen: whenever one told its size, the app crashed.
 */
export function keepLeavingRows(): void {
  RecyclerViewManager.prototype.getLayout = function getLayout(index) {
    return this.tryGetLayout(index) ?? { x: 0, y: 0, width: 0, height: 0 };
  };
}
