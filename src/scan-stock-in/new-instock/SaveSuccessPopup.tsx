/*
 * Shows a sheet after a successful save, with the stock-in's number and the choices that follow.
 * The owner opens and closes it through the ref; a choice here just calls back. Going on scanning
 * has its own callback, and the other choices name the page to open. A press beside the sheet
 * opens the details, so that the user isn't left on a form that has been saved.
 */
import type { Ref } from 'react';
import { StyleSheet } from 'react-native';
import { printOrderPicture, wechatPicture, whatsappPicture } from '#/assets/appPictures';
import { SaveSuccessIcon } from '#/ui/icons/SaveSuccessIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { MoreActionSheet, type MoreActionSheetHandle } from '#/ui/sheet/MoreActionSheet';
import { MoreActionSheetMenuContent } from '#/ui/sheet/MoreActionSheetMenuContent';
import { Text } from '#/ui/Text';
import { normalColors, normalStyles } from '#/ui/theme';
import type { InstockPage } from './instockPages';

interface Props {
  /**
   * Handed straight to the sheet, so its holder gets the sheet's own handle.
   */
  ref: Ref<MoreActionSheetHandle>;
  /** Of the stored stock-in; may be empty. */
  instockNo: string;
  onOpenPage: (page: InstockPage) => void;
  /**
   * The sheet is still open when this is called; the caller closes it.
   */
  onScanNext: () => void;
}

/** What to do next, once the stock-in has been stored. */
export function SaveSuccessPopup({ ref, instockNo, onOpenPage, onScanNext }: Props) {
  const t = useTranslate();
  // The keys of the actions below serve as page names, so they must be values of InstockPage: the
  // cast keeps the compiler from noticing one that isn't. 'scan' is no page and is sorted out
  // before it gets here.
  const open = ({ key }: { key: string }) => onOpenPage(key as InstockPage);
  return (
    <MoreActionSheet
      ref={ref}
      onMaskPress={() => onOpenPage('detail')}
      overlayOpacity={0.58}
      showCloseButton={false}
      popupStyle={styles.sheet}
      overlayContent={
        <>
          <SaveSuccessIcon />
          <Text style={normalStyles.saveSuccessTitle}>{t('Save success')}</Text>
          {instockNo !== '' && <Text style={normalStyles.saveSuccessNo}>{instockNo}</Text>}
        </>
      }
    >
      <MoreActionSheetMenuContent
        primaryActions={[
          { key: 'list', label: t('List') },
          { key: 'detail', label: t('details') },
          { key: 'scan', label: t('instock_continue_scan'), emphasized: true },
        ]}
        actions={[
          { key: 'wechat', label: t('wechat'), icon: wechatPicture },
          { key: 'whatsapp', label: 'WhatsApp', icon: whatsappPicture },
        ]}
        printActions={[{ key: 'print', label: t('Purchase_order'), icon: printOrderPicture }]}
        printTitle={t('Print')}
        language=""
        showLanguageSelector={false}
        onPrimaryActionPress={action => (action.key === 'scan' ? onScanNext() : open(action))}
        onActionPress={open}
        onPrintActionPress={open}
      />
    </MoreActionSheet>
  );
}

const styles = StyleSheet.create({
  sheet: { backgroundColor: normalColors.pageBg, borderTopLeftRadius: 8, borderTopRightRadius: 8 },
});
