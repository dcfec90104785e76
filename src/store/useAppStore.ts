/*
 * Keeps the app's settings, the host's legacy configuration and the UI state in one store, and
 * ties them to the session id in the settings' query. updateSetting and updateSettings go through
 * mergeSettings, which clears what belonged to the former account when that id changes.
 * updateSettings then asks the host for configuration and pictures, and an answer is written only
 * while its session is still the current one. The host's logout and login events decide whether an
 * ended session may come back. The persist config picks just the server address and the picture
 * paths.
 */
import { AppNativeNotificationName, subscribeAppNativeEvent } from '#/bridge/appChannels';
import { getFixConfiguration, getPicPath } from '#/bridge/nativeHelpers';
import { isRecord } from '#/utils/isRecord';
import { generateUniqueKey } from '#/utils/randomText';
import { createPersistConfig, createStoreWithMiddleware } from './createStoreWithMiddleware';

export type BaseQuery = Record<string, string>;

export interface PicPath {
  uploads_path: string;
  /** The directory of each picture relation type: 1 products, 102 brands … */
  upload_dir: Record<string, string>;
  sys_path: string;
}

export interface AppSettings {
  apiUrl: string;
  /** The host's session query; absent when the host gave none. */
  baseQuery?: BaseQuery;
  picPath: PicPath;
}

export interface ToastOptions {
  message: string;
  title?: string;
  type?: 'toast' | 'loading';
  /** Milliseconds until it fades out. */
  duration?: number;
  loadingColor?: string;
  [further: string]: unknown;
}

export interface AppToast extends ToastOptions {
  type: 'toast' | 'loading';
  id: string;
  timestamp: Date;
}

export interface AppUI {
  isLoading: boolean;
  loadingText?: string;
  toast?: AppToast;
  keyboardHeight: number;
  navigationBarBottomInset: number;
}

export interface AppActions {
  /**
   * Merges like updateSettings, but asks the host for nothing, even if the session changes.
   */
  updateSetting<Key extends keyof AppSettings>(key: Key, value: AppSettings[Key]): void;
  updateSettings(patch: Partial<AppSettings>): void;
  /** After a logout: nothing of the account stays, and its session doesn't come back. */
  endSession(): void;
  /** After a login, which may have been given the session that has ended: the next page may bring it back. */
  expectSession(): void;
  updateUI<Key extends keyof AppUI>(key: Key, value: AppUI[Key]): void;
  setLoading(isLoading: boolean, text?: string): void;
  showToast(options: ToastOptions): void;
  showLoadingToast(message: string, loadingColor?: string): void;
  hideToast(): void;
  setKeyboardHeight(height: number): void;
  getKeyboardHeight(): number;
  setNavigationBarBottomInset(inset: number): void;
  setPicPath(picPath: PicPath): void;
  getPicPath(): PicPath;
  reset(): void;
}

export interface AppStoreState {
  settings: AppSettings;
  /** The legacy configuration: a flat map of the keys below. */
  fixConfiguration: Record<string, unknown>;
  ui: AppUI;
  actions: AppActions;
}

/** Asked from the host as one list, in this order. */
export const LEGACY_CONFIGURATION_KEYS = [
  'yarnproduction_default_greige_cloth_color',
  'cloth_fit_max_row',
  'login_user',
  'visit_server_id',
  'production_process',
  'purview',
  'multi_client',
  'is_open_production_module',
  'salesman_config',
  'show_many_basic',
  'sys_id',
  'is_open_factory_chain_module',
  'client_currency_count',
  'sale',
  'barcode',
  'storage_format',
  'is_show_print_cmr',
  'is_show_print_waybill',
  'book_show_compare_price',
  'saleordershowcolumn',
  'money_length',
  'price_length',
  'multi_storage',
  'is_show_warehouse',
  'product_factory',
  'currency',
  'factory_currency',
  'factory_currency_count',
  'logistics_currency',
  'logistics_currency_count',
  'default_instock_warehouse_id',
  'instock_logistics_funds',
  'instock',
  'setauto_color_no',
  'setauto_size_no',
  'garment_factory_class_id',
  'cloth_factory_class_id',
  'accessory_factory_class_id',
  'rights_level',
  'productionorder',
  'next_process',
  'is_open_pattern_module',
  'product_class_level',
  'productionordershowcolumn',
  'production_relation_type',
  'unfinished_production_remind_day',
  'material_price_length',
  'default_warehouse_id',
  'sys_country_id',
  'order_share_mode',
] as const;

