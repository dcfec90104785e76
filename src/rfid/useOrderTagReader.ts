import { useState } from 'react';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { OrderMode, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmitArgs } from '#/order/draft/orderSubmission';
import { resolveSaleProductConfig } from '#/order/lines/productConfig';
import { useSameFunction } from '#/utils/useSameFunction';
import type { TaggedOrder } from './orderTagWriter';
import type { RfidBatchSession } from './rfidBatchSession';
import type { RfidDeviceSessionOptions } from './rfidDeviceSession';
import { submitWithTags } from './submitWithTags';
import { useRfidDeviceSession } from './useRfidDeviceSession';

/** What an order's page shows of the reader and the tags. */
export interface OrderTagControls {
  isReaderShown: boolean;
  isScanning: boolean;
  exceptionCount: number;
  onScanPress: () => void;
  onExceptionPress: () => void;
  /** To be told of each change; nothing once the page has gone. */
  onOrderChange: (order: TaggedOrder | undefined) => void;
}

interface Options extends Pick<RfidDeviceSessionOptions, 'onHardwareTrigger' | 'onError'> {
  /** The order's; none while its page isn't there. */
  mode: OrderMode | undefined;
  tags: {
    setCovered(isCovered: boolean): void;
    finish(seen: RfidBatchSession): Promise<void>;
  };
  seen: RfidBatchSession;
  save: OrderWorkflowConfig['submit'];
}

/** The reader of an order's screen. It rests under the panel of exceptions, or whatever else covers the order. */
export function useOrderTagReader({ mode, tags, seen, save, ...device }: Options) {
  const { objectForNestedKeyPath } = useAppFixedConfig();
  const [isPanelOpen, setPanelOpen] = useState(false);
  const [isCovered, setCovered] = useState(false);
  /** While tags are let in or the order is saved. */
  const [isBusy, setBusy] = useState(false);
  const isAllowed = resolveSaleProductConfig(objectForNestedKeyPath).configType === 'QUANTITY_COLOR_SIZE';
  const isEdited = mode !== undefined && mode !== 'view';
  const reader = useRfidDeviceSession({
    ...device,
    enabled: isAllowed && mode !== 'view',
    suspended: isCovered || isPanelOpen || isBusy,
    hardwareTriggerEnabled: true,
    onTag: ({ epc }) => seen.enqueue(epc),
  });

  const submit = useSameFunction((args: OrderSubmitArgs) => {
    setBusy(true);
    return submitWithTags(
      reader,
      () => tags.finish(seen),
      async () => save?.(args),
    ).finally(() => setBusy(false));
  });

  return {
    reader,
    submit,
    setBusy,
    setPanelOpen,
    /** For the controls of the page. */
    shown: {
      isReaderShown: isAllowed && isEdited && (reader.settingsEnabled === true || reader.ready),
      isScanning: reader.scanning,
      onExceptionPress: () => setPanelOpen(true),
    },
    /** For the screen, which draws what covers the order. */
    cover: {
      isPanelOpen,
      closePanel: () => setPanelOpen(false),
      onBlockingOverlayChange(isBlocked: boolean) {
        tags.setCovered(isBlocked);
        setCovered(isBlocked);
      },
    },
  };
}
