/*
 * Splits a text at each occurrence of a term, regardless of case, and draws the matches in their
 * own Text.
 */
import { Text } from './Text';
import { normalColors } from './theme';

interface Props {
  text: string;
  term: string;
}

/** Draws what was searched for in orange. Stands in the text that gives it its looks. */
export function HighlightedText({ text, term }: Props) {
  // An empty term would be found at the same place for ever.
  if (term === '') return text;
  return highlightedSegments(text, term).map(({ at, part, isMatch }) =>
    isMatch ? (
      <Text key={at} style={highlight}>
        {part}
      </Text>
    ) : (
      part
    ),
  );
}

interface Segment {
  at: number;
  part: string;
  isMatch: boolean;
}

/**
 * "Red shirt, red" with "red" gives "Red" at 0, " shirt, " at 3 and "red" at 11; the pieces keep
 * the original case.
 */
function highlightedSegments(text: string, term: string): Segment[] {
  const segments: Segment[] = [];
  const add = (from: number, to: number, isMatch: boolean) => {
    if (to > from) segments.push({ at: from, part: text.slice(from, to), isMatch });
  };
  const searched = text.toLowerCase();
  const wanted = term.toLowerCase();
  let at = 0;
  for (let found = searched.indexOf(wanted); found >= 0; found = searched.indexOf(wanted, at)) {
    add(at, found, false);
    add(found, found + term.length, true);
    at = found + term.length;
  }
  add(at, text.length, false);
  return segments;
}

const highlight = { color: normalColors.warning };
