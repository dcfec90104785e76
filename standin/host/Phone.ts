import type { Account } from '../company/configuration';
import type { LocalDatabase } from './localDatabase';

// biome-ignore lint/suspicious/noExplicitAny: a method takes whatever the app passes to it.
export type Answer = (...args: any[]) => unknown;

/** One name of the host: a native module, a channel, or both. Each file beside this one holds one. */
export interface HostPart {
  /** Found by name in the registry; positional arguments. */
  module?: Record<string, Answer>;
  /** Reached through the host bridge; one record of parameters. */
  channel?: Record<string, Answer>;
}

/** What the host's parts stand on. */
export interface Phone {
  /** Where the business server stands. */
  serverUrl: string;
  database: LocalDatabase;
  account(): Account;
  /** With a `requestId` the opener waits for what the page hands back. */
  openPage(url: string, requestId?: string): { success: boolean };
}
