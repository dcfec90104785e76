/*
 * Opens the host's pages for creating a client, product, cloth or factory, and puts what was
 * created into the form once the host's notice arrives. Opening a page and receiving its result
 * are separate steps, and the code reads nothing from a notice about who asked. For cloth and
 * factory the asker is therefore kept in a ref between the two steps, while client and product
 * have one fixed place in the form's header.
 */
import { useRef } from 'react';
import { openHostPage } from '#/bridge/openHostPage';
import type { HostRecord } from '#/bridge/platform';
import { useNewRecordNotice } from '#/bridge/useNativeEvent';
import { firstText, named } from '#/data/serverValues';
import { withColumn } from './colorGrid';
import type { YarnFormStore } from './createYarnForm';
import type { OutsourcingRow } from './sendOuts';

const HOST_MODULE = 'NativeYarnProductionDetail';

type Factory = OutsourcingRow['company'];

export interface NewRecords {
  openNewClient(): void;
  openNewProduct(): void;
  openNewCloth(columnKey: string): void;
  /** Sections name the process as `processID`, the popup as `factoryClassId`. */
  openNewFactory(
    page: { factoryName: string; processID?: number; factoryClassId?: number },
    take: (factory: Factory) => void,
  ): void;
}

/** The host's pages for new records. What is created there comes back in a notice, and into the field that asked. */
export function useNewRecords(form: YarnFormStore): NewRecords {
  // Both refs hold the last request alone: opening a second page before the first notice has come
  // redirects that notice to the later asker.
  const clothColumn = useRef('');
  const takeFactory = useRef<(factory: Factory) => void>(undefined);

  useNewRecordNotice('NativeNotNewClient', notice => {
    const id = firstText(...named(notice, 'clientID', 'clientId', 'id'));
    if (id !== '') void form.chooseClient({ id, value: nameIn(notice, 'clientName') });
  });
  useNewRecordNotice('NativeNotNewProduct', notice => {
    const id = firstText(...named(notice, 'productID', 'productId', 'id'));
    if (id !== '') void form.chooseProduct({ id, value: nameIn(notice, 'productNo') });
  });
  useNewRecordNotice('NativeNotNewCloth', notice => {
    const id = firstText(...named(notice, 'clothID', 'clothId', 'id'));
    // Without an id there is no record to refer to, so the column stays as it was.
    if (id === '') return;
    const type = firstText(...named(notice, 'clothType', 'type'));
    form.change(state =>
      withColumn(state, clothColumn.current, { id, name: nameIn(notice, 'clothName'), type }),
    );
  });
  useNewRecordNotice('NativeNotNewFactory', notice => {
    const id = firstText(notice.factoryID);
    if (id === '') return;
    takeFactory.current?.({ id, value: firstText(notice.factoryName) });
    // A receiver is used once. A repeated notice then finds none and does nothing until
    // `openNewFactory` sets the next.
    takeFactory.current = undefined;
  });

  return {
    openNewClient() {
      openHostPage(HOST_MODULE, 'newClientAction', { clientName: form.getState().header.client.value });
    },
    openNewProduct() {
      openHostPage(HOST_MODULE, 'newProductAction', { productName: form.getState().header.product.value });
    },
    openNewCloth(columnKey) {
      clothColumn.current = columnKey;
      // For a column that is gone the name is undefined, and the page opens all the same.
      const column = form.getState().columns.find(({ key }) => key === columnKey);
      openHostPage(HOST_MODULE, 'newClothAction', { clothName: column?.name });
    },
    openNewFactory(page, take) {
      takeFactory.current = take;
      openHostPage(HOST_MODULE, 'newFactoryAction', page);
    },
  };
}

function nameIn(notice: HostRecord, name: string): string {
  return firstText(...named(notice, name, 'name'));
}
