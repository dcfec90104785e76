/*
 * Shows one customer: a summary, a trade chart, debts, and links to further pages. The route gives
 * the id and the names known so far, and useClientAnalysis loads the figures for that id. Notices
 * from the host either reload the figures or overwrite the names in local state, which then win
 * over those of the route. The rights in the app's configuration decide which links and footer
 * buttons are built. Actions go through openPage to a host page, except the address list, which is
 * a screen of this app.
 */
import { useLayoutEffect, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { smartGoBack } from '#/bridge/nativeHelpers';
import { openHostPage } from '#/bridge/openHostPage';
import { useNativeEvent } from '#/bridge/useNativeEvent';
import { hasVerb } from '#/config/hasVerb';
import { useAppStore } from '#/store/useAppStore';
import { Button } from '#/ui/Button';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { NetworkRetryFill } from '#/ui/fill/NetworkRetryFill';
import { AdaptiveBackButton } from '#/ui/header/navigationHeader';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { isRecord } from '#/utils/isRecord';
import { ArrearsRows } from './ArrearsRows';
import type { ClientListRecord } from './buildClientListSql';
import { ClientSummary } from './ClientSummary';
import { owedCurrencies } from './clientAnalysis';
import { AddressIcon, CoinHistoryIcon, CustomerIcon, OrderHistoryIcon, SaleHistoryIcon } from './clientIcons';
import { LinkRow } from './LinkRow';
import { TradeChart } from './TradeChart';
import { tradePoints, tradeRange } from './tradeDays';
import { useClientAnalysis } from './useClientAnalysis';

/**
 * Callers need no whole list record to open the screen; the figures are loaded by id.
 */
type ClientParams = Pick<ClientListRecord, 'id' | 'comp_name' | 'client_type_name'>;

interface ClientDetailParams {
  client: ClientParams;
  /** Told by callers, for the host's log. */
  from?: string;
  timestamp?: string;
}

/** What the host has changed since the screen was opened. */
interface ClientCopy {
  /**
   * Undefined until a notice sets it, and until then the title comes from the route.
   */
  title?: string;
  /**
   * Empty means that the host has told nothing, so the name of the route stays in use.
   */
  client_name: string;
  client_type_name: string;
}

/**
 * Adds this route to the shared RouteParams type, which is what lets ScreenProps<'ClientDetail'>
 * and calls that navigate here be checked.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    ClientDetail: ClientDetailParams;
  }
}

/** One customer: trade, debts, and the ways to everything the host keeps of them. */
export function SettingsDetailScreen({ navigation, route }: ScreenProps<'ClientDetail'>) {
  const t = useTranslate();
  // Without params there is no comp_name either, so the title ends at the translated
  // customer_details.
  const client = route.params?.client ?? { id: '' };
  const rights = useClientRights();
  const { isLoading, errorText, data, load } = useClientAnalysis(client.id);
  const [copy, setCopy] = useState<ClientCopy>({ client_name: '', client_type_name: '' });
  // A title told by the host comes first, then the name from the route, then a general label.
  const title = copy.title ?? (client.comp_name || t('customer_details'));
  const clientName = copy.client_name || client.comp_name;

  // Other customers are changed as well while this screen is covered.
  const isOther = (id: unknown) => Boolean(id) && String(id) !== String(client.id);
  // A notice without a clientID counts as meant for this customer, because isOther is false for an
  // empty id.
  useNativeEvent('NativeNotClientDetail', notice => {
    if (isOther(notice.clientID)) return;
    // Compared as text, so 1 and "1" both ask for a reload. A notice that reloads doesn't apply
    // its clientName as well.
    if (String(notice.refresh) === '1') void load();
    else if (notice.clientName) setCopy(current => ({ ...current, title: String(notice.clientName) }));
  });
  useNativeEvent('NativeNotClientList', notice => {
    // Stricter than the handler above: a notice that names no customer is dropped here, since it
    // can't be told whom it concerns.
    if (!notice.clientID || isOther(notice.clientID)) return;
    const name = String(notice.clientName ?? '');
    // Replaces all the fields together, while the handler above changes the title and keeps the
    // rest.
    setCopy({ title: name, client_name: name, client_type_name: String(notice.client_type_name ?? '') });
  });

  // The params are spread last, so a key such as clientID in them would win over the one set here.
  // The header effect depends on this function, which keeps the id and name sent by its links
  // current.
  const openPage = (action: string, params?: object) =>
    openHostPage('NativeClientDetail', action, { clientID: client.id, clientName, ...params });
  const { width } = useWindowDimensions();
  // Taken out as a plain boolean so that the effect below can depend on it; the rights object
  // itself is built anew by its hook.
  const canEdit = rights.can('Client', 'edit');
  // A layout effect runs before the screen is painted, so the header doesn't show an outdated
  // title for a frame. A new title, window width or edit right sets the options again.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerTitle: () => null,
      // The title may take 48% of the window, for example 192 of 400 points; the rest is left for
      // the links at the right. A longer name is cut to one line.
      headerLeft: () => (
        <AdaptiveBackButton maxWidth={width * 0.48} onPress={() => smartGoBack(navigation)}>
          <Text numberOfLines={1} style={[styles.title, { fontSize: titleSize(title) }]}>
            {title}
          </Text>
        </AdaptiveBackButton>
      ),
      headerRight: () => (
        <View style={styles.headerLinks}>
          <HeaderLink text={t('customer_profile')} onPress={() => openPage('clientDetailAction')} />
          {canEdit && <HeaderLink text={t('Edit')} onPress={() => openPage('editClientAction')} />}
        </View>
      ),
    });
  }, [navigation, title, width, canEdit, openPage, t]);

  // Has to stay below all the hooks, since React needs the same hooks on every render. An error
  // replaces the whole screen, footer included, until a retry clears the text.
  if (errorText !== '') return <NetworkRetryFill text={errorText} onRetry={load} />;
  return (
    <View style={styles.screen}>
      <ScrollView contentContainerStyle={styles.content}>
        <ClientSummary
          data={data}
          clientType={
            rights.hasClientTypes ? copy.client_type_name || client.client_type_name || '' : undefined
          }
        />
        <View style={styles.section}>
          <Text style={styles.sectionTitle}>{t('trading_trend_last_90_days')}</Text>
          <TradeSection analysis={data.analysis} />
        </View>
        {rights.can('ClientSalesAnalysis', 'byClient') && (
          <View style={styles.section}>
            <LinkRow
              icon={<CustomerIcon />}
              label={t('customer_analysis')}
              onPress={() => openPage('singleClientAnalysisAction', tradeRange())}
            />
          </View>
        )}
        <View style={styles.section}>
          {rights.can('ClientStat', 'view') && (
            <ArrearsRows
              data={data}
              showsCompany={rights.hasManyCompanies}
              onOpen={debt => openPage('clientDebtListAction', debt)}
            />
          )}
          {rights.can('ClientFunds', 'index') && (
            <LinkRow
              icon={<CoinHistoryIcon />}
              label={t('payment_history')}
              onPress={() => openPage('clientPayListAction', tradeRange())}
            />
          )}
          {rights.can('AppSaleOrder', 'index') && (
            <LinkRow
              icon={<OrderHistoryIcon />}
              label={t('preorder_history')}
              onPress={() => openPage('auitListAction', tradeRange())}
            />
          )}
          {rights.can('SaleOrder', 'index') && (
            <LinkRow
              icon={<SaleHistoryIcon />}
              label={t('sales_history')}
              onPress={() => openPage('saleListAction', tradeRange())}
            />
          )}
          <LinkRow
            icon={<AddressIcon />}
            label={t('Shipping address')}
            onPress={() => navigation.navigate('AddressList', { clientID: client.id })}
          />
        </View>
      </ScrollView>
      <View style={styles.footer}>
        {rights.can('ClientFunds', 'add') && (
          <FooterButton
            text={t('Pay')}
            outlined={true}
            onPress={() => openPage('clientNewPayAction', { currencyID: owedCurrencies(data) })}
          />
        )}
        {rights.can('AppSaleOrder', 'add') && (
          <FooterButton text={t('new_order')} onPress={() => openPage('newAuitAction')} />
        )}
        {rights.can('SaleOrder', 'add') && (
          <FooterButton text={t('New sales')} onPress={() => openPage('newSaleAction')} />
        )}
      </View>
      <LoadingOverlay visible={isLoading} />
    </View>
  );
}

