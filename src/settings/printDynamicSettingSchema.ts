/*
 * Builds the print settings schema that applies when there is none from the server. Small helpers
 * turn short tuples into options, four constants hold one section each, and the exported schema
 * lists them in the order of the screen. Items refer to stored settings by key: configKey for the
 * account's value, localConfigKey for the device's. The option lists and the paper size item are
 * shared between items by reference, so they must not be changed in place.
 */
import {
  NATIVE_PAPER_SIZES,
  type PrintSettingItem,
  type PrintSettingOption,
  type PrintSettingSchema,
  type PrintSettingSection,
} from './printSettingSchema';

/**
 * Paper names are the same in each language, so the name serves as both value and label and the
 * labelKey stays empty: sizes('A4', 'A5') gives two options, the first with value 'A4' and label
 * 'A4'.
 */
const sizes = (...names: string[]): PrintSettingOption[] =>
  names.map(name => ({ value: name, label: name, labelKey: '' }));

/** Each [value, key of its text]. */
const choices = (...options: [value: string, labelKey: string][]): PrintSettingOption[] =>
  options.map(([value, labelKey]) => ({ value, labelKey }));

/** Each [key of the tick, key of its text, ticked at first]. */
const ticks = (...options: [configKey: string, labelKey: string, value: string][]): PrintSettingOption[] =>
  options.map(([configKey, labelKey, value]) => ({ value, labelKey, configKey }));

/** With a bridge the host knows no printer whose sizes it could tell. */
const paperSize: Omit<PrintSettingItem, 'id'> = {
  titleKey: 'Sales and order paper size',
  control: 'singleSelect',
  dependsOn: 'local.print_method',
  optionSets: {
    '1': { source: NATIVE_PAPER_SIZES },
    '2': { source: NATIVE_PAPER_SIZES },
    '3': { source: 'schema', options: sizes('A4', 'A5', 'A6') },
  },
  value: 'A4',
  defaultValue: 'A4',
  options: sizes('A4', 'A5'),
};

/**
 * Used for sales documents and for stickers alike: '1' is portrait and '2' is transverse.
 */
const directions = choices(['1', 'portrait'], ['2', 'transverse']);
/**
 * Ties an item or a single tick to the thermal_paper switch: at '0' it shows, at '1' it is hidden.
 * The values are texts, as the switch stores them.
 */
const hiddenOnThermalPaper = { relation_key: { thermal_paper: { show: '0', hide: '1' } } };

/**
 * The section id is also what PrintOptionSections looks for to place the row of the sales printer,
 * so a new id would lose that row. In the paper size item the shared part is spread first and the
 * item's own fields follow; the other way round, a field in both would take the shared value. Its
 * two keys differ: sale_print_paper_size for the account, sale_paper_size for the device. The
 * print content item has no configKey, because each of its ticks is stored under its own:
 * 'sale_include_product_name' starts ticked with '1', 'sale_include_basic_logo' unticked with '0'.
 */
const sales: PrintSettingSection = {
  id: 'sale_print_settings',
  titleKey: 'Global settings',
  items: [
    {
      ...paperSize,
      id: 'sale_print_paper_size',
      configKey: 'sale_print_paper_size',
      localConfigKey: 'sale_paper_size',
      optionSource: NATIVE_PAPER_SIZES,
    },
    {
      id: 'thermal_paper',
      titleKey: 'thermal_paper',
      control: 'switch',
      configKey: 'thermal_paper',
      localConfigKey: 'thermal_paper',
      value: '0',
      options: [],
    },
    {
      id: 'sale_print_direction',
      titleKey: 'sale_print_direction',
      control: 'radio',
      configKey: 'sale_print_direction',
      value: '1',
      defaultValue: '1',
      options: directions,
      itemVisibilityConditions: { sale_print_direction: hiddenOnThermalPaper },
    },
    {
      id: 'sale_print_content',
      titleKey: 'Sales and order print',
      control: 'multiSelect',
      options: ticks(
        ['sale_include_basic_name', 'Corporate name', '0'],
        ['sale_include_basic_logo', 'Company logo', '0'],
        ['sale_include_pay_info', 'Payment information', '0'],
        ['sale_include_product_comments', 'Production notes', '1'],
        ['sale_include_comments', 'notice', '1'],
        ['sale_include_doc_make', 'Bill making information', '1'],
        ['sale_include_product_pics', 'Product pictures', '1'],
        ['sale_include_product_name', 'Product', '1'],
      ),
      optionVisibilityConditions: {
        sale_include_product_comments: hiddenOnThermalPaper,
        sale_include_product_pics: hiddenOnThermalPaper,
        sale_include_order_pics: hiddenOnThermalPaper,
      },
    },
    {
      id: 'sale_print_lang',
      titleKey: 'Sales and order language',
      control: 'singleSelect',
      configKey: 'sale_print_lang',
      value: 'cn',
      defaultValue: 'system',
      options: choices(
        ['cn', 'Chinese'],
        ['en', 'English'],
        ['de', 'German'],
        ['it', 'Italian'],
        ['es', 'spanish_language'],
        ['system', 'Following system'],
      ),
    },
  ],
};

