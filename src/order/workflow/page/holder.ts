/** Holds what comes and goes by itself, such as the controls of another part, without a redraw. */
export interface Holder<Value> {
  put(value: Value | null): void;
  get(): Value | null;
}

export function createHolder<Value>(): Holder<Value> {
  let held: Value | null = null;
  return {
    put(value) {
      held = value;
    },
    get: () => held,
  };
}
