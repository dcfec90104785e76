/*
 * Shows the app's dialogs, toasts, switches and empty or failed states on one page. A single
 * confirm dialog serves three buttons, with its props chosen by the one that opened it; toasts go
 * through the app's store actions instead. Several of the parts report back as the told text.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { noDataPicture } from '#/assets/appPictures';
import { useAppActions } from '#/store/useAppStore';
import { ConfirmDialog } from '#/ui/dialog/ConfirmDialog';
import { EmptyFill } from '#/ui/fill/EmptyFill';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { NetworkRetryFill } from '#/ui/fill/NetworkRetryFill';
import { SaveSuccessIcon } from '#/ui/icons/SaveSuccessIcon';
import { Switch } from '#/ui/Switch';
import { SampleButton, SamplePage } from './Sample';

const long = Array.from({ length: 40 }, (_, at) => `Line ${at + 1} of the message`).join('\n');

export function DialogParts() {
  const [told, setTold] = useState('');
  // Undefined hides the dialog. Only notice goes without a cancel text, and only long takes the
  // other message and autoHeight, so question and notice show the same words.
  const [open, setOpen] = useState<'question' | 'notice' | 'long'>();
  const actions = useAppActions();
  return (
    <SamplePage told={told}>
      <SampleButton label="Question" onPress={() => setOpen('question')} />
      <SampleButton label="Notice" onPress={() => setOpen('notice')} />
      <SampleButton label="Long message" onPress={() => setOpen('long')} />
      <ConfirmDialog
        visible={open !== undefined}
        message={open === 'long' ? long : 'Empty the cart?'}
        cancelText={open === 'notice' ? undefined : 'Cancel'}
        confirmText="Empty"
        autoHeight={open === 'long'}
        onCancel={() => setOpen(undefined)}
        onConfirm={() => {
          // Only confirming leaves a trace in the told text; cancelling just closes.
          setTold('confirmed');
          setOpen(undefined);
        }}
      />
      <SampleButton label="Toast" onPress={() => actions.showToast({ message: 'Saved', title: 'Order' })} />
      <SampleButton
        label="Loading toast for two seconds"
        onPress={() => {
          actions.showLoadingToast('Saving');
          // The loading toast is taken away by this timer, not by any work being finished.
          setTimeout(actions.hideToast, 2000);
        }}
      />
      <View style={styles.row}>
        <Switch defaultChecked={true} accessibilityLabel="own" onPress={on => setTold(`switch ${on}`)} />
        <Switch
          accessibilityLabel="slow"
          checkedChildren="finished"
          unCheckedChildren="open"
          onChange={() => new Promise(resolve => setTimeout(resolve, 1000))}
        />
        <Switch disabled={true} accessibilityLabel="disabled" />
        <SaveSuccessIcon />
      </View>
      <View style={styles.overlay}>
        <LoadingOverlay visible={true} />
      </View>
      <EmptyFill image={noDataPicture} text="Nothing here" />
      <View style={styles.failure}>
        <NetworkRetryFill text="No network: tap to try again" onRetry={() => setTold('tried again')} />
      </View>
    </SamplePage>
  );
}

/**
 * Fixed heights bound the areas given to the overlay and the retry view.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  overlay: { height: 100 },
  failure: { height: 400 },
});
