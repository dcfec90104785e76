/*
 * Turns a picture's file name into an SVG text by reading colour and shape from the name, so that
 * no image files are needed.
 */
import { colors, type GarmentShape } from './names';

/**
 * Paths in the units of the 200 by 240 viewBox below.
 */
const outlines: Record<GarmentShape | 'cloth' | 'button' | 'label', string> = {
  pullover: 'M70 52 50 62 24 130l22 9 12-30v85h84v-85l12 30 22-9-26-68-20-10c-8 12-52 12-60 0Z',
  shirt: 'M72 54 40 72l16 36 12-6v90h64v-90l12 6 16-36-32-18c-8 12-48 12-56 0Z',
  dress: 'M80 44h8c4 10 20 10 24 0h8l6 42-8 14 30 96H52l30-96-8-14Z',
  skirt: 'M68 70h64l34 116H34Z',
  trousers: 'M66 46h68l8 152h-28l-14-108-14 108H58Z',
  cloth:
    'M40 64l12-10 12 10 12-10 12 10 12-10 12 10 12-10 12 10 12-10 12 10v112l-12 10-12-10-12 10-12-10-12 10-12-10-12 10-12-10-12 10-12-10Z',
  button:
    'M100 62a58 58 0 1 0 .1 0ZM84 96a8 8 0 1 1-.1 0ZM116 96a8 8 0 1 1-.1 0ZM84 128a8 8 0 1 1-.1 0ZM116 128a8 8 0 1 1-.1 0Z',
  label: 'M100 46 60 80v116h80V80ZM100 70a8 8 0 1 1-.1 0Z',
};

/** A plain drawing of a garment or material in its colour, from a file name such as "big_p12_3_dress.svg". */
export function productPicture(fileName: string): string | null {
  // The pattern is tied to the end only, so a prefix such as "big_" passes. Without a match both
  // parts are undefined.
  const [, colorId, shape] = fileName.match(/p\d+_(\d+)_([a-z]+)\.(?:svg|png)$/) ?? [];
  // Own keys only: "constructor" would otherwise be found on the prototype.
  if (!shape || !Object.hasOwn(outlines, shape)) return null;
  // Id 3 reads index 2, Navy; an id outside the list gives grey.
  const color = colors[Number(colorId) - 1]?.[2] ?? '#888888';
  return `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="400" viewBox="0 0 200 240">
<rect width="200" height="240" fill="#f3f1ec"/>
<path d="${outlines[shape as keyof typeof outlines]}" fill="${color}" stroke="rgba(0,0,0,.28)" stroke-width="2" stroke-linejoin="round"/>
</svg>`;
}
