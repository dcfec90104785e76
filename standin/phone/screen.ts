/** A small phone with three buttons at the bottom, in points. The app also draws beneath both bars. */
export const screen = { width: 360, height: 760, statusBar: 24, navigationBar: 48, scale: 3 };
