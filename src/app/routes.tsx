/*
 * Holds the table of the app's screens and turns an entry of it into the options of React
 * Navigation's stack. An entry names its route, loads its component on demand and says how the
 * header looks; routeOptions then combines it with the opened route's parameters, the translator
 * and the company's settings. Titles are functions, so nothing is translated when the module
 * loads. The two stock-in titles also ask the mode's configuration, through instockMode, which
 * text to use.
 */
import type { ParamListBase, RouteProp } from '@react-navigation/native';
import type { StackNavigationOptions } from '@react-navigation/stack';
import type { ComponentType } from 'react';
import type { t } from '#/bridge/platform';
import { getInstockModeConfig } from '#/instock-lookups/instockModes';
import { HeaderCenterPart } from '#/ui/header/navigationHeader';
import type { RouteParams } from '#/ui/ScreenProps';

type Translate = typeof t;
/**
 * Undefined for a route opened without parameters, which is why the functions below read it with
 * `?.`.
 */
type Params = Record<string, unknown> | undefined;
/** The company's settings, among them the factory class of each stock-in mode. */
type Configuration = Record<string, unknown>;

export interface AppRoute {
  /**
   * Tied to the keys of RouteParams: a name that has no parameters declared there does not
   * compile.
   */
  name: keyof RouteParams;
  /** Loads the screen when it is first opened. */
  load: () => ComponentType<never>;
  /** False: the screen draws its own header. */
  header?: false;
  /**
   * Left out, the title stays undefined and React Navigation shows the route's name in its place;
   * an empty string keeps the header blank instead.
   */
  title?: (translate: Translate, params: Params, configuration: Configuration) => string;
  /** The route's back button pops the stack or, at its bottom, asks the host to go back. */
  back?: true;
  /** The title again as an explicit centre part. */
  centerTitle?: true;
  /**
   * Spread last in routeOptions, so what it returns wins over the title and header settings made
   * there. SelectSupplier uses it to turn its slide round, and only when `fromPrev` is exactly
   * true: the text 'true' still slides in from the right.
   */
  options?: (params: Params) => StackNavigationOptions;
}

