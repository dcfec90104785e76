/*
 * Answers the app's requests for SQL, configuration, messages and synchronisation. Module methods
 * take positional arguments and channel methods one record, but both lead to the same inner
 * functions, so the two roads give the same answers. The database belongs to the phone; the
 * messages and the chosen share mode last as long as this part.
 */
import type { HostRecord, SqlRequest } from '#/bridge/platform';
import { legacyConfiguration, picPathConfiguration } from '../company/configuration';
import type { Album } from './album';
import { createMessages } from './messages';
import type { HostPart, Phone } from './Phone';
import { synchronise, tablesOfServer } from './synchronise';

/** The phone's data; the app asks for most of it on both roads. */
export function appDataRepository({ serverUrl, database, account }: Phone, album: Album): HostPart {
  const messages = createMessages();
  let orderShareMode: string | undefined;

  async function executeSql(sql: string, params?: HostRecord | null) {
    return { success: true, rows: await database.query(sql, params ?? {}) };
  }

  async function getAppConfig(keys: readonly string[]) {
    const configuration = legacyConfiguration(account());
    // Until a mode is set, the account's configuration decides; afterwards the set one wins on
    // both roads.
    if (orderShareMode !== undefined) configuration.order_share_mode = orderShareMode;
    // A key the configuration lacks stays in the answer with the value undefined.
    return Object.fromEntries(keys.map(key => [key, configuration[key]]));
  }

  async function getData(key: string) {
    return key === 'app_info' ? { app: 'Stand-in host', version: '1.0.0' } : null;
  }

  async function syncDataWithServer(tables: unknown) {
    // Anything but an array counts as an empty list of tables.
    await synchronise(database, tablesOfServer(serverUrl), Array.isArray(tables) ? tables : []);
    return 'sync_success';
  }

  return {
    module: {
      executeSql,
      getAppConfig,
      getData,
      getPicPathConfiguration: async () => picPathConfiguration(),
      messageCenter: async (operation, payload) => messages(operation, payload),
      async setOrderShareMode(mode) {
        orderShareMode = mode;
      },
      syncDataWithServer,
    },
    channel: {
      executeNativeSql: ({ sql, bindings }: SqlRequest) => executeSql(sql, bindings),
      getAppConfig: ({ configKey }) => getAppConfig(configKey),
      getData: ({ key }) => getData(key),
      getPicPathConfiguration: picPathConfiguration,
      scanQRCodeFromImage: ({ imageUri }) => album.codeIn(imageUri),
      syncDataWithServer: ({ data }) => syncDataWithServer(data),
    },
  };
}
