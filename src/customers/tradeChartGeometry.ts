export interface PlotArea {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/** The shown part of the axis, in days; whole days are its marks. */
export interface DayWindow {
  from: number;
  to: number;
}

interface Point {
  x: number;
  y: number;
}

const CHARACTER_WIDTH = 6;
const DAY_LABEL_WIDTH = 38;
/** As far as the chart zooms in. */
const SHORTEST_WINDOW = 6;

/** The plot keeps its margins, with room for the labels inside them. */
export function plotAreaOf(width: number, height: number, valueLabels: readonly string[]): PlotArea {
  const longest = Math.max(...valueLabels.map(label => label.length));
  return { left: 10 + longest * CHARACTER_WIDTH + 4, right: width - 10, top: 20, bottom: height - 50 - 14 };
}

export function dayX(day: number, shown: DayWindow, plot: PlotArea): number {
  return plot.left + ((day - shown.from) / (shown.to - shown.from)) * (plot.right - plot.left);
}

/** The nearest day to a point of the plot. */
export function dayAt(x: number, shown: DayWindow, plot: PlotArea): number {
  const share = (x - plot.left) / (plot.right - plot.left);
  return Math.round(shown.from + share * (shown.to - shown.from));
}

/** Zooms about a point that keeps its day. */
export function zoomedWindow(shown: DayWindow, factor: number, focus: number, last: number): DayWindow {
  const length = Math.min(last, Math.max(SHORTEST_WINDOW, (shown.to - shown.from) / factor));
  const day = shown.from + focus * (shown.to - shown.from);
  return shiftedInside(day - focus * length, length, last);
}

export function pannedWindow(shown: DayWindow, days: number, last: number): DayWindow {
  return shiftedInside(shown.from + days, shown.to - shown.from, last);
}

function shiftedInside(from: number, length: number, last: number): DayWindow {
  const start = Math.min(last - length, Math.max(0, from));
  return { from: start, to: start + length };
}

/** The days whose labels fit side by side. */
export function labelledDays(shown: DayWindow, plot: PlotArea): number[] {
  const fitting = Math.max(1, Math.floor((plot.right - plot.left) / DAY_LABEL_WIDTH));
  const step = Math.ceil((shown.to - shown.from + 1) / fitting);
  const days: number[] = [];
  for (let day = Math.ceil(shown.from / step) * step; day <= shown.to; day += step) days.push(day);
  return days;
}

/** Smooth without running above or below the values, or straight from day to day. */
export function linePath(points: readonly Point[], isSmooth: boolean): string {
  const [first, ...rest] = points;
  if (!first) return '';
  const slopes = isSmooth ? monotoneSlopes(points) : [];
  const steps = rest.map((point, at) => {
    const previous = points[at] as Point;
    if (!isSmooth) return `L${text(point.x)} ${text(point.y)}`;
    const third = (point.x - previous.x) / 3;
    const leaving = `${text(previous.x + third)} ${text(previous.y + third * (slopes[at] ?? 0))}`;
    const arriving = `${text(point.x - third)} ${text(point.y - third * (slopes[at + 1] ?? 0))}`;
    return `C${leaving} ${arriving} ${text(point.x)} ${text(point.y)}`;
  });
  return `M${text(first.x)} ${text(first.y)}${steps.join('')}`;
}

/** At a peak or a valley the curve runs level. */
function monotoneSlopes(points: readonly Point[]): number[] {
  const secants = points.slice(1).map((point, at) => {
    const previous = points[at] as Point;
    return (point.y - previous.y) / (point.x - previous.x);
  });
  return points.map((_, at) => {
    const before = secants[at - 1] ?? secants[at] ?? 0;
    const after = secants[at] ?? before;
    return before * after <= 0 ? 0 : (2 * before * after) / (before + after);
  });
}

function text(length: number): string {
  return length.toFixed(1);
}
