import { formatNumberToEn } from '#/utils/numberText';
import { lineTotal } from './lineTotals';
import type { OrderSelectedProductGroup, OrderSelectedProductsModel } from './selectedProductsModel';

/** The products of one warehouse or supplier, in a list that knows no colours and sizes. */
export interface QuantityOnlySection {
  key: string;
  warehouseName: string;
  sectionSummaryKey?: string;
  groups: OrderSelectedProductGroup[];
}

/** A sales order keeps the order of its products: a warehouse may come again after another one. */
export function quantityOnlySections({
  orderType,
  groups,
}: Pick<OrderSelectedProductsModel, 'orderType' | 'groups'>): QuantityOnlySection[] {
  const sections = new Map<string, QuantityOnlySection>();
  let open: QuantityOnlySection | undefined;
  let openKey: string | undefined;
  for (const group of groups) {
    const { key, sectionKey, warehouseName, sectionSummaryKey } = group;
    const isSalesOrder = orderType === 'sales-order';
    const section = isSalesOrder ? (sectionKey === openKey ? open : undefined) : sections.get(sectionKey);
    openKey = sectionKey;
    if (section) {
      section.groups.push(group);
      continue;
    }
    const own = isSalesOrder ? JSON.stringify([sectionKey, key]) : sectionKey;
    open = { key: own, warehouseName, sectionSummaryKey, groups: [group] };
    sections.set(own, open);
  }
  return [...sections.values()];
}

/** Unlike the model's quantities these have groups of three. */
export function sectionTotalText(
  section: Pick<QuantityOnlySection, 'groups'>,
  field: 'quantity' | 'amount',
  decimals: number,
): string {
  const lines = section.groups.flatMap(group => group.sourceItems);
  return formatNumberToEn(lineTotal(lines, field), decimals, field === 'quantity');
}
