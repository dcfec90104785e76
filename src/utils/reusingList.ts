/** Hands out the former list while the next one holds the same entries: whoever follows it needn't redraw. */
export function reusingList<Entry>(): (next: Entry[]) => Entry[] {
  let former: Entry[] = [];
  return next => {
    if (next.length !== former.length || next.some((entry, at) => entry !== former[at])) former = next;
    return former;
  };
}
