import { uploadFolder } from '#/config/AppFixedConfigAccessor';
import { joinUrlParts } from '#/config/joinUrlParts';
import { downloadImageToOrderDraftDirectory } from '#/order/attachments/draftAttachmentFiles';
import { SALES_ORDER_PICTURE } from '#/order/attachments/orderAttachmentUrl';
import type { OrderAttachment } from '#/order/draft/OrderAttachment';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderCreateDraftLoadArgs } from '#/order/draft/OrderWorkflowConfig';
import { readFixedConfig } from '#/order/lines/configReading';
import { trimmedText } from '#/utils/textOf';

interface CopyOptions {
  clearsCompany: boolean;
  /** The new order belongs to its source, and needs all of its pictures. */
  keepsSource: boolean;
  /** Takes the pictures later; the draft waits for them without it. */
  onAttachmentsLoaded?: OrderCreateDraftLoadArgs['onAttachmentsLoaded'];
}

/** A new order with the contents of a saved one. */
export async function normalizeCopiedDraft(
  draft: OrderDraft,
  { clearsCompany, keepsSource, onAttachmentsLoaded }: CopyOptions,
): Promise<OrderDraft> {
  const pictures = draft.attachments.length === 0 ? [] : downloadPictures(draft.attachments, !keepsSource);
  // At once, so that a save knows of them.
  if (!Array.isArray(pictures)) onAttachmentsLoaded?.(pictures);
  const { document } = draft;
  return {
    ...draft,
    ...(clearsCompany && { basicId: '', basicName: '' }),
    document: {
      ...document,
      meta: { ...document.meta, id: '', lockVersion: '', createdAt: '', createdByName: '' },
      modules: { sales: keepsSource ? { ...document.modules.sales } : {} },
    },
    orderNo: '',
    createdAt: '',
    createdByName: '',
    items: draft.items.map(({ epcTags, ...line }) => line),
    rfidOriginalEpcs: [],
    rfidCurrentEpcs: [],
    rfidAcceptedSoldEpcs: [],
    rfidExceptions: [],
    attachments: onAttachmentsLoaded ? [] : await pictures,
  };
}

/** Where a saved order's picture lies as it was uploaded; empty while the server's folder is unknown. */
export function salesOrderAttachmentOriginalUrl(fileUrl: string): string {
  if (fileUrl === '' || /^(?:[a-z][a-z\d+.-]*:)?\/\//i.test(fileUrl)) return fileUrl;
  const folder = uploadFolder(path => trimmedText(readFixedConfig(path)), SALES_ORDER_PICTURE);
  return folder && joinUrlParts([folder, fileUrl]);
}

/** They are uploaded again with the new order. */
async function downloadPictures(
  attachments: readonly OrderAttachment[],
  skipsFailed: boolean,
): Promise<OrderAttachment[]> {
  const scope = { orderType: 'sales-order', kind: 'create' } as const;
  const loaded = await Promise.all(
    attachments.map(async (attachment, index) => {
      if (attachment.kind === 'local') return attachment;
      const url = salesOrderAttachmentOriginalUrl(attachment.fileUrl);
      try {
        return await downloadImageToOrderDraftDirectory(url, scope, index, attachment.captionName);
      } catch (error) {
        if (!skipsFailed) throw error;
        console.warn('[SalesOrderCopy] 凭证下载失败，跳过该凭证', error);
        return undefined;
      }
    }),
  );
  return loaded.filter(picture => picture !== undefined);
}
