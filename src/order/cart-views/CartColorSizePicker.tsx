/*
 * Links the sheet for a product's colours and sizes to the cart, the phone's database and the
 * server. The outer component gives every opening its own Opening, which reads the lists through
 * useProductColorSizeLists and hands them to the sheet. Confirmed ticks go through `apply` to the
 * cart. Changes to the options themselves go through `command`, which reads the list again after
 * the server's answer. A new option passes through the editor first, and closing that settles the
 * promise which the sheet got from `create`.
 */
import { useRef, useState } from 'react';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { useAppBridge } from '#/bridge/useAppBridge';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { OrderProductCart } from '#/order/cart/OrderProductCart';
import type { CartFocusTarget } from '#/order/cart/OrderProductEntryFlow';
import type { ProductConfig } from '#/order/lines/productConfig';
import type { SkuRow } from '#/order/lines/skuRow';
import { ColorSizeEditorDialog } from '#/products/ColorSizeEditorDialog';
import { type ColorSizePickerResult, ColorSizePickerSheet } from '#/products/ColorSizePickerSheet';
import {
  deleteColorSizeOption,
  moveColorSizeOptionsToGroup,
  updateColorSizeGroups,
  updateSizeOptionSort,
} from '#/products/colorSizeCommands';
import { isColorSizeOptionInvalid } from '#/products/colorSizeOptions';
import { hasTypedCodes, resolveColorSizePermissions } from '#/products/colorSizeRights';
import { createOptionSaving, type OptionSaving } from '#/products/createOptionSaving';
import type { ColorSizeKind, ColorSizeOption, ColorSizeOptionDraft } from '#/products/productTypes';
import { showToast } from '#/store/showToast';
import { ConfirmDialog } from '#/ui/dialog/ConfirmDialog';
import { useTranslate } from '#/ui/language/useTranslate';
import { useOverlayScopeItem } from '#/ui/portal/OverlayScope';
import { useLoadingToast } from '#/ui/toast/useLoadingToast';
import { isOptionId } from './cartLayout';
import { showFailure } from './showFailure';
import { type OptionIds, useProductColorSizeLists } from './useProductColorSizeLists';

interface Props {
  visible: boolean;
  cart: Pick<OrderProductCart, 'orderType' | 'activeProduct' | 'applyProductOptionChanges'>;
  displayConfig: Pick<ProductConfig, 'colorEnabled' | 'sizeEnabled'>;
  onRequestClose: () => void;
  /** The product has other colours or sizes now. `focus` is the first new one. */
  onApplied: (focus: CartFocusTarget | undefined) => void;
}

/** Where the product in the cart gets its colours and sizes, and where these are kept. */
export function CartColorSizePicker({ visible, ...props }: Props) {
  const productId = props.cart.activeProduct?.product.id ?? '';
  // The product is noted at the moment of opening, so a sheet that is open or closing keeps its
  // product even if the cart's active one changes.
  const [opening, setOpening] = useState({ isOpen: false, count: 0, productId });
  // Sets state while rendering, which React answers by rendering again at once. The next pass
  // finds isOpen equal to `visible`, which ends it. Closing leaves `count` as it is, so the same
  // Opening stays mounted with `visible` false; the next opening raises it from 1 to 2, and the
  // new key starts a fresh one.
  if (visible !== opening.isOpen) {
    setOpening(
      visible ? { isOpen: true, count: opening.count + 1, productId } : { ...opening, isOpen: false },
    );
  }
  useOverlayScopeItem(visible);
  // What one opening has read and typed is none of the next one's business.
  return opening.count === 0 ? null : (
    <Opening key={opening.count} visible={visible} {...props} productId={opening.productId} />
  );
}