/** Every screen, and every route on which the host may start. */
export const routes: AppRoute[] = [
  { name: 'RNPreloadScreen', load: () => require('./RNPreloadScreen').RNPreloadScreen, header: false },
  { name: 'DevScreen', load: () => require('./DevScreen').DevScreen, title: () => '开发页面', back: true },
  {
    name: 'ProductList',
    // The path has to be a literal, because Metro finds the modules to bundle by reading the
    // require calls. The module runs at the first call and comes from the module cache after that.
    load: () => require('#/production/lists/ProductList').ProductList,
    title: translate => translate('Production list'),
    back: true,
  },
  {
    name: 'ProductionDetail',
    load: () => require('#/production/lists/detail/ProductDetail').ProductDetail,
    // Blank on purpose of the table: without this entry the header would read "ProductionDetail".
    title: () => '',
  },
  {
    name: 'newProduct',
    load: () => require('#/production/yarn/NewProduction').NewProduction,
    title: () => '',
  },
  {
    name: 'ClientList',
    load: () => require('#/customers/CustomerList').CustomerList,
    title: translate => translate('Customers List'),
    back: true,
  },
  {
    name: 'ClientDetail',
    // Route and component bear different names here. Navigation goes by `name` alone, so the
    // component can be renamed freely but the route cannot without its callers.
    load: () => require('#/customers/SettingsDetailScreen').SettingsDetailScreen,
    title: () => '',
    back: true,
  },
  {
    name: 'SaleDetail',
    load: () => require('#/sale-detail/SaleDetailScreen').SaleDetailScreen,
    title: translate => translate('Sales details'),
    back: true,
  },
  {
    name: 'BatchOperation',
    // Neither batch route has a title, yet their header is shown, since only `header: false` hides
    // it.
    load: () => require('#/batch/BatchOperationScreen').BatchOperationScreen,
    back: true,
  },
  {
    name: 'BatchOperationRN',
    load: () => require('#/batch/BatchOperationRNScreen').BatchOperationRNScreen,
    back: true,
  },
  {
    name: 'SalesOrder',
    // With the header hidden, a title or `centerTitle` in this entry would have nowhere to appear.
    load: () => require('#/sales-order/SalesOrderScreen').SalesOrderScreen,
    header: false,
  },
  { name: 'PreOrder', load: () => require('#/order/workflow/PreOrderScreen').PreOrderScreen, header: false },
  {
    name: 'ReturnOrder',
    load: () => require('#/return-order/ReturnOrderScreen').ReturnOrderScreen,
    header: false,
  },
  {
    name: 'ReturnOrderList',
    load: () => require('#/return-order/ReturnOrderListScreen').ReturnOrderListScreen,
    title: translate => translate('return_list'),
  },
  {
    name: 'StockInOrder',
    load: () => require('#/stock-in/StockInOrderScreen').StockInOrderScreen,
    header: false,
  },
  {
    name: 'StorageList',
    load: () => require('#/stock-in/storage/StorageList').StorageList,
    title: () => '入库列表',
    back: true,
  },
  {
    name: 'PrintDynamicSetting',
    load: () => require('#/settings/PrintDynamicSetting').PrintDynamicSetting,
    title: translate => translate('Print Settings'),
    back: true,
  },
  {
    name: 'ShareSetting',
    load: () => require('#/settings/ShareSetting').ShareSetting,
    title: translate => translate('share_settings'),
    back: true,
  },
  {
    name: 'StorageEdit',
    load: () => require('#/stock-in/storage/StorageEdit').StorageEdit,
    title: () => '入库',
    back: true,
  },
  {
    name: 'AddressList',
    load: () => require('#/customers/AddressList').AddressList,
    title: translate => translate('Shipping address'),
    back: true,
  },
  {
    name: 'AddressInsert',
    load: () => require('#/customers/AddressInsert').AddressInsert,
    title: translate => translate('Shipping address'),
    back: true,
  },
  {
    name: 'CountrySelect',
    load: () => require('#/customers/CountrySelect').CountrySelect,
    title: translate => translate('countries_and_regions'),
    back: true,
  },
  {
    name: 'SelectSupplier',
    load: () => require('#/scan-stock-in/supplier/SelectSupplier').SelectSupplier,
    title: translate => translate('Select manufacturer'),
    back: true,
    centerTitle: true,
    // The card's movement is the navigator's own and takes its side from the gesture's direction.
    options: params =>
      params?.fromPrev === true
        ? { animation: 'slide_from_left', gestureDirection: 'horizontal-inverted' }
        : { animation: 'slide_from_right' },
  },
  {
    name: 'ProductAssociation',
    load: () => require('#/scan-stock-in/association/ProductAssociation').ProductAssociation,
    // The mode decides the text: `factoryClassId` from the parameters and the company's settings
    // give a configuration, whose key is then translated.
    title: (translate, params, configuration) =>
      translate(instockMode(params, configuration).associationPageTitleKey),
    back: true,
    centerTitle: true,
  },
  {
    name: 'NewInstock',
    load: () => require('#/scan-stock-in/new-instock/NewInstock').NewInstock,
    title: (translate, params, configuration) =>
      translate(instockMode(params, configuration).newInstockTitleKey),
    back: true,
    centerTitle: true,
  },
  {
    name: 'MessageCenter',
    load: () => require('#/messages/MessageCenter').MessageCenter,
    title: translate => translate('mc_title'),
    back: true,
  },
  {
    name: 'UserPermissionList',
    load: () => require('#/users/UserPermissionList').UserPermissionList,
    title: translate => translate('User permissions'),
    back: true,
    centerTitle: true,
  },
  {
    name: 'UserForm',
    load: () => require('#/users/UserForm').UserForm,
    // Goes by whether the id is truthy: { id: '7' } gives "Edit user", while a missing id, an
    // empty one or the number 0 gives "New user".
    title: (translate, params) => translate(params?.id ? 'Edit user' : 'New user'),
    back: true,
    centerTitle: true,
  },
  {
    name: 'RoleForm',
    load: () => require('#/users/RoleForm').RoleForm,
    title: (translate, params) => translate(params?.id ? 'Edit role' : 'New role'),
    back: true,
    centerTitle: true,
  },
  {
    name: 'CodeScanner',
    load: () => require('#/scan-stock-in/scanner/CodeScanner').CodeScanner,
    header: false,
  },
  {
    name: 'Stocktaking',
    load: () => require('#/stocktaking/Stocktaking').Stocktaking,
    title: translate => translate('stocktaking'),
    back: true,
  },
];

/**
 * Depends on its arguments alone, so it has to be called again when the language, the parameters
 * or the settings change. It does not read `back`; that flag is not part of the options returned
 * here.
 */
export function routeOptions(
  entry: AppRoute,
  route: RouteProp<ParamListBase>,
  translate: Translate,
  configuration: Configuration,
): StackNavigationOptions {
  // A cast without any check at run time: the parameters may hold values of any type, so title
  // functions should not rely on more than they test.
  const params = route.params as Params;
  // Worked out once, because the plain title and the centre part must show the same text.
  const title = entry.title?.(translate, params, configuration);
  // The order counts: later spreads override earlier keys. Spreading undefined, as happens without
  // `centerTitle` or `options`, adds nothing, so no stray key reaches the navigator. The centre
  // part gets an empty label where there is no title.
  return {
    title,
    headerShown: entry.header !== false,
    ...(entry.centerTitle && { headerTitle: () => <HeaderCenterPart label={title ?? ''} /> }),
    ...entry.options?.(params),
  };
}

/**
 * Shared by both stock-in titles, so that they cannot disagree about the mode. Without parameters
 * the class id is undefined, and the choice is left to getInstockModeConfig.
 */
function instockMode(params: Params, configuration: Configuration) {
  return getInstockModeConfig(params?.factoryClassId as number | string | undefined, configuration);
}
