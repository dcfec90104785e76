import { useRef, useState } from 'react';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import type { BeforeSave } from '#/order/draft/orderSubmission';
import { resolveSaleProductConfig } from '#/order/lines/productConfig';
import { resolveEpcSkuIdsFromEpcs } from './epcSkuResolver';
import type { OrderTagWriter, TaggedOrder } from './orderTagWriter';
import type { RfidBatchErrorContext, RfidBatchSession, RfidBatchSessionOptions } from './rfidBatchSession';
import type { RfidDeviceSessionOptions } from './rfidDeviceSession';
import { useRfidBatchSession } from './useRfidBatchSession';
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

/** How an order type reads tags, beside the reader's own settings. */
interface OrderTagRules
  extends Omit<RfidDeviceSessionOptions, 'enabled' | 'hardwareTriggerEnabled' | 'onTag'>,
    Pick<RfidBatchSessionOptions, 'resolveBatch' | 'onResolved'> {
  /** The order's; none while its page isn't there. */
  mode: OrderMode | undefined;
  tags: Pick<OrderTagWriter, 'setCovered'>;
  /** Else only companies that keep pieces by colour and size read tags. */
  readsAllProducts?: boolean;
  /** Queues what was read, or what it stands for, or leaves it. */
  takeTag?: (epc: string, seen: RfidBatchSession) => void;
  /** The batch's tags can be read again. */
  onBatchError: (failure: unknown, context: RfidBatchErrorContext) => void;
}

/**
 * The reader and the tags of an order's screen. The reader rests while there is no order, under the panel of exceptions,
 * and whatever else covers the order.
 */
export function useOrderTags({
  mode,
  tags,
  readsAllProducts = false,
  takeTag = queueTag,
  resolveBatch = resolveOrFail,
  onResolved,
  onBatchError,
  suspended = false,
  ...device
}: OrderTagRules) {
  const { objectForNestedKeyPath } = useAppFixedConfig();
  const [isPanelOpen, setPanelOpen] = useState(false);
  const [isCovered, setCovered] = useState(false);
  /** Why tags that were read before the press on save aren't in the order. */
  const saveFailure = useRef<string>(undefined);
  const isAllowed =
    readsAllProducts || resolveSaleProductConfig(objectForNestedKeyPath).configType === 'QUANTITY_COLOR_SIZE';
  const isEdited = mode !== undefined && mode !== 'view';
  const isSuspended = suspended || isCovered || isPanelOpen || mode === undefined;

  const seen = useRfidBatchSession({
    resolveBatch,
    onResolved,
    onError(failure, context) {
      saveFailure.current = failureText(failure, context);
      onBatchError(failure, context);
    },
  });
  const reader = useRfidDeviceSession({
    ...device,
    enabled: isAllowed && mode !== 'view',
    suspended: isSuspended,
    hardwareTriggerEnabled: true,
    onTag: ({ epc }) => takeTag(epc, seen),
  });

  /** Goods of the panel that aren't in the order yet. */
  const comingGoods = useRef(new Set<Promise<void>>());
  function takeIn(goods: Promise<void>): Promise<void> {
    comingGoods.current.add(goods);
    return goods.finally(() => comingGoods.current.delete(goods));
  }

  /**
   * What was read or taken over just before the press on save belongs to the order, too: saved without it the order looks
   * complete.
   */
  const beforeSave: BeforeSave = async () => {
    await Promise.all(comingGoods.current).catch(() => {
      throw new Error(t('request_failed'));
    });
    saveFailure.current = undefined;
    await reader.pause();
    const isDone = await seen.flushAndWait();
    const failure = saveFailure.current ?? (isDone ? undefined : failureText());
    if (failure !== undefined) {
      reader.resume();
      throw new Error(failure);
    }
    return isSaved => {
      if (isSaved) reader.stop().catch(error => console.warn('[useOrderTags] RFID stop failed:', error));
      reader.resume();
    };
  };

  return {
    reader,
    seen,
    /** A save waits for these goods, and stops if they can't be had. */
    takeIn,
    isSuspended,
    setPanelOpen,
    /** For the controls of the page. */
    shown: {
      isReaderShown: isAllowed && isEdited && (reader.settingsEnabled === true || reader.ready),
      isScanning: reader.scanning,
      onExceptionPress: () => setPanelOpen(true),
    },
    /** For the screen, which draws what covers the order. */
    screen: {
      beforeSave,
      isPanelOpen,
      closePanel: () => setPanelOpen(false),
      onBlockingOverlayChange(isBlocked: boolean) {
        tags.setCovered(isBlocked);
        setCovered(isBlocked);
      },
    },
  };
}

function queueTag(epc: string, seen: RfidBatchSession): void {
  seen.enqueue(epc);
}

/** Tags that only look unknown would be taken for read, and their goods be missing. */
function resolveOrFail(epcs: readonly string[]) {
  return resolveEpcSkuIdsFromEpcs(epcs, { passOnFailure: true });
}

/** The failure of a merge is a text for the user, that of a look-up isn't. */
function failureText(failure?: unknown, context?: RfidBatchErrorContext): string {
  const reason = context?.stage === 'merge' && failure instanceof Error ? failure.message : '';
  return `${t('rfid_tag_parse_failed')}\n${reason || t('Please Try again')}`;
}
