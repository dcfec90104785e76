/*
 * Draws one colour of a product: picture, name, a line of totals, and lines for its sizes or
 * cartons. The storage format, the permissions and the size labels decide which of these appear.
 * Group and lines use the same cells and the same helpers for prices and money, so their columns
 * stand under one another. A figure that may not be seen becomes an empty text, and its column
 * keeps its place. Warnings go from the outside in: colours and sizes are marked just for a
 * product that is linked itself.
 */
import { memo } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { mantissaPicture } from '#/assets/appPictures';
import { ProductImage } from '#/ui/image/ProductImage';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { formatNumberToEn } from '#/utils/numberText';
import type { InstockSkuLine } from './instockDraft';
import {
  discountBadge,
  formatLineQuantityText,
  hasSkuSizeLabel,
  type InstockSkuGroup,
  isMantissaSkuLine,
  priceText,
} from './instockGroups';
import { MappedName } from './MappedName';
import type { SkuDisplayPermissions, StorageFormat } from './newInstockSettings';
import { WarningMark } from './WarningMark';

/** What all groups of the list have in common. */
export interface SkuDisplay {
  storageFormat: StorageFormat;
  permissions: SkuDisplayPermissions;
  currencySymbol: string;
  /**
   * The number of decimals for amounts of money.
   */
  moneyLength: number;
  discountEnabled: boolean;
  /** The supplier may have no colours for them. */
  isAccessoryMode: boolean;
  /**
   * Already translated; stands right behind the number of rolls.
   */
  rollUnit: string;
  pictureOf: (imageUrl: string | null) => string | null;
  /** Gets the address of a picture that was pressed. */
  onPreviewImage: (url: string) => void;
}

interface Props {
  group: InstockSkuGroup;
  isLastOfProduct: boolean;
  /**
   * One object for the whole list. `memo` compares it by reference, so a new one makes all the
   * groups on screen draw again.
   */
  display: SkuDisplay;
}

/** A colour with its sizes, or with its cartons. All figures are the supplier's. */
export const SkuGroupView = memo(function SkuGroupView({ group, isLastOfProduct, display }: Props) {
  const { storageFormat, permissions } = display;
  const { lines } = group;
  // Cartons are listed in any case. With colour and size both permitted they show sizes, below a
  // line of totals. Otherwise they show prices in that place, and the totals are left out. In the
  // other formats the totals always appear, and lines are added if sizes are permitted and at
  // least one line has a size label.
  const isBox = storageFormat === 'box';
  const showsSizes = isBox
    ? permissions.color && permissions.size
    : permissions.size && lines.some(hasSkuSizeLabel);
  const showsTotals = !isBox || showsSizes;
  // Null when there is no picture to show; the image then can't be pressed either.
  const picture = display.pictureOf(group.imageUrl);
  // One line without a product counts for the whole group. The product's header has its warning
  // mark then, and marks on colour and sizes would only repeat it.
  const isLinked = !lines.some(({ missingProduct }) => missingProduct);

  return (
    <View style={[styles.group, !isLastOfProduct && styles.ruled]}>
      <ProductImage
        imageId={picture}
        onPress={picture ? display.onPreviewImage : undefined}
        style={styles.picture}
      />
      <View style={styles.column}>
        {permissions.color && (
          <ColorLine group={group} isLinked={isLinked} isAccessoryMode={display.isAccessoryMode} />
        )}
        {showsTotals && (
          <View style={styles.line}>
            <PriceCell {...figuresOf(group, display)} />
            <QuantityCell
              text={totalText(group, display.rollUnit)}
              isMantissa={permissions.mantissa && lines.some(isMantissaSkuLine)}
            />
            <Text style={[styles.figure, styles.money]}>{moneyText(group.totalAmount, display)}</Text>
          </View>
        )}
        {(isBox || showsSizes) &&
          lines.map((line, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a flying list hands a row's views on to another colour's lines
            <SkuLine key={at} line={line} showsSize={showsSizes} isLinked={isLinked} display={display} />
          ))}
      </View>
    </View>
  );
});

interface SkuLineProps {
  line: InstockSkuLine;
  showsSize: boolean;
  isLinked: boolean;
  display: SkuDisplay;
}

/** By itself, so that a line whose views are taken over draws only the texts that differ. */
function SkuLine({ line, showsSize, isLinked, display }: SkuLineProps) {
  const { storageFormat, permissions } = display;
  return (
    <View style={[styles.line, styles.skuLine]}>
      {showsSize ? (
        <SizeCell
          supplierName={line.supplierSizeName}
          localName={line.localSizeName}
          isWarned={line.missingSize && isLinked}
        />
      ) : (
        <PriceCell {...figuresOf(line, display)} />
      )}
      <QuantityCell
        text={formatLineQuantityText(line, storageFormat)}
        isMantissa={permissions.mantissa && isMantissaSkuLine(line)}
        isMuted={true}
      />
      <Text style={[styles.figure, styles.money, styles.muted]}>{moneyText(line.amount, display)}</Text>
    </View>
  );
}

/**
 * Serves a group as well as a line, since both have these four fields. The discount depends on its
 * own setting, not on the permission for prices, so it can appear without a price.
 */
function figuresOf(
  own: Pick<InstockSkuLine, 'unitPrice' | 'unitPriceText' | 'discount' | 'discountShow'>,
  { permissions, currencySymbol, discountEnabled }: SkuDisplay,
) {
  return {
    price: permissions.purchasePrice ? priceText(own, currencySymbol) : '',
    discount: discountEnabled ? discountBadge(own) : '',
  };
}

