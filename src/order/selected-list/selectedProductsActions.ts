import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { ColorGroupPressPayload, ProductHeaderPressPayload } from './pressPayloads';
import type { OrderSelectedProductGroup, ReturnAvailability } from './selectedProductsModel';

/** What a list reports. Where a callback is missing, its rows offer no such press or swipe. */
export interface SelectedProductsActions {
  /** Without it the press folds the product. */
  onProductHeaderPress?: (payload: ProductHeaderPressPayload) => void;
  /** A press on the lines of a product that is counted in cartons alone. */
  onProductItemPress?: (payload: ProductHeaderPressPayload) => void;
  onProductDelete?: (payload: ProductHeaderPressPayload) => void;
  onProductReturnAvailabilityChange?: (group: OrderSelectedProductGroup, next: ReturnAvailability) => void;
  onColorGroupPress?: (payload: ColorGroupPressPayload) => void;
  onColorDelete?: (payload: ColorGroupPressPayload) => void;
  onSkuPress?: (line: OrderItem) => void;
  onSkuDelete?: (line: OrderItem) => void;
  onPreview?: (urls: string[], index: number) => void;
}

const actionNames = [
  'onProductHeaderPress',
  'onProductItemPress',
  'onProductDelete',
  'onProductReturnAvailabilityChange',
  'onColorGroupPress',
  'onColorDelete',
  'onSkuPress',
  'onSkuDelete',
  'onPreview',
] as const satisfies readonly (keyof SelectedProductsActions)[];

type AnyAction = (...values: never[]) => void;

/**
 * The same functions for as long as the same ones are given; they call the newest. An order page makes new ones
 * with every edit, which must not draw every row again.
 */
export function useStableActions(actions: SelectedProductsActions): SelectedProductsActions {
  const latest = useRef(actions);
  useLayoutEffect(() => {
    latest.current = actions;
  });
  return useForwarders(latest, actionNames.filter(name => actions[name]).join());
}

/** By itself: here the names alone decide whether the functions stay, elsewhere each new `actions` would. */
function useForwarders(latest: RefObject<SelectedProductsActions>, given: string): SelectedProductsActions {
  const [forwarders] = useState(() =>
    actionNames.map(name => [name, (...values: never[]) => (latest.current[name] as AnyAction)?.(...values)]),
  );
  return givenOnly(forwarders, given);
}

function givenOnly(forwarders: unknown[][], given: string): SelectedProductsActions {
  const names = given.split(',');
  return Object.fromEntries(forwarders.filter(([name]) => names.includes(String(name))));
}
