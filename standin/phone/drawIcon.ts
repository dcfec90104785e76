/*
 * Writes the views of an icon as SVG markup. `drawIcon` makes the outer element, and `drawPart`
 * goes down through the children, turning their kinds into tags and their props into attributes.
 * Colours arrive as packed numbers or as references to a gradient, and both end as text that a
 * browser reads.
 */
import type { DrawnView } from './Phone';

/**
 * A kind that is neither here nor a linear gradient is left out together with its children.
 */
const tags: Record<string, string> = {
  RNSVGGroup: 'g',
  RNSVGPath: 'path',
  RNSVGCircle: 'circle',
  RNSVGRect: 'rect',
  RNSVGLine: 'line',
  RNSVGDefs: 'defs',
};
/**
 * These have the same names in SVG and are written whenever they have a value.
 */
const shape = ['d', 'cx', 'cy', 'r', 'x', 'y', 'width', 'height', 'rx', 'ry', 'x1', 'y1', 'x2', 'y2'];
/** They count only where the view names them; else those of the group around it hold. */
const looks: Record<string, (value: unknown) => string> = {
  fill: paintOf,
  stroke: paintOf,
  fillOpacity: String,
  strokeWidth: String,
  // The position in the list is the number that the native side uses.
  strokeLinecap: cap => ['butt', 'round', 'square'][Number(cap)] ?? 'butt',
  strokeLinejoin: join => ['miter', 'round', 'bevel'][Number(join)] ?? 'miter',
};

/** What `react-native-svg` gives the phone to draw, as SVG. */
export function drawIcon({ width, height, props, children }: DrawnView): string {
  // Without a view box the drawing has the size of the view, so one unit is one point.
  const { minX = 0, minY = 0, vbWidth = width, vbHeight = height } = props;
  const box = `${minX} ${minY} ${vbWidth} ${vbHeight}`;
  return `<svg width="${width}" height="${height}" viewBox="${box}">${children.map(drawPart).join('')}</svg>`;
}

function drawPart({ kind, props, children }: DrawnView): string {
  if (kind === 'RNSVGLinearGradient') return drawGradient(props);
  const tag = tags[kind];
  if (!tag) return '';
  // Names the looks that the view sets itself. A `strokeWidth` of 2 becomes `stroke-width="2"`
  // only if it is listed here; otherwise the attribute is left out and SVG inherits it from the
  // group.
  const own = (props.propList as string[] | undefined) ?? [];
  const attributes = [
    ...shape.filter(name => props[name] != null).map(name => [name, props[name]]),
    ...own.filter(name => looks[name]).map(name => [hyphened(name), looks[name]?.(props[name])]),
    ...(Array.isArray(props.matrix) ? [['transform', `matrix(${props.matrix.join(' ')})`]] : []),
  ];
  const written = attributes.map(([name, value]) => `${name}="${value}"`).join(' ');
  return `<${tag} ${written}>${children.map(drawPart).join('')}</${tag}>`;
}

function drawGradient({ name, gradient, x1, y1, x2, y2 }: DrawnView['props']): string {
  // Offsets and colours take turns: [0, red, 1, blue] as numbers gives two stops, at 0 and at 1.
  const numbers = gradient as number[];
  const stops = numbers.flatMap((offset, at) =>
    at % 2 === 0 ? `<stop offset="${offset}" stop-color="${colorOf(numbers[at + 1])}"/>` : [],
  );
  return `<linearGradient id="${name}" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}">${stops.join('')}</linearGradient>`;
}

/**
 * No paint at all means 'none', which also keeps a shape from the black fill that SVG would give
 * it.
 */
function paintOf(value: unknown): string {
  const paint = value as { payload?: number; brushRef?: string } | null;
  if (paint?.brushRef) return `url(#${paint.brushRef})`;
  return paint ? colorOf(paint.payload) : 'none';
}

/** Android has a colour as one number, with its opacity in front. */
export function colorOf(value: unknown): string {
  const color = Number(value);
  // The mask keeps eight bits, also where the shift has made the number negative. 0xff102030 gives
  // rgba(16,32,48,1).
  const part = (shift: number) => (color >> shift) & 255;
  return `rgba(${part(16)},${part(8)},${part(0)},${part(24) / 255})`;
}

/** As style sheets write it. */
export function hyphened(name: string): string {
  // `strokeWidth` becomes `stroke-width`.
  return name.replace(/[A-Z]/g, letter => `-${letter.toLowerCase()}`);
}
