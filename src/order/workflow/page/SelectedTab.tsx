/*
 * Shows the selected products and handles what is done to a product, a colour group or a single
 * line. A press becomes a target for the price editor, whose values return to `confirm`; this
 * works out new lines from the current draft and writes them through the page's edit functions.
 * Deletions pass through a question first. Some lines need their stock read before the editor
 * opens, so the newest press is tracked and the draft is read again after the wait. Lines locked
 * by a supplier are refused with a message before anything opens.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { PriceEditorConfirmation } from '#/order/cart-views/priceEditing';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import { maxPurchaseMessage, selectedSkuDeleteMessage } from '#/order/form/selectedItemEditor';
import { orderInventoryUserId } from '#/order/lines/inventoryUser';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import { formatQuestionTitle } from '#/order/lines/orderTexts';
import { multiWarehouseEnabled } from '#/order/lines/orderValueHelpers';
import { skuOptionDisplayName } from '#/order/lines/skuRow';
import type { ColorGroupPressPayload, ProductHeaderPressPayload } from '#/order/selected-list/pressPayloads';
import { SelectedProductsList } from '#/order/selected-list/SelectedProductsList';
import type { SelectedProductsListProps } from '#/order/selected-list/SelectedProductsListProps';
import type {
  OrderSelectedProductGroup,
  ReturnAvailability,
} from '#/order/selected-list/selectedProductsModel';
import { showToast } from '#/store/showToast';
import { useQuestion } from '#/ui/dialog/useQuestion';
import { useTranslate } from '#/ui/language/useTranslate';
import { skuQuantityMaxDigitsMessage } from '#/ui/numberpad/skuQuantityRules';
import { latestOnly } from '#/utils/latestOnly';
import { useSameFunction } from '#/utils/useSameFunction';
import { selectionLabelKey } from './EntryPanel';
import {
  changeOrderLines,
  deleteOrderLines,
  type OrderPageEditing,
  setReturnAvailability,
} from './orderPageEdits';
import { areSupplierLocked, type OrderPageRules } from './orderPageRules';
import { orderPageStyles } from './orderPageStyles';
import type { PrimaryFieldCollapse } from './primaryFieldCollapse';
import { type SelectedPriceEditor, SelectedPriceEditorHost } from './SelectedPriceEditorHost';
import {
  colorGroupTarget,
  editedLines,
  editorSaleInfo,
  type LineEditingScope,
  lineTarget,
  needsFreshStock,
  readFreshStock,
  type SelectedEditorTarget,
} from './selectedLineEditing';
import { usePageOverlay } from './usePageOverlay';
import type { SelectedProducts } from './useSelectedProductsModel';

interface Props extends PrimaryFieldCollapse, Pick<SelectedProductsListProps, 'scrollsToTop'> {
  page: OrderPageEditing;
  mode: OrderMode;
  rules: OrderPageRules;
  products: SelectedProducts;
  originalItems?: readonly OrderItem[];
  performanceOptimized: boolean;
  /**
   * Includes the height of the footer and primary field, so that the last line can be scrolled
   * clear of them.
   */
  paddingBottom: number;
  renderProductFooter?: (group: OrderSelectedProductGroup) => ReactNode;
  closeSwipes: () => void;
  onNativeSwipeCloserReady: SelectedProductsListProps['onNativeSwipeCloserReady'];
  /** Brings a product back into the cart; not called for locked ones. */
  onOpenProduct: (payload: ProductHeaderPressPayload) => void;
  onPreview: (images: readonly string[], index: number) => void;
}

