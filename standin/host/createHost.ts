import { DeviceEventEmitter } from 'react-native';
import type { HostModule, HostRecord } from '#/bridge/platform';
import {
  type Account,
  fixedConfiguration,
  legacyConfiguration,
  picPathConfiguration,
} from '../company/configuration';
import type { DatabaseRow } from '../database/openDatabase';
import { type Locale, languageTable } from '../languages/languageTables';
import { type LocalDatabase, synchronise } from './localDatabase';
import { createMessages } from './messages';

export interface HostCall {
  module: string;
  method: string;
  args: unknown[];
}

interface HostSettings {
  /** Where the business server stands. */
  serverUrl: string;
  sessionId: string;
  locale?: Locale;
  database: LocalDatabase;
  /** Told of each page of the host that the app opens. */
  onOpenPage?: (url: string) => void;
}

// biome-ignore lint/suspicious/noExplicitAny: an answer takes whatever the app passes to that method.
type Answer = (...args: any[]) => unknown;

/** The host app with its native modules, as far as the app has screens that call them. */
export function createHost(settings: HostSettings) {
  const { serverUrl, database } = settings;
  const calls: HostCall[] = [];
  const answers = new Map<string, Answer>();
  let locale: Locale = settings.locale ?? 'en';
  const account = (): Account => ({ serverUrl, sessionId: settings.sessionId, locale });

  function call(module: string, method: string, args: unknown[], usual: Answer): unknown {
    calls.push({ module, method, args });
    return (answers.get(`${module}.${method}`) ?? usual)(...args);
  }

  /** A module whose calls are remembered and whose answers can be replaced. */
  function moduleOf(module: string, methods: Record<string, Answer>): HostModule {
    return Object.fromEntries(
      Object.entries(methods).map(([method, usual]) => [
        method,
        (...args: unknown[]) => call(module, method, args, usual),
      ]),
    );
  }

  /** Hosts answer on the next turn at the earliest. */
  const later =
    (answer: Answer): Answer =>
    async (...args) =>
      answer(...args);

  async function syncDataWithServer(tables: unknown): Promise<string> {
    await synchronise(
      database,
      async names => {
        const response = await fetch(`${serverUrl}/standin/tables?names=${names.join(',')}`);
        return (await response.json()) as Record<string, DatabaseRow[]>;
      },
      Array.isArray(tables) ? tables : [],
    );
    return 'sync_success';
  }

  async function executeSql(sql: string, params?: HostRecord | null) {
    return { success: true, rows: await database.query(sql, params ?? {}) };
  }

  function appConfig(keys: readonly string[]): HostRecord {
    const configuration = legacyConfiguration(account());
    return Object.fromEntries(keys.map(key => [key, configuration[key]]));
  }

  function openPage(url: string): { success: boolean } {
    settings.onOpenPage?.(url);
    return { success: true };
  }

  function emit(name: string, payload?: unknown): void {
    DeviceEventEmitter.emit(`AppEventEmitter.${name}`, { payload });
    DeviceEventEmitter.emit(`AppNotification.${name}`, payload);
  }

  /** The newer road: one record of parameters for each method. */
  const channels: Record<string, Record<string, Answer>> = {
    AppRouter: {
      loginOut: () => {},
      showAppUpgradeRequired: () => false,
      resolveSalesOrderPage: () => 'rn',
    },
    AppDataRepository: {
      executeNativeSql: ({ sql, bindings }) => executeSql(sql, bindings),
      getData: ({ key }) => nativeData(key),
      getAppConfig: ({ configKey }) => appConfig(configKey),
      getPicPathConfiguration: picPathConfiguration,
      syncDataWithServer: ({ data }) => syncDataWithServer(data),
    },
    AppFixedConfig: { getFixedConfig: () => fixedConfiguration(account()) },
    AppEvent: { publish: ({ name, payload }) => emit(name, payload) },
    AppSound: { play: () => {} },
    AppPreload: { removePreloadView: () => {} },
  };

  function callChannel(channel: string, method: string, params: unknown): unknown {
    const usual = channels[channel]?.[method];
    if (!usual && !answers.has(`${channel}.${method}`))
      throw new Error(`The host knows no ${channel}.${method}`);
    return call(channel, method, [params], usual ?? (() => {}));
  }

  const modules: Record<string, HostModule> = {
    AppHostBridge: {
      call: async (_context: unknown, _extra: unknown, channel: string, method: string, params: unknown) =>
        callChannel(channel, method, params),
      callSync: (_context: unknown, _extra: unknown, channel: string, method: string, params: unknown) =>
        callChannel(channel, method, params),
    },
    AppLanguage: { getLanguage: () => languageTable(locale) },
    AppLogger: moduleOf('AppLogger', { network: () => {} }),
    AppRouter: moduleOf('AppRouter', {
      openUrl: later(openPage),
      goBack: later(() => {}),
      switchLandscape: later(() => {}),
      onShippingAddressSelected: later(() => {}),
    }),
    AppDataRepository: moduleOf('AppDataRepository', {
      executeSql,
      getAppConfig: later(appConfig),
      getData: later(nativeData),
      getPicPathConfiguration: later(picPathConfiguration),
      messageCenter: later(createMessages()),
      syncDataWithServer,
    }),
    RnRouterBridge: moduleOf('RnRouterBridge', {
      openUrl: later((_context, _extra, { url }) => openPage(url)),
      goBack: later(() => {}),
      popTo: later(() => {}),
      onRouteResult: handler => DeviceEventEmitter.addListener('RnRouterBridge.routeResult', handler),
    }),
    RnVendorBridge: moduleOf('RnVendorBridge', {
      analyticsLogPageView: later(() => true),
      analyticsLogEvent: later(() => true),
    }),
  };

  return {
    modules,
    calls,
    /** Replaces a method's answer from now on, on both roads. */
    answer(module: string, method: string, fn: Answer): void {
      answers.set(`${module}.${method}`, fn);
    },
    /** An event or notification of the host. */
    emit,
    /** What an opened page hands back when it closes. */
    sendRouteResult(requestId: string, result: unknown): void {
      DeviceEventEmitter.emit('RnRouterBridge.routeResult', { requestId, result });
    },
    sql: (text: string) => database.query(text),
    switchLanguage(next: Locale): void {
      locale = next;
      DeviceEventEmitter.emit('AppLanguage.changed', languageTable(locale));
    },
  };
}

export type Host = ReturnType<typeof createHost>;

function nativeData(key: string): unknown {
  return key === 'app_info' ? { app: 'Stand-in host', version: '1.0.0' } : null;
}
