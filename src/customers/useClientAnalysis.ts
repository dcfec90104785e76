/*
 * Asks the server for a customer's trade figures when the customer changes and whenever `load` is
 * called. Each load takes a ticket from `latest`, and an answer that a newer load or the cleanup
 * has overtaken is dropped.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { messageText } from '#/network/answers';
import type { ApiEnvelope } from '#/network/HttpClient';
import { useTranslate } from '#/ui/language/useTranslate';
import { latestOnly } from '#/utils/latestOnly';
import type { ClientAnalysisData } from './clientAnalysis';
import { getClientAnalysisInfo } from './clientServices';
import { tradeRange } from './tradeDays';

/** The customer's figures of the last 90 days; those of a former load stay when a later one fails. */
export function useClientAnalysis(clientId: string | number) {
  const t = useTranslate();
  const [latest] = useState(latestOnly);
  const [isLoading, setLoading] = useState(true);
  const [errorText, setErrorText] = useState('');
  const [data, setData] = useState<ClientAnalysisData>({});

  async function load(): Promise<void> {
    const isCurrent = latest.next();
    const asked = tradeRange();
    setLoading(true);
    setErrorText('');
    // A failed request becomes an empty envelope, so it takes the same path as a refusal and ends
    // in the general retry text.
    const answer = await getClientAnalysisInfo({
      client_id: clientId,
      start_date: asked.startDate,
      end_date: asked.endDate,
    }).catch((error: unknown) => {
      console.error('getClientSalesAnalysisData error:', error);
      return {} as ApiEnvelope;
    });
    // Leaves the loading flag alone too: it belongs to the newer load.
    if (!isCurrent()) return;
    if (String(answer.status) === '1') setData((answer.data ?? {}) as ClientAnalysisData);
    else setErrorText(messageText(answer.info) || t('network_error_click_retry'));
    setLoading(false);
  }

  // `load` is a new function on each render; as a dependency of the effect it would start a
  // request after each one.
  const loadFirst = useEffectEvent(load);
  useEffect(() => {
    void loadFirst();
    return () => latest.cancel();
  }, [clientId, latest]);

  return { isLoading, errorText, data, load };
}