/** The order's lines, and all that can be done with them one by one. */
export function SelectedTab(props: Props) {
  const { page, mode, rules, closeSwipes, paddingBottom } = props;
  const { model, permission, productConfig, priceDisplay } = props.products;
  const { config } = page;
  const { orderType, productEntry } = config;
  const t = useTranslate();
  const { objectForNestedKeyPath } = useAppFixedConfig();
  // Gathers what the line editing functions need to know. The rights to price and discount come
  // from the permissions, the right to quantity from the order's rules.
  const scope: LineEditingScope = {
    orderType,
    productConfig,
    canEditPrice: permission.price,
    canEditDiscount: permission.discount,
    canEditQuantity: rules.canEditQuantity,
    allowNegativeQuantity: rules.allowNegativeQuantity,
    isStockUnlimited: rules.isStockUnlimited,
    multiWarehouse: multiWarehouseEnabled(objectForNestedKeyPath),
    isProductionStockIn: rules.isProductionStockIn,
    originalItems: props.originalItems,
  };
  const { executeSql } = useAppNativeChannel();
  const editor = useRef<SelectedPriceEditor>(null);
  // Of quick presses only the newest opens the editor: else a price would land on another line.
  const [presses] = useState(latestOnly);
  // Leaving the page cancels a press that still waits for stock, so its answer neither opens an
  // editor nor shows a message.
  useEffect(() => presses.cancel, [presses]);
  const { ask, isAsking, question } = useQuestion();
  // The question blocks the page just as the editor does, and is reported in the same way.
  usePageOverlay(isAsking);

  // More than a check: it also shows the message. Call it in answer to a press, not while
  // rendering, and stop when it gives true.
  function refusesLocked(lines: readonly OrderItem[]): boolean {
    const isLocked = areSupplierLocked(orderType, lines);
    if (isLocked) showToast(t('supplier_product_locked'));
    return isLocked;
  }

  // Cancelling comes first, or a slow stock read could open the editor on top of the question.
  // Swipes close even if the lines turn out to be locked. Nothing is deleted until the question is
  // answered.
  function askToDelete(lines: readonly OrderItem[], message: string) {
    presses.cancel();
    closeSwipes();
    if (!refusesLocked(lines)) ask(message, () => deleteOrderLines(page, lines));
  }

  // Serves both the list's delete action and a quantity of 0 confirmed in the editor.
  function deleteLine(line: OrderItem) {
    askToDelete([line], selectedSkuDeleteMessage(line, scope.productConfig.configType));
  }

  function open(target: SelectedEditorTarget) {
    editor.current?.open(target, editorSaleInfo(target.items, orderType));
  }

  // Past the lock, the page still makes its own entry check before it opens the product.
  function pressProduct(payload: ProductHeaderPressPayload) {
    if (!refusesLocked(payload.items)) props.onOpenProduct(payload);
  }

  // Opens at once, so an earlier line press that still waits has to be cancelled. The right to
  // change quantities isn't enough here: a colour group opens for price or discount only.
  function pressColor(payload: ColorGroupPressPayload) {
    presses.cancel();
    if (refusesLocked(payload.items)) return;
    if (scope.canEditPrice || scope.canEditDiscount) open(colorGroupTarget(payload, scope));
  }

  async function pressLine(line: OrderItem) {
    // Taken before the checks, so that even a refused press makes an earlier, waiting one out of
    // date.
    const isLatest = presses.next();
    if (refusesLocked([line])) return;
    if (!scope.canEditPrice && !scope.canEditDiscount && !scope.canEditQuantity) return;
    // Without a need for fresh stock there is no wait, and the editor opens in the same press.
    if (!needsFreshStock(line, scope)) {
      open(lineTarget(line, scope, page.getDraft().items));
      return;
    }
    // A user id goes along only for a new order; in other modes the stock is read without one.
    const userId = mode === 'create' ? orderInventoryUserId(orderType, objectForNestedKeyPath) : undefined;
    const latestLines = () => page.getDraft().items;
    // Three outcomes are told apart below: null for a read that failed, undefined for an answer
    // without usable stock, and anything else as the stock, even 0. Catching the error here keeps
    // the promise from being rejected unhandled.
    const stock = await readFreshStock(line, scope, userId, executeSql, latestLines).catch(error => {
      console.warn('[OrderPage] stock of a line', error);
      return null;
    });
    // Stands before the messages as well, so an outdated press stays silent even when its read
    // failed.
    if (!isLatest()) return;
    // The order may have changed during the wait, so the line is looked up again by key. If it is
    // gone, nothing opens; if it has changed, the editor starts from the new values.
    const present = latestLines().find(other => orderItemKey(other) === orderItemKey(line));
    if (stock === null) showToast(t('data_acquisition_failed_please_check_the_network'));
    else if (stock === undefined) showToast(t('Data error'));
    else if (present) open(lineTarget(present, scope, latestLines(), stock));
  }

  // True means that the values were dealt with, false that the editor stays open for another try.
  function confirm(
    target: SelectedEditorTarget,
    price: number | undefined,
    discountPercent: number,
    details: PriceEditorConfirmation,
  ): boolean {
    const [line] = target.items;
    // A quantity of 0 is a wish to delete, so the price and discount entered with it are dropped.
    // True is returned although the question is still unanswered; if it is declined, the line
    // stays as it was.
    if (line && target.quantityEditable && details.quantity === 0) {
      deleteLine(line);
      return true;
    }
    const { items } = page.getDraft();
    // A whole discount concerns the order and not just the target, so the lock is checked against
    // all the lines in the draft.
    if (details.wholeDiscount && refusesLocked(items)) return false;
    const edit = { ...details, price, discountPercent };
    // Gives either a refusal with its text or the new lines. A refusal leaves the draft untouched.
    const result = editedLines(items, target, edit, scope);
    if ('refusal' in result) {
      showToast(result.refusal);
      return false;
    }
    changeOrderLines(page, result.lines);
    return true;
  }

  // The same for good: neither the list nor the closed editor needs drawing because something else has changed.
  const openProduct = useSameFunction(pressProduct);
  const openColor = useSameFunction(pressColor);
  const openLine = useSameFunction(pressLine);
  const confirmTarget = useSameFunction(confirm);
  // An adjusted quantity is reported as such; otherwise the message is built from the limit.
  const tellLimit = useSameFunction((limit: number, isAdjusted: boolean) =>
    showToast(
      isAdjusted
        ? t('automatically_adjusted_to_maximum_stock')
        : maxPurchaseMessage(limit, scope.productConfig.capabilityEnabled),
    ),
  );

  function deleteProduct({ items, productNo }: ProductHeaderPressPayload) {
    askToDelete(items, formatQuestionTitle(`${t('delete_product')} "${productNo}"`));
  }

  // A group named `Red` is asked about as `"Red"`, with the verb for a colour or for a product. A
  // blank name leaves `question` falsy, and the general wording takes its place.
  function deleteColor({ items, colorName }: ColorGroupPressPayload) {
    const name = colorName.trim();
    // Goods without a colour stand under their product's name.
    const isColor = items.some(item => skuOptionDisplayName(item.colorName ?? '') !== '');
    const removal = t(isColor ? 'remove_color' : 'delete_product');
    const question = name && formatQuestionTitle(`${removal} "${name}"`);
    askToDelete(items, question || t('Delete the entire colour?'));
  }

  // Applies at once to the group's source lines, without a question first.
  function changeReturnAvailability(group: OrderSelectedProductGroup, next: ReturnAvailability) {
    setReturnAvailability(page, group.sourceItems, next);
  }

  const { isEditable, isSupplierLocked } = rules;
  // A press on a locked product says so, whatever else it would do.
  const opensProducts = isEditable && (rules.canAddProducts || isSupplierLocked);
  // The lock merely keeps the press alive so that it can be answered. It grants nothing:
  // `pressColor` and `pressLine` refuse locked lines and then check the rights again.
  const editsPrices = isEditable && (scope.canEditPrice || scope.canEditDiscount || isSupplierLocked);
  // The right to change quantities makes single lines pressable, but not colour groups.
  const editsLines = editsPrices || (isEditable && rules.canEditQuantity);
  const deletesLines = isEditable && rules.canDeleteLines;
  const emptyState = productEntry?.selectedProductsEmptyState;
  const headerColor = productEntry?.selectedProductHeaderBackgroundColor;
  const isStockIn = orderType === 'stock-in-order';
  // An action that isn't allowed is passed as undefined instead of a handler that refuses. In an
  // order that can't be edited, colour groups can be folded instead. The editor's host is mounted
  // even while closed, so that its ref is ready for the first press. Its `discount` mode also
  // serves where only the quantity may be changed, with `canEditDiscount` false.
  return (
    <>
      {model.groups.length > 0 && (
        <View
          style={[orderPageStyles.selectedProductsTopFill, headerColor && { backgroundColor: headerColor }]}
        />
      )}
      <SelectedProductsList
        model={model}
        virtualized={true}
        performanceOptimized={props.performanceOptimized}
        renderProductFooter={props.renderProductFooter}
        onNativeSwipeCloserReady={props.onNativeSwipeCloserReady}
        emptyText={emptyState && t(emptyState.titleKey)}
        emptyHint={
          emptyState && t(emptyState.hintKey).replace('{product_action}', t(selectionLabelKey(config)))
        }
        productHeaderBackgroundColor={isStockIn ? '#F8F8F8' : headerColor}
        sectionHeaderBackgroundColor={isStockIn ? headerColor : undefined}
        productNoColor={productEntry?.selectedProductNoColor}
        contentPaddingBottom={paddingBottom}
        scrollsToTop={props.scrollsToTop}
        onScroll={props.onScroll}
        onScrollBeginDrag={props.onScrollBeginDrag}
        onScrollEndDrag={props.onScrollEndDrag}
        onTouchStart={props.onTouchStart}
        onTouchMove={props.onTouchMove}
        onTouchEnd={props.onTouchEnd}
        onTouchCancel={props.onTouchCancel}
        allowColorGroupToggle={!isEditable}
        onPreview={props.onPreview}
        onProductHeaderPress={opensProducts ? openProduct : undefined}
        onProductDelete={isEditable && rules.canDeleteProducts ? deleteProduct : undefined}
        onProductReturnAvailabilityChange={
          isEditable && rules.returnAvailabilityEnabled ? changeReturnAvailability : undefined
        }
        onColorGroupPress={editsPrices ? openColor : undefined}
        onColorDelete={deletesLines ? deleteColor : undefined}
        onSkuPress={editsLines ? openLine : undefined}
        onSkuDelete={deletesLines ? deleteLine : undefined}
      />
      <SelectedPriceEditorHost
        ref={editor}
        orderType={orderType}
        mode={scope.canEditPrice ? 'priceDiscount' : 'discount'}
        priceDisplay={priceDisplay}
        canEditDiscount={scope.canEditDiscount}
        showWholeDiscount={scope.canEditDiscount}
        quantityLabel={t(model.quantityLabelKey)}
        quantityDecimalPlaces={scope.productConfig.quantityDecimalPlaces}
        onLimitExceeded={tellLimit}
        onMaxDigitsExceeded={() => showToast(skuQuantityMaxDigitsMessage())}
        onConfirmTarget={confirmTarget}
      />
      {question}
    </>
  );
}
