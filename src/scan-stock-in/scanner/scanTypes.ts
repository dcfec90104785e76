import { hasRight } from '#/config/hasRight';
import type { FactoryClassId } from '#/instock-lookups/instockModes';
import { asRecord, toNumberValue } from '../serverValues';

type Configuration = Record<string, unknown>;

/** What the scanner can be set to: a product's label, or the code of a supplier's sale order. */
export type ScanType = 'product' | InstockScanType;
export type InstockScanType = 'product_instock' | 'accessory_instock' | 'cloth_instock';

interface ScanTypeOption {
  labelKey: string;
  /** The first is the title. */
  tipLineKeys: readonly string[];
  canUse(configuration: Configuration): boolean;
}

interface InstockScanTypeOption extends ScanTypeOption {
  /** Names the factory class of the goods; a company that has none doesn't take them in. */
  factoryClassIdConfigKey: string;
}

const orderTips = ['instock_scan_supplier_order_qr', 'instock_scan_auto_recognize_detail'];

const instockScanTypes: Record<InstockScanType, InstockScanTypeOption> = {
  product_instock: {
    labelKey: 'instock_product_instock',
    factoryClassIdConfigKey: 'garment_factory_class_id',
    tipLineKeys: orderTips,
    canUse: canUseProductInstockScan,
  },
  accessory_instock: {
    labelKey: 'factory_accessory_receipt',
    factoryClassIdConfigKey: 'accessory_factory_class_id',
    tipLineKeys: orderTips,
    canUse: ({ purview }) => hasRight(purview, 'AccessoryInstock', 'index'),
  },
  cloth_instock: {
    labelKey: 'factory_fabric_receipt',
    factoryClassIdConfigKey: 'cloth_factory_class_id',
    tipLineKeys: orderTips,
    // Cloth comes in through other screens.
    canUse: () => false,
  },
};

/** In the order of the tabs. */
export const scanTypeOptions: Record<ScanType, ScanTypeOption> = {
  product: {
    labelKey: 'Products',
    tipLineKeys: ['instock_scan_product_barcode_tip'],
    canUse: ({ barcode }) => String(barcode) === '1',
  },
  ...instockScanTypes,
};

export function isScanType(key: unknown): key is ScanType {
  return typeof key === 'string' && Object.hasOwn(scanTypeOptions, key);
}

/** What the company works with and the user may do. */
export function offeredScanTypes(configuration: Configuration): ScanType[] {
  return (Object.keys(scanTypeOptions) as ScanType[]).filter(
    type =>
      scanTypeOptions[type].canUse(configuration) &&
      (type === 'product' || factoryClassIdOf(type, configuration) > 0),
  );
}

/** 0 where the company has none. */
export function factoryClassIdOf(type: InstockScanType, configuration: Configuration): number {
  return toNumberValue(configuration[instockScanTypes[type].factoryClassIdConfigKey]);
}

/** The type that an opener asks for, by its goods' factory class or by its name. */
export function requestedScanType(
  { factoryClassId, scanType }: { factoryClassId?: FactoryClassId; scanType?: unknown },
  configuration: Configuration,
): ScanType | undefined {
  const ofClass = (Object.keys(instockScanTypes) as InstockScanType[]).find(type => {
    const configured = factoryClassIdOf(type, configuration);
    return configured > 0 && configured === Number(factoryClassId);
  });
  return ofClass ?? (isScanType(scanType) ? scanType : undefined);
}

/** Pieces by colour and size, or cartons by colour: the server takes over no other kind of order. */
function canUseProductInstockScan({ instock, purview }: Configuration): boolean {
  const settings = asRecord(instock);
  const [storageFormat, color, size] = [settings.storage_format, settings.color, settings.size].map(value =>
    toNumberValue(value),
  );
  const isFitting = storageFormat === 1 ? size === 1 : Number(storageFormat) > 1 && size !== 1;
  return isFitting && color === 1 && hasRight(purview, 'Instock', 'index');
}
