/*
 * Draws one payment method with its amount input and the account, number and date fields that its
 * option asks for. Values live with the owner and come back as props after each callback; the row
 * itself keeps just the focus. A touch is noted before the focus it causes, which lets onFocus
 * tell a user's focus from a restored one. An amount that was filled in automatically is selected
 * in the input, at once and again two frames later, and then reported as done.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { paymentPictures } from '#/assets/appPictures';
import { FieldErrorTip } from '#/order/form/FieldErrorTip';
import type { FetchCompletions } from '#/ui/autocomplete/useCompletionRows';
import { TextInput, type TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { BankOption, PaymentOption } from './paymentRecords';
import {
  type FocusRow,
  PaymentAccountAutocompleteRow,
  PaymentDateSelectRow,
  PaymentPlainInputRow,
} from './paymentRows';

interface Props {
  option: PaymentOption;
  /**
   * The raw text, not a number. Empty shows the placeholder, and an amount of nothing but spaces
   * leaves the account optional.
   */
  amount: string;
  /** Offers to turn the amount below zero. */
  showMinusAction: boolean;
  /**
   * Undefined until there is an account; the field is then empty.
   */
  bank?: BankOption;
  billNo: string;
  billDate: string;
  formKeyPrefix: string;
  fetchBankOptions: FetchCompletions;
  /** The amount was filled in by itself: the next key is to replace it. */
  selectAmountOnNextChange: boolean;
  /**
   * Called after the second selection, and only if the input has the focus at that moment. It is
   * the owner's cue to lower selectAmountOnNextChange.
   */
  onAmountSelectionApplied: () => void;
  onAmountChange: (text: string) => void;
  /** Only for a focus that the user caused. */
  onAmountFocus: FocusRow;
  onBankInputChange: (text: string) => void;
  onBankSelect: (account: BankOption) => void;
  onBillNoChange: (text: string) => void;
  onOpenBillDate: () => void;
  /**
   * Goes to the account and number fields, which do not take part in the distinction between
   * touched and restored focus made for the amount.
   */
  onFieldFocus: FocusRow;
  onFieldBlur: () => void;
  bankRepositionSignal: unknown;
  amountMessage?: string;
  bankMessage?: string;
  billNoMessage?: string;
  billDateMessage?: string;
}

