/*
 * Shows one association row in a popup, with buttons to confirm or to step to the previous or next
 * row. These three go through `afterTyping`, which waits for `leaveFields` before it calls the
 * owner, whereas closing calls off such a wait. Edits go straight from the card to the owner
 * through the callbacks in `card`. The popup's own state is the picture being previewed and the
 * guard for a pending step.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { productOriginalImageUrl } from '#/config/productImageUrls';
import {
  type AssociationProductAutocomplete,
  type FactoryClassId,
  getInstockModeConfig,
} from '#/instock-lookups/instockModes';
import { Button } from '#/ui/Button';
import { ImageViewer } from '#/ui/image/ImageViewer';
import { useScrolledFields } from '#/ui/keyboard/useScrolledFields';
import { useTranslate } from '#/ui/language/useTranslate';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { normalColors } from '#/ui/theme';
import { latestOnly } from '#/utils/latestOnly';
import { useSameFunction } from '#/utils/useSameFunction';
import type { AssociationCardActions } from './AssociationCardActions';
import { AssociationColumnTitles } from './AssociationColumnTitles';
import { AssociationProductCard } from './AssociationProductCard';
import type { AssociationCardSettings } from './AssociationProductVirtualItem';
import type { AssociationRow } from './AssociationRow';
import { AssociationFieldScroll } from './associationFieldScroll';
import { associationPopupStyles } from './associationPopupStyles';
import type { AssociationPricePermissions } from './associationRules';
import { leaveFields } from './leaveFields';

export interface AssociationEditPopupProps extends AssociationCardActions {
  /** The sheet is open while there is one. */
  row: AssociationRow | null | undefined;
  /**
   * With neither this nor `showNext` the footer is left out altogether.
   */
  showPrev: boolean;
  showNext: boolean;
  permissions: AssociationPricePermissions;
  supplierId: string;
  /** The products offered are those of the supplier alone. */
  productFactoryEnabled: boolean;
  showSupplierImageIndex?: boolean;
  /** What is taken in; garments when absent, like the following. */
  factoryClassId?: FactoryClassId;
  associationProductAutocomplete?: AssociationProductAutocomplete;
  /**
   * A key for the translation, not the finished title.
   */
  associationTitleKey?: string;
  showSize?: boolean;
  /** Any number when absent. */
  purchasePriceDecimalPlaces?: number;
  /**
   * Called at once, without waiting for the field in use. The owner has to clear `row` then, as
   * the sheet's visibility follows from it alone.
   */
  onClose: () => void;
  /** This and the next two are called once the text of the field in use has been handed over. */
  onConfirm: () => void;
  onPrev: () => void;
  onNext: () => void;
}

/**
 * Read once when the module loads, and used where the owner names no product search.
 */
const garments = getInstockModeConfig().associationProductAutocomplete;
const GAP = 10;
const FIELD_HEIGHT = 36;

/** Says what the supplier's products are here, one at a time. The owner keeps the rows and shows each change. */
export function AssociationEditPopup({
  row,
  showPrev,
  showNext,
  associationTitleKey = 'instock_product_association',
  showSize,
  onClose,
  onConfirm,
  onPrev,
  onNext,
  ...card
}: AssociationEditPopupProps) {
  const t = useTranslate();
  const bottomInset = usePortalBottomInset();
  const [preview, setPreview] = useState<string>();
  // `latestOnly` is passed as the initializer, so one guard serves all presses for as long as the
  // component is mounted.
  const [leaving] = useState(latestOnly);
  // Should the popup be unmounted during the wait, the pending action is dropped and doesn't reach
  // an owner that has moved on.
  useEffect(() => leaving.cancel, [leaving]);

  // Called by the time the owner has what was typed.
  const confirm = useSameFunction(onConfirm);
  const goBack = useSameFunction(onPrev);
  const goOn = useSameFunction(onNext);
  // Two quick presses on the next button move on by one row: the second makes the first outdated,
  // and only the latest runs its action. Pass one of the wrapped callbacks above, since one taken
  // directly at the press may still hold the rows from before the last edit.
  async function afterTyping(action: () => void) {
    const isCurrent = leaving.next();
    await leaveFields();
    if (isCurrent()) action();
  }
  // Cancels first, so that a confirm or a step still waiting for the field can't run after the
  // sheet has been closed.
  function close() {
    leaving.cancel();
    onClose();
  }

  return (
    <>
      <AutoHeightCustomPopup
        visible={row != null}
        onClose={close}
        popupStyle={[associationPopupStyles.popup, { paddingBottom: bottomInset }]}
      >
        <PopupTitleBar
          title={t(associationTitleKey)}
          left={{ text: t('close'), onPress: close }}
          right={{ text: t('Confirm'), onPress: () => afterTyping(confirm) }}
        />
        {row && (
          <>
            <AssociationColumnTitles />
            <CardForm
              // The next product begins at its top.
              key={row.upstream.key}
              row={row}
              showSize={showSize}
              card={{
                ...card,
                associationProductAutocomplete: card.associationProductAutocomplete ?? garments,
                // Setting this mounts the viewer beside the popup, not inside it; clearing it
                // takes the viewer away.
                onPreviewImage: url => setPreview(productOriginalImageUrl(url)),
              }}
            />
          </>
        )}
        {(showPrev || showNext) && (
          <View style={styles.footer}>
            {showPrev && (
              <Button
                text={t('instock_prev_item')}
                outlined={true}
                onPress={() => afterTyping(goBack)}
                style={styles.button}
              />
            )}
            {showNext && (
              <Button text={t('instock_next_item')} onPress={() => afterTyping(goOn)} style={styles.button} />
            )}
          </View>
        )}
      </AutoHeightCustomPopup>
      {preview !== undefined && (
        <ImageViewer visible={true} images={[preview]} onClose={() => setPreview(undefined)} />
      )}
    </>
  );
}

interface CardFormProps {
  row: AssociationRow;
  showSize?: boolean;
  card: AssociationCardSettings;
}

/**
 * A component of its own, so that the `key` given above renews the scroll view and the state of
 * `useScrolledFields` together. The hook and the ScrollView must share one ref, and `scroll` goes
 * down by context, because the fields that register with it sit deep inside the card.
 */
function CardForm(props: CardFormProps) {
  const scrollView = useRef<ScrollView>(null);
  const { frame, scroller, spacer, scroll } = useScrolledFields({
    scrollable: scrollView,
    fieldHeight: FIELD_HEIGHT,
    gap: GAP,
  });
  return (
    <View {...frame}>
      <AssociationFieldScroll value={scroll}>
        <ScrollView {...scroller} ref={scrollView}>
          <AssociationProductCard {...props} />
          <View {...spacer} />
        </ScrollView>
      </AssociationFieldScroll>
    </View>
  );
}

/**
 * With `flex: 1` a single button fills the footer, and two share it evenly.
 */
const styles = StyleSheet.create({
  footer: {
    flexDirection: 'row',
    gap: 12,
    padding: 12,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
  },
  button: { flex: 1 },
});
