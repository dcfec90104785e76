/*
 * Answers the app's calls for its settings, print defaults and print bridges out of state kept
 * beside the server. Updates merge what was sent into two kept sets of fields, and the reading
 * actions pick or spread from these, so a change shows in the next answer. The bridges are a
 * separate list, changed in place. The imported print schema isn't written to: an answer gets a
 * copy with the saved values laid over it.
 */
import { PRINT_DYNAMIC_SETTING_SCHEMA } from '#/settings/printDynamicSettingSchema';
import { isRecord } from '#/utils/isRecord';
import { userHabits } from '../company/configuration';
import type { Action } from './businessServer';
import { findRecord, keptBeside, nextId, refusal, removeRecord, type StoredRecord } from './records';
import type { Fields } from './requestBody';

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

/** What the account and its user have set, as far as it was ever sent. */
export const savedConfiguration = keptBeside(() => ({
  app_config: { sale_print_copies: '2', sticker_pack_copies: '1', waybill_print_mode: '2' } as Fields,
  habits: userHabits as Fields,
}));

interface PrintCopies {
  print?: { copies?: { saleorder_viewwaybill?: string } };
}

/** Each is known to the print control of one PC. */
const bridgesOf = keptBeside((): StoredRecord[] =>
  ['VY-70413', 'VY-70452'].map((bridge_no, at) => ({ id: String(at + 1), system_id: '88', bridge_no })),
);

export const configurationActions: Record<string, Action> = {
  '/Ajax/getConfigToApp': ({ server }) => {
    // Saved fields are spread after the notices, so a saved switch or role list wins over the '1'
    // and '1, 2' given here. The print options come last and are built anew from the same fields.
    const { app_config } = savedConfiguration(server);
    return {
      rs: {
        ...Object.fromEntries(
          notices.flatMap(([flag, roles]) => [
            [flag, '1'],
            [roles, '1, 2'],
          ]),
        ),
        ...app_config,
        app_print_config: JSON.stringify(printOptions(app_config)),
      },
    };
  },
  '/Ajax/updateAppToConfig': ({ body, server }) => {
    const saved = savedConfiguration(server);
    saved.app_config = merged(saved.app_config, body.app_config);
    saved.habits = merged(saved.habits, body.habits);
    return {};
  },
  '/Ajax/getSaleOrderPrintBefore': ({ server }) => {
    const { app_config, habits } = savedConfiguration(server);
    return {
      rs: {
        default_copies: {
          sticker_pack_copies: app_config.sticker_pack_copies,
          sale_print_copies: app_config.sale_print_copies,
          waybill_print_copies: (habits as PrintCopies).print?.copies?.saleorder_viewwaybill,
        },
        waybill_print_mode: app_config.waybill_print_mode,
        waybill_page_count: '2',
      },
    };
  },

  '/Ajax/systemPrintBridgeIndex': ({ server }) => ({
    rs: {
      default_bridge_no: savedConfiguration(server).habits.print_bridge_no ?? '',
      print_domain: 'print.example.com',
      print_agent_domain: 'agent.example.com',
      encode_no: '88-2041',
    },
    list: bridgesOf(server),
  }),
  '/Ajax/systemPrintBridge': ({ body, server }) => {
    const bridges = bridgesOf(server);
    // Only an id that is really the last bridge gets the special refusal; an unknown id goes on to
    // the common removal, which answers for it.
    if (body.action === 'delete') {
      if (bridges.length === 1 && findRecord(bridges, body.id))
        return refusal('The last bridge has to stay.');
      return removeRecord(bridges, body.id);
    }
    // The number follows from the id: id 3 becomes VY-70503.
    const id = nextId(bridges);
    const bridge = { id, system_id: '88', bridge_no: `VY-${70_500 + Number(id)}` };
    bridges.push(bridge);
    return { data: bridge };
  },
};

/** The app's own options with what was saved of them. */
function printOptions(saved: Fields) {
  // Serves items and their options alike. Only undefined counts as not saved, so a saved empty
  // text still replaces the schema's value.
  const withSaved = <Part extends { configKey?: string }>(part: Part): Part => {
    const value = saved[part.configKey ?? ''];
    return value === undefined ? part : { ...part, value };
  };
  const { sections, ...schema } = PRINT_DYNAMIC_SETTING_SCHEMA;
  return {
    ...schema,
    sections: sections.map(section => ({
      ...section,
      items: section.items.map(item => ({ ...withSaved(item), options: item.options.map(withSaved) })),
    })),
  };
}

/**
 * Goes down only where both sides are records; elsewhere the new value replaces the old. With { a:
 * { x: 1, y: 2 } } and a change of { a: { y: 3 } } the result is { a: { x: 1, y: 3 } }. It builds
 * new objects, so the imported habits that the state starts with stay untouched.
 */
function merged(former: Fields, change: unknown): Fields {
  if (!isRecord(change)) return former;
  const values = Object.entries(change).map(([name, value]) => {
    const old = former[name];
    return [name, isRecord(old) && isRecord(value) ? merged(old, value) : value];
  });
  return { ...former, ...Object.fromEntries(values) };
}
