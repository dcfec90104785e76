import { DeviceEventEmitter } from 'react-native';
import type { HostModule } from '#/bridge/platform';
import type { CompanySettings } from '../company/configuration';
import { type Locale, languageTable } from '../languages/languageTables';
import { appDataRepository } from './AppDataRepository';
import { appEvent } from './AppEvent';
import { appFixedConfig } from './AppFixedConfig';
import { appLanguage } from './AppLanguage';
import { appLogger } from './AppLogger';
import { appPreload } from './AppPreload';
import { appPrint } from './AppPrint';
import { appRfid } from './AppRfid';
import { appRfidBulkScanTest } from './AppRfidBulkScanTest';
import { appRouter } from './AppRouter';
import { appShare } from './AppShare';
import { appSound } from './AppSound';
import { appStockInOrder } from './AppStockInOrder';
import { createAlbum } from './album';
import { fileAccess } from './FileAccess';
import { imagePicker } from './ImagePicker';
import type { LocalDatabase } from './localDatabase';
import type { Answer, HostPart, Phone } from './Phone';
import { printSetting } from './PrintSetting';
import { rnSound } from './RNSound';
import { createInfraredScanner } from './RnInfraredScanBridge';
import { rnRfidBridge } from './RnRfidBridge';
import { rnRouterBridge } from './RnRouterBridge';
import { rnVendorBridge } from './RnVendorBridge';
import { createRfidReader } from './rfidReader';
import { stockInRfidSound } from './StockInRfidSound';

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
  company?: CompanySettings;
  /** Told of each page of the host that the app opens. */
  onOpenPage?: (url: string, requestId?: string) => void;
}

/** The host app with its native modules, as far as the app has screens that call them. */
export function createHost({
  serverUrl,
  sessionId,
  database,
  company,
  onOpenPage,
  ...settings
}: HostSettings) {
  const calls: HostCall[] = [];
  const answers = new Map<string, Answer>();
  let locale: Locale = settings.locale ?? 'en';
  const phone: Phone = {
    serverUrl,
    database,
    account: () => ({ serverUrl, sessionId, locale, settings: company }),
    openPage(url, requestId) {
      onOpenPage?.(url, requestId);
      return { success: true };
    },
  };
  const album = createAlbum();
  const infrared = createInfraredScanner();
  const rfid = createRfidReader(sql => database.query(sql));
  const parts: Record<string, HostPart> = {
    AppDataRepository: appDataRepository(phone, album),
    AppEvent: appEvent,
    AppFixedConfig: appFixedConfig(phone),
    AppLanguage: appLanguage(phone),
    AppLogger: appLogger,
    AppPreload: appPreload,
    AppPrint: appPrint,
    AppRfid: appRfid(rfid),
    AppRfidBulkScanTest: appRfidBulkScanTest,
    AppRouter: appRouter(phone),
    AppShare: appShare,
    AppSound: appSound,
    AppStockInOrder: appStockInOrder(phone),
    FileAccess: fileAccess(),
    ImagePicker: imagePicker(album),
    PrintSetting: printSetting(),
    RNSound: rnSound(),
    RnInfraredScanBridge: { module: infrared.module },
    RnRfidBridge: rnRfidBridge(rfid),
    RnRouterBridge: rnRouterBridge(phone),
    RnVendorBridge: rnVendorBridge,
    StockInRfidSound: stockInRfidSound,
  };

  function call(module: string, method: string, args: unknown[], usual?: Answer): unknown {
    const answer = answers.get(`${module}.${method}`) ?? usual;
    if (!answer) throw new Error(`The host knows no ${module}.${method}`);
    calls.push({ module, method, args });
    return answer(...args);
  }

  function callChannel(_context: unknown, _extra: unknown, name: string, method: string, params: unknown) {
    return call(name, method, [params], parts[name]?.channel?.[method]);
  }

  const modules: Record<string, HostModule> = {
    AppHostBridge: {
      call: async (...args: Parameters<typeof callChannel>) => callChannel(...args),
      callSync: callChannel,
    },
  };
  for (const [name, { module }] of Object.entries(parts)) {
    if (!module) continue;
    modules[name] = Object.fromEntries(
      Object.entries(module).map(([method, usual]) => [
        method,
        (...args: unknown[]) => call(name, method, args, usual),
      ]),
    );
  }

  return {
    modules,
    /** Every call of the app, those of channels under the channel's name with its parameters as one record. */
    calls,
    /** Replaces a method's answer from now on, on both roads. */
    answer(module: string, method: string, fn: Answer): void {
      answers.set(`${module}.${method}`, fn);
    },
    /** An event of the host or of one of its modules, or a notification: each has listeners of its own. */
    emit(name: string, payload?: unknown): void {
      DeviceEventEmitter.emit(name, payload);
      DeviceEventEmitter.emit(`AppEventEmitter.${name}`, { payload });
      DeviceEventEmitter.emit(`AppNotification.${name}`, payload);
    },
    /** What an opened page hands back when it closes. */
    sendRouteResult(requestId: string, result: unknown): void {
      DeviceEventEmitter.emit('RnRouterBridge.onRouteResult', { requestId, result });
    },
    /** The terminal's reader; a phone has none until `connect`. */
    rfid: rfid.controls,
    /** The terminal's infrared scanner; a phone has none until `connect`. */
    infrared: infrared.controls,
    album,
    sql: (text: string) => database.query(text),
    switchLanguage(next: Locale): void {
      locale = next;
      DeviceEventEmitter.emit('AppLanguage.changed', languageTable(locale));
    },
  };
}

export type Host = ReturnType<typeof createHost>;
