/*
 * Draws the fields above the goods and reports what the user enters as partial changes of the
 * draft; it holds no copy of the draft. Which rows appear, and which are required, follows from
 * the flags. Warehouse and logistics company share OptionRow, which turns typed text into an id,
 * if need be by a lookup after the user has left the text as it is. That lookup is registered with
 * followOrderChoice, and saving waits for it. Both currencies are chosen through CurrencyChoice,
 * around a different child each time.
 */
import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  getClothInstockWarehouseComplete,
  getInstockLogisticsComplete,
  getInstockWarehouseComplete,
  type InstockLookupOption,
} from '#/instock-lookups/instockLookups';
import type { InstockModeConfig } from '#/instock-lookups/instockModes';
import { followOrderChoice } from '#/order/form/orderChoices';
import { PortalCustomDropdown } from '#/ui/anchored/PortalCustomDropdown';
import { findNamed } from '#/ui/autocomplete/findNamed';
import { DateRow } from '#/ui/form/DateRow';
import { FormRow } from '#/ui/form/FormRow';
import { formStyles } from '#/ui/form/formStyles';
import { SearchRow, type SearchRowProps } from '#/ui/form/SearchRow';
import { TextRow } from '#/ui/form/TextRow';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import type { FormScroll } from '#/ui/keyboard/useFormScroll';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { latestOnly } from '#/utils/latestOnly';
import { typedDecimal } from '#/utils/numberText';
import { textOf } from '#/utils/textOf';
import type { CurrencyOptions } from './instockCurrencies';
import type { InstockDraft } from './instockDraft';
import type { HeaderFlags, WarehouseAccess } from './newInstockSettings';
import { WarningMark } from './WarningMark';

interface Props {
  /**
   * With its currencies already completed by the caller, so it may hold more than the state behind
   * it.
   */
  draft: InstockDraft;
  /**
   * Takes just the fields that differ; the caller merges them into the latest draft.
   */
  change: (changes: Partial<InstockDraft>) => void;
  flags: HeaderFlags;
  currencies: CurrencyOptions;
  /** Of the goods. */
  currency: InstockLookupOption;
  /**
   * 'material_warehouse' has a lookup of its own, which gets the plain query; otherwise the user
   * and the storage setting are added to it.
   */
  warehouses: InstockModeConfig['warehouseAutocompleteDataSource'];
  access: WarehouseAccess;
  scroll: Pick<FormScroll, 'textField' | 'searchField'>;
  onPickDate: () => void;
  /** While another warehouse is being typed. */
  onWarehouseFocus: (isFocused: boolean) => void;
}

/** Beside the mark of a required field. */
const LONGEST_LABEL = 13;

