import { openHostPage } from '#/bridge/openHostPage';

/** What the host does with an order of the older view, by the number that it knows it under. */
const menuTypes: Record<string, number> = {
  deleted: 2,
  wechat: 3,
  whatsapp: 4,
  cmr: 5,
  sticker: 6,
  waybill: 7,
  invoice: 8,
  returnInvoice: 9,
  order: 10,
};

/** Parameters without a value are left out. */
export function openSaleDetailHostPage(action: string, orderID: string, params: object = {}): void {
  const menuType = menuTypes[action];
  openHostPage('NativeSaleOrderDetail', 'moreButtonTapAction', { menuType, orderID, ...params });
}
