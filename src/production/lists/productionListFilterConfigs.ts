/*
 * Describes the fields of the filter drawer for the two kinds of production list. Yarn orders have
 * a fixed set, while the set for production orders depends on the company's configuration and on
 * the filters already applied. An optional field stands in the array as false when it doesn't
 * apply, and a last filter removes it, so the rest keep their order. Small helpers give each kind
 * of field its shape. A field's key is the name under which its value is kept among the filters,
 * so it must match the name used there.
 */
import type { t } from '#/bridge/platform';
import {
  getAllClientBrandNameComplete,
  getClientComplete,
  getClientNameComplete,
  getClothNameComplete,
  getEmployeeNameComplete,
  getNextProcessesFactoryComplete,
  getNextProcessesFactoryRelationComplete,
  getProcessingFactoryComplete,
  getProductClass1Complete,
  getProductClass2Complete,
  getProductClass3Complete,
  getProductClass4Complete,
  getProductComplete,
  getProductionOrderNoComplete,
  getProductionOrderRelationNoComplete,
  getProductNoComplete,
} from '#/data/autoCompleteSources';
import { recordOf, serverNumber } from '#/data/serverValues';
import type { FilterPopupConfig } from '#/ui/filter/filterValues';
import { textOf } from '#/utils/textOf';
import type { ProductionProcess } from '../yarn/productionSettings';
import {
  ALL_STATES,
  EVERYTHING,
  FINISHED,
  type ProductionListFilters,
  UNFINISHED,
} from './productionListFilters';

type Translate = typeof t;
/**
 * Settings as the server sends them: a value may be a number, text or absent, so the code below
 * converts before it compares.
 */
type Configuration = Record<string, unknown>;

/**
 * Offered with the date ranges of production orders; the yarn list's range has none.
 */
const QUICK_DAYS = [3, 7, 15];
/**
 * Kept as text because the mode is turned into text first, so 3 and '3' both match.
 */
const CLOTH_MODES = ['1', '3', '4', '6'];

/**
 * From the highest level down. The order counts: a company with two levels gets the first two
 * entries.
 */
const productClasses = [
  { key: 'productClass1', text: 'First-level category', api: getProductClass1Complete },
  { key: 'productClass2', text: 'category_level_2', api: getProductClass2Complete },
  { key: 'productClass3', text: 'category_level_3', api: getProductClass3Complete },
  { key: 'productClass4', text: 'category_level_4', api: getProductClass4Complete },
];

/** The drawer's fields over yarn production orders. */
export function buildYarnFilterConfigs(
  processes: readonly Pick<ProductionProcess, 'factoryClassId'>[],
  translate: Translate,
): FilterPopupConfig[] {
  // Worked out once for the drawer and handed along with each query for factories.
  const factoryClasses = processes.map(({ factoryClassId }) => factoryClassId);
  return [
    complete('yp.production_order_id', translate('Production order NO.'), getProductionOrderNoComplete),
    complete('yp.product_id', translate('Product No.'), getProductComplete),
    complete('po.client_id', translate('Customer name'), getClientComplete),
    complete('po.brand_name', translate('brand'), getAllClientBrandNameComplete),
    complete('factory_id', translate('factory_name'), query =>
      getNextProcessesFactoryComplete(query, factoryClasses),
    ),
    { ...stateField('yp.yarn_production_state', translate), placement: undefined },
    { type: 'dateRange', key: 'date', label: translate('production_date') },
  ];
}

