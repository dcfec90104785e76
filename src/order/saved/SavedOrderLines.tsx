import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  SelectedProductsList,
  type SelectedProductsListProps,
} from '#/order/selected-list/SelectedProductsList';
import { normalColors } from '#/ui/theme';

interface Props extends SelectedProductsListProps {
  /** Stays below the list. */
  footer: ReactNode;
}

/** A saved order's lines, which scroll with what stands above and below them. */
export function SavedOrderLines({ footer, ...list }: Props) {
  return (
    <View style={styles.whole}>
      <View style={styles.whole}>
        <SelectedProductsList
          {...list}
          virtualized={true}
          productHeaderBackgroundColor={normalColors.pageBgColor}
          contentInsetAdjustmentBehavior="automatic"
          scrollsToTop={false}
        />
      </View>
      {footer}
    </View>
  );
}

const styles = StyleSheet.create({
  whole: { flex: 1 },
});
