import { useLayoutEffect, useRef, useState } from 'react';

/** One function for good, which calls the latest: with a new one a long list would draw all its rows again. */
export function useSameFunction<Arguments extends unknown[]>(
  latest: (...values: Arguments) => void,
): (...values: Arguments) => void {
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
