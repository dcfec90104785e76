import {
  headingInEffect,
  heldTop,
  type NestedHeading,
  nestedHeadings,
  type RowFrames,
} from './nestedHeadings';
import type { SelectedListItem } from './selectedListItems';

/** S1 (40 high) with products A and B (50 each), S2 with C, then D without a supplier; every body is 200 high. */
const items = [
  ['sectionHeader', 40],
  ['productHeader', 50, 'S1'],
  ['size', 200],
  ['productHeader', 50, 'S1'],
  ['size', 200],
  ['sectionHeader', 40],
  ['productHeader', 50, 'S2'],
  ['size', 200],
  ['productHeader', 50],
  ['size', 200],
] as const;
const headings = nestedHeadings(
  items.map(([type, , sectionSummaryKey]) => ({ type, group: { sectionSummaryKey } }) as SelectedListItem),
);
const frames: RowFrames = Object.fromEntries(
  items.map(([, height], at) => [
    at,
    { top: items.slice(0, at).reduce((sum, row) => sum + row[1], 0), height },
  ]),
);

/** What is seen of the headings at a scroll position: their tops, by their place in the list. */
function heldAt(scrolled: number): Record<number, number | undefined> {
  const topOf = (heading: NestedHeading) => heldTop(heading, frames, scrolled);
  const suppliers = headings.suppliers.filter(heading => topOf(heading) !== undefined);
  const covered = Math.max(...suppliers.map(heading => (topOf(heading) ?? 0) + 40));
  const products = headings.products.filter(heading => (topOf(heading) ?? -50) + 50 > Math.max(covered, 0));
  return Object.fromEntries([...suppliers, ...products].map(heading => [heading.index, topOf(heading)]));
}

test.each([
  [0, { 0: 0, 1: 40 }],
  [150, { 0: 0, 1: 40 }],
  // B pushes A behind the supplier, which stays.
  [220, { 0: 0, 1: 20 }],
  [250, { 0: 0, 3: 40 }],
  // The next supplier pushes both out together.
  [480, { 0: -30, 3: 10 }],
  [540, { 5: 0, 6: 40 }],
  // A product without a supplier ends what the last one heads.
  [800, { 5: -60, 6: -20 }],
  [840, { 8: 0 }],
])('scrolled by %d points the headings stand at %j', (scrolled, held) => {
  expect(heldAt(scrolled)).toEqual(held);
});

test('the heading in effect is the last that has come to its place', () => {
  const inEffect = (scrolled: number) => headingInEffect(headings.products, index => frames[index], scrolled);
  expect([-1, 0, 249, 250, 539, 540, 840].map(inEffect)).toEqual([-1, 0, 0, 1, 1, 2, 3]);
});
