import { textOf, trimmedText } from '#/utils/textOf';
import type { ColorImageMap, SkuMapping } from './AssociationRow';
import { associationProductKey } from './associationKeys';
import type { AssociationColor, AssociationProduct } from './associationRecords';
import { mergeAssociationProducts } from './mergeAssociation';

export interface ImportSupplier {
  supplierId: string;
  supplierName: string;
}

/** What the user set of one product, and nothing else: it is laid over the product as it is at any time. */
export interface AssociationEdit {
  item?: LinkedItem;
  /** By the names of the other document, so that they hold for goods that come in later. */
  colors?: ReadonlyMap<string, ColorChoice>;
  sizes?: ReadonlyMap<string, SizeChoice>;
  /** Chosen or typed; empty texts where the field was emptied. */
  supplier?: ImportSupplier;
  purchaseUnitPrice?: string | number;
}

export type ColorChoice = Pick<SkuMapping, 'localColorId' | 'localColorName' | 'colorTouched'>;
export type SizeChoice = Pick<SkuMapping, 'localSizeId' | 'localSizeName' | 'sizeTouched'>;

/** The company's own product that it is; empty texts for none. */
export interface LinkedItem {
  id: string;
  no: string;
  imageUrl?: string;
  colorImages: ColorImageMap;
  /** Where each product belongs to a supplier. */
  supplier?: ImportSupplier;
}

/** By `associationProductKey`. */
export type AssociationEdits = ReadonlyMap<string, AssociationEdit>;

export const noEdits: AssociationEdits = new Map();

/** One product for each key, as the user has it now. One that didn't change is the same object as before. */
export function editedProducts(
  products: readonly AssociationProduct[],
  edits: AssociationEdits,
): AssociationProduct[] {
  return mergeAssociationProducts(products).map(product => {
    const edit = edits.get(associationProductKey(product));
    const before = editedBefore.get(product);
    if (before && before.edit === edit) return before.edited;
    const edited = editedProduct(product, edit);
    editedBefore.set(product, { edit, edited });
    return edited;
  });
}

const editedBefore = new WeakMap<
  AssociationProduct,
  { edit: AssociationEdit | undefined; edited: AssociationProduct }
>();

/** Without the edits of products that are gone. */
export function editsOfRemaining(
  edits: AssociationEdits,
  products: readonly AssociationProduct[],
): AssociationEdits {
  const keys = new Set(products.map(associationProductKey));
  const remaining = [...edits].filter(([key]) => keys.has(key));
  return remaining.length === edits.size ? edits : new Map(remaining);
}

export function withEdit(
  edits: AssociationEdits,
  product: AssociationProduct,
  change: AssociationEdit,
): AssociationEdits {
  const key = associationProductKey(product);
  const edit = edits.get(key);
  return new Map(edits).set(key, {
    ...edit,
    ...change,
    colors: new Map([...(edit?.colors ?? []), ...(change.colors ?? [])]),
    sizes: new Map([...(edit?.sizes ?? []), ...(change.sizes ?? [])]),
  });
}

function editedProduct(product: AssociationProduct, edit: AssociationEdit = {}): AssociationProduct {
  const { item, supplier, purchaseUnitPrice } = edit;
  return {
    ...product,
    // The other texts that tell products apart change with the edits.
    associationKey: trimmedText(product.associationKey) || associationProductKey(product),
    ...(item && {
      linkedProductId: item.id || undefined,
      linkedProductNo: item.no || undefined,
      linkedImageUrl: item.imageUrl,
    }),
    ...item?.supplier,
    ...(supplier && { ...supplier, hasEditedSupplier: true }),
    ...(purchaseUnitPrice !== undefined && { purchaseUnitPrice }),
    colors: product.colors.map(color => editedColor(color, edit, product.linkedImageUrl)),
  };
}

function editedColor(
  color: AssociationColor,
  { item, colors, sizes }: AssociationEdit,
  productImageUrl: string | undefined,
): AssociationColor {
  const chosen = colors?.get(color.colorName);
  const linkedColorId = chosen ? chosen.localColorId || undefined : color.linkedColorId;
  const images: ColorImageMap = item?.colorImages ?? {};
  const imageUrl = item ? item.imageUrl : (productImageUrl ?? color.linkedImageUrl);
  return {
    ...color,
    linkedColorId,
    ...(chosen && { linkedColorName: chosen.localColorName || undefined }),
    ...((item || chosen) && {
      linkedImageUrl: images[textOf(linkedColorId)] ?? imageUrl,
    }),
    sizes: color.sizes.map(size => {
      const chosenSize = sizes?.get(size.sizeName);
      return {
        ...size,
        ...(chosen && { colorTouched: chosen.colorTouched }),
        ...(chosenSize && {
          linkedSizeId: chosenSize.localSizeId || undefined,
          linkedSizeName: chosenSize.localSizeName || undefined,
          sizeTouched: chosenSize.sizeTouched,
        }),
      };
    }),
  };
}
