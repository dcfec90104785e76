// West of UTC a date-only text read as UTC falls on the day before.
process.env.TZ ??= 'America/New_York';

/** Components and logic run as on the phone: Android files, the host played by the stand-in. */
module.exports = {
  preset: '@react-native/jest-preset',
  haste: { defaultPlatform: 'android', platforms: ['android', 'ios', 'native'] },
  resolver: 'react-native-reanimated/jest/resolver',
  moduleNameMapper: {
    '^react-native($|/.*)': '<rootDir>/node_modules/react-native/$1',
    '^react-native-worklets$': 'react-native-worklets/lib/module/mock',
    '^react-native-nitro-modules$': '<rootDir>/standin/jest/nitroModules.ts',
    '^react-native-vision-camera(-barcode-scanner)?$': '<rootDir>/standin/jest/camera.tsx',
    '\\.wav$': '<rootDir>/standin/jest/soundFile.ts',
    '^#standin/(.*)$': '<rootDir>/standin/$1',
    '^#/(.*)$': '<rootDir>/src/$1',
  },
  setupFilesAfterEnv: ['<rootDir>/standin/jest/setUp.ts'],
  // A busy machine takes its time.
  testTimeout: 60_000,
  // They take longer to end than Jest's half second.
  workerGracefulExitTimeout: 10_000,
  // Looking through the packages for tests takes longer than many a test.
  roots: ['<rootDir>/src', '<rootDir>/standin', '<rootDir>/scripts'],
  testMatch: ['**/*.test.{ts,tsx}'],
  transformIgnorePatterns: [
    'node_modules/(?!((jest-)?react-native|@react-native(-community)?|@react-navigation|@shopify/flash-list|@d11|react-native-.*|standard-navigation|immer)/)',
  ],
};
