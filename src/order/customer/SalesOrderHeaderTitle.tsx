/*
 * Shows the customer of an order in one row and lets the user type, choose or edit it. With
 * `onCustomerChange`, a picker does this work and its reports are passed up to the parent;
 * otherwise a plain input keeps the typed text in this component. Id and name come from the props
 * alone, so a choice shows only when the parent hands it back. While nobody interacts with the
 * picker, the chosen name is drawn as text over the hidden input.
 */
import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { isOneSwitch } from '#/order/lines/configReading';
import type { CustomerSelection } from '#/order/lines/customerPatches';
import { EditIcon } from '#/ui/icons/EditIcon';
import { SearchIcon } from '#/ui/icons/SearchIcon';
import { TextInput, type TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors, normalStyles } from '#/ui/theme';
import {
  type CustomerChangeMeta,
  SalesOrderCustomerPicker,
  type SalesOrderCustomerPickerHandle,
} from './SalesOrderCustomerPicker';

interface Props {
  /**
   * Empty while no customer is chosen, even if `customerName` already holds typed text.
   */
  customerId?: string;
  customerTypeName?: string;
  customerName?: string;
  customerEditable?: boolean;
  /** A long name takes a second line. */
  customerInputTwoLineLayout?: boolean;
  /**
   * This and the tax setting below are only handed to the picker, so they do nothing in a plain
   * row.
   */
  autoLoadDefaultCustomer?: boolean;
  useEffectiveTaxRate?: boolean;
  /** Stands at the row's right end. */
  rightAccessory?: ReactNode;
  onInteractionChange?: (active: boolean) => void;
  /** Without it, the row is a plain input. */
  onCustomerChange?: (customer: CustomerSelection | null, meta?: CustomerChangeMeta) => unknown;
  /**
   * Called from the picker only; what is typed into the plain input stays in `typed`.
   */
  onCustomerInputChange?: (text: string) => void;
}

/** The customer's row at the top of an order. */
export function SalesOrderHeaderTitle(props: Props) {
  const { customerId = '', customerTypeName = '', customerName = '', customerEditable = true } = props;
  const { customerInputTwoLineLayout: hasTwoLines = true, onCustomerChange } = props;
  const t = useTranslate();
  const { rawData, objectForNestedKeyPath } = useAppFixedConfig();
  // Until the configuration is loaded, customer types count as switched on. The badge still needs
  // a type name; without one the search icon stands in its place.
  const hasCustomerTypes = !rawData || isOneSwitch(objectForNestedKeyPath('config.multi_client'));
  const row = useRef<View>(null);
  const picker = useRef<SalesOrderCustomerPickerHandle>(null);
  const plainInput = useRef<TextInputHandle>(null);
  const [isInteracting, setInteracting] = useState(false);
  // Typed text holds only for the name it was typed over. With the name "A" and the text "Ab", the
  // row shows "Ab"; when the parent passes "B", `over` no longer matches and "B" is shown, with no
  // effect needed to reset the state.
  const [typed, setTyped] = useState({ over: customerName, text: customerName });
  const text = typed.over === customerName ? typed.text : customerName;

  // An input neither shrinks its text nor ends it with dots.
  const showsName = !isInteracting && customerId !== '' && customerName.trim() !== '';
  // A press anywhere in the row focuses whichever input is mounted. `collapsable={false}` keeps
  // the native view, which the picker needs as its anchor, and `accessible={false}` lets screen
  // readers reach the input and the buttons one by one.
  return (
    <Pressable
      ref={row}
      collapsable={false}
      accessible={false}
      onPress={() => (onCustomerChange ? picker : plainInput).current?.focus()}
      style={styles.row}
    >
      {hasCustomerTypes && customerTypeName !== '' ? (
        <View style={styles.badge}>
          <Text numberOfLines={2} ellipsizeMode="tail" style={styles.badgeText}>
            {customerTypeName}
          </Text>
        </View>
      ) : (
        <SearchIcon />
      )}
      <View style={styles.name}>
        {onCustomerChange ? (
          <SalesOrderCustomerPicker
            ref={picker}
            value={customerName}
            customerId={customerId}
            editable={customerEditable}
            autoLoadDefaultCustomer={props.autoLoadDefaultCustomer}
            useEffectiveTaxRate={props.useEffectiveTaxRate}
            allowClear={false}
            multiline={hasTwoLines}
            inputStyle={showsName && styles.unseen}
            anchorRef={row}
            onChange={onCustomerChange}
            onInputTextChange={next => {
              // The name already held is no edit. Passing it on would cost a parent that empties
              // the id on typing its customer. `onReplace` below goes through without this check,
              // so another customer of the same name still displaces the former one.
              if (next !== customerName) props.onCustomerInputChange?.(next);
            }}
            onReplace={props.onCustomerInputChange}
            onInteractionChange={active => {
              // Kept here as well, because it decides whether the input or the text drawn over it
              // is visible.
              setInteracting(active);
              props.onInteractionChange?.(active);
            }}
          />
        ) : (
          <TextInput
            ref={plainInput}
            value={text}
            onChangeText={next => setTyped({ over: customerName, text: next })}
            placeholder={t('select_customer')}
            placeholderTextColor={normalColors.placeholderGray}
            accessibilityLabel={t('select_customer')}
            style={[styles.input, normalStyles.bigText]}
          />
        )}
        {showsName && onCustomerChange && (
          <View pointerEvents="none" style={styles.nameOverInput}>
            <Text
              numberOfLines={hasTwoLines ? 2 : 1}
              ellipsizeMode="tail"
              adjustsFontSizeToFit={true}
              minimumFontScale={hasTwoLines ? 0.82 : 0.65}
              style={[normalStyles.bigText, normalStyles.emphasisText]}
            >
              {customerName}
            </Text>
          </View>
        )}
      </View>
      {customerEditable && customerId !== '' && text.trim() !== '' && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('Edit')}
          hitSlop={10}
          onPress={() => {
            // The picker opens the editor for the chosen customer; a plain row has none, so its
            // input gets the focus.
            if (onCustomerChange) picker.current?.openCustomerEditor();
            else plainInput.current?.focus();
          }}
          style={({ pressed }) => [styles.edit, pressed && styles.pressed]}
        >
          <EditIcon width={20} height={20} />
        </Pressable>
      )}
      {props.rightAccessory}
    </Pressable>
  );
}

/**
 * `unseen` hides the input by opacity, so it keeps its place and can still take the focus.
 * `nameOverInput` fills the same box and, with `pointerEvents` off, lets touches through.
 * `minWidth: 0` allows a long name to shrink instead of pushing out the Edit button.
 */
const styles = StyleSheet.create({
  row: {
    flex: 1,
    minHeight: 55,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
    backgroundColor: normalColors.white,
  },
  badge: {
    maxWidth: '40%',
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 4,
    backgroundColor: '#EAF3FF',
  },
  badgeText: { fontSize: 13, color: normalColors.themePrimary },
  name: { flex: 1, minWidth: 0, alignSelf: 'stretch', justifyContent: 'center' },
  input: { paddingVertical: 0, paddingHorizontal: 0, color: normalColors.emphasis },
  unseen: { opacity: 0 },
  nameOverInput: { ...StyleSheet.absoluteFill, justifyContent: 'center' },
  edit: { alignSelf: 'stretch', justifyContent: 'center', paddingHorizontal: 4 },
  pressed: { opacity: 0.7 },
});
