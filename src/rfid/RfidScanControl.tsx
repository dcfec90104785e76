import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { EntryButtonGradient } from '#/ui/EntryButtonGradient';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { RfidDeductionToggle } from './RfidDeductionToggle';
import { RfidExceptionButton } from './RfidExceptionButton';
import { ScanSignal } from './ScanSignal';

interface Props {
  /** Without it the control keeps its own state; so does `deductionEnabled`. */
  scanActive?: boolean;
  deductionEnabled?: boolean;
  exceptionCount?: number;
  showDeduction?: boolean;
  /** Height without the deduction switch. */
  compactHeight?: number;
  showActiveGradient?: boolean;
  /** With the state that the press asks for. */
  onScanPress?: (active: boolean) => void;
  onDeductionChange?: (enabled: boolean) => void;
  onExceptionPress?: () => void;
}

/** Starts and stops the reading of tags. */
export const RfidScanControl = memo(function RfidScanControl({
  exceptionCount = 0,
  showDeduction = true,
  compactHeight = 50,
  showActiveGradient = true,
  ...props
}: Props) {
  const t = useTranslate();
  const [isScanning, askForScan] = useOwnOrGiven(props.scanActive, props.onScanPress);
  const [isDeducting, askForDeduction] = useOwnOrGiven(props.deductionEnabled, props.onDeductionChange);
  const text = isScanning ? t('stop_scanning') : t('scan_rfid');
  return (
    <View
      testID="rfid-scan-control"
      style={[
        styles.control,
        showDeduction ? styles.full : { height: compactHeight },
        isScanning && styles.scanning,
      ]}
    >
      {(!isScanning || showActiveGradient) && <EntryButtonGradient active={isScanning} />}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={text}
        onPress={() => askForScan(!isScanning)}
        style={({ pressed }) => [styles.scanRow, pressed && styles.pressed]}
      >
        <Text
          numberOfLines={1}
          adjustsFontSizeToFit={true}
          minimumFontScale={0.7}
          style={[styles.text, !showDeduction && styles.compactText, isScanning && styles.scanningText]}
        >
          {text}
        </Text>
        {isScanning && <ScanSignal />}
      </Pressable>
      {exceptionCount > 0 && <RfidExceptionButton overlay={true} onPress={props.onExceptionPress} />}
      {showDeduction && (
        <View style={[styles.deductionRow, isScanning && styles.scanningDivider]}>
          <RfidDeductionToggle
            checked={isDeducting}
            active={isScanning}
            onPress={() => askForDeduction(!isDeducting)}
          />
        </View>
      )}
    </View>
  );
});

function useOwnOrGiven(
  given: boolean | undefined,
  onAsk: ((value: boolean) => void) | undefined,
): [boolean, (value: boolean) => void] {
  const [own, setOwn] = useState(false);
  const ask = (value: boolean) => {
    if (given === undefined) setOwn(value);
    onAsk?.(value);
  };
  return [given ?? own, ask];
}

const styles = StyleSheet.create({
  control: { flex: 1, overflow: 'hidden', borderRadius: 5, backgroundColor: '#E6F0FF' },
  full: { height: 60, borderWidth: 1, borderColor: '#C7DEFE' },
  scanning: { borderColor: '#22B275', backgroundColor: '#22B275' },
  scanRow: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 3 },
  pressed: { opacity: 0.7 },
  text: { fontSize: 15, fontWeight: '500', color: normalColors.emphasis },
  compactText: { fontSize: 17, fontWeight: '600', color: '#3E4666' },
  scanningText: { fontWeight: '600', color: normalColors.white },
  deductionRow: {
    height: 24,
    // The switch is higher; what lies above belongs to the scan.
    overflow: 'hidden',
    justifyContent: 'center',
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: '#C7DEFE',
  },
  scanningDivider: { borderTopColor: 'rgba(255, 255, 255, 0.45)' },
});
