import { useEffect, useEffectEvent, useState } from 'react';
import { isAccepted, messageText } from '#/network/answers';
import { useLoadingToast } from '#/ui/toast/useLoadingToast';
import { latestOnly } from '#/utils/latestOnly';
import { getStorageEdit } from '../storageApi';
import { buildFormFromEdit, createInitialForm, orderRecordOf, type StorageEditForm } from './storageEditForm';
import { fillProductPicsFromLocal } from './storageEditLine';
import { askSupplierPrices, awaitsPrice, withSupplierPrices } from './supplierPrices';

type Loading = 'loading' | 'ready' | { failure: string };

/** The form of a new stock-in, or with an id that of a saved one. */
export function useStorageEditForm(orderId: string) {
  const [form, setForm] = useState(createInitialForm);
  const [loading, setLoading] = useState<Loading>(orderId === '' ? 'ready' : 'loading');
  const [latest] = useState(latestOnly);

  async function load(): Promise<void> {
    const isCurrent = latest.next();
    setLoading('loading');
    // It fails only where the app is too old, which the user has been told.
    const answer = await getStorageEdit({ id: orderId }).catch(() => undefined);
    const record = isAccepted(answer) ? orderRecordOf(answer) : undefined;
    const loaded = record && buildFormFromEdit(record);
    const products = loaded && (await fillProductPicsFromLocal(loaded.products));
    if (!isCurrent()) return;
    if (loaded && products) {
      setForm({ ...loaded, id: loaded.id || orderId, products });
      setLoading('ready');
    } else setLoading({ failure: messageText(answer?.info) || '网络异常,点击重试' });
  }

  const begin = useEffectEvent(() => {
    if (orderId !== '') void load();
  });
  useEffect(() => {
    begin();
    return latest.cancel;
  }, [latest]);

  const changeProducts = (update: (lines: StorageEditForm['products']) => StorageEditForm['products']) =>
    setForm(current => ({ ...current, products: update(current.products) }));

  const { products } = form;
  async function askPrices(): Promise<StorageEditForm> {
    if (!products.some(awaitsPrice)) return form;
    // It fails only where the app is too old, which the user has been told.
    const prices = await askSupplierPrices(products).catch(() => new Map());
    if (prices.size > 0) changeProducts(lines => withSupplierPrices(lines, prices));
    return { ...form, products: withSupplierPrices(products, prices) };
  }
  const askPricesOfLines = useEffectEvent(askPrices);
  useEffect(() => {
    void products;
    void askPricesOfLines();
  }, [products]);

  const [isPricing, setPricing] = useState(false);
  useLoadingToast(isPricing ? '加载中...' : undefined);

  return {
    form,
    loading,
    load,
    /** The form once its new lines have their prices; until then nothing else can be touched. */
    async priced(): Promise<StorageEditForm> {
      setPricing(products.some(awaitsPrice));
      return askPrices().finally(() => setPricing(false));
    },
    change: (changes: Partial<StorageEditForm>) => setForm(current => ({ ...current, ...changes })),
    changeProducts,
  };
}
