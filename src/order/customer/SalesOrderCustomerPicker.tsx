import { NavigationContext } from '@react-navigation/native';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import {
  type Ref,
  useContext,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { Keyboard, type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { useAppBridge } from '#/bridge/useAppBridge';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { hasRight } from '#/config/hasRight';
import { copyNewRecord } from '#/data/copyNewRecord';
import { followOrderChoice } from '#/order/form/orderChoices';
import type { CustomerSelection } from '#/order/lines/customerPatches';
import { PortalAnchoredDropdown } from '#/ui/anchored/PortalAnchoredDropdown';
import type { AnchorRef } from '#/ui/anchored/useAnchorFrame';
import { CompletionRow } from '#/ui/autocomplete/CompletionPanel';
import { ClearButton } from '#/ui/input/ClearButton';
import { OwnLogicalFocus, useLogicalInputFocus } from '#/ui/input/InputFocusCoordinator';
import { TextInput, type TextInputHandle } from '#/ui/input/TextInput';
import { useKeyboardCover } from '#/ui/keyboard/useKeyboardCover';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors, normalStyles } from '#/ui/theme';
import { isRecord } from '#/utils/isRecord';
import { latestOnly } from '#/utils/latestOnly';
import { trimmedText } from '#/utils/textOf';
import { useDebounce } from '#/utils/useDebounce';
import {
  enrichCustomerSelection,
  loadLocalCustomerById,
  loadLocalDefaultCustomer,
  searchLocalCustomers,
} from './localCustomers';

export interface SalesOrderCustomerPickerHandle {
  focus(): void;
  blur(): void;
  /** Opens the host's form for the customer of the field. */
  openCustomerEditor(): void;
}

/** Not the user chose this customer, but the app. */
export interface CustomerChangeMeta {
  source: 'autoDefault';
}

interface Props {
  ref?: Ref<SalesOrderCustomerPickerHandle>;
  /** The name that is shown. */
  value?: string;
  customerId?: string;
  placeholder?: string;
  /** A save waits until it has ended. */
  onChange: (customer: CustomerSelection | null, meta?: CustomerChangeMeta) => unknown;
  onInputTextChange?: (text: string) => void;
  /** Another customer has been chosen, whose details are still being read. */
  onReplace?: (nextName: string) => void;
  /** Whether the list is open. */
  onInteractionChange?: (active: boolean) => void;
  editable?: boolean;
  autoLoadDefaultCustomer?: boolean;
  /** A customer without a tax rate gets that of its country. */
  useEffectiveTaxRate?: boolean;
  allowClear?: boolean;
  multiline?: boolean;
  inputStyle?: StyleProp<TextStyle>;
  /** What the list hangs from, where that is more than the input. */
  anchorRef?: AnchorRef;
}

const SEARCH_DELAY = 300;
/** A finger on the list takes the focus from the field first. */
const BLUR_DELAY = 150;
/** The keyboard and the list are gone before another page slides in. */
const HOST_PAGE_DELAY = 50;

/** Finds a customer in the phone's database, or lets the user create one. */
export function SalesOrderCustomerPicker({
  ref,
  value = '',
  customerId = '',
  placeholder,
  onChange,
  onInputTextChange,
  onReplace,
  onInteractionChange,
  editable = true,
  autoLoadDefaultCustomer = false,
  useEffectiveTaxRate = false,
  allowClear = true,
  multiline = false,
  inputStyle,
  anchorRef,
}: Props) {
  const t = useTranslate();
  const bridge = useAppBridge();
  const { executeSql } = useAppNativeChannel();
  const config = useAppFixedConfig();
  const covered = useKeyboardCover();

  const ownAnchor = useRef<View>(null);
  const input = useRef<TextInputHandle>(null);
  const blurTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hostPageTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  /**
   * Ahead of what is drawn. `committed` is the name of the chosen customer, `former` that of the one whose name is
   * being typed over.
   */
  const entry = useRef({
    text: value,
    committed: customerId ? value : '',
    former: '',
    isShortened: false,
    isChosen: false,
  });
  const lastHostCustomer = useRef('');
  const [choice] = useState(latestOnly);
  const hasFocus = useRef(false);

  const [isOpen, setOpen] = useState(false);
  const [text, setText] = useState(value);
  const [term, setTerm] = useState(value);
  const [refreshes, setRefreshes] = useState(0);
  const [owner, setOwner] = useState({ value, customerId });
  const searchLater = useDebounce(setTerm, SEARCH_DELAY);

  if (value !== owner.value || customerId !== owner.customerId) {
    setOwner({ value, customerId });
    // What merely echoes the typed text waits for the pause like it.
    if (value !== text) {
      setText(value);
      setTerm(value);
    }
  }
  useEffect(() => {
    entry.current.text = value;
    // While a chosen customer's details are being read, the owner has their name, but no id yet.
    entry.current.committed = customerId || entry.current.isChosen ? value : '';
  }, [value, customerId]);

  const {
    data: customers,
    error,
    isFetching,
  } = useQuery({
    queryKey: ['sales-order-customer-picker', refreshes, term],
    queryFn: () => searchLocalCustomers(executeSql, term),
    enabled: isOpen,
    staleTime: 0,
    gcTime: 300_000,
    retry: 1,
    placeholderData: keepPreviousData,
  });

  const logicalFocus = useLogicalInputFocus(close);

  function show(next: string) {
    entry.current.text = next;
    setText(next);
    setTerm(next);
    searchLater(next);
  }

  function showChosen(name: string) {
    show(name);
    entry.current.committed = name;
  }

  function close() {
    clearTimeout(blurTimer.current);
    setOpen(false);
    input.current?.blur();
  }

  function closeWithKeyboard() {
    close();
    Keyboard.dismiss();
  }

  const complete = (customer: CustomerSelection) =>
    enrichCustomerSelection(
      executeSql,
      customer,
      useEffectiveTaxRate,
      config.objectForNestedKeyPath('login_user.sys_country_id'),
    ).catch(() => customer);

  /** The name shows at once; `known` is what the phone knows of the customer, now or soon. */
  function choose(customer: CustomerSelection, known = Promise.resolve(customer)) {
    const name = customer.value ?? '';
    showChosen(name);
    entry.current.isChosen = true;
    // Nothing else that closes a keyboard: by now it may be the next field's.
    close();
    // Reading the details may take longer than a save waits, and that must not go out for the former customer.
    if (customer.id !== customerId) onReplace?.(name);
    followOrderChoice(handOver(known, choice.next()));
  }

  async function handOver(customer: Promise<CustomerSelection>, isCurrent: () => boolean) {
    const completed = await complete(await customer);
    if (!isCurrent()) return;
    // The phone may not know yet that the host's form has changed the name.
    showChosen(completed.name ?? '');
    await onChange(completed);
  }

  function typed(next: string) {
    if (!editable || entry.current.isChosen) return;
    choice.cancel();
    const { text: before, committed, former } = entry.current;
    Object.assign(entry.current, {
      text: next,
      committed: '',
      // What loses more than one letter at once is written over.
      former: before === '' || before.length - next.length > 1 ? '' : committed || former,
      isShortened: next.length < before.length,
    });
    setText(next);
    searchLater(next);
    onInputTextChange?.(next);
  }

  function clear() {
    choice.cancel();
    entry.current.committed = '';
    show('');
    onInputTextChange?.('');
    onChange(null);
  }

  /** Unless there are several, or something else has been typed since. */
  function chooseNamed(typedName: string, named: readonly CustomerSelection[]) {
    const { text: latest, committed } = entry.current;
    const [customer] = named;
    if (named.length !== 1 || !customer || latest === '' || latest === committed) return;
    if (typedName === latest) choose(customer);
  }

  /** Whoever goes on before the list has answered has typed a name all the same. */
  async function leave() {
    if (!hasFocus.current) return;
    hasFocus.current = false;
    const { text: left, committed, former, isShortened } = entry.current;
    if (left === '' || left === committed) return;
    // A name with a letter too few may be another customer's.
    if (isShortened && left !== former && former.startsWith(left)) return;
    // Who takes the finger off the list has chosen something else.
    await new Promise(resolve => setTimeout(resolve, BLUR_DELAY));
    const found = await searchLocalCustomers(executeSql, left);
    // Longer names may begin with it, but nobody goes on typing those. Keyboards put a blank after a word that they offer.
    const named = found.filter(({ name }) => name === left.trim());
    if (!hasFocus.current) chooseNamed(left, named);
  }

  const chooseExactMatch = useEffectEvent((found: readonly CustomerSelection[]) => {
    if (found.every(({ name }) => name === term)) chooseNamed(term, found);
  });
  const isAnswered = isOpen && !isFetching && !error;
  useEffect(() => {
    void [text, term];
    if (isAnswered && customers) chooseExactMatch(customers);
  }, [isAnswered, customers, text, term]);

  const report = useEffectEvent((active: boolean) => onInteractionChange?.(active));
  useEffect(() => {
    if (!isOpen) return;
    report(true);
    return () => report(false);
  }, [isOpen]);

  const hasStartedDefault = useRef(false);
  const loadDefault = useEffectEvent(async (lookup: { isWanted: boolean; isDone: boolean }) => {
    const isBlank = () => lookup.isWanted && entry.current.text.trim() === '';
    const found = await loadLocalDefaultCustomer(executeSql);
    const customer = found && isBlank() ? await complete(found) : null;
    if (!customer || !isBlank()) return;
    // The owner's new customer ends this look-up, which is not to start again.
    lookup.isDone = true;
    const name = customer.name ?? '';
    showChosen(name);
    onChange(customer, { source: 'autoDefault' });
  });
  useEffect(() => {
    if (!autoLoadDefaultCustomer || customerId || hasStartedDefault.current) return;
    if (entry.current.text.trim() !== '') return;
    const lookup = { isWanted: true, isDone: false };
    hasStartedDefault.current = true;
    loadDefault(lookup)
      .catch(failure => console.warn('[SalesOrderCustomerPicker] 默认客户查询失败', failure))
      .finally(() => {
        lookup.isDone = true;
      });
    return () => {
      lookup.isWanted = false;
      if (!lookup.isDone) hasStartedDefault.current = false;
    };
  }, [autoLoadDefaultCustomer, customerId, useEffectiveTaxRate]);

  /** The host tells of a customer twice: as its page's result and as a notice. */
  const takeHostCustomer = useEffectEvent(async (told: unknown) => {
    if (!isRecord(told) || !editable) return;
    const id = trimmedText(told.clientID) || trimmedText(told.clientId) || trimmedText(told.id);
    const name = trimmedText(told.clientName) || trimmedText(told.name);
    const key = `${id}\n${name}`;
    if (id === '' || key === lastHostCustomer.current) return;
    lastHostCustomer.current = key;
    const read = () => loadLocalCustomerById(executeSql, id).catch(() => null);
    const customer = name === '' ? await read() : { id, value: name, name };
    if (!customer || key !== lastHostCustomer.current) return;
    setRefreshes(count => count + 1);
    const readLate = async () => {
      const known = await read();
      if (known) return known;
      await copyNewRecord('customer', id);
      return (await read()) ?? customer;
    };
    choose(customer, readLate());
  });
  const screen = useContext(NavigationContext);
  useEffect(
    () =>
      bridge.subscribeNativeEvent('NativeNotNewClient', told => {
        // All orders hear of it, and the customer is for the one in front.
        if (screen?.isFocused() !== false) followOrderChoice(takeHostCustomer(told));
      }),
    [bridge, screen],
  );

  function openHostForm(id: string) {
    if (!editable) return;
    const clientName = entry.current.text || value;
    const clientId = id.trim();
    closeWithKeyboard();
    clearTimeout(hostPageTimer.current);
    hostPageTimer.current = setTimeout(async () => {
      lastHostCustomer.current = '';
      const params = { ...(clientName && { clientName }), ...(clientId && { clientId }) };
      const result = await bridge
        .openNativePage('NativeClientList', 'newClientAction', params, { waitResult: true })
        // The user sees that no form opened.
        .catch(() => null);
      if (isRecord(result) && result.success) followOrderChoice(takeHostCustomer(result.data));
    }, HOST_PAGE_DELAY);
  }

  const leavePage = useEffectEvent(() => followOrderChoice(leave()));
  useEffect(
    () => () => {
      clearTimeout(blurTimer.current);
      clearTimeout(hostPageTimer.current);
      leavePage();
    },
    [],
  );

  useImperativeHandle(ref, () => ({
    focus() {
      if (editable) input.current?.focus();
    },
    blur: () => input.current?.blur(),
    openCustomerEditor: () => openHostForm(customerId),
  }));

  const notice = error ? error.message || String(error) : customers ? t('no_data') : t('Loading');
  const found = error ? [] : (customers ?? []);
  const canCreate = hasRight(config.objectForNestedKeyPath('purview'), 'Client', 'insert');
  return (
    <View ref={ownAnchor} collapsable={false} style={styles.field}>
      <OwnLogicalFocus>
        <TextInput
          ref={input}
          value={text}
          onChangeText={typed}
          onFocus={() => {
            if (!editable) return;
            hasFocus.current = true;
            entry.current.isChosen = false;
            clearTimeout(blurTimer.current);
            logicalFocus.activate();
            setOpen(true);
          }}
          onBlur={() => {
            followOrderChoice(leave());
            logicalFocus.deactivate();
            clearTimeout(blurTimer.current);
            blurTimer.current = setTimeout(() => setOpen(false), BLUR_DELAY);
          }}
          editable={editable}
          placeholder={placeholder ?? t('select_customer')}
          placeholderTextColor={normalColors.placeholderGray}
          accessibilityLabel={placeholder ?? t('select_customer')}
          selectTextOnFocus={true}
          multiline={multiline}
          returnKeyType="done"
          submitBehavior="blurAndSubmit"
          autoCorrect={false}
          spellCheck={false}
          autoCapitalize="none"
          autoComplete="off"
          importantForAutofill="no"
          style={[styles.input, normalStyles.bigText, inputStyle]}
        />
      </OwnLogicalFocus>
      {allowClear && isOpen && text !== '' && <ClearButton onPress={clear} size={20} />}
      <PortalAnchoredDropdown
        visible={isOpen}
        anchorRef={anchorRef ?? ownAnchor}
        passTouchesToAnchor={true}
        maxHeight={250}
        // A short screen's keyboard would hide the last row, which creates a customer.
        bottomInset={covered}
        onRequestClose={closeWithKeyboard}
        footer={
          canCreate && (
            <Pressable
              accessibilityRole="button"
              onPress={() => openHostForm('')}
              style={({ pressed }) => [styles.footer, pressed && styles.pressed]}
            >
              <Text style={[normalStyles.normalText, styles.footerText]}>{`+ ${t('New customers')}`}</Text>
            </Pressable>
          )
        }
      >
        {found.length === 0 && <Text style={styles.notice}>{notice}</Text>}
        {found.map(customer => (
          <CompletionRow
            key={customer.id}
            row={{ id: customer.id ?? '', value: customer.name ?? '' }}
            onPress={() => choose(customer)}
          />
        ))}
      </PortalAnchoredDropdown>
    </View>
  );
}

const styles = StyleSheet.create({
  field: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  input: {
    flex: 1,
    minWidth: 0,
    // Two lines.
    maxHeight: 46,
    paddingVertical: 0,
    paddingHorizontal: 0,
    textAlignVertical: 'center',
    color: normalColors.emphasis,
  },
  notice: { paddingHorizontal: 15, paddingVertical: 12, fontSize: 14, color: normalColors.grayText },
  footer: {
    height: 44,
    justifyContent: 'center',
    alignItems: 'center',
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
  },
  pressed: { opacity: 0.7 },
  footerText: { color: normalColors.themePrimary },
});
