import type { NavigationAction } from '@react-navigation/native';
import { percentEncoded } from '#/utils/percentEncoded';
import { loginOut } from './appChannels';
import { closeScreens } from './closeScreens';
import { onceInFront } from './onceInFront';
import { type HostModule, hostModule } from './platform';
import { runStatement } from './runStatement';
import { withTagRelations } from './tagRelations';

/**
 * The older road to the host: modules looked up by name at the moment of the call, positional arguments, null
 * where the host lacks the module or the method. The channels in `appChannels` are the newer one.
 *
 * Of the names that stand on both roads, new code takes those of the channels: from `useAppBridge` in a screen, from
 * `appChannels` elsewhere. From here it takes `openPage`, `smartGoBack`, `getNativeModule` and `callHost`.
 */

/** Interfaces too, which a record's type would refuse. */
export type HostPageParams = object;

/** What a back action needs to know of a navigation; a screen hands over its whole one. */
export interface GoBackNavigation {
  canGoBack?: () => boolean;
  isFocused?: () => boolean;
  goBack: () => void;
  getState?: () => { key: string; routes?: readonly unknown[] };
  dispatch?: (action: NavigationAction) => void;
  addListener?: (event: 'focus', listener: () => void) => () => void;
  getParent?: () => { isFocused(): boolean } | undefined;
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
    .map(([name, value]) => `${percentEncoded(name)}=${percentEncoded(String(value))}`);
  return `${page}?${query.join('&')}`;
}

export function openUrl(url: string, options?: object | null): Promise<unknown> {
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

export function goBack(params?: object | null): Promise<unknown> {
  return callHost('goBack', 'AppRouter', 'goBack', params || {});
}

/** Closes this screen or, at the bottom of the app's own stack, asks the host to leave the page. */
export function smartGoBack(navigation: GoBackNavigation): void {
  if (popOwnStack(navigation, () => smartGoBack(navigation))) return;
  goBack().catch(error => console.warn('原生返回失败:', error));
}

/** Have closed as soon as they were in front again, perhaps by a touch on their back button. */
const leaving = new WeakSet<GoBackNavigation>();

/** False when the host has to leave its page instead. `leave` does all of it once more. */
export function popOwnStack(navigation: GoBackNavigation, leave: () => void): boolean {
  if (leaving.delete(navigation)) return true;
  const { getState, dispatch } = navigation;
  if (navigation.isFocused?.() === false) {
    // Covered by another screen, or gone already: then what lies on top is not this one's to close.
    const isRootCovered = navigation.getParent?.()?.isFocused() === false;
    const isAlone = getState?.().routes?.length === 1;
    if (isRootCovered && isAlone) {
      // Else a form whose save has ended meanwhile would wait there for the user.
      onceInFront(navigation, () => {
        leave();
        leaving.add(navigation);
      });
    } else if (getState && dispatch) closeScreens({ getState, dispatch });
    return true;
  }
  if (!navigation.canGoBack?.()) return false;
  navigation.goBack();
  return true;
}

export function landScape(mode?: string | null): Promise<unknown> {
  return callHost('landScape', 'AppRouter', 'switchLandscape', mode || '');
}

export function executeSql(sql: string, params?: Record<string, unknown> | null): Promise<unknown> {
  return runStatement(sql, () =>
    callHost('executeSql', 'AppDataRepository', 'executeSql', sql, params || {}),
  );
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
  const answer = callHost('syncDataWithServer', 'AppDataRepository', 'syncDataWithServer', tables || '');
  return tables ? answer : withTagRelations(answer);
}

/** Begins on the next turn, so that nothing of it can fail inside the caller's stack. */
export function Logout(info?: string): Promise<unknown> {
  const outcome = Promise.resolve().then(() => loginOut(info));
  outcome.catch(error => console.warn('[loginOut]', error));
  return outcome;
}

/** Null with a warning when the host lacks the module or the method; its failures reach the caller. */
export async function callHost(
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
