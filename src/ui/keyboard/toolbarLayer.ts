import type { ReactNode } from 'react';

/** Where the keyboard toolbar of the focused input stands, in window coordinates. */
export interface KeyboardToolbarBounds {
  height: number;
  /** Its upper edge, where the usable screen ends. */
  top: number;
  /** The height of the keyboard under it. */
  keyboardHeight: number;
}

export interface ToolbarLayer {
  owner: string;
  content: ReactNode;
  bounds: KeyboardToolbarBounds | undefined;
}

/** The one layer over the app in which the keyboard toolbar is drawn, and who fills it. */
export function createToolbarLayer() {
  let layer: ToolbarLayer | undefined;
  const listeners = new Set<() => void>();

  function change(next: ToolbarLayer | undefined) {
    layer = next;
    for (const listener of [...listeners]) listener();
  }

  return {
    /** A focused owner takes the layer; any other only keeps its own or fills an empty one. */
    fill(next: ToolbarLayer, focused: boolean) {
      if (!focused && layer && layer.owner !== next.owner) return;
      // Followers of the bounds redraw only when a figure has changed.
      const bounds = sameBounds(layer?.bounds, next.bounds) ? layer?.bounds : next.bounds;
      change({ ...next, bounds });
    },
    leave(owner: string) {
      if (layer?.owner === owner) change(undefined);
    },
    current: () => layer,
    bounds: () => layer?.bounds,
    subscribe(listener: () => void): () => void {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
  };
}

export type ToolbarLayerStore = ReturnType<typeof createToolbarLayer>;

function sameBounds(a: KeyboardToolbarBounds | undefined, b: KeyboardToolbarBounds | undefined): boolean {
  return a?.height === b?.height && a?.top === b?.top && a?.keyboardHeight === b?.keyboardHeight;
}
