import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import { OrderMoreAmountActionRow, OrderMoreValueText } from '#/order/form/orderMorePieces';
import { useTranslate } from '#/ui/language/useTranslate';

interface Props {
  draft: OrderDraft;
  /** The extra fee as money text. */
  amountText: string;
  onDraftChange?: ChangeDraft;
}

export function SalesOrderExtraChargeAction({ draft, amountText }: Props) {
  const t = useTranslate();
  return (
    <OrderMoreAmountActionRow
      label={t('additional_fee')}
      amount={draft.extraFeeAmount !== 0 && <OrderMoreValueText>{amountText}</OrderMoreValueText>}
    />
  );
}
