import type { Action } from './businessServer';

const notices = [
  ['push_notify_app_sale_order', 'appsale_order_role_id'],
  ['push_notify_wait_audit_client', 'wait_audit_client_role_id'],
  ['push_notify_sale_order', 'sale_order_role_id'],
  ['push_notify_instock', 'instock_role_id'],
  ['push_notify_today_analysis', 'today_analysis_role_id'],
  ['push_notify_storage', 'storage_role_id'],
  ['push_notify_update_docs', 'update_docs_role_id'],
  ['push_notify_delete_docs', 'delete_docs_role_id'],
] as const;

export const configurationActions: Record<string, Action> = {
  '/Ajax/getConfigToApp': () => ({
    rs: Object.fromEntries(
      notices.flatMap(([flag, roles]) => [
        [flag, '1'],
        [roles, '1, 2'],
      ]),
    ),
  }),
};
