/** Does the work once for each object: for what follows from a record or a list that is replaced, never changed. */
export function oncePerObject<Given extends object, Result>(
  work: (given: Given) => Result,
): (given: Given) => Result {
  const done = new WeakMap<Given, { result: Result }>();
  return given => {
    const known = done.get(given);
    if (known) return known.result;
    const result = work(given);
    done.set(given, { result });
    return result;
  };
}
