/*
 * Draws the dropdown for an order's currency and keeps the currency texts of the draft filled in.
 * The ids come from the company's config, with the draft's own id added where it is not among
 * them; a hook looks them up in the phone's database. The result feeds both the menu and an effect
 * that writes a missing name, symbol or default currency into the draft. A choice by hand first
 * asks the page to keep the typed prices and then changes the draft.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { ChangeDraft, OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import { firstConfigText } from '#/order/lines/configReading';
import {
  type CurrencyOption,
  currencySymbolForIdOrNo,
  fetchSalesOrderCurrenciesByIds,
  isUsableCurrencyId,
  resolveSalesOrderDefaultCurrency,
  splitSalesOrderCurrencyIds,
} from '#/order/lines/currencies';
import { salesOrderUsesMultipleCurrencies } from '#/order/lines/salesOrderPolicies';
import { CurrencyOptionCheck } from '#/order/workflow/page/CurrencyOptionCheck';
import { PortalCustomDropdown } from '#/ui/anchored/PortalCustomDropdown';
import { KeyboardArrowDownIcon } from '#/ui/icons/KeyboardArrowDownIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  draft: Pick<OrderDraft, 'currencyId' | 'currencyName' | 'currencySymbol'>;
  mode: OrderMode;
  onDraftChange: ChangeDraft;
  /** Prices in the cart were typed in the former currency's figures, and stay. */
  preserveProductPrices: () => void;
  editable: boolean;
  /** A restored order keeps what it was stored with. */
  preserveDraftValues: boolean;
}

/** The order's currency, where the company sells in several. */
export function SalesOrderCurrencyTab(props: Props) {
  const { draft, editable, preserveDraftValues, onDraftChange, preserveProductPrices } = props;
  const t = useTranslate();
  const { objectForNestedKeyPath: read } = useAppFixedConfig();
  const currencyId = draft.currencyId.trim();
  const sold = splitSalesOrderCurrencyIds(
    firstConfigText(read, ['config.client_currency', 'client_currency']),
  );
  // A currency outside the company's list is still looked up, so that its name can be shown. With
  // 1 and 2 sold and a draft in 5, the hook is asked for "1,2,5", while the menu goes on offering
  // 1 and 2.
  const isForeign = isUsableCurrencyId(currencyId) && !sold.includes(currencyId);
  const options = useCurrencies((isForeign ? [...sold, currencyId] : sold).join());
  const own = options.find(({ id }) => id === currencyId);

  // The page itself gives a new order its currency, by id alone.
  const missing = preserveDraftValues
    ? undefined
    : missingCurrencyTexts(draft, own, resolveSalesOrderDefaultCurrency(read).id, options);
  // Sees the newest patch and callback without either being a dependency, so a new callback from
  // the parent does not write again. The source tells this patch from the user's own choice, which
  // is sent without one.
  const complete = useEffectEvent(() => {
    if (missing) onDraftChange(missing, { source: 'system' });
  });
  // The patch is a new object at each render, so the effect compares its text. Once the draft has
  // taken the patch, nothing is missing and the effect has nothing to write.
  const missingTexts = JSON.stringify(missing);
  useEffect(() => complete(), [missingTexts]);

  // Must stay below the hooks, which React needs in the same order at each render.
  if (!salesOrderUsesMultipleCurrencies()) return null;

  // Leaves out a foreign currency that was looked up only for its name. Until the lookup answers,
  // or if it fails, the bare ids are offered.
  const known = options.filter(({ id }) => sold.includes(id));
  const entries =
    known.length > 0
      ? known.map(({ id, value }) => ({ key: id, label: value }))
      : sold.map(id => ({ key: id, label: id }));
  // A stored name that is only the field's label counts as no name: currency 2 named "Currency"
  // shows "2" until the lookup brings its text.
  const placeholders = ['币种', 'Currency', t('Currency name')];
  const name = draft.currencyName.trim();
  const stored = isUsableCurrencyId(currencyId)
    ? (placeholders.includes(name) ? '' : name) || currencyId
    : '';
  // The looked-up text comes first. Failing that, a restored order shows its stored name even when
  // empty; another shows its name, its id or, without a currency, the first entry.
  const shown = own?.value ?? (preserveDraftValues ? draft.currencyName : stored || entries[0]?.label);

  return (
    <PortalCustomDropdown
      actions={entries}
      modelValue={currencyId}
      disabled={!editable || entries.length === 0}
      dropdownWidth={150}
      matchTriggerWidth={false}
      selectedIndicator={<CurrencyOptionCheck />}
      accessibilityLabel={t('Currency name')}
      onSelect={({ key, label }) => {
        // The menu may have been open when the order was paid.
        if (!editable) return;
        // Before the lookup has answered, the entry's label is the id itself. It then serves as
        // the name, and the symbol is derived from the label or the key.
        const { id, value, symbol } = options.find(option => option.id === key) ?? {
          id: key,
          value: label,
          symbol: currencySymbolForIdOrNo(label) || currencySymbolForIdOrNo(key),
        };
        preserveProductPrices();
        onDraftChange({ currencyId: id, currencyName: value, currencySymbol: symbol });
      }}
    >
      <View style={styles.trigger}>
        <Text numberOfLines={1} style={styles.text}>
          {shown ?? ''}
        </Text>
        {editable && <KeyboardArrowDownIcon />}
      </View>
    </PortalCustomDropdown>
  );
}

/** The code and the symbol from the phone's database; an order without a currency gets the company's. */
function missingCurrencyTexts(
  draft: Props['draft'],
  own: CurrencyOption | undefined,
  defaultId: string,
  options: readonly CurrencyOption[],
): OrderDraftPatch | undefined {
  // With a currency set, only its texts are brought in line, both together if either differs. An
  // id the lookup does not know leaves the draft alone.
  if (isUsableCurrencyId(draft.currencyId)) {
    if (!own || (draft.currencyName === own.value && draft.currencySymbol === own.symbol)) return undefined;
    return { currencyName: own.value, currencySymbol: own.symbol };
  }
  if (!isUsableCurrencyId(defaultId)) return undefined;
  // The default may not be looked up yet; its id then stands in for the name, and the branch above
  // replaces it when the text arrives.
  const known = options.find(({ id }) => id === defaultId);
  return {
    currencyId: defaultId,
    currencyName: known?.value ?? defaultId,
    currencySymbol: known?.symbol ?? currencySymbolForIdOrNo(defaultId),
  };
}

/**
 * Takes the ids as one joined string, because a new array at each render would start the lookup
 * again each time.
 */
function useCurrencies(ids: string): readonly CurrencyOption[] {
  const { executeSql } = useAppNativeChannel();
  const [read, setRead] = useState<{ ids: string; options: readonly CurrencyOption[] }>();
  useEffect(() => {
    // Set to false on unmount or when the ids change, so a late answer cannot replace a newer one.
    let isWanted = true;
    fetchSalesOrderCurrenciesByIds(executeSql, splitSalesOrderCurrencyIds(ids))
      .catch(() => [])
      .then(options => {
        if (isWanted) setRead({ ids, options });
      });
    return () => {
      isWanted = false;
    };
  }, [executeSql, ids]);
  // Right after a change of ids the state still holds the former answer; comparing the ids keeps
  // it from being used for the new ones.
  return read?.ids === ids ? read.options : noCurrencies;
}

const noCurrencies: readonly CurrencyOption[] = [];

const styles = StyleSheet.create({
  trigger: { flexDirection: 'row', alignItems: 'center', gap: 2, minHeight: 44, paddingLeft: 6 },
  text: { maxWidth: 60, color: normalColors.themePrimary, fontSize: 16 },
});