/** What a stock-in has beside its goods. */
export function NewInstockFields({ draft, change, flags, currencies, currency, scroll, ...props }: Props) {
  // Both go into the warehouse query and into that row's `formKey`, together with the factory
  // class. What belongs to one user or setting is thus kept apart from another's.
  const { userId, multiStorage } = props.access;
  const t = useTranslate();
  return (
    <>
      <View style={styles.notice}>
        <Text style={styles.noticeText}>{noticePrefix(t)}</Text>
        <WarningMark />
        <Text style={styles.noticeText}>{t('instock_notice_suffix')}</Text>
      </View>
      <FormRow label="supplier2">
        <Text style={[formStyles.text, formStyles.rightText]}>{draft.supplier.comp_name}</Text>
      </FormRow>
      {flags.showCurrency && (
        <CurrencyChoice
          label="Currency"
          options={currencies.goods}
          currencyId={draft.currencyId}
          onChange={currencyId => change({ currencyId })}
        >
          <FormRow label="Currency" required={true} longestLabel={LONGEST_LABEL}>
            <Text
              style={[formStyles.text, formStyles.rightText, currency.value === '' && formStyles.placeholder]}
            >
              {currency.value || t('Currency')}
            </Text>
            <ChevronDownIcon />
          </FormRow>
        </CurrencyChoice>
      )}
      <TextRow
        label="Receipt No."
        selectTextOnFocus={true}
        value={draft.receiptNo}
        onChangeText={receiptNo => change({ receiptNo })}
        scrollRequest={scroll.textField('receiptNo')}
        style={formStyles.rightText}
      />
      <DateRow
        label="Date of storage"
        required={true}
        longestLabel={LONGEST_LABEL}
        date={draft.instockDate}
        onPress={props.onPickDate}
        style={formStyles.rightText}
      />
      {flags.requireWarehouse && (
        <OptionRow
          label="warehouse"
          required={true}
          formKey={`new_instock_warehouse_${draft.factoryClassId}_${userId}_${multiStorage}`}
          value={draft.warehouseName}
          fetchDataApi={
            props.warehouses === 'material_warehouse'
              ? getClothInstockWarehouseComplete
              : query => getInstockWarehouseComplete({ ...query, userId, multiStorage })
          }
          onChange={(warehouseId, warehouseName, isWarehouseUnknown) =>
            change({ warehouseId, warehouseName, isWarehouseUnknown })
          }
          onFocusChange={props.onWarehouseFocus}
          scroll={scroll}
        />
      )}
      {flags.showLogistics && (
        <OptionRow
          label="Logistics company"
          required={flags.requireLogistics}
          formKey="new_instock_logistics"
          value={draft.logisticsName}
          fetchDataApi={getInstockLogisticsComplete}
          onChange={(logisticsId, logisticsName) => change({ logisticsId, logisticsName })}
          scroll={scroll}
        />
      )}
      {flags.requireLogistics && (
        <FreightRow
          draft={draft}
          change={change}
          options={currencies.freight}
          canChoose={flags.showCurrencySelect}
          scroll={scroll}
        />
      )}
    </>
  );
}

/**
 * `onValueChange` is left out because OptionRow sets it itself and reports through `onChange`
 * instead.
 */
interface OptionRowProps extends Omit<SearchRowProps, 'onValueChange'> {
  /** Id and name are empty without a choice. Unknown is one that was typed, until it is found. */
  onChange: (id: string, name: string, isUnknown: boolean) => void;
  onFocusChange?: (isFocused: boolean) => void;
  scroll: Props['scroll'];
}

/** Takes one of those that are listed; a full name counts as picked, also where the list hasn't come yet. */
function OptionRow({ onChange, onFocusChange, scroll, ...row }: OptionRowProps) {
  // The label also names the field for scrolling, so two option rows of this form need different
  // labels. The focus handlers are taken out of `place` because they are joined with
  // `onFocusChange` below.
  const { onInputFocus, onInputBlur, ...place } = scroll.searchField(row.label);
  // The trimmed text as last typed. In a ref, since nothing is drawn from it, and the handler
  // needs the newest text even before another render.
  const typed = useRef('');
  // Passed as an initialiser, so the row keeps one guard for its whole life. A new one at each
  // render would know nothing of a lookup already under way.
  const [naming] = useState(latestOnly);

  // Looks up a full name that wasn't picked from the list. The guard is taken before the wait, so
  // that typing, or another value, in the meantime makes this answer void. Without a match nothing
  // is reported, and the name stays unknown.
  async function chooseNamed(name: string) {
    const isCurrent = naming.next();
    const option = await findNamed(name, row.fetchDataApi);
    // Ids may come as something other than text, while the draft holds strings.
    if (option && isCurrent()) onChange(textOf(option.id), option.value, false);
  }

  return (
    <SearchRow
      {...row}
      {...place}
      longestLabel={row.required ? LONGEST_LABEL : undefined}
      cache={false}
      onInputChange={text => {
        // The text has changed, so an answer for the former one must no longer set the choice.
        naming.cancel();
        typed.current = text.trim();
        // The name that nobody knew has gone from the field already.
        if (typed.current === '' && row.value === '') onChange('', '', false);
      }}
      onValueChange={({ id, value }) => {
        // A picked entry also outdates a running lookup, which could otherwise replace it.
        naming.cancel();
        // Text without an id is unknown; an emptied field is not. Typing 'North' without picking
        // gives id '' and true, and a lookup starts. Picking id 7 gives '7' and false. An empty
        // field gives '' and false.
        const isUnknown = id === '' && typed.current !== '';
        onChange(textOf(id), value, isUnknown);
        // First reported as unknown, then looked up: the default warehouse holds back in the
        // meantime, and a save waits for the registered lookup.
        if (isUnknown) followOrderChoice(chooseNamed(typed.current));
      }}
      onInputFocus={() => {
        // The scrolling has its own use for focus, so its handler must be called as well;
        // `onFocusChange` is given for the warehouse alone.
        onInputFocus();
        onFocusChange?.(true);
      }}
      onInputBlur={() => {
        onInputBlur();
        onFocusChange?.(false);
      }}
      inputContainerStyle={styles.search}
      inputStyle={formStyles.rightText}
    />
  );
}

