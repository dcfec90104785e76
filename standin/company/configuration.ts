/*
 * Builds the configuration that the app receives for an account, in two shapes: a tree with
 * separate branches and an older flat map. Both start from the same defaults for a sample company
 * and lay the account's settings over them through the same helpers, so that rights, user and
 * company settings agree. The nested groups for sales, stock-in, user and processes are merged key
 * by key, while other settings replace the default as a whole. A further function derives from the
 * same settings how stock is counted.
 */
import type { StockFormat } from './countStock';

/** What the host knows of the signed-in account. Switches are "1" and "0", as the server sends them. */

export interface Account {
  serverUrl: string;
  sessionId: string;
  locale: 'en' | 'zh';
  settings?: CompanySettings;
}

/** What a company has otherwise than the sample company, such as {sale: {storage_format: "2"}}. */
export interface CompanySettings {
  /**
   * Needs only the keys that differ; the rest of the group keeps its defaults.
   */
  sale?: Record<string, unknown>;
  instock?: Record<string, unknown>;
  /** Other rights of the user, by kind of record: {Role: ["index"]}. */
  purview?: Record<string, unknown>;
  /** What is otherwise with the signed-in user, such as {digital_format: "eur"}. */
  login_user?: Record<string, unknown>;
  /** What is otherwise with processes, by their ids: {"3": {is_retrieve: "0"}}. */
  production_process?: Record<string, Record<string, unknown>>;
  /**
   * Replaces the whole default of that name: a new product_show_field with one key loses the other
   * default key.
   */
  [name: string]: unknown;
}

const UPLOADS_PATH = './uploads/';
const SYS_PATH = 'sys88/';
/**
 * Both configurations that give upload directories share this map, so a directory changes for them
 * together.
 */
const uploadDirectories = {
  '1': 'product/',
  '3': 'attachment/',
  '5': 'cloth/',
  '6': 'accessory/',
  '102': 'brand/',
};

const everything = [
  'index',
  'insert',
  'add',
  'edit',
  'update',
  'view',
  'delete',
  'restore',
  'sort',
  'print',
  'audit',
  'byClient',
  'unlock',
  'resetPasswd',
];
/**
 * Every kind of record gets the same array object, not a copy, so changing one list in place would
 * change the rights of all.
 */
const purview = Object.fromEntries(
  [
    'Client',
    'ClientPay',
    'ClientFunds',
    'ClientStat',
    'ClientSalesAnalysis',
    'AppSaleOrder',
    'SaleOrder',
    'PreOrder',
    'ReturnSaleOrder',
    'Instock',
    'ClothInstock',
    'AccessoryInstock',
    'Product',
    'Color',
    'Size',
    'Factory',
    'Cloth',
    'Accessory',
    'YarnProduction',
    'ProductionOrder',
    'Adjust',
    'User',
    'Role',
  ].map(object => [object, everything]),
);

/**
 * Defaults for sales. Its storage_format repeats the company's own; once an account overrides it
 * here, the top level follows, see settingsOf.
 */
const sale = {
  storage_format: '1',
  color: '1',
  size: '1',
  mantissa: '0',
  show_sale_tax: '1',
  sale_client_count_money: '1',
  sale_tax_funds: '1',
  show_sale_advance: '1',
  show_logistics: '1',
  give_change: '1',
  sale_with_return: '1',
  return_deduction: '1',
  return_order_is_available: '1',
  is_open_rfid: '0',
  is_open_waybill: '1',
};
/**
 * Defaults for stock-in. Its storage_format does not follow the one for sales and has to be set
 * separately.
 */
const instock = {
  storage_format: '1',
  color: '1',
  size: '1',
  mantissa: '0',
  instock_logistics_funds: '1',
  instock_price_show: '1',
  show_discount_money: '1',
  edit_instock_rate: '0',
  delivery: '',
};

/**
 * The top level of the settings. Numbers and switches are strings, as the app gets them from the
 * server, and lists of ids are joined by commas.
 */
