/*
 * Decides which kinds of message a user can be offered, from a table that ties each kind to its
 * text, its server settings and the names that the iOS and Android hosts give it. Kinds with
 * settings pass when their flag is on and the user's role is listed. The fixed ones have no
 * settings, so that filter drops them, and they are added again by rights once the factory chain
 * module is open. The result keeps the order of the table.
 */
import { hasRight } from '#/config/hasRight';
import { isFlagSet } from '#/utils/isFlagSet';
import { isRecord } from '#/utils/isRecord';

export interface MessageType {
  /**
   * Compared as a literal when rights are checked: 'supplierApply' has a branch of its own, and
   * any other fixed id falls under the production right.
   */
  id: string;
  /** Of the type's name among the texts. */
  key: string;
  /** The server's setting that switches it on, and the one that lists who receives it. */
  flag?: string;
  /**
   * Its value is a comma-separated text of role ids. An entry that lacks this or the flag never
   * passes the settings filter.
   */
  roles?: string;
  /** What hosts call messages of this type. */
  ios: readonly string[];
  android: readonly string[];
}

/** Between companies that work together; they depend on rights and not on settings. */
export const fixedMessageTypes: readonly MessageType[] = [
  {
    id: 'supplierApply',
    key: 'apply_supplier_account',
    ios: ['33'],
    android: ['factory_chain_production_order_apply'],
  },
  {
    id: 'factoryArrival',
    key: 'mc_type_factory_arrival',
    ios: ['31'],
    android: ['factory_chain_production_order_arrival'],
  },
  {
    id: 'factoryDelivery',
    key: 'mc_type_factory_delivery',
    ios: ['32'],
    android: ['factory_chain_production_order_delivery'],
  },
];

/**
 * The fixed types are spread in at the end, so a search through this list meets them too; they
 * must be declared above, since the spread runs when the module loads.
 */
export const messageTypes: readonly MessageType[] = [
  {
    id: 'preorder',
    key: 'new_order_notification',
    flag: 'push_notify_app_sale_order',
    roles: 'appsale_order_role_id',
    ios: ['0'],
    android: ['new_order'],
  },
  {
    id: 'client',
    key: 'mc_type_client',
    flag: 'push_notify_wait_audit_client',
    roles: 'wait_audit_client_role_id',
    ios: ['4'],
    android: ['pending_client'],
  },
  {
    id: 'sales',
    key: 'new_sales_order_notification',
    flag: 'push_notify_sale_order',
    roles: 'sale_order_role_id',
    ios: ['10'],
    android: ['new_sales'],
  },
  {
    id: 'stockin',
    key: 'new_receipt_notice',
    flag: 'push_notify_instock',
    roles: 'instock_role_id',
    ios: ['14'],
    android: ['new_storage'],
  },
  {
    id: 'daily',
    key: 'daily_business_overview',
    flag: 'push_notify_today_analysis',
    roles: 'today_analysis_role_id',
    ios: ['5'],
    android: ['daily_operation'],
  },
  {
    id: 'inactiveClient',
    key: 'customer_has_not_traded_for_a_long_time_warning',
    flag: 'push_notify_no_traded',
    roles: 'no_traded_role_id',
    ios: ['6'],
    android: ['long_time_no_deal'],
  },
  {
    id: 'unsalable',
    key: 'product_unsalable_warning',
    flag: 'push_notify_product_unsalable',
    roles: 'product_unsalable_role_id',
    ios: ['7'],
    android: ['product_unsalable'],
  },
  {
    id: 'stock',
    key: 'inventory_warning',
    flag: 'push_notify_storage',
    roles: 'storage_role_id',
    ios: ['8'],
    android: ['inventory_alert'],
  },
  {
    id: 'soldout',
    key: 'product_sold_out_notification',
    flag: 'push_notify_product_sold_out',
    roles: 'product_sold_out_role_id',
    ios: ['9'],
    android: ['product_sold_out'],
  },
  {
    id: 'edit',
    key: 'mc_type_edit',
    flag: 'push_notify_update_docs',
    roles: 'update_docs_role_id',
    ios: ['1', '11', '15', '18', '26'],
    android: [
      'update_order',
      'update_sales',
      'update_storage',
      'update_return_sale_order',
      'update_client_other_arrearages',
    ],
  },
  {
    id: 'delete',
    key: 'mc_type_delete',
    flag: 'push_notify_delete_docs',
    roles: 'delete_docs_role_id',
    ios: ['2', '12', '16', '19', '22', '25', '28', '29'],
    android: [
      'delete_order',
      'delete_sales',
      'delete_storage',
      'delete_return_sale_order',
      'delete_client_funds',
      'delete_client_other_arrearages',
      'delete_other_revenue',
      'delete_client_check_account',
    ],
  },
  ...fixedMessageTypes,
];

type Configuration = Record<string, unknown>;

/** The types that the user may receive. */
export function availableMessageTypes(
  notificationConfig: Configuration,
  roleId: string,
  permissionConfig: Configuration,
): MessageType[] {
  // The flag counts as 1 or '1', not as 'true'. Roles are compared as whole elements: '35, 3 ,4'
  // yields '35', '3' and '4' after trimming, so role '3' matches there but not in '35' alone.
  const configured = messageTypes.filter(({ flag, roles }) => {
    if (!flag || !roles) return false;
    const receivers = notificationConfig[roles];
    return (
      String(notificationConfig[flag]) === '1' &&
      typeof receivers === 'string' &&
      receivers.split(',').some(receiver => receiver.trim() === roleId)
    );
  });
  // Without the module the rights are not looked at, not even an administrator's.
  if (!isFlagSet(permissionConfig.is_open_factory_chain_module)) {
    return configured;
  }
  const allowed = {
    supplierApply: managesUsers(permissionConfig),
    production: seesProduction(permissionConfig),
  };
  // No type can appear twice, because configured holds none of the fixed ones.
  return [
    ...configured,
    ...fixedMessageTypes.filter(({ id }) =>
      id === 'supplierApply' ? allowed.supplierApply : allowed.production,
    ),
  ];
}

function managesUsers({ is_admin, login_user, purview, is_open_node: nodes }: Configuration): boolean {
  // One of the four is enough: administrator in the configuration, administrator in the login's
  // user, or the right to the list of users or of roles.
  const isManager =
    String(is_admin) === '1' ||
    (isRecord(login_user) && String(login_user.is_admin) === '1') ||
    hasRight(purview, 'User', 'index') ||
    hasRight(purview, 'Role', 'index');
  // The company's own switches narrow what the rights give.
  const node = isRecord(nodes) && (['User', 'Role'] as const).find(name => nodes[name] !== undefined);
  // The first switch that is defined decides alone. With User '0' and Role '1' the search stops at
  // User, so even an administrator is refused; with neither defined, the rights stand.
  return isManager && (!node || String((nodes as Configuration)[node]) === '1');
}

/**
 * The administrator's mark is not consulted here: is_admin 1 without this right brings
 * supplierApply but neither arrival nor delivery.
 */
function seesProduction({ purview }: Configuration): boolean {
  return hasRight(purview, 'ProductionOrder', 'index');
}
