import vm from 'node:vm';

// biome-ignore lint/suspicious/noExplicitAny: what the app calls, and what is called in the app, is checked by neither side.
export type AnyFunction = (...args: any[]) => any;
export type Fields = Record<string, unknown>;

type Constructors = Record<
  'Error' | 'Promise' | 'Map' | 'Set' | 'RegExp',
  new (
    ...args: unknown[]
  ) => object
>;

/**
 * A script engine of its own, as the phone has them: it knows nothing of Node. Whatever the app gets has to be made by
 * its own constructors, else it isn't an `Error` or a plain object there.
 */
export function createRealm(name: string) {
  const context = vm.createContext({}, { name });
  const evaluate = (code: string, filename?: string) => vm.runInContext(code, context, { filename });
  const global: Fields & Constructors = evaluate('globalThis');
  const parse: (text: string) => unknown = evaluate('text => JSON.parse(text)');

  function copyError(error: unknown): object {
    const { message, ...rest } =
      error instanceof Error ? { ...error, message: error.message } : { message: error };
    return Object.assign(new global.Error(String(message)), copy(rest));
  }

  /** Of data, without its undefined fields. */
  function copy<Data>(data: Data): Data {
    return typeof data === 'object' && data !== null ? (parse(JSON.stringify(data)) as Data) : data;
  }

  /** What fails in a function of this process has to be an error of the app's own there; what the app throws is. */
  function guard<Functions extends Record<string, unknown>>(functions: Functions): Functions {
    const guarded = Object.entries(functions).map(([name, value]) => {
      if (typeof value !== 'function') return [name, value];
      const call = (...args: unknown[]) => {
        try {
          return value(...args);
        } catch (error) {
          throw error instanceof Error ? copyError(error) : error;
        }
      };
      return [name, call];
    });
    return Object.fromEntries(guarded);
  }

  return {
    global,
    guard,
    evaluate,
    copy,
    copyError,
    object: evaluate('() => ({})') as () => Fields,
    array: evaluate('() => []') as () => unknown[],
  };
}

export type Realm = ReturnType<typeof createRealm>;
