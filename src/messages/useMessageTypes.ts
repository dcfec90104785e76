/*
 * Loads the user's message context and the types open to them, for a screen that can retry with
 * loadTypes. The context is also asked for on its own, so it can appear even when the
 * configurations fail.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useAppActions } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { latestOnly } from '#/utils/latestOnly';
import {
  getMessageContext,
  getMessagePermissionConfig,
  getNotificationConfig,
  type MessageContext,
} from './messageSource';
import { availableMessageTypes, type MessageType } from './messageTypes';

/** What the user may receive, and whether they may change it. */
export function useMessageTypes() {
  const t = useTranslate();
  const { showToast } = useAppActions();
  const [context, setContext] = useState<MessageContext>();
  const [types, setTypes] = useState<MessageType[]>([]);
  const [areTypesLoading, setLoading] = useState(false);
  const [haveTypesFailed, setFailed] = useState(false);
  // Created once per mount, so all loads share it.
  const [screen] = useState(latestOnly);

  async function loadTypes(): Promise<void> {
    const isOpen = screen.next();
    setLoading(true);
    setFailed(false);
    // One failure fails all three: the types depend on the role in the context. Types held from
    // before then remain.
    const offered = await Promise.all([
      getMessageContext(),
      getNotificationConfig(),
      getMessagePermissionConfig(),
    ])
      .then(([answered, notifications, permissions]) => ({
        context: answered,
        types: availableMessageTypes(notifications, answered.roleId, permissions),
      }))
      .catch(() => null);
    // Checked after the wait, so that an overtaken load sets no state.
    if (!isOpen()) return;
    if (offered) {
      setContext(offered.context);
      setTypes(offered.types);
    }
    setFailed(offered === null);
    setLoading(false);
  }

  const open = useEffectEvent(() => {
    getMessageContext().then(setContext, () => showToast({ message: t('mc_load_failed') }));
    void loadTypes();
  });
  useEffect(() => {
    open();
    // Ends the loads still under way when the screen goes.
    return () => screen.cancel();
  }, [screen]);

  return { context, types, areTypesLoading, haveTypesFailed, loadTypes };
}
