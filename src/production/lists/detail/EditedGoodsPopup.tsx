/*
 * Chooses the editor for the goods being worked on and shows it in one shared popup. `goods`
 * drives it all: undefined hides the popup, and its kind picks the send-out or the retrieve
 * editor. Their `key` mounts a fresh editor for other goods, which `SendOutEditor` needs because
 * it fills its draft only once.
 */
import { ProcessPopup } from '../../yarn/ProcessPopup';
import { useProductionSettings } from '../../yarn/productionSettings';
import type { YarnProduction } from '../../yarn/yarnProduction';
import { fillSendOutPopupForAdd } from '../listSendOuts';
import { SendOutEditor } from '../SendOutEditor';
import { applyDyeingColorSelection, fillSendOutPopupForEdit } from './detailSendOuts';
import { RetrieveEditor } from './RetrieveEditor';
import type { useEditedGoods } from './useEditedGoods';

interface Props {
  order: YarnProduction;
  editing: Pick<ReturnType<typeof useEditedGoods>, 'goods' | 'close'>;
  /** Reads the order again; the popup stays open until then. */
  refresh: (resetTab?: boolean) => Promise<void>;
}

/** In which send-outs are written and changed, and what comes back of them. */
export function EditedGoodsPopup({ order, editing: { goods, close }, refresh }: Props) {
  const { processes } = useProductionSettings();
  // Undefined while there are no goods or the settings lack the process. The retrieve editor can't
  // do without it; the send-out editor gets a name from the proposal instead.
  const process = processes.find(({ id }) => String(id) === goods?.processId);
  // `refresh` is told to reset the tab only after a new send-out that may have been stored. After
  // a refusal, or when an existing one was changed, it gets false.
  return (
    <ProcessPopup visible={goods !== undefined} onClose={close}>
      {goods?.kind === 'sendOut' && (
        <SendOutEditor
          key={goods.key}
          order={order}
          processId={goods.processId}
          name={goods.proposal.dd_process_order_type}
          fill={(isDyeing, today) =>
            goods.edited
              ? fillSendOutPopupForEdit(goods.proposal, today)
              : fillSendOutPopupForAdd(goods.proposal, isDyeing, today)
          }
          divideColors={applyDyeingColorSelection}
          edited={goods.edited}
          isCancelled={goods.isCancelled}
          refresh={mayBeStored => refresh(mayBeStored && !goods.edited)}
          onClose={close}
        />
      )}
      {goods?.kind === 'retrieve' && process && (
        <RetrieveEditor
          key={goods.key}
          orderId={order.id}
          process={process}
          sendOut={goods.sendOut}
          edited={goods.edited}
          refresh={() => refresh()}
          onClose={close}
        />
      )}
    </ProcessPopup>
  );
}
