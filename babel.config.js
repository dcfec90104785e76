module.exports = {
  presets: ['module:@react-native/babel-preset'],
  plugins: [
    // The compiler has to see the code as written, worklets the code as compiled: first and last.
    ['babel-plugin-react-compiler', { target: '19' }],
    'react-native-worklets/plugin',
  ],
};
