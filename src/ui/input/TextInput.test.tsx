/*
 * Checks the app's text input through what it hands to the native one: selection on focus, number
 * entry, scroll requests, dismissal of dropdowns and layout. Timers are faked because selection
 * waits for the layout, so tests step through frames or run them all. Native selection calls are
 * counted by a spy on the prototype, which sees them from any input rendered here.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createRef, useState } from 'react';
import { TextInput as NativeTextInput, StyleSheet } from 'react-native';
import { optionalDecimalText } from '#/payments/moneyTexts';
import { formatDecimalInput } from '#/utils/numberText';
import { Text } from '../Text';
import { InputFocusCoordinatorProvider, useLogicalInputFocus } from './InputFocusCoordinator';
import { type ScrollRequest, TextInput, type TextInputHandle, type TextInputProps } from './TextInput';

let setNativeSelection: jest.SpyInstance;

beforeEach(() => {
  jest.useFakeTimers();
  // Spying on a method that is already spied on returns the same spy, so the calls of earlier
  // tests have to be cleared.
  setNativeSelection = jest.spyOn(NativeTextInput.prototype, 'setSelection').mockClear();
});
afterEach(() => jest.useRealTimers());

const input = () => screen.getByTestId('input');
const settle = () => act(() => jest.runAllTimers());
/**
 * Runs no further than the next timer, so that states which last a single frame can be seen.
 */
const nextFrame = () => act(() => jest.advanceTimersToNextTimer());

function renderInput(props: TextInputProps = {}) {
  render(<TextInput testID="input" {...props} />);
}

describe('with selectTextOnFocus', () => {
  test('the whole text is selected once the layout has settled, and the caret is free again', () => {
    renderInput({ value: 'abc', selectTextOnFocus: true });
    fireEvent(input(), 'focus');
    expect(setNativeSelection).not.toHaveBeenCalled();

    // Steps until the first call, so the test doesn't depend on how many frames the input waits.
    while (setNativeSelection.mock.calls.length === 0) nextFrame();
    expect(setNativeSelection).toHaveBeenCalledWith(0, 3);
    expect(input()).toHaveProp('selection', { start: 0, end: 3 });

    // The `selection` prop has to be let go after a frame, or it would pin the caret to the whole
    // text.
    nextFrame();
    expect(input()).not.toHaveProp('selection');
    // The native prop stays off because the input does the selecting itself.
    expect(input()).toHaveProp('selectTextOnFocus', false);
  });

  test('a text that the input keeps itself is selected as the user left it', () => {
    renderInput({ defaultValue: 'abc', selectTextOnFocus: true });
    // No `value` is passed, so the input must remember the typed text: the selection ends at 5,
    // not at the 3 of the default.
    fireEvent.changeText(input(), 'abcde');
    fireEvent(input(), 'focus');
    settle();
    expect(setNativeSelection).toHaveBeenCalledWith(0, 5);
  });

  // Each interruption falls between the focus and the delayed selection, which must then be
  // dropped rather than run late.
  test.each<[string, TextInputProps, () => void]>([
    ['the user touches the field first', { value: 'abc' }, () => fireEvent(input(), 'touchStart')],
    ['the user types first', { value: 'abc' }, () => fireEvent.changeText(input(), 'abcd')],
    ['the field has lost the focus', { value: 'abc' }, () => fireEvent(input(), 'blur')],
    ['the text is empty', { value: '' }, () => {}],
  ])('nothing is selected when %s', (_when, props, interrupt) => {
    renderInput({ ...props, selectTextOnFocus: true });
    fireEvent(input(), 'focus');
    interrupt();
    settle();
    expect(setNativeSelection).not.toHaveBeenCalled();
  });
});

test('a number in place of the text is shown as one', () => {
  // The cast gets a number past the types. Its text '30' has two characters, hence the selection
  // from 0 to 2.
  const number = 30 as never;
  renderInput({ value: number, selectTextOnFocus: true });
  expect(input()).toHaveProp('value', '30');
  fireEvent(input(), 'focus');
  settle();
  expect(setNativeSelection).toHaveBeenCalledWith(0, 2);

  screen.rerender(<TextInput testID="input" defaultValue={number} />);
  expect(input()).toHaveProp('defaultValue', '30');
});

