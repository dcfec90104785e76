/*
 * Turns the laid-out views of the phone into HTML and shows it in a browser page. Views are placed
 * absolutely, each within its parent, and what differs by kind (icon, text, field, picture,
 * container) is decided in `contentOf`. Modals are gathered aside while the tree is drawn and
 * written after it, with the navigation bar on top. Once the page has loaded, a last step in the
 * browser makes single lines fit their width.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import { colorOf, drawIcon, hyphened } from './drawIcon';
import type { DrawnView } from './Phone';
import { screen } from './screen';

type Props = DrawnView['props'];

/**
 * Opaque black, for texts and borders that name no colour.
 */
const BLACK = 0xff000000;
/**
 * The class name ties three places together: the style sheet, the views that `isOneLine` picks,
 * and the selector given to `fitLines`.
 */
const ONE_LINE = 'one-line';
/** Of Roboto, in parts of its size. */
const LINE_HEIGHT = 1.172;
const sheet = `
  body { margin: 0; white-space: pre-wrap; overflow-wrap: break-word; font-family: Roboto, 'Noto Sans CJK SC', sans-serif }
  div { position: absolute; box-sizing: border-box }
  img, svg { position: absolute; left: 0; top: 0 }
  .${ONE_LINE} { white-space: pre }
`;

const navigationBar = `<div style="left:0;right:0;bottom:0;height:${screen.navigationBar}px;background:#1b1b1b80"></div>`;

/** Draws in a browser's page what the phone lays out; `build` has the app's pictures. */
export async function drawPhone(page: Page, drawing: readonly DrawnView[], build: string): Promise<void> {
  /** They lie above everything, wherever they stand in the app. */
  const modals: string[] = [];
  // Read from the disk at each drawing, with the pictures held as data, so the page needs no
  // access to the files.
  const pictures = picturesIn(path.join(build, 'res'));

  function draw(view: DrawnView): string {
    if (view.kind !== 'RCTModalHostView') return drawView(view);
    // Those within it open above it.
    const place = modals.push('') - 1;
    // The place was taken before the children are drawn, so a modal inside this one gets a later
    // place and lies above it. The first modal has place 0, one within it place 1.
    modals[place] = `<div style="left:0;top:0">${view.children.map(draw).join('')}</div>`;
    return '';
  }

  function drawView(view: DrawnView): string {
    // Its children aren't visited either, so a modal inside a hidden view doesn't show.
    if (view.props.display === 'none') return '';
    const style = Object.entries(styleOf(view)).map(([name, value]) => `${name}:${value}`);
    const name = isOneLine(view) ? ONE_LINE : '';
    return `<div class="${name}" style="${escaped(style.join(';'))}">${contentOf(view)}</div>`;
  }

  function contentOf(view: DrawnView): string {
    const { kind, props, children, scroll } = view;
    if (kind === 'RNSVGSvgViewAndroid') return drawIcon(view);
    if (kind === 'RCTText') return children.map(drawText).join('');
    // An empty field shows its placeholder; `styleOf` gives it the matching colour.
    if (kind === 'AndroidTextInput') return escaped(String(props.text || props.placeholder || ''));
    // The source may be one object or a list of them; the first one counts.
    const source = [props.source].flat()[0] as { uri?: string } | undefined;
    if (source?.uri) {
      const fit = { contain: 'contain', stretch: 'fill' }[String(props.resizeMode)] ?? 'cover';
      // A name from the app's resources becomes its data; anything else is used as the address it
      // is.
      const uri = pictures.get(source.uri) ?? source.uri;
      return `<img src="${escaped(uri)}" style="width:100%;height:100%;object-fit:${fit}">`;
    }
    // The places of children count from the outer edge of a border.
    const left = -(scroll?.x ?? 0) - borderOf(props, 'Left');
    // CSS places children from the inner edge of the border, so its width is taken off again.
    // Scrolled by 120 with a border of 1, the content starts at -121px.
    const top = -(scroll?.y ?? 0) - borderOf(props, 'Top');
    return `<div style="left:${left}px;top:${top}px">${children.map(draw).join('')}</div>`;
  }

  // Has to come before the modals are joined below, since drawing the views is what fills that
  // list.
  const views = drawing.map(draw).join('');
  await page.setViewportSize({ width: screen.width, height: screen.height });
  await page.setContent(`<style>${sheet}</style>${views}${modals.join('')}${navigationBar}`, {
    waitUntil: 'load',
  });
  // The function is sent to the browser as text and can't see the constants of this module; that
  // is why the selector goes along as an argument.
  await page.evaluate(fitLines, `.${ONE_LINE}`);
}

