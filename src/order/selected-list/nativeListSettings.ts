/*
 * Gathers the look of the native list in one object: colours, translated labels and the addresses
 * of its pictures. The values come from the list's props, with defaults, and from the order model;
 * nothing is cached, so each call works them all out again.
 */
import { Image } from 'react-native';
import {
  loadingPicture,
  mantissaPicture,
  missingPicture,
  noSelectedProductsPicture,
  priceAbovePicture,
  priceBelowPicture,
  promotionPicture,
  returnUnavailablePicture,
} from '#/assets/appPictures';
import type { SelectedProductsListProps } from './SelectedProductsListProps';
import type { OrderSelectedProductsModel } from './selectedProductsModel';

/** How the host's list looks; it asks for no text or picture itself. */
export interface NativeListSettings {
  showMoney: boolean;
  contentPaddingBottom: number;
  productHeaderBackgroundColor: string;
  sectionHeaderBackgroundColor: string;
  productNoColor: string;
  quantityLabel: string;
  amountLabel: string;
  deleteLabel: string;
  availableLabel: string;
  unavailableLabel: string;
  returnLabel: string;
  emptyText: string;
  emptyHint?: string;
  /**
   * One address for each name in pictures, or undefined where it can't be resolved.
   */
  assets: Record<keyof typeof pictures, string | undefined>;
  /** The supplier stays at the top together with the product. */
  nestedSticky: boolean;
  /** The app's own content scrolls with the rows. */
  fullPage: boolean;
}

/**
 * Shared default of product and section headers.
 */
const HEADER_COLOR = '#f2f2f2';

/**
 * The names here are also the keys of assets in the settings, so a rename changes what the host
 * receives.
 */
const pictures = {
  placeholder: missingPicture,
  imageError: loadingPicture,
  empty: noSelectedProductsPicture,
  promotion: promotionPicture,
  returnUnavailable: returnUnavailablePicture,
  mantissa: mantissaPicture,
  compareUp: priceAbovePicture,
  compareDown: priceBelowPicture,
};

export function nativeListSettings(
  props: SelectedProductsListProps,
  { layout, quantityLabelKey, showMoney }: OrderSelectedProductsModel,
  t: (key: string, fallback?: string) => string,
): NativeListSettings {
  // Defaults replace null and undefined alone, so an emptyText of '' stays empty. Nested sticky
  // headers need performanceOptimized to be exactly true and a layout with product rows, which
  // 'quantity' lacks.
  return {
    showMoney,
    contentPaddingBottom: props.contentPaddingBottom ?? 0,
    productHeaderBackgroundColor: props.productHeaderBackgroundColor ?? HEADER_COLOR,
    sectionHeaderBackgroundColor: props.sectionHeaderBackgroundColor ?? HEADER_COLOR,
    productNoColor: props.productNoColor ?? '#000000',
    quantityLabel: t(quantityLabelKey),
    amountLabel: t('Sum'),
    deleteLabel: t('delete'),
    availableLabel: t('available'),
    unavailableLabel: t('unavailable'),
    returnLabel: t('return_tag'),
    emptyText: props.emptyText ?? t('no_data', 'No data'),
    emptyHint: props.emptyHint,
    assets: pictureAddresses(),
    nestedSticky: props.performanceOptimized === true && layout !== 'quantity',
    fullPage: hasOwnPage(props),
  };
}

/**
 * A header or a footer alone is enough.
 */
export function hasOwnPage({ listHeaderComponent, listFooterComponent }: SelectedProductsListProps): boolean {
  return Boolean(listHeaderComponent || listFooterComponent);
}

function pictureAddresses(): NativeListSettings['assets'] {
  // Bundled pictures are references that mean nothing to the host, so each is resolved to an
  // address first.
  const addresses = Object.entries(pictures).map(([name, picture]) => [
    name,
    Image.resolveAssetSource(picture)?.uri,
  ]);
  // The result is typed loosely here, so the compiler doesn't check that the names match those of
  // assets; they do because both come from pictures.
  return Object.fromEntries(addresses);
}
