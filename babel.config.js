const KEY_LENGTH = 7;

module.exports = api => {
  const isBundled = api.caller(caller => caller?.name === 'metro');
  const isStrict = isBundled && !api.env('development') && !process.env.REACT_COMPILER_LENIENT;
  api.cache.using(
    () =>
      `${process.env.NODE_ENV} ${process.env.APP_STORAGE_ENCRYPTION_KEY} ${process.env.REACT_COMPILER_LENIENT}`,
  );
  return {
    presets: ['module:@react-native/babel-preset'],
    plugins: [
      // The compiler has to see the code as written, worklets the code as compiled: first and last.
      // Left to itself, it passes over what it can't compile: no build that counts may hide that.
      ['babel-plugin-react-compiler', { target: '19', panicThreshold: isStrict ? 'all_errors' : 'none' }],
      ...(isBundled ? [buildSettings] : []),
      'react-native-worklets/plugin',
    ],
  };
};

/** Puts the key of the device's storage into the bundle; it stands in no source. */
function buildSettings({ types }) {
  return {
    visitor: {
      MemberExpression(member) {
        if (!member.matchesPattern('process.env.APP_STORAGE_ENCRYPTION_KEY')) return;
        const key = process.env.APP_STORAGE_ENCRYPTION_KEY;
        if (key?.length !== KEY_LENGTH) {
          throw new Error(
            `Set APP_STORAGE_ENCRYPTION_KEY to the ${KEY_LENGTH} characters with which the app's storage on the device is encrypted.`,
          );
        }
        member.replaceWith(types.stringLiteral(key));
      },
    },
  };
}
