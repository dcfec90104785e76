let holder: object | undefined;

/**
 * Android has one camera for the whole app: whoever sets it up takes it from all others, and whoever gives it up takes it
 * from the one who has it by then. Nobody is told.
 */
export function takeCamera(by?: object): void {
  holder = by;
}

export function hasCamera(one: object): boolean {
  return holder === one;
}

/** For a view of the camera, as long as it is there. */
export function setUpCamera(view: object): () => void {
  let isWanted = true;
  // It takes a while: a view that goes as this one comes has given it up before.
  void Promise.resolve().then(() => isWanted && takeCamera(view));
  return () => {
    isWanted = false;
    takeCamera();
  };
}
