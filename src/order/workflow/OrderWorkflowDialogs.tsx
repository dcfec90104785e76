/*
 * Draws the dialogs of the order workflow from the controller's state and hands each answer back
 * through a callback. One component picks a single open question to show; the other tells of a
 * failed save in a form that depends on the order type. Neither keeps state of its own: a dialog
 * goes when its prompt, flag or message is cleared from outside.
 */
import { StyleSheet, View } from 'react-native';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { OrderSingleActionDialog } from '#/order/form/OrderSingleActionDialog';
import { ConfirmDialog } from '#/ui/dialog/ConfirmDialog';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { OrderPageController } from './OrderPageController';

interface QuestionProps {
  controller: OrderPageController;
  /** The user pressed save while prices were still on their way. */
  isWaitingForPrices: boolean;
  onPricesDismissed: () => void;
}

/** What the workflow asks the user, one thing at a time. */
export function OrderWorkflowQuestion({ controller, isWaitingForPrices, onPricesDismissed }: QuestionProps) {
  const t = useTranslate();
  const { saveConfirmationPrompt, draftRestorePrompt } = controller;
  // The order of these checks is the priority: pending prices, then the save confirmation, then
  // the offer to restore. One that has to wait isn't lost and shows when those before it are gone.
  // With prices there is nothing to choose, so both answers just close the dialog.
  if (isWaitingForPrices) {
    return (
      <ConfirmDialog
        visible={true}
        autoHeight={true}
        message={t('price_loading')}
        confirmText={t('Confirm')}
        onCancel={onPricesDismissed}
        onConfirm={onPricesDismissed}
      />
    );
  }
  // An empty cancelText is passed on as undefined, not as an empty label.
  if (saveConfirmationPrompt) {
    return (
      <ConfirmDialog
        visible={true}
        autoHeight={true}
        message={saveConfirmationPrompt.message}
        cancelText={saveConfirmationPrompt.cancelText || undefined}
        confirmText={saveConfirmationPrompt.confirmText}
        onCancel={controller.handleCancelSaveConfirmation}
        onConfirm={controller.handleConfirmSave}
      />
    );
  }
  // Cancel is bound to onDiscard here, so it answers the question and doesn't merely put it off.
  if (!draftRestorePrompt) return null;
  return (
    <ConfirmDialog
      visible={true}
      message={t('last_unsaved_data')}
      cancelText={t('Cancel')}
      confirmText={t('restore')}
      onCancel={draftRestorePrompt.onDiscard}
      onConfirm={draftRestorePrompt.onRestore}
    />
  );
}

interface ErrorProps {
  message?: string;
  orderType: OrderWorkflowConfig['orderType'];
  onDismiss: () => void;
}

export function OrderSubmitError({ message, orderType, onDismiss }: ErrorProps) {
  const t = useTranslate();
  if (!message) return null;
  if (orderType === 'sales-order' || orderType === 'return-order') {
    return (
      <ConfirmDialog
        visible={true}
        autoHeight={true}
        message={message}
        confirmText={t('Confirm')}
        onCancel={onDismiss}
        onConfirm={onDismiss}
      />
    );
  }
  // A tap beside this dialog does nothing, so the message stays until the user confirms or asks to
  // close it. The provider's test looks up the dismiss label, so the two must stay in step.
  return (
    <OrderSingleActionDialog
      visible={true}
      dismissAccessibilityLabel="stock-in-submit-error-dismiss"
      confirmAccessibilityLabel="好"
      confirmText="好"
      onBackdropPress={() => {}}
      onRequestClose={onDismiss}
      onConfirm={onDismiss}
    >
      <View style={styles.message}>
        <Text style={styles.text}>{message}</Text>
      </View>
    </OrderSingleActionDialog>
  );
}

const styles = StyleSheet.create({
  message: { flex: 1, justifyContent: 'center', paddingHorizontal: 12 },
  text: { color: normalColors.ink, fontSize: 15, lineHeight: 20, textAlign: 'center' },
});
