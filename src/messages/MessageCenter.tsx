/*
 * Shows the messages as a paged list under a bar of filters, with the marking of all as read and
 * the settings in the navigation header. The filters live here: the bar and the date picker change
 * them, useMessageList reads the records by them, and marking sends the same ones to the host.
 * Opening a message and marking all share one busy flag, so neither starts while the other runs.
 * Failures of both end in the same toast, while a failed load shows a retry link below the list.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { ActivityIndicator, useWindowDimensions, View } from 'react-native';
import { Circle, Path, Svg } from 'react-native-svg';
import { useAppActions } from '#/store/useAppStore';
import { DateRangePicker } from '#/ui/date/DateRangePicker';
import { HEADER_HORIZONTAL_PADDING } from '#/ui/header/navigationHeader';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { Pressable } from '#/ui/Pressable';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { MessageFilterBar } from './MessageFilterBar';
import { MessageHeaderActions } from './MessageHeaderActions';
import { MessageRow } from './MessageRow';
import { messageCenterStyles as styles } from './messageCenterStyles';
import {
  emptyMessageFilters,
  type MessageFilters,
  type MessageRecord,
  markMessagesRead,
  openMessageSettings,
} from './messageSource';
import { useMessageList } from './useMessageList';
import { useMessageTypes } from './useMessageTypes';

const QUICK_DAYS = [3, 7, 15];
/**
 * The title's part of the window width; the rest is split evenly between the two sides of the
 * header.
 */
const TITLE_SHARE = 0.3;