/**
 * An owner that keeps what `read` makes of the typed text. It prints the held value, since the
 * field may show a point that the owner has dropped, and a press on 'elsewhere' changes the value
 * without typing.
 */
function WholeNumber({ read, other = '' }: { read: (text: string) => string; other?: string }) {
  const [value, setValue] = useState('');
  return (
    <>
      <TextInput
        testID="input"
        keyboardType="decimal-pad"
        value={value}
        onChangeText={t => setValue(read(t))}
      />
      <Text>{`held: ${value}`}</Text>
      <Text onPress={() => setValue(other)}>elsewhere</Text>
    </>
  );
}

describe('a field for decimals whose owner takes whole numbers only', () => {
  /** As typed prices and money are read where they have no decimals. */
  const whole = (text: string) => formatDecimalInput(text, 0);
  // Differs from `whole` in the rows below: a lone point becomes '0' rather than empty, and a
  // leading minus is kept.
  const money = (text: string) => optionalDecimalText(text, 0, true);

  /** Each key follows what the field shows. */
  function press(keys: string) {
    for (const key of keys) {
      // Keys build on the shown text, not the held one. For '12.5<3' the field shows '12.' and
      // still does after the 5; '<' takes the point away, and 3 makes '123'.
      const shown: string = input().props.value;
      fireEvent.changeText(input(), key === '<' ? shown.slice(0, -1) : shown + key);
    }
  }

  // The columns are the keys, the owner's reader, what the field shows and what the owner holds.
  // The point stays visible while typing, so that the 5 of '12.5' isn't added to the 12 to make
  // 125.
  test.each([
    ['12.5', whole, '12.', '12'],
    ['12,5', whole, '12.', '12'],
    ['.5', whole, '.', ''],
    ['12.5', money, '12.', '12'],
    ['-12.5', money, '-12.', '-12'],
    ['.5', money, '0.', '0'],
    ['12.5<3', money, '123', '123'],
  ])('the keys %s', (keys, read, shown, held) => {
    render(<WholeNumber read={read} />);
    press(keys);
    expect(input()).toHaveProp('value', shown);
    expect(screen.getByText(`held: ${held}`)).toBeOnTheScreen();
    // Leaving the field drops the kept point, and shown and held agree again.
    fireEvent(input(), 'blur');
    expect(input()).toHaveProp('value', held);
  });

  // As numbers, '-0' and '' both equal the 0 of a shown '0.', so comparing by number would wrongly
  // keep the point. The new value has to win as text.
  test.each([
    ['12.', '-'],
    ['0.5', '-'],
    ['0.5', '-0'],
    ['0.5', ''],
  ])(
    'after the keys %s the value "%s" from elsewhere takes the place of the point as well',
    (keys, other) => {
      render(<WholeNumber read={money} other={other} />);
      press(keys);
      fireEvent.press(screen.getByText('elsewhere'));
      expect(input()).toHaveProp('value', other);
    },
  );
});

test('a selection set through the handle holds until the user moves the caret', () => {
  const handle = createRef<TextInputHandle>();
  renderInput({ ref: handle, value: 'abc' });
  // The selection is applied after the layout, so the timers must run before it can be seen.
  act(() => handle.current?.setSelectionAfterLayout({ start: 1, end: 2 }, { focus: true }));
  settle();
  expect(input()).toHaveProp('selection', { start: 1, end: 2 });

  // A caret moved by the user ends the control of the selection; otherwise the prop would pull the
  // caret back.
  fireEvent(input(), 'selectionChange', { nativeEvent: { selection: { start: 3, end: 3 } } });
  expect(input()).not.toHaveProp('selection');
});

