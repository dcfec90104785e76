/** False where it takes longer, in milliseconds. It goes on then, and a later failure is nobody's. */
export function endsWithin(time: number, work: Promise<unknown>): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => resolve(false), time);
    work.then(
      () => {
        clearTimeout(timer);
        resolve(true);
      },
      failure => {
        clearTimeout(timer);
        reject(failure);
      },
    );
  });
}
