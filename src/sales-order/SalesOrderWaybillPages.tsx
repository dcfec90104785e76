/*
 * Asks for one page out of a numbered grid and reports the choice. The same grid is put into one
 * of two frames: a window of its own, or a popup within the present one. The frames differ in who
 * closes them after a choice: the window closes itself, while the popup stays open until its owner
 * hides it, which lets several pages be chosen in a row. Visibility belongs to the owner in both
 * cases.
 */
import { Modal, ScrollView, StyleSheet, View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  visible: boolean;
  /**
   * With 0 the grid is empty and just the title and the cancel button remain.
   */
  pageCount: number;
  /** For a sheet that has a window of its own: a popup would lie below it. */
  nativeModal: boolean;
  /** In place of the usual one. */
  title?: string;
  onClose: () => void;
  /** Without it a press beside the popup does nothing. */
  onMaskPress?: () => void;
  /** Counted from 1. */
  onSelect: (page: number) => void;
}

/** Asks which page of a waybill to print. */
export function SalesOrderWaybillPages({
  visible,
  pageCount,
  nativeModal,
  title,
  onClose,
  onMaskPress,
  onSelect,
}: Props) {
  // This frame doesn't use onMaskPress, and its backdrop takes no presses. It is left by
  // cancelling, by choosing a page, or by the system's back action through onRequestClose.
  if (nativeModal) {
    return (
      <Modal transparent={true} statusBarTranslucent={true} visible={visible} onRequestClose={onClose}>
        <View style={styles.backdrop}>
          <View style={styles.box}>
            <Pages
              title={title}
              pageCount={pageCount}
              onClose={onClose}
              onSelect={page => {
                // Closing comes first, so the owner has been told to hide the question before the
                // work for the chosen page begins.
                onClose();
                onSelect(page);
              }}
            />
          </View>
        </View>
      </Modal>
    );
  }
  // onSelect is passed on as it is, without a close, so the question remains for the next page. A
  // press beside the popup doesn't close it by itself either; it is just reported if onMaskPress
  // is given.
  return (
    <AutoHeightCustomPopup
      visible={visible}
      position="center"
      center={true}
      maskClosable={false}
      onMaskPress={onMaskPress}
      popupStyle={styles.popup}
      onClose={onClose}
    >
      <Pages title={title} pageCount={pageCount} onClose={onClose} onSelect={onSelect} />
    </AutoHeightCustomPopup>
  );
}

/**
 * Picked from the outer props, so that both frames and the grid keep the same types.
 */
type PagesProps = Pick<Props, 'title' | 'pageCount' | 'onClose' | 'onSelect'>;

function Pages({ title, pageCount, onClose, onSelect }: PagesProps) {
  const t = useTranslate();
  // Pages count from 1 while the index counts from 0: a pageCount of 3 gives 1, 2, 3.
  const pages = Array.from({ length: pageCount }, (_, index) => index + 1);
  return (
    <View style={styles.content}>
      <Text style={styles.title}>{title ?? t('select_page_no')}</Text>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.pages}>
        {pages.map(page => (
          <View key={page} style={styles.cell}>
            <Pressable
              accessibilityRole="button"
              kind="waybill page"
              pauses={true}
              onPress={() => onSelect(page)}
              style={styles.page}
            >
              <Text style={styles.pageText}>{String(page)}</Text>
            </Pressable>
          </View>
        ))}
      </ScrollView>
      <Pressable accessibilityRole="button" onPress={onClose} style={styles.cancel}>
        <Text style={styles.cancelText}>{t('Cancel')}</Text>
      </Pressable>
    </View>
  );
}

/**
 * Cells of 25% make four pages a row. A row is 42 + 2 × 6 = 54 high, so four rows take 216 and fit
 * into the 260 of the scroll area, while a fifth makes 270: from 17 pages on the grid scrolls.
 * flexGrow 0 keeps the area no higher than its content when there are few pages.
 */
const styles = StyleSheet.create({
  backdrop: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0, 0, 0, 0.5)',
  },
  box: { width: '85%', borderRadius: 8, backgroundColor: normalColors.white },
  popup: { borderRadius: 8 },
  content: { padding: 16 },
  title: { marginBottom: 12, fontSize: 17, textAlign: 'center' },
  scroll: { flexGrow: 0, maxHeight: 260 },
  pages: { flexDirection: 'row', flexWrap: 'wrap' },
  cell: { width: '25%', padding: 6 },
  page: {
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: normalColors.themePrimary,
    borderRadius: 5,
  },
  pageText: { color: normalColors.themePrimary, fontSize: 16 },
  cancel: { height: 42, marginTop: 12, alignItems: 'center', justifyContent: 'center' },
  cancelText: { color: normalColors.grayText, fontSize: 16 },
});
