/*
 * Turns a carton specification into a row of the cart. The specification is checked first, then
 * compared with the rows there are, and only then made into a row whose quantity is stored under
 * the row's key. On a failure the caller gets its own `rows` and `quantities` back with a reason;
 * on success both are new objects and the inputs stay as they were.
 */
import type { ProductConfig } from '#/order/lines/productConfig';
import { buildSkuKey, type SkuKey } from '#/order/lines/skuKeys';
import type { SkuQuantities } from '#/order/lines/skuQuantities';
import type { SkuRow } from '#/order/lines/skuRow';
import type { SkuWarehouse } from '#/order/lines/skuRows';
import type { CartonSpecification, CartonSpecificationFailure } from './OrderProductCart';

export interface AddedCartonSpecification {
  rows: SkuRow[];
  quantities: SkuQuantities;
  failureReason?: CartonSpecificationFailure;
  addedSkuKey?: SkuKey;
}

/** A carton that the product isn't stored in yet, packed by hand. */
export function addCartonSpecificationRow(
  productId: string,
  selectedWarehouse: SkuWarehouse | null,
  rows: SkuRow[],
  quantities: SkuQuantities,
  specification: CartonSpecification,
  config: Pick<ProductConfig, 'colorEnabled' | 'sizeEnabled'>,
): AddedCartonSpecification {
  const { colorId, colorName, sizeId, sizeName, capability, quantity } = specification;
  const failed = (failureReason: CartonSpecificationFailure) => ({ rows, quantities, failureReason });
  if (!productId) return failed('product-not-found');
  if (!Number.isFinite(capability) || capability <= 0) return failed('invalid-capability');
  // Unlike the capability, a quantity of 0 passes: the row is then added with 0.
  if (!Number.isFinite(quantity) || quantity < 0) return failed('invalid-quantity');

  const warehouse = selectedWarehouse ?? rows[0];
  const warehouseId = selectedWarehouse?.id ?? rows[0]?.warehouseId ?? '';
  // A blank warehouse on either side matches every warehouse, and a colour or size that is
  // switched off isn't compared. Blank ids count as '0': a carton of 12 with colour '' duplicates
  // a row of 12 with colour '0' if the rest agrees.
  const isDuplicate = rows.some(
    row =>
      (warehouseId === '' || row.warehouseId === '' || row.warehouseId === warehouseId) &&
      (!config.colorEnabled || (row.colorId || '0') === (colorId || '0')) &&
      (!config.sizeEnabled || (row.sizeId || '0') === (sizeId || '0')) &&
      row.capability === capability &&
      row.dozen === 1 &&
      (row.mantissa || '1') === '1',
  );
  if (isDuplicate) return failed('duplicate');

  const row: SkuRow = {
    key: buildSkuKey(productId, warehouseId, colorId, sizeId, capability, 1, '1'),
    warehouseId,
    warehouseNo: warehouse?.warehouseNo ?? '',
    warehouseName: warehouse?.warehouseName ?? '',
    colorId,
    colorName: colorName || '默认',
    sizeId,
    sizeName: sizeName || '默认',
    stock: 0,
    capability,
    dozen: 1,
    mantissa: '1',
  };
  return {
    rows: [...rows, row],
    quantities: { ...quantities, [row.key]: quantity },
    addedSkuKey: row.key,
  };
}