/** Where Android's own font lacks, another one's letters are a little wider than the places of the texts. */
function fitLines(lines: string): void {
  for (const line of document.querySelectorAll<HTMLElement>(lines)) {
    const { scrollWidth, clientWidth, textContent } = line;
    const excess = scrollWidth - clientWidth;
    if (excess > Math.max(6, clientWidth * 0.15)) line.style.textOverflow = 'ellipsis';
    else if (excess > 0) line.style.letterSpacing = `${-excess / textContent.length}px`;
  }
}

/**
 * A text may hold other texts; each becomes a span that inherits the letters of the one around it,
 * down to the raw strings.
 */
function drawText({ kind, props, children }: DrawnView): string {
  if (kind === 'RCTRawText') return escaped(String(props.text ?? ''));
  const style = Object.entries(lettersOf(props)).map(([name, value]) => `${name}:${value}`);
  return `<span style="${style.join(';')}">${children.map(drawText).join('')}</span>`;
}

/**
 * Later parts win over earlier ones, so the colour of a placeholder replaces that of the field's
 * text.
 */
function styleOf(view: DrawnView): Record<string, unknown> {
  const { kind, props } = view;
  const isText = kind === 'RCTText';
  const isField = kind === 'AndroidTextInput';
  return {
    ...placeOf(view),
    ...boxOf(props),
    ...((isText || isField) && {
      ...lettersOf({ color: BLACK, fontSize: 14, ...props }),
      ...paddingOf(props),
    }),
    // Without a width a phone draws no text.
    ...((isText || isField || isClipped(kind, props)) && { overflow: 'hidden' }),
    ...(isField && {
      display: 'flex',
      'align-items': props.multiline && props.textAlignVertical !== 'center' ? 'start' : 'center',
      'justify-content': { right: 'end', center: 'center' }[String(props.textAlign)] ?? 'start',
      'white-space': props.multiline ? 'pre-wrap' : 'pre',
      ...(!props.text && { color: colorOf(props.placeholderTextColor ?? 0xffaaaaaa) }),
    }),
  };
}

/** A phone draws lines thinner than a point; here they take the last point that they touch. */
function placeOf({ x, y, width, height }: DrawnView): Record<string, string> {
  const isThin = (length: number) => length > 0 && length < 1;
  // The last whole point that the line reaches: from 9.6 with a length of 0.5 it ends at 10.1 and
  // is drawn at 10. The 0.01 keeps a tiny rounding error past a whole number from moving it one
  // point further.
  const lastPoint = (from: number, length: number) => Math.ceil(from + length - 0.01) - 1;
  return {
    left: `${isThin(width) ? lastPoint(x, width) : x}px`,
    top: `${isThin(height) ? lastPoint(y, height) : y}px`,
    width: `${isThin(width) ? 1 : width}px`,
    height: `${isThin(height) ? 1 : height}px`,
  };
}

/**
 * Scrolling views clip even where their style doesn't say so, since their content is moved by the
 * scroll offset.
 */
function isClipped(kind: string, { overflow }: Props): boolean {
  return overflow === 'hidden' || overflow === 'scroll' || /Scroll/.test(kind);
}

function isOneLine({ kind, height, props }: DrawnView): boolean {
  // With the usual size of 14 a line is about 16.4 high, so a text lower than about 29.5 counts as
  // one line. Two lines would be about 32.8.
  const line = Number(props.lineHeight ?? Number(props.fontSize ?? 14) * LINE_HEIGHT);
  return kind === 'RCTText' && (props.numberOfLines === 1 || height < line * 1.8);
}

