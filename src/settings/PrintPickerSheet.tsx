/*
 * Shows the sheet in which the user picks one or several options of a print setting. It keeps no
 * state: the picker passed in holds the request with its title, mode, options and selected keys. A
 * tap goes to togglePickerOption, the marks follow request.selected, and the title bar either
 * confirms or closes. The sheet is open for as long as there is a request.
 */
import { ScrollView, StyleSheet, useWindowDimensions } from 'react-native';
import { DefaultRadioIndicator } from '#/ui/DefaultRadioIndicator';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { Text } from '#/ui/Text';
import { TickBox } from '#/ui/TickBox';
import { normalColors } from '#/ui/theme';
import type { PrintPicker } from './usePrintPicker';

/** Nothing is applied before "Confirm". */
export function PrintPickerSheet({ picker }: { picker: PrintPicker }) {
  const t = useTranslate();
  const { height } = useWindowDimensions();
  // Added below the last option, so that it can be scrolled clear of the screen's bottom edge.
  const bottomInset = usePortalBottomInset();
  // An undefined request means closed. The popup itself stays mounted and is told by visible,
  // while its content needs the request and is left out without one.
  const { request } = picker;
  return (
    <AutoHeightCustomPopup
      visible={request !== undefined}
      onClose={picker.closePicker}
      animationType="fade"
      overlayOpacity={0.32}
      maxHeight={height * 0.9}
      popupStyle={styles.sheet}
    >
      {request && (
        <>
          <PopupTitleBar
            title={request.title}
            left={{ text: t('close'), onPress: picker.closePicker }}
            right={{ text: t('Confirm'), onPress: picker.confirmPicker }}
          />
          <ScrollView contentContainerStyle={{ paddingBottom: bottomInset }}>
            {request.options.map(option => {
              // Selected is a list in both modes, so one test serves radios and ticks: with ['A4']
              // selected, the option with key 'A4' is checked and 'A5' isn't.
              const checked = request.selected.includes(option.key);
              // The mode only changes how an option looks and is announced. Whether a tap replaces
              // the selection or adds to it is up to togglePickerOption.
              const isSingle = request.mode === 'single';
              return (
                <Pressable
                  key={option.key}
                  accessibilityRole={isSingle ? 'radio' : 'checkbox'}
                  accessibilityLabel={option.label}
                  aria-checked={checked}
                  onPress={() => picker.togglePickerOption(option)}
                  style={({ pressed }) => [styles.option, pressed && styles.pressed]}
                >
                  {isSingle ? (
                    <DefaultRadioIndicator isOn={checked} />
                  ) : (
                    <TickBox checked={checked} filled={true} />
                  )}
                  <Text style={styles.label}>{option.label}</Text>
                </Pressable>
              );
            })}
          </ScrollView>
        </>
      )}
    </AutoHeightCustomPopup>
  );
}

/**
 * The sheet clips its content, as the rows would otherwise paint over the rounded top corners.
 * Options have a minimum height and no fixed one, so a long label can wrap and make its row
 * taller.
 */
const styles = StyleSheet.create({
  sheet: {
    overflow: 'hidden',
    borderTopLeftRadius: 9,
    borderTopRightRadius: 9,
    backgroundColor: normalColors.white,
  },
  option: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 50,
    gap: 10,
    paddingHorizontal: 16,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  pressed: { backgroundColor: normalColors.pageBgColor },
  label: { flexShrink: 1, fontSize: 16, color: normalColors.emphasis },
});
