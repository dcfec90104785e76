import { trimmedText } from '#/utils/textOf';
import { readFixedConfig } from './configReading';
import { salesOrderNegativeQuantityEnabled } from './salesOrderReturnConfig';

/** Where sales carry returns an overpayment is no change: it may be money that goes back. */
export function saleGiveChangeEnabled(): boolean {
  const setting = saleSetting('give_change');
  return (setting === '1' || setting === 1) && !salesOrderNegativeQuantityEnabled();
}

export function salePaymentAmountAllowsNegative(): boolean {
  return true;
}

/** On unless the company has switched it off. */
export function saleTaxCreatesFund(): boolean {
  return ['', '1'].includes(trimmedText(saleSetting('sale_tax_funds')));
}

/** An empty text counts as set here, unlike with other settings. */
function saleSetting(name: string): unknown {
  return [`config.sale.${name}`, `sale.${name}`, `config.${name}`, name]
    .map(readFixedConfig)
    .find(value => value != null);
}
