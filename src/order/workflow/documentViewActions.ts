import { AppShare, type ShareRequest } from '#/bridge/AppShare';
import type { OrderViewAction } from '#/order/draft/OrderWorkflowContext';
import { ChatIcon } from '#/ui/icons/ChatIcon';
import { MoreIcon } from '#/ui/icons/MoreIcon';
import { PrintIcon } from '#/ui/icons/PrintIcon';
import { trimmedText } from '#/utils/textOf';

/** The header's buttons over a saved document that can be shared and printed. */
export function documentViewActions(type: ShareRequest['resource']['type']): readonly OrderViewAction[] {
  return [
    {
      key: 'wechat',
      labelKey: 'wechat',
      icon: ChatIcon,
      async onPress({ document }) {
        const id = trimmedText(document.meta.id);
        if (id === '') return;
        try {
          await AppShare.share({ resource: { type, id }, target: 'wechat' });
        } catch (error) {
          console.warn('[documentViewActions]', error);
        }
      },
    },
    { key: 'print', labelKey: 'Print', icon: PrintIcon, handledByView: true },
    { key: 'more', labelKey: 'more', icon: MoreIcon, handledByView: true },
  ];
}
