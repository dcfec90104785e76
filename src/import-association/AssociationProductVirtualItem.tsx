/*
 * Draws one line of a product's card, chosen by the item's type: pictures, product number, section
 * title, colour, size or price. Apart from pictures and titles, the lines share `Halves`, with the
 * supplier's text on the left and an input on the right. Nothing of the row is kept here: values
 * come from the item, and input goes out through the callbacks in `card`, with the product's key
 * to say which row is meant. A memo check decides which lines are drawn again when rows change.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { getColorNameComplete, getSizeNameComplete } from '#/data/autoCompleteSources';
import { getAssociationProductComplete } from '#/instock-lookups/associationPickers';
import {
  type AssociationProductAutocomplete,
  type FactoryClassId,
  isAccessoryInstock,
} from '#/instock-lookups/instockModes';
import { useAppStore } from '#/store/useAppStore';
import { ProductImage } from '#/ui/image/ProductImage';
import { useTranslate } from '#/ui/language/useTranslate';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { AssociationCardActions } from './AssociationCardActions';
import { AssociationField } from './AssociationField';
import type { AssociationListItem } from './associationListItems';
import { resolveInstockImageUrl } from './associationPictures';
import type { AssociationPricePermissions } from './associationRules';
import { findColorMapping, findSizeMapping } from './findMapping';
import { joinedPrices, PriceInputRow } from './PriceInputRow';

/** What all lines of a list have in common. */
export interface AssociationCardSettings extends AssociationCardActions {
  permissions: AssociationPricePermissions;
  /**
   * Goes into the product search and into the id of the product number field.
   */
  supplierId: string;
  /** The products offered are those of the supplier alone. */
  productFactoryEnabled: boolean;
  factoryClassId?: FactoryClassId;
  /**
   * Settles how products are looked up: the data source, the placeholder and whether a new one may
   * be added.
   */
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

/**
 * This and the next measure serve both the styles and the picture size worked out in `Pictures`,
 * so the two stay in step.
 */
const EDGE = 15;
const BETWEEN_SIDES = 26;
const LINE_HEIGHT = 48;

/** One line of a product's card: the supplier's side on the left, this company's on the right. */
export const AssociationProductVirtualItem = memo(VirtualItem, looksSame);

/**
 * The cases cover all item types, and each one narrows `item` to what its component takes.
 */
function VirtualItem({ item, card }: Props) {
  const t = useTranslate();
  switch (item.type) {
    case 'images':
      return <Pictures item={item} card={card} />;
    case 'productNo':
      return <ProductNo item={item} card={card} />;
    case 'section':
      return <SectionLabel label={t(sectionTitles[item.section])} isLast={item.isLastInProduct} />;
    case 'color':
    case 'size':
      return <Specification item={item} card={card} />;
    case 'price':
      return <Price item={item} card={card} />;
  }
}

/** A colour chosen for one product changes the rows of hundreds, but only the lines that show it are drawn anew. */
function looksSame(before: Props, { item, card }: Props): boolean {
  // A line that is skipped keeps its former item, also in its handlers. That works because they
  // name the product by `upstream.key`, and `upstream` is required to be the same object. Whatever
  // a line newly draws from `local` has to be compared here as well, or it will show old values.
  const former = before.item;
  // Compared by identity: another settings object draws each line anew, whatever has changed in
  // it.
  if (before.card !== card) return false;
  if (former === item) return true;
  // `row` itself may differ, as an edit makes a new one. `isLastInProduct` counts because it
  // changes the line's height and border.
  const isSameLine =
    former.key === item.key &&
    former.row.upstream === item.row.upstream &&
    former.isLastInProduct === item.isLastInProduct;
  if (!isSameLine) return false;
  const [was, is] = [former.row.local, item.row.local];
  switch (item.type) {
    case 'images':
      // The product number is compared as well as the address, since an empty one hides the local
      // picture and brings up the NEW mark.
      return (
        former.type === 'images' &&
        former.displayIndex === item.displayIndex &&
        was.localProductNo === is.localProductNo &&
        was.imageUrl === is.imageUrl
      );
    case 'productNo':
      return was.localProductNo === is.localProductNo;
    case 'section':
      // A title shows nothing of `local`, so the checks above are enough.
      return true;
    case 'color':
    case 'size':
      // Compares the names that are displayed and not the mapping objects, so a mapping that
      // changed only in its ids or flags draws nothing.
      return former.type === item.type && localNameOf(former) === localNameOf(item);
    case 'price':
      // `priceField` is compared by identity, so an edit must replace the field's object; changing
      // its value in place would go unnoticed.
      return (
        former.type === 'price' && former.priceField === item.priceField && former.isFirst === item.isFirst
      );
  }
}

/**
 * Keys for `t`, not finished texts. Those for colour and size also serve as placeholder and label
 * of their fields.
 */
const sectionTitles = { color: 'Colour', size: 'Size', price: 'Unit Price' };

interface LineProps<Type extends AssociationListItem['type']> {
  /**
   * Picks the members of the union by type, so `LineProps<'color' | 'size'>` accepts either of the
   * two and no other.
   */
  item: Extract<AssociationListItem, { type: Type }>;
  card: AssociationCardSettings;
}

function Pictures({ item, card }: LineProps<'images'>) {
  const { upstream, local } = item.row;
  // The root is the API's address without its `/api.php`; the picture addresses are resolved
  // against it. As the selector gives a string, only a different address causes a redraw.
  const serverRoot = useAppStore(({ settings }) => settings.apiUrl.replace('/api.php', ''));
  const { width } = useActualDimensions();
  // Two squares share what the edges and the gap leave: at a width of 390 that is (390 - 30 - 26)
  // / 2 = 167 each.
  const side = (width - 2 * EDGE - BETWEEN_SIDES) / 2;
  const pictureStyle = [styles.picture, { width: side, height: side }];
  // Goes by the number and not by `localProductId`, so a typed number without an id takes the NEW
  // mark away, too.
  const isLinked = local.localProductNo !== '';
  const upstreamPicture = resolveInstockImageUrl(upstream.factory_pic, serverRoot);
  // While the row has no local number, a picture address left in it is not shown.
  const localPicture = isLinked ? resolveInstockImageUrl(local.imageUrl, serverRoot) : null;
  return (
    <View style={[styles.line, styles.pictures]}>
      <View>
        <ProductImage
          imageId={upstreamPicture}
          onPress={upstreamPicture ? card.onPreviewImage : undefined}
          style={pictureStyle}
        />
        {card.showSupplierImageIndex !== false && (
          <View pointerEvents="none" style={styles.index}>
            <Text style={styles.indexText}>{item.displayIndex ?? upstream.lineIndex}</Text>
          </View>
        )}
        {!isLinked && (
          <View pointerEvents="none" style={styles.newMark}>
            <Text style={styles.newText}>NEW</Text>
          </View>
        )}
      </View>
      <ProductImage
        imageId={localPicture}
        onPress={localPicture ? card.onPreviewImage : undefined}
        style={pictureStyle}
      />
    </View>
  );
}

/**
 * The field's id holds the product's key, the supplier and the suffix of the search mode, so
 * fields that search differently have different ids. Adding a product is offered only if the mode
 * allows it and the card has an `onAddProduct`.
 */
function ProductNo({ item, card }: LineProps<'productNo'>) {
  const t = useTranslate();
  const { supplierId, productFactoryEnabled, associationProductAutocomplete: mode, onAddProduct } = card;
  const { upstream, local } = item.row;
  return (
    <Halves upstream={upstream.supplierProductNo} isEmphasised={true}>
      <AssociationField
        id={`association_product_${upstream.key}_${supplierId}_${mode.getFormKeySuffix(productFactoryEnabled)}`}
        label={`${t(mode.placeholderKey)} ${upstream.supplierProductNo}`}
        placeholder={t(mode.placeholderKey)}
        value={local.localProductNo}
        fetchDataApi={({ term }) =>
          getAssociationProductComplete({
            term,
            extra: { supplierId, productFactoryEnabled, autocompleteDataSource: mode.dataSource },
          })
        }
        isProductNo={true}
        onChoose={choice => card.onSelectProduct(upstream.key, choice)}
        addLabel={t(mode.addFooterLabelKey ?? 'New products')}
        onAdd={mode.canAddProduct && onAddProduct ? text => onAddProduct(upstream.key, text) : undefined}
      />
    </Halves>
  );
}

/**
 * Gives an empty text when there is no mapping yet, which leaves the field to its placeholder. The
 * memo check uses it, too, so what is compared is what is drawn.
 */
function localNameOf({ type, row, sku }: LineProps<'color' | 'size'>['item']): string {
  const name =
    type === 'color'
      ? findColorMapping(row, sku.colorName)?.localColorName
      : findSizeMapping(row, sku.sizeName)?.localSizeName;
  return name ?? '';
}

/**
 * Serves colours and sizes alike; they differ in the name, the lookup and the pair of callbacks.
 * Both callbacks get the SKU along with the product's key, as a product has several.
 */
function Specification({ item, card }: LineProps<'color' | 'size'>) {
  const t = useTranslate();
  const { type, key, row, sku, isLastInProduct } = item;
  const isColor = type === 'color';
  const name = isColor ? sku.colorName : sku.sizeName;
  // Accessories may come without a colour name and then show "- -" on the left. The sizes, and
  // colours of other goods, keep the empty text.
  const isNameless = isColor && name === '' && isAccessoryInstock(card.factoryClassId);
  const title = t(sectionTitles[type]);
  const choose = isColor ? card.onSelectColor : card.onSelectSize;
  // May be absent; then `onAdd` is undefined as well and no handler for adding is passed.
  const add = isColor ? card.onAddColor : card.onAddSize;
  return (
    <Halves upstream={isNameless ? '- -' : name} isLast={isLastInProduct}>
      <AssociationField
        id={`association_${key}`}
        label={`${title} ${name}`}
        placeholder={title}
        value={localNameOf(item)}
        fetchDataApi={isColor ? getColorNameComplete : getSizeNameComplete}
        cache={true}
        onChoose={choice => choose(row.upstream.key, sku, choice)}
        addLabel={t(isColor ? 'instock_add_new_color' : 'instock_add_new_size')}
        onAdd={add && (text => add(row.upstream.key, sku, text))}
      />
    </Halves>
  );
}

/**
 * The limit on decimal places goes to purchase prices only; sale prices get none. Changes and
 * blurs are reported with the price field's key next to the product's.
 */
function Price({ item, card }: LineProps<'price'>) {
  const t = useTranslate();
  const { key, row, priceField, isFirst, isLastInProduct } = item;
  const { upstream } = row;
  // The supplier's prices stand beside the first price line alone: with three price fields, the
  // second and third have an empty left half. Without the permission for purchase prices the first
  // one has it, too.
  const supplierPrices =
    isFirst && card.permissions.showPurchasePrice
      ? `${t('instock_current_purchase')} ${joinedPrices(upstream.saleUnitPriceLabel)}`
      : '';
  return (
    <Halves upstream={supplierPrices} isLast={isLastInProduct}>
      <PriceInputRow
        id={`association_${key}`}
        label={priceField.label}
        value={priceField.value}
        maxDecimalPlaces={priceField.kind === 'purchase' ? card.purchasePriceDecimalPlaces : undefined}
        onPriceChange={text => card.onPriceChange?.(upstream.key, priceField.key, text)}
        onPriceBlur={text => card.onPriceBlur?.(upstream.key, priceField.key, text)}
      />
    </Halves>
  );
}

interface HalvesProps {
  upstream: string;
  isEmphasised?: boolean;
  isLast?: boolean;
  children: ReactNode;
}

/** As few views as can be: a flying list draws several of these in each frame. */
function Halves({ upstream, isEmphasised = false, isLast = false, children }: HalvesProps) {
  // The child is placed straight into the row, without a view of its own, so it has to bring its
  // own width or flex.
  return (
    <View style={[styles.line, isLast && styles.last]}>
      <Text numberOfLines={2} style={[styles.upstream, isEmphasised && styles.emphasised]}>
        {upstream}
      </Text>
      {children}
    </View>
  );
}

function SectionLabel({ label, isLast = false }: { label: string; isLast?: boolean }) {
  // `last` comes after `section`, so a title that ends a product gets the minimum height of 65 and
  // not its usual 32.
  return (
    <View style={[styles.line, styles.section, isLast && styles.last]}>
      <Text style={styles.sectionText}>{label}</Text>
      <View style={styles.rule} />
    </View>
  );
}

/**
 * In `last`, the 17 added to the height are the 12 of padding and the 5 of border. React Native
 * counts both within `minHeight`, so the content keeps the 48 of the other lines; a change to one
 * of them needs the sum changed, too.
 */
const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: BETWEEN_SIDES,
    minHeight: LINE_HEIGHT,
    paddingHorizontal: EDGE,
  },
  last: {
    minHeight: LINE_HEIGHT + 17,
    paddingBottom: 12,
    borderBottomWidth: 5,
    borderBottomColor: normalColors.pageBg,
  },
  /** With a basis of none, the insets of the field beside it would make that one wider. */
  upstream: { width: '50%', flexShrink: 1, fontSize: 15, color: normalColors.emphasis },
  emphasised: { fontWeight: 'bold' },

  pictures: { paddingTop: 12 },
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

  section: { gap: 8, minHeight: 32 },
  sectionText: { fontSize: 13, color: normalColors.grayText },
  rule: { flex: 1, height: StyleSheet.hairlineWidth, backgroundColor: normalColors.hairlineSeparator },
});
