/*
 * Picks the order lines that go into the cart together. linesOfProductGroup starts from a
 * product's id, blockLines from a pressed header and its lines; both take a first line and compare
 * the others with it. What has to agree depends on the type of order, and for returns in
 * blockLines also on the mode.
 */
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import { type CartProduct, orderItemsHaveSameProduct } from '#/order/lines/cartProduct';
import {
  orderItemMatchesHeaderWarehouse,
  orderItemWithHeaderWarehouse,
  resolveHeaderWarehouseId,
} from '#/order/lines/headerWarehouse';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import { firstTextValue } from '#/order/lines/orderTexts';
import type { OrderType } from '#/order/lines/saleInfo';
import type { ProductHeaderPressPayload } from '#/order/selected-list/pressPayloads';
import { resolveReturnOrderProductGroupReferences } from '#/order/selected-list/productGroupKeys';
import { trimmedText } from '#/utils/textOf';
import type { OrderProductCart } from './OrderProductCart';
import { orderItemProductGroupKey } from './orderLineIdentities';

/** Which of the order's lines the cart takes together. */

/**
 * A return may hold a product in several groups, by what becomes of the goods and by remark: the cart takes the first.
 * Without any line of the product all lines are answered, of which the cart then finds none.
 */
export async function linesOfProductGroup(
  lines: readonly OrderItem[],
  productId: string,
  productNo: string | undefined,
  getProductById: (id: string) => Promise<CartProduct | null>,
): Promise<readonly OrderItem[]> {
  // The number is tried just on lines without a product id, and an empty number finds nothing.
  const numbered = (number: string | undefined) =>
    number ? lines.find(line => !line.productId && trimmedText(line.productNo) === number) : undefined;
  let first = lines.find(line => line.productId === productId) ?? numbered(productNo);
  // Reading the product can help only if the caller gave no number and some line lacks its id, so
  // the request is spared otherwise.
  if (!first && productNo === undefined && lines.some(line => !line.productId)) {
    first = numbered((await getProductById(productId))?.productNo);
  }
  return first ? lines.filter(returnGroupFilter(lines, first)) : lines;
}

/**
 * The references are resolved once from the whole list and then looked up by line key, so `lines`
 * has to hold the lines that the filter will be asked about.
 */
function returnGroupFilter(lines: readonly OrderItem[], first: OrderItem): (line: OrderItem) => boolean {
  const references = resolveReturnOrderProductGroupReferences(lines);
  const remarkOf = (line: OrderItem) => trimmedText(references.get(orderItemKey(line))?.productRemark);
  const availabilityOf = (line: OrderItem) => firstTextValue(line.is_use, line.isUse);
  return line =>
    orderItemsHaveSameProduct(line, first) &&
    availabilityOf(line) === availabilityOf(first) &&
    remarkOf(line) === remarkOf(first);
}

interface BlockPage {
  orderType: OrderType;
  mode: OrderMode;
  items: readonly OrderItem[];
  cart: Pick<OrderProductCart, 'multiWarehouseEnabled' | 'warehouses'>;
}

/** The lines of a pressed product, with those that it has elsewhere in the order. */
export function blockLines(
  payload: ProductHeaderPressPayload,
  { orderType, mode, items, cart }: BlockPage,
): { headerWarehouseId: string; block: readonly OrderItem[]; lines: readonly OrderItem[] } {
  const { warehouses, multiWarehouseEnabled } = cart;
  const headerWarehouseId = resolveHeaderWarehouseId(payload, warehouses);
  let block = payload.items;
  // If no line matches the header's warehouse, the whole block stays, so a press doesn't end up
  // with nothing. The lines are passed through orderItemWithHeaderWarehouse in both cases.
  if (multiWarehouseEnabled) {
    const here = block.filter(line =>
      orderItemMatchesHeaderWarehouse(line, payload, headerWarehouseId, warehouses),
    );
    block = (here.length > 0 ? here : block).map(line =>
      orderItemWithHeaderWarehouse(line, payload, headerWarehouseId, warehouses),
    );
  }
  const [first] = payload.items;
  if (!first) return { headerWarehouseId, block, lines: [] };

  // The block's lines replace the order's own of the same id, as they may have been adapted to the
  // header's warehouse. Lines that the warehouse filter dropped count among the others again: with
  // 1 and 2 pressed and only 1 in this warehouse, 2 still comes along if it is related.
  const blockIds = new Set(block.map(({ id }) => id));
  const others = items.filter(({ id }) => !blockIds.has(id));
  const lines = [...others.filter(relatedTo(first, [...others, ...block], orderType, mode)), ...block];
  // In sales orders, lines without a product id get the pressed product's, in `lines` but not in
  // `block`.
  if (orderType !== 'sales-order') return { headerWarehouseId, block, lines };
  const productId = firstTextValue(first.productId, payload.productId);
  return {
    headerWarehouseId,
    block,
    lines: lines.map(line => (line.productId || !productId ? line : { ...line, productId })),
  };
}

function relatedTo(
  first: OrderItem,
  all: readonly OrderItem[],
  orderType: OrderType,
  mode: OrderMode,
): (line: OrderItem) => boolean {
  // Returned goods stay apart from sold ones; a missing isReturn counts as sold.
  if (orderType === 'sales-order') {
    return line =>
      orderItemsHaveSameProduct(line, first) && (line.isReturn === true) === (first.isReturn === true);
  }
  // Only an edited return is split by availability and remark. In other modes the product alone
  // decides.
  if (orderType === 'return-order') {
    return mode === 'edit' ? returnGroupFilter(all, first) : line => orderItemsHaveSameProduct(line, first);
  }
  const group = orderItemProductGroupKey(orderType, first);
  return line => orderItemProductGroupKey(orderType, line) === group;
}
