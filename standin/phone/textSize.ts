/** The letters whose widths stand below, in their order. */
const letters =
  ' !"#$%&\'()*+,-./0123456789:;<=>?@ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]^_`abcdefghijklmnopqrstuvwxyz{|}~¥€£…·–—×÷−“”’‘•';

/** Of Android's own font, in thousandths of its size. */
const widths = {
  regular: [
    248, 258, 320, 616, 562, 732, 622, 175, 342, 348, 431, 567, 197, 276, 264, 413, 562, 562, 562, 562, 562,
    562, 562, 562, 562, 562, 242, 211, 508, 549, 523, 473, 898, 652, 623, 651, 656, 568, 553, 681, 713, 272,
    552, 627, 539, 873, 713, 688, 631, 688, 616, 594, 597, 648, 637, 887, 627, 601, 599, 265, 411, 265, 418,
    451, 309, 544, 562, 523, 564, 530, 348, 562, 551, 243, 239, 507, 243, 877, 552, 570, 562, 568, 339, 516,
    327, 551, 484, 751, 496, 473, 496, 338, 244, 338, 680, 525, 562, 582, 669, 261, 656, 781, 534, 571, 572,
    354, 357, 200, 200, 337,
  ],
  medium: [
    249, 268, 324, 610, 568, 734, 639, 169, 349, 353, 442, 558, 220, 329, 279, 396, 568, 568, 568, 568, 568,
    568, 568, 568, 568, 568, 265, 238, 508, 560, 521, 487, 895, 666, 631, 653, 653, 565, 550, 681, 711, 282,
    555, 630, 542, 875, 710, 690, 640, 690, 625, 604, 607, 652, 647, 880, 633, 609, 603, 274, 418, 274, 428,
    451, 322, 542, 563, 524, 565, 537, 354, 567, 555, 256, 250, 522, 256, 871, 556, 569, 563, 568, 352, 517,
    333, 556, 495, 743, 503, 487, 503, 335, 251, 335, 665, 532, 568, 589, 706, 282, 645, 773, 534, 571, 564,
    385, 389, 217, 219, 350,
  ],
  bold: [
    249, 272, 321, 596, 574, 738, 656, 162, 351, 353, 454, 546, 245, 388, 291, 374, 574, 574, 574, 574, 574,
    574, 574, 574, 574, 574, 282, 262, 509, 572, 517, 498, 895, 673, 638, 655, 650, 563, 548, 681, 707, 292,
    559, 635, 542, 876, 707, 690, 646, 690, 638, 615, 619, 658, 654, 875, 636, 619, 606, 278, 422, 278, 438,
    447, 331, 536, 563, 522, 564, 541, 358, 571, 560, 265, 260, 534, 265, 866, 560, 565, 563, 565, 365, 515,
    338, 560, 506, 735, 509, 502, 509, 331, 253, 331, 649, 536, 574, 595, 740, 301, 632, 763, 531, 570, 556,
    406, 409, 229, 234, 359,
  ],
};

/**
 * Gives the place of a letter, which is the same in all three rows of widths. A letter added above
 * needs a width at that place in each row.
 */
const places = new Map(Array.from(letters, (letter, at) => [letter, at]));
const ZERO_WIDTH_SPACE = '\u200b';
/**
 * From here on a letter without a width of its own counts as a full square.
 */
const FIRST_OF_CHINESE = '\u2e80';

export interface TextStyle {
  size: number;
  weight: number;
  lineHeight?: number;
  /** The most lines; any number when absent. */
  lines?: number;
}

function widthOf(text: string, { size, weight }: TextStyle): number {
  // Weights in between take the row below them: 550 is measured as medium, 450 as regular.
  const ofWeight = weight >= 600 ? widths.bold : weight >= 500 ? widths.medium : widths.regular;
  let width = 0;
  for (const letter of text) {
    if (letter === ZERO_WIDTH_SPACE) continue;
    // A letter that isn't in the table is looked up at -1, which gives `undefined` and so leads to
    // the estimate. An "a" in regular at size 20 takes 544 * 20 / 1000 = 10.88.
    width += ofWeight[places.get(letter) ?? -1] ?? (letter >= FIRST_OF_CHINESE ? 1000 : 560);
  }
  return (width * size) / 1000;
}

/** The width of each line; a word is broken only where it alone is too wide. */
function linesOf(text: string, limit: number, style: TextStyle): number[] {
  const lines: number[] = [];
  for (const paragraph of text.split('\n')) {
    let line = 0;
    let blank = 0;
    // Cuts into words, runs of blanks, zero-width spaces and single letters from the Chinese range
    // on. A line may break between any two of these, so "ab中文" can break before either Chinese
    // letter.
    for (const word of paragraph.match(/\u200b|[\u2e80-\uffff]|[^\s\u200b\u2e80-\uffff]+|\s+/g) ?? []) {
      const width = widthOf(word, style);
      if (/^\s+$/.test(word)) {
        // Blanks are held back until a word follows on the same line, so those at the end of a
        // line don't widen it.
        blank += width;
        continue;
      }
      // The hundredth allows for rounding, so a text fits into the width that was measured for it.
      if (line > 0 && line + blank + width > limit + 0.01) {
        lines.push(line);
        line = 0;
        blank = 0;
      }
      line += blank + width;
      blank = 0;
      // With a limit of 100, a word 250 wide gives lines of 100, 100 and 50. The second condition
      // keeps a limit of 0 from looping forever; there the word just runs over.
      while (line > limit + 0.01 && limit > style.size / 2) {
        lines.push(limit);
        line -= limit;
      }
    }
    // Also for an empty paragraph, which takes up a line. So there is at least one line, and the
    // maximum in `textSize` has something to work on.
    lines.push(line);
  }
  return lines;
}

/** What a text takes of the width that it may have. */
export function textSize(text: string, limit: number, style: TextStyle): { width: number; height: number } {
  const lines = linesOf(text, limit, style);
  // Without `lines`, or with 0, all of them are shown.
  const shown = lines.slice(0, style.lines || undefined);
  // A text that is cut off fills its last line.
  const widest = shown.length < lines.length ? limit : Math.max(...shown);
  // Rounded up, but not beyond the limit. Without a line height, size 14 gives lines of 17, from
  // 16.408, so two lines are 34 high.
  return {
    width: Math.min(Math.ceil(widest), limit),
    height: shown.length * (style.lineHeight || Math.ceil(style.size * 1.172)),
  };
}
