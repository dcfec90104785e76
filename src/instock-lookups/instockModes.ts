/** What is taken in from a supplier's sale order. Suppliers belong to factory classes, and each mode has its own. */

export const PRODUCT_INSTOCK_FACTORY_CLASS_ID = 1;
export const CLOTH_INSTOCK_FACTORY_CLASS_ID = 2;
export const ACCESSORY_INSTOCK_FACTORY_CLASS_ID = 3;

/** A number or its text; garments where it is absent. */
export type FactoryClassId = number | string | null;

export type AssociationDataSource = 'product' | 'accessory' | 'cloth';

export interface InstockModeConfig {
  /** Key of the legacy configuration that holds this mode's factory class id. */
  factoryClassIdConfigKey: string;
  associationPageTitleKey: string;
  /** Title of the popup that corrects one item's association. */
  associationTitleKey: string;
  newInstockTitleKey: string;
  productCountLabelKey: string;
  /** Host module with the pages of the saved document. */
  nativeOrderModuleName: string;
  /** The server can create what the order names and this company lacks. */
  preCreate?: { enabled: boolean; nativeOrderModuleName: string };
  scanOrderApi: string;
  scanParamsStrategy: 'extract_tk' | 'base64_tk';
  invalidSaleOrderScanMessageKey: string;
  saveApi: string;
  savePayloadType: AssociationDataSource;
  /** Where the answer of a save holds the document's id and number: the first that is set counts. */
  saveResultIdKeys: readonly string[];
  saveResultNoKeys: readonly string[];
  showWarehouse: (flags: InstockHeaderFlags) => boolean;
  showLogistics: boolean;
  showFreight: (flags: InstockHeaderFlags) => boolean;
  showSize: boolean;
  associationProductAutocomplete: AssociationProductAutocomplete;
  associationImage: AssociationImageSource;
  associationPrice: AssociationPriceSource;
  warehouseAutocompleteDataSource: 'warehouse' | 'material_warehouse';
  getDefaultWarehouse: (saleOrder: ScannedWarehouses) => { id: string; name: string };
  /** The next scan stays in this mode. */
  continueScanWithCurrentFactoryClassId?: boolean;
  getSummaryQuantity: (
    mappedTotal: ScannedTotals | null | undefined,
    storageFormat: string,
  ) => string | undefined;
}

export interface InstockHeaderFlags {
  multiStorage: boolean;
  logisticsFunds: boolean;
}

/** The picker of this company's own items. */
export interface AssociationProductAutocomplete {
  dataSource: AssociationDataSource;
  placeholderKey: string;
  /** Keeps what was fetched for one supplier's products apart from that of all. */
  getFormKeySuffix: (productFactoryEnabled: boolean) => string;
  canAddProduct: boolean;
  /** "New products" when absent. */
  addFooterLabelKey?: string;
  creation: AssociationItemCreation;
}

/** The host page that creates a missing item, and how its notice tells what was created. */
export interface AssociationItemCreation {
  permissionModule: string;
  nativeModuleName: string;
  nativeAction: string;
  nativeEvent: string;
  /** The page's parameter for the typed name. */
  inputKey: string;
  /** The first that is set counts. */
  resultIdKeys: readonly string[];
  resultNameKeys: readonly string[];
  /** The page can be told the supplier. */
  supportsProductFactory?: boolean;
}

export type AssociationImageSource =
  | { source: 'product_gallery'; useMainImageForAutoLink: false }
  /** One picture stands for all colours. */
  | { source: 'fixed_gallery_relation'; galleryRelationType: string; useMainImageForAutoLink: true };

export type AssociationPriceSource =
  { source: 'product_price_fields' } | { source: 'single_table_price'; table: 'accessory' | 'cloth' };

/** What the rules read of the scanned sale order. */
interface ScannedWarehouses {
  warehouseId?: string;
  warehouseName?: string;
  materialWarehouseId?: string;
  materialWarehouseName?: string;
}

