/*
 * Splits a text at each place where the search term occurs and draws those pieces in another
 * colour, after an optional label that is never searched.
 */
import type { StyleProp, TextStyle } from 'react-native';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  /** Before the text, never highlighted. */
  label?: string;
  text: string;
  term: string;
  numberOfLines?: number;
  style?: StyleProp<TextStyle>;
}

/** Draws what was searched for in orange. */
export function HighlightedText({ label, text, term, numberOfLines, style }: Props) {
  return (
    <Text numberOfLines={numberOfLines} style={style}>
      {label}
      {highlightedSegments(text, term).map(({ at, part, isMatch }) =>
        isMatch ? (
          <Text key={at} style={highlight}>
            {part}
          </Text>
        ) : (
          part
        ),
      )}
    </Text>
  );
}

interface Segment {
  /**
   * Offset of the piece in the whole text; no two pieces share one, so it serves as React key.
   */
  at: number;
  part: string;
  isMatch: boolean;
}

/**
 * Ignores case but cuts the pieces from the original text: "Iva Moda" with "O" gives "Iva M" at 0,
 * the match "o" at 5 and "da" at 6. An empty term gives the whole text as one unmarked piece, an
 * empty text gives none.
 */
export function highlightedSegments(text: string, term: string): Segment[] {
  const segments: Segment[] = [];
  const add = (from: number, to: number, isMatch: boolean) => {
    // Leaves out empty pieces, such as the one before a match at the very start.
    if (to > from) segments.push({ at: from, part: text.slice(from, to), isMatch });
  };
  let at = 0;
  if (term !== '') {
    const searched = text.toLowerCase();
    const wanted = term.toLowerCase();
    for (let found = searched.indexOf(wanted); found >= 0; found = searched.indexOf(wanted, at)) {
      add(at, found, false);
      add(found, found + term.length, true);
      // Goes on behind the match, so matches don't overlap: "aa" in "aaa" marks the first two
      // letters.
      at = found + term.length;
    }
  }
  add(at, text.length, false);
  return segments;
}

const highlight = { color: normalColors.warning };
