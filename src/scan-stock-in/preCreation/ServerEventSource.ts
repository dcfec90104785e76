import EventSource, { type EventSourceOptions } from 'react-native-sse';

/**
 * One connection to an event stream. When the server ends it, the package says nothing and connects again by itself;
 * here the end is an error like any other, and only the owner connects again.
 */
export class ServerEventSource extends EventSource {
  private isOpened = false;

  constructor(url: string, options: EventSourceOptions) {
    // Without an interval the package doesn't come back to `open`.
    super(url, { ...options, timeoutBeforeConnection: 0, pollingInterval: 1 });
  }

  override open(): void {
    if (this.isOpened) {
      this.dispatch('error', {
        type: 'error',
        message: 'The stream has ended.',
        xhrState: 4,
        xhrStatus: 200,
      });
      return;
    }
    this.isOpened = true;
    super.open();
  }
}
