/*
 * Checks which scan types a configuration offers and which one an opener's request selects, with
 * one sample company as the basis of both tables.
 */
import { offeredScanTypes, requestedScanType } from './scanTypes';

/**
 * Cloth has a class and full rights here and still appears in no expected list, because its canUse
 * answers false.
 */
const company = {
  barcode: '1',
  garment_factory_class_id: '1',
  accessory_factory_class_id: 3,
  cloth_factory_class_id: 2,
  instock: { storage_format: '1', color: '1', size: '1' },
  purview: { Instock: ['index'], AccessoryInstock: 'all', ClothInstock: 'all' },
};
const [label, products, accessories] = ['product', 'product_instock', 'accessory_instock'];

// The changes replace whole top-level keys: an `instock` without `size` has no size at all, which
// reads as 0, so pieces are refused.
test.each([
  ['pieces by colour and size', {}, [label, products, accessories]],
  [
    'cartons by colour',
    { instock: { storage_format: 2, color: 1, size: '0' } },
    [label, products, accessories],
  ],
  ['cartons by colour and size', { instock: { storage_format: 2, color: 1, size: 1 } }, [label, accessories]],
  ['pieces without sizes', { instock: { storage_format: 1, color: 1 } }, [label, accessories]],
  ['no barcodes', { barcode: '0' }, [products, accessories]],
  ['no accessories', { accessory_factory_class_id: '0' }, [label, products]],
  ['a user without rights', { purview: { Instock: ['insert'] } }, [label]],
  ['nothing known yet', undefined, []],
])('%s', (_, changes, offered) => {
  expect(offeredScanTypes(changes ? { ...company, ...changes } : {})).toEqual(offered);
});

// Class 9 matches no configured class, so the name decides; 'toString' is inherited, not an own
// key, and is refused.
test.each([
  [{ factoryClassId: 3, scanType: 'product' }, 'accessory_instock'],
  [{ factoryClassId: '3' }, 'accessory_instock'],
  [{ factoryClassId: 9, scanType: 'product' }, 'product'],
  [{ scanType: 'toString' }, undefined],
  [{}, undefined],
])('%j opens the scanner on %s', (wanted, type) => {
  expect(requestedScanType(wanted, company)).toBe(type);
});
