/*
 * Shows the freight currency as plain text, or as a dropdown when more than one id is offered. The
 * ids are looked up as full options, which fill the dropdown. If there is no choice and no
 * currency is set yet, the one option found is reported through `onSelect`, just as a press would
 * report it. The chosen currency itself is held by the parent.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { fetchInstockCurrenciesByIds, type InstockLookupOption } from '#/instock-lookups/instockLookups';
import { PortalCustomDropdown } from '#/ui/anchored/PortalCustomDropdown';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  currencyId: string;
  currencyName: string;
  currencyIds: readonly string[];
  onSelect: (currency: InstockLookupOption) => void;
}

/** In which currency the freight is paid. The only one there is chooses itself. */
export function StockInFreightCurrencySelector({ currencyId, currencyName, currencyIds, onSelect }: Props) {
  const t = useTranslate();
  const [currencies, setCurrencies] = useState<readonly InstockLookupOption[]>([]);
  // The effect depends on this text, not on the array: a new array with the same ids on a later
  // render must not fetch again.
  const wantedIds = currencyIds.join(',');
  const isChoice = currencyIds.length > 1;

  useEffect(() => {
    // Turned off when the ids change or the component goes, so that a late answer for earlier ids
    // does not replace the newer options.
    let isWanted = true;
    // Splitting an empty text would give one empty id, hence the separate empty list.
    fetchInstockCurrenciesByIds(wantedIds === '' ? [] : wantedIds.split(','))
      .then(found => {
        if (isWanted) setCurrencies(found);
      })
      .catch(error => console.warn('[StockInOrder] fetch freight currency options failed:', error));
    return () => {
      isWanted = false;
    };
  }, [wantedIds]);

  // Asking for an empty `currencyId` protects a currency that is already set, and ends the
  // automatic choice as soon as the parent has stored one.
  const only = !isChoice && currencyId === '' && currencies.length === 1 ? currencies[0] : undefined;
  // Lets the effect call the latest `onSelect` without running again whenever the parent passes a
  // new function.
  const selectOnly = useEffectEvent(onSelect);
  useEffect(() => {
    if (only) selectOnly(only);
  }, [only]);

  if (!isChoice) return <Text style={styles.name}>{currencyName}</Text>;
  return (
    <PortalCustomDropdown
      modelValue={currencyId}
      actions={currencies.map(({ id, value }) => ({ key: id, label: value }))}
      disabled={currencies.length === 0}
      matchTriggerWidth={false}
      dropdownWidth={82}
      accessibilityLabel={t('Freight currency')}
      onSelect={({ key }) => {
        const chosen = currencies.find(({ id }) => id === key);
        if (chosen) onSelect(chosen);
      }}
    >
      <View style={styles.trigger}>
        <Text style={styles.text}>{currencyName || t('Currency')}</Text>
        <ChevronDownIcon width={12} height={12} />
      </View>
    </PortalCustomDropdown>
  );
}

const styles = StyleSheet.create({
  name: { minWidth: 56, marginLeft: 8, fontSize: 16, textAlign: 'right', color: normalColors.emphasis },
  trigger: {
    minWidth: 56,
    height: 48,
    marginLeft: 8,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 4,
  },
  text: { fontSize: 16, color: normalColors.emphasis },
});