function Opening({
  visible,
  productId,
  cart,
  displayConfig,
  onRequestClose,
  onApplied,
}: Props & { productId: string }) {
  const t = useTranslate();
  const { executeSql } = useAppNativeChannel();
  const { syncDataWithServer } = useAppBridge();
  const { objectForNestedKeyPath: read, rawData } = useAppFixedConfig();
  const kinds = offeredKinds(displayConfig);
  const [initialKind] = kinds;
  const { productIds, lists, loadingKinds, load, reload, change } = useProductColorSizeLists(
    productId,
    visible,
  );
  // Undefined until the product's ids have been read, which `lacksTicks` tells the sheet. An empty
  // list would instead mean that nothing is bound.
  const boundIds = productIds?.bound;
  // The cart knows the server's newest stock, but only of the warehouse that it shows.
  const shownStock = stockedOptionIds(cart.activeProduct?.skuRows ?? []);
  // Stock in either source is enough to lock an option. Until productIds is there, the cart's rows
  // count alone.
  const lockedIds = {
    color: [...new Set([...shownStock.color, ...(productIds?.stocked.color ?? [])])],
    size: [...new Set([...shownStock.size, ...(productIds?.stocked.size ?? [])])],
  };
  // Falls when the first reading has ended, whether or not it succeeded.
  const [isInitial, setInitial] = useState(true);
  const [busyText, setBusyText] = useState<string>();
  useLoadingToast(busyText);

  const [editor, setEditor] = useState<{
    isOpen: boolean;
    kind: ColorSizeKind;
    option: Partial<ColorSizeOption>;
    /**
     * Belongs to one opening of the editor, so a second try at saving goes through the same
     * function as the first.
     */
    commandToStore: OptionSaving;
  }>();
  useOverlayScopeItem(editor?.isOpen ?? false);
  /** Tells the list what has become of the option that it asked for. */
  const answerCreate = useRef<(option?: ColorSizeOption) => void>(undefined);
  const [question, setQuestion] = useState<{ message: string; answer: (isYes: boolean) => void }>();

  // Turns the confirm dialog into a promise that `remove` and the saving of an option can await.
  // The question is taken away before the answer goes out, so that one asked next isn't cleared
  // with it.
  function ask(message: string): Promise<boolean> {
    return new Promise(resolve => {
      setQuestion({
        message,
        answer(isYes) {
          setQuestion(undefined);
          resolve(isYes);
        },
      });
    });
  }

  // Shows the text and marks the sheet as loading until the work has ended. The caller still gets
  // the result or the rejection.
  function busy<Answer>(text: string, work: Promise<Answer>): Promise<Answer> {
    setBusyText(text);
    return work.finally(() => setBusyText(undefined));
  }

  /**
   * Whatever the server says, its list is read anew. That this fails is no reason to send the change again. `groups`
   * are listed, too, though no option is in them yet.
   */
  function command<Answer>(
    kind: ColorSizeKind,
    answer: Promise<Answer>,
    groups?: readonly { name: string }[],
    groupsAfterFailure = groups,
  ): Promise<Answer> {
    // Both outcomes lead to a reading and differ in the groups that go with it. They are the same
    // unless a caller gives other ones for a failure.
    const reloaded = answer.then(
      () => reload(kind, groups),
      () => reload(kind, groupsAfterFailure),
    );
    // A failed reading is shown and ends here. The chain then returns to `answer`, so callers
    // learn what the server said, but not before the reading is over.
    return busy(
      t('Loading'),
      reloaded.catch(showFailure).then(() => answer),
    );
  }

  async function apply({ changeSet }: ColorSizePickerResult) {
    if (!changeSet) return;
    try {
      await busy(t('Saving'), cart.applyProductOptionChanges(productId, changeSet));
    } catch (error) {
      showFailure(error);
      // The sheet stays open with what was ticked.
      throw error;
    }
    // With colour 7 gained and no size, the focus has colorId '7' and sizeId undefined. If nothing
    // was gained, as when options were only removed, the cart is told without a focus.
    const colorId = changeSet.colors[0]?.id;
    const sizeId = changeSet.sizes[0]?.id;
    // The time makes a later request for the same colour differ from this one.
    const focus = { productId, colorId, sizeId, highlight: false, requestKey: Date.now() };
    onApplied(colorId || sizeId ? focus : undefined);
  }

  function openEditor(kind: ColorSizeKind, option: Partial<ColorSizeOption>) {
    const commandToStore = createOptionSaving({
      run: executeSql,
      synchronise: syncDataWithServer,
      askToRestore: () => ask(t('duplicate_records_restore')),
    });
    setEditor({ isOpen: true, kind, option, commandToStore });
  }

  function create(kind: ColorSizeKind, text: string): Promise<ColorSizeOption | undefined> {
    // A creation that is still waiting is answered with undefined first. Its resolver is about to
    // be replaced, and its promise would otherwise never settle.
    answerCreate.current?.();
    openEditor(kind, { name: text.trim() });
    return new Promise(resolve => {
      answerCreate.current = resolve;
    });
  }

  function closeEditor(saved?: ColorSizeOption) {
    // Only isOpen changes, so the dialog keeps its kind and option while it closes. For an edited
    // option nobody is waiting, and the answer below goes nowhere.
    setEditor(shown => shown && { ...shown, isOpen: false });
    answerCreate.current?.(saved);
    answerCreate.current = undefined;
  }

  async function save(draft: ColorSizeOptionDraft) {
    const { kind } = draft;
    // Saving has two steps: the first settles whether the draft may be stored and gives the
    // function that does it. Without one the editor stays open with what was typed. It stays open
    // too when `store` is refused, as the error leaves before closeEditor.
    const store = await editor?.commandToStore(draft);
    if (!store) return;
    const saved = await command(kind, store());
    // The phone's copy may not have it yet. Without an id nobody could choose it.
    change(kind, list =>
      saved.id === '' || list.items.some(({ id }) => id === saved.id)
        ? list
        : { ...list, items: [saved, ...list.items] },
    );
    closeEditor(saved);
  }

  async function remove(kind: ColorSizeKind, id: string) {
    const option = lists[kind].items.find(item => item.id === id);
    // Nothing is asked about an option that has left the list or is invalid already.
    if (!option || isColorSizeOptionInvalid(option)) return;
    if (!(await ask(`${t('Are you sure you want to delete it')}\n${option.name}`))) return;
    await command(kind, deleteColorSizeOption(kind, id, syncDataWithServer)).catch(showFailure);
  }

  async function move(kind: ColorSizeKind, groupName: string, ids: readonly string[]) {
    // The present groups go along, so that one which the move leaves without options is still
    // listed. The message below is reached only if the server took the move.
    await command(
      kind,
      moveColorSizeOptionsToGroup(kind, ids, groupName, executeSql, syncDataWithServer),
      lists[kind].groups,
    );
    showToast(t('move_group_successfully'));
  }

  async function reorder(all: readonly ColorSizeOption[], changed: readonly ColorSizeOption[]) {
    // `all` gives the order to show, while `changed` is what gets sent. Without a change there is
    // nothing to do for either.
    if (changed.length === 0) return;
    // At once: the finger has just let go.
    change('size', list => ({ ...list, items: inNewOrder(list.items, all) }));
    // Once read again, the stored order replaces the one shown in advance, also after a refusal.
    await command('size', updateSizeOptionSort(changed, executeSql, syncDataWithServer), lists.size.groups);
  }

  return (
    <>
      <ColorSizePickerSheet
        visible={visible}
        closeDuration={cart.orderType === 'sales-order' ? 0 : undefined}
        mode="bind-product"
        kinds={kinds}
        initialKind={initialKind}
        colorItems={lists.color.items}
        sizeItems={lists.size.items}
        colorGroups={lists.color.groups}
        sizeGroups={lists.size.groups}
        selectedColorIds={boundIds?.color}
        boundColorIds={boundIds?.color}
        originalColorIds={boundIds?.color}
        selectedSizeIds={boundIds?.size}
        boundSizeIds={boundIds?.size}
        originalSizeIds={boundIds?.size}
        lockedColorIds={lockedIds.color}
        lockedSizeIds={lockedIds.size}
        bindingOptions={{ allowUnbind: true, includeInvalid: true, showBoundTag: true }}
        permissions={resolveColorSizePermissions(read, rawData !== undefined)}
        initialLoading={isInitial}
        lacksTicks={productIds === undefined}
        loading={busyText !== undefined}
        loadingKinds={loadingKinds}
        onOpenAnimationEnd={() => load(initialKind).finally(() => setInitial(false))}
        onKindRequest={load}
        onRequestClose={onRequestClose}
        onConfirm={apply}
        onCreatePress={create}
        onEditOption={(kind, id) => {
          // Looked up in the current list, so an id that is no longer there opens nothing.
          const option = lists[kind].items.find(item => item.id === id);
          if (option) openEditor(kind, option);
        }}
        onDeleteOption={remove}
        onManageGroupsSave={(kind, groups, changes) =>
          // Names that the server hasn't taken would stand beside the old ones.
          command(kind, updateColorSizeGroups(kind, changes, executeSql, syncDataWithServer), groups, [])
        }
        onManageGroupDelete={(kind, name) =>
          command(kind, updateColorSizeGroups(kind, [{ name, showName: '' }], executeSql, syncDataWithServer))
        }
        onMoveSelectedToGroup={move}
        onReorderSizeOptions={reorder}
        onManageGroupsValidationError={showToast}
      />
      {editor && (
        <ColorSizeEditorDialog
          visible={editor.isOpen}
          kind={editor.kind}
          option={editor.option}
          groups={lists[editor.kind].groups.map(({ name }) => name)}
          showCode={hasTypedCodes(read, editor.kind)}
          onRequestClose={() => closeEditor()}
          onSave={draft => save(draft).catch(showFailure)}
        />
      )}
      <ConfirmDialog
        visible={question !== undefined}
        message={question?.message ?? ''}
        autoHeight={true}
        cancelText={t('Cancel')}
        confirmText={t('Confirm')}
        onCancel={() => question?.answer(false)}
        onConfirm={() => question?.answer(true)}
      />
    </>
  );
}

