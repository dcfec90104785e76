import { fetchStockInRfidAssociationPurchasePriceList } from '#/rfid/stockInRfidPurchasePrices';
import { supplierKey } from './storageEditGroups';
import type { StorageEditLine } from './storageEditLine';

type Lines = readonly StorageEditLine[];

/** By supplier and product; undefined where the supplier has none. */
export type SupplierPrices = ReadonlyMap<string, number | undefined>;

export function awaitsPrice({ isPriceAwaited, factory, currency }: StorageEditLine): boolean {
  return isPriceAwaited === true && factory.id !== '' && currency.id !== '';
}

/** What the suppliers take for new goods, in the currency of their lines. Those that nobody answered for are missing. */
export async function askSupplierPrices(lines: Lines): Promise<SupplierPrices> {
  const awaiting = lines.filter(awaitsPrice);
  const suppliers = new Map(awaiting.map(line => [supplierKey(line), line]));
  const answers = await Promise.all(
    [...suppliers].map(async ([key, { factory, currency }]) => {
      const asked = awaiting.filter(line => supplierKey(line) === key);
      const { requestSucceeded, prices } = await fetchStockInRfidAssociationPurchasePriceList({
        productIds: asked.map(({ product }) => product.id),
        supplierId: factory.id,
        currencyId: currency.id,
      });
      if (!requestSucceeded) return [];
      return asked.map(line => [goodsKey(line), prices.get(line.product.id)] as const);
    }),
  );
  return new Map(answers.flat());
}

/** Without an answer a line goes on waiting. */
export function withSupplierPrices(lines: Lines, prices: SupplierPrices): StorageEditLine[] {
  return lines.map(line => {
    const key = goodsKey(line);
    if (!awaitsPrice(line) || !prices.has(key)) return line;
    return { ...line, price: String(prices.get(key) ?? line.price), isPriceAwaited: false };
  });
}

function goodsKey(line: StorageEditLine): string {
  return `${supplierKey(line)}#${line.product.id}`;
}