const company = {
  multi_client: '1',
  multi_storage: '1',
  storage_format: '1',
  money_length: '2',
  price_length: '2',
  material_price_length: '2',
  quantity_length: '0',
  quantity_format: '0',
  capability_format: '0',
  allow_oversell: '0',
  show_many_basic: '1',
  default_basic_id: '1',
  salesman_config: '3',
  salesman_config_default_salesman: '1',
  salesman_config_required: '0',
  currency: '2',
  product_cur: { out: 'EUR' },
  client_currency: '2,3',
  client_currency_count: '2',
  factory_currency: '1,2',
  factory_currency_count: '2',
  multi_product_instock_currency: '1,2',
  logistics_currency: '2',
  logistics_currency_count: '1',
  default_warehouse_id: '1',
  default_instock_warehouse_id: '1',
  book_show_compare_price: '1',
  is_show_print_cmr: '1',
  is_show_print_waybill: '1',
  is_show_warehouse: '1',
  product_factory: '1',
  product_fit: '1',
  product_show_field: { sale_price: '1', retail_price: '1' },
  remind_value_storage: '5',
  min_purchase_amount: '0',
  sale_doc_no_rules: '3',
  sale_print_lang: 'system',
  var_language: 'l',
  barcode: '1',
  sale,
  instock,
};

function settingsOf({ settings }: Account) {
  // User and processes are taken out because they have branches of their own, where they are
  // merged; left in, they would also appear among the company's settings.
  const { login_user: _, production_process: __, ...further } = settings ?? {};
  // The format for sales becomes the company's format unless the account names a top-level one,
  // which is spread later and wins. With {sale: {storage_format: "2"}} the top level and sale both
  // give "2", and instock stays at "1".
  const storage_format = further.sale?.storage_format ?? company.storage_format;
  // The order matters: sale and instock come last, because the account's partial groups inside the
  // spread before them would otherwise replace the full defaults.
  return {
    ...company,
    storage_format,
    ...further,
    sale: { ...sale, ...further.sale },
    instock: { ...instock, ...further.instock },
  };
}

/**
 * A kind named by the account replaces its whole list: {Role: ["index"]} leaves only "index" for
 * Role, while the other kinds keep everything.
 */
const purviewOf = ({ settings }: Account) => ({ ...purview, ...settings?.purview });

/** A company has its stock as it sells it. */
export function stockFormatOf({ sale = {} }: CompanySettings = {}): StockFormat {
  // A missing format becomes NaN, which is not above 1, so it counts pieces; "2" counts cartons.
  // Colours and sizes are dropped only for exactly "0", so settings without these keys still count
  // both apart.
  return {
    inCartons: Number(sale.storage_format) > 1,
    withoutColors: sale.color === '0',
    withoutSizes: sale.size === '0',
  };
}

/** A dyer's goods are costed by weight; each process has its class of factories. */
const productionProcesses = [
  { id: '7', process_name: '针织', process_factory_class_id: '5' },
  { id: '2', process_name: '加工', process_factory_class_id: '5' },
  { id: '3', process_name: '染洗', process_factory_class_id: '6' },
  { id: '6', process_name: '洗软', process_factory_class_id: '6' },
  { id: '9', process_name: '拉毛', process_factory_class_id: '8' },
  { id: '5', process_name: '整烫', process_factory_class_id: '8' },
].map(process => ({
  ...process,
  is_retrieve: '1',
  costs_calculation_type: process.id === '3' ? '2' : '1',
}));

/** The tree of the channel "AppFixedConfig". */
export function fixedConfiguration(account: Account) {
  const { serverUrl, sessionId, locale } = account;
  // The company's settings go under config, while user, rights and session each have a branch
  // beside it.
  return {
    config: { ...settingsOf(account), upload_dir: uploadDirectories },
    login_data: {
      visit_server_url: serverUrl,
      visit_server_id: locale === 'en' ? '1' : '2',
      session_id: sessionId,
    },
    login_user: loginUser(account),
    constant: { __APP_ROOT__: serverUrl, UPLOADS_PATH, LANG_SET: locale === 'en' ? 'en' : 'cn' },
    purview: purviewOf(account),
    constant_key: 'c1',
    config_key: 'c2',
    format_money_key: 'c3',
    purview_key: 'c4',
    version_key: 'c5',
    login_user_key: 'c6',
  };
}

