import { syncDataWithServer } from '#/bridge/appChannels';
import { endsWithin } from '#/utils/endsWithin';

/** "Loading" covers the whole app meanwhile: a host that never answers must not keep it up for good. */
const PATIENCE = 60_000;

/** Has the host copy what a saved order has changed. Fails where the host does, so that the user can try again. */
export async function copySavedOrder(): Promise<void> {
  await endsWithin(PATIENCE, syncDataWithServer());
}
