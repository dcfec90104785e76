/*
 * Draws the change of a payment as a row that can be swiped to delete: a picker for the way it is
 * handed back, its amount, and the further fields that this way asks for. It keeps no values of
 * its own; texts come from payment and each edit goes out through a callback, to return as new
 * props. The option decides which of account, number and date appear, so without one just the top
 * row and its error tip remain.
 */
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import type { PaymentDetail } from '#/order/draft/orderPayments';
import { FieldErrorTip } from '#/order/form/FieldErrorTip';
import { OrderMoreCornerMark } from '#/order/form/orderMorePieces';
import { SwipeDeleteAction } from '#/order/selected-list/SwipeDeleteAction';
import { PortalFastAutoComplete } from '#/ui/autocomplete/PortalFastAutoComplete';
import type { FetchCompletions } from '#/ui/autocomplete/useCompletionRows';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { BankOption, PaymentOption } from './paymentRecords';
import {
  DROPDOWN_HEIGHT,
  type FocusRow,
  PaymentAccountAutocompleteRow,
  PaymentDateSelectRow,
  PaymentPlainInputRow,
} from './paymentRows';

interface Props {
  /**
   * Account name, number and date may be missing here and are then shown as empty text.
   */
  payment: PaymentDetail;
  /**
   * The full description of the chosen type. While it is undefined, the picker shows the
   * paidTypeName stored in the payment.
   */
  option?: PaymentOption;
  /**
   * Already formatted for display. It also decides whether the account is required: an empty text
   * makes it optional.
   */
  amountText: string;
  /**
   * Extended with "-type" and "-bank", so the two autocompletes in this row have different form
   * keys.
   */
  formKeyPrefix: string;
  paidTypes: readonly PaymentOption[];
  fetchBankOptions: FetchCompletions;
  onSelectType: (option: PaymentOption) => void;
  /**
   * Typed text and a picked account are reported separately: this one passes on plain text,
   * onSelectBank a whole BankOption.
   */
  onBankInputChange: (text: string) => void;
  onSelectBank: (account: BankOption) => void;
  onBillNoChange: (text: string) => void;
  /**
   * The date is not typed. Pressing its row asks the owner to open a picker, and the result comes
   * back in payment.billDate.
   */
  onOpenBillDate: () => void;
  onDelete: () => void;
  onFieldFocus: FocusRow;
  onFieldBlur: () => void;
  /**
   * Handed to both dropdowns, the type picker as well as the account field, so that either can
   * follow when the form moves.
   */
  bankRepositionSignal: unknown;
  typeMessage?: string;
  /**
   * This and the next two messages are drawn with their own field, so they stay unseen if the
   * option does not ask for that field. The type message is shown regardless of the option.
   */
  bankMessage?: string;
  billNoMessage?: string;
  billDateMessage?: string;
}

/** What the customer gets back, and how. */
export function PaymentChangeRow({ payment, option, paidTypes, formKeyPrefix, ...props }: Props) {
  const t = useTranslate();
  // Serves as the dropdown's vertical anchor, so the list lines up with the whole row and not with
  // the picker inside it. collapsable={false} keeps Android from flattening the view away, which
  // would leave nothing to measure.
  const row = useRef<View>(null);
  return (
    <SwipeDeleteAction onDelete={props.onDelete} accessibilityLabel={`${t('delete')} ${t('change')}`}>
      <View style={styles.block}>
        <View ref={row} collapsable={false} style={styles.main}>
          <Text style={styles.label}>{t('change')}</Text>
          <View style={styles.picker}>
            <PortalFastAutoComplete
              formKey={`${formKeyPrefix}-type`}
              value={option?.name ?? payment.paidTypeName}
              placeholder={t('Please select')}
              inputEditable={false}
              cache={false}
              fetchDataApi={async () => paidTypes.map(type => ({ ...type, value: type.name }))}
              onValueChange={() => {}}
              onSelect={({ id }) => {
                // The dropdown's entries are copies with an added value, so the id is used to find
                // the original option in paidTypes. An id that is not in the list selects nothing.
                const type = paidTypes.find(paidType => paidType.id === id);
                if (type) props.onSelectType(type);
              }}
              suffix={<OrderMoreCornerMark />}
              inputHeight={48}
              inputStyle={styles.type}
              maxDropdownHeight={DROPDOWN_HEIGHT}
              dropdownMinWidth={DROPDOWN_HEIGHT}
              dropdownOffsetY={0}
              dropdownVerticalAnchorRef={row}
              repositionSignal={props.bankRepositionSignal}
            />
          </View>
          <Text style={styles.amount}>{props.amountText}</Text>
        </View>
        <FieldErrorTip message={props.typeMessage} />
        {option?.multipleAccounts && (
          <PaymentAccountAutocompleteRow
            value={payment.accountName ?? ''}
            placeholder={t('Account2')}
            validationLabel={`${t('change')}${t('Account2')}`}
            formKey={`${formKeyPrefix}-bank`}
            fetchOptions={props.fetchBankOptions}
            required={props.amountText !== ''}
            onInputChange={props.onBankInputChange}
            onSelect={props.onSelectBank}
            onFocus={props.onFieldFocus}
            onBlur={props.onFieldBlur}
            repositionSignal={props.bankRepositionSignal}
            validationMessage={props.bankMessage}
          />
        )}
        {option?.serialNumber && (
          <PaymentPlainInputRow
            value={payment.billNo ?? ''}
            placeholder={option.serialNumberName || t('bill_no')}
            onChangeText={props.onBillNoChange}
            onFocus={props.onFieldFocus}
            onBlur={props.onFieldBlur}
            validationMessage={props.billNoMessage}
          />
        )}
        {option?.arrivalDate && (
          <PaymentDateSelectRow
            value={payment.billDate ?? ''}
            placeholder={option.arrivalDateName || t('due_date')}
            onPress={props.onOpenBillDate}
            validationMessage={props.billDateMessage}
          />
        )}
      </View>
    </SwipeDeleteAction>
  );
}

/**
 * The picker takes the width left between the label, fixed at 72, and the amount, which is at
 * least 92 wide but may grow with a longer sum.
 */
const styles = StyleSheet.create({
  block: {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
    backgroundColor: normalColors.white,
  },
  main: { minHeight: 48, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 14 },
  label: { width: 72, fontSize: 15, color: normalColors.grayText },
  picker: { flex: 1 },
  type: { fontSize: 15, color: normalColors.emphasis },
  amount: { minWidth: 92, fontSize: 16, color: '#D9001B', textAlign: 'right' },
});
