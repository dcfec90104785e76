const { readFileSync } = require('node:fs');
const path = require('node:path');
const { getDefaultConfig, mergeConfig } = require('@react-native/metro-config');

const aliases = { '#/': 'src', '#standin/': 'standin' };
const phoneEntry = path.join(__dirname, 'src/app/index.ts');
const defaults = getDefaultConfig(__dirname);
const project = __dirname.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');

// Metro starts its workers with this process's Node options: after --eval, each would run that code again.
process.execArgv = [];

/** One bundler for the phone and for the browser, where react-native-web and the stand-in play the phone. */
module.exports = mergeConfig(defaults, {
  // What files are compiled with, which Metro doesn't look at: else it hands out what it compiled before.
  cacheVersion: [
    process.env.APP_STORAGE_ENCRYPTION_KEY,
    process.env.REACT_COMPILER_LENIENT,
    readFileSync(path.join(__dirname, 'babel.config.js')),
  ].join(' '),
  resolver: {
    // Builds come and go while another process looks for the app's files.
    blockList: [
      defaults.resolver.blockList,
      new RegExp(`^${project}[\\\\/](build|test-results)[\\\\/]`),
    ].flat(),
    platforms: ['android', 'web'],
    resolveRequest(context, moduleName, platform) {
      for (const [alias, folder] of Object.entries(aliases)) {
        if (moduleName.startsWith(alias)) {
          const file = path.join(__dirname, folder, moduleName.slice(alias.length));
          return resolve(context, file, platform);
        }
      }
      return resolve(context, platform === 'web' ? browserModule(context, moduleName) : moduleName, platform);
    },
  },
  serializer: {
    getModulesRunBeforeMainModule: entry =>
      entry === phoneEntry ? defaults.serializer.getModulesRunBeforeMainModule(entry) : [],
    getPolyfills: options => (options.platform === 'web' ? [] : defaults.serializer.getPolyfills(options)),
  },
});

function resolve(context, moduleName, platform) {
  if (platform !== 'web') return context.resolveRequest(context, moduleName, platform);
  const browserContext = {
    ...context,
    preferNativePlatform: false,
    mainFields: ['browser', 'module', 'main'],
    unstable_conditionNames: ['browser'],
    // Some packages' modules for import need a bundler with import.meta.
    isESMImport: false,
  };
  return context.resolveRequest(browserContext, moduleName, platform);
}

function browserModule(context, moduleName) {
  if (moduleName === 'react-native') return path.join(__dirname, 'standin/browser/reactNative.ts');
  if (moduleName === '@d11/react-native-fast-image') {
    return path.join(__dirname, 'standin/browser/fastImage.tsx');
  }
  if (/^react-native-vision-camera(-barcode-scanner)?$/.test(moduleName)) {
    return path.join(__dirname, 'standin/browser/camera.tsx');
  }
  // Its own web version ignores size and quality, and loads a style sheet from the internet.
  if (moduleName === './platforms/web' && context.originModulePath.includes('react-native-image-picker')) {
    return './platforms/native';
  }
  if (moduleName === 'react-native/Libraries/Image/AssetRegistry') {
    return 'react-native-web/dist/modules/AssetRegistry/index.js';
  }
  // Elsewhere React Navigation leaves the back button to the browser.
  if (moduleName === './useBackButton' || moduleName === './useBackButton.js') {
    if (context.originModulePath.includes('@react-navigation/native')) return './useBackButton.native.js';
  }
  return moduleName;
}