/** The older flat map, from which the app asks keys by name. */
export function legacyConfiguration(account: Account): Record<string, unknown> {
  // Defaulting to an empty object lets the lookups below work for an account without settings.
  const { locale, settings = {} } = account;
  // Keys that only the flat map has, and some whose form differs: salesman_config is the number 3
  // here but the string "3" in the fixed configuration.
  const own = {
    yarnproduction_default_greige_cloth_color: { id: '2', color_no: '002', color_name: 'White' },
    cloth_fit_max_row: 3,
    visit_server_id: locale === 'en' ? '1' : '2',
    is_open_production_module: true,
    salesman_config: 3,
    sys_id: '88',
    is_open_factory_chain_module: true,
    saleordershowcolumn: { client_name: '1', sale_order_no: '1', mark_name: '1' },
    setauto_color_no: '1',
    setauto_size_no: '1',
    garment_factory_class_id: 1,
    cloth_factory_class_id: 2,
    accessory_factory_class_id: 3,
    rights_level: '1',
    productionorder: { productionorder_mode: '1', state_mode: '1' },
    next_process: {
      '-2': '全部',
      ...Object.fromEntries(productionProcesses.map(({ id, process_name }) => [id, process_name])),
    },
    is_open_pattern_module: true,
    product_class_level: 2,
    productionordershowcolumn: { factory_name: '1' },
    production_relation_type: { '-2': '全部', '1': '销售' },
    unfinished_production_remind_day: '7',
    instock_logistics_funds: '1',
    sys_country_id: '1',
    order_share_mode: '1',
    is_admin: '1',
    is_open_node: { User: '1', Role: '1' },
  };
  // The own keys are spread over the general settings and would hide what the account changed, so
  // changes to those keys are picked out and applied once more. With {order_share_mode: "2"} the
  // map would otherwise still say "1".
  const changed = Object.entries(settings).filter(([name]) => name in own);
  // Later entries win: general settings, own keys, the account's changes to them, and last the
  // merged user, processes and rights. Changes to processes are looked up by id, so an id that is
  // not in the list has no effect.
  return {
    ...settingsOf(account),
    ...own,
    ...Object.fromEntries(changed),
    login_user: loginUser(account),
    production_process: productionProcesses.map(process => ({
      ...process,
      ...settings.production_process?.[process.id],
    })),
    purview: purviewOf(account),
  };
}

export function picPathConfiguration() {
  return { uploads_path: UPLOADS_PATH, upload_dir: uploadDirectories, sys_path: SYS_PATH };
}

/** What the user has set before on a PC, and on another phone. */
export const userHabits = {
  print: {
    copies: { saleorder_viewwaybill: '1' },
    config: { print_method: '2', sale_print_lang: 'it', label_layout: { columns: '2', gap: '3' } },
    preview: { sale: '1' },
  },
  list_rows: '50',
};

/**
 * Used by both configurations, so the user is the same in each. The account's login_user is spread
 * last and can replace any field; a list such as role_price is replaced whole, not extended.
 */
function loginUser({ sessionId, locale, settings }: Account) {
  return {
    user_id: '7',
    user_name: 'anna',
    user_type: '1',
    is_admin: '1',
    real_name: 'Anna Conti',
    sys_id: '88',
    sys_path: SYS_PATH,
    sys_country_id: '1',
    session_id: sessionId,
    lang_set: locale === 'en' ? 'en' : 'cn',
    // Prices and money, of sales and of stock-in orders, and the sums of lists.
    role_price: ['1', '2', '3', '4', '7'],
    process_order_price_rights: '2',
    user_client_type: ['1', '2', '3', '4'],
    user_basic: ['1', '2'],
    money_length: '2',
    digital_format: 'iso',
    user_habits: userHabits,
    ...settings?.login_user,
  };
}
