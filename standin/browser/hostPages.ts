import type { Host } from '../host/createHost';

interface NewRecord {
  /** Tells the app of it. */
  notice: string;
  tables: string[];
}

const COPY_DELAY = 2000;

const newSupplier = { notice: 'NativeNotNewFactory', tables: ['company', 'factory_class_info'] };
const newRecords: Record<string, NewRecord> = {
  newFactoryAction: newSupplier,
  newInstockFactoryAction: newSupplier,
  newProductAction: { notice: 'NativeNotNewProduct', tables: ['product'] },
  newClientAction: { notice: 'NativeNotNewClient', tables: ['company'] },
  newClothAction: { notice: 'NativeNotNewCloth', tables: ['cloth'] },
  newAccessoryAction: { notice: 'NativeNotNewAccessory', tables: ['accessory'] },
};

/** Shows in place of a host page what page the app asked for, and with what; a page for a new record stores one. */
export function showHostPage(url: string, host: Host, requestId?: string): void {
  const address = new URL(url.replace('qxapp://', 'https://'));
  const action = address.pathname.slice(1);
  const page = document.createElement('dialog');
  page.className = 'host-page';
  const rows = [...address.searchParams].map(([name, value]) => `${name}: ${value}`);
  const title = document.createElement('h1');
  title.textContent = `${address.hostname}${address.pathname}`;
  const parameters = document.createElement('pre');
  parameters.textContent = rows.join('\n');
  const close = button('Close', () => page.close());
  const leave = (result: object) => {
    page.remove();
    if (requestId) host.sendRouteResult(requestId, result);
  };
  // For the scanner beneath all is well once the user comes back.
  page.onclose = () => leave({ success: address.searchParams.has('resumeProductScanOnReturn') });
  page.append(title, parameters, close);
  const record = newRecords[action];
  if (record) {
    const store = async () => {
      address.searchParams.set('action', action);
      const stored = await (await fetch(`/standin/hostPage?${address.searchParams}`)).json();
      host.emit(record.notice, stored);
      leave({ success: true, data: stored });
      // A phone may hear of the record before its database has it.
      setTimeout(() => host.modules.AppDataRepository?.syncDataWithServer?.(record.tables), COPY_DELAY);
    };
    page.append(' ', button('Store', store));
  }
  document.body.append(page);
  page.show();
}

function button(text: string, onPress: () => unknown): HTMLButtonElement {
  const element = document.createElement('button');
  element.textContent = text;
  element.onclick = onPress;
  return element;
}
