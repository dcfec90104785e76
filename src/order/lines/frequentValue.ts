/** The most frequent value; `choose` decides between two that are equally frequent. */
export function frequentValue<Value>(
  values: readonly Value[],
  choose: (leader: Value, value: Value) => Value,
): Value | undefined {
  const counts = new Map<Value, number>();
  let leader: { value: Value; count: number } | undefined;
  for (const value of values) {
    const count = (counts.get(value) ?? 0) + 1;
    counts.set(value, count);
    if (!leader || count > leader.count) leader = { value, count };
    else if (count === leader.count) leader = { value: choose(leader.value, value), count };
  }
  return leader?.value;
}
