/*
 * Edits the send-outs of one process as a draft, which goes to the form on confirming. The editor
 * exists only while a send-out is opened, so each opening after a close starts from the form's
 * state. `latest` holds the newest draft: edits, price lookups and the delayed confirmation read
 * it, since they can run after the render that created them.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { useStore } from 'zustand';
import { getFactoryComplete } from '#/data/autoCompleteSources';
import { FIELDS_SETTLE } from '#/network/useSave';
import { showToast } from '#/store/showToast';
import { useDraftStateWithRef } from '#/ui/useDraftStateWithRef';
import type { YarnFormStore } from './createYarnForm';
import { ProcessPopup, ProcessPopupForm } from './ProcessPopup';
import type { SendOutPlace } from './ProcessSections';
import { openedSendOuts, remainingSendOut, rowsOf } from './processSendOuts';
import { SendOutFields } from './SendOutFields';
import {
  awaitsPrice,
  type ChangeSendOuts,
  chooseFactory,
  type OutsourcingRow,
  sendOutIssue,
} from './sendOuts';
import type { NewRecords } from './useNewRecords';

interface Props {
  form: YarnFormStore;
  newRecords: NewRecords;
  /** The send-out that was pressed. */
  opened: SendOutPlace | undefined;
  onClose: () => void;
}

/** Divides the goods of one process among its factories. The order has the result once it is confirmed. */
export function SendOutPopup({ opened, onClose, ...props }: Props) {
  // A late answer about the product brings other colours: quantities of the former ones would belong to none.
  const colorRows = useStore(props.form, ({ rows }) => rows.map(({ id }) => id).join());
  // Colour rows with the ids a and b give the key "a,b". Once they are a and c, React drops the
  // editor with its draft and mounts a new one.
  return (
    <ProcessPopup visible={opened !== undefined} onClose={onClose}>
      {opened && <FormSendOutEditor key={colorRows} {...props} opened={opened} onClose={onClose} />}
    </ProcessPopup>
  );
}

function FormSendOutEditor({ form, newRecords, opened, onClose }: Props & { opened: SendOutPlace }) {
  const { processId } = opened;
  // Read once on mounting, without a subscription: name, columns and rows stay as they were while
  // the draft is edited.
  const [order] = useState(form.getState);
  const {
    name = '',
    factoryClassId = '',
    processConfig,
  } = order.processes.find(({ id }) => id === processId) ?? {};
  const [sendOuts, setSendOuts, latest] = useDraftStateWithRef<OutsourcingRow[]>(() =>
    openedSendOuts(order, processConfig?.Outsourcin ?? [], opened.key),
  );
  // The send-out still to be scrolled to, at first the one that was pressed. An empty string means
  // that none is waiting.
  const unshownKey = useRef(opened.key);
  const rows = rowsOf(order);
  // `latest` has to hold the new list as soon as `setSendOuts` returns: `onDivide` reads the added
  // send-out's key from it right after its change.
  const change: ChangeSendOuts = edit => setSendOuts(edit(latest.current));
  const lookUpPrice = (factoryId: string) => form.lookUpPrice(processId, factoryId);

  const askForMissingPrices = useEffectEvent(() => {
    for (const { key, company, isPriceAwaited } of latest.current) {
      // Chooses the same factory again to start its lookup anew. The lookups aren't awaited, so
      // they run side by side.
      if (isPriceAwaited) void chooseFactory(change, key, company, lookUpPrice);
    }
  });
  // The answer about a factory that was chosen just before goes to the form alone.
  useEffect(() => askForMissingPrices(), []);

  function confirm() {
    Keyboard.dismiss();
    // Dismissing the keyboard blurs the active field, which may still report a change. The draft
    // is therefore read inside the timeout, not before it.
    setTimeout(() => {
      // With an issue the popup stays open and the draft is kept, so the user can correct it.
      const message = sendOutIssue(latest.current);
      if (message) {
        showToast(message, 2000);
        return;
      }
      form.confirmSendOuts(processId, latest.current);
      onClose();
    }, FIELDS_SETTLE);
  }

  return (
    <ProcessPopupForm
      title={`${name}外发`}
      onClose={onClose}
      onConfirm={confirm}
      isLoading={awaitsPrice(sendOuts)}
    >
      {(reveal, scrollTo) => (
        <SendOutFields
          processName={name}
          columns={order.columns}
          rowsOf={() => rows}
          sendOuts={sendOuts}
          change={change}
          fetchFactories={query => getFactoryComplete(query, factoryClassId)}
          lookUpPrice={lookUpPrice}
          onNewFactory={({ key }, factoryName) =>
            newRecords.openNewFactory({ factoryName, factoryClassId: processId }, company =>
              chooseFactory(change, key, company, lookUpPrice),
            )
          }
          onDivide={() => {
            Keyboard.dismiss();
            change(current => [...current, remainingSendOut(order, current)]);
            // Begins below what the popup shows, where nobody would look for it.
            unshownKey.current = latest.current.at(-1)?.key ?? '';
          }}
          onPlace={(key, y) => {
            // Layout is reported again whenever a send-out moves or grows. Clearing the key at the
            // first match keeps later reports from scrolling the user away.
            if (key !== unshownKey.current) return;
            unshownKey.current = '';
            // The first send-out stands at the top already.
            if (key !== sendOuts[0]?.key) scrollTo(y);
          }}
          showsPrices={order.settings.showsPrices}
          reveal={reveal}
        />
      )}
    </ProcessPopupForm>
  );
}
