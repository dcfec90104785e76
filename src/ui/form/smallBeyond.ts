import { normalStyles } from '../theme';

/** Makes a text small that is too long for its place. */
export function smallBeyond(text: string, longest = Number.POSITIVE_INFINITY) {
  return text.length > longest && normalStyles.smallText;
}