/**
 * Here the paper size has the same key for the account and the device, and its optionSource is the
 * schema, while the sales section names the host's sizes. The direction borrows the title of the
 * sales direction but is stored under its own configKey, so the two change independently. It
 * carries no visibility condition: the thermal paper switch hides the sales direction and leaves
 * this one in place.
 */
const stickers: PrintSettingSection = {
  id: 'sticker_settings',
  titleKey: 'stickerSettings',
  items: [
    {
      ...paperSize,
      id: 'sticker_paper_size',
      configKey: 'sticker_paper_size',
      localConfigKey: 'sticker_paper_size',
      optionSource: 'schema',
    },
    {
      id: 'sticker_print_direction',
      titleKey: 'sale_print_direction',
      control: 'radio',
      configKey: 'sticker_print_direction',
      value: '2',
      defaultValue: '1',
      options: directions,
    },
  ],
};

/**
 * Made up of multiSelect items only, so each of them opens the picker sheet, even the two that
 * offer a single tick. The choices are stored tick by tick: ['process_include_fund',
 * 'process_fund', '1'] becomes an option with configKey 'process_include_fund', labelKey
 * 'process_fund' and value '1'. That is the one tick set at first in this section; the others
 * start at '0'. None of the items has a localConfigKey.
 */
const production: PrintSettingSection = {
  id: 'production_print_settings',
  titleKey: 'produce_print_set',
  items: [
    {
      id: 'pattern_print_include',
      titleKey: 'pattern_print_include',
      control: 'multiSelect',
      options: ticks(['pattern_include_production_process', 'Production processes', '0']),
    },
    {
      id: 'production_print_content',
      titleKey: 'Production print',
      control: 'multiSelect',
      options: ticks(
        ['production_include_basic_name', 'Corporate name', '0'],
        ['production_include_basic_logo', 'Company logo', '0'],
        ['production_include_pattern', 'Sample information', '0'],
        ['production_include_pattern_pic', 'pattern_pic', '0'],
        ['production_include_product_pic', 'Product pictures', '0'],
        ['production_include_client_brand', 'Customer brand', '0'],
        ['production_include_client_name', 'Customer name', '0'],
        ['production_include_doc_make', 'Bill making information', '0'],
        ['production_include_cut', 'Cut information', '0'],
        ['production_include_product_attributes', 'Product production attributes', '0'],
      ),
    },
    {
      id: 'process_print_content',
      titleKey: 'process_print_include',
      control: 'multiSelect',
      options: ticks(['process_include_fund', 'process_fund', '1']),
    },
  ],
};

/**
 * The question whether to print the CMR along with the invoice is a radio and not a switch, with
 * 'yes' listed first though its value is '1' and the setting starts at '0', 'no'. The order of the
 * tuples is the order on the screen and says nothing about the default. The paper size again uses
 * one key, invoice_paper_size, for account and device; that key has to exist among the defaults of
 * the local print configuration.
 */
const waybills: PrintSettingSection = {
  id: 'cmr_print_settings',
  titleKey: 'invoiceWaybillSettings',
  items: [
    {
      id: 'waybill_print_mode',
      titleKey: 'route_sheet_print',
      control: 'radio',
      configKey: 'waybill_print_mode',
      value: '1',
      defaultValue: '1',
      options: choices(['1', 'normal_model'], ['2', 'small_paper_sleeve_print']),
    },
    {
      ...paperSize,
      id: 'invoice_paper_size',
      configKey: 'invoice_paper_size',
      localConfigKey: 'invoice_paper_size',
      optionSource: 'schema',
    },
    {
      id: 'print_invoice_synchronize_cmr',
      titleKey: 'defaultPrintCMR',
      control: 'radio',
      configKey: 'print_invoice_synchronize_cmr',
      value: '0',
      defaultValue: '0',
      options: choices(['1', 'yes'], ['0', 'no']),
    },
    {
      id: 'cmr_print_content',
      titleKey: 'CMRPrintingContent',
      control: 'multiSelect',
      options: ticks(
        ['cmr_include_invoice_no', 'nvoiceNumber', '0'],
        ['cmr_include_product_description', 'productDescription', '0'],
        ['cmr_include_shipping_information', 'shippingInformation', '0'],
        ['cmr_include_amount_fee', 'amountFee', '0'],
      ),
    },
  ],
};

/** Stands in until the server has told the account's own, and for an account that has none. */
export const PRINT_DYNAMIC_SETTING_SCHEMA: PrintSettingSchema = {
  schemaVersion: 1,
  sections: [sales, stickers, production, waybills],
};
