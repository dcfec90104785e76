import type { ReactElement } from 'react';
import type { ScrollViewProps } from 'react-native';
import type { RenderProductFooter } from './SelectedListRow';
import type { SelectedProductsColors } from './SelectedProductsRowContext';
import type { SelectedProductsActions } from './selectedProductsActions';
import type { OrderSelectedProductsModel } from './selectedProductsModel';

type HandedOn =
  | 'onScroll'
  | 'onScrollBeginDrag'
  | 'onScrollEndDrag'
  | 'onTouchStart'
  | 'onTouchMove'
  | 'onTouchEnd'
  | 'onTouchCancel'
  | 'contentInsetAdjustmentBehavior'
  | 'scrollsToTop';

export interface SelectedProductsListProps
  extends SelectedProductsActions,
    SelectedProductsColors,
    Pick<ScrollViewProps, HandedOn> {
  model: OrderSelectedProductsModel;
  /** Scrolls by itself; else it is a column within its owner's page. */
  virtualized?: boolean;
  /** For long lists that grow quickly. */
  performanceOptimized?: boolean;
  listHeaderComponent?: ReactElement | null;
  listFooterComponent?: ReactElement | null;
  renderProductFooter?: RenderProductFooter;
  /** The product to begin with. */
  focusProductId?: string | number;
  emptyText?: string;
  emptyHint?: string;
  contentPaddingBottom?: number;
  /** A press on a colour folds its sizes where nobody else wants it. */
  allowColorGroupToggle?: boolean;
  /** Only a list that the host draws hands over a function: it closes the open swipe row. */
  onNativeSwipeCloserReady?: (closer: (() => void) | null) => void;
}
