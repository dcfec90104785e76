import { createStore } from 'zustand/vanilla';

/** For the user to read why a code was refused, and to take it away. */
const PAUSE = 1200;

/** What one scanned code sets off. Until it ends every further code is ignored. */
export interface ScanTurn {
  /** The user has begun anew meanwhile: what is still to come no longer counts. */
  isOver(): boolean;
  end(): void;
  endSoon(): void;
}

/** Lets one code through at a time, also before the screen has drawn that it is busy. */
export function createScanTurns() {
  const store = createStore(() => ({ isBusy: false }));
  let current: ScanTurn | undefined;
  let ending: ReturnType<typeof setTimeout> | undefined;

  function free(): void {
    clearTimeout(ending);
    current = undefined;
    store.setState({ isBusy: false });
  }

  return {
    read: () => store.getState().isBusy,
    subscribe: store.subscribe,
    /** Ends whatever is going on. */
    free,
    /** Undefined while another one lasts. */
    begin(): ScanTurn | undefined {
      if (current) return undefined;
      const turn: ScanTurn = {
        isOver: () => current !== turn,
        end() {
          if (current === turn) free();
        },
        endSoon() {
          if (current !== turn) return;
          clearTimeout(ending);
          ending = setTimeout(free, PAUSE);
        },
      };
      current = turn;
      store.setState({ isBusy: true });
      return turn;
    },
  };
}

export type ScanTurns = ReturnType<typeof createScanTurns>;