describe('a scroll request', () => {
  let log: unknown[];
  // Each callback writes its name and the source's identity to the shared log, so one comparison
  // checks both the order and the arguments.
  const request = (more: Partial<ScrollRequest> = {}): ScrollRequest => ({
    scrollType: 'formLabel',
    onInputFocus: id => log.push(['focus', id]),
    onNeedScroll: ({ sourceId, scrollType }) => log.push(['scroll', sourceId, scrollType]),
    onCancelNeedScroll: id => log.push(['cancel', id]),
    ...more,
  });
  beforeEach(() => {
    log = [];
  });

  test('goes out on focus and is taken back on blur, once', () => {
    renderInput({ scrollRequest: request({ sourceId: 'price' }) });
    fireEvent(input(), 'focus');
    fireEvent(input(), 'blur');
    // The request was already taken back on blur. A second 'cancel' here would break the exact
    // comparison.
    screen.unmount();
    expect(log).toEqual([
      ['focus', 'price'],
      ['scroll', 'price', 'formLabel'],
      ['cancel', 'price'],
    ]);
  });

  test('has an identity of the field’s own when the form gives none', () => {
    render(
      <>
        <TextInput testID="a" scrollRequest={request({ onInputFocus: undefined })} />
        <TextInput testID="b" scrollRequest={request({ onInputFocus: undefined })} />
      </>,
    );
    // With `onInputFocus` left out, each focus logs one scroll entry, so the three entries belong
    // to a, a and b in turn.
    for (const field of ['a', 'a', 'b']) fireEvent(screen.getByTestId(field), 'focus');
    const [first, again, other] = log.map(entry => (entry as string[])[1]);
    expect(first).toMatch(/^[A-Za-z0-9]{16}$/);
    expect(again).toBe(first);
    expect(other).not.toBe(first);
  });

  test('lapses when the field gets another identity or goes away', () => {
    renderInput({ scrollRequest: request({ sourceId: 'a' }) });
    fireEvent(input(), 'focus');
    // The request went out under 'a', so the cancellation must name 'a' although the field is now
    // called 'b'.
    screen.rerender(<TextInput testID="input" scrollRequest={request({ sourceId: 'b' })} />);
    expect(log.at(-1)).toEqual(['cancel', 'a']);

    fireEvent(input(), 'focus');
    screen.unmount();
    expect(log.at(-1)).toEqual(['cancel', 'b']);
  });
});

interface DropdownProps {
  onDismiss: () => void;
}

/**
 * Becomes active by a press without taking the native focus, as an open dropdown does.
 */
function Dropdown({ onDismiss }: DropdownProps) {
  const { activate } = useLogicalInputFocus(onDismiss);
  return <Text onPress={activate}>open</Text>;
}

test('focusing the input closes an open dropdown before the form hears of the focus', () => {
  const log: string[] = [];
  render(
    <InputFocusCoordinatorProvider>
      <Dropdown onDismiss={() => log.push('closed')} />
      <TextInput testID="input" onFocus={() => log.push('focused')} />
    </InputFocusCoordinatorProvider>,
  );
  fireEvent.press(screen.getByText('open'));
  fireEvent(input(), 'focus');
  // The order matters: a form that reacts to the focus should find the dropdown closed already.
  expect(log).toEqual(['closed', 'focused']);
});

test('a suffix that comes and goes leaves the input in its row', () => {
  // Both styles set a colour, and the red of `inputStyle` must win over the blue of `style`.
  const row = { containerStyle: { height: 50 }, inputStyle: { color: 'red' }, style: { color: 'blue' } };
  renderInput({ ...row, suffix: null });
  const bare = input();
  expect(StyleSheet.flatten(screen.root.props.style)).toMatchObject({ flexDirection: 'row', height: 50 });
  expect(StyleSheet.flatten(bare.props.style)).toMatchObject({ flex: 1, color: 'red' });

  screen.rerender(<TextInput testID="input" {...row} suffix={<Text>clear</Text>} />);
  expect(screen.getByText('clear')).toBeOnTheScreen();
  // The very same element, not an equal one: if the input were mounted anew when the suffix
  // appears, it would lose its focus in the middle of typing.
  expect(input()).toBe(bare);
});