interface ScannedTotals {
  fdml_sum_quantity?: string;
  fdml_sum_capability?: string;
}

const ownWarehouse: InstockModeConfig['getDefaultWarehouse'] = ({ warehouseId, warehouseName }) => ({
  id: warehouseId ?? '',
  name: warehouseName ?? '',
});
const piecesOrCartons: InstockModeConfig['getSummaryQuantity'] = (total, storageFormat) =>
  storageFormat === 'box' ? total?.fdml_sum_capability : total?.fdml_sum_quantity;

const productMode: InstockModeConfig = {
  factoryClassIdConfigKey: 'garment_factory_class_id',
  associationPageTitleKey: 'no_relation_instock_product_association',
  associationTitleKey: 'no_relation_instock_product_association',
  newInstockTitleKey: 'New Warehousing2',
  productCountLabelKey: 'Product number',
  nativeOrderModuleName: 'NativeInstockOrderDetail',
  preCreate: { enabled: true, nativeOrderModuleName: 'NativeInstockOrderDetail' },
  scanOrderApi: '/App/getSaleOrderByQrcode',
  scanParamsStrategy: 'extract_tk',
  invalidSaleOrderScanMessageKey: 'instock_scan_non_qx_sale_order',
  saveApi: '/Instock/insert',
  savePayloadType: 'product',
  saveResultIdKeys: ['instockId', 'instock_id', 'id'],
  saveResultNoKeys: ['instock_no', 'instockNo', 'no'],
  showWarehouse: ({ multiStorage }) => multiStorage,
  showLogistics: true,
  showFreight: ({ logisticsFunds }) => logisticsFunds,
  showSize: true,
  associationProductAutocomplete: {
    dataSource: 'product',
    placeholderKey: 'Product No.',
    getFormKeySuffix: productFactoryEnabled => (productFactoryEnabled ? 'factory' : 'all'),
    canAddProduct: true,
    creation: {
      permissionModule: 'Product',
      nativeModuleName: 'NativeYarnProductionDetail',
      nativeAction: 'newProductAction',
      nativeEvent: 'NativeNotNewProduct',
      inputKey: 'productName',
      resultIdKeys: ['productID', 'productId', 'id'],
      resultNameKeys: ['productNo', 'name'],
      supportsProductFactory: true,
    },
  },
  associationImage: { source: 'product_gallery', useMainImageForAutoLink: false },
  associationPrice: { source: 'product_price_fields' },
  warehouseAutocompleteDataSource: 'warehouse',
  getDefaultWarehouse: ownWarehouse,
  getSummaryQuantity: piecesOrCartons,
};

const accessoryMode: InstockModeConfig = {
  factoryClassIdConfigKey: 'accessory_factory_class_id',
  associationPageTitleKey: 'no_relation_instock_accessory_association',
  associationTitleKey: 'instock_accessory_association',
  newInstockTitleKey: 'new_excipients_are_stored',
  productCountLabelKey: 'number_of_excipients',
  nativeOrderModuleName: 'NativeAccessoryInstockOrderDetail',
  scanOrderApi: '/App/getSaleOrderForAccessoryInstock',
  scanParamsStrategy: 'extract_tk',
  invalidSaleOrderScanMessageKey: 'instock_scan_non_qx_sale_order',
  saveApi: '/AccessoryInstock/insert',
  savePayloadType: 'accessory',
  saveResultIdKeys: ['accessory_instock_id', 'id'],
  saveResultNoKeys: ['accessory_instock_no'],
  showWarehouse: () => false,
  showLogistics: false,
  showFreight: () => false,
  showSize: true,
  associationProductAutocomplete: {
    dataSource: 'accessory',
    placeholderKey: 'Accessories name',
    getFormKeySuffix: () => 'accessory',
    canAddProduct: true,
    addFooterLabelKey: 'new_accessories',
    creation: {
      permissionModule: 'Accessory',
      nativeModuleName: 'NativeYarnProductionDetail',
      nativeAction: 'newAccessoryAction',
      nativeEvent: 'NativeNotNewAccessory',
      inputKey: 'accessoryName',
      resultIdKeys: ['accessoryID', 'accessoryId', 'id'],
      resultNameKeys: ['accessoryName', 'name'],
    },
  },
  associationImage: {
    source: 'fixed_gallery_relation',
    galleryRelationType: '6',
    useMainImageForAutoLink: true,
  },
  associationPrice: { source: 'single_table_price', table: 'accessory' },
  warehouseAutocompleteDataSource: 'warehouse',
  getDefaultWarehouse: ownWarehouse,
  continueScanWithCurrentFactoryClassId: true,
  getSummaryQuantity: total => total?.fdml_sum_quantity,
};

