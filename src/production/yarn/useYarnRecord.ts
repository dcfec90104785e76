/*
 * Fetches a stored order, writes it into the form and tells the screen how far that has got.
 * Loading begins by itself on mount if there is a `type`; without one nothing is fetched and the
 * state is 'ready' from the start. After a failure the caller can use the returned `load` to try
 * again, which passes through 'loading' once more.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { isAccepted, messageText } from '#/network/answers';
import { isRecord } from '#/utils/isRecord';
import { latestOnly } from '#/utils/latestOnly';
import type { YarnFormStore } from './createYarnForm';
import { copyYarnProduction, getYarnEdit } from './productionApi';
import { withRecord } from './yarnForm';
import { readYarnProduction } from './yarnProduction';

type Loading = 'loading' | 'ready' | { failure: string };

/** Fills the form with the order to edit or to copy. */
export function useYarnRecord(
  form: YarnFormStore,
  type: 'edit' | 'copy' | undefined,
  id: string,
): { state: Loading; load: () => void } {
  const [state, setState] = useState<Loading>(type ? 'loading' : 'ready');
  const [latest] = useState(latestOnly);

  async function load() {
    const isCurrent = latest.next();
    setState('loading');
    const request = type === 'edit' ? getYarnEdit : copyYarnProduction;
    // It fails only where the app is too old, which the user has been told.
    const answer = await request({ id }).catch(() => undefined);
    // Stands before the form and the state are touched, so an outdated answer can neither
    // overwrite a newer one nor show its failure.
    if (!isCurrent()) return;
    if (isAccepted(answer) && isRecord(answer.rs)) {
      form.change(current => withRecord(current, readYarnProduction(answer.rs)));
      setState('ready');
    } else setState({ failure: messageText(answer?.info) || '网络异常,点击重试' });
  }

  const begin = useEffectEvent(() => {
    if (type) void load();
  });
  useEffect(() => {
    begin();
    return latest.cancel;
  }, [latest]);

  return { state, load };
}