/**
 * One object shared by every cleared state, so it must be replaced and never changed in place.
 */
const noPicPath: PicPath = { uploads_path: '', upload_dir: {}, sys_path: '' };

function defaultState(): Omit<AppStoreState, 'actions'> {
  return {
    settings: { apiUrl: '', baseQuery: {}, picPath: noPicPath },
    fixConfiguration: {},
    ui: { isLoading: false, keyboardHeight: 0, navigationBarBottomInset: 0 },
  };
}

export const useAppStore = createStoreWithMiddleware<AppStoreState>(
  (update, read) => {
    // The store's update merges only the top level, so the rest of the UI state has to be spread
    // in.
    const setUI = (patch: Partial<AppUI>) => update({ ui: { ...read().ui, ...patch } });
    const isCurrentSession = (sessionId: string) => sessionOf(read().settings) === sessionId;

    /** The host may hand it over once more with a page's other properties. */
    let endedSession: string | undefined;
    // Set by a login and cleared by a logout; a session that returns doesn't use it up.
    let mayReturn = false;

    // Takes a patch and works out whether the session changes. After a logout of 'a', a patch with
    // 'a' keeps the empty query, but its apiUrl is still taken. Once a login has been noticed, 'a'
    // is accepted, though only while no other session is current: with 'b' in force the former
    // query stays.
    function mergeSettings(patch: Partial<AppSettings>) {
      const former = read().settings;
      const settings = { ...former, ...patch };
      const sessionId = sessionOf(settings);
      const formerId = sessionOf(former);
      // Handing over the current session again is no return, hence the last condition.
      const returns = sessionId && sessionId === endedSession && sessionId !== formerId;
      if (returns && (formerId || !mayReturn)) settings.baseQuery = former.baseQuery;
      // Read again, because the line above may have put the former query back.
      if (sessionOf(settings) === formerId) {
        update({ settings });
        return;
      }
      // Pictures, rights and messages are those of the former account.
      if (!patch.picPath) settings.picPath = noPicPath;
      // One write, so that no subscriber sees the new session beside the former rights.
      update({ settings, fixConfiguration: {}, ui: { ...read().ui, toast: undefined } });
    }

    // Errors end here in the log, since the caller doesn't await it. An answer that is no record
    // leaves the picture paths as they are.
    async function loadPicPath(sessionId: string) {
      try {
        const answer = await getPicPath();
        if (isRecord(answer) && isCurrentSession(sessionId)) read().actions.setPicPath(readPicPath(answer));
      } catch (error) {
        console.error('获取图片路径配置失败:', error);
      }
    }

    // Unlike with the pictures, an answer that is no record empties the map; a failed request
    // leaves it alone, so a late failure can't remove what a later request has brought.
    async function loadFixConfiguration(sessionId: string) {
      try {
        const answer = await getFixConfiguration(LEGACY_CONFIGURATION_KEYS);
        const configuration = isRecord(answer) ? { ...answer } : {};
        console.log('获取固定配置成功:', Object.keys(configuration).length);
        if (isCurrentSession(sessionId)) update({ fixConfiguration: configuration });
      } catch (error) {
        console.error('获取固定配置失败:', error);
      }
    }

    return {
      ...defaultState(),
      actions: {
        updateSetting: (key, value) => mergeSettings({ [key]: value }),
        updateSettings(patch) {
          const formerSessionId = sessionOf(read().settings);
          mergeSettings(patch);
          // Read from the store and not from the patch, as the merge may have refused the session
          // or the patch may lack one.
          const sessionId = sessionOf(read().settings);
          if (!sessionId) return;
          // Pictures are asked for only when the session changes, the configuration with every
          // patch while there is an id. An id of blanks counts as an id but gets no pictures.
          if (sessionId !== formerSessionId && String(sessionId).trim() !== '') void loadPicPath(sessionId);
          void loadFixConfiguration(sessionId);
        },
        endSession() {
          // A second notice finds no session any more.
          endedSession = sessionOf(read().settings) ?? endedSession;
          mayReturn = false;
          // Runs the merge's clearing of pictures, rights and toast; apiUrl stays.
          mergeSettings({ baseQuery: {} });
        },
        expectSession() {
          mayReturn = true;
        },
        updateUI: (key, value) => setUI({ [key]: value }),
        setLoading: (isLoading, loadingText) => setUI({ isLoading, loadingText }),
        // The options come first, so a duration given as undefined still becomes 1000, and the new
        // id and timestamp win over any in the options.
        showToast: options =>
          setUI({
            toast: {
              ...options,
              type: options.type ?? 'toast',
              duration: options.duration ?? 1000,
              id: generateUniqueKey(),
              timestamp: new Date(),
            },
          }),
        // Has no duration: it stays until it is hidden or replaced, or until a reset or a new
        // session clears it.
        showLoadingToast: (message, loadingColor) =>
          setUI({
            toast: { type: 'loading', message, loadingColor, id: generateUniqueKey(), timestamp: new Date() },
          }),
        hideToast: () => setUI({ toast: undefined }),
        setKeyboardHeight: keyboardHeight => setUI({ keyboardHeight }),
        getKeyboardHeight: () => read().ui.keyboardHeight,
        setNavigationBarBottomInset: inset => setUI({ navigationBarBottomInset: Math.max(0, inset) }),
        setPicPath: picPath => update({ settings: { ...read().settings, picPath } }),
        getPicPath: () => read().settings.picPath,
        // Puts back everything but the inset and the actions. The ended session and its leave to
        // return live outside the state and survive.
        reset() {
          const { navigationBarBottomInset } = read().ui;
          const { ui, ...rest } = defaultState();
          update({ ...rest, ui: { ...ui, navigationBarBottomInset } });
        },
      },
    };
  },
  'AppStore',
  createPersistConfig<AppStoreState>('app-store', 1, ({ settings: { apiUrl, picPath } }) => ({
    settings: { apiUrl, picPath },
  })),
);

