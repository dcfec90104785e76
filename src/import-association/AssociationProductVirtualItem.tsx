import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { getColorNameComplete, getSizeNameComplete } from '#/data/autoCompleteSources';
import { useAppStore } from '#/store/useAppStore';
import { ProductImage } from '#/ui/image/ProductImage';
import { useTranslate } from '#/ui/language/useTranslate';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { AssociationCardActions } from './AssociationCardActions';
import { AssociationField } from './AssociationField';
import type { AssociationRow } from './AssociationRow';
import type { AssociationListItem } from './associationListItems';
import { getAssociationProductComplete } from './associationPickers';
import { resolveInstockImageUrl } from './associationPictures';
import type { AssociationPricePermissions } from './associationRules';
import { findColorMapping, findSizeMapping } from './findMapping';
import { type AssociationProductAutocomplete, type FactoryClassId, isAccessoryInstock } from './instockModes';
import { joinedPrices, PriceInputRow } from './PriceInputRow';

/** What all lines of a list have in common. */
export interface AssociationCardSettings extends AssociationCardActions {
  permissions: AssociationPricePermissions;
  supplierId: string;
  /** The products offered are those of the supplier alone. */
  productFactoryEnabled: boolean;
  factoryClassId?: FactoryClassId;
  associationProductAutocomplete: AssociationProductAutocomplete;
  /** Any number when absent. */
  purchasePriceDecimalPlaces?: number;
  showSupplierImageIndex?: boolean;
  /** Gets the address of a picture that was pressed. */
  onPreviewImage: (url: string) => void;
}

interface Props {
  item: AssociationListItem;
  card: AssociationCardSettings;
}

const EDGE = 15;
const BETWEEN_SIDES = 26;

/** One line of a product's card: the supplier's side on the left, this company's on the right. */
export const AssociationProductVirtualItem = memo(function AssociationProductVirtualItem({
  item,
  card,
}: Props) {
  return (
    <View style={[styles.item, item.type === 'images' && styles.first, item.isLastInProduct && styles.last]}>
      <Line item={item} card={card} />
    </View>
  );
});

function Line({ item, card }: Props) {
  const t = useTranslate();
  const { row } = item;
  switch (item.type) {
    case 'images':
      return <Pictures row={row} displayIndex={item.displayIndex ?? row.upstream.lineIndex} card={card} />;
    case 'productNo':
      return <ProductNo row={row} card={card} />;
    case 'section':
      return <SectionLabel label={t(sectionTitles[item.section])} />;
    case 'color': {
      const { sku, key } = item;
      const isNameless = sku.colorName === '' && isAccessoryInstock(card.factoryClassId);
      return (
        <Halves upstream={isNameless ? '- -' : sku.colorName}>
          <AssociationField
            id={`association_color_${key}`}
            label={`${t('Colour')} ${sku.colorName}`}
            placeholder={t('Colour')}
            value={findColorMapping(row, sku.colorName)?.localColorName ?? ''}
            fetchDataApi={getColorNameComplete}
            cache={true}
            onChoose={choice => card.onSelectColor(row.upstream.key, sku, choice)}
            addLabel={t('instock_add_new_color')}
            onAdd={card.onAddColor && (text => card.onAddColor?.(row.upstream.key, sku, text))}
          />
        </Halves>
      );
    }
    case 'size': {
      const { sku, key } = item;
      return (
        <Halves upstream={sku.sizeName}>
          <AssociationField
            id={`association_size_${key}`}
            label={`${t('Size')} ${sku.sizeName}`}
            placeholder={t('Size')}
            value={findSizeMapping(row, sku.sizeName)?.localSizeName ?? ''}
            fetchDataApi={getSizeNameComplete}
            cache={true}
            onChoose={choice => card.onSelectSize(row.upstream.key, sku, choice)}
            addLabel={t('instock_add_new_size')}
            onAdd={card.onAddSize && (text => card.onAddSize?.(row.upstream.key, sku, text))}
          />
        </Halves>
      );
    }
    case 'price': {
      const { priceField, key, isFirst } = item;
      const supplierPrices = `${t('instock_current_purchase')} ${joinedPrices(row.upstream.saleUnitPriceLabel)}`;
      const decimals = priceField.kind === 'purchase' ? card.purchasePriceDecimalPlaces : undefined;
      return (
        <Halves upstream={isFirst && card.permissions.showPurchasePrice ? supplierPrices : ''}>
          <PriceInputRow
            id={`association_price_${key}`}
            label={priceField.label}
            value={priceField.value}
            maxDecimalPlaces={decimals}
            onPriceChange={text => card.onPriceChange?.(row.upstream.key, priceField.key, text)}
            onPriceBlur={text => card.onPriceBlur?.(row.upstream.key, priceField.key, text)}
          />
        </Halves>
      );
    }
  }
}

