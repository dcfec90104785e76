/*
 * Shows one address as a card in one of two forms. While an address is being chosen, the card is a
 * button that picks it, with an edit button in the corner; otherwise the text is plain and a row
 * below it sets the default, edits or deletes. Both forms share the lines from `addressLines`, and
 * the card keeps no state: what a tap means is left to the callbacks, which get the address
 * itself.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { DefaultRadioIndicator } from '#/ui/DefaultRadioIndicator';
import { EditIcon } from '#/ui/icons/EditIcon';
import { TrashIcon } from '#/ui/icons/TrashIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { type AddressDic, isDefaultAddress, joinNonEmpty } from './addressDic';

interface Props {
  address: AddressDic;
  /** A sale takes an address; else they are managed. */
  isChoosing: boolean;
  /**
   * Called only while choosing.
   */
  onPick: (address: AddressDic) => void;
  /**
   * Offered in both forms of the card.
   */
  onEdit: (address: AddressDic) => void;
  /**
   * This and `onDelete` belong to the managing form and are not offered while choosing.
   */
  onSetDefault: (address: AddressDic) => void;
  onDelete: (address: AddressDic) => void;
}

/**
 * `memo` compares the props by identity, so a changed address has to arrive as a new object to be
 * drawn; one altered in place would keep its old text.
 */
export const AddressCard = memo(function AddressCard({ address, isChoosing, ...actions }: Props) {
  const t = useTranslate();
  // The keys do more than tell the lines apart: "contact" also selects the bold style.
  const lines = addressLines(address);
  const content = (
    <View style={styles.lines}>
      {lines.map(({ key, text }) => (
        <Text key={key} style={key === 'contact' ? styles.contact : styles.line}>
          {text}
        </Text>
      ))}
    </View>
  );

  // The edit button lies beside the choice and not inside it, so a tap on it opens the form
  // without also picking the address.
  if (isChoosing) {
    return (
      <View style={styles.card}>
        <Pressable
          accessibilityRole="button"
          onPress={() => actions.onPick(address)}
          style={({ pressed }) => [styles.choice, pressed && styles.pressed]}
        >
          {content}
        </Pressable>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('Edit')}
          onPress={() => actions.onEdit(address)}
          style={styles.cornerEdit}
        >
          <EditIcon />
        </Pressable>
      </View>
    );
  }
  // The default is shown as a radio button because choosing it is a choice among the cards;
  // tapping it reports the address and leaves the mark to the next `address` prop.
  return (
    <View style={styles.card}>
      {content}
      <View style={styles.controls}>
        <Pressable
          accessibilityRole="radio"
          accessibilityState={{ checked: isDefaultAddress(address) }}
          onPress={() => actions.onSetDefault(address)}
          style={[styles.control, styles.defaultControl]}
        >
          <DefaultRadioIndicator isOn={isDefaultAddress(address)} />
          <Text style={styles.controlText}>{t('whether is default?')}</Text>
        </Pressable>
        <Pressable accessibilityRole="button" onPress={() => actions.onEdit(address)} style={styles.control}>
          <EditIcon />
          <Text style={styles.controlText}>{t('Edit')}</Text>
        </Pressable>
        <Pressable
          accessibilityRole="button"
          onPress={() => actions.onDelete(address)}
          style={styles.control}
        >
          <TrashIcon />
          <Text style={styles.controlText}>{t('delete')}</Text>
        </Pressable>
      </View>
    </View>
  );
});

/** Only lines with content. */
export function addressLines(address: AddressDic): { key: string; text: string }[] {
  const { post_code, provinces, city, country_name, phone, mobile, default_courier, client_number } = address;
  // An empty text stays empty without its label; "TEL: " alone would count as content and pass the
  // filter below.
  const labelled = (label: string, text: string) => (text === '' ? '' : `${label}${text}`);
  // The order here is the order on the card. The keys are fixed texts, so a line keeps its
  // identity when another one before it drops out.
  return [
    { key: 'contact', text: joinNonEmpty(address.contact) },
    { key: 'street', text: joinNonEmpty(address.street1, address.street2) },
    { key: 'town', text: joinNonEmpty(post_code, provinces, city, country_name) },
    { key: 'email', text: labelled('E-mail: ', joinNonEmpty(address.email)) },
    { key: 'phone', text: labelled('TEL: ', joinNonEmpty(phone, mobile)) },
    { key: 'transport', text: labelled('Transport: ', joinNonEmpty(default_courier, client_number)) },
  ].filter(line => line.text !== '');
}

/**
 * `choice` keeps 44 free on the right and `lines` adds its own 14, so the text ends 58 from the
 * edge, clear of the 48 wide edit button. `overflow` clips the pressed background to the round
 * corners, and `defaultControl` takes the spare width, which moves edit and delete to the right.
 */
const styles = StyleSheet.create({
  card: {
    marginHorizontal: 12,
    marginTop: 10,
    borderRadius: 10,
    overflow: 'hidden',
    backgroundColor: normalColors.white,
  },
  choice: { paddingRight: 44 },
  pressed: { backgroundColor: normalColors.pageBgColor },
  lines: { padding: 14, gap: 5 },
  contact: { fontSize: 16, fontWeight: 'bold', color: normalColors.emphasis },
  line: { fontSize: 14, lineHeight: 19, color: normalColors.grayText },
  cornerEdit: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
  },
  controls: {
    flexDirection: 'row',
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
  },
  control: { minHeight: 46, flexDirection: 'row', alignItems: 'center', gap: 6, paddingHorizontal: 14 },
  defaultControl: { flex: 1 },
  controlText: { fontSize: 14, color: normalColors.grayText },
});
