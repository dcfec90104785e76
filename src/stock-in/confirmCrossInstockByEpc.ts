import { recordOf, type ServerFields } from '#/data/serverValues';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderRouteParams } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import type { OrderItem } from '#/order/lines/OrderItem';
import { distinctTexts } from '#/order/lines/orderTexts';
import { epcSet } from '#/rfid/orderEpcs';
import { withLoadingToast } from '#/store/withLoadingToast';
import { trimmedText } from '#/utils/textOf';
import { detailRows, normalizeEpcTags } from './stockInResponseMapping';
import { postStockIn } from './submitStockInOrder';

/** What the server may know of a line's goods, once it has met the supplier's: by what they are told, and their names. */
const localFields = [
  { id: 'productId', idOfRow: 'product_id', name: 'productNo', nameOfRow: 'product_no' },
  { id: 'colorId', idOfRow: 'color_id', name: 'colorName', nameOfRow: 'color_name' },
  { id: 'sizeId', idOfRow: 'size_id', name: 'sizeName', nameOfRow: 'size_name' },
] as const satisfies { id: keyof OrderItem; idOfRow: string; name: keyof OrderItem; nameOfRow: string }[];

/**
 * Tells the server which of our goods the supplier's are: it remembers that, and creates what we don't have yet. Answers
 * the draft's lines, in their order, with what they lacked.
 */
export async function confirmCrossInstockByEpc(
  draft: OrderDraft,
  submission: OrderSubmissionContext,
  routeParams: OrderRouteParams = {},
): Promise<OrderItem[]> {
  const mode = trimmedText(draft.document.meta.id) === '' ? 'create' : 'edit';
  const answer = await withLoadingToast(
    postStockIn('/App/confirmCrossInstockByEpc', draft, submission, routeParams, mode),
  );
  const rowsByEpc = new Map<string, ServerFields[]>();
  for (const row of detailRows(recordOf(recordOf(answer).data).mapped_detail)) {
    for (const epc of epcSet(normalizeEpcTags(row.epc_list))) {
      rowsByEpc.set(epc, [...(rowsByEpc.get(epc) ?? []), row]);
    }
  }
  return draft.items.map(item => {
    const rows = [...epcSet(item.epcTags ?? [])].flatMap(epc => rowsByEpc.get(epc) ?? []);
    const told = (name: string) => {
      const values = distinctTexts(rows.map(row => row[name])).filter(value => value !== '0');
      // Where the rows disagree, none of them speaks for the line.
      return values.length === 1 ? values[0] : undefined;
    };
    const news = localFields.flatMap(({ id, idOfRow, name, nameOfRow }) => {
      const newId = trimmedText(item[id]) === '' ? told(idOfRow) : undefined;
      // Until now it went by the supplier's name.
      const newName = newId !== undefined || trimmedText(item[name]) === '' ? told(nameOfRow) : undefined;
      return [
        [id, newId],
        [name, newName],
      ].filter(([, value]) => value !== undefined);
    });
    return news.length === 0 ? item : { ...item, ...Object.fromEntries(news) };
  });
}
