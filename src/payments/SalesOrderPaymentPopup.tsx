/*
 * Opens an order's payment popup once the payment methods for its currency have been loaded, and
 * leaves the entries themselves to useSalesOrderPaymentPopup. The trigger component owns the open
 * state; opening starts the load, and the popup shows and mounts its content only when the methods
 * are there. During that wait a variable shared by the module holds the waiting popup's close
 * function, so that another popup or an order bottom sheet can take its place. Closing drops the
 * loaded methods, and the next opening reads them again.
 */
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAppNativeChannel } from '#/bridge/appChannels';
import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import { useOrderBottomSheetVisible } from '#/order/form/OrderBottomSheetScope';
import { OrderPopup } from '#/order/form/OrderPopup';
import { DateTimePickerPopup } from '#/ui/date/DateTimePickerPopup';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { OverlayPortal, usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { SingleOpenSwipeProvider, useSingleOpenSwipe } from '#/ui/swipe/SingleOpenSwipe';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { salesOrderAmountPopupStyles } from './amountPopup';
import { type FetchBanks, PaymentPopupBody } from './PaymentPopupBody';
import { fetchBankOptionsForPaymentType, loadPaymentMethods, type PaymentMethods } from './paymentOptions';
import type { PaymentMode } from './paymentPopupState';
import { type PaymentPopupOptions, useSalesOrderPaymentPopup } from './useSalesOrderPaymentPopup';

interface PopupProps {
  visible: boolean;
  draft: OrderDraft;
  /** The newest, also before it is drawn. */
  getDraft: () => OrderDraft;
  mode?: PaymentMode;
  onClose: () => void;
  onDraftChange?: ChangeDraft;
}

/**
 * Left free above the popup, in addition to the safe area's top inset.
 */
const HEADER_HEIGHT = 44;

/** Takes an order's payments, its tax, or a return's refunds. */
export function SalesOrderPaymentPopup({
  visible,
  draft,
  getDraft,
  mode = 'order',
  onClose,
  onDraftChange,
}: PopupProps) {
  const { executeSql } = useAppNativeChannel();
  // Also undefined while the popup is closed, so everything below may take their presence as the
  // sign that it can be shown.
  const methods = usePaymentMethods(visible, draft.currencyId);
  // The popup counts as waiting from the opening until its methods arrive. Once it is drawn,
  // nothing closes it through this hook.
  useOneAtATime(visible && !methods, onClose);
  // The height takes what the inset and the header leave: 800 with an inset of 50 gives 800 - 50 -
  // 44 = 706. In a very low window it stops at 0 instead of turning negative.
  const { height } = useActualDimensions();
  const { top } = useSafeAreaInsets();
  /** The popup is drawn outside the page, and its rows count among the page's all the same. */
  const swipeRows = useSingleOpenSwipe();
  return (
    <OrderPopup
      visible={visible && methods !== undefined}
      onClose={onClose}
      overlayOpacity={0.4}
      closeDuration={0}
      popupStyle={[salesOrderAmountPopupStyles.popup, { height: Math.max(0, height - top - HEADER_HEIGHT) }]}
    >
      {methods && (
        <SingleOpenSwipeProvider controller={swipeRows}>
          <PaymentPopupContent
            draft={draft}
            getDraft={getDraft}
            mode={mode}
            methods={methods}
            swipeRows={swipeRows}
            fetchBanks={(option, query) =>
              fetchBankOptionsForPaymentType(executeSql, draft.currencyId, option, query)
            }
            onClose={onClose}
            onDraftChange={onDraftChange}
          />
        </SingleOpenSwipeProvider>
      )}
    </OrderPopup>
  );
}

/**
 * The two omitted props are supplied by the trigger itself, from its own open state.
 */
interface TriggerProps extends Omit<PopupProps, 'visible' | 'onClose'> {
  renderTrigger: (open: () => void) => ReactNode;
}

/** Whatever the owner draws, with the popup that it opens. */
export function SalesOrderPaymentPopupTrigger({ renderTrigger, ...popup }: TriggerProps) {
  // The popup stays mounted while this is false, so its hooks keep running; the loading effect
  // then returns early without reading anything.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      {renderTrigger(() => setOpen(true))}
      <SalesOrderPaymentPopup {...popup} visible={isOpen} onClose={() => setOpen(false)} />
    </>
  );
}

/** Read for each opening: undefined until they are there. */
function usePaymentMethods(visible: boolean, currencyId: string): PaymentMethods | undefined {
  const { executeSql } = useAppNativeChannel();
  const [methods, setMethods] = useState<PaymentMethods>();
  // As an effect event it uses the current executeSql without making it a dependency, so a new
  // function from the channel doesn't start another load.
  const load = useEffectEvent(() => loadPaymentMethods(executeSql, currencyId));
  useEffect(() => {
    // Mentions the dependency inside the effect, which otherwise uses it only through load. A
    // change of currency has to load again, as the methods are read for one currency.
    void currencyId;
    if (!visible) return;
    // Belongs to this one run of the effect. If the currency goes from A to B and the answer for A
    // comes last, its flag is already false and the methods for B stay.
    let isWanted = true;
    void load().then(loaded => {
      if (isWanted) setMethods(loaded);
    });
    return () => {
      isWanted = false;
      // Without this, the next opening would show the former methods at once instead of waiting
      // for the new ones.
      setMethods(undefined);
    };
  }, [visible, currencyId]);
  return methods;
}

/**
 * One slot for all popups of this module, as several triggers may be mounted at once. It is
 * undefined while none is waiting.
 */
