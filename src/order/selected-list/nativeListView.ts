import type { ComponentType, Ref } from 'react';
import {
  findNodeHandle,
  type NativeSyntheticEvent,
  requireNativeComponent,
  UIManager,
  type View,
  type ViewProps,
} from 'react-native';

/** The list that the host draws: it takes rows as text and reports what the user does with them. */
const VIEW_NAME = 'QXSelectedProductsList';

export interface NativeListItemActionEvent {
  /** As the row's action has it. */
  key: string;
  action: string;
}

export interface NativeListScrollEvent {
  /** "begin" and "end" of a drag; anything else is a movement. */
  phase: string;
  offset: number;
  width: number;
  height: number;
  contentHeight: number;
}

export interface NativeListTouchEvent {
  /** "start", "move" or "end"; anything else is a cancelled touch. */
  phase: string;
  locationX: number;
  locationY: number;
  pageX: number;
  pageY: number;
  timestamp: number;
  target: string;
}

interface HostListProps extends ViewProps {
  ref?: Ref<View>;
  /** Of the children that scroll above and below the rows. */
  headerHeight: number;
  footerHeight: number;
  onItemAction: (event: NativeSyntheticEvent<NativeListItemActionEvent>) => void;
  onListScroll: (event: NativeSyntheticEvent<NativeListScrollEvent>) => void;
  onListTouch: (event: NativeSyntheticEvent<NativeListTouchEvent>) => void;
}

let hostList: ComponentType<HostListProps> | undefined;

/** A view may be asked for only once, and only where the host has it. */
export function findHostList(): ComponentType<HostListProps> {
  hostList ??= requireNativeComponent<HostListProps>(VIEW_NAME) as ComponentType<HostListProps>;
  return hostList;
}

export function hostHasList(): boolean {
  return UIManager.hasViewManagerConfig(VIEW_NAME);
}

interface HostListManager extends ReturnType<typeof UIManager.getViewManagerConfig> {
  Constants?: { supportsProductFooters?: unknown };
}

/** Older hosts can't put the app's own content between the products. */
export function hostListPlacesFooters(): boolean {
  const manager = UIManager.getViewManagerConfig(VIEW_NAME) as HostListManager | null | undefined;
  return manager?.Constants?.supportsProductFooters === true;
}

export const hostListCommands = {
  applyUpdate: (view: View, transaction: string) => dispatch(view, 'applyUpdate', [transaction]),
  focusRow: (view: View, rowKey: string) => dispatch(view, 'focusRow', [rowKey]),
  closeSwipeActions: (view: View) => dispatch(view, 'closeSwipeActions', []),
};

function dispatch(view: View, command: string, values: string[]): void {
  UIManager.dispatchViewManagerCommand(findNodeHandle(view), command, values);
}