const sectionTitles = { color: 'Colour', size: 'Size', price: 'Unit Price' };

interface PicturesProps {
  row: AssociationRow;
  displayIndex: number;
  card: AssociationCardSettings;
}

function Pictures({ row, displayIndex, card }: PicturesProps) {
  const { upstream, local } = row;
  const serverRoot = useAppStore(({ settings }) => settings.apiUrl.replace('/api.php', ''));
  const { width } = useActualDimensions();
  const side = (width - 2 * EDGE - BETWEEN_SIDES) / 2;
  const pictureStyle = [styles.picture, { width: side, height: side }];
  const isLinked = local.localProductNo !== '';
  const upstreamPicture = resolveInstockImageUrl(upstream.factory_pic, serverRoot);
  const localPicture = isLinked ? resolveInstockImageUrl(local.imageUrl, serverRoot) : null;
  return (
    <View style={styles.halves}>
      <View style={styles.half}>
        <ProductImage
          imageId={upstreamPicture}
          onPress={upstreamPicture ? card.onPreviewImage : undefined}
          style={pictureStyle}
        />
        {card.showSupplierImageIndex !== false && (
          <View pointerEvents="none" style={styles.index}>
            <Text style={styles.indexText}>{displayIndex}</Text>
          </View>
        )}
        {!isLinked && (
          <View pointerEvents="none" style={styles.newMark}>
            <Text style={styles.newText}>NEW</Text>
          </View>
        )}
      </View>
      <View style={styles.half}>
        <ProductImage
          imageId={localPicture}
          onPress={localPicture ? card.onPreviewImage : undefined}
          style={pictureStyle}
        />
      </View>
    </View>
  );
}

function ProductNo({ row, card }: Omit<PicturesProps, 'displayIndex'>) {
  const t = useTranslate();
  const { supplierId, productFactoryEnabled, associationProductAutocomplete: mode } = card;
  const { key, supplierProductNo } = row.upstream;
  const { onAddProduct } = card;
  return (
    <Halves upstream={supplierProductNo} isEmphasised={true}>
      <AssociationField
        id={`association_product_${key}_${supplierId}_${mode.getFormKeySuffix(productFactoryEnabled)}`}
        label={`${t(mode.placeholderKey)} ${supplierProductNo}`}
        placeholder={t(mode.placeholderKey)}
        value={row.local.localProductNo}
        fetchDataApi={({ term }) =>
          getAssociationProductComplete({
            term,
            extra: { supplierId, productFactoryEnabled, autocompleteDataSource: mode.dataSource },
          })
        }
        isProductNo={true}
        onChoose={choice => card.onSelectProduct(key, choice)}
        addLabel={t(mode.addFooterLabelKey ?? 'New products')}
        onAdd={mode.canAddProduct && onAddProduct ? text => onAddProduct(key, text) : undefined}
      />
    </Halves>
  );
}

interface HalvesProps {
  upstream: string;
  isEmphasised?: boolean;
  children: ReactNode;
}

function Halves({ upstream, isEmphasised = false, children }: HalvesProps) {
  return (
    <View style={[styles.halves, styles.line]}>
      <Text numberOfLines={2} style={[styles.half, styles.upstream, isEmphasised && styles.emphasised]}>
        {upstream}
      </Text>
      <View style={styles.half}>{children}</View>
    </View>
  );
}

export function SectionLabel({ label }: { label: string }) {
  return (
    <View style={styles.section}>
      <Text style={styles.sectionText}>{label}</Text>
      <View style={styles.rule} />
    </View>
  );
}

const styles = StyleSheet.create({
  item: { paddingHorizontal: EDGE, backgroundColor: normalColors.white },
  first: { paddingTop: 12 },
  last: { paddingBottom: 12, borderBottomWidth: 5, borderBottomColor: normalColors.pageBg },

  halves: { flexDirection: 'row', gap: BETWEEN_SIDES },
  half: { flex: 1, minWidth: 0 },
  line: { alignItems: 'center', minHeight: 48 },
  upstream: { fontSize: 15, color: normalColors.emphasis },
  emphasised: { fontWeight: 'bold' },

  picture: { borderRadius: 4 },
  index: {
    position: 'absolute',
    top: 4,
    left: 4,
    minWidth: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderRadius: 10,
    backgroundColor: 'rgba(0, 0, 0, 0.5)',
  },
  indexText: { fontSize: 12, color: normalColors.white },
  newMark: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 42,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 21,
    backgroundColor: normalColors.danger,
  },
  newText: { fontSize: 12, fontWeight: 'bold', color: normalColors.white },

  section: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 32 },
  sectionText: { fontSize: 13, color: normalColors.grayText },
  rule: { flex: 1, height: StyleSheet.hairlineWidth, backgroundColor: normalColors.hairlineSeparator },
});