const clothMode: InstockModeConfig = {
  factoryClassIdConfigKey: 'cloth_factory_class_id',
  associationPageTitleKey: 'no_relation_instock_cloth_association',
  associationTitleKey: 'instock_cloth_association',
  newInstockTitleKey: 'cloth_in_stock',
  productCountLabelKey: 'Product number',
  nativeOrderModuleName: 'NativeClothInstockOrderDetail',
  scanOrderApi: '/App/getSaleOrderForClothInstock',
  scanParamsStrategy: 'base64_tk',
  invalidSaleOrderScanMessageKey: 'instock_scan_non_qx_cloth_sale_order',
  saveApi: '/ClothInstock/insert',
  savePayloadType: 'cloth',
  saveResultIdKeys: ['cloth_instock_id', 'id'],
  saveResultNoKeys: ['cloth_instock_no'],
  showWarehouse: () => true,
  showLogistics: false,
  showFreight: () => false,
  showSize: false,
  associationProductAutocomplete: {
    dataSource: 'cloth',
    placeholderKey: 'Cloth',
    getFormKeySuffix: () => 'cloth',
    canAddProduct: true,
    addFooterLabelKey: 'new_cloth',
    creation: {
      permissionModule: 'Cloth',
      nativeModuleName: 'NativeYarnProductionDetail',
      nativeAction: 'newClothAction',
      nativeEvent: 'NativeNotNewCloth',
      inputKey: 'clothName',
      resultIdKeys: ['clothID', 'clothId', 'id'],
      resultNameKeys: ['clothName', 'name'],
    },
  },
  associationImage: {
    source: 'fixed_gallery_relation',
    galleryRelationType: '5',
    useMainImageForAutoLink: true,
  },
  associationPrice: { source: 'single_table_price', table: 'cloth' },
  warehouseAutocompleteDataSource: 'material_warehouse',
  getDefaultWarehouse: ({ materialWarehouseId, materialWarehouseName }) => ({
    id: materialWarehouseId ?? '',
    name: materialWarehouseName ?? '',
  }),
  continueScanWithCurrentFactoryClassId: true,
  getSummaryQuantity: piecesOrCartons,
};

/** The mode of a factory class; garments when the class is unknown or not connected. */
export function getInstockModeConfig(
  factoryClassId?: FactoryClassId,
  configuration: Record<string, unknown> = {},
): InstockModeConfig {
  if (factoryClassId == null) return productMode;
  const wanted = Number(factoryClassId);
  return (
    [productMode, accessoryMode, clothMode].find(mode => {
      const configured = Number(configuration[mode.factoryClassIdConfigKey]);
      return configured > 0 && configured === wanted;
    }) ?? productMode
  );
}

/** By the fixed id, whatever the company has connected. */
export function isAccessoryInstock(factoryClassId?: FactoryClassId): boolean {
  return Number(factoryClassId) === ACCESSORY_INSTOCK_FACTORY_CLASS_ID;
}

export function isClothInstock(factoryClassId?: FactoryClassId): boolean {
  return Number(factoryClassId) === CLOTH_INSTOCK_FACTORY_CLASS_ID;
}