function offeredKinds({
  colorEnabled,
  sizeEnabled,
}: Props['displayConfig']): [ColorSizeKind, ...ColorSizeKind[]] {
  // Both switched off is treated like both switched on. Only when they differ does one kind
  // remain: colour off and size on gives ['size']. The result is never empty, so there is an
  // initial kind to load.
  if (colorEnabled === sizeEnabled) return ['color', 'size'];
  return [colorEnabled ? 'color' : 'size'];
}

/** What is in stock can't be taken from the product. */
function stockedOptionIds(rows: readonly SkuRow[]): OptionIds {
  // Written as a negation so that a stock which is no number counts as present: NaN <= 0 is false,
  // and the option is locked rather than given up. Zero and negative stock don't lock.
  const stocked = rows.filter(({ stock }) => !(stock <= 0));
  // Rows share colours and sizes, so ids repeat, and those that isOptionId turns down are left
  // out.
  const idsOf = (ids: readonly string[]) => [...new Set(ids.filter(isOptionId))];
  return {
    color: idsOf(stocked.map(({ colorId }) => colorId)),
    size: idsOf(stocked.map(({ sizeId }) => sizeId)),
  };
}

/** Sizes that weren't in sight while others were moved keep their places. */
function inNewOrder(items: readonly ColorSizeOption[], moved: readonly ColorSizeOption[]): ColorSizeOption[] {
  // The places of the moved sizes are filled one after another from `moved`. With A, B, C, D
  // listed and D, A moved, the place of A takes D, B and C stay, and the place of D takes A: D, B,
  // C, A.
  const ids = new Set(moved.map(({ id }) => id));
  const next = moved.values();
  // The iterator advances only at a moved size. Should it run out, the item keeps its place.
  return items.map(item => (ids.has(item.id) ? (next.next().value ?? item) : item));
}
