/** The names under which the host starts the app. */
export const APP_NAME = 'StaffClient';
export const PRELOAD_ROOT_NAME = 'RNPreloadScreen';
