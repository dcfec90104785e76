/*
 * Loads the colours, sizes, supplier and price of one product, and hands out load so that the
 * caller can try again. Each load asks isCurrent after its wait and sets no state once it has been
 * overtaken. readGoods gathers the parts and fills the gaps.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { latestOnly } from '#/utils/latestOnly';
import {
  getStorageProductColors,
  getStorageProductSizes,
  type StorageOptionRow,
  type StorageProductRow,
} from '../storageLookups';
import type { ProductGoods } from './storageCells';
import { noSupplier, priceOnPhone, supplierOfProduct } from './storageSuppliers';

const unnamed: StorageOptionRow = { id: '', value: '', no: '', picUrl: '' };

/** What a product comes in, from the phone's database. */
export function useProductGoods(product: StorageProductRow) {
  const hasOwnSupplier = useAppFixedConfig().boolValueForNestedKeyPath('config.product_factory', '1');
  const [goods, setGoods] = useState<ProductGoods>();
  const [hasFailed, setFailed] = useState(false);
  const [latest] = useState(latestOnly);

  async function load(): Promise<void> {
    const isCurrent = latest.next();
    setFailed(false);
    // A failure is logged and leaves read undefined, which sets hasFailed below. Goods from an
    // earlier load stay in place.
    const read = await readGoods(product, hasOwnSupplier).catch(error =>
      console.error('[StorageProductPicker]', error),
    );
    if (!isCurrent()) return;
    if (read) setGoods(read);
    else setFailed(true);
  }

  // load is a new function on each render; as an effect event it can be called without making the
  // effect run again each time.
  const begin = useEffectEvent(load);
  useEffect(() => {
    void begin();
    return latest.cancel;
  }, [latest]);
  return { goods, hasFailed, load };
}

async function readGoods(
  { id, instock_price }: StorageProductRow,
  hasOwnSupplier: boolean,
): Promise<ProductGoods> {
  // One failed lookup fails the whole load. With noSupplier the currency is empty, so priceOnPhone
  // keeps the product's price.
  const [colors, sizes, supplier] = await Promise.all([
    getStorageProductColors(id),
    getStorageProductSizes(id),
    hasOwnSupplier ? supplierOfProduct(id) : noSupplier,
  ]);
  return {
    colors: colors.length === 0 ? [unnamed] : colors,
    sizes: sizes.length === 0 ? [unnamed] : sizes,
    supplier,
    price: priceOnPhone(instock_price, supplier),
  };
}
