/*
 * Checks that text ignores the system font size by default and when told so, and follows it only
 * when asked.
 */
import { render, screen } from '@testing-library/react-native';
import { Text } from './Text';

test.each([
  [undefined, false],
  [false, false],
  [true, true],
])('text asked with scaling %s grows with the system font size: %s', (asked, scales) => {
  render(<Text allowFontScaling={asked}>Stock</Text>);
  expect(screen.getByText('Stock')).toHaveProp('allowFontScaling', scales);
});
