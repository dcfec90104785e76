import { useShallow } from 'zustand/react/shallow';

/** The former record for as long as the new one holds the same: whoever reads it then needn't draw again. */
export function useSame<Value extends object>(value: Value): Value {
  return useShallow(itself<Value>)(value);
}

function itself<Value>(value: Value): Value {
  return value;
}