/**
 * An empty text where amounts may not be seen. It is drawn all the same, so the quantity doesn't
 * move to the right.
 */
function moneyText(amount: number, { permissions, moneyLength }: SkuDisplay): string {
  return permissions.purchaseMoney ? formatNumberToEn(amount, moneyLength) : '';
}

/**
 * With 3 rolls, the unit 'R' and a quantity of 120 it gives '3R/ 120'. Without rolls, or with 0,
 * just '120'.
 */
function totalText({ rolls, totalQuantity }: InstockSkuGroup, rollUnit: string): string {
  return rolls ? `${rolls}${rollUnit}/ ${totalQuantity}` : String(totalQuantity);
}

interface ColorLineProps {
  group: InstockSkuGroup;
  isLinked: boolean;
  isAccessoryMode: boolean;
}

function ColorLine({ group, isLinked, isAccessoryMode }: ColorLineProps) {
  const { supplierColorName, localColorName, missingColor } = group;
  // Accessories may come without a colour from the supplier; spaces alone count as none. The local
  // name then takes the supplier's place, and as MappedName gets it twice, it shows it once
  // without an arrow. In other modes a blank name is kept, and may be marked.
  const isNameless = isAccessoryMode && supplierColorName.trim() === '';
  // With no name on either side the line would be empty, so it is left out altogether.
  if (isNameless && localColorName === '') return null;
  return (
    <View style={styles.color}>
      <MappedName supplierName={isNameless ? localColorName : supplierColorName} localName={localColorName} />
      {missingColor && isLinked && !isNameless && <WarningMark />}
    </View>
  );
}

/**
 * Without a discount the text stands alone with the column's width, which saves a view in a long
 * list. With one, price and badge share a cell that may wrap.
 */
function PriceCell({ price, discount }: { price: string; discount: string }) {
  if (discount === '') return <Text style={[styles.figure, styles.muted, styles.price]}>{price}</Text>;
  return (
    <View style={styles.first}>
      {price !== '' && <Text style={[styles.figure, styles.muted]}>{price}</Text>}
      {discount !== '' && <Text style={styles.discount}>{discount}</Text>}
    </View>
  );
}

interface QuantityCellProps {
  text: string;
  isMantissa: boolean;
  isMuted?: boolean;
}

/** A long list has thousands of these: the text stands alone where nothing stands beside it. */
function QuantityCell({ text, isMantissa, isMuted = false }: QuantityCellProps) {
  // Shared by both forms below, so the number looks the same with and without the picture; the
  // width goes to whichever element is the outer one.
  const style = [styles.figure, isMuted && styles.muted];
  if (!isMantissa) return <Text style={[style, styles.quantity]}>{text}</Text>;
  return (
    <View style={[styles.quantity, styles.marked]}>
      <Image source={mantissaPicture} style={styles.mantissa} />
      <Text style={style}>{text}</Text>
    </View>
  );
}

interface SizeCellProps {
  supplierName: string;
  localName: string;
  /**
   * The size has no counterpart here although the product is linked.
   */
  isWarned: boolean;
}

function SizeCell({ supplierName, localName, isWarned }: SizeCellProps) {
  // With a warning the supplier's name stands alone: there is no local size to put behind the
  // arrow.
  if (!isWarned) return <MappedName supplierName={supplierName} localName={localName} style={styles.size} />;
  return (
    <View style={styles.first}>
      <Text style={styles.figure}>{supplierName}</Text>
      <WarningMark />
    </View>
  );
}

const PICTURE = 65;
/**
 * A minimum: lines with little text are equally high, and a wrapped name can still make its line
 * higher.
 */
const LINE_HEIGHT = 28;

/**
 * The columns take 40, 30 and 30 percent in the totals and in the lines below, which keeps them
 * aligned. Money may grow but not shrink, and the first column gives way to it. A change of one
 * width has to be made in `first`, `size` and `price` alike, as they are the same column.
 */
const styles = StyleSheet.create({
  group: {
    flexDirection: 'row',
    gap: 12,
    minHeight: 74,
    paddingVertical: 6,
    paddingHorizontal: 16,
    backgroundColor: normalColors.white,
  },
  ruled: {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  picture: { width: PICTURE, height: PICTURE, borderRadius: 4 },
  column: { flex: 1 },
  color: { flexDirection: 'row', alignItems: 'center', minHeight: LINE_HEIGHT, paddingVertical: 4 },
  line: { flexDirection: 'row', alignItems: 'center', minHeight: LINE_HEIGHT, paddingVertical: 4 },
  skuLine: {
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
  },
  first: {
    width: '40%',
    flexShrink: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 6,
  },
  size: { width: '40%', fontSize: 14 },
  price: { width: '40%', flexShrink: 1 },
  quantity: { width: '30%', textAlign: 'right' },
  marked: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  figure: { fontSize: 14, color: normalColors.emphasis },
  /** Takes more for a million, which would break into two lines. */
  money: { minWidth: '30%', flexShrink: 0, paddingLeft: 8, textAlign: 'right' },
  muted: { color: normalColors.grayText },
  mantissa: { width: 20, height: 20, marginRight: 4 },
  discount: {
    paddingHorizontal: 3,
    borderRadius: 3,
    overflow: 'hidden',
    fontSize: 12,
    color: normalColors.themePrimary,
    backgroundColor: '#e8f2ff',
  },
});
