/*
 * Draws a customer's arrears as pressable rows. When `client_need_paid` is falsy there is a single
 * row reading "none", and pressing it shows a toast instead of opening anything. Otherwise
 * `arrearsGroups` splits the data, and each group draws a link row for its first debt and a
 * plainer row below it for each further one. A press passes the debt's currency and page address,
 * with the group's company, up to `onOpen`; the rows don't navigate by themselves.
 */
import { StyleSheet, View } from 'react-native';
import { useAppActions } from '#/store/useAppStore';
import { ChevronRightIcon } from '#/ui/icons/ChevronRightIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import {
  arrearsGroups,
  type ClientAnalysisData,
  type ClientArrearsCurrency,
  type ClientArrearsGroup,
} from './clientAnalysis';
import { CoinIcon } from './clientIcons';
import { LinkRow } from './LinkRow';

/** What the host's page of one debt is opened with. */
interface DebtParams {
  currencyID: unknown;
  app_detail_url: string;
  basicName: string;
  basicId: unknown;
}

interface Props {
  data: ClientAnalysisData;
  showsCompany: boolean;
  onOpen: (debt: DebtParams) => void;
}

/** What the customer owes, by own company and currency. */
export function ArrearsRows({ data, showsCompany, onOpen }: Props) {
  const t = useTranslate();
  const { showToast } = useAppActions();
  if (!data.client_need_paid) {
    return (
      <LinkRow
        icon={<CoinIcon />}
        label={t('arrears')}
        value={<Text style={styles.none}>{t('none')}</Text>}
        onPress={() => showToast({ message: t('no_arrears') })}
      />
    );
  }
  return arrearsGroups(data).map((group, at) => (
    <ArrearsGroup
      key={String(group.basic_id ?? at)}
      group={group}
      companyName={showsCompany ? (group.basic_name ?? '') : ''}
      onOpen={onOpen}
    />
  ));
}

interface GroupProps {
  group: ClientArrearsGroup;
  companyName: string;
  onOpen: (debt: DebtParams) => void;
}

function ArrearsGroup({ group, companyName, onOpen }: GroupProps) {
  const t = useTranslate();
  // A group with a missing or empty list leaves `first` undefined. Its row is still drawn, without
  // an amount, and a press calls `onOpen` with an undefined currency and an empty page address.
  const [first, ...further] = group.list ?? [];
  const open = (debt: ClientArrearsCurrency | undefined) =>
    onOpen({
      currencyID: debt?.currency_id,
      app_detail_url: debt?.app_detail_url ?? '',
      basicName: group.basic_name ?? '',
      basicId: group.basic_id,
    });
  const bracketed = companyName === '' ? '' : `(${companyName})`;
  // Counted without the brackets: "Iva Moda" has 8 characters and stays beside the label, while a
  // name of 11 or more moves to a second line.
  const isLong = companyName.length > 10;

  return (
    <View>
      <LinkRow
        icon={<CoinIcon />}
        label={isLong ? t('arrears') : `${t('arrears')} ${bracketed}`}
        secondLine={isLong ? bracketed : undefined}
        value={first?.dml_need_paid ? <Text style={styles.debt}>{debtText(first)}</Text> : null}
        onPress={() => open(first)}
      />
      {further.map((debt, at) => (
        <Pressable
          key={String(debt.currency_id ?? at)}
          accessibilityRole="button"
          onPress={() => open(debt)}
          style={({ pressed }) => [styles.furtherDebt, pressed && styles.pressed]}
        >
          <Text style={styles.debt}>{debtText(debt)}</Text>
          <ChevronRightIcon />
        </Pressable>
      ))}
    </View>
  );
}

/**
 * A missing or zero amount is written as 0 and a missing symbol as nothing, so 120.5 with "€"
 * gives "120.5€" and no amount gives "0€". The group's first row calls this just for a truthy
 * amount; the further rows call it without that check.
 */
function debtText({ dml_need_paid: amount, currency_symbol: symbol }: ClientArrearsCurrency): string {
  return `${amount || 0}${symbol ?? ''}`;
}

const styles = StyleSheet.create({
  none: { fontSize: 15, color: normalColors.grayText },
  debt: { fontSize: 15, color: '#e5484d' },
  furtherDebt: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 12,
    paddingHorizontal: 15,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  pressed: { backgroundColor: normalColors.pageBgColor },
});
