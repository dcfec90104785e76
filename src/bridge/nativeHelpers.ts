import { loginOut } from './appChannels';
import { type HostModule, hostModule } from './platform';

/**
 * The older road to the host: modules looked up by name at the moment of the call, positional arguments, null
 * where the host lacks the module or the method. The channels in `appChannels` are the newer one.
 */

export type HostPageParams = Record<string, unknown>;

/** What a back action needs to know of a navigation. */
export interface GoBackNavigation {
  canGoBack?: () => boolean;
  isFocused?: () => boolean;
  goBack: () => void;
}

export function getNativeModule(name: string): HostModule | null {
  try {
    return hostModule(name);
  } catch (error) {
    console.warn(`无法获取原生模块 ${name}:`, error);
    return null;
  }
}

export function buildOpenUrl(module: string, action: string, params?: HostPageParams | null): string {
  const page = `qxapp://${module}/${action}`;
  if (!params || Object.keys(params).length === 0) return page;
  const query = Object.entries(params)
    .filter(([, value]) => value != null)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`);
  return `${page}?${query.join('&')}`;
}

export function openUrl(url: string, options?: Record<string, unknown> | null): Promise<unknown> {
  return callHost('openUrl', 'AppRouter', 'openUrl', url, options || {});
}

export async function openPage(
  module: string,
  action: string,
  params?: HostPageParams | null,
): Promise<unknown> {
  try {
    const url = buildOpenUrl(module, action, params);
    // The query names customers and orders.
    console.debug('url:', url.split('?')[0]);
    return await openUrl(url);
  } catch (error) {
    console.error('[openPage] 调用失败:', error);
    throw error;
  }
}

export function goBack(params?: Record<string, unknown> | null): Promise<unknown> {
  return callHost('goBack', 'AppRouter', 'goBack', params || {});
}

/** Pops the app's own stack or, at its bottom, asks the host to leave the page. */
export function smartGoBack(navigation: GoBackNavigation): void {
  if (popOwnStack(navigation)) return;
  goBack().catch(error => console.warn('原生返回失败:', error));
}

/** False when the host has to leave its page instead. */
export function popOwnStack(navigation: GoBackNavigation): boolean {
  if (navigation.canGoBack?.()) {
    navigation.goBack();
    return true;
  }
  // A page that has left already, such as by a second press, has nothing to close in the host.
  return navigation.isFocused?.() === false;
}

export function landScape(mode?: string | null): Promise<unknown> {
  return callHost('landScape', 'AppRouter', 'switchLandscape', mode || '');
}

export function executeSql(sql: string, params?: Record<string, unknown> | null): Promise<unknown> {
  return callHost('executeSql', 'AppDataRepository', 'executeSql', sql, params || {});
}

export function getFixConfiguration(keys: readonly string[]): Promise<unknown> {
  return callHost('getFixConfiguration', 'AppDataRepository', 'getAppConfig', keys);
}

export function getNativeData(key: string, params?: Record<string, unknown> | null): Promise<unknown> {
  return callHost('getNativeData', 'AppDataRepository', 'getData', key, params || {});
}

export function getPicPath(): Promise<unknown> {
  return callHost('getPicPath', 'AppDataRepository', 'getPicPathConfiguration');
}

/** Settles when the host has copied the named tables anew; "sync_del" asks for deleted records as well. */
export function syncDataWithServer(tables?: readonly string[] | null): Promise<unknown> {
  return callHost('syncDataWithServer', 'AppDataRepository', 'syncDataWithServer', tables || '');
}

/** Begins on the next turn, so that nothing of it can fail inside the caller's stack. */
export function Logout(info?: string): Promise<unknown> {
  const outcome = Promise.resolve().then(() => loginOut(info));
  outcome.catch(error => console.warn('[loginOut]', error));
  return outcome;
}

async function callHost(
  operation: string,
  moduleName: string,
  method: string,
  ...args: unknown[]
): Promise<unknown> {
  const module = getNativeModule(moduleName);
  const call = module?.[method];
  if (!module || !call) {
    console.warn(`${moduleName}.${method} 方法不存在`);
    return null;
  }
  try {
    const answer = await call.apply(module, args);
    // Only its name: answers hold sessions, configurations and customers.
    console.debug(`[${operation}] 调用成功`);
    return answer;
  } catch (error) {
    console.error(`[${operation}] 调用失败:`, error);
    throw error;
  }
}
