/*
 * Finds the pictures for the products of an order and puts them into the model. The ids collected
 * from the model feed the query, and its rows, newest first, are grouped by product and matched to
 * each colour through the colour's first line. Sales and stock-in orders fall back differently
 * when a colour has no picture, and pre-orders are left alone. Results are remembered per array of
 * rows, so passing the same array again gives back the same groups and colours.
 */
import { namedSqlList } from '#/data/namedSqlList';
import type { SqlStatement } from '#/order/lines/productSql';
import type { OrderType } from '#/order/lines/saleInfo';
import { groupedBy } from '#/utils/groupedBy';
import { oncePerObject } from '#/utils/oncePerObject';
import { trimmedText } from '#/utils/textOf';
import type {
  OrderSelectedProductColor,
  OrderSelectedProductGroup,
  OrderSelectedProductsModel,
} from './selectedProductsModel';

/** A picture of a product, or of one of its colours, as the local database has it. */
export interface ProductGalleryRow {
  relation_id?: unknown;
  /** The colour; empty or 0 for the whole product. */
  target_id?: unknown;
  cover?: unknown;
  file_url?: string | null;
}

/** Newest first. */
export function buildOrderProductImagesSql(
  productIds: readonly string[],
  includeEmptyFiles = false,
): SqlStatement {
  const { placeholders, params } = namedSqlList('productId', productIds);
  // Rows without a file are left out unless asked for. The descending order below matters to the
  // choice among several covers or several pictures of one place.
  const withFile = includeEmptyFiles ? '' : " AND file_url IS NOT NULL AND file_url <> ''";
  return {
    sql: `SELECT relation_id, target_id, cover, file_url FROM gallery WHERE relation_type = 1 AND relation_id IN (${placeholders})${withFile} ORDER BY id DESC`,
    params,
  };
}

/** The products whose pictures a list asks for; a pre-order's lines bring their own. */
export function pictureProductIds({ orderType, groups }: OrderSelectedProductsModel): string[] {
  if (orderType === 'pre-order') return [];
  // Ids are compared as trimmed text, so a product with several lines is asked for once.
  const ids = new Set(groups.flatMap(group => group.sourceItems.map(line => trimmedText(line.productId))));
  ids.delete('');
  // Sorting makes the result independent of the order of the lines. It goes by text: "10" comes
  // before "9".
  return [...ids].sort();
}

type Pictured = OrderSelectedProductGroup | OrderSelectedProductColor;

interface Gallery {
  byProduct: ReadonlyMap<string, readonly ProductGalleryRow[]>;
  /** What groups and colours became: the same objects for as long as they don't change. */
  pictured: WeakMap<Pictured, Pictured>;
}

/**
 * The index and the remembered results belong to one array of rows; a new array starts with
 * neither, so old pictures can't linger.
 */
const galleryOf = oncePerObject(
  (images: readonly ProductGalleryRow[]): Gallery => ({
    byProduct: groupedBy(images, image => trimmedText(image.relation_id)),
    pictured: new WeakMap(),
  }),
);

/** The model with the gallery's pictures; what gets no other picture stays the same object. */
export function applyOrderSelectedProductImages(
  model: OrderSelectedProductsModel,
  images: readonly ProductGalleryRow[],
): OrderSelectedProductsModel {
  if (model.orderType === 'pre-order') return model;
  const { byProduct, pictured } = galleryOf(images);
  // Looks up the part by identity and computes it only the first time. Unchanged parts are stored
  // too, as themselves.
  const once = <Part extends Pictured>(part: Part, withPictures: (part: Part) => Part): Part => {
    const result = (pictured.get(part) as Part | undefined) ?? withPictures(part);
    pictured.set(part, result);
    return result;
  };
  const picturedColor = (color: OrderSelectedProductColor): OrderSelectedProductColor => {
    const picUrl = pictureOf(model.orderType, color, byProduct);
    // Copying only on a difference is what lets the group, and then the model, stay the same
    // object.
    return picUrl === color.picUrl ? color : { ...color, picUrl };
  };
  const picturedGroup = (group: OrderSelectedProductGroup): OrderSelectedProductGroup => {
    // Colours come first: the group is copied only if at least one of them was.
    const colors = group.colors.map(color => once(color, picturedColor));
    return colors.every((color, at) => color === group.colors[at]) ? group : { ...group, colors };
  };
  const groups = model.groups.map(group => once(group, picturedGroup));
  return groups.every((group, at) => group === model.groups[at]) ? model : { ...model, groups };
}

