/** Pictures shipped with the app, as the image loaders take them. */
export const missingPicture = require('./images/NO-PIC-BIG.png') as number;
/**
 * Metro turns the require of an image into a number, the asset's id, which React Native's Image
 * takes as its source. The cast only tells TypeScript so; nothing checks it.
 */
export const loadingPicture = require('./images/loadingError.png') as number;
export const networkPicture = require('./images/network.png') as number;
/**
 * These ids are given out while the bundle runs, so another build may number the pictures
 * differently. Pass them on within the app, but do not store them.
 */
export const noDataPicture = require('./images/no_data.png') as number;
export const noSelectedProductsPicture = require('./images/selected-products-empty.png') as number;
export const promotionPicture = require('./images/promotion.png') as number;
/** An opened carton. */
export const mantissaPicture = require('./images/box-open.png') as number;
/** A price above or below that of the customer's type. */
export const priceAbovePicture = require('./images/long-arrow-up.png') as number;
export const priceBelowPicture = require('./images/long-arrow-down.png') as number;
/**
 * Paths are relative to this module and resolved when bundling, so a moved picture breaks the
 * build and not a screen.
 */
export const returnUnavailablePicture = require('./images/sale-order/return-unavailable.png') as number;
/** What can be done with a document, in its sheet of actions. */
export const editPicture = require('./images/edit.png') as number;
export const copyPicture = require('./images/copy.png') as number;
export const deletePicture = require('./images/delete.png') as number;
export const wechatPicture = require('./images/wechat.png') as number;
export const whatsappPicture = require('./images/whatsapp.png') as number;
/**
 * Letter case in file names varies from picture to picture. It must match the file exactly, or the
 * path fails on a file system that tells the cases apart.
 */
export const printOrderPicture = require('./images/PrintOrder.png') as number;
export const printInvoicePicture = require('./images/PrintInvoiceOut.png') as number;
export const detailPicture = require('./images/detail.png') as number;
export const listPicture = require('./images/list.png') as number;
export const completePicture = require('./images/complete.png') as number;
export const salePicture = require('./images/sale.png') as number;
/** Ways of paying. */
export const paymentPictures = {
  cash: require('./images/sale-order/sale-order-payment-cash.png') as number,
  check: require('./images/sale-order/sale-order-payment-check.png') as number,
  transfer: require('./images/sale-order/sale-order-payment-transfer.png') as number,
  card: require('./images/sale-order/sale-order-payment-card.png') as number,
  other: require('./images/sale-order/sale-order-payment-other.png') as number,
};