/** Its own component, so that only new figures make new points. */
function TradeSection({ analysis }: { analysis: unknown }) {
  // TradeChart takes a new array as new data: it closes its card and fades the line in again. So
  // the points mustn't be rebuilt while the figures are unchanged.
  return <TradeChart points={tradePoints(analysis)} />;
}

/**
 * Reads the rights from the stored configuration. It subscribes to fixConfiguration alone, so
 * other changes in the store don't redraw the screen through this hook.
 */
function useClientRights() {
  const configuration = useAppStore(state => state.fixConfiguration);
  // Entries of purview win over entries of the same name at the top level. When purview isn't a
  // record, the configuration is used as it is.
  const merged: Record<string, unknown> = isRecord(configuration.purview)
    ? { ...configuration, ...configuration.purview }
    : configuration;
  // hasClientTypes needs the text "1", while hasManyCompanies accepts the number 1 too.
  return {
    can: (object: string, verb: string) => hasVerb(merged[object], verb),
    hasClientTypes: merged.multi_client === '1',
    hasManyCompanies: String(merged.show_many_basic) === '1',
  };
}

/**
 * The touch area reaches 10 points beyond the text. Two links stand 20 points apart, so their
 * areas meet without overlapping; change hitSlop and the gap together.
 */
function HeaderLink({ text, onPress }: { text: string; onPress: () => void }) {
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={text} hitSlop={10} onPress={onPress}>
      <Text style={styles.headerLink}>{text}</Text>
    </Pressable>
  );
}

