/** What is taken in from a supplier's sale order: garments, accessories or cloth. */
export interface InstockModeConfig {
  /** Key of the legacy configuration that holds this mode's factory class id. */
  factoryClassIdConfigKey: string;
  associationPageTitleKey: string;
  newInstockTitleKey: string;
}

const productMode: InstockModeConfig = {
  factoryClassIdConfigKey: 'garment_factory_class_id',
  associationPageTitleKey: 'no_relation_instock_product_association',
  newInstockTitleKey: 'New Warehousing2',
};

const modes: InstockModeConfig[] = [
  productMode,
  {
    factoryClassIdConfigKey: 'accessory_factory_class_id',
    associationPageTitleKey: 'no_relation_instock_accessory_association',
    newInstockTitleKey: 'new_excipients_are_stored',
  },
  {
    factoryClassIdConfigKey: 'cloth_factory_class_id',
    associationPageTitleKey: 'no_relation_instock_cloth_association',
    newInstockTitleKey: 'cloth_in_stock',
  },
];

/** The mode of a factory class; garments when the class is unknown or not connected. */
export function getInstockModeConfig(
  factoryClassId?: number | string | null,
  configuration: Record<string, unknown> = {},
): InstockModeConfig {
  if (factoryClassId == null) return productMode;
  const wanted = Number(factoryClassId);
  return (
    modes.find(mode => {
      const configured = Number(configuration[mode.factoryClassIdConfigKey]);
      return configured > 0 && configured === wanted;
    }) ?? productMode
  );
}
