import { fireEvent, render, screen } from '@testing-library/react-native';
import { View } from 'react-native';
import { Pressable } from './Pressable';

const pressed: string[] = [];

beforeEach(() => pressed.splice(0));

/** Each list of taps begins long after the one before. */
let start = 0;
beforeEach(() => {
  start += 10_000;
});

type Tap = [name: string, at: number, x?: number];

test.each<[string, Tap[], string]>([
  [
    'a second tap on the same thing counts',
    [
      ['row', 0],
      ['row', 100],
    ],
    'row row',
  ],
  [
    'what opened under the finger ignores the second tap',
    [
      ['row', 0],
      ['other', 300],
    ],
    'row',
  ],
  [
    'and every further one, until the finger rests',
    [
      ['row', 0],
      ['other', 300],
      ['other', 600],
      ['other', 1000],
    ],
    'row other',
  ],
  [
    'a tap beside it counts',
    [
      ['row', 0],
      ['other', 100, 125],
    ],
    'row other',
  ],
  [
    'keys that are pressed in turn count as one thing',
    [
      ['1', 0],
      ['2', 80],
      ['1', 160],
    ],
    '1 2 1',
  ],
])('%s', (_what, taps, expected) => {
  render(
    <View>
      {['row', 'other', '1', '2'].map(name => (
        <Pressable
          key={name}
          testID={name}
          kind={/\d/.test(name) ? 'keys' : undefined}
          onPress={() => pressed.push(name)}
        />
      ))}
    </View>,
  );
  for (const [name, at, x = 100] of taps) {
    fireEvent.press(screen.getByTestId(name), {
      nativeEvent: { pageX: x, pageY: 50, timestamp: start + at },
    });
  }
  expect(pressed.join(' ')).toBe(expected);
});

test('keys and screen readers, which tell no place, always press', () => {
  render(
    <>
      <Pressable testID="a" onPress={() => pressed.push('a')} />
      <Pressable testID="b" onPress={() => pressed.push('b')} />
    </>,
  );
  for (const name of ['a', 'b']) fireEvent.press(screen.getByTestId(name), { nativeEvent: {} });
  expect(pressed).toEqual(['a', 'b']);
});

test('what lasts elsewhere takes no second press for a while', () => {
  const now = jest.spyOn(performance, 'now');
  render(<Pressable testID="print" pauses={true} onPress={() => pressed.push('print')} />);
  for (const time of [0, 600, 1200]) {
    now.mockReturnValue(time);
    fireEvent.press(screen.getByTestId('print'));
  }
  now.mockRestore();
  expect(pressed).toEqual(['print', 'print']);
});