interface FooterButtonProps {
  text: string;
  /**
   * Reaches Button through the spread of the props in FooterButton.
   */
  outlined?: boolean;
  onPress: () => void;
}

/**
 * Up to three of these share the footer, so a label of more than 7 characters gets the smaller
 * size: "Pay" is drawn at 15, a label of 9 characters at 13.
 */
function FooterButton(props: FooterButtonProps) {
  return (
    <Button {...props} style={styles.button} textStyle={{ fontSize: props.text.length > 7 ? 13 : 15 }} />
  );
}

/**
 * Shrinks long names in steps, by number of characters: up to 15 are drawn at 16, 16 to 25 at 12,
 * and from 26 on at 10.
 */
function titleSize(title: string): number {
  if (title.length > 25) return 10;
  return title.length > 15 ? 12 : 16;
}

/**
 * Three footer buttons of 30% take 90% of the width, and space-evenly shares out the remaining
 * tenth. A fourth button wouldn't fit.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.pageBg },
  title: { color: normalColors.white },
  headerLinks: { flexDirection: 'row', gap: 20 },
  headerLink: { color: normalColors.white, fontSize: 15 },
  content: { gap: 10, paddingBottom: 16 },
  section: { backgroundColor: normalColors.white },
  sectionTitle: {
    paddingHorizontal: 15,
    paddingTop: 14,
    fontSize: 15,
    fontWeight: 'bold',
    color: normalColors.emphasis,
  },
  footer: {
    flexDirection: 'row',
    justifyContent: 'space-evenly',
    paddingVertical: 10,
    backgroundColor: normalColors.white,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
  },
  button: { width: '30%', height: 42, paddingHorizontal: 4, borderRadius: 21 },
});
