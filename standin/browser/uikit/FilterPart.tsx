/*
 * Opens a filter drawer that is built from a list of field descriptions and shows the confirmed
 * values as JSON. Those values live in the component's state and go back into the drawer as its
 * initial values, while a constant supplies the values for a reset. Closing just hides the drawer;
 * the state changes through confirming alone.
 */
import { useState } from 'react';
import {
  getClientNameComplete,
  getClientNoComplete,
  getColorNameComplete,
  getCountryNameComplete,
  getEmployeeNameComplete,
} from '#/data/autoCompleteSources';
import { FilterPopup } from '#/ui/filter/FilterPopup';
import type { FilterPopupConfig, FilterValues } from '#/ui/filter/filterValues';
import { SampleButton, SamplePage } from './Sample';

const states = [
  { key: '-2', label: 'All' },
  { key: '1', label: 'In use' },
  { key: '2', label: 'Cancelled' },
];

/**
 * The type decides which further properties an entry brings: an api for suggestions, actions for a
 * dropdown, or quickDays for a date range. The key 'state' must stay the same as in noValues.
 */
const configs: FilterPopupConfig[] = [
  { type: 'complete', key: 'client_id', placeholder: 'Customer', api: getClientNameComplete },
  { type: 'complete', key: 'client_no', placeholder: 'Customer number', api: getClientNoComplete },
  { type: 'textInput', key: 'order_no', placeholder: 'Order number' },
  { type: 'dropdown', key: 'state', label: 'State', actions: states },
  { type: 'dateRange', key: 'order_date', label: 'Order date' },
  { type: 'dateRange', key: 'delivery', label: 'Delivery', quickDays: [3, 7, 15] },
  { type: 'date', key: 'due', label: 'Due' },
  { type: 'complete', key: 'color', placeholder: 'Colour', api: getColorNameComplete },
  { type: 'complete', key: 'employee_id', placeholder: 'Salesperson', api: getEmployeeNameComplete },
  { type: 'complete', key: 'country_id', placeholder: 'Country', api: getCountryNameComplete },
];
/**
 * Serves as first state and as reset target. It picks '1', "In use", rather than '-2', "All", so
 * the page begins with {"state":"1"}.
 */
const noValues: FilterValues = { state: '1' };

export function FilterPart() {
  const [isOpen, setOpen] = useState(false);
  const [values, setValues] = useState(noValues);
  return (
    <SamplePage told={JSON.stringify(values)}>
      <SampleButton label="Open the filter drawer" onPress={() => setOpen(true)} />
      <FilterPopup
        visible={isOpen}
        configs={configs}
        initialValues={values}
        resetValues={noValues}
        onClose={() => setOpen(false)}
        onConfirm={next => {
          // Visibility hangs on isOpen, so confirming has to close the drawer here as well as
          // store the values.
          setValues(next);
          setOpen(false);
        }}
      />
    </SamplePage>
  );
}
