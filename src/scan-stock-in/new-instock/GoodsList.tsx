/*
 * Draws the goods of a stock-in as one recycled list, with the form fields as its header, so that
 * fields and goods scroll together. The products are flattened into rows of two types, a product
 * header and a colour group, and the header rows stick to the top. useShownGoods turns the props
 * and the store's configuration into the rows, the positions of the headings and the display
 * settings that the groups share. A pressed picture comes back through those settings and opens
 * the viewer over the list.
 */
import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { type ReactElement, useRef, useState } from 'react';
import { View } from 'react-native';
import { productOriginalImageUrl } from '#/config/productImageUrls';
import type { AssociationRow } from '#/import-association/AssociationRow';
import { resolveInstockImageUrl } from '#/import-association/associationPictures';
import { resolveAssociationPricePermissions } from '#/import-association/associationRules';
import {
  type FactoryClassId,
  getInstockModeConfig,
  isAccessoryInstock,
} from '#/instock-lookups/instockModes';
import { useAppStore } from '#/store/useAppStore';
import { ImageViewer } from '#/ui/image/ImageViewer';
import type { FormScroll } from '#/ui/keyboard/useFormScroll';
import { useScrolledFields } from '#/ui/keyboard/useScrolledFields';
import { useTranslate } from '#/ui/language/useTranslate';
import type { InstockDetailRow } from './instockDraft';
import { type NewInstockRow, newInstockRows, productPriceLine } from './newInstockRows';
import {
  isDiscountShown,
  moneyDecimals,
  type StorageFormat,
  skuDisplayPermissions,
} from './newInstockSettings';
import { ProductHeaderView } from './ProductHeaderView';
import { type SkuDisplay, SkuGroupView } from './SkuGroupView';

interface Props {
  products: readonly InstockDetailRow[];
  /** Of the products whose links can be changed. */
  associationRows: readonly AssociationRow[];
  factoryClassId: FactoryClassId;
  storageFormat: StorageFormat;
  currencySymbol: string;
  onEdit: (productKey: string) => void;
  /** A picker has taken the keyboard's place. */
  isPicking: boolean;
  /** Above the goods. */
  renderFields: (scroll: Pick<FormScroll, 'textField' | 'searchField'>) => ReactElement;
}

/** The supplier's products, each with its colours. */
export function GoodsList({
  products,
  associationRows,
  factoryClassId,
  storageFormat,
  currencySymbol,
  onEdit,
  isPicking,
  renderFields,
}: Props) {
  const t = useTranslate();
  const loginUser = useAppStore(state => state.fixConfiguration.login_user);
  // The same ref goes to the list and to useScrolledFields, which needs it to scroll the list that
  // holds the fields.
  const list = useRef<FlashListRef<NewInstockRow>>(null);
  // Each part has its place below: `frame` on the view around the list, `scroller` on the list,
  // `spacer` in the footer, and `scroll` is handed to the fields.
  const { frame, scroller, spacer, scroll } = useScrolledFields({ scrollable: list, isPicking });
  // Undefined means that no picture is open; closing the viewer sets it back and takes the viewer
  // away.
  const [preview, setPreview] = useState<string>();
  const { rows, headings, display } = useShownGoods({
    products,
    factoryClassId,
    storageFormat,
    currencySymbol,
    // The groups report the address they show; the viewer gets the address of the original made
    // from it.
    onPreviewImage: url => setPreview(productOriginalImageUrl(url)),
  });
  const pricePermissions = resolveAssociationPricePermissions(loginUser);
  // Made once for the list, so that a header looks up its key without searching the rows again. A
  // product whose key isn't among them gets no `onEdit`, and so no button.
  const editableKeys = new Set(associationRows.map(({ upstream }) => upstream.key));

  return (
    <>
      <View {...frame}>
        <FlashList
          {...scroller}
          ref={list}
          data={rows}
          keyExtractor={({ key }) => key}
          getItemType={({ type }) => type}
          stickyHeaderIndices={headings}
          drawDistance={600}
          maintainVisibleContentPosition={{ disabled: true }}
          renderItem={({ item }) =>
            item.type === 'product_header' ? (
              <ProductHeaderView
                product={item.product}
                priceLine={productPriceLine(item.product, pricePermissions, t('instock_purchase'))}
                editLabel={t('Edit')}
                onEdit={editableKeys.has(item.product.key) ? onEdit : undefined}
              />
            ) : (
              <SkuGroupView group={item.group} isLastOfProduct={item.isLastOfProduct} display={display} />
            )
          }
          ListHeaderComponent={renderFields(scroll)}
          ListFooterComponent={<View {...spacer} />}
        />
      </View>
      {preview !== undefined && (
        <ImageViewer
          visible={true}
          images={[preview]}
          showPageIndicator={false}
          onClose={() => setPreview(undefined)}
        />
      )}
    </>
  );
}

/**
 * Takes the types from Props and SkuDisplay, so that a change there is followed here.
 */
type ShownGoods = Pick<Props, 'products' | 'factoryClassId' | 'storageFormat' | 'currencySymbol'> &
  Pick<SkuDisplay, 'onPreviewImage'>;

/** By itself, so that it rests while the user types into the fields above: there may be thousands of lines. */
function useShownGoods({
  products,
  factoryClassId,
  storageFormat,
  currencySymbol,
  onPreviewImage,
}: ShownGoods) {
  const t = useTranslate();
  const configuration = useAppStore(state => state.fixConfiguration);
  // Picture addresses are resolved against the API's address without '/api.php'. An address that
  // doesn't contain it stays as it is.
  const serverRoot = useAppStore(({ settings }) => settings.apiUrl.replace('/api.php', ''));
  const { showSize } = getInstockModeConfig(factoryClassId, configuration);
  const permissions = skuDisplayPermissions(configuration, showSize);
  // The rows depend on the storage format and the permissions too, not just on the products.
  const rows = newInstockRows(products, storageFormat, permissions);
  const display: SkuDisplay = {
    storageFormat,
    permissions,
    currencySymbol,
    moneyLength: moneyDecimals(configuration),
    discountEnabled: isDiscountShown(configuration),
    isAccessoryMode: isAccessoryInstock(factoryClassId),
    rollUnit: t('roll_unit'),
    pictureOf: imageUrl => resolveInstockImageUrl(imageUrl, serverRoot),
    onPreviewImage,
  };
  // The headings are positions in `rows`, found in the same pass order, so both must come from the
  // same array. A header, two groups and another header give [0, 3]; the empty arrays vanish in
  // flatMap.
  return { rows, headings: rows.flatMap(({ type }, at) => (type === 'product_header' ? at : [])), display };
}
