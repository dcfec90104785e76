type BackListener = () => boolean | null | undefined;

const listeners: BackListener[] = [];

/** The hardware back button, played by Escape: the listener added last is asked first. */
export const BackHandler = {
  addEventListener(_event: string, listener: BackListener) {
    listeners.push(listener);
    return {
      remove() {
        const at = listeners.lastIndexOf(listener);
        if (at >= 0) listeners.splice(at, 1);
      },
    };
  },
  exitApp() {},
};

export function pressBackButton(): void {
  [...listeners].reverse().some(listener => listener());
}
