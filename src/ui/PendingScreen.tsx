/*
 * Shows a route's name and its parameters as indented JSON in a scrolling page, or {} without
 * parameters; the JSON can be selected for copying.
 */
import type { ParamListBase, RouteProp } from '@react-navigation/native';
import { ScrollView, StyleSheet } from 'react-native';
import { Text } from './Text';
import { normalColors } from './theme';

/** Stands in for a screen that is still to come: tells what was opened, and with what. */
export function PendingScreen({ route }: { route: RouteProp<ParamListBase> }) {
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      <Text style={styles.name}>{route.name}</Text>
      <Text selectable style={styles.params}>
        {JSON.stringify(route.params ?? {}, describeFunction, 2)}
      </Text>
    </ScrollView>
  );
}

/**
 * JSON.stringify would leave out a property that holds a function; this way a callback named
 * onPick shows as "onPick": "(callback)".
 */
function describeFunction(_key: string, value: unknown): unknown {
  return typeof value === 'function' ? '(callback)' : value;
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: normalColors.pageBg },
  content: { padding: 15, gap: 10 },
  name: { fontSize: 18, color: normalColors.emphasis },
  params: { fontSize: 13, color: normalColors.grayText },
});
