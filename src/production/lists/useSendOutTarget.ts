import { useState } from 'react';
import { generateUniqueKey } from '#/utils/randomText';
import type { ProcessFlowItem } from '../yarn/processFlow';
import type { SendOutTarget } from './ProcessSendOutPopup';
import { readSendOutProposal } from './processOrders';
import type { ProductionListItem } from './productionListItem';
import { useProcessOrderRequest } from './useProcessOrderRequest';

/** The process whose waiting goods are being sent out, once the server has said what waits. */
export function useSendOutTarget(isWanted: () => boolean, refresh: (orderId: string) => unknown) {
  const [popup, setPopup] = useState<{ target: SendOutTarget | undefined }>();
  const request = useProcessOrderRequest(isWanted, refresh);

  async function openProcessSendOut(order: ProductionListItem, process: ProcessFlowItem): Promise<void> {
    const processId = process.process_order_type;
    const rs = await request(order.id, 'add', processId, {
      loading: t('getting_data_ellipsis'),
      failed: t('get_data_failed'),
    });
    if (!rs) return;
    const proposal = readSendOutProposal(rs);
    const name = proposal.dd_process_order_type || process.process_name;
    setPopup({ target: { key: generateUniqueKey(), order, processId, name, proposal } });
  }

  return {
    /** Nothing before the first opening, so that its code isn't loaded with the list. */
    popup,
    openProcessSendOut,
    /** A save that ends late must not close the popup that was opened since. */
    close: () => setPopup(current => (current === popup ? { target: undefined } : current)),
  };
}
