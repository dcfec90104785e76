import { createStore } from 'zustand/vanilla';
import { getBrandPic } from '#/data/autoCompleteSources';
import { type LatestOnly, latestOnly } from '#/utils/latestOnly';
import { lookUpClient, lookUpFactoryPrice, lookUpProduct } from './basicInfo';
import { isColorTaken, isLastRow, type PickedColor, withAddedRow, withColor } from './colorGrid';
import { hasColoredYarn } from './colorRows';
import { withChangedSendOuts, withConfirmedSendOuts } from './processSendOuts';
import type { ProductionSettings } from './productionSettings';
import { type ChangeSendOuts, chooseFactory, type OutsourcingRow } from './sendOuts';
import {
  emptyForm,
  isPricedForAnother,
  isProductReadonly,
  syncProcessesWithYarnType,
  withBrand,
  withLastFactories,
  withoutProductInfo,
  withProductInfo,
  type YarnForm,
} from './yarnForm';
import { buildInsertPayload, buildUpdatePayload } from './yarnOrderPayload';
import { type ProductionPicture, readPictures } from './yarnProduction';

export type YarnFormStore = ReturnType<typeof createYarnForm>;

type Choice = { id: string; value: string };

/** The form's state, and what follows from a choice once the server has answered. */
export function createYarnForm(settings: ProductionSettings, isEdit = false) {
  const store = createStore<YarnForm>(() => emptyForm(settings, isEdit));
  const answers = { client: latestOnly(), product: latestOnly(), brand: latestOnly() };
  let isProductTypedOver = false;

  function change(edit: (form: YarnForm) => YarnForm): void {
    store.setState(form => {
      const next = edit(form);
      const isOtherKind = hasColoredYarn(form.columns) !== hasColoredYarn(next.columns);
      return isOtherKind ? syncProcessesWithYarnType(next) : next;
    }, true);
  }

  const changeHeader = (patch: Partial<YarnForm['header']>) =>
    change(form => ({ ...form, header: { ...form.header, ...patch } }));

  /** An answer counts only while what it was asked for is still chosen. */
  async function take<Info>(
    latest: LatestOnly,
    request: Promise<Info | undefined>,
    use: (form: YarnForm, info: Info) => YarnForm,
    doWithout: (form: YarnForm) => YarnForm = form => form,
  ): Promise<void> {
    const isCurrent = latest.next();
    change(form => ({ ...form, openLookUps: form.openLookUps + 1 }));
    // It fails only where the app is too old, which the user has been told.
    const info = await request.catch(() => undefined);
    change(form => ({ ...form, openLookUps: form.openLookUps - 1 }));
    if (isCurrent()) change(form => (info === undefined ? doWithout(form) : use(form, info)));
  }

  function lookUpPrice(process_order_type: number, factory_id: string): Promise<string | undefined> {
    const { client, product } = store.getState().header;
    return lookUpFactoryPrice({
      client_id: client.id,
      product_id: product.id,
      factory_id,
      process_order_type,
    });
  }

  const sendOutsOf =
    (processId: number): ChangeSendOuts =>
    edit =>
      change(form => withChangedSendOuts(form, processId, sendOuts => edit([...sendOuts])));

  const chooseFactoryOf = (
    processId: number,
    sendOutKey: string,
    company: OutsourcingRow['company'],
  ): Promise<void> =>
    chooseFactory(sendOutsOf(processId), sendOutKey, company, id => lookUpPrice(processId, id));

  return {
    getState: store.getState,
    getInitialState: store.getInitialState,
    subscribe: store.subscribe,
    change,
    sendOutsOf,
    lookUpPrice,

    /** A slip in their name leaves the brand as it is. */
    async chooseClient(client: Choice): Promise<void> {
      // A page of the host may bring a new one though the field is closed.
      if (isProductReadonly(store.getState())) return;
      changeHeader({ client });
      change(form => ({ ...form, infoClientId: form.infoClientId || (form.infoProductId && client.id) }));
      if (client.id === '' || client.id === store.getState().brandClientId) {
        answers.client.cancel();
        return;
      }
      await take(answers.client, lookUpClient(client.id), (form, { brand_name, brand_pics }) => {
        answers.brand.cancel();
        return withBrand(form, brand_name, brand_pics);
      });
    },
    /** Its field tells of another name only when it is left. */
    typeOverProduct(): void {
      isProductTypedOver = true;
    },
    /** A slip in its name that is put right leaves the order as it is, but for what another customer has brought. */
    async chooseProduct(product: Choice): Promise<void> {
      const form = store.getState();
      if (isProductReadonly(form)) return;
      const { client, product: former } = form.header;
      const isAfterSlip = (isProductTypedOver || former.id === '') && product.id === form.infoProductId;
      isProductTypedOver = false;
      changeHeader({ product });
      if (product.id === '' || (isAfterSlip && !isPricedForAnother(form, client.id))) {
        answers.product.cancel();
        return;
      }
      const request = lookUpProduct({ client_id: client.id, product_id: product.id });
      const withInfo = isAfterSlip ? withLastFactories : withProductInfo;
      await take(
        answers.product,
        request,
        (current, info) => withInfo(current, info, client.id),
        withoutProductInfo,
      );
    },
    /** Its pictures lie on the phone. */
    chooseBrand({ id, value }: Choice): Promise<void> {
      answers.client.cancel();
      change(form => withBrand(form, value, []));
      const { client } = store.getState().header;
      const request = client.id === '' || !/^\d/.test(id) ? undefined : getBrandPic(client.id, id);
      return take(answers.brand, Promise.resolve(request), (form, pictures) => ({
        ...form,
        brandPics: readPictures(pictures),
      }));
    },
    /** It was created for this customer, and is no other's. */
    takeNewBrand(clientId: string, brand: string, brandPics: readonly ProductionPicture[]): void {
      if (store.getState().header.client.id !== clientId) return;
      answers.client.cancel();
      answers.brand.cancel();
      change(form => withBrand(form, brand, brandPics));
    },

    chooseFactory: chooseFactoryOf,
    /** Takes over what was edited apart from the form. Prices that are on their way there wouldn't arrive here. */
    confirmSendOuts(processId: number, edited: readonly OutsourcingRow[]): void {
      change(form => withConfirmedSendOuts(form, processId, edited));
      const process = store.getState().processes.find(({ id }) => id === processId);
      for (const { key, company, isPriceAwaited } of process?.processConfig.Outsourcin ?? []) {
        if (isPriceAwaited) void chooseFactoryOf(processId, key, company);
      }
    },

    /** False if another row has the colour already. An empty row always waits below one with a colour. */
    chooseColor(rowId: string, column: number, color: PickedColor): boolean {
      const form = store.getState();
      const isTaken = isColorTaken(form, rowId, column, color.colorId);
      const noColor = { colorCode: '', colorName: '', colorId: '' };
      change(current => withColor(current, rowId, column, isTaken ? noColor : color));
      if (!isTaken && color.colorId !== '' && isLastRow(form, rowId)) change(withAddedRow);
      return !isTaken;
    },

    /** For the next order. */
    reset(): void {
      for (const latest of Object.values(answers)) latest.cancel();
      store.setState(({ settings, openLookUps }) => ({ ...emptyForm(settings), openLookUps }), true);
    },

    payload(today: string): object {
      const form = store.getState();
      const {
        isEdit: isStored,
        record,
        settings: { greige },
      } = form;
      return isStored && record
        ? buildUpdatePayload(form, { stored: record, today })
        : buildInsertPayload(form, { greige, today });
    },
  };
}
