/*
 * Opens the batch page for lines that come from the host or from route params. It reads the
 * products with the host's settings, turns them into product lines and SKU rows by the host's own
 * rules, and leaves state and handover to BatchScreen. No locked keys are passed, so every line
 * can be chosen.
 */
import { useAppStore } from '#/store/useAppStore';
import type { ScreenProps } from '#/ui/ScreenProps';
import { BatchScreen } from './BatchScreen';
import {
  buildBatchPermission,
  buildBatchPricePermission,
  type GivenPricePermission,
} from './batchPermissions';
import { applyBatchAction } from './hostDriven/batchActions';
import { buildProductLines, cartLinesFromCartProducts } from './hostDriven/batchLines';
import { buildSkuFlatRows } from './hostDriven/batchSkuRows';
import { hostBatchLook } from './hostDriven/hostBatchLook';
import { type BatchSources, useBatchProducts } from './useBatchProducts';

export interface BatchOperationParams extends BatchSources, GivenPricePermission {
  /**
   * The signal is optional because this page calls onFinish with the rows alone, while the in-app
   * page, whose params extend these, passes it along.
   */
  onFinish?: (rows: readonly unknown[], signal?: AbortSignal) => unknown;
}

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    BatchOperation: BatchOperationParams | undefined;
  }
}

const panelRules = { opensEmpty: true, limitsDiscount: false };

/** Changes many lines that the host has opened it with. */
export function BatchOperationScreen({ navigation, route }: ScreenProps<'BatchOperation'>) {
  const params = route.params ?? {};
  // Stays undefined when nobody gave it, since BatchScreen then hands the lines to the host. The
  // wrapper below is therefore made only for a given function, and it returns nothing, so there is
  // no promise to wait for.
  const { onFinish } = params;
  const { apiUrl, picPath } = useAppStore(state => state.settings);
  const configuration = useAppStore(state => state.fixConfiguration);
  const products = useBatchProducts(params, { apiUrl, picPath, configuration });
  const permission = buildBatchPermission(configuration);
  // Leaves the address in front of the script: 'host/api.php' becomes 'host'. An address without
  // that part stays as it is.
  const baseUrl = apiUrl.replace('/api.php', '');
  const lines = cartLinesFromCartProducts(products ?? []);
  return (
    <BatchScreen
      navigation={navigation}
      products={products}
      productLines={buildProductLines(lines, baseUrl, picPath, permission)}
      skuRows={buildSkuFlatRows(lines, permission, baseUrl, picPath)}
      permission={permission}
      prices={buildBatchPricePermission(configuration, params)}
      showWarehouse={permission.multiStorage}
      look={hostBatchLook}
      panelRules={panelRules}
      applyBatchAction={applyBatchAction}
      onFinish={
        onFinish &&
        (rows => {
          // The screen closes without waiting for whoever opened it.
          void onFinish(rows);
        })
      }
    />
  );
}
