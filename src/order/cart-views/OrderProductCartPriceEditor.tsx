/*
 * Shows a centred popup in which a price, a discount and, if asked for, a quantity are entered and
 * handed to the owner together. The outer component fits the popup between the top inset and the
 * keyboard; the inner one holds the state. It keeps only the fields that the user has touched and
 * lays them over those worked out from the sale info on each render, so late prices fill the rest.
 * Confirming runs through the rules in priceEditing, then the quantity limit, then a check that
 * something was touched, before onConfirm is called. Unless that returns false, the editor closes.
 */
import { useEffect, useRef, useState } from 'react';
import { Dimensions, Keyboard, ScrollView, StyleSheet, View } from 'react-native';
import { useMMKVBoolean } from 'react-native-mmkv';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { OrderPopup } from '#/order/form/OrderPopup';
import { discountRemainingRate } from '#/order/lines/discountPercent';
import { ExactDecimal } from '#/order/lines/orderArithmetic';
import { formatDiscountInputValue } from '#/order/lines/orderTexts';
import type { SaleInfo } from '#/order/lines/saleInfo';
import type { ProductPriceDisplayConfig } from '#/products/ProductPriceDisplayConfig';
import { formatProductPrice } from '#/products/productPriceDisplay';
import { appKeyValueStorage } from '#/store/keyValueStorage';
import { Button } from '#/ui/Button';
import { TextInput, type TextInputHandle, type TextInputProps } from '#/ui/input/TextInput';
import { CustomInputPanelProvider, useCustomInputPanel } from '#/ui/inputpanel/CustomInputPanelProvider';
import { useKeyboardCover } from '#/ui/keyboard/useKeyboardCover';
import { useTranslate } from '#/ui/language/useTranslate';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { useOverlayScopeItem } from '#/ui/portal/OverlayScope';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { typedDecimal } from '#/utils/numberText';
import { PriceEditorQuantity } from './PriceEditorQuantity';
import {
  confirmedPriceEdit,
  editsDiscount,
  editsPrice,
  limitedQuantity,
  type PriceEditorConfirmation,
  type PriceEditorFields,
  type PriceEditorRules,
  untouchedFields,
} from './priceEditing';
import { ReferencePrices, ReferencePricesDivider } from './ReferencePrices';

/**
 * Worked out once, when the module loads: a screen 400 wide gives 344, one 700 wide gives 520.
 */
const WIDTH = Math.min(Dimensions.get('screen').width * 0.86, 520);
/**
 * The free height counts when it is less. With a height of 800, a keyboard of 300 and a top inset
 * of 40, 800 - 300 - 40 - 12 leaves 448.
 */
const MOST_HEIGHT = 580;
/** Above and below. */
const MARGIN = 6;
/** Until the popup has begun to move in. */
const FOCUS_DELAY = 80;

/**
 * The picked members are those of the rules, so what the owner passes reaches the functions of
 * priceEditing under the same names and types.
 */
export interface PriceEditorProps
  extends Pick<PriceEditorRules, 'mode' | 'partialEditValues' | 'quantityEditor'> {
  visible: boolean;
  /** What it begins with. Later figures take the place of those that the user has left alone. */
  saleInfo?: SaleInfo;
  /** The price and its choices are still on their way. */
  priceOptionsLoading?: boolean;
  /** Where the device keeps that the user hides these choices; without it they can't be hidden. */
  referencePriceVisibilityKey?: string;
  /** Without a customer no price of theirs was a promotion. */
  clientId?: string;
  /**
   * Reaches the quantity row only; the price and discount fields take no notice of it.
   */
  numberInputConfirmSound?: boolean;
  priceDisplay: ProductPriceDisplayConfig;
  /**
   * Off unless given. It is passed on as one of the rules, and editsDiscount decides from all of
   * them whether the field is there.
   */
  canEditDiscount?: boolean;
  /**
   * The choice stands inside the discount block, so it also needs a discount that can be edited.
   */
  showWholeDiscount?: boolean;
  /**
   * Holds until the user presses yes or no; from then on their choice counts.
   */
  initialWholeDiscount?: boolean;
  /** What the price belongs to. */
  contextRows?: readonly { label: string; value: string }[];
  /**
   * Called by the popup itself, and by confirm both after a handover and when there was nothing to
   * hand over.
   */
  onClose: () => void;
  /** What is absent isn't to change. False keeps the editor open. */
  onConfirm: (
    price: number | undefined,
    discountPercent: number | undefined,
    details: PriceEditorConfirmation,
  ) => unknown;
}

