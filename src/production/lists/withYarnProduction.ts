/*
 * Lays a freshly read yarn order over its row in the list and returns a new row, leaving the old
 * one untouched. Whatever isn't named here, such as the row's id and date, stays as it was listed.
 */
import type { t } from '#/bridge/platform';
import type { PicPath } from '#/store/useAppStore';
import { buildYarnProcessFlow } from '../yarn/processFlow';
import type { YarnProduction } from '../yarn/yarnProduction';
import type { ProductionListItem } from './productionListItem';

/** A listed order after the order itself has changed. */
export function withYarnProduction(
  listed: ProductionListItem,
  order: YarnProduction,
  { uploads_path, sys_path, upload_dir }: PicPath,
  translate: typeof t,
): ProductionListItem {
  // Undefined for an order without pictures: the row then shows none, and the `?.` below keeps the
  // folder lookup from throwing.
  const [picture] = order.product_pics;
  return {
    ...listed,
    process_list: buildYarnProcessFlow(order, translate),
    pics: picture,
    // The order's own pictures come without it.
    pics_path: listed.pics
      ? listed.pics_path
      : uploads_path + sys_path + (upload_dir[picture?.relation_type ?? ''] ?? ''),
    client_id: order.client_id || listed.client_id,
    client_name: order.client_name,
    product_id: order.product_id || listed.product_id,
    product_no: order.product_no,
    is_urgent: order.is_urgent,
    yarn_production_state: order.yarn_production_state,
    default_locate_process: order.default_locate_process,
  };
}
