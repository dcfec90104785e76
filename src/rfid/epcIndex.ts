import { normalizedEpc } from '#/order/lines/normalizedEpc';

/** Where an order holds a tag. */
export interface EpcEntry {
  epc: string;
  /** Of the line. */
  position: number;
  /** Among the line's tags. */
  tagIndex: number;
  /** Its piece can be taken off again. */
  deductible: boolean;
}

type EntriesByText = Map<string, EpcEntry[]>;

/**
 * Finds tags also by a code that is cut short, or by one that is longer than the stored one: readers and servers
 * don't all give the whole code. However many there are, a look takes as long as there are different lengths.
 */
export class EpcIndex {
  private readonly byEpc: EntriesByText = new Map();
  /** How many codes there are of each length. */
  private readonly lengths = new Map<number, number>();
  /** By their beginnings, for each length of code that was ever looked for. */
  private readonly byBeginning = new Map<number, EntriesByText>();

  add(entry: EpcEntry): void {
    const { length } = entry.epc;
    this.lengths.set(length, (this.lengths.get(length) ?? 0) + 1);
    put(this.byEpc, entry.epc, entry);
    for (const [cut, entries] of this.byBeginning) {
      if (length > cut) put(entries, entry.epc.slice(0, cut), entry);
    }
  }

  remove({ epc, position, tagIndex }: Omit<EpcEntry, 'deductible'>): void {
    const entry = this.byEpc.get(epc)?.find(own => own.position === position && own.tagIndex === tagIndex);
    if (!entry) return;
    const left = (this.lengths.get(epc.length) ?? 0) - 1;
    if (left > 0) this.lengths.set(epc.length, left);
    else this.lengths.delete(epc.length);
    take(this.byEpc, epc, entry);
    for (const [cut, entries] of this.byBeginning) {
      if (epc.length > cut) take(entries, epc.slice(0, cut), entry);
    }
  }

  /** The first in the order of the lines. */
  find(epc: string, deductibleOnly = false): EpcEntry | undefined {
    const wanted = normalizedEpc(epc);
    if (wanted === '') return undefined;
    let first: EpcEntry | undefined;
    const consider = (entries: EpcEntry[] | undefined) => {
      for (const entry of entries ?? []) {
        if ((entry.deductible || !deductibleOnly) && (!first || isEarlier(entry, first))) first = entry;
      }
    };
    for (const length of this.lengths.keys()) {
      if (length <= wanted.length) consider(this.byEpc.get(wanted.slice(0, length)));
    }
    consider(this.beginningsOf(wanted.length).get(wanted));
    return first;
  }

  private beginningsOf(cut: number): EntriesByText {
    const known = this.byBeginning.get(cut);
    if (known) return known;
    const beginnings: EntriesByText = new Map();
    for (const [epc, entries] of this.byEpc) {
      if (epc.length > cut) for (const entry of entries) put(beginnings, epc.slice(0, cut), entry);
    }
    this.byBeginning.set(cut, beginnings);
    return beginnings;
  }
}

function put(entries: EntriesByText, text: string, entry: EpcEntry): void {
  const own = entries.get(text);
  if (own) own.push(entry);
  else entries.set(text, [entry]);
}

function take(entries: EntriesByText, text: string, entry: EpcEntry): void {
  const left = entries.get(text)?.filter(own => own !== entry) ?? [];
  if (left.length > 0) entries.set(text, left);
  else entries.delete(text);
}

function isEarlier(a: EpcEntry, b: EpcEntry): boolean {
  return a.position === b.position ? a.tagIndex < b.tagIndex : a.position < b.position;
}