interface FreightRowProps extends Pick<Props, 'draft' | 'change' | 'scroll'> {
  options: readonly InstockLookupOption[];
  /**
   * When false the currency is shown as a plain unit behind the amount, without a dropdown.
   */
  canChoose: boolean;
}

/**
 * The amount stays text in the draft and passes through typedDecimal at each change. The currency
 * sits inside the same row, as its child.
 */
function FreightRow({ draft, change, options, canChoose, scroll }: FreightRowProps) {
  const t = useTranslate();
  // Undefined when the draft's id isn't among the options, for instance before they have come. The
  // dropdown then shows its placeholder, the plain unit nothing.
  const currency = options.find(({ id }) => id === draft.freightCurrencyId);
  return (
    <TextRow
      label="Freight"
      required={true}
      longestLabel={LONGEST_LABEL}
      placeholder={t('Sum')}
      keyboardType="decimal-pad"
      selectTextOnFocus={true}
      value={draft.freightAmount}
      onChangeText={text => change({ freightAmount: typedDecimal(text) })}
      scrollRequest={scroll.textField('freight')}
      style={formStyles.rightText}
    >
      {canChoose ? (
        <CurrencyChoice
          label="Freight currency"
          options={options}
          currencyId={draft.freightCurrencyId}
          onChange={freightCurrencyId => change({ freightCurrencyId })}
        >
          <View style={styles.freightCurrency}>
            <Text style={!currency && formStyles.placeholder}>{currency?.value ?? t('Currency')}</Text>
            <ChevronDownIcon />
          </View>
        </CurrencyChoice>
      ) : (
        <Text style={formStyles.unit}>{currency?.value}</Text>
      )}
    </TextRow>
  );
}

interface CurrencyChoiceProps {
  label: string;
  options: readonly InstockLookupOption[];
  currencyId: string;
  onChange: (currencyId: string) => void;
  children: ReactNode;
}

/**
 * Wraps whatever is to be pressed, here a whole row or a small label. Ids serve as keys, so the
 * pressed key is the new currency id. With no options it is disabled, as there would be nothing to
 * list.
 */
function CurrencyChoice({ label, options, currencyId, onChange, children }: CurrencyChoiceProps) {
  const t = useTranslate();
  return (
    <PortalCustomDropdown
      accessibilityLabel={t(label)}
      actions={options.map(({ id, value }) => ({ key: id, label: value }))}
      modelValue={currencyId}
      disabled={options.length === 0}
      onSelect={({ key }) => onChange(key)}
    >
      {children}
    </PortalCustomDropdown>
  );
}

/** Chinese names the mark with a word on either side. It takes `t`, which is another one for each language. */
function noticePrefix(_translate: typeof t): string {
  // Looks at the start of the locale, in either case: 'zh-CN' gets the word, 'en' gets an empty
  // text before the mark.
  return /^zh/i.test(appLang.getLocale()) ? '带' : '';
}

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 16,
    paddingVertical: 8,
    backgroundColor: '#FFF5EA',
  },
  noticeText: { flexShrink: 1, fontSize: 13, color: '#C25B00' },
  /** As high as the row: what is brought to the top of the list stays whole. */
  search: { height: 46 },
  freightCurrency: { flexDirection: 'row', alignItems: 'center', gap: 4, minHeight: 44 },
});
