/*
 * Puts the print settings page together: `usePrintSettings` holds the form, and the hooks for
 * bridges, choices and saving all work on that one object. Values flow down into the two sections
 * and changes come back through the hooks. Refresh and save sit in the navigation header, outside
 * this component's own tree, and are handed over by an effect. The picker lies over the page and
 * is shared with the choices, which receive it as an argument.
 */
import { useLayoutEffect, useState } from 'react';
import { ActivityIndicator, Keyboard, ScrollView, View } from 'react-native';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { HeaderNextButton } from '#/ui/header/HeaderNextButton';
import { CustomBackButton } from '#/ui/header/navigationHeader';
import { ResetIcon } from '#/ui/icons/ResetIcon';
import { useRevealFocusedInput } from '#/ui/keyboard/useRevealFocusedInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import type { ScreenProps } from '#/ui/ScreenProps';
import { normalColors } from '#/ui/theme';
import { LocalSettings } from './LocalSettings';
import { PrintOptionSections } from './PrintOptionSections';
import { PrintPickerSheet } from './PrintPickerSheet';
import { settingStyles as styles } from './settingStyles';
import { usePrintBridges } from './usePrintBridges';
import { usePrintChoices } from './usePrintChoices';
import { usePrintPicker } from './usePrintPicker';
import { usePrintSettings } from './usePrintSettings';
import { usePrintSettingsSave } from './usePrintSettingsSave';

/**
 * Adds this route to the app's list of route parameters by declaration merging;
 * `ScreenProps<'PrintDynamicSetting'>` below relies on it. The route takes no parameters.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    PrintDynamicSetting: undefined;
  }
}

/**
 * Added to the inset and the keyboard's height: with an inset of 34 and a keyboard of 300, the
 * content ends with 346 of free space.
 */
const END_SPACE = 12;

/** How this device prints, and what the account's documents contain. */
export function PrintDynamicSetting({ navigation }: ScreenProps<'PrintDynamicSetting'>) {
  const t = useTranslate();
  const bottomInset = usePortalBottomInset();
  const form = usePrintSettings();
  const bridges = usePrintBridges(form);
  const picker = usePrintPicker();
  const choices = usePrintChoices(form, picker);
  const { isSaving, isSaved, savePrintSettings, goBack } = usePrintSettingsSave(navigation, form, bridges);
  const { scrollViewRef, contentRef, ...scroll } = useRevealFocusedInput({ align: 'nearest' });
  const [isReloading, setReloading] = useState(false);
  const { isLoading, loadPrintSettings } = form;
  // Locks both header buttons, so a save can't start while settings load, nor a reload during a
  // save.
  const isBusy = isLoading || isSaving;

  async function reloadPrintSettings(): Promise<void> {
    Keyboard.dismiss();
    // Set before loading begins, so that the page stays under an overlay and isn't replaced by the
    // large spinner. The overlay goes only after the bridges have been tried as well.
    setReloading(true);
    await loadPrintSettings();
    await bridges.loadMissingBridges();
    setReloading(false);
  }
  // A layout effect sets the header before the screen is painted. The handlers must stay among the
  // dependencies, or the header would go on calling those of an earlier render, with outdated
  // settings.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerLeft: () => <CustomBackButton onPress={goBack} />,
      headerRight: () => (
        <View style={styles.headerActions}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('Refresh')}
            disabled={isBusy}
            hitSlop={{ top: 8, left: 8, right: 8 }}
            onPress={reloadPrintSettings}
            style={[styles.reload, isBusy && styles.dimmed]}
          >
            <ResetIcon color={normalColors.white} width={22} height={22} />
          </Pressable>
          <HeaderNextButton
            label={t(isSaving && !isSaved ? 'Saving' : 'Preservation')}
            disabled={isBusy}
            onPress={savePrintSettings}
          />
        </View>
      ),
    });
  }, [navigation, t, isBusy, isSaving, isSaved, reloadPrintSettings, savePrintSettings, goBack]);

  // Only a load that Refresh didn't start hides the page. A reload keeps it mounted, and with it
  // the scroll position.
  if (isLoading && !isReloading) {
    return <ActivityIndicator size="large" color={normalColors.themePrimary} style={styles.loading} />;
  }
  // A touch on the content puts the keyboard away, apart from fields that keep their touches to
  // themselves. Overlay and picker stand beside the scroll view, so they don't scroll along.
  return (
    <View style={styles.page}>
      <ScrollView
        ref={scrollViewRef}
        keyboardShouldPersistTaps="handled"
        onScrollBeginDrag={() => Keyboard.dismiss()}
        scrollEventThrottle={16}
        onScroll={scroll.onScroll}
        onContentSizeChange={scroll.onContentSizeChange}
        contentContainerStyle={{ paddingBottom: END_SPACE + bottomInset + scroll.keyboardHeight }}
      >
        <View ref={contentRef} collapsable={false} onTouchStart={() => Keyboard.dismiss()}>
          <LocalSettings form={form} choices={choices} bridges={bridges} reveal={scroll.reveal} />
          <PrintOptionSections settings={form.settings} choices={choices} />
        </View>
      </ScrollView>
      <LoadingOverlay visible={isReloading} backgroundColor="rgba(255, 255, 255, 0.45)" />
      <PrintPickerSheet picker={picker} />
    </View>
  );
}
