/*
 * Draws what stands above and below the lines of a saved order. The header is a single section of
 * rows; the sums are made of sections for amounts, tax, payments and closing details. One
 * component decides which of these appear and sets the dividers, and each section then leaves out
 * the rows that the policy or the draft gives no reason for. The components keep no state of their
 * own, so what they show follows from their props.
 */
import { serverNumber } from '#/data/serverValues';
import { AttachmentSection } from '#/order/attachments/AttachmentSection';
import { isActiveAttachment } from '#/order/attachments/orderAttachmentUrl';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { PaymentDetail } from '#/order/draft/orderPayments';
import type { ConfigReader } from '#/order/lines/configReading';
import { formatAmount, formatSummaryQuantity } from '#/order/lines/orderTexts';
import type { SalesOrderDetailPolicy } from '#/order/lines/salesOrderPolicies';
import { salesOrderShippingAddressLines } from '#/order/lines/shippingAddress';
import {
  OrderDetailDivider,
  OrderDetailHeading,
  OrderDetailRow,
  OrderDetailSection,
} from '#/order/saved/orderDetailPieces';
import {
  isDetailAmount,
  OrderCustomerDetailRow,
  OrderNoteDetailRows,
  OrderTaxDetailRow,
} from '#/order/saved/orderDetailRows';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';

interface HeaderProps {
  draft: OrderDraft;
  policy: SalesOrderDetailPolicy;
  read: ConfigReader;
  navigation?: AppNavigation;
}

/** Above the lines: who sold to whom, and when. */
export function SalesOrderDetailHeader({ draft, policy, read, navigation }: HeaderProps) {
  const t = useTranslate();
  return (
    <OrderDetailSection>
      <OrderDetailRow label={t('Sales order No.')} value={draft.orderNo} multiline={true} />
      <OrderCustomerDetailRow draft={draft} read={read} navigation={navigation} />
      {policy.showCompany && <OrderDetailRow label={t('Corporate name')} value={draft.basicName} />}
      {policy.showCurrency && <OrderDetailRow label={t('Currency name')} value={draft.currencyName} />}
      {policy.showSalesman && <OrderDetailRow label={t('Salesman')} value={draft.salesmanName} />}
      <OrderDetailRow label={t('Sales Date')} value={draft.saleDate} />
      <OrderDetailRow label={t('Estimated delivery date')} value={draft.deliveryDate} />
      {policy.showLogistics && <OrderDetailRow label={t('Logistics company')} value={draft.logisticsName} />}
      {draft.salesOrderTypeName !== '' && (
        <OrderDetailRow label={t('sales_order_type')} value={draft.salesOrderTypeName} />
      )}
    </OrderDetailSection>
  );
}

interface SumsProps {
  draft: OrderDraft;
  policy: SalesOrderDetailPolicy;
  /** Lines are counted in cartons, the sum in pieces. */
  countsPieces: boolean;
  onPreview: (urls: string[], index: number) => void;
}

/** Below the lines: what the order comes to, what was paid, and where the goods go. */
export function SalesOrderDetailSums({ draft, policy, countsPieces, onPreview }: SumsProps) {
  // Both are needed: a policy that shows tax and an amount worth a row.
  const hasTax = policy.showTax && isDetailAmount(draft.taxAmount);
  const hasPayments = draft.paymentDetails.length > 0;
  // Decided apart from the arrears: a policy that hides money still lists the payments but drops
  // what is owed.
  const listsPayments = policy.showAdvance && hasPayments;
  // What is still owed appears only once something was paid, be it a payment or tax. An order with
  // nothing paid gets no such row, and neither does one paid in full, whose rest is 0. A rest
  // below zero is shown.
  const showsArrears =
    policy.showAdvance &&
    policy.showMoney &&
    (hasPayments || isDetailAmount(draft.taxPaidAmount)) &&
    draft.unreceivedAmount !== 0;
  // Tax brings a divider before itself and another before the payments. Without tax the payments
  // follow the amounts directly, with no line between them. An empty list or an undefined sum
  // makes the payment section leave out that part.
  return (
    <>
      <OrderDetailDivider />
      <AmountSection draft={draft} policy={policy} countsPieces={countsPieces} />
      {hasTax && (
        <>
          <OrderDetailDivider />
          <TaxSection draft={draft} policy={policy} />
        </>
      )}
      {(listsPayments || showsArrears) && (
        <>
          {hasTax && <OrderDetailDivider />}
          <PaymentSection
            payments={listsPayments ? draft.paymentDetails : []}
            arrears={showsArrears ? draft.unreceivedAmount : undefined}
            moneyLength={policy.moneyLength}
          />
        </>
      )}
      <OrderDetailDivider />
      <ClosingSection draft={draft} onPreview={onPreview} />
    </>
  );
}

/**
 * The policy's money switch governs the product amount alone here; extra charges and the discount
 * have their rows either way. The return credit has a switch of its own and must be above zero.
 */