function boxOf(props: Props): Record<string, unknown> {
  const { backgroundColor, opacity, zIndex, transform } = props;
  const style: Record<string, unknown> = {};
  if (backgroundColor != null) style.background = colorOf(backgroundColor);
  if (opacity != null) style.opacity = opacity;
  if (zIndex != null) style['z-index'] = zIndex;
  // Else a field in it could be drawn above a list that lies over all of it.
  if (props.collapsable === false) style.isolation = 'isolate';
  if (Array.isArray(transform))
    style.transform = transform.flatMap(one => Object.entries(one).map(moved)).join(' ');
  // The radius for all corners comes first, so that one for a single corner overrides it.
  for (const corner of ['', 'TopLeft', 'TopRight', 'BottomLeft', 'BottomRight']) {
    const radius = props[`border${corner}Radius`];
    if (radius != null) style[hyphened(`border${corner}Radius`)] = lengthOf(radius);
  }
  for (const side of ['Top', 'Right', 'Bottom', 'Left']) {
    const width = borderOf(props, side);
    // The colour of the side comes before the common one, and black stands in when neither is
    // given.
    const color = props[`border${side}Color`] ?? props.borderColor ?? BLACK;
    if (width)
      style[hyphened(`border${side}`)] = `${width}px ${props.borderStyle ?? 'solid'} ${colorOf(color)}`;
  }
  return style;
}

/**
 * Passes on only what is given, so that a span inside a text inherits the rest.
 */
function lettersOf({ color, fontSize, fontWeight, lineHeight, textAlign, textDecorationLine }: Props) {
  return {
    ...(color != null && { color: colorOf(color) }),
    ...(fontSize != null && {
      'font-size': `${fontSize}px`,
      'line-height': lineHeight ? `${lineHeight}px` : LINE_HEIGHT,
    }),
    ...(fontWeight != null && { 'font-weight': fontWeight }),
    ...(textAlign != null && { 'text-align': textAlign }),
    ...(textDecorationLine != null && { 'text-decoration': textDecorationLine }),
  };
}

function paddingOf(props: Props): Record<string, unknown> {
  // In the order of the CSS shorthand. The side itself counts first, then its direction, then the
  // common padding: `padding` 4 with `paddingHorizontal` 8 gives 4px 8px 4px 8px.
  const sides = { Top: 'Vertical', Right: 'Horizontal', Bottom: 'Vertical', Left: 'Horizontal' };
  return {
    padding: Object.entries(sides)
      .map(([side, both]) =>
        lengthOf(props[`padding${side}`] ?? props[`padding${both}`] ?? props.padding ?? 0),
      )
      .join(' '),
  };
}

/**
 * Thin borders are drawn one point wide: 0.5 becomes 1, while 0 stays 0. `contentOf` uses the same
 * width to place the children, so both have to agree.
 */
function borderOf(props: Props, side: string): number {
  const width = Number(props[`border${side}Width`] ?? props.borderWidth ?? 0);
  return width > 0 ? Math.max(1, width) : 0;
}

/**
 * Moves need a unit, scales don't: `translateX` 5 becomes translateX(5px), `scale` 2 becomes
 * scale(2). Angles come as strings with their unit.
 */
function moved([name, value]: [string, unknown]): string {
  return `${name}(${name.startsWith('translate') ? lengthOf(value) : value})`;
}

/**
 * Strings such as '50%' stay as they are.
 */
function lengthOf(value: unknown): string {
  return typeof value === 'number' ? `${value}px` : String(value);
}

/** By the names under which Android finds them. */
function picturesIn(folder: string): Map<string, string> {
  // Without the folder there are no pictures, and drawing goes on.
  const files = existsSync(folder) ? readdirSync(folder, { recursive: true, encoding: 'utf8' }) : [];
  // Where several folders have a picture of the same name, the one read last is taken.
  return new Map(
    files
      .filter(file => file.endsWith('.png'))
      .map(file => [
        path.basename(file, '.png'),
        `data:image/png;base64,${readFileSync(path.join(folder, file), 'base64')}`,
      ]),
  );
}

/**
 * Covers text and attributes in double quotes; a single quote stays as it is, so attributes here
 * have to use double ones.
 */
function escaped(text: string): string {
  return text.replace(/[&<>"]/g, character => `&#${character.charCodeAt(0)};`);
}
