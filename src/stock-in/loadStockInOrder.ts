/*
 * Loads a saved stock-in for editing or viewing and fills in what the answer leaves blank. Both
 * loaders fetch and map the answer first, then pass the draft through the same completion step,
 * which looks up warehouse names and, for viewing, pictures. These look-ups run side by side and
 * may fail one by one without failing the load, whereas a refused request throws. Names and
 * pictures that the draft already has are kept.
 */
import { fetchDefaultInstockWarehouse } from '#/instock-lookups/instockLookups';
import { failureText, isAccepted } from '#/network/answers';
import { httpClient } from '#/network/HttpClient';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderDraftLoadArgs } from '#/order/draft/OrderWorkflowConfig';
import { readFixedConfig } from '#/order/lines/configReading';
import { inventoryUserIdFromConfig } from '#/order/lines/inventoryUser';
import type { OrderItem } from '#/order/lines/OrderItem';
import { trimmedText } from '#/utils/textOf';
import { stockInOf, withStockIn } from './stockInModule';
import { mapStockInOrderEditResponseToDraft } from './stockInResponseMapping';
import { getStorageProductColorPic } from './storageLookups';

/**
 * Skips the picture look-ups, unlike the view below.
 */
export async function loadStockInOrderEditDraft(args: OrderDraftLoadArgs): Promise<OrderDraft> {
  return fillStockInOrderLocalFallbacks(await load('edit', args), false);
}

export async function loadStockInOrderViewDraft(args: OrderDraftLoadArgs): Promise<OrderDraft> {
  return fillStockInOrderLocalFallbacks(await load('view', args));
}

/** Fails with what the server, or the way to it, has to say. */
async function load(
  action: 'edit' | 'view',
  { orderId, routeParams }: OrderDraftLoadArgs,
): Promise<OrderDraft> {
  const query = { id: orderId, sys_id: routeParams.sys_id };
  // The client's own toast is turned off because a refusal is thrown below for the caller to deal
  // with.
  const answer = await httpClient.get(`/Instock/${action}`, query, { showToast: false });
  if (!isAccepted(answer)) throw new Error(failureText(answer, t('request_failed')));
  return mapStockInOrderEditResponseToDraft(answer);
}

/** Names of warehouses, and pictures, that the server leaves to the phone's database. */
export async function fillStockInOrderLocalFallbacks(
  draft: OrderDraft,
  withPictures = true,
): Promise<OrderDraft> {
  const head = stockInOf(draft);
  const headId = trimmedText(head.warehouseId);
  const headName = trimmedText(head.warehouseName);
  // The head is treated like one more line, so its warehouse is looked up together with theirs. A
  // line without a warehouse id adds only an empty text, which is filtered out below.
  const nameless = [{ warehouseId: headId, warehouseName: headName }, ...draft.items]
    .filter(({ warehouseName }) => trimmedText(warehouseName) === '')
    .map(({ warehouseId }) => trimmedText(warehouseId));
  const [names, pictures] = await Promise.all([
    warehouseNames([...new Set(nameless)].filter(id => id !== '')),
    withPictures ? linePictures(draft.items) : undefined,
  ]);
  return {
    ...draft,
    ...withStockIn(draft, { warehouseName: headName || names.get(headId) || '' }),
    items: draft.items.map(item => {
      // A line without a warehouse belongs to that of the head.
      const warehouseId = trimmedText(item.warehouseId) || headId;
      const ownName = trimmedText(item.warehouseName) || names.get(warehouseId);
      // With head 5 called "Main", a line without id or name gets id 5; no name was looked up for
      // it, so it takes "Main" from the head. A line of an unknown warehouse 8 gets an empty name,
      // not the head's.
      return {
        ...item,
        warehouseId,
        warehouseName: ownName || (warehouseId === headId ? headName : ''),
        imageFileUrl: item.imageFileUrl ?? (item.imageUrl ? undefined : pictures?.get(pictureKey(item))),
      };
    }),
  };
}

async function warehouseNames(ids: readonly string[]): Promise<Map<string, string>> {
  const userId = inventoryUserIdFromConfig(readFixedConfig);
  // Each failure is caught by itself, so one warehouse that can't be read leaves only its own name
  // empty. Results are matched with ids by position.
  const found = await Promise.all(ids.map(id => fetchDefaultInstockWarehouse(id, userId).catch(() => null)));
  return new Map(ids.map((id, at) => [id, found[at]?.value ?? '']));
}

/** One look-up for all lines of a product's colour. */
async function linePictures(items: readonly OrderItem[]): Promise<Map<string, string>> {
  // Lines of one product and colour share a key, so ten sizes of it cost one look-up. Lines that
  // already have a picture of either kind are left out.
  const wanted = new Map<string, OrderItem>();
  for (const item of items) {
    if (item.productId && !item.imageFileUrl && !item.imageUrl) wanted.set(pictureKey(item), item);
  }
  const found = await Promise.all(
    [...wanted].map(async ([key, { productId = '', colorId }]) => {
      // A line without a colour asks with "0", while its key keeps the colour empty.
      const [picture] = await getStorageProductColorPic(productId, colorId || '0').catch(() => []);
      return [key, trimmedText(picture?.file_url)] as const;
    }),
  );
  // Empty addresses are dropped, so that such a line gets undefined and not an empty imageFileUrl.
  return new Map(found.filter(([, fileUrl]) => fileUrl !== ''));
}

/**
 * Used both to store and to find a picture, so the two must keep sharing it: product 7 in colour 3
 * is "7-3", without a colour "7-".
 */
function pictureKey({ productId = '', colorId = '' }: OrderItem): string {
  return `${productId}-${colorId}`;
}
