/*
 * Draws a menu for developers: the host's app_info at the top and below it one row for each
 * shortcut. The shortcuts stand in a table outside the component, so the screen hands its own
 * navigation to whichever is pressed. Two of them turn to the host: one asks which sales-order
 * page to use, the other opens a page by the host's router.
 */
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { getNativeData } from '#/bridge/nativeHelpers';
import { openPageWithContext, resolveSalesOrderPage } from '#/bridge/nativeRouter';
import { Pressable } from '#/ui/Pressable';
import type { AppNavigation } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

/**
 * Declaration merging adds this route to the shared interface; `undefined` means that it takes no
 * parameters.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    DevScreen: undefined;
  }
}

/**
 * The labels also serve as React keys, so no two may be alike. `push` lays a new page on the stack
 * even if the same route is already open, which is how DevScreen can open itself.
 */
const shortcuts: [label: string, press: (navigation: AppNavigation) => void][] = [
  ['测试跳转 DevScreen', navigation => navigation.push('DevScreen')],
  ['测试跳转 RNPreloadScreen', navigation => navigation.push('RNPreloadScreen')],
  [
    '销售单新增/编辑',
    navigation => {
      // Any answer but 'rn' does nothing, and so does the undefined that stands for a failed
      // lookup.
      if (salesOrderPage() === 'rn') navigation.push('SalesOrder', { mode: 'create' });
    },
  ],
  [
    'RN销售列表',
    () => {
      // A host without this page leaves the developer where they are.
      openPageWithContext('NativeSaleOrder', 'saleListAction').catch(() => {});
    },
  ],
  ['预订单新增', navigation => navigation.push('PreOrder', { mode: 'create' })],
  ['退货单新增', navigation => navigation.push('ReturnOrder', { mode: 'create' })],
  ['入库单新增', navigation => navigation.push('StockInOrder', { mode: 'create' })],
  ['入库单列表', navigation => navigation.push('StorageList')],
];

export function DevScreen() {
  const navigation = useNavigation<AppNavigation>();
  const appInfo = useAppInfo();

  return (
    <ScrollView style={styles.page}>
      <Text style={styles.hint}>当前是RN页面</Text>
      <View style={styles.row}>
        <Text style={styles.label}>app_info</Text>
        <Text selectable style={styles.info}>
          {appInfo}
        </Text>
      </View>
      {shortcuts.map(([label, press]) => (
        <Pressable
          key={label}
          accessibilityRole="button"
          onPress={() => press(navigation)}
          style={({ pressed }) => [styles.row, pressed && styles.pressed]}
        >
          <Text style={styles.label}>{label}</Text>
          <Text style={styles.arrow}>›</Text>
        </Pressable>
      ))}
    </ScrollView>
  );
}

/** A host that can't tell answers at once with an error, which would end the app. */
function salesOrderPage(): unknown {
  // A plain try is enough because the error is thrown by the call itself, not by a promise.
  try {
    return resolveSalesOrderPage('create');
  } catch {
    return undefined;
  }
}

/**
 * Gives an empty text until the host has answered. A failure is shown in the same place as the
 * information.
 */
function useAppInfo(): string {
  const [appInfo, setAppInfo] = useState('');

  useEffect(() => {
    let shown = true;
    // The second handler turns a rejection into text: the error's message, or 'error' if that is
    // empty or no Error was thrown.
    getNativeData('app_info')
      .then(describeAppInfo, error => (error instanceof Error && error.message) || 'error')
      .then(text => shown && setAppInfo(text));
    // An answer that comes after the screen has gone is dropped.
    return () => {
      shown = false;
    };
  }, []);

  return appInfo;
}

/**
 * Falsy values, 0 and false among them, become an empty text, and a string is shown without
 * quotes. An object such as { a: 1 } becomes {"a":1}.
 */
function describeAppInfo(value: unknown): string {
  if (!value) return '';
  if (typeof value === 'string') return value;
  try {
    // `stringify` gives undefined for a function or a symbol, and throws for an object that
    // contains itself; both fall back to String.
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value);
  }
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: normalColors.pageBg },
  hint: { padding: 15, fontSize: 16, color: normalColors.emphasis },
  row: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 15,
    paddingHorizontal: 15,
    paddingVertical: 10,
    backgroundColor: normalColors.white,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  pressed: { backgroundColor: normalColors.hairlineSeparator },
  label: { fontSize: 15, color: normalColors.emphasis },
  info: { flexShrink: 1, fontSize: 13, color: normalColors.grayText },
  arrow: { fontSize: 18, color: normalColors.grayText },
});