/** Sets the price and the discount of a product, or of lines in the order. */
export function OrderProductCartPriceEditor({ visible, ...props }: PriceEditorProps) {
  // The input panel is asked for in the content and not here, since a hook finds only a provider
  // above its own component, and this component is what renders the provider.
  const { height } = useActualDimensions();
  const insets = useSafeAreaInsets();
  const covered = useKeyboardCover();
  useOverlayScopeItem(visible);
  return (
    <OrderPopup
      visible={visible}
      position="center"
      center={true}
      width={WIDTH}
      maxHeight={Math.min(MOST_HEIGHT, height - covered - insets.top - 2 * MARGIN)}
      popupStyle={styles.popup}
      keyboardVisible={covered > 0}
      keyboardHeight={covered}
      dismissKeyboardOnOpen={false}
      onClose={props.onClose}
    >
      <CustomInputPanelProvider>
        <OrderProductCartPriceEditorContent {...props} />
      </CustomInputPanelProvider>
    </OrderPopup>
  );
}

/**
 * Has to stand below a CustomInputPanelProvider. What was typed lives as long as this component
 * stays mounted; new props alone don't clear it.
 */
export function OrderProductCartPriceEditorContent({
  saleInfo,
  priceOptionsLoading = false,
  referencePriceVisibilityKey,
  clientId,
  numberInputConfirmSound = false,
  priceDisplay,
  initialWholeDiscount = false,
  contextRows = [],
  onClose,
  onConfirm,
  canEditDiscount = false,
  showWholeDiscount = false,
  ...given
}: Omit<PriceEditorProps, 'visible'>) {
  const t = useTranslate();
  const panel = useCustomInputPanel();
  // What is left in `given` is the mode, the partial values and the quantity editor. The two flags
  // are put back because their defaults have been filled in above.
  const rules: PriceEditorRules = { ...given, canEditDiscount, showWholeDiscount };
  const hasPrice = editsPrice(rules);
  const hasDiscount = editsDiscount(rules);
  const { quantityEditor } = rules;
  // A key is present once its field was edited, even if the value is empty or the same as before.
  // confirm() relies on this to tell a touched editor from an untouched one.
  const [touched, setTouched] = useState<Partial<PriceEditorFields>>({});
  // The order of the spreads matters. With 12.5 and 10 from the sale info and a touched discount
  // of '15', the fields are '12.5' and '15'; if the sale info then changes to 20, the price
  // follows and the discount doesn't.
  const fields = { ...untouchedFields(saleInfo, initialWholeDiscount, rules), ...touched };
  // Adds to the latest state, so two edits before the next render don't lose each other.
  const edit = (changed: Partial<PriceEditorFields>) => setTouched(before => ({ ...before, ...changed }));

  // Hooks have to run on each render, so this one runs without a key too; canHide then keeps its
  // result from being used. Nothing stored counts as not hidden.
  const [isStoredHidden = false, storeHidden] = useMMKVBoolean(
    referencePriceVisibilityKey ?? '',
    appKeyValueStorage,
  );
  const canHide = referencePriceVisibilityKey !== undefined;
  // Undefined until the user switches here. From then on it wins over the stored value, so the
  // switch works even if the storage refuses to write.
  const [hides, setHides] = useState<boolean>();
  const isHidden = canHide && (hides ?? isStoredHidden);
  const { recentPriceOptions = [], priceOptions = [] } = saleInfo ?? {};
  // Decides on the divider only. The list itself is rendered without any prices as well, since it
  // is also told that they are loading.
  const hasReferencePrices = hasPrice && recentPriceOptions.length + priceOptions.length > 0;

  const firstInput = useRef<TextInputHandle>(null);
  // Focuses the price, or the discount where there is no price field. It runs once per mount, and
  // the timer is cleared so that it can't fire after the editor has gone.
  useEffect(() => {
    const timer = setTimeout(() => firstInput.current?.focus(), FOCUS_DELAY);
    return () => clearTimeout(timer);
  }, []);

  function switchReferencePrices() {
    // Comes before the write, which may throw. Both calls use the isHidden of this render and so
    // agree with each other.
    setHides(!isHidden);
    try {
      storeHidden(!isHidden);
    } catch (error) {
      // With a full storage the choice ends with the editor.
      console.warn('[OrderProductCartPriceEditor] save failed:', error);
    }
  }

  // The panel is closed first, while the editor is still there to do it.
  function close() {
    panel.close();
    onClose();
  }

  // Each step may end the confirmation, so their order counts: the rules come first, then the
  // limit, then the check for touched fields, and last the handover.
  function confirm() {
    const edited = confirmedPriceEdit(fields, rules);
    // The rules gave no result, so the editor stays open and nothing is handed over.
    if (edited === undefined) return;
    if (edited === 'unchanged') {
      close();
      return;
    }
    // Undefined without a quantity editor, which skips the step below. With 7 entered and a limit
    // of 5, this press writes 5 and returns; the next one finds 5 equal to 5 and goes on.
    const quantity = quantityEditor && limitedQuantity(fields.quantity, quantityEditor);
    if (quantity !== undefined && quantity !== fields.quantity) {
      // The user sees it before it counts.
      edit({ quantity });
      return;
    }
    // Sizes that differ would all get what is shown.
    if (Object.keys(touched).length === 0) {
      close();
      return;
    }
    // A price that hasn't come yet isn't 0.
    const isUnknown = priceOptionsLoading && fields.price === '';
    // Only the price is held back; a discount typed meanwhile is still handed over. Undefined
    // tells the owner to leave the price as it is.
    const price = isUnknown ? undefined : edited.price;
    // Just a plain false keeps the editor open. An owner that returns nothing, or a promise, sees
    // it close at once, without waiting for the promise to settle.
    if (onConfirm(price, edited.discountPercent, edited.details) !== false) close();
  }

  return (
    <>
      <ScrollView
        bounces={false}
        keyboardShouldPersistTaps="handled"
        style={styles.references}
        contentContainerStyle={styles.padded}
      >
        {contextRows.map(({ label, value }) => (
          <View key={label} style={styles.contextRow}>
            <Text style={styles.label}>{label}</Text>
            <Text numberOfLines={2} style={styles.contextValue}>
              {value}
            </Text>
          </View>
        ))}
        {hasPrice && (
          <ReferencePrices
            recentPrices={recentPriceOptions}
            clientTypePrices={priceOptions}
            isLoading={priceOptionsLoading}
            isHidden={isHidden}
            marksPromotions={Boolean(clientId)}
            priceDisplay={priceDisplay}
            onChoose={price => edit({ price })}
          />
        )}
      </ScrollView>
      <View style={[styles.padded, styles.fields]}>
        {hasReferencePrices && (
          <ReferencePricesDivider
            isHidden={isHidden}
            onToggle={canHide ? switchReferencePrices : undefined}
          />
        )}
        {quantityEditor && (
          <PriceEditorQuantity
            editor={quantityEditor}
            quantity={fields.quantity}
            confirmSound={numberInputConfirmSound}
            onChange={quantity => edit({ quantity })}
          />
        )}
        {hasPrice && (
          <NumberField
            ref={firstInput}
            label={t('Unit Price')}
            unit={priceDisplay.currencySymbol}
            value={fields.price}
            onChangeText={text => edit({ price: typedDecimal(text, priceDisplay.priceLength) })}
          />
        )}
        {hasDiscount && (
          <>
            <NumberField
              ref={hasPrice ? undefined : firstInput}
              label={t('discount')}
              unit="%"
              value={fields.discount}
              onChangeText={text =>
                edit({ discount: formatDiscountInputValue(text, fields.discount, priceDisplay.priceLength) })
              }
            />
            {priceDisplay.visible && (
              <View style={styles.row}>
                <Text style={styles.label}>{t('discounted_price')}</Text>
                <Text style={styles.discounted}>
                  {discountedPriceText(fields, priceDisplay, rules.partialEditValues !== undefined)}
                </Text>
              </View>
            )}
            {showWholeDiscount && (
              <View style={styles.row}>
                <Text style={styles.label}>{t('Whole discount')}</Text>
                {[true, false].map(choice => (
                  <Button
                    key={String(choice)}
                    text={t(choice ? 'yes' : 'no')}
                    outlined={choice !== fields.wholeDiscount}
                    onPress={() => edit({ wholeDiscount: choice })}
                    style={styles.choice}
                  />
                ))}
              </View>
            )}
          </>
        )}
      </View>
      <Button
        testID="product-selection-cart-confirm-price"
        text={t('Confirm')}
        onPress={confirm}
        style={styles.confirm}
      />
    </>
  );
}

