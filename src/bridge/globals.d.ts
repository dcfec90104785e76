declare global {
  /** Installed by the entry before any screen loads. */
  var t: typeof import('./platform').t;
  var appLang: typeof import('./platform').appLang;
}

export {};
