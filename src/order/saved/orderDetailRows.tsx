import type { OrderDraft } from '#/order/draft/OrderDraft';
import { type ConfigReader, firstConfigList } from '#/order/lines/configReading';
import { showToast } from '#/store/showToast';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { noteText } from '#/utils/htmlText';
import { formatNumberToEn } from '#/utils/numberText';
import { OrderDetailRow, SalesOrderTaxDetailRow } from './orderDetailPieces';

/** Rows that saved sales and return orders have in common. */

interface CustomerProps {
  draft: OrderDraft;
  read: ConfigReader;
  navigation?: AppNavigation;
}

/** A press opens the customer's page. */
export function OrderCustomerDetailRow({ draft, read, navigation }: CustomerProps) {
  const { customerId, customerName, customerTypeName } = draft;
  const t = useTranslate();
  const type = customerTypeName === '' ? '' : `(${customerTypeName})`;

  function openCustomer() {
    if (!firstConfigList(read, ['purview.Client']).includes('view')) {
      showToast(t('Without permission'));
      return;
    }
    navigation?.navigate('ClientDetail', {
      from: 'SaleDetail',
      client: { id: customerId, comp_name: customerName, client_type_name: customerTypeName },
      timestamp: new Date().toISOString(),
    });
  }

  return (
    <OrderDetailRow
      label={t('Customer name') + type}
      value={customerName}
      onValuePress={customerId === '' ? undefined : openCustomer}
    />
  );
}

interface TaxProps {
  /** In percent, as entered; a comma is a decimal point. */
  taxRate: string;
  /** Both as shown. */
  taxableAmount: string;
  amount: string;
}

/** The calculation too, where there is a rate. */
export function OrderTaxDetailRow({ taxRate, ...amounts }: TaxProps) {
  const t = useTranslate();
  const rate = Number(taxRate.replaceAll(',', '.'));
  if (!isDetailAmount(rate)) return <OrderDetailRow label={t('Taxes')} value={amounts.amount} />;
  const text = `${formatNumberToEn(rate, 2, false)}%`;
  return <SalesOrderTaxDetailRow label={t('Taxes')} taxRate={text} {...amounts} />;
}

/** The note, and who wrote the order when. */
export function OrderNoteDetailRows({ draft }: { draft: OrderDraft }) {
  const t = useTranslate();
  return (
    <>
      {draft.remark !== '' && (
        <OrderDetailRow label={t('notice')} value={noteText(draft.remark)} multiline={true} />
      )}
      {draft.createdAt !== '' && <OrderDetailRow label={t('document making time')} value={draft.createdAt} />}
      {draft.createdByName !== '' && (
        <OrderDetailRow label={t('document making officer')} value={draft.createdByName} />
      )}
    </>
  );
}

/** Not for 0, nor for what is no number. */
export function isDetailAmount(value: number): boolean {
  return Number.isFinite(value) && value !== 0;
}
