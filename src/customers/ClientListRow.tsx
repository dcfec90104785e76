/*
 * Draws one customer of the list: a badge or person icon, the name, and a line with phone and tax
 * number, all inside a swipeable row. What is the same for all rows (handlers, permissions, search
 * term) comes through `ClientListRowContext`, so the record is the row's single prop and `memo`
 * can compare it. The row changes nothing itself: a press or a swipe button calls a handler of the
 * context with the record or its id.
 */
import { createContext, memo, use } from 'react';
import { StyleSheet, View } from 'react-native';
import { HighlightedText } from '#/ui/HighlightedText';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import type { ListSwipeActionButton } from '#/ui/swipe/ListSwipeActionButtonView';
import { ListSwipeActionRow } from '#/ui/swipe/ListSwipeActionRow';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { textOf } from '#/utils/textOf';
import type { ClientListRecord } from './buildClientListSql';
import { AnswerIcon, UserIcon } from './clientIcons';

export interface ClientListRowContextValue {
  openClientDetail(client: ClientListRecord): void;
  editClient(client: ClientListRecord): void;
  /** Settles when the server has answered. */
  deleteClientItem(id: ClientListRecord['id'], action: 'delete' | 'restore'): Promise<void>;
  resetActiveSwipe(): void;
  hasEditPermission: boolean;
  hasDeletePermission: boolean;
  /** Rows show the customer's type in place of a person. */
  openClientCategory: boolean;
  /**
   * The term to mark in names and numbers; the row doesn't filter by it.
   */
  searchValue: string;
}

/**
 * Null outside a provider, and a row then draws nothing.
 */
export const ClientListRowContext = createContext<ClientListRowContextValue | null>(null);

interface Props {
  client: ClientListRecord;
}

/** Redrawn only for its own record, or when what all rows share changes. */
export const ClientListRow = memo(function ClientListRow({ client }: Props) {
  // Context reaches past `memo`: a new value object redraws the mounted rows even if its fields
  // are equal to the old ones.
  const shared = use(ClientListRowContext);
  const t = useTranslate();
  if (!shared) return null;
  const { searchValue } = shared;
  const name = textOf(client.comp_name);

  // The badge shows the first character of the customer's type. Spreading the string splits it by
  // code point, where plain indexing would cut a surrogate pair such as an emoji in half. An empty
  // type leaves the badge empty.
  return (
    <ListSwipeActionRow id={String(client.id)} right={swipeButtons(client, shared, t)}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={name}
        onPress={() => shared.openClientDetail(client)}
        style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      >
        {shared.openClientCategory ? (
          <Text style={styles.badge}>{[...textOf(client.client_type_name)][0] ?? ''}</Text>
        ) : (
          <View style={styles.person}>
            <UserIcon />
          </View>
        )}
        <View style={styles.lines}>
          <Title name={name} corporateName={textOf(client.corporate_name)} term={searchValue} />
          <DetailLine client={client} term={searchValue} />
        </View>
      </Pressable>
    </ListSwipeActionRow>
  );
});

interface TitleProps {
  name: string;
  corporateName: string;
  term: string;
}

/**
 * Adds the corporate name in brackets only where it says something new: "Iva Moda" with "Iva Srl"
 * reads "Iva Moda (Iva Srl)", while two equal names are written once. A customer without a name
 * gets no title, even if a corporate name exists.
 */
function Title({ name, corporateName, term }: TitleProps) {
  if (name === '') return null;
  const shownName = <HighlightedText text={name} term={term} />;
  if (corporateName === '' || corporateName === name) {
    return (
      <Text numberOfLines={1} style={styles.name}>
        {shownName}
      </Text>
    );
  }
  return (
    <Text numberOfLines={1} style={styles.name}>
      <Text>{shownName}</Text>
      <Text style={styles.corporateName}>
        {' '}
        <HighlightedText text={`(${corporateName})`} term={term} />
      </Text>
    </Text>
  );
}

