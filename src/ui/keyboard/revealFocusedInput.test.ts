/*
 * Checks with plain numbers which scroll offset brings an input into view below a header and above
 * a keyboard, and where the usable area ends.
 */
import { resolveKeyboardViewportTop, revealedOffset } from './revealFocusedInput';

const WINDOW = 800;
/** A form below a header of 100, scrolled by 300. */
const scrollView = { x: 0, y: 100, width: 360, height: 600 };
const input = (y: number, height = 50) => ({ x: 0, y, width: 360, height });
/**
 * The content begins at -200 in a view that begins at 100, which makes the offset 300; the 0
 * passed as known offset doesn't count here.
 */
const offset = (
  target: ReturnType<typeof input>,
  options: Parameters<typeof revealedOffset>[2],
  keyboardTop?: number,
) => revealedOffset({ scrollView, target, contentTop: -200 }, 0, options, keyboardTop, WINDOW);

// In the row with a list, 600 + 50 + 225 = 875 has to come up to 792, so 300 + 83 = 383.
test.each([
  ['stays where it can be seen', input(300), { align: 'nearest' }, 500, 300],
  ['comes out from under the header', input(60), { align: 'nearest' }, 500, 300 - 48],
  ['comes out from behind the keyboard', input(450), { align: 'nearest' }, 500, 300 + 500 - (500 - 24 - 8)],
  ['leaves room for bars', input(400), { align: 'nearest', bottomOffset: 100 }, 500, 300 + 450 - 368],
  ['leaves room for its list', input(600), { align: 'nearest', overlayHeight: 225 }, undefined, 383],
  ['shows its beginning when there is no room', input(400, 400), { align: 'nearest' }, 500, 300 + 400 - 108],
  ['comes to the top', input(400), {}, 500, 400 + 200 - 8],
  ['comes to the middle', input(400), { align: 'center' }, undefined, 300 + 425 - (108 + 692) / 2],
  ['never asks for less than the beginning', input(-190), {}, undefined, 2],
] as const)('an input %s', (_what, target, options, keyboardTop, expected) => {
  expect(offset(target, options, keyboardTop)).toBe(expected);
});

test('an input counts from the known offset while the content has no size', () => {
  const frames = { scrollView, target: input(20) };
  // Without contentTop the known 500 counts: the input at 20 has to come down to 108, which takes
  // 88 off. From 0 the same step would be negative, so the next result is 0.
  expect(revealedOffset(frames, 500, { align: 'nearest' }, undefined, WINDOW)).toBe(500 - 88);
  expect(revealedOffset(frames, 0, {}, undefined, WINDOW)).toBe(0);
});

test('the usable area ends above the keyboard’s suggestions, on Android', () => {
  // A top of 10 leaves no usable area on Android, while iOS keeps it as given.
  expect(resolveKeyboardViewportTop(10, 800)).toBe(0);
  expect(resolveKeyboardViewportTop(10, 800, 'ios')).toBe(10);
  expect(resolveKeyboardViewportTop(undefined, 800)).toBe(800);
});
