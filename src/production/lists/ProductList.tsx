import { useState } from 'react';
import type { ScreenProps } from '#/ui/ScreenProps';
import { ProductionOrderList } from './ProductionOrderList';
import { isYarnList } from './productionListFilters';
import { YarnOrderList } from './YarnOrderList';

/** The screen on which the app opens, with yarn production orders or with those of sewn goods. */
export function ProductList({ navigation, route }: ScreenProps<'ProductList'>) {
  const [{ isYarn, seeds }] = useState(() => ({ isYarn: isYarnList(route.params), seeds: route.params }));
  return isYarn ? (
    <YarnOrderList navigation={navigation} />
  ) : (
    <ProductionOrderList navigation={navigation} seeds={seeds} />
  );
}
