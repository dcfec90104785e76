import { useEffect, useState } from 'react';
import { useSameFunction } from '#/utils/useSameFunction';
import {
  createRfidBatchSession,
  type RfidBatchSession,
  type RfidBatchSessionOptions,
} from './rfidBatchSession';

/** One session for as long as the screen is there; its functions stay the same. */
export function useRfidBatchSession(options: RfidBatchSessionOptions): RfidBatchSession {
  const latestOptions = useSameFunction(() => options);
  const [session] = useState(() => createRfidBatchSession(latestOptions));
  useEffect(() => () => session.reset(), [session]);
  return session;
}
