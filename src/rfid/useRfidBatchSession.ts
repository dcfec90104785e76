import { useEffect, useLayoutEffect, useState } from 'react';
import {
  createRfidBatchSession,
  type RfidBatchSession,
  type RfidBatchSessionOptions,
} from './rfidBatchSession';

/** One session for as long as the screen is there; its functions stay the same. */
export function useRfidBatchSession(options: RfidBatchSessionOptions): RfidBatchSession {
  const [{ session, adopt }] = useState(() => {
    let latest = options;
    return {
      session: createRfidBatchSession(() => latest),
      adopt: (next: RfidBatchSessionOptions) => {
        latest = next;
      },
    };
  });
  useLayoutEffect(() => adopt(options));
  useEffect(() => () => session.reset(), [session]);
  return session;
}