/** Empty while it can't be told. */
function discountedPriceText(
  { price, discount }: PriceEditorFields,
  display: ProductPriceDisplayConfig,
  isPartial: boolean,
): string {
  // Number('') is 0, so an empty price passes the first test and is shown as 0. With partial
  // values an empty field gives no text at all, as there is no one figure to work from.
  if (!Number.isFinite(Number(price)) || (isPartial && (price === '' || discount === ''))) return '';
  // An empty or unreadable discount counts as 0, which leaves the full price.
  const rate = discountRemainingRate(Number(discount) || 0);
  // A price of '12.5' with a discount of '15' gives 10.625, which two decimals show as 10.63.
  return formatProductPrice(new ExactDecimal(Number(price)).times(rate).toNumber(), display);
}

/**
 * What the caller passes is spread after the defaults and may replace them, but before the style,
 * which stays the same for all number fields.
 */
function NumberField({ label, unit, ...input }: TextInputProps & { label: string; unit: string }) {
  return (
    <View style={styles.row}>
      <Text style={styles.label}>{label}</Text>
      <TextInput
        accessibilityLabel={label}
        keyboardType="decimal-pad"
        returnKeyType="done"
        selectTextOnFocus={true}
        onSubmitEditing={Keyboard.dismiss}
        {...input}
        style={styles.input}
      />
      <Text style={styles.unit}>{unit}</Text>
    </View>
  );
}

/**
 * The automatic right margin of a label pushes the rest of its row to the far side. The fixed
 * width of the unit keeps the inputs in line, whatever the currency symbol is.
 */
const styles = StyleSheet.create({
  popup: { overflow: 'hidden' },
  /** Gives way to the keyboard; the fields below don't. */
  references: { flexGrow: 0, flexShrink: 1 },
  padded: { paddingHorizontal: 16 },
  fields: { paddingBottom: 8 },
  contextRow: { minHeight: 28, flexDirection: 'row', alignItems: 'center', gap: 12 },
  contextValue: { flex: 1, fontSize: 15, textAlign: 'right', color: normalColors.emphasis },
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 8 },
  label: { marginRight: 'auto', fontSize: 15, color: normalColors.grayText },
  input: {
    width: 128,
    height: 40,
    paddingHorizontal: 10,
    paddingVertical: 0,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.hairlineSeparator,
    fontSize: 18,
    textAlign: 'right',
    color: normalColors.emphasis,
  },
  unit: { width: 24, fontSize: 15, color: normalColors.grayText },
  discounted: { fontSize: 16, color: normalColors.danger },
  choice: { minHeight: 36, minWidth: 64 },
  confirm: { minHeight: 48, borderRadius: 0 },
});
