import type { CompanySettings } from '../company/configuration';
import type { Locale } from '../languages/languageTables';

export interface PhoneSettings {
  /** The script of the Android bundle, as it is before it becomes bytecode. */
  bundle: string;
  company?: CompanySettings;
  locale?: Locale;
}

/** A view as the phone lays it out; its place counts from the screen's upper left corner. */
export interface SeenView {
  tag: number;
  /** Of a text with all that it holds, or what stands in a field. */
  text: string;
  placeholder?: string;
  label?: string;
  testID?: string;
  x: number;
  y: number;
  width: number;
  height: number;
}

/** What is drawn of a view. */
export interface DrawnView {
  /** What the native side calls it, such as `RCTText` or `AndroidTextInput`. */
  kind: string;
  x: number;
  y: number;
  width: number;
  height: number;
  scroll?: { x: number; y: number };
  props: Record<string, unknown>;
  children: DrawnView[];
}

export interface SentRequest {
  method: string;
  url: string;
  /** As it was sent, or its fields where it was a form. */
  body: string | Record<string, string>;
}

/** The app's Android bundle, running on a phone that is played in this process. */
export interface Phone {
  /** As the host does it, one page after another in the running app; the former one closes. */
  open(route: string, settings?: { params?: object }): void;
  /** As the host does it after a new login: the open page is handed the new session. */
  renewSession(): void;
  /** Waits until no request runs and nothing has moved for 300 ms. Fails after `timeout`, unless `orElseGoOn`. */
  settled(options?: { timeout?: number; orElseGoOn?: boolean }): Promise<void>;
  /** All of the page in front, also what lies outside of the screen. */
  views(): SeenView[];
  /**
   * Touches the last view within reach that shows this text, else one with this label or test id, once it is there; then
   * `settled`.
   */
  tap(name: string): Promise<void>;
  tapAt(x: number, y: number): Promise<void>;
  /** One key after another for the field that has the focus. */
  type(text: string): Promise<void>;
  back(): Promise<void>;
  drawing(): DrawnView[];
  /** What the app reported as errors, and what failed on the side of worklets. */
  errors: string[];
  /** What the app wrote to the device's log. */
  log: string[];
  requests: SentRequest[];
  stop(): Promise<void>;
}
