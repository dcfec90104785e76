/*
 * Checks that of several inputs one at most is active, first on the bare coordinator and then
 * through the hook in rendered controls. The hook tests catch each control's `activate` during
 * render and call it from outside. What is asserted is which dismiss callbacks ran, and how often.
 */
import { render, renderHook } from '@testing-library/react-native';
import {
  createInputFocusCoordinator,
  InputFocusCoordinatorProvider,
  useLogicalInputFocus,
} from './InputFocusCoordinator';

test('another input dismisses the active one; the same one again, or one that left, does not', () => {
  const { activate, deactivate, dismissActive } = createInputFocusCoordinator();
  const a = { id: {}, dismiss: jest.fn() };
  const b = { id: {}, dismiss: jest.fn() };

  activate(a);
  activate(a);
  // `b` was never active, so its leaving must not clear `a`.
  deactivate(b.id);
  expect(a.dismiss).not.toHaveBeenCalled();

  activate(b);
  expect(a.dismiss).toHaveBeenCalledTimes(1);

  deactivate(b.id);
  dismissActive();
  expect(b.dismiss).not.toHaveBeenCalled();
});

test('an input that becomes active again while it is dismissed stays active', () => {
  const { activate, dismissActive } = createInputFocusCoordinator();
  const next = { id: {}, dismiss: jest.fn() };
  // Activates another input from within its own dismissal. The coordinator clears its active input
  // before it calls `dismiss`, so `next` isn't wiped out afterwards and the second call finds it.
  activate({ id: {}, dismiss: () => activate(next) });
  dismissActive();
  expect(next.dismiss).not.toHaveBeenCalled();
  dismissActive();
  expect(next.dismiss).toHaveBeenCalledTimes(1);
});

interface FieldProps {
  dismiss: () => void;
  onReady?: (focus: ReturnType<typeof useLogicalInputFocus>) => void;
}

function Field({ dismiss, onReady }: FieldProps) {
  // The hook runs only where `onReady` is given, so a field must pass it on every render or on
  // none.
  onReady?.(useLogicalInputFocus(dismiss));
  return null;
}

test('a control is dismissed through its latest callback, and never after it has gone', () => {
  const dismissed: string[] = [];
  let first: ReturnType<typeof useLogicalInputFocus> | undefined;
  let second: ReturnType<typeof useLogicalInputFocus> | undefined;
  const form = (label: string | null) => (
    <InputFocusCoordinatorProvider>
      {label && (
        <Field
          key="first"
          dismiss={() => dismissed.push(label)}
          onReady={focus => {
            first = focus;
          }}
        />
      )}
      <Field
        key="second"
        dismiss={() => {}}
        onReady={focus => {
          second = focus;
        }}
      />
    </InputFocusCoordinatorProvider>
  );
  const { rerender } = render(form('old'));
  first?.activate();
  // The same key keeps the control and its identity; just the callback is replaced, and the one
  // from this render must run.
  rerender(form('new'));
  second?.activate();
  expect(dismissed).toEqual(['new']);

  first?.activate();
  // Unmounting deactivates the control, so the next activation finds nobody to dismiss.
  rerender(form(null));
  second?.activate();
  expect(dismissed).toEqual(['new']);
});

test('without a provider a control works alone', () => {
  const dismiss = jest.fn();
  const { result } = renderHook(() => useLogicalInputFocus(dismiss));
  result.current.activate();
  result.current.deactivate();
  expect(dismiss).not.toHaveBeenCalled();
});
