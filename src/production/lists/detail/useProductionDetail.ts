/*
 * Loads an order when the screen opens and again after changes, and keeps its open tab. Both loads
 * share one `latest`, so an answer that a later load or the unmount has overtaken changes nothing.
 * The first load reports a failure to be retried, whereas a reload keeps the order that is already
 * shown.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { isAccepted, messageText } from '#/network/answers';
import { isRecord } from '#/utils/isRecord';
import { latestOnly } from '#/utils/latestOnly';
import { textOf } from '#/utils/textOf';
import { getYarnProductionDetail } from '../../yarn/productionApi';
import type { ProductionDetailParams } from '../../yarn/productionRoutes';
import { readYarnProduction, type YarnProduction } from '../../yarn/yarnProduction';
import { locatedTab, PRODUCTION_TAB, tabToKeep } from './processTabs';

/** The order as the server has it, and which of its processes is open. */
export function useProductionDetail({
  id,
  activeId,
  type,
  onUpdateProcessList,
}: Partial<ProductionDetailParams>) {
  const orderId = textOf(id);
  const [order, setOrder] = useState<YarnProduction>();
  const [activeProcess, openProcess] = useState(PRODUCTION_TAB);
  const [failure, setFailure] = useState('');
  const [isReloading, setReloading] = useState(false);
  // Passed as an initializer, so one instance lasts for all renders.
  const [latest] = useState(latestOnly);

  async function loadProductionDetail(): Promise<void> {
    const isCurrent = latest.next();
    setFailure('');
    // It fails only where the app is too old, which the user has been told.
    const answer = await getYarnProductionDetail({ id: orderId }).catch(() => undefined);
    if (!isCurrent()) return;
    if (!isAccepted(answer) || !isRecord(answer.rs)) {
      setFailure(messageText(answer?.info) || '网络异常,点击重试');
      return;
    }
    const record = readYarnProduction(answer.rs);
    setOrder(record);
    // The tab that the route asks for comes before the server's.
    openProcess(textOf(activeId) || locatedTab(record));
    // The list hears of a first load only in "edit", but of each successful reload.
    if (type === 'edit') onUpdateProcessList?.(orderId, record);
  }

  /** After a change. An order that can't be read now stays as it was. */
  async function reloadProductionDetail(resetTab = false): Promise<void> {
    const isCurrent = latest.next();
    setReloading(true);
    const answer = await getYarnProductionDetail({ id: orderId }).catch(() => undefined);
    if (!isCurrent()) return;
    setReloading(false);
    if (!isAccepted(answer) || !isRecord(answer.rs)) return;
    const record = readYarnProduction(answer.rs);
    setOrder(record);
    // Takes the tab that is open when the answer arrives, as the user may have changed it
    // meanwhile.
    openProcess(current => (resetTab ? locatedTab(record) : tabToKeep(record, current)));
    onUpdateProcessList?.(orderId, record);
  }

  // Lets the effect call the current function without depending on it, so new renders don't load
  // again.
  const begin = useEffectEvent(loadProductionDetail);
  useEffect(() => {
    void begin();
    return latest.cancel;
  }, [latest]);

  return {
    order,
    activeProcess,
    openProcess,
    failure,
    isReloading,
    loadProductionDetail,
    reloadProductionDetail,
  };
}
