/*
 * Renders the navigation header's parts and checks them by text, role and flattened style. The
 * cases cover title sizes, usual and replaced parts, the pause after a back press, the hidden
 * header and the two kinds of label. The platform globals are installed once, before the first
 * test.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { installPlatformGlobals } from '#/bridge/platform';
import { Text } from '../Text';
import {
  AdaptiveBackButton,
  CustomBackButton,
  HeaderCenterPart,
  ScreenNavigationHeader,
} from './navigationHeader';

beforeAll(installPlatformGlobals);

/**
 * A style may be a nested array, so it is flattened before single values are read.
 */
const styleOf = (element: { props: { style?: unknown } }) =>
  StyleSheet.flatten(element.props.style as object) as Record<string, unknown>;

/**
 * Fixed insets, with 24 at the top, make the bar's height predictable.
 */
function renderHeader(header: React.ReactElement) {
  return render(
    <SafeAreaInsetsContext value={{ top: 24, right: 0, bottom: 0, left: 0 }}>{header}</SafeAreaInsetsContext>,
  );
}

// The lengths stand on both sides of each limit: 7 and 8 characters, then 15 and 16.
test.each([
  ['开发页面', 17],
  ['1234567', 17],
  ['12345678', 15],
  ['123456789012345', 15],
  ['1234567890123456', 13],
])('the title "%s" is drawn at %d', (label, size) => {
  render(<HeaderCenterPart label={label} />);
  expect(styleOf(screen.getByText(label)).fontSize).toBe(size);
});

test('a route without options of its own gets its title and a back button', () => {
  const back = jest.fn();
  renderHeader(<ScreenNavigationHeader title="Customers" onBack={back} />);
  expect(screen.getByText('Customers')).toBeOnTheScreen();
  fireEvent.press(screen.getByRole('button', { name: 'Back' }));
  expect(back).toHaveBeenCalledTimes(1);
  // The height of 68 is the top inset of 24 plus the bar's own 44.
  expect(styleOf(screen.root)).toMatchObject({ height: 68, paddingTop: 24 });
});

// `null` counts as given, unlike an absent part, so no back button appears although `onBack` is
// set. The title comes as a function and the right part as an element, which covers both forms.
test('a route’s own parts take the place of the usual ones, an empty part too', () => {
  renderHeader(
    <ScreenNavigationHeader
      title="Customers"
      onBack={() => {}}
      headerLeft={null}
      headerTitle={() => <Text>Own title</Text>}
      headerRight={<Text>Save</Text>}
    />,
  );
  expect(screen.queryByRole('button')).toBeNull();
  expect(screen.queryByText('Customers')).toBeNull();
  expect(screen.getByText('Own title')).toBeOnTheScreen();
  expect(screen.getByText('Save')).toBeOnTheScreen();
});

test('a back button takes no second press within a second', () => {
  // With a faked clock the second passes without waiting. The real timers come back at the end,
  // for the tests that follow.
  jest.useFakeTimers();
  const back = jest.fn();
  render(<CustomBackButton onPress={back} />);
  const press = () => fireEvent.press(screen.getByRole('button', { name: 'Back' }));
  press();
  press();
  expect(back).toHaveBeenCalledTimes(1);
  jest.advanceTimersByTime(1000);
  press();
  expect(back).toHaveBeenCalledTimes(2);
  jest.useRealTimers();
});

test('a route may hide the header', () => {
  renderHeader(<ScreenNavigationHeader headerShown={false} title="Customers" />);
  expect(screen.root).toBeUndefined();
});

test('back buttons take a label as text or as an element', () => {
  const label = '查看生产';
  render(
    <>
      <CustomBackButton>{label}</CustomBackButton>
      <AdaptiveBackButton maxWidth={120}>
        <Text>New order</Text>
      </AdaptiveBackButton>
    </>,
  );
  expect(screen.getByText(label)).toBeOnTheScreen();
  expect(screen.getByText('New order')).toBeOnTheScreen();
  // Index 1 is the adaptive button, the second one drawn and the one that was given a `maxWidth`.
  expect(styleOf(screen.getAllByRole('button')[1] as never).maxWidth).toBe(120);
});
