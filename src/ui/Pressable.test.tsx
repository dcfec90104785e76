/*
 * Checks which taps a Pressable passes on, by replaying touches with places and times and
 * collecting the names of what was pressed. In the table of taps each touch is first reported
 * through noteTouch and then fired as a press, so taps that hit nothing are noted, too. The other
 * tests cover presses without a place, the pause after a press, and disabled buttons within a
 * pressable row.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { View } from 'react-native';
import { UnseenLayer } from './anchored/UnseenLayer';
import { Pressable } from './Pressable';
import { noteTouch } from './quickTaps';

/**
 * Shared by all tests and emptied in place before each one.
 */
const pressed: string[] = [];

beforeEach(() => pressed.splice(0));

/** Each list of taps begins long after the one before. */
let start = 0;
// Touches of an earlier case are then seconds in the past and can't make the first tap look like a
// quick second one.
beforeEach(() => {
  start += 10_000;
});

/**
 * The time is in milliseconds from the start of the case; x is 100 unless given, and y is 50 for
 * all.
 */
type Tap = [name: string, at: number, x?: number];

// Each case lists taps and the names expected to be pressed, in order. In the third one the tap at
// 600 is still ignored, as it follows 300 ms after the last, while the one at 1000 comes after a
// pause of 400 and counts.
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
    'but not for ever: who goes on tapping means what is there now',
    [
      ['row', 0],
      ['other', 350],
      ['other', 710],
      ['other', 1060],
      ['other', 1260],
    ],
    'row other other',
  ],
  [
    'a tap that hits nothing, while a page slides in, is one of them',
    [
      ['row', 0],
      ['nothing', 350],
      ['other', 700],
      ['nothing', 2000],
      ['row', 2200],
    ],
    'row row',
  ],
  [
    'a tap beside it counts',
    [
      ['row', 0],
      ['other', 100, 117],
    ],
    'row other',
  ],
  [
    'what lies beneath a layer that nobody sees takes the next tap',
    [
      ['layer', 0],
      ['other', 200],
      ['row', 400],
    ],
    'layer other',
  ],
  [
    'a layer that has just opened under the finger stays, and keeps the third tap away, too',
    [
      ['row', 0],
      ['layer', 200],
      ['other', 400],
    ],
    'row',
  ],
  [
    'a field takes every tap, and its list no second one',
    [
      ['row', 0],
      ['field', 200],
      ['other', 400],
    ],
    'row field',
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
      {['row', 'other', 'field', '1', '2'].map(name => (
        <Pressable
          key={name}
          testID={name}
          kind={/\d/.test(name) ? 'keys' : undefined}
          isField={name === 'field'}
          onPress={() => pressed.push(name)}
        />
      ))}
      <UnseenLayer testID="layer" onPress={() => pressed.push('layer')} />
    </View>,
  );
  for (const [name, at, x = 100] of taps) {
    const nativeEvent = { pageX: x, pageY: 50, timestamp: start + at };
    // Kept apart from the event of the press, since it is emptied below; noteTouch must have taken
    // its values by then.
    const heard: Parameters<typeof noteTouch>[0] = { nativeEvent };
    noteTouch(heard);
    // As on a phone, where the next touch gets the same event.
    heard.nativeEvent = {};
    if (name !== 'nothing') fireEvent.press(screen.getByTestId(name), { nativeEvent });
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
  // Without a place or time, nothing marks the second press as a quick tap on the same spot, so
  // both count.
  for (const name of ['a', 'b']) fireEvent.press(screen.getByTestId(name), { nativeEvent: {} });
  expect(pressed).toEqual(['a', 'b']);
});

test('what lasts elsewhere takes no second press for a while', () => {
  // Sets the time at which a press is handled apart from the timestamp of its touch.
  const now = jest.spyOn(performance, 'now');
  render(<Pressable testID="print" pauses={true} onPress={() => pressed.push('print')} />);
  const press = (handledAt: number, timestamp?: number) => {
    now.mockReturnValue(handledAt);
    const nativeEvent = timestamp === undefined ? {} : { pageX: 100, pageY: 50, timestamp };
    fireEvent.press(screen.getByTestId('print'), { nativeEvent });
  };
  press(0);
  press(600);
  // The phone was busy with the first of two quick taps.
  press(3000, 1500);
  // Handled 1100 ms after the press before, but touched only 300 ms after it, so it doesn't count.
  press(4100, 1800);
  now.mockRestore();
  expect(pressed).toEqual(['print', 'print']);
});

test('a disabled button keeps its touch from the row around it', () => {
  const row = (disabled: boolean) => (
    <Pressable testID="row" onPress={() => pressed.push('row')}>
      <Pressable
        testID="minus"
        accessibilityRole="button"
        disabled={disabled}
        onPress={() => pressed.push('minus')}
      />
      <Pressable testID="picture" disabled={disabled} onPress={() => pressed.push('picture')} />
    </Pressable>
  );
  const { rerender } = render(row(true));
  expect(screen.getByTestId('minus')).toBeDisabled();
  fireEvent.press(screen.getByTestId('minus'));
  expect(pressed).toEqual([]);
  // What is no button leaves it to the row.
  fireEvent.press(screen.getByTestId('picture'));
  expect(pressed).toEqual(['row']);

  rerender(row(false));
  expect(screen.getByTestId('minus')).toBeEnabled();
  fireEvent.press(screen.getByTestId('minus'));
  // 'row' is still there from the press on the picture; the enabled button adds only itself.
  expect(pressed).toEqual(['row', 'minus']);
});