/** The drawer's fields over production orders, as far as the company works with them. */
export function buildProductionOrderFilterConfigs(
  fixConfiguration: Configuration,
  appliedFilters: ProductionListFilters,
  translate: Translate,
): FilterPopupConfig[] {
  const { next_process, production_relation_type, salesman_config } = fixConfiguration;
  // This holds the entry for all even when the company has no processes, so its length can't
  // decide whether the field is shown. The check further down looks at next_process itself.
  const processes = choices(next_process, translate);
  return [
    complete('productionOrderNo', translate('Production order NO.'), getProductionOrderNoComplete),
    { type: 'textInput', key: 'internalNo', placeholder: translate('internal_order_no') } as const,
    complete('client', translate('Customer name'), getClientNameComplete),
    complete('relationNo', translate('relevance_no'), getProductionOrderRelationNoComplete),
    complete('product', translate('Product No.'), getProductNoComplete),
    shouldShowClothFilter(fixConfiguration) &&
      complete('cloth', translate('Cloth name'), getClothNameComplete),
    ...productClassFields(fixConfiguration, translate),
    shouldShowProcessingFactoryFilter(fixConfiguration) &&
      complete('processingFactory', translate('processing_factory'), getProcessingFactoryComplete),
    serverNumber(salesman_config) > 0 && complete('employee', translate('Salesman'), getEmployeeNameComplete),
    stateField('productionState', translate),
    appliedFilters.productionState !== FINISHED &&
      ({
        ...dropdown('warningType', translate('warning_type'), [
          { key: EVERYTHING, label: translate('all') },
          { key: 'surplus', label: translate('upcoming_overdue') },
          { key: 'overdue', label: translate('overdue') },
        ]),
        // The condition above knows only the filters applied when the fields were built. This one
        // goes by the values it is given, so it also covers a state chosen afterwards.
        hideWhen: values => values.productionState === FINISHED,
      } satisfies FilterPopupConfig),
    Object.keys(recordOf(next_process)).length > 0 &&
      dropdown('recentProcess', translate('recent_process'), processes),
    complete('processFactory', translate('next_process_company'), getNextProcessesFactoryRelationComplete),
    dropdown('relationType', translate('accoscation_type'), choices(production_relation_type, translate)),
    dateRange('productionDate', translate('production_date')),
    dateRange('expectShippingDate', translate('Estimated delivery date')),
  ].filter(field => field !== false);
}

/**
 * Either setting is enough. The module counts only as the boolean true, not as '1', whereas the
 * mode may be a number or text.
 */
export function shouldShowClothFilter({ is_open_pattern_module, productionorder }: Configuration): boolean {
  const { productionorder_mode } = recordOf(productionorder);
  return is_open_pattern_module === true || CLOTH_MODES.includes(textOf(productionorder_mode));
}

/**
 * Goes by whether the company shows the factory column; without that setting there is no field.
 */
export function shouldShowProcessingFactoryFilter({ productionordershowcolumn }: Configuration): boolean {
  return textOf(recordOf(productionordershowcolumn).factory_name) === '1';
}

function productClassFields(
  { product_class_level }: Configuration,
  translate: Translate,
): FilterPopupConfig[] {
  // Empty text counts as 0 and gives no fields.
  const level = serverNumber(product_class_level);
  // Without the lower bound a negative level would count from the end: slice(0, -1) would give
  // three fields. A level above 4 gives all four. A single level is simply called 'Class name', so
  // level 1 gives that one field, and level 2 the first two under their own names.
  return productClasses
    .slice(0, Math.max(0, level))
    .map(({ key, text, api }) => complete(key, translate(level === 1 ? 'Class name' : text), api));
}

function complete(key: string, placeholder: string, api: FilterPopupConfig['api']): FilterPopupConfig {
  return { type: 'complete', key, placeholder, api };
}

function dateRange(key: string, label: string): FilterPopupConfig {
  return { type: 'dateRange', key, label, quickDays: QUICK_DAYS };
}

function stateField(key: string, translate: Translate): FilterPopupConfig {
  // These keys are the state values of the filters. Here the entry for all is ALL_STATES, not the
  // EVERYTHING of the other drop-downs.
  return dropdown(key, translate('production_status'), [
    { key: ALL_STATES, label: translate('all') },
    { key: UNFINISHED, label: translate('unfinished') },
    { key: FINISHED, label: translate('finished') },
  ]);
}

/** Its list opens upwards: these fields stand far down. */
function dropdown(
  key: string,
  label: string,
  actions: NonNullable<FilterPopupConfig['actions']>,
): FilterPopupConfig {
  // The placement is a default: the yarn drawer spreads this field and resets it to undefined.
  return { type: 'dropdown', key, label, actions, placement: 'top' };
}

/** Those of the company. Its own entry for all of them has a key that the server takes for a real one. */
function choices(entries: unknown, translate: Translate) {
  // For { '-2': 'All', '7': 'Knitting' } only 7 remains, and the entry for all is put before it
  // with the key EVERYTHING. Whole-number keys come out in ascending order, whatever order the
  // server wrote them in.
  const named = Object.entries(recordOf(entries)).filter(([key]) => key !== ALL_STATES && key !== '');
  return [
    { key: EVERYTHING, label: translate('all') },
    ...named.map(([key, label]) => ({ key, label: textOf(label) })),
  ];
}
