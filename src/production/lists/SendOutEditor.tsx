/*
 * Lets the user write the send-outs of one process and saves them. `fill` gives the goods and a
 * first draft, and later edits go through `change`, which starts from the latest draft, so prices
 * and new factories that arrive late don't undo what was typed meanwhile. Saving checks and sends
 * that same draft. Dividing goes two ways: for dyeing the user picks colours in a popup, for other
 * processes a further send-out is added and scrolled into view.
 */
import { useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { openHostPage } from '#/bridge/openHostPage';
import { useNewRecordNotice } from '#/bridge/useNativeEvent';
import { getFactoryComplete } from '#/data/autoCompleteSources';
import { useDraftStateWithRef } from '#/ui/useDraftStateWithRef';
import { DateFormatter } from '#/utils/DateFormatter';
import { textOf } from '#/utils/textOf';
import { lookUpFactoryPrice } from '../yarn/basicInfo';
import { DyeingColorSelectPopup } from '../yarn/DyeingColorSelectPopup';
import { ProcessPopupForm } from '../yarn/ProcessPopup';
import { DYEING, useProductionSettings } from '../yarn/productionSettings';
import { SendOutFields } from '../yarn/SendOutFields';
import {
  awaitsPrice,
  type ChangeSendOuts,
  chooseFactory,
  type OutsourcingRow,
  sendOutIssue,
} from '../yarn/sendOuts';
import type { SendOutRecord, YarnProduction } from '../yarn/yarnProduction';
import { addRemainderSendOut, colorsOfSendOut, sendOutColorRows, type WaitingGoods } from './listSendOuts';
import { buildSendOutPayload } from './processOrders';
import { useProcessOrderSave } from './useProcessOrderSave';

/** Gives these colours to one dyeing factory, and says what the others keep. */
export type DivideColors = (
  goods: WaitingGoods,
  sendOuts: readonly OutsourcingRow[],
  key: string,
  colorIds: readonly string[],
  today: string,
) => OutsourcingRow[];

interface Props {
  /**
   * The id is for saving; client and product only serve the price lookup.
   */
  order: Pick<YarnProduction, 'id' | 'client_id' | 'product_id'>;
  processId: string;
  /** For a process that the company's settings don't name. */
  name: string;
  fill: (isDyeing: boolean, today: string) => WaitingGoods;
  /**
   * Called for dyeing only, once the colours are confirmed.
   */
  divideColors: DivideColors;
  /** Changed in place of a new one. */
  edited?: SendOutRecord;
  /** The goods had been cancelled for this process. */
  isCancelled?: boolean;
  /** Reads the order again, also after a refusal, when nothing was stored. A saved popup stays open until then. */
  refresh: (mayBeStored: boolean) => unknown;
  onClose: () => void;
}

/** The send-outs of one process of a stored order, in a `ProcessPopup`. */
export function SendOutEditor({ order, processId, edited, isCancelled = false, ...props }: Props) {
  const settings = useProductionSettings();
  // Compared as text, since `processId` is a string. When the settings don't have the process, the
  // name comes from the props and the factory search gets an empty class id.
  const process = settings.processes.find(({ id }) => String(id) === processId);
  const processName = process?.name || props.name;
  const isDyeing = Number(processId) === DYEING;
  const today = DateFormatter.now(settings.dateFormat);

  // Filled once, when the editor mounts; a later change of `fill` or `edited` has no effect. To
  // show other goods the parent has to mount a new editor, for instance with another `key`.
  const [goods] = useState(() => props.fill(isDyeing, today));
  const { columns, rows } = goods;
  // `sendOuts` is what gets drawn. `latest` is for handlers and late answers, which would
  // otherwise work with the rows of the render they were created in.
  const [sendOuts, setSendOuts, latest] = useDraftStateWithRef<OutsourcingRow[]>(goods.sendOuts);
  const change: ChangeSendOuts = edit => setSendOuts(edit(latest.current));
  const rowsOf = (sendOut: OutsourcingRow) => sendOutColorRows(rows, sendOut);

  // When a stored send-out is changed, its own order id goes along; for a new one that field is
  // undefined.
  const lookUpPrice = (factoryId: string) =>
    lookUpFactoryPrice({
      client_id: order.client_id,
      product_id: order.product_id,
      process: processId,
      factory_id: factoryId,
      process_order_type: processId,
      process_order_id: edited?.process_order_id,
    });

  /** Waits for a factory that is being created. */
  const unnamedSendOut = useRef('');
  // The notice can also concern a factory that no row here asked for, so it is dropped unless a
  // key is waiting. The key is cleared after use, and a second notice can't replace the factory
  // chosen by the first.
  useNewRecordNotice('NativeNotNewFactory', ({ factoryID, factoryName }) => {
    const id = textOf(factoryID);
    if (id === '' || unnamedSendOut.current === '') return;
    void chooseFactory(change, unnamedSendOut.current, { id, value: textOf(factoryName) }, lookUpPrice);
    unnamedSendOut.current = '';
  });

  const { isSaving, pressSave } = useProcessOrderSave({
    orderId: order.id,
    processId,
    // Check and request both read the ref, so what is sent is the current draft and not that of an
    // older render.
    findIssue: () => sendOutIssue(latest.current),
    request: () => ({
      action: edited ? 'update' : 'insert',
      fields: {
        outside: buildSendOutPayload(latest.current, columns, rowsOf, edited),
        ...(isCancelled && { is_cancel: 1 }),
      },
    }),
    refresh: props.refresh,
    onClose: props.onClose,
  });

  // The send-out whose colours are being picked; undefined keeps the colour popup hidden.
  const [divided, setDivided] = useState<OutsourcingRow>();
  /** Begins below what the popup shows, where nobody would look for it. */
  const addedKey = useRef('');
  function divide(sendOut: OutsourcingRow): void {
    Keyboard.dismiss();
    // Dyeing changes no rows yet: they are divided when the colours are confirmed, and closing the
    // popup leaves them as they were.
    if (isDyeing) {
      setDivided(sendOut);
      return;
    }
    change(current => addRemainderSendOut(rows, current, today));
    // Read right after the change, which works because the ref already holds the new rows, without
    // waiting for a render. The added send-out is expected to be the last one; with no rows the
    // key stays empty.
    addedKey.current = latest.current.at(-1)?.key ?? '';
  }

  return (
    <ProcessPopupForm
      title={edited ? `编辑${processName}` : `${processName}外发`}
      onClose={props.onClose}
      onConfirm={pressSave}
      isSaving={isSaving}
      isLoading={awaitsPrice(sendOuts)}
    >
      {(reveal, scrollTo) => (
        <>
          <SendOutFields
            processName={processName}
            columns={columns}
            rowsOf={rowsOf}
            sendOuts={sendOuts}
            change={change}
            fetchFactories={query => getFactoryComplete(query, process?.factoryClassId ?? '')}
            lookUpPrice={lookUpPrice}
            onNewFactory={({ key }, factoryName) => {
              // Remembered before the host page opens, so that the notice about the new factory
              // finds the row it belongs to.
              unnamedSendOut.current = key;
              openHostPage('NativeYarnProductionDetail', 'newFactoryAction', {
                factoryName,
                processID: processId,
              });
            }}
            onDivide={edited ? undefined : divide}
            onPlace={(key, y) => {
              // Rows report their place whenever they are laid out. Only the added one scrolls,
              // and only once, as its key is cleared; otherwise later layouts would pull the user
              // back to it.
              if (key !== addedKey.current) return;
              addedKey.current = '';
              scrollTo(y);
            }}
            showsPrices={settings.showsPrices}
            reveal={reveal}
          />
          {isDyeing && (
            <DyeingColorSelectPopup
              visible={divided !== undefined}
              onClose={() => setDivided(undefined)}
              colors={goods.colors}
              value={divided ? colorsOfSendOut(rows, divided) : []}
              onConfirm={colorIds =>
                divided && change(current => props.divideColors(goods, current, divided.key, colorIds, today))
              }
            />
          )}
        </>
      )}
    </ProcessPopupForm>
  );
}
