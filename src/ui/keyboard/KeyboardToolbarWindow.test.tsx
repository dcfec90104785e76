/*
 * Renders toolbars under one window and checks which of them the layer shows and which bounds a
 * form beside them reads. Each step renders the tree anew with another list, to move the focus or
 * take a toolbar away.
 */
import { render, screen } from '@testing-library/react-native';
import { Text } from '../Text';
import {
  KeyboardToolbarPortal,
  KeyboardToolbarWindow,
  useKeyboardToolbarBounds,
} from './KeyboardToolbarWindow';

/**
 * Reads the bounds as a screen in the window would; 'none' means that none are published.
 */
function Form() {
  const bounds = useKeyboardToolbarBounds();
  return <Text testID="top">{bounds ? bounds.top : 'none'}</Text>;
}

interface Toolbar {
  name: string;
  focused: boolean;
  top?: number;
}

/**
 * Keyed by name, so that a toolbar stays the same component, with the same owner id, across
 * renders. Bar and keyboard heights are fixed, which leaves focus and `top` to decide whether the
 * bounds are complete.
 */
function tree(toolbars: Toolbar[]) {
  return (
    <KeyboardToolbarWindow>
      <Form />
      {toolbars.map(({ name, focused, top }) => (
        <KeyboardToolbarPortal key={name} focused={focused} height={44} top={top} keyboardHeight={300}>
          <Text testID="toolbar">{name}</Text>
        </KeyboardToolbarPortal>
      ))}
    </KeyboardToolbarWindow>
  );
}

const shown = () => screen.queryAllByTestId('toolbar').map(toolbar => toolbar.props.children);

test('the layer shows the toolbar that was focused last, and its bounds', () => {
  render(tree([{ name: 'a', focused: true, top: 500 }]));
  expect(shown()).toEqual(['a']);
  expect(screen.getByTestId('top')).toHaveTextContent('500');

  // One that comes later without focus does not take the layer.
  screen.rerender(
    tree([
      { name: 'a', focused: true, top: 500 },
      { name: 'b', focused: false, top: 520 },
    ]),
  );
  expect(shown()).toEqual(['a']);

  screen.rerender(
    tree([
      { name: 'a', focused: false, top: 500 },
      { name: 'b', focused: true, top: 520 },
    ]),
  );
  expect(shown()).toEqual(['b']);
  expect(screen.getByTestId('top')).toHaveTextContent('520');

  // Without focus it may fill an empty layer, but it covers nothing.
  screen.rerender(tree([{ name: 'a', focused: false, top: 500 }]));
  expect(shown()).toEqual(['a']);
  expect(screen.getByTestId('top')).toHaveTextContent('none');

  screen.rerender(tree([]));
  expect(shown()).toEqual([]);
});

test('bounds are published only when all of them are known', () => {
  // Focused but without a `top`: the toolbar is shown while its bounds stay undefined.
  render(tree([{ name: 'a', focused: true }]));
  expect(shown()).toEqual(['a']);
  expect(screen.getByTestId('top')).toHaveTextContent('none');
});

test('a toolbar without a window is drawn in place', () => {
  // Here the context is null, so the portal returns its children instead of handing them over.
  render(
    <KeyboardToolbarPortal focused={false} height={44} top={500} keyboardHeight={300}>
      <Text testID="toolbar">a</Text>
    </KeyboardToolbarPortal>,
  );
  expect(shown()).toEqual(['a']);
});
