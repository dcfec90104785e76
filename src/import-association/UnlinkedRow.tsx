/*
 * Draws one line of the list of unlinked goods: a product with its supplier and price fields, one
 * of its colours, or one of its sizes. The row's `type` picks the part that is drawn, and
 * whichever row ends a product also draws the band below it. Changes aren't kept here but reported
 * with the product they belong to.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormRow } from '#/ui/form/FormRow';
import { formStyles } from '#/ui/form/formStyles';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { AssociationMappingText } from './AssociationMappingText';
import type { AssociationListRow } from './associationListRows';
import type { AssociationProduct } from './associationRecords';
import { ColorLines, GoodsLine, QuantityHeader, SizeLine } from './GoodsLines';
import { type SupplierOption, typedPurchasePrice } from './importSuppliers';
import { PriceField } from './PriceField';
import { SupplierField } from './SupplierField';

export interface UnlinkedRowActions {
  /** Opens what says which product, colour and size it is here. */
  onLink: (product: AssociationProduct) => void;
  /** Without an id for text that was typed, or emptied. */
  onSupplier: (product: AssociationProduct, supplier: SupplierOption) => void;
  onPrice: (product: AssociationProduct, price: string) => void;
}

interface Props extends UnlinkedRowActions {
  /**
   * The list leaves out 'order' rows itself, so here each row is sure to have a product.
   */
  row: Exclude<AssociationListRow, { type: 'order' }>;
  supplierName: string;
  isSupplierSettled: boolean;
  /** Absent where the user may see none. */
  price?: string;
  priceDecimals: number;
}

/**
 * `memo` compares the props one by one, so a row is spared only if its handlers stay the same
 * functions. An inline arrow passed by the list would redraw all rows at each key typed.
 */
export const UnlinkedRow = memo(function UnlinkedRow({ row, onLink, ...fields }: Props) {
  const { key: rowKey, product, endProduct } = row;
  // What colour and size lines have in common.
  const goods = { rowKey, product, isLast: endProduct };
  // For a colour, the picture of the linked colour comes first, then that of the linked product,
  // then its own. Empty strings are passed over as well: with '' for the first and 'b.jpg' for the
  // second, 'b.jpg' is shown.
  return (
    <>
      {row.type === 'product' && (
        <>
          <ProductFields id={row.key} product={product} {...fields} />
          <GoodsLine
            rowKey={rowKey}
            what={product.productNo}
            onPress={() => onLink(product)}
            figures={<QuantityHeader quantity={product.quantity} />}
          >
            <AssociationMappingText source={product.productNo} target={product.linkedProductNo} />
          </GoodsLine>
        </>
      )}
      {row.type === 'color' && (
        <ColorLines
          {...goods}
          onPress={onLink}
          color={row.color}
          imageId={row.color.linkedImageUrl || product.linkedImageUrl || row.color.imageUrl}
        />
      )}
      {row.type === 'size' && <SizeLine isIndented={true} {...goods} color={row.color} size={row.size} />}
      {endProduct && <View style={styles.band} />}
    </>
  );
});

interface FieldsProps extends Omit<Props, 'row' | 'onLink'> {
  id: string;
  product: AssociationProduct;
}

/**
 * A settled supplier is plain text, any other can be edited. The price is checked against
 * undefined and not for being empty: '' still draws a field, ready to be filled in, while
 * undefined draws none.
 */
function ProductFields({ id, product, supplierName, isSupplierSettled, price, ...rest }: FieldsProps) {
  const t = useTranslate();
  // The field ids are built from the row's key, so that they differ between products and between
  // the two fields of one product.
  return (
    <>
      {isSupplierSettled ? (
        <FormRow label="supplier2" required={true}>
          <Text numberOfLines={1} style={formStyles.text}>
            {supplierName}
          </Text>
        </FormRow>
      ) : (
        <SupplierField
          id={`storage-import-supplier-${id}`}
          productNo={product.productNo}
          value={supplierName}
          onChange={supplier => rest.onSupplier(product, supplier)}
        />
      )}
      {price !== undefined && (
        <FormRow label="warehousing_price">
          <PriceField
            id={`storage-import-price-${id}`}
            label={`${t('warehousing_price')} ${product.productNo}`}
            value={price}
            readPrice={typed => typedPurchasePrice(typed, rest.priceDecimals)}
            onChange={text => rest.onPrice(product, text)}
            style={styles.price}
          />
        </FormRow>
      )}
    </>
  );
}

/**
 * `band` is what separates one product from the next.
 */
const styles = StyleSheet.create({
  price: { flex: 1 },
  band: { height: 5, backgroundColor: normalColors.pageBg },
});
