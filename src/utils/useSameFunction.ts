import { useLayoutEffect, useRef, useState } from 'react';

/** One function for good, which calls the latest: with a new one a long list would draw all its rows again. */
export function useSameFunction<Arguments extends unknown[], Result>(
  latest: (...values: Arguments) => Result,
): (...values: Arguments) => Result {
  const current = useRef(latest);
  useLayoutEffect(() => {
    current.current = latest;
  });
  const [same] = useState(
    () =>
      (...values: Arguments) =>
        current.current(...values),
  );
  return same;
}
