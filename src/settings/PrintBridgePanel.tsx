/*
 * Shows the details for printing over a bridge: two texts to copy, then a swipeable block for each
 * bridge with its number and a radio button for the default. The panel keeps no state. The data
 * comes from `bridges` and the device's settings, and each copy, addition, deletion or choice goes
 * back through a function of `bridges`, whose confirming question is drawn at the end.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import { DefaultRadioIndicator } from '#/ui/DefaultRadioIndicator';
import { PlusIcon } from '#/ui/icons/PlusIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { SwipeAction } from '#/ui/swipe/SwipeAction';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { LocalPrintConfig } from './localPrintConfig';
import { currentBridgeNo, isDefaultBridge, type VyBridgeItem } from './printBridges';
import { SettingRow } from './SettingRow';
import { CopyIcon } from './settingIcons';
import { settingStyles } from './settingStyles';
import type { PrintBridges } from './usePrintBridges';

interface Props {
  bridges: PrintBridges;
  local: LocalPrintConfig;
}

/** What the print control on a PC asks for, and which bridge this device prints over. */
export function PrintBridgePanel({ bridges, local }: Props) {
  const { bridgeInfo, isLoading } = bridges;
  // This return comes before everything else, so while the bridges load neither the rows nor
  // `bridges.question` are on the screen.
  if (isLoading) {
    return <ActivityIndicator color={normalColors.themePrimary} style={styles.loading} />;
  }
  // Without any info the two texts are empty and there are no bridge rows, yet the panel still
  // draws. The defaults replace undefined fields only, not null ones.
  const { printDomain = '', encodeNo = '', list = [] } = bridgeInfo ?? {};
  // Read once from the device's settings and compared with each bridge below, so the radio buttons
  // follow the settings and not a choice of their own.
  const current = currentBridgeNo(local);
  return (
    <>
      <CopyRow label="ip_address" value={printDomain} onCopy={bridges.copyPrintText} />
      <CopyRow label="terminal_bridge_number" value={encodeNo} onCopy={bridges.copyPrintText} />
      {list.map((bridge, at) => (
        <BridgeRow
          key={bridge.bridgeNo}
          bridge={bridge}
          isDefault={isDefaultBridge(bridge, current)}
          isLast={at === list.length - 1}
          bridges={bridges}
        />
      ))}
      {bridges.question}
    </>
  );
}

interface CopyRowProps {
  label: string;
  value: string;
  onCopy: (text: string) => void;
  isLast?: boolean;
  /** Stands beside the label. */
  children?: ReactNode;
}

/**
 * An empty value gets no copy button, as there would be nothing to copy. The row itself remains,
 * with its label.
 */
function CopyRow({ label, value, onCopy, isLast, children }: CopyRowProps) {
  const t = useTranslate();
  return (
    <SettingRow label={label} isLast={isLast}>
      {children}
      <Text numberOfLines={1} style={settingStyles.value}>
        {value}
      </Text>
      {value !== '' && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t('copy')} ${value}`}
          hitSlop={8}
          onPress={() => onCopy(value)}
          style={({ pressed }) => [styles.copy, pressed && settingStyles.pressed]}
        >
          <CopyIcon />
        </Pressable>
      )}
    </SettingRow>
  );
}

interface BridgeRowProps {
  bridge: VyBridgeItem;
  isDefault: boolean;
  isLast: boolean;
  bridges: PrintBridges;
}

/**
 * One bridge takes two rows inside a single swipe area, so both move together. The button for
 * adding belongs to the list but stands in the last bridge's row: with three bridges, it is the
 * one at index 2.
 */
function BridgeRow({ bridge, isDefault, isLast, bridges }: BridgeRowProps) {
  const t = useTranslate();
  const { bridgeNo } = bridge;
  return (
    <SwipeAction
      right={[
        {
          text: t('delete'),
          backgroundColor: normalColors.danger,
          // Deleting hands over the whole bridge, whereas choosing the default needs just its
          // number.
          onPress: () => bridges.deleteBridge(bridge),
        },
      ]}
      styles={{ actionButton: styles.delete }}
    >
      <CopyRow label="bridge_name" value={bridgeNo} onCopy={bridges.copyPrintText} isLast={true}>
        {isLast && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('add')}
            hitSlop={8}
            onPress={bridges.addBridge}
            style={({ pressed }) => [styles.add, pressed && settingStyles.pressed]}
          >
            <PlusIcon width={16} height={16} />
          </Pressable>
        )}
      </CopyRow>
      <Pressable
        accessibilityRole="radio"
        accessibilityLabel={`${t('default')} ${bridgeNo}`}
        aria-checked={isDefault}
        onPress={() => bridges.setDefaultBridge(bridgeNo)}
        style={({ pressed }) => pressed && settingStyles.pressed}
      >
        <SettingRow label="default" wideLabel={true}>
          <DefaultRadioIndicator isOn={isDefault} />
        </SettingRow>
      </Pressable>
    </SwipeAction>
  );
}

/**
 * The small buttons reach a comfortable touch size through their `hitSlop` of 8 on each side: the
 * add button of 28 by 28 reacts over 44 by 44. Change size and slop together.
 */
const styles = StyleSheet.create({
  loading: { height: 80, backgroundColor: normalColors.white },
  copy: { width: 32, height: 44, alignItems: 'flex-end', justifyContent: 'center' },
  add: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: '#30a46c',
  },
  delete: { width: 60 },
});
