/*
 * Reads the settings from the page's address, logs in at the server, builds the played host from
 * both and runs the app on the wanted route, or shows the list of start pages if there is none.
 * The order counts: host modules and the played phone are in place before the app's own code is
 * required. The root can be replaced later through startRoot, which is also offered on
 * window.standin.
 */
import { PlatformConfig } from '@shopify/flash-list/dist/native/config/PlatformHelper';
import { AppRegistry, DeviceEventEmitter, StatusBar } from 'react-native';
import type { CompanySettings } from '../company/configuration';
import { createHost } from '../host/createHost';
import { workerDatabase } from '../host/localDatabase';
import { PhoneFormData } from '../host/phoneFormData';
import { installHostModules } from '../host/registry';
import type { Locale } from '../languages/languageTables';
import { playBackButton } from './backButton';
import { dropFalseClicks } from './falseClicks';
import { holdCode, setCamera } from './heldCode';
import { installPanel } from './panel';
import { tellScrollDrags } from './scrollDrags';
import { delaySoftKeyboard, fieldBlurred, fieldFocused, isField, setSoftKeyboard } from './softKeyboard';

/** Pixels above and below what is seen, as the lists have it on Android. */
const PHONE_DRAW_DISTANCE = 250;

/**
 * The root that runs now, kept so that the next startRoot can unmount it.
 */
let root: { unmount(): void } | undefined;

void start();

async function start(): Promise<void> {
  const address = new URLSearchParams(window.location.search);
  const serverUrl = window.location.origin;
  const locale = (address.get('lang') === 'zh' ? 'zh' : 'en') satisfies Locale;
  const company: CompanySettings = JSON.parse(address.get('company') ?? '{}');
  // The whole query goes to the login, company settings included. The answer gives the session id
  // and is handed to the app entire as baseQuery.
  const baseQuery = await (await fetch(`${serverUrl}/standin/login?${address}`)).json();
  const host = createHost({
    serverUrl,
    sessionId: baseQuery.session_id,
    locale,
    company,
    database: workerDatabase(
      async () => new Uint8Array(await (await fetch(`${serverUrl}/standin/database`)).arrayBuffer()),
      '/standin/sql/worker.sql-wasm.js',
    ),
    // This names host itself, so createHost mustn't call it before returning: the constant has no
    // value until then.
    onOpenPage: (url, requestId) => require('./hostPages').showHostPage(url, host, requestId),
  });
  const reader = address.get('rfid');
  // Any name but yuanwanggu connects the xinda reader; without the parameter there is none.
  if (reader) host.rfid.connect(reader === 'yuanwanggu' ? 'yuanwanggu' : 'xinda');
  // With infrared the camera is gone, with both there are two ways to read, with none neither;
  // without the parameter there is just the camera.
  const scanner = address.get('scanner') ?? 'camera';
  if (['infrared', 'both'].includes(scanner)) host.infrared.connect();
  setCamera(['camera', 'both'].includes(scanner));
  installHostModules(host.modules);
  playPhone();
  // Handles for scripts and the console. They are set before the route is looked at, so the start
  // page has them too.
  Object.assign(window, {
    standin: {
      calls: host.calls,
      answer: host.answer,
      emit: host.emit,
      sql: host.sql,
      rfid: host.rfid,
      infrared: host.infrared,
      album: host.album,
      sendRouteResult: host.sendRouteResult,
      switchLanguage: host.switchLanguage,
      keyboard: setSoftKeyboard,
      delayKeyboard: delaySoftKeyboard,
      holdCode,
      setCamera,
      startRoot,
    },
  });

  const route = address.get('route');
  if (!route) {
    require('./StartPage').showStartPage(document.getElementById('root'));
    return;
  }
  installPanel(host, address.has('panel'));
  // Required here, not imported above: imports run before any other code, so the app would load
  // before installHostModules has run.
  require('#/app/index');
  if (route === 'UiKit') require('./uikit/root').registerUiKit();
  startRoot(route, JSON.parse(address.get('params') ?? '{}'), JSON.parse(address.get('props') ?? '{}'));

  /** A host may start roots one after another in a running app; the newest is on the screen. */
  function startRoot(initialRouteName: string, initialRouteParams = {}, further = {}): void {
    const { APP_NAME, PRELOAD_ROOT_NAME } = require('#/app/rootNames');
    // These run under their own names. Any other route runs in APP_NAME, which learns its page
    // from initialRouteName.
    const ownRoots = [PRELOAD_ROOT_NAME, 'UiKit'];
    const rootTag = document.createElement('div');
    rootTag.id = 'root';
    // The last root is unmounted first, so that its effects are cleaned up before the next one
    // mounts in a fresh element.
    root?.unmount();
    document.getElementById('root')?.replaceWith(rootTag);
    // The further props are spread last and so win over those set here:
    // {"navigationBarBottomInset":48} replaces the 0.
    root = AppRegistry.runApplication(ownRoots.includes(initialRouteName) ? initialRouteName : APP_NAME, {
      rootTag,
      initialProps: {
        baseUrl: `${serverUrl}/api.php`,
        baseQuery,
        initialRouteName,
        initialRouteParams,
        initialStatusBarHeight: StatusBar.currentHeight,
        navigationBarBottomInset: 0,
        appBridgeContext: { page: initialRouteName },
        ...further,
      },
    }) as unknown as typeof root;
  }
}

/** What the phone around the app does. */
function playPhone(): void {
  window.FormData = PhoneFormData;
  // On a phone a field keeps its focus while something else is touched.
  document.addEventListener('mousedown', event => {
    // Without its default a mousedown doesn't move the focus. On a field it must keep it, or a
    // click couldn't focus the field.
    if (event.target instanceof Element && !isField(event.target)) event.preventDefault();
  });
  // In a browser, lists would draw twice as far ahead.
  PlatformConfig.defaultDrawDistance = PHONE_DRAW_DISTANCE;
  playBackButton();
  dropFalseClicks();
  tellScrollDrags();
  // focusin and focusout bubble, unlike focus and blur, so one listener on the document hears of
  // every field that lets them through.
  document.addEventListener('focusin', event => {
    if (event.target instanceof Element && isField(event.target)) fieldFocused();
  });
  document.addEventListener('focusout', event => {
    if (event.target instanceof Element && isField(event.target)) fieldBlurred();
  });
  const keys = document.getElementById('keyboard');
  // Serves showing and hiding alike, since it draws nothing but the height that the event tells.
  const drawKeyboard = ({ endCoordinates }: { endCoordinates: { height: number } }) => {
    if (keys) keys.style.height = `${endCoordinates.height}px`;
  };
  DeviceEventEmitter.addListener('keyboardDidShow', drawKeyboard);
  DeviceEventEmitter.addListener('keyboardDidHide', drawKeyboard);
}
