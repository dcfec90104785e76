/*
 * Shows the sheet that follows a save: three main buttons above the share and print actions. The
 * shared sheet hook owns opening, closing and leaving, and leads to the saved order through
 * `dismissSaveSuccess`. Actions that need the saved order's view are handed over as functions to
 * be run later, whereas going to the list or to a new order is handled here.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { quietly, useSavedOrderSheet } from '#/order/saved/useSavedOrderSheet';
import { useTranslate } from '#/ui/language/useTranslate';
import { MoreActionSheet } from '#/ui/sheet/MoreActionSheet';
import { MoreActionSheetMenuContent } from '#/ui/sheet/MoreActionSheetMenuContent';
import { OrderSaveSuccessActions } from '#/ui/sheet/OrderSaveSuccessActions';
import {
  type StockInDocumentAction,
  stockInPrintActions,
  stockInShareActions,
} from './stockInDocumentActions';

interface Props {
  /** The saved order. */
  draft: OrderDraft;
  /** Leads on to the saved order's view, and then does what is pending. */
  dismissSaveSuccess: (pending?: () => unknown) => void;
  onStartNewOrder: () => void;
  onAction: (action: StockInDocumentAction) => unknown;
  showLanguageSelector?: boolean;
}

/** What to do next, once a new stock-in has been saved. */
export function StockInOrderSaveSuccess(props: Props) {
  const { draft, dismissSaveSuccess, onStartNewOrder, onAction, showLanguageSelector = true } = props;
  const t = useTranslate();
  const [language, setLanguage] = useState('cn');
  const { sheet, frame, close, leaveFor } = useSavedOrderSheet({
    draft,
    popupOnly: true,
    // The page draws this anew for each save.
    saveSuccessRequestId: 1,
    onSaveSuccessHandled: dismissSaveSuccess,
    onDelete: () => {},
  });

  // Starting anew closes the sheet with `isTold` set and then calls the parent's own callback. The
  // other two share the plain `close()`: for the details that is all there is to do, while the
  // list is opened on top afterwards, so closing must come first.
  function pressPrimaryAction(key: PrimaryAction) {
    if (key === 'continueAdd') {
      close({ isTold: true });
      onStartNewOrder();
      return;
    }
    close();
    // A page of the host, which covers the way to the saved order.
    if (key === 'list') void quietly(() => onAction('list'));
  }

  // Serves both the share and the print rows. The action is wrapped, not run at the press, so that
  // `leaveFor` can hold it until the sheet has been left. The menu gives its keys as plain text,
  // hence the cast; the actions passed to it must therefore use keys that `onAction` knows.
  const doLater = ({ key }: { key: string }) => leaveFor(() => onAction(key as StockInDocumentAction));
  return (
    <MoreActionSheet ref={sheet} {...frame}>
      <View style={styles.content}>
        <StockInOrderCreatePrimaryActions onPrimaryActionPress={pressPrimaryAction} />
        <MoreActionSheetMenuContent
          actions={stockInShareActions(t)}
          printActions={stockInPrintActions(t)}
          printTitle={t('Print')}
          language={language}
          showLanguageSelector={showLanguageSelector}
          onLanguageChange={setLanguage}
          onActionPress={doLater}
          onPrintActionPress={doLater}
        />
      </View>
    </MoreActionSheet>
  );
}

type PrimaryAction = 'list' | 'detail' | 'continueAdd';

interface PrimaryActionsProps {
  onPrimaryActionPress: (key: PrimaryAction) => void;
}

export function StockInOrderCreatePrimaryActions({ onPrimaryActionPress }: PrimaryActionsProps) {
  const t = useTranslate();
  // `as const` keeps each key a literal type; as plain strings they would not fit `PrimaryAction`
  // in the callback.
  return (
    <OrderSaveSuccessActions
      actions={[
        { key: 'list' as const, label: t('List') },
        { key: 'detail' as const, label: t('details') },
        { key: 'continueAdd' as const, label: t('Continue to add'), emphasized: true },
      ]}
      onActionPress={({ key }) => onPrimaryActionPress(key)}
    />
  );
}

const styles = StyleSheet.create({
  content: { width: '100%' },
});