function pictureOf(
  orderType: OrderType,
  { sourceItems: [line] }: OrderSelectedProductColor,
  byProduct: Gallery['byProduct'],
): string | null {
  const images = byProduct.get(trimmedText(line?.productId)) ?? [];
  // An empty file name counts as no picture and gives null, even where the line brought a picture
  // of its own.
  if (orderType !== 'stock-in-order') return selectSalesProductImage(images, line?.colorId)?.file_url || null;
  return selectStockInProductImage(images, line?.colorId)?.file_url || line?.upstreamOrderImageUrl || null;
}

/** The colour's picture, else the cover, else one of the whole product. */
export function selectSalesProductImage<Row extends ProductGalleryRow>(
  images: readonly Row[] | null | undefined,
  colorId: unknown,
): Row | undefined {
  const places = new Map<string, Row>();
  let cover: Row | undefined;
  for (const image of images ?? []) {
    const place = colorOf(image.target_id);
    // A cover takes its place even from a picture already there, and a later cover replaces an
    // earlier one, so with the newest first the oldest cover remains. Other rows need a file and
    // only fill a free place.
    if (isCover(image)) {
      cover = image;
      places.set(place, image);
    } else if (image.file_url && !places.has(place)) places.set(place, image);
  }
  // With a cover for colour 4 and plain rows for colour 5 and the whole product, colour 5 gets its
  // own, colour 6 the cover, and a line without a colour the product's, since its id maps to that
  // place.
  return places.get(colorOf(colorId)) ?? cover ?? places.get(WHOLE_PRODUCT);
}

/** For a row that stands for several colours. */
export function selectBatchProductImage<Row extends ProductGalleryRow>(
  images: readonly Row[],
  colorIds: ReadonlySet<string>,
): Row | undefined {
  // The colours come last here, after any cover and the whole product, and only they must have a
  // file.
  return (
    images.find(isCover) ??
    images.find(image => colorOf(image.target_id) === WHOLE_PRODUCT) ??
    images.find(image => colorIds.has(trimmedText(image.target_id)) && trimmedText(image.file_url) !== '')
  );
}

function selectStockInProductImage(
  images: readonly ProductGalleryRow[],
  colorId: unknown,
): ProductGalleryRow | undefined {
  const color = colorOf(colorId);
  // A line without a colour skips this step, as its rows are those of the whole product gathered
  // next.
  const ofColor = color === WHOLE_PRODUCT ? [] : images.filter(image => colorOf(image.target_id) === color);
  const ofProduct = images.filter(image => colorOf(image.target_id) === WHOLE_PRODUCT);
  // Within the colour, and then within the product, a cover goes before the newest row. A cover of
  // another colour is never used, unlike in a sales order.
  return ofColor.find(isCover) ?? ofColor[0] ?? ofProduct.find(isCover) ?? ofProduct[0];
}

const WHOLE_PRODUCT = '0';

/**
 * Missing, blank and 0 ids all end up as the same place, for lines as well as for gallery rows.
 */
function colorOf(id: unknown): string {
  return trimmedText(id) || WHOLE_PRODUCT;
}

function isCover(image: ProductGalleryRow): boolean {
  // Compared as text, so both the number 1 and "1" count.
  return trimmedText(image.cover) === '1';
}