/** One way of paying: its amount, and what else it asks for. */
export function PaymentCollectionMethodRow({ option, amount, ...props }: Props) {
  const t = useTranslate();
  const row = useRef<View>(null);
  const input = useRef<TextInputHandle>(null);
  /** A dialog that closes gives the focus back without the user having asked for it. */
  const isTouched = useRef(false);
  // State and not a ref, unlike isTouched, because the minus button appears and disappears with it
  // and needs a render.
  const [isFocused, setFocused] = useState(false);

  const { selectAmountOnNextChange } = props;
  // As an effect event it sees the current amount and callback without making the effect below run
  // again whenever the owner passes a new function.
  const selectFilled = useEffectEvent((isSettled: boolean) => {
    // Without the focus nothing is selected and nothing reported, so the request stays open.
    if (!input.current?.isFocused()) return;
    // For "120.5" this covers 0 to 5, and the next key replaces the whole text.
    input.current.setInternalSelection({ start: 0, end: amount.length });
    if (isSettled) props.onAmountSelectionApplied();
  });
  useEffect(() => {
    if (!selectAmountOnNextChange || amount === '') return;
    selectFilled(false);
    // A layout that settles late loses the selection; a key that comes sooner ends all this.
    let frame = requestAnimationFrame(() => {
      // The same variable takes over the inner frame, so the cleanup cancels whichever of the two
      // is still waiting. A changed amount or a lowered flag thus stops the late selection from
      // covering what the user has just typed.
      frame = requestAnimationFrame(() => selectFilled(true));
    });
    return () => cancelAnimationFrame(frame);
  }, [amount, selectAmountOnNextChange]);

  function touch() {
    isTouched.current = true;
    // An input that already has the focus fires no new focus event, so the touch has to report it
    // here. Otherwise onFocus does so once the focus arrives.
    if (input.current?.isFocused()) props.onAmountFocus(row);
  }

  function turnNegative() {
    const text = withMinusSign(amount);
    props.onAmountChange(text);
    // The caret goes behind the new text, for example to 1 after "-", and the input is focused so
    // that typing can go on directly.
    input.current?.setSelectionAfterLayout({ start: text.length, end: text.length }, { focus: true });
  }

  return (
    <View style={styles.block}>
      <View ref={row} collapsable={false} style={styles.main}>
        <PaymentMethodIcon option={option} />
        <Pressable
          testID={`payment-method-amount-activation-${option.id}`}
          accessible={false}
          onTouchStart={touch}
          onPress={() => {
            // Has to be set before focus() is called, since onFocus reads it to decide whether to
            // report.
            isTouched.current = true;
            if (!input.current?.isFocused()) input.current?.focus();
          }}
          style={styles.activation}
        >
          <Text numberOfLines={2} style={styles.name}>
            {option.name}
          </Text>
          {props.showMinusAction && isFocused && (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={t('minus_sign')}
              hitSlop={6}
              onPress={turnNegative}
              style={({ pressed }) => [styles.minus, pressed && styles.pressed]}
            >
              <View style={styles.minusStroke} />
            </Pressable>
          )}
          <TextInput
            ref={input}
            accessibilityLabel={option.name}
            value={amount}
            placeholder="0"
            placeholderTextColor="#999"
            keyboardType="decimal-pad"
            selectTextOnFocus={true}
            onChangeText={props.onAmountChange}
            onFocus={() => {
              // The minus button follows every focus, even a restored one; the owner hears only of
              // a touched one.
              setFocused(true);
              if (isTouched.current) props.onAmountFocus(row);
            }}
            onBlur={() => {
              // The mark lasts for one stay in the input. Left standing, it would make a later
              // restored focus look like the user's own.
              isTouched.current = false;
              setFocused(false);
              props.onFieldBlur();
            }}
            style={styles.amount}
          />
        </Pressable>
      </View>
      <FieldErrorTip message={props.amountMessage} />
      {option.multipleAccounts && (
        <PaymentAccountAutocompleteRow
          value={props.bank?.name ?? ''}
          placeholder={t('Account2')}
          validationLabel={t('Account2')}
          formKey={`${props.formKeyPrefix}-bank-${option.id}`}
          fetchOptions={props.fetchBankOptions}
          required={amount.trim() !== ''}
          onInputChange={props.onBankInputChange}
          onSelect={props.onBankSelect}
          onFocus={props.onFieldFocus}
          onBlur={props.onFieldBlur}
          repositionSignal={props.bankRepositionSignal}
          validationMessage={props.bankMessage}
        />
      )}
      {option.serialNumber && (
        <PaymentPlainInputRow
          value={props.billNo}
          placeholder={option.serialNumberName || t('bill_no')}
          onChangeText={props.onBillNoChange}
          onFocus={props.onFieldFocus}
          onBlur={props.onFieldBlur}
          validationMessage={props.billNoMessage}
        />
      )}
      {option.arrivalDate && (
        <PaymentDateSelectRow
          value={props.billDate}
          placeholder={option.arrivalDateName || t('due_date')}
          onPress={props.onOpenBillDate}
          validationMessage={props.billDateMessage}
        />
      )}
    </View>
  );
}

/** A number above zero makes way for a new one. */
export function withMinusSign(amount: string): string {
  // Pressing the button again on "-5" changes nothing, so signs do not pile up or toggle.
  if (amount.startsWith('-')) return amount;
  // "12" becomes "-", ready for new digits. An empty text counts as 0 and also gives "-", while
  // "0" keeps its digit and becomes "-0".
  return Number(amount) > 0 ? '-' : `-${amount}`;
}

/**
 * Keyed by the option's id. The values are numbers because React Native refers to bundled images
 * that way; an id without an entry gets the "other" picture.
 */
const pictures: Record<string, number> = {
  1: paymentPictures.cash,
  2: paymentPictures.check,
  3: paymentPictures.transfer,
  4: paymentPictures.card,
};

/**
 * Asks for nothing but the id, so it can also be used where no complete PaymentOption is at hand.
 */
export function PaymentMethodIcon({ option }: { option: Pick<PaymentOption, 'id'> }) {
  return (
    <Image source={pictures[option.id] ?? paymentPictures.other} resizeMode="contain" style={styles.icon} />
  );
}

/**
 * The minus sign is drawn as a bar of 14 by 2 inside its bordered button, not as text.
 */
const styles = StyleSheet.create({
  block: {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
    backgroundColor: normalColors.white,
  },
  main: { minHeight: 48, flexDirection: 'row', alignItems: 'center', paddingLeft: 14 },
  icon: { width: 20, height: 13 },
  activation: { flex: 1, flexDirection: 'row', alignItems: 'center', paddingLeft: 8, paddingRight: 14 },
  name: { flex: 1, fontSize: 15, color: normalColors.emphasis },
  minus: {
    width: 40,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: normalColors.themePrimary,
    borderRadius: 4,
  },
  minusStroke: { width: 14, height: 2, backgroundColor: normalColors.themePrimary },
  pressed: { opacity: 0.6 },
  amount: {
    width: 140,
    height: 48,
    paddingHorizontal: 0,
    paddingVertical: 0,
    fontSize: 17,
    color: normalColors.themePrimary,
    textAlign: 'right',
  },
});
