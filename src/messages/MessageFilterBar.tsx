/*
 * Draws the chips for date, status and type beside a reset button. It keeps no filter itself: each
 * choice goes up through a callback, and the new filters come back as props. The two menus are
 * MenuChips, which measure their own labels to find the width of the dropdown. Types arrive from
 * outside and may still be loading or have failed, which changes what the type menu offers.
 */
import { type ReactNode, useState } from 'react';
import { ActivityIndicator, ScrollView, useWindowDimensions, View } from 'react-native';
import { PortalCustomDropdown, type PortalCustomDropdownAction } from '#/ui/anchored/PortalCustomDropdown';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { messageCenterStyles as styles } from './messageCenterStyles';
import type { MessageFilters } from './messageSource';
import { type MessageType, messageTypes } from './messageTypes';

interface Props {
  filters: MessageFilters;
  /**
   * The types on offer now; the name on the chip is looked up in the full messageTypes instead.
   */
  types: readonly MessageType[];
  areTypesLoading: boolean;
  haveTypesFailed: boolean;
  onPickDates: () => void;
  onStatus: (status: MessageFilters['status']) => void;
  /**
   * Undefined stands for all types; the menu's own key 'all' does not leave this component.
   */
  onType: (type: string | undefined) => void;
  onRetryTypes: () => void;
  onReset: () => void;
}

/**
 * Shares the menu with the ids of the types, so no type may have this id, nor 'all'.
 */
const RETRY = 'retry';

export function MessageFilterBar({ filters, types, areTypesLoading, haveTypesFailed, ...actions }: Props) {
  const t = useTranslate();
  // The keys are exactly the values of the status filter; the cast in onSelect relies on that.
  const statuses = [
    { key: 'all', label: t('all') },
    { key: 'unread', label: t('mc_unread') },
    { key: 'read', label: t('mc_read') },
  ] as const;
  // After a failed load the menu holds just two entries, all and the retry, so a chosen type can
  // still be cleared.
  const typeEntries = [
    { key: 'all', label: t('all') },
    ...(haveTypesFailed
      ? [{ key: RETRY, label: t('mc_load_failed') }]
      : types.map(({ id, key }) => ({ key: id, label: t(key) }))),
  ];
  // A type that is no longer offered keeps its name.
  const chosenType = messageTypes.find(({ id }) => id === filters.type);
  // Its label is used for unread and read only; for 'all' the chip shows the filter's general
  // name.
  const chosenStatus = statuses.find(({ key }) => key === filters.status);

  return (
    <View style={styles.filters}>
      <ScrollView
        horizontal={true}
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.chips}
      >
        <Pressable accessibilityRole="button" onPress={actions.onPickDates} style={styles.chip}>
          <Text style={styles.chipText}>{dateRangeText(filters.dateRange) ?? t('date')}</Text>
        </Pressable>
        <MenuChip
          entries={statuses}
          chosen={filters.status}
          onSelect={({ key }) => actions.onStatus(key as MessageFilters['status'])}
        >
          <Text style={styles.chipText}>
            {filters.status === 'all' ? t('state') : (chosenStatus?.label ?? '')}
          </Text>
          <ChevronDownIcon width={12} height={12} color={normalColors.emphasis} />
        </MenuChip>
        <MenuChip
          entries={typeEntries}
          chosen={filters.type ?? 'all'}
          disabled={areTypesLoading}
          onSelect={({ key }) => {
            // A retry is no choice of a type: it leaves the filters as they are.
            if (key === RETRY) actions.onRetryTypes();
            else actions.onType(key === 'all' ? undefined : String(key));
          }}
        >
          <Text style={styles.chipText}>{t(chosenType?.key ?? 'type')}</Text>
          {areTypesLoading ? (
            <ActivityIndicator size="small" color={normalColors.themePrimary} />
          ) : (
            <ChevronDownIcon width={12} height={12} color={normalColors.emphasis} />
          )}
        </MenuChip>
      </ScrollView>
      <Pressable accessibilityRole="button" onPress={actions.onReset} style={styles.reset}>
        <Text style={styles.resetText}>{t('reset')}</Text>
      </Pressable>
    </View>
  );
}

interface MenuChipProps {
  entries: readonly PortalCustomDropdownAction[];
  /**
   * Key of the entry to show as selected; the type menu passes 'all' when no type is set.
   */
  chosen: string;
  disabled?: boolean;
  onSelect: (entry: PortalCustomDropdownAction) => void;
  children: ReactNode;
}

/** Its menu is as wide as the widest label, which is laid out unseen to find out. */
function MenuChip({ entries, chosen, disabled, onSelect, children }: MenuChipProps) {
  const { width: windowWidth } = useWindowDimensions();
  // Undefined until the hidden labels have been laid out. The measure is rounded up, since 120.4
  // cut to 120 could clip the widest label. The labels are held to the window width less 16, so in
  // a window of 360 the menu gets at most 344.
  const [menuWidth, setMenuWidth] = useState<number>();
  return (
    <View style={styles.menuChip}>
      <PortalCustomDropdown
        actions={entries}
        modelValue={chosen}
        align="center"
        disabled={disabled}
        dropdownWidth={menuWidth}
        maxDropdownHeight={320}
        triggerStyle={styles.chip}
        onSelect={onSelect}
      >
        {children}
      </PortalCustomDropdown>
      <View
        pointerEvents="none"
        importantForAccessibility="no-hide-descendants"
        aria-hidden={true}
        onLayout={event => setMenuWidth(Math.ceil(event.nativeEvent.layout.width))}
        style={[styles.measured, { maxWidth: windowWidth - 16 }]}
      >
        {entries.map(({ key, label }) => (
          <Text key={key} numberOfLines={1} style={styles.measuredLabel}>
            {label}
          </Text>
        ))}
      </View>
    </View>
  );
}

/**
 * Gives undefined without a range, which lets the chip fall back to its general label. Months
 * count from 0 in a Date, hence the 1 added: May is 4 and is written as 5. Days and months are not
 * padded, and the local calendar is used.
 */
function dateRangeText(range: MessageFilters['dateRange']): string | undefined {
  if (!range) return undefined;
  const text = (date: Date) => `${date.getFullYear()}/${date.getMonth() + 1}/${date.getDate()}`;
  return `${text(range.startDate)} - ${text(range.endDate)}`;
}