function AmountSection({ draft, policy, countsPieces }: Omit<SumsProps, 'onPreview'>) {
  const t = useTranslate();
  const money = (amount: number) => formatAmount(amount, policy.moneyLength);
  // The document may have no sales module; the empty object keeps the destructuring from throwing.
  const { offsetReturnAmount, offsetReturnSaleOrderNo } = draft.document.modules.sales ?? {};
  const returnCredit = serverNumber(offsetReturnAmount);
  return (
    <OrderDetailSection>
      {countsPieces && <OrderDetailRow label={t('total quantity')} value={pieces(draft)} />}
      {policy.showMoney && (
        <OrderDetailRow label={t('product_money')} value={money(draft.productAmount)} flexibleAmount={true} />
      )}
      {draft.extraCharges.map(({ id, name, amount }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: an order may hold several of a kind, and none moves
        <OrderDetailRow key={`${id}-${index}`} label={name} value={money(amount)} />
      ))}
      {policy.showReturnDeduction && returnCredit > 0 && (
        <OrderDetailRow
          label={t('return_credit') + (offsetReturnSaleOrderNo ? `(${offsetReturnSaleOrderNo})` : '')}
          value={money(returnCredit)}
        />
      )}
      <OrderDetailRow
        label={t('Discount amount2')}
        value={money(draft.discountAmount)}
        flexibleAmount={true}
      />
    </OrderDetailSection>
  );
}

/**
 * Drawn only for an order with a tax amount, so tax collected also has its row only then. Where
 * money is hidden, the taxable amount is passed as an empty text, while the rate and the tax
 * remain.
 */
function TaxSection({ draft, policy }: Pick<SumsProps, 'draft' | 'policy'>) {
  const t = useTranslate();
  const money = (amount: number) => formatAmount(amount, policy.moneyLength);
  return (
    <OrderDetailSection>
      <OrderTaxDetailRow
        taxRate={draft.taxRate}
        taxableAmount={policy.showMoney ? money(draft.taxableAmount) : ''}
        amount={money(draft.taxAmount)}
      />
      {policy.showTaxFunds && isDetailAmount(draft.taxPaidAmount) && (
        <OrderDetailRow label={t('tax_collection')} value={money(draft.taxPaidAmount)} />
      )}
    </OrderDetailSection>
  );
}

interface PaymentSectionProps {
  /**
   * An empty list leaves out the heading as well as the rows.
   */
  payments: readonly PaymentDetail[];
  /**
   * Undefined leaves the row out, but a zero would be drawn, so the caller has to hold zero back.
   */
  arrears?: number;
  moneyLength: number;
}

function PaymentSection({ payments, arrears, moneyLength }: PaymentSectionProps) {
  const t = useTranslate();
  return (
    <OrderDetailSection>
      {payments.length > 0 && <OrderDetailHeading text={t('Pay')} />}
      {payments.map((payment, index) => {
        // A title may bring its own line break, and only then is the row given several lines.
        // Payments without an id are keyed by type and position, so two of type 1 become "1-0" and
        // "1-1".
        const label = paymentLabel(payment, t('change'));
        return (
          <OrderDetailRow
            key={payment.id || `${payment.paidTypeId}-${index}`}
            label={label}
            value={formatAmount(payment.amount, moneyLength)}
            multiline={label.includes('\n')}
          />
        );
      })}
      {arrears !== undefined && (
        <OrderDetailRow label={t('Arrears')} value={formatAmount(arrears, moneyLength)} />
      )}
    </OrderDetailSection>
  );
}

/**
 * Change titled "Cash" reads "Change:Cash", and without a title just "Change". Other payments show
 * their title or, where it is empty, the name of their type.
 */
function paymentLabel({ isChange, showTitle, paidTypeName }: PaymentDetail, change: string): string {
  if (!isChange) return showTitle || paidTypeName;
  return showTitle ? `${change}:${showTitle}` : change;
}

function ClosingSection({ draft, onPreview }: Pick<SumsProps, 'draft' | 'onPreview'>) {
  const t = useTranslate();
  // The heading needs at least one active picture that can be shown. A local one counts even
  // without an address, any other only with one; without this test the heading could stand over
  // nothing.
  const hasPictures = draft.attachments.some(
    picture => isActiveAttachment(picture) && (picture.kind === 'local' || picture.fileUrl !== ''),
  );
  return (
    <OrderDetailSection>
      <OrderDetailRow
        label={t('Shipping address')}
        value={salesOrderShippingAddressLines(draft.shippingAddress).join('\n')}
        multiline={true}
        valueTextAlign="left"
      />
      <OrderNoteDetailRows draft={draft} />
      {hasPictures && (
        <>
          <OrderDetailHeading text={t('Review images')} />
          <AttachmentSection
            draft={draft}
            editable={false}
            attachmentScope={{ orderType: 'sales-order', kind: 'edit' }}
            onPreview={onPreview}
          />
        </>
      )}
    </OrderDetailSection>
  );
}

/**
 * Prefers the summary's text and otherwise adds up the lines, each as its quantity times the
 * pieces in a carton: 3 cartons of 12 and 2 without a capability make 36 + 2 = 38.
 */
function pieces({ detailView, items }: OrderDraft): string {
  // Empty, zero, unreadable or negative capabilities count as 1, so no line drops out of the sum
  // or lowers it.
  const perCarton = (capability: unknown) => Math.max(1, Number(capability) || 1);
  const text =
    detailView?.summary.saleQuantityText ||
    formatSummaryQuantity(items, line => Number(line.quantity) * perCarton(line.capability));
  // Both sources may bring thousands commas; the row shows "1200", written as in the footer.
  return text.replaceAll(',', '');
}
