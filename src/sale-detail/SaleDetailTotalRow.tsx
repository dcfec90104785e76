/*
 * Draws the last row of the list in two sections: money first, then address, notes and pictures.
 * The flags and the item decide together, so a part appears only if it is both allowed and
 * present. Tax, payments and pictures have components of their own, which draw nothing when they
 * have no data. Amounts arrive as finished texts, and nothing is calculated here.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  OrderDetailDivider,
  OrderDetailHeading,
  OrderDetailRow,
  OrderDetailSection,
  SalesOrderTaxDetailRow,
} from '#/order/saved/orderDetailPieces';
import { useTranslate } from '#/ui/language/useTranslate';
import { SaleDetailPreviewImage } from './SaleDetailPreviewImage';
import { useSaleDetailView } from './SaleDetailViewContext';
import type { SaleDetailPayment, SaleDetailTotals } from './saleDetailTotals';

/** What the order comes to, how it was paid, and where it goes. */
export const SaleDetailTotalRow = memo(function SaleDetailTotalRow({ item }: { item: SaleDetailTotals }) {
  const t = useTranslate();
  const { flags } = useSaleDetailView();
  // Either may be missing. The return credit needs its flag as well as an offset, while the
  // arrears are tested against undefined, so that an empty text would still get its line.
  const { offset, sale_order_funds } = item;
  return (
    <>
      {/* Under cartons the quantity of pieces stands before it. */}
      {!(Number(flags.storage_format) > 1) && <OrderDetailDivider />}
      <OrderDetailSection>
        {flags.money && <OrderDetailRow label={t('product_money')} value={item.dml_discount_money} />}
        {item.extra_charge.map(charge => (
          <OrderDetailRow key={charge.id} label={charge.name} value={charge.money} />
        ))}
        {flags.return_deduction && offset && (
          <OrderDetailRow label={`${t('return_credit')}(${offset.sale_order_no})`} value={offset.money} />
        )}
        <OrderDetailRow label={t('Discount amount2')} value={item.dml_pr_money} />
        {flags.tax && <TaxRows item={item} />}
        {flags.showAdvance && <PaymentRows item={item} />}
        {flags.showAdvance && flags.money && sale_order_funds !== undefined && (
          <OrderDetailRow label={t('Arrears')} value={sale_order_funds} />
        )}
      </OrderDetailSection>
      <OrderDetailDivider />
      <OrderDetailSection>
        <OrderDetailRow label={t('Shipping address')} value={item.addition.join('\n')} multiline={true} />
        {item.edit_comments !== '' && (
          <OrderDetailRow label={t('Note')} value={item.edit_comments} multiline={true} />
        )}
        <OrderDetailRow label={t('document making time')} value={item.create_time} />
        <OrderDetailRow label={t('document making officer')} value={item.add_real_name} />
        <Pictures urls={item.pics} />
      </OrderDetailSection>
    </>
  );
});

function TaxRows({ item: { tax, taxFund } }: { item: SaleDetailTotals }) {
  const t = useTranslate();
  const { flags } = useSaleDetailView();
  // This also drops the collected tax: without a tax record its payment isn't shown either.
  if (!tax) return null;
  // An empty rate gives a plain amount. With a rate of 21 the row shows the taxable base, "21%"
  // and the amount.
  return (
    <>
      {tax.iva === '' ? (
        <OrderDetailRow label={t('Taxes')} value={tax.money} />
      ) : (
        <SalesOrderTaxDetailRow
          label={t('Taxes')}
          taxableAmount={tax.base}
          taxRate={`${tax.iva}%`}
          amount={tax.money}
        />
      )}
      {flags.taxfunds && taxFund && (
        <>
          <OrderDetailHeading text={t('tax_collection')} />
          <PaymentRow payment={taxFund} />
        </>
      )}
    </>
  );
}

function PaymentRows({ item: { advance, change } }: { item: SaleDetailTotals }) {
  const t = useTranslate();
  const { flags } = useSaleDetailView();
  // Change belongs to a payment, so without payments its line is left out too, whatever the flags
  // say.
  if (advance.length === 0) return null;
  // Change is drawn like a payment, on a copy with a new name: "Cash" becomes the word for change,
  // a colon and "Cash". An order shown with returns gets no such line.
  return (
    <>
      <OrderDetailHeading text={t('Pay')} />
      {advance.map((payment, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two payments may be alike, and none moves
        <PaymentRow key={at} payment={payment} />
      ))}
      {change && flags.give_change && !flags.return && (
        <PaymentRow payment={{ ...change, name: `${t('change')}:${change.name}` }} colon="：" />
      )}
    </>
  );
}

function PaymentRow({ payment, colon = ':' }: { payment: SaleDetailPayment; colon?: string }) {
  const t = useTranslate();
  // With a due date the label takes two lines, the name above and the date below; an empty date
  // leaves the name alone.
  const { name, dueDate, money } = payment;
  return (
    <OrderDetailRow
      label={dueDate === '' ? name : `${name}\n${t('due_date')}${colon}${dueDate}`}
      flexibleAmount={true}
      value={money}
    />
  );
}

function Pictures({ urls }: { urls: string[] }) {
  const t = useTranslate();
  const { onPreview } = useSaleDetailView();
  // Without pictures the heading goes as well.
  if (urls.length === 0) return null;
  // A press passes the whole list with the position, so the viewer opens at that picture among the
  // others. The address serves as key, so a new address mounts a new image that starts again as a
  // square.
  return (
    <>
      <OrderDetailHeading text={t('Review images')} />
      <View style={styles.pictures}>
        {urls.map((url, at) => (
          <SaleDetailPreviewImage key={url} url={url} onPress={() => onPreview(urls, at)} />
        ))}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  pictures: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingHorizontal: 14, paddingBottom: 14 },
});
