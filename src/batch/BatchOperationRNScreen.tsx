/*
 * Opens the batch page for an order inside the app. The products read by useBatchProducts become
 * cart lines, and from that one set come the product lines, the SKU rows and the locked keys, so
 * their keys fit together. The opener's onFinish is passed on unchanged, so it also gets the abort
 * signal and its promise is waited for.
 */
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { useAppStore } from '#/store/useAppStore';
import type { ScreenProps } from '#/ui/ScreenProps';
import type { BatchOperationParams } from './BatchOperationScreen';
import { BatchScreen } from './BatchScreen';
import { buildBatchPermission, buildBatchPricePermission } from './batchPermissions';
import { lockedKeysOf } from './batchSelection';
import { applyBatchAction } from './inApp/batchActions';
import { buildProductLines, cartLinesFromCartProducts } from './inApp/batchLines';
import { buildSkuFlatRows } from './inApp/batchSkuRows';
import { orderBatchLook } from './inApp/orderBatchLook';
import { useBatchProducts } from './useBatchProducts';

interface BatchOperationRNParams extends BatchOperationParams {
  /**
   * A given false counts as well; the configuration's multiStorage decides only when this is left
   * out.
   */
  warehousePermission?: boolean;
  saleOrderId?: string | number;
}

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    BatchOperationRN: BatchOperationRNParams | undefined;
  }
}

/**
 * Kept outside the component, so each render passes the same object.
 */
const panelRules = { opensEmpty: false, limitsDiscount: true };

/** Changes many lines of the order page that opened it. */
export function BatchOperationRNScreen({ navigation, route }: ScreenProps<'BatchOperationRN'>) {
  const params = route.params ?? {};
  const products = useBatchProducts(params);
  const configuration = useAppStore(state => state.fixConfiguration);
  const { objectForNestedKeyPath } = useAppFixedConfig();
  const permission = buildBatchPermission(configuration);
  // The builders need an array even while products is still undefined. BatchScreen gets the
  // undefined itself and can so tell reading from having no lines.
  const lines = cartLinesFromCartProducts(products ?? []);
  return (
    <BatchScreen
      navigation={navigation}
      products={products}
      productLines={buildProductLines(lines, objectForNestedKeyPath)}
      skuRows={buildSkuFlatRows(lines, permission, objectForNestedKeyPath)}
      locked={lockedKeysOf(lines)}
      permission={permission}
      prices={buildBatchPricePermission(configuration, params)}
      showWarehouse={params.warehousePermission ?? permission.multiStorage}
      look={orderBatchLook}
      panelRules={panelRules}
      applyBatchAction={applyBatchAction}
      onFinish={params.onFinish}
    />
  );
}
