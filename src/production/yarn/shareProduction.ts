import { openHostPage } from '#/bridge/openHostPage';
import { recordOf } from '#/data/serverValues';
import { isAccepted, messageText } from '#/network/answers';
import { type ApiEnvelope, isNetworkRequestError } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { textOf } from '#/utils/textOf';
import { productionPictureUrls } from './productionPictures';
import { readPictures, texts } from './yarnProduction';

const HOST_MODULE = 'NativeYarnProductionDetail';

const chineseTexts = {
  requesting: '请求数据中...',
  offline: '网络异常,请检查网络',
  refused: '请求失败',
};

/**
 * Hands an order, or one of its process orders, to the host for sharing, once the server has made its page. Who has left
 * the `screen` meanwhile is spared it: the host's page would cover another one.
 */
export async function shareOnWechat(
  screen: { isFocused(): boolean },
  request: () => Promise<ApiEnvelope>,
  told: typeof chineseTexts = chineseTexts,
): Promise<void> {
  const { settings, actions } = useAppStore.getState();
  actions.showLoadingToast(told.requesting);
  // It fails only where the app is too old, which the user has been told.
  const answer = await request().catch(() => undefined);
  actions.hideToast();
  if (!answer || !screen.isFocused()) return;
  if (isAccepted(answer)) {
    openHostPage(HOST_MODULE, 'wechatShareAction', sharedPage(answer, settings));
  } else {
    const isOffline = isNetworkRequestError(answer);
    actions.showToast({ message: isOffline ? told.offline : messageText(answer.info) || told.refused });
  }
}

/** `url` names another page of the order than its whole view. */
export function printYarnProduction(orderID: string, url = 'YarnProduction/view'): void {
  openHostPage(HOST_MODULE, 'printAction', { url, orderID });
}

function sharedPage(
  answer: ApiEnvelope,
  settings: Parameters<typeof productionPictureUrls>[1],
): Record<string, string> {
  const rs = recordOf(answer.rs);
  const order = texts(rs, [
    'system_name',
    'production_order_no',
    'process_order_no',
    'client_name',
    'brand_name',
    'product_no',
    'fdml_sum_quantity',
  ]);
  const pictures = [...readPictures(rs.product_pics), ...readPictures(rs.brand_pics)];
  const brand = order.brand_name && `，${order.brand_name}`;
  return {
    // A process order is told with the number of its order, too.
    title: `${order.system_name}:${order.process_order_no || order.production_order_no}`,
    descriptionInfo: `${order.client_name}${brand}\n${order.product_no}，${order.fdml_sum_quantity}`,
    file_url: productionPictureUrls(pictures.slice(0, 1), settings)[0] ?? '',
    shareUrl: textOf(answer.share_url),
  };
}
