/** A small phone, in points. The app also draws beneath the status bar. */
export const screen = { width: 360, height: 760, statusBar: 24, scale: 3 };
