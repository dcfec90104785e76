/*
 * Merges the text tables of the app's areas into one and picks a single language out of it. The
 * merge happens once, when the module loads, and where two tables share a key the one spread later
 * wins. `languageTable` then builds a new object of plain texts at each call.
 */
import batch from './batch.json';
import cartDialogs from './cartDialogs.json';
import customers from './customers.json';
import importAssociation from './importAssociation.json';
import messages from './messages.json';
import orderAttachments from './orderAttachments.json';
import orderCustomer from './orderCustomer.json';
import orderForm from './orderForm.json';
import orderLines from './orderLines.json';
import orderPage from './orderPage.json';
import orderWorkflow from './orderWorkflow.json';
import payments from './payments.json';
import productCart from './productCart.json';
import production from './production.json';
import products from './products.json';
import returnOrder from './returnOrder.json';
import returnOrderList from './returnOrderList.json';
import returnOrderView from './returnOrderView.json';
import rfid from './rfid.json';
import salesOrder from './salesOrder.json';
import salesOrderView from './salesOrderView.json';
import scanStockIn from './scanStockIn.json';
import selectedProducts from './selectedProducts.json';
import settings from './settings.json';
import shell from './shell.json';
import stockIn from './stockIn.json';
import stocktaking from './stocktaking.json';
import ui from './ui.json';
import users from './users.json';

/** One entry for each key: its English and its Chinese text. */
const entries: Record<string, string[]> = {
  ...shell,
  ...ui,
  ...orderLines,
  ...orderForm,
  ...orderCustomer,
  ...orderAttachments,
  ...orderPage,
  ...orderWorkflow,
  ...salesOrder,
  ...salesOrderView,
  ...payments,
  ...returnOrder,
  ...returnOrderList,
  ...returnOrderView,
  ...selectedProducts,
  ...productCart,
  ...cartDialogs,
  ...batch,
  ...products,
  ...production,
  ...importAssociation,
  ...stockIn,
  ...scanStockIn,
  ...stocktaking,
  ...rfid,
  ...customers,
  ...messages,
  ...users,
  ...settings,
};

/**
 * A further locale needs a column of its own in the tables and a case in `languageTable`, which
 * reads the second column for whatever isn't 'en'.
 */
export type Locale = 'en' | 'zh';

export function languageTable(locale: Locale) {
  const column = locale === 'en' ? 0 : 1;
  // A key without a text in the column stands for itself: `save: ['Save']` gives 'Save' in English
  // and 'save' in Chinese. An empty text stays empty, since only a missing one is replaced.
  return {
    locale,
    texts: Object.fromEntries(Object.entries(entries).map(([key, texts]) => [key, texts[column] ?? key])),
  };
}
