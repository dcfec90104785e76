/** Calls the function at once and with each frame, until the answer is called. */
export function eachFrame(act: () => void): () => void {
  let next: number;
  function run() {
    act();
    next = requestAnimationFrame(run);
  }
  run();
  return () => cancelAnimationFrame(next);
}