// Not in a view: the account may change while none of the app's pages is open.
subscribeAppNativeEvent(AppNativeNotificationName.logout, () => useAppStore.getState().actions.endSession());
subscribeAppNativeEvent(AppNativeNotificationName.loginSuccess, () =>
  useAppStore.getState().actions.expectSession(),
);

export const appSelectors = {
  settings: (state: AppStoreState) => state.settings,
  apiUrl: (state: AppStoreState) => state.settings.apiUrl,
  baseQuery: (state: AppStoreState) => state.settings.baseQuery,
  picPath: (state: AppStoreState) => state.settings.picPath,
  ui: (state: AppStoreState) => state.ui,
  isLoading: (state: AppStoreState) => state.ui.isLoading,
  loadingText: (state: AppStoreState) => state.ui.loadingText,
  toast: (state: AppStoreState) => state.ui.toast,
  keyboardHeight: (state: AppStoreState) => state.ui.keyboardHeight,
  actions: (state: AppStoreState) => state.actions,
};

export const useAppActions = () => useAppStore(appSelectors.actions);
export const useAppSettings = () => useAppStore(appSelectors.settings);
export const useAppUI = () => useAppStore(appSelectors.ui);

function sessionOf(settings: AppSettings): string | undefined {
  return settings.baseQuery?.session_id;
}

/**
 * Makes a complete PicPath from whatever the host sent: a field of the wrong type becomes empty.
 * "./uploads/" becomes "/uploads/", as only the first dot is taken out.
 */
function readPicPath(answer: Record<string, unknown>): PicPath {
  return {
    // "./uploads/" is meant from the server's root.
    uploads_path: typeof answer.uploads_path === 'string' ? answer.uploads_path.replace('.', '') : '',
    upload_dir: isRecord(answer.upload_dir) ? (answer.upload_dir as Record<string, string>) : {},
    sys_path: typeof answer.sys_path === 'string' ? answer.sys_path : '',
  };
}
