import { currencySymbolFromNo, type InstockLookupOption } from '#/instock-lookups/instockLookups';
import type { InstockDraft } from './instockDraft';
import type { HeaderFlags } from './newInstockSettings';

/** What the company pays suppliers and carriers in. */
export interface CurrencyOptions {
  goods: readonly InstockLookupOption[];
  freight: readonly InstockLookupOption[];
}

/** The draft with the currencies that need no choice, because there is only one. */
export function withOnlyCurrencies(
  draft: InstockDraft,
  { goods, freight }: CurrencyOptions,
  { requireLogistics, showCurrencySelect }: HeaderFlags,
): InstockDraft {
  return {
    ...draft,
    currencyId: draft.currencyId || onlyId(goods),
    freightCurrencyId:
      draft.freightCurrencyId || (requireLogistics && !showCurrencySelect ? onlyId(freight) : ''),
  };
}

/** The currency of the goods as the phone's database names it, else as the supplier's order does. */
export function goodsCurrency(
  { currencyId, saleOrder }: Pick<InstockDraft, 'currencyId' | 'saleOrder'>,
  known: readonly InstockLookupOption[],
): InstockLookupOption {
  const option = known.find(({ id }) => id === currencyId);
  if (option) return option;
  const { currencyNo, currencySymbol } = saleOrder;
  return currencyId === saleOrder.currencyId
    ? { id: currencyId, value: currencyNo, symbol: currencySymbol || currencySymbolFromNo(currencyNo) }
    : { id: currencyId, value: '', symbol: '' };
}

function onlyId(options: readonly InstockLookupOption[]): string {
  return options.length === 1 && options[0] ? options[0].id : '';
}
