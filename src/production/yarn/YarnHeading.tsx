import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '#/ui/Text';
import { wideTableStyles } from './WideTable';

/** One yarn's column in a table's header; its children are the name's cell. */
export function YarnHeading({ children }: { children: ReactNode }) {
  return (
    <View style={yarnColumnStyles.yarn}>
      <View style={[wideTableStyles.cell, wideTableStyles.headerCell, styles.name]}>{children}</View>
      <View style={yarnColumnStyles.pair}>
        {['色号', '颜色'].map(label => (
          <View key={label} style={[wideTableStyles.cell, wideTableStyles.headerCell, yarnColumnStyles.half]}>
            <Text style={wideTableStyles.text}>{label}</Text>
          </View>
        ))}
      </View>
    </View>
  );
}

/** Of a yarn's two columns, for a colour's number and its name. */
export const yarnColumnStyles = StyleSheet.create({
  yarn: { width: 140, flexGrow: 1, flexShrink: 0 },
  pair: { flexDirection: 'row' },
  half: { width: '50%' },
});

const styles = StyleSheet.create({ name: { flexGrow: 1 } });
