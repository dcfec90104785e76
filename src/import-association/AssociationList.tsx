/*
 * Draws the products of a supplier's document as a virtualised list of card lines and lets the
 * user edit them. The rows stay with the owner: they come in as props, are cut into list items
 * together with `shownKeys`, the permissions and the size setting, and each line gets its item
 * plus one common `card`. Edits leave through the actions in `card`, which `useAssociationEditing`
 * makes from the same props. An owner that wants the finished rows first awaits `leaveFields` and
 * then `settled` on the handle.
 */
import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { noDataPicture } from '#/assets/appPictures';
import { productOriginalImageUrl } from '#/config/productImageUrls';
import { getInstockModeConfig } from '#/instock-lookups/instockModes';
import { useAppStore } from '#/store/useAppStore';
import { EmptyFill } from '#/ui/fill/EmptyFill';
import { ImageViewer } from '#/ui/image/ImageViewer';
import { useScrolledFields } from '#/ui/keyboard/useScrolledFields';
import { useTranslate } from '#/ui/language/useTranslate';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { Text } from '#/ui/Text';
import { useSameFunction } from '#/utils/useSameFunction';
import { AssociationColumnTitles } from './AssociationColumnTitles';
import { AssociationProductVirtualItem } from './AssociationProductVirtualItem';
import type { AssociationRow } from './AssociationRow';
import { AssociationFieldScroll } from './associationFieldScroll';
import { type AssociationListItem, createAssociationItemSource } from './associationListItems';
import type { AssociationPricePermissions } from './associationRules';
import { leaveFields } from './leaveFields';
import { type AssociationEditingOptions, useAssociationEditing } from './useAssociationEditing';

export interface AssociationListHandle {
  /** Ends typing; once it settles, the rows hold what was typed last. */
  leaveFields(): Promise<void>;
  /** Settles once all that chosen items bring along has come or failed. */
  settled(): Promise<void>;
  /** An item that is being created in the host no longer goes into its row. */
  forgetCreation(): void;
}

/**
 * `spreadsChoices` is left out because the list sets it itself, so an owner can't decide on it.
 */
interface Props extends Omit<AssociationEditingOptions, 'spreadsChoices'> {
  ref?: Ref<AssociationListHandle>;
  /**
   * May hold more than is shown; `shownKeys` picks from them.
   */
  rows: readonly AssociationRow[];
  /** Of the rows that are shown, in this order. */
  shownKeys: readonly string[];
  /** Without them no prices are shown. */
  permissions?: AssociationPricePermissions;
  /**
   * Only an explicit `false` hides the number on the picture; leaving it out shows it.
   */
  showSupplierImageIndex?: boolean;
  /** Tells when nothing is shown. */
  emptyText?: string;
}

/**
 * Stands outside the component so that the default is the same object on each render; a literal in
 * the parameter list would be a new one every time.
 */
const noPrices: AssociationPricePermissions = {
  showPurchasePrice: false,
  showSalePrices: false,
  userClientTypeIds: [],
};
/** Below a field's options. */
const GAP = 25;
const FIELD_HEIGHT = 36;

/** Says what the products of a supplier's document are here. The owner keeps the rows. */
export function AssociationList({ ref, rows, shownKeys, permissions = noPrices, ...props }: Props) {
  // These are read here but stay in `props` as well, since the editing hook needs the whole set.
  const { supplier, productFactoryEnabled, factoryClassId, purchasePriceDecimalPlaces } = props;
  const t = useTranslate();
  const configuration = useAppStore(state => state.fixConfiguration);
  // Shared by two users: `FlashList` fills it, and `useScrolledFields` moves the list through it.
  const list = useRef<FlashListRef<AssociationListItem>>(null);
  const bottomInset = usePortalBottomInset();
  // The address for the viewer, which is mounted only while this is set; closing it puts
  // `undefined` back.
  const [preview, setPreview] = useState<string>();
  const { frame, scroller, spacer, scroll } = useScrolledFields({
    scrollable: list,
    fieldHeight: FIELD_HEIGHT,
    gap: GAP,
  });
  // Besides the actions for the lines it gives `popups`, which must be rendered below for its
  // dialogs to appear, and two functions that are passed on through the handle.
  const { actions, settled, forgetCreation, popups } = useAssociationEditing({
    ...props,
    spreadsChoices: true,
  });
  const mode = getInstockModeConfig(factoryClassId, configuration);
  // Handed over uncalled, so React runs the creator for the first render only and the list keeps
  // one item source of its own until it is unmounted. Calling it in the body instead would make a
  // new source on each render.
  const [itemsOf] = useState(createAssociationItemSource);
  const items = itemsOf(rows, shownKeys, { permissions, showSize: mode.showSize });
  // The lines know the address they display; the viewer gets the one that
  // `productOriginalImageUrl` makes of it.
  const onPreviewImage = useSameFunction((url: string) => setPreview(productOriginalImageUrl(url)));
  // The memo check of the lines compares this object by identity, so what belongs to one row alone
  // goes into its item and not in here.
  const card = {
    ...actions,
    permissions,
    supplierId: supplier.id,
    productFactoryEnabled,
    factoryClassId,
    associationProductAutocomplete: mode.associationProductAutocomplete,
    purchasePriceDecimalPlaces,
    showSupplierImageIndex: props.showSupplierImageIndex,
    onPreviewImage,
  };

  // Without a dependency list the handle is renewed after each render, so an owner reaches the
  // `settled` and `forgetCreation` of the latest one.
  useImperativeHandle(ref, () => ({
    async leaveFields() {
      // Scrolling is called off before the fields are left, not after the wait.
      scroll.abort();
      // This is the imported function: a method's own name isn't in scope in its body, so nothing
      // calls itself here.
      await leaveFields();
    },
    settled,
    forgetCreation,
  }));

  return (
    <>
      <View style={styles.notice}>
        <Text style={styles.noticeText}>1. {t('instock_association_notice_auto_matched')}</Text>
        <Text style={styles.noticeText}>2. {t('instock_association_notice_auto_create')}</Text>
      </View>
      <AssociationColumnTitles />
      <View {...frame}>
        <AssociationFieldScroll value={scroll}>
          <FlashList
            {...scroller}
            ref={list}
            data={items}
            renderItem={({ item }) => <AssociationProductVirtualItem item={item} card={card} />}
            keyExtractor={item => item.key}
            getItemType={item => item.type}
            drawDistance={400}
            maintainVisibleContentPosition={{ disabled: true }}
            ListEmptyComponent={
              props.emptyText ? <EmptyFill image={noDataPicture} text={props.emptyText} /> : undefined
            }
            ListFooterComponent={<View {...spacer} />}
            contentContainerStyle={{ paddingBottom: bottomInset }}
          />
        </AssociationFieldScroll>
      </View>
      {preview !== undefined && (
        <ImageViewer visible={true} images={[preview]} onClose={() => setPreview(undefined)} />
      )}
      {popups}
    </>
  );
}

const styles = StyleSheet.create({
  notice: { gap: 6, paddingHorizontal: 15, paddingVertical: 8, backgroundColor: '#FFF5EA' },
  noticeText: { fontSize: 13, color: '#C25B00' },
});
