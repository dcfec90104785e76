import { typedDecimal } from '#/utils/numberText';
import { generateUniqueKey } from '#/utils/randomText';
import type { ColorRow } from './colorRows';
import { quantityOf, sumOfQuantities } from './quantities';

/** Send-outs as they are edited, in the form and in the popups of list and detail. */

export interface OutsourcingRow {
  company: { id: string; value: string };
  /** In the user's form. */
  date: string;
  price: string;
  /** The factory that was chosen has a price of its own, which is still on its way: until then it is the former one's. */
  isPriceAwaited?: boolean;
  mark: string;
  key: string;
  outingData: SendOutQuantity[];
}

export interface SendOutQuantity {
  /** The colour row's id. */
  key: string;
  quantity: string;
}

type Quantities = Pick<OutsourcingRow, 'outingData'>;

export function newSendOut(date: string, outingData: SendOutQuantity[]): OutsourcingRow {
  return {
    company: { id: '', value: '' },
    date,
    price: '',
    mark: '',
    key: generateUniqueKey(),
    outingData,
  };
}

export function quantityOfRow({ outingData }: Quantities, rowId: string): string {
  return outingData.find(({ key }) => key === rowId)?.quantity ?? '';
}

export function sumOfSendOut({ outingData }: Quantities): number {
  return sumOfQuantities(outingData.map(({ quantity }) => quantity));
}

/** A typed name alone names no factory. */
export function hasFactory({ company }: OutsourcingRow): boolean {
  return company.id !== '' && company.value.trim() !== '';
}

/** Why the first faulty send-out can't be stored. One with neither factory nor quantities can. */
export function sendOutIssue(sendOuts: readonly OutsourcingRow[]): string | undefined {
  for (const sendOut of sendOuts) {
    const isEmpty = sumOfSendOut(sendOut) <= 0;
    if (!isEmpty && !hasFactory(sendOut)) return '工序公司必填';
    if (isEmpty && hasFactory(sendOut)) return '外发数量必填';
  }
  return undefined;
}

/** What the send-outs leave of each row; `nothing` where that is no quantity. */
export function remaindersOf(
  rows: readonly Pick<ColorRow, 'id' | 'quantity'>[],
  sendOuts: readonly OutsourcingRow[],
  nothing: '' | '0',
): SendOutQuantity[] {
  return rows.map(({ id, quantity }) => {
    const sentOut = sendOuts.flatMap(({ outingData }) => outingData.filter(({ key }) => key === id));
    const left = sumOfQuantities([quantity, ...sentOut.map(sent => -quantityOf(sent.quantity))]);
    return { key: id, quantity: left > 0 ? String(left) : nothing };
  });
}

/** A quantity as typed; a send-out without that row takes none. */
export function withTypedQuantity(
  sendOuts: readonly OutsourcingRow[],
  index: number,
  rowId: string,
  quantity: string,
): OutsourcingRow[] {
  return sendOuts.map((sendOut, at) => {
    if (at !== index) return sendOut;
    const outingData = sendOut.outingData.map(entry =>
      entry.key === rowId ? { ...entry, quantity } : entry,
    );
    return { ...sendOut, outingData };
  });
}

export type ChangeSendOuts = (change: (current: OutsourcingRow[]) => OutsourcingRow[]) => void;

export function withSendOut(
  sendOuts: readonly OutsourcingRow[],
  key: string,
  patch: Partial<OutsourcingRow>,
): OutsourcingRow[] {
  return sendOuts.map(sendOut => (sendOut.key === key ? { ...sendOut, ...patch } : sendOut));
}

export type TypedPrice = Pick<OutsourcingRow, 'price' | 'isPriceAwaited'>;

export function typedPrice(text: string): TypedPrice {
  return { price: typedDecimal(text), isPriceAwaited: false };
}

export function awaitsPrice(sendOuts: readonly OutsourcingRow[]): boolean {
  return sendOuts.some(({ isPriceAwaited }) => isPriceAwaited);
}

/** The factory's price follows, unless the send-out has another factory by then, or a price that was typed. */
export async function chooseFactory(
  change: ChangeSendOuts,
  key: string,
  company: OutsourcingRow['company'],
  lookUpPrice: (factoryId: string) => Promise<string | undefined>,
): Promise<void> {
  change(current => withSendOut(current, key, { company, isPriceAwaited: true }));
  // It fails only where the app is too old, which the user has been told.
  const price = await lookUpPrice(company.id).catch(() => undefined);
  change(current =>
    current.map(sendOut =>
      sendOut.key === key && sendOut.company.id === company.id && sendOut.isPriceAwaited
        ? { ...sendOut, price: price ?? sendOut.price, isPriceAwaited: false }
        : sendOut,
    ),
  );
}
