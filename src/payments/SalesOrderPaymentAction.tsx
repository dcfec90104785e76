import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import { OrderMoreAmountActionRow, OrderMoreValueText } from '#/order/form/orderMorePieces';
import { useTranslate } from '#/ui/language/useTranslate';

interface Props {
  draft: OrderDraft;
  /** The received amount as money text. */
  amountText: string;
  onDraftChange?: ChangeDraft;
}

export function SalesOrderPaymentAction({ amountText }: Props) {
  const t = useTranslate();
  return (
    <OrderMoreAmountActionRow
      label={t('Pay')}
      amount={<OrderMoreValueText>{amountText}</OrderMoreValueText>}
    />
  );
}
