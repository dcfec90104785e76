/*
 * Holds the state of the customer list's filter drawer and translates it both ways.
 * `clientListFilterConfigs` describes the fields to show, the drawer's values come back under the
 * same keys, and `clientListFilterOf` reduces them to the plain texts that the SQL builder takes.
 * A key must therefore be the same in the defaults, the field descriptions and `ClientListFilter`.
 */
import {
  getAllClientBrandNameComplete,
  getClientCorporateNameComplete,
  getClientMobileComplete,
  getClientNameComplete,
  getClientNoComplete,
  getClientTypeNameComplete,
  getCountryNameComplete,
  getEmployeeNameComplete,
} from '#/data/autoCompleteSources';
import {
  chosenId,
  completionText,
  type FilterPopupConfig,
  type FilterValue,
  type FilterValues,
  noEntry,
} from '#/ui/filter/filterValues';
import type { ClientListFilter } from './buildClientListSql';

/** The screen's filters in the forms of the drawer's fields, and the search term. */
export type ClientListFilters = FilterValues;

/**
 * A new list shows customers in use only; `hasActiveFilters` knows this same "1" as its starting
 * state, so the two must change together.
 */
export const defaultClientListFilters: ClientListFilters = {
  detail_type: noEntry,
  comp_no: noEntry,
  comp_name: noEntry,
  corporate_name: noEntry,
  mobile: noEntry,
  brand_name: noEntry,
  employee_id: noEntry,
  country_id: noEntry,
  show_tax_no: '',
  to_hide: '1',
  process_name_complex: '',
};

/** What the drawer's reset button puts into its fields. */
export const drawerResetValues: FilterValues = { ...defaultClientListFilters, comp_no: '' };

/** In an id field a text that was typed but not chosen filters nothing. */
export function clientListFilterOf(filters: ClientListFilters): ClientListFilter {
  // The fields of `ClientListFilter` are optional, so the compiler does not notice one that is
  // left out here; its filter would just do nothing.
  return {
    detail_type: chosenId(filters.detail_type),
    comp_no: completionText(filters.comp_no),
    comp_name: completionText(filters.comp_name),
    corporate_name: completionText(filters.corporate_name),
    mobile: completionText(filters.mobile),
    brand_name: completionText(filters.brand_name),
    employee_id: chosenId(filters.employee_id),
    country_id: chosenId(filters.country_id),
    show_tax_no: textOf(filters.show_tax_no),
    to_hide: textOf(filters.to_hide),
    process_name_complex: textOf(filters.process_name_complex),
  };
}

/** Whether the drawer holds anything beyond what a new list starts with. */
export function hasActiveFilters({
  to_hide: state,
  process_name_complex: _,
  ...fields
}: ClientListFilters): boolean {
  // An empty state counts as untouched, while "2" and "-2" both mark the drawer as active. The
  // search term is left out, as it is no field of the drawer.
  if (state && state !== '1') return true;
  return Object.values(fields).some(value =>
    typeof value === 'string' ? value.trim() !== '' : completionText(value) !== '',
  );
}

export function clientListFilterConfigs(
  configuration: Record<string, unknown>,
  translate: (key: string) => string,
): FilterPopupConfig[] {
  const complete = (key: string, placeholder: string, api: FilterPopupConfig['api']): FilterPopupConfig => ({
    type: 'complete',
    key,
    placeholder: translate(placeholder),
    api,
  });
  const { multi_client, is_open_production_module, salesman_config } = configuration;
  // A field that the configuration switches off becomes `false` and is filtered out at the end.
  // This only hides it: a value it already holds still reaches the query. The settings are
  // compared as texts, so 1 and "1" both count.
  return [
    String(multi_client) === '1' && complete('detail_type', 'Customer type', getClientTypeNameComplete),
    complete('comp_no', 'Customer number', getClientNoComplete),
    complete('comp_name', 'Customer name', getClientNameComplete),
    { type: 'textInput', key: 'show_tax_no', placeholder: translate('duty paragraph') } as const,
    (is_open_production_module === true || String(is_open_production_module) === '1') &&
      complete('brand_name', 'brand', getAllClientBrandNameComplete),
    complete('mobile', 'phone', getClientMobileComplete),
    complete('corporate_name', 'Corporate name', getClientCorporateNameComplete),
    String(salesman_config) === '3' && complete('employee_id', 'Salesman', getEmployeeNameComplete),
    complete('country_id', 'countries_and_regions', getCountryNameComplete),
    {
      type: 'dropdown',
      key: 'to_hide',
      label: translate('state'),
      actions: [
        { key: '-2', label: translate('all') },
        { key: '1', label: translate('normal') },
        { key: '2', label: translate('cancel') },
      ],
    } as const,
  ].filter(config => config !== false);
}

/**
 * A value in the form of a completion field gives an empty text here, and so no condition.
 */
function textOf(value: FilterValue): string {
  return typeof value === 'string' ? value : '';
}
