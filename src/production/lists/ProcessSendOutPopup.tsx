import { ProcessPopup } from '../yarn/ProcessPopup';
import { applyDyeingColorSelection, fillSendOutPopupForAdd } from './listSendOuts';
import type { SendOutProposal } from './processOrders';
import type { ProductionListItem } from './productionListItem';
import { SendOutEditor } from './SendOutEditor';

/** One process of one order, with what the server proposes to send out. */
export interface SendOutTarget {
  /** Each opening begins anew. */
  key: string;
  order: ProductionListItem;
  processId: string;
  /** For a process that the company's settings don't name. */
  name: string;
  proposal: SendOutProposal;
}

interface Props {
  target: SendOutTarget | undefined;
  onClose: () => void;
  refresh: (orderId: string) => unknown;
}

/** Sends out what waits for a process, to one or more factories. */
export function ProcessSendOutPopup({ target, onClose, refresh }: Props) {
  return (
    <ProcessPopup visible={target !== undefined} onClose={onClose}>
      {target && (
        <SendOutEditor
          key={target.key}
          order={target.order}
          processId={target.processId}
          name={target.name}
          fill={(isDyeing, today) => fillSendOutPopupForAdd(target.proposal, isDyeing, today)}
          divideColors={({ rows }, sendOuts, key, colorIds) =>
            applyDyeingColorSelection(rows, sendOuts, key, colorIds)
          }
          refresh={() => void refresh(target.order.id)}
          onClose={onClose}
        />
      )}
    </ProcessPopup>
  );
}