/**
 * Declaration merging adds this screen's route to the shared interface from here, so the ui folder
 * need not know of the messages.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    MessageCenter: undefined;
  }
}

/** The notices that the host keeps for the user. */
export function MessageCenter({ navigation }: ScreenProps<'MessageCenter'>) {
  const t = useTranslate();
  const { showToast } = useAppActions();
  const bottomInset = usePortalBottomInset();
  const { width } = useWindowDimensions();
  // A copy, so that the state is never the shared constant itself; a reset puts in a fresh copy
  // too.
  const [filters, setFilters] = useState<MessageFilters>(() => ({ ...emptyMessageFilters }));
  const [isPickingDates, setPickingDates] = useState(false);
  /** When the picker was opened: this screen may stay open over midnight. */
  const [latestDay, setLatestDay] = useState(() => new Date());
  // The flag below stops a second call at once, but changing a ref draws nothing; this state is
  // what greys the button's action out on the next render.
  const [isMarking, setMarking] = useState(false);
  /** One message is opened, or all are marked, at a time. */
  const isBusy = useRef(false);
  const { context, loadTypes, ...types } = useMessageTypes();
  const list = useMessageList(filters);
  const { records, readAt, unreadCount, loading, loadingMore, failed, refresh } = list;

  // Merges into the latest filters, so two changes before a render both hold. A key given as
  // undefined overwrites the old value, which is how choosing all types clears the type.
  const change = (chosen: Partial<MessageFilters>) => setFilters(current => ({ ...current, ...chosen }));
  const tellFailure = () => showToast({ message: t('mc_operation_failed') });

  const open = (id: MessageRecord['id']) => {
    // A ref is read here because a second tap may come before any new render, when state would
    // still hold its old value.
    if (isBusy.current) return;
    isBusy.current = true;
    list
      .openRecord(id)
      .catch(tellFailure)
      .finally(() => {
        // Runs after the catch, so the flag is released on failure as well; left set, it would
        // block every later opening and marking.
        isBusy.current = false;
      });
  };

  const markAllRead = async () => {
    if (isBusy.current) return;
    isBusy.current = true;
    setMarking(true);
    // The outcome becomes a boolean, so a refusal by the host goes on to the toast and the release
    // below instead of leaving the function early. The current filters go along: with a type
    // chosen, only that type is asked to be marked.
    const isMarked = await markMessagesRead(filters).then(
      () => true,
      () => false,
    );
    if (isMarked) {
      showToast({ message: t('Operation succeeded') });
      await refresh();
    } else tellFailure();
    // Released after the refresh has been awaited, so no message is opened while the list is being
    // read again.
    isBusy.current = false;
    setMarking(false);
  };

  // In a window 400 wide the title gets 120, and the actions get (400 - 120) / 2 = 140, less the
  // header's padding and 4 more.
  const titleWidth = width * TITLE_SHARE;
  // The host's value is of unknown type, so nothing but a real true shows the settings; while
  // there is no context yet they stay hidden.
  const canSettings = context?.canSettings === true;
  const isMarkingBlocked = isMarking || loading || failed;
  // A layout effect sets the header before the screen is painted. markAllRead has to be a
  // dependency because it closes over the filters: an old one would mark by a former choice.
  useLayoutEffect(() => {
    navigation.setOptions({
      title: t('mc_title'),
      headerTitle: () => (
        <Text numberOfLines={1} style={[styles.title, { width: titleWidth }]}>
          {t('mc_title')}
        </Text>
      ),
      headerRight: () => (
        <MessageHeaderActions
          maxWidth={(width - titleWidth) / 2 - HEADER_HORIZONTAL_PADDING - 4}
          hasUnread={unreadCount > 0}
          isMarkingBlocked={isMarkingBlocked}
          canSettings={canSettings}
          onMarkAll={markAllRead}
          onSettings={() => openMessageSettings().catch(tellFailure)}
        />
      ),
    });
  }, [
    navigation,
    t,
    width,
    titleWidth,
    unreadCount,
    isMarkingBlocked,
    canSettings,
    markAllRead,
    tellFailure,
  ]);

  return (
    <View style={[styles.screen, { paddingBottom: bottomInset }]}>
      <MessageFilterBar
        {...types}
        filters={filters}
        onPickDates={() => {
          // Set together with the visibility, so the picker opens with the present day as its last
          // one.
          setLatestDay(new Date());
          setPickingDates(true);
        }}
        onStatus={status => change({ status })}
        onType={type => change({ type })}
        onRetryTypes={loadTypes}
        onReset={() => setFilters({ ...emptyMessageFilters })}
      />
      <PagedList
        data={records}
        keyExtractor={record => String(record.id)}
        renderItem={({ item }) => <MessageRow item={item} now={readAt} onPress={open} />}
        isLoading={loading || loadingMore}
        emptyText={t('no_data')}
        emptyView={loading || failed ? null : <NoMessages text={t('no_data')} />}
        onRefresh={refresh}
        onEndReachedThreshold={0.3}
        onLoadMore={() => {
          // After a failure, reaching the end asks for nothing; the retry link or a refresh has to
          // start the reading again.
          if (!failed) void list.loadMore();
        }}
        footer={
          <View style={styles.footer}>
            {loadingMore && <ActivityIndicator color={normalColors.themePrimary} />}
            {failed && (
              <Pressable accessibilityRole="button" hitSlop={12} onPress={refresh}>
                <Text style={styles.retryText}>{t('mc_load_failed')}</Text>
              </Pressable>
            )}
          </View>
        }
      />
      <DateRangePicker
        visible={isPickingDates}
        maskClosable={true}
        initialStartDate={filters.dateRange?.startDate}
        initialEndDate={filters.dateRange?.endDate}
        maximumDate={latestDay}
        quickDays={QUICK_DAYS}
        headerAutoFit={true}
        onConfirm={dateRange => change({ dateRange })}
        onCancel={() => setPickingDates(false)}
        onClose={() => setPickingDates(false)}
      />
    </View>
  );
}

/**
 * Handed to the list only when nothing is loading and nothing has failed, so an unfinished or
 * broken load is not passed off as an empty one.
 */
function NoMessages({ text }: { text: string }) {
  return (
    <View style={styles.empty}>
      <Svg width={56} height={56} viewBox="0 0 56 56" fill="none" stroke="#d0d0d0" strokeWidth={2.5}>
        <Path d="M10 6h22l10 10v14M10 6v44h18M32 6v10h10M18 24h16M18 32h10" strokeLinecap="round" />
        <Circle cx={38} cy={39} r={7} />
        <Path d="M43 44l6 6" strokeLinecap="round" />
      </Svg>
      <Text style={styles.emptyText}>{text}</Text>
    </View>
  );
}