/** The same parts in every row, filled or empty: a list that scrolls then only changes their texts. */
function DetailLine({ client, term }: Props & { term: string }) {
  const mobile = textOf(client.mobile);
  const taxNo = textOf(client.tax_no);
  if (!mobile && !taxNo) return null;
  // Without a tax number this is an empty string, so neither the mark nor the padding that makes
  // room for it appears.
  const mark = taxNo && taxNoMark(client);
  // Beside a tax number the phone keeps at least half of the line and the tax number is set at the
  // right edge; alone, the phone takes the full width.
  const mobileWidth = taxNo ? styles.mobile : styles.wholeLine;
  return (
    <View style={styles.details}>
      <Text numberOfLines={1} style={[styles.detail, mobile && mobileWidth]}>
        {mobile && 'TEL: '}
        <HighlightedText text={mobile} term={term} />
      </Text>
      <Text
        numberOfLines={1}
        style={[styles.detail, mobile ? styles.atRight : styles.shrinking, mark && styles.marked]}
      >
        {taxNo && 'P.IVA: '}
        <HighlightedText text={taxNo && `${client.abbr_district_name ?? ''}${taxNo}`} term={term} />
      </Text>
      {mark}
    </View>
  );
}

/** The answer of the European register of tax numbers. */
function taxNoMark({ tax_no_state, is_european_union }: ClientListRecord) {
  const state = Number(tax_no_state);
  // The test is negated to catch NaN, which a missing state turns into and which `state < 1` would
  // let through. For a customer in the union, state 1 draws the accepted icon, 2 and 3 the other
  // one, and 4 or more an exclamation mark; 0 draws nothing. Comparing as strings lets the flag
  // arrive as 1 or "1".
  if (String(is_european_union) !== '1' || !(state >= 1)) return null;
  if (state > 3) return <Text style={styles.warning}>!</Text>;
  return <AnswerIcon isAccepted={state === 1} width={14} height={14} />;
}

/**
 * Edit comes before delete, each only with its own permission; with neither, the array is empty.
 */
function swipeButtons(
  client: ClientListRecord,
  shared: ClientListRowContextValue,
  t: (key: string) => string,
): ListSwipeActionButton[] {
  const buttons: ListSwipeActionButton[] = [];
  if (shared.hasEditPermission) {
    buttons.push({
      text: t('Edit'),
      backgroundColor: '#f5a524',
      onPress: () => {
        // Closes the swiped row first, so that it isn't left open once editing has begun.
        shared.resetActiveSwipe();
        shared.editClient(client);
      },
    });
  }
  if (shared.hasDeletePermission) {
    // A `to_hide` of 2, as number or text, marks a customer who is already deleted; the same
    // button then offers to restore, in grey instead of red.
    const isCancelled = String(client.to_hide) === '2';
    buttons.push({
      text: t(isCancelled ? 'restore' : 'delete'),
      backgroundColor: isCancelled ? '#8b8d98' : '#e5484d',
      // Returns the handler's promise, so the caller of `onPress` is able to wait for the server's
      // answer.
      onPress: () => shared.deleteClientItem(client.id, isCancelled ? 'restore' : 'delete'),
    });
  }
  return buttons;
}

const styles = StyleSheet.create({
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: 10,
    paddingHorizontal: 12,
    gap: 12,
    backgroundColor: normalColors.white,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  pressed: { backgroundColor: normalColors.pageBgColor },
  badge: {
    width: 40,
    height: 40,
    borderRadius: 8,
    backgroundColor: '#e8f2ff',
    fontSize: 18,
    fontWeight: 'bold',
    lineHeight: 40,
    textAlign: 'center',
    color: normalColors.themePrimary,
  },
  person: {
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#e8f2ff',
  },
  lines: { flex: 1, gap: 5 },
  name: { fontSize: 16, color: normalColors.emphasis },
  corporateName: { fontSize: 13, color: normalColors.grayText },
  details: { flexDirection: 'row', alignItems: 'center' },
  detail: { fontSize: 12, color: normalColors.grayText },
  mobile: { minWidth: '50%', paddingRight: 4 },
  wholeLine: { flex: 1 },
  atRight: { flex: 1, textAlign: 'right' },
  shrinking: { flexShrink: 1 },
  marked: { paddingRight: 3 },
  warning: { color: '#f5a524', fontSize: 14, fontWeight: 'bold' },
});
