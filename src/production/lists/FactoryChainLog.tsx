/*
 * Draws a card's factory log as a header line that opens and closes the full list.
 * `factoryChainLines` turns the data into lines, the first of which also serves as the header, and
 * without lines nothing is drawn. The only state is the key of the card whose log is open.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Path } from 'react-native-svg';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { Icon } from '#/ui/icons/Icon';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalStyles } from '#/ui/theme';
import { factoryChainLines } from './factoryChainLines';
import type { FactoryChainLogData } from './productionListItem';

/**
 * The key must differ between cards and must not be empty, since an empty string stands for "none
 * open".
 */
interface Props {
  /** Of the card. */
  itemKey: string;
  data: FactoryChainLogData;
}

/** What the factories of an order have done, the newest at once and the rest after a tap. */
export function FactoryChainLog({ itemKey, data }: Props) {
  // The list hands one card's views to the next, which begins with its log closed.
  const [expandedKey, setExpandedKey] = useState('');
  // Comparing keys closes the log without an effect: if card `a` was opened and the same views
  // then get `b`, the keys differ and `b` starts closed in its very first render.
  const isExpanded = expandedKey === itemKey;
  const lines = factoryChainLines(data);
  // `first` is `undefined` for an empty log. In the header an empty amount is filtered out, so a
  // label alone stands without a colon. The opened list runs over all lines and so repeats this
  // one with its date.
  const [first] = lines;
  if (!first) return null;
  return (
    <View style={styles.box}>
      <Pressable
        accessibilityRole="button"
        accessibilityState={{ expanded: isExpanded }}
        hitSlop={6}
        onPress={() => setExpandedKey(isExpanded ? '' : itemKey)}
        style={styles.line}
      >
        <Icon width={14} height={14} color={ORANGE} viewBox="0 0 24 24">
          <Path d="M6 17V11a6 6 0 0 1 12 0v6l2 2H4ZM10 22h4" />
        </Icon>
        <Text style={[normalStyles.smallText, styles.label]}>
          {[first.label, first.amount].filter(Boolean).join('：')}
        </Text>
        <ChevronDownIcon
          width={10}
          height={6}
          color={ORANGE}
          style={isExpanded ? styles.turned : undefined}
        />
      </Pressable>
      {isExpanded && (
        <View style={styles.lines}>
          {lines.map(({ date, label, amount }, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the log is only read, and two entries may be alike.
            <View key={at} style={styles.line}>
              <Text style={[normalStyles.smallText, styles.text]}>{date}</Text>
              <Text style={[normalStyles.smallText, styles.label]}>{label}</Text>
              {amount !== '' && <Text style={[normalStyles.smallText, styles.text]}>{amount}</Text>}
            </View>
          ))}
        </View>
      )}
    </View>
  );
}

/**
 * The component above can use this because it reads it only when rendering; `styles` reads it as
 * the module loads, so it must stand before them.
 */
const ORANGE = '#c85a00';

const styles = StyleSheet.create({
  box: { marginTop: 10, paddingHorizontal: 10, borderRadius: 6, backgroundColor: '#fff4e8' },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 8 },
  label: { flex: 1, color: ORANGE },
  text: { color: ORANGE },
  turned: { transform: [{ rotate: '180deg' }] },
  lines: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: ORANGE },
});