let closeAwaited: (() => void) | undefined;

/** Whatever is opened while this popup still waits for its ways of paying takes its place. */
function useOneAtATime(isAwaited: boolean, onClose: () => void): void {
  const close = useEffectEvent(() => onClose());
  useEffect(() => {
    if (!isAwaited) return;
    // A new function for each run, so that the cleanup can tell its own registration from a later
    // one.
    const closeThis = () => close();
    // The popup that waited before is told to close first, then this one takes the slot.
    closeAwaited?.();
    closeAwaited = closeThis;
    return () => {
      // The popup that was replaced cleans up after its successor has registered; the comparison
      // keeps it from clearing the successor's entry.
      if (closeAwaited === closeThis) closeAwaited = undefined;
    };
  }, [isAwaited]);

  const isSheetOpen = useOrderBottomSheetVisible();
  // Reads isAwaited at the moment the sheet opens. The effect below depends on the sheet alone, so
  // a popup that starts to wait under a sheet already open isn't closed by it.
  const giveWay = useEffectEvent(() => {
    if (isAwaited) onClose();
  });
  useEffect(() => {
    if (isSheetOpen) giveWay();
  }, [isSheetOpen]);
}

interface ContentProps extends PaymentPopupOptions {
  fetchBanks: FetchBanks;
}

function PaymentPopupContent({ fetchBanks, ...options }: ContentProps) {
  const t = useTranslate();
  const controller = useSalesOrderPaymentPopup(options);
  // Title, tabs and body follow the controller's active mode, which the tabs can change, and not
  // the mode passed in. The body is keyed by it, so a switch mounts a new body and drops the local
  // state of the old one.
  const { activeMode, isRefund, isTaxPayment } = controller;
  // Used only by the band with the add button, which is left out for tax payments.
  const bottomInset = usePortalBottomInset(15);
  // Looked up by mode, so a further payment mode needs its title here as well.
  const titles = { order: t('Pay'), tax: t('tax_collection'), refund: t('refund') };
  return (
    <View style={styles.fill}>
      <OverlayPortal.Host>
        <PopupTitleBar
          title={titles[activeMode]}
          left={{ text: t('close'), onPress: options.onClose }}
          right={{ text: t('Confirm'), onPress: controller.handleConfirm }}
          style={salesOrderAmountPopupStyles.header}
        >
          {controller.canSwitchPaymentMode ? (
            <PaymentModeTabs activeMode={activeMode} onChange={controller.handleChangePaymentMode} />
          ) : undefined}
        </PopupTitleBar>
        <PaymentPopupBody key={activeMode} controller={controller} fetchBanks={fetchBanks} />
        {!isTaxPayment && (
          <View style={[styles.addBand, { marginBottom: bottomInset }]}>
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={isRefund ? 'refund-again' : 'take-another-charge'}
              onPress={controller.handleAddPayment}
              style={({ pressed }) => [styles.add, pressed && styles.pressed]}
            >
              <Text numberOfLines={1} style={styles.addText}>
                {isRefund ? t('refund_again') : t('take_another_charge')}
              </Text>
            </Pressable>
          </View>
        )}
      </OverlayPortal.Host>
      <DateTimePickerPopup
        visible={controller.datePickerVisible}
        title={controller.paymentDateTitle}
        initialDate={controller.paymentDateInitialValue}
        precision="day"
        maskClosable={true}
        onClose={controller.handleCloseDatePicker}
        onConfirm={controller.handleConfirmPaymentDate}
      />
    </View>
  );
}

interface TabsProps {
  activeMode: PaymentMode;
  onChange: (mode: PaymentMode) => void;
}

/**
 * Holds no state of its own: a press only reports the mode, and the selection moves when
 * activeMode comes back changed. Refunds have no tab, so with that mode neither would be selected.
 */
export function PaymentModeTabs({ activeMode, onChange }: TabsProps) {
  const t = useTranslate();
  // The const assertion keeps the modes as literals, which lets them be passed to onChange as a
  // PaymentMode.
  const tabs = [
    { mode: 'order', label: t('order_receipt') },
    { mode: 'tax', label: t('tax_collection') },
  ] as const;
  return (
    <View accessibilityRole="tablist" style={styles.tabs}>
      {tabs.map(({ mode, label }) => {
        const isActive = mode === activeMode;
        return (
          <Pressable
            key={mode}
            accessibilityRole="tab"
            accessibilityState={{ selected: isActive }}
            onPress={() => onChange(mode)}
            style={[styles.tab, isActive && styles.activeTab]}
          >
            <Text numberOfLines={1} style={[styles.tabText, isActive && styles.activeTabText]}>
              {label}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  addBand: {
    minHeight: 65,
    alignItems: 'center',
    justifyContent: 'center',
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
    backgroundColor: normalColors.white,
  },
  add: {
    minWidth: 180,
    height: 44,
    paddingHorizontal: 16,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: normalColors.themePrimary,
    borderRadius: 5,
  },
  addText: { fontSize: 16, color: normalColors.themePrimary },
  pressed: { opacity: 0.72 },
  tabs: {
    flexShrink: 1,
    flexDirection: 'row',
    borderWidth: 1,
    borderColor: normalColors.white,
    borderRadius: 4,
    overflow: 'hidden',
  },
  tab: { minWidth: 76, height: 32, flexShrink: 1, justifyContent: 'center', paddingHorizontal: 8 },
  activeTab: { backgroundColor: normalColors.white },
  tabText: { fontSize: 14, color: normalColors.white, textAlign: 'center' },
  activeTabText: { color: normalColors.themePrimary },
});
