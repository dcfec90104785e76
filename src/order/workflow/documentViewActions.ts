/*
 * Builds the list of header buttons, each of which either brings its own `onPress` or leaves the
 * work to the view through `handledByView`.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderViewAction } from '#/order/draft/OrderWorkflowContext';
import { ChatIcon } from '#/ui/icons/ChatIcon';
import { MoreIcon } from '#/ui/icons/MoreIcon';
import { PrintIcon } from '#/ui/icons/PrintIcon';
import { trimmedText } from '#/utils/textOf';

/** The header's buttons over a saved document that can be shared and printed. Without `print`, the view asks how. */
export function documentViewActions(
  share: (id: string, draft: OrderDraft) => unknown,
  print?: (draft: OrderDraft) => unknown,
): readonly OrderViewAction[] {
  return [
    {
      key: 'wechat',
      labelKey: 'wechat',
      icon: ChatIcon,
      async onPress(draft) {
        const id = trimmedText(draft.document.meta.id);
        // Without an id there is no saved document to share.
        if (id === '') return;
        try {
          // The `await` is needed: a rejection of an asynchronous `share` would otherwise pass by
          // the `catch` below.
          await share(id, draft);
        } catch (error) {
          console.warn('[documentViewActions]', error);
        }
      },
    },
    { key: 'print', labelKey: 'Print', icon: PrintIcon, handledByView: !print, onPress: print },
    { key: 'more', labelKey: 'more', icon: MoreIcon, handledByView: true },
  ];
}
