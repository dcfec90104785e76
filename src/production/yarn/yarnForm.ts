import { serverNumber } from '#/data/serverValues';
import { DateFormatter } from '#/utils/DateFormatter';
import { generateUniqueKey } from '#/utils/randomText';
import type { ProductInfo } from './basicInfo';
import {
  type ColorRow,
  colorRowsOf,
  emptyCell,
  hasColoredYarn,
  MERGED_ROW_ID,
  type YarnColumn,
  yarnColumnsOf,
} from './colorRows';
import { newStep, type ProcessStep, stepOfCopied, stepOfStored, withSendOuts } from './processSteps';
import { DYEING, type ProductionSettings } from './productionSettings';
import { quantityOf } from './quantities';
import { awaitsPrice, newSendOut, type SendOutQuantity } from './sendOuts';
import type { YarnOrderContents } from './yarnOrderPayload';
import type { ClothFit, ProductionPicture, YarnProduction } from './yarnProduction';

/** What the form of a yarn production order holds. */
export interface YarnForm extends YarnOrderContents {
  settings: ProductionSettings;
  isEdit: boolean;
  /** The order that is edited, or that a new one was copied from. */
  record?: YarnProduction;
  columns: readonly YarnColumn[];
  /** Each has a cell for each column. */
  rows: readonly ColorRow[];
  /** The product whose yarns and colours these are, unless they were entered by hand. */
  gridProductId: string;
  /** The product that has filled the form, be it only with what it lacks. */
  infoProductId: string;
  /** For whom its factories and prices were asked; where there was no customer yet, the one chosen next. */
  infoClientId: string;
  /** In the company's order. */
  processes: readonly ProcessStep[];
  /** The send-outs carry factories and prices of the product's last order, or of the copied one. */
  processesPrefilled: boolean;
  /** Answers that are awaited about the customer, the brand and the product. */
  openLookUps: number;
  brandPics: readonly ProductionPicture[];
  /** The customer whose brand it is. */
  brandClientId: string;
  productPics: readonly ProductionPicture[];
}

const nobody = { id: '', value: '' };
const noFactory = { factory_id: '', factory_name: '', fdml_price: '' };

export function emptyForm(settings: ProductionSettings, isEdit = false): YarnForm {
  const form: YarnForm = {
    settings,
    isEdit,
    header: { client: nobody, brand: '', product: nobody },
    tags: { Urgent: false, Stocking: false },
    ...emptyGrid(settings),
    gridProductId: '',
    infoProductId: '',
    infoClientId: '',
    processes: [],
    processesPrefilled: false,
    openLookUps: 0,
    brandPics: [],
    brandClientId: '',
    productPics: [],
  };
  return { ...form, processes: newSteps(form) };
}

/** Customer, product and colour grid stay as they are stored. */
export function isProductReadonly({ isEdit, record }: YarnForm): boolean {
  return isEdit && record?.product_readonly === true;
}

/** Part of the order still belongs to a former choice. */
export function isLookingUp({ openLookUps, processes }: YarnForm): boolean {
  return openLookUps > 0 || processes.some(({ processConfig }) => awaitsPrice(processConfig.Outsourcin));
}

/** Why the order can't be stored. */
export function saveIssue({ header, rows }: YarnForm): string | undefined {
  if (header.client.id === '') return '客户：不能为空';
  if (header.product.id === '') return '产品号：不能为空';
  return rows.length === 0 ? '请至少添加一行数据' : undefined;
}

/** What would be lost by leaving. */
export function hasUnsavedChanges(form: YarnForm): boolean {
  const { client, product, brand } = form.header;
  return (
    client.id !== '' ||
    product.id !== '' ||
    brand.trim() !== '' ||
    form.tags.Urgent ||
    form.tags.Stocking ||
    hasGridContents(form) ||
    form.processes.some(({ processConfig }) =>
      processConfig.Outsourcin.some(({ company }) => `${company.id}${company.value}`.trim() !== ''),
    )
  );
}

/**
 * The company's settings arrive after the form, and may be renewed. What the order or the user says of a process stays;
 * only processes that weren't known before are added.
 */
export function withSettings(form: YarnForm, settings: ProductionSettings): YarnForm {
  const { processes } = settings;
  if (processes.length === 0)
    return { ...form, settings: { ...settings, processes: form.settings.processes } };
  const isFirst = form.settings.processes.length === 0;
  const mayGrow = isFirst && !hasGridContents(form) && form.rows.length !== settings.emptyRows;
  const next = {
    ...form,
    settings,
    ...(mayGrow && { rows: emptyRows(settings.emptyRows, form.columns.length) }),
  };
  const added = newSteps(next);
  return {
    ...next,
    processes: added.map(step => {
      const known = form.processes.find(({ id }) => id === step.id);
      return known ? { ...known, name: step.name, factoryClassId: step.factoryClassId } : step;
    }),
  };
}

/** Loaded for editing, or as the source of a copy. */
export function withRecord(form: YarnForm, record: YarnProduction): YarnForm {
  const { isEdit } = form;
  const quantities = record.quantity_fit.map(({ quantity }) => quantity);
  const quantityOfRow = (at: number) => (isEdit ? String(quantityOf(quantities[at])) : '');
  const next: YarnForm = {
    ...form,
    record,
    header: {
      client: { id: record.client_id, value: record.client_name },
      brand: record.brand_name,
      product: { id: record.product_id, value: record.product_no },
    },
    tags: { Urgent: record.is_urgent, Stocking: record.production_type === '1' },
    ...(record.cloth_fit.length > 0 && {
      ...gridOf(record.cloth_fit, form.settings, quantityOfRow),
      gridProductId: record.product_id,
    }),
    infoProductId: record.product_id,
    infoClientId: record.client_id,
    processesPrefilled: !isEdit,
    brandPics: record.brand_pics,
    brandClientId: record.client_id,
    productPics: isEdit ? record.product_pics.slice(0, 1) : record.product_pics,
  };
  return { ...next, processes: newSteps(next) };
}

export function withBrand(form: YarnForm, brand: string, brandPics: readonly ProductionPicture[]): YarnForm {
  const brandClientId = form.header.client.id || form.brandClientId;
  return { ...form, header: { ...form.header, brand }, brandPics, brandClientId };
}

/** Factories and prices are still those of another customer. While a name is typed, there is none. */
export function isPricedForAnother({ infoClientId }: YarnForm, clientId: string): boolean {
  return clientId !== '' && infoClientId !== '' && clientId !== infoClientId;
}

/** The product's yarns and colours, and who worked on it last. */
export function withProductInfo(form: YarnForm, info: ProductInfo, clientId: string): YarnForm {
  const { cloth_fit, pics } = info;
  const grid = cloth_fit.length > 0 ? gridOf(cloth_fit, form.settings) : emptyGrid(form.settings);
  const isColored = hasColoredYarn(grid.columns);
  const processes = form.processes.map(step => {
    const isActive = step.isActive && !(step.id === DYEING && isColored);
    return withSendOuts({ ...step, isActive }, sendOuts =>
      sendOuts.map(sendOut => ({ ...sendOut, outingData: noQuantities(grid) })),
    );
  });
  const next: YarnForm = {
    ...form,
    ...grid,
    gridProductId: cloth_fit.length > 0 ? form.header.product.id : '',
    infoProductId: form.header.product.id,
    processes,
    productPics: pics.slice(0, 1),
  };
  return withLastFactories(next, info, clientId);
}

/** Who worked on the product last for this customer; nobody who did for another. */
export function withLastFactories(form: YarnForm, { last_process }: ProductInfo, clientId: string): YarnForm {
  const otherwise = isPricedForAnother(form, clientId) ? noFactory : undefined;
  const processes = form.processes.map(step => {
    const last = last_process[step.id] ?? otherwise;
    if (!last) return step;
    const company = { id: last.factory_id, value: last.factory_name };
    const price = serverNumber(last.fdml_price) === 0 ? '' : last.fdml_price;
    return withSendOuts(step, sendOuts =>
      sendOuts.map(sendOut => ({ ...sendOut, company, price, isPriceAwaited: false })),
    );
  });
  return { ...form, processes, processesPrefilled: true, infoClientId: clientId || form.infoClientId };
}

/** Yarns and colours of the product that was chosen before don't stay; what was entered by hand does. */
export function withoutProductInfo(form: YarnForm): YarnForm {
  const { gridProductId, header } = form;
  const isAnothers = header.product.id !== '' && gridProductId !== '' && gridProductId !== header.product.id;
  if (!isAnothers) return form;
  const nothing = { cloth_fit: [], last_process: {}, pics: [] };
  return { ...withProductInfo(form, nothing, form.infoClientId), infoProductId: '' };
}

/**
 * After the order has become one of coloured yarn, or none: that needs no dyeing, and is sent out colour by colour.
 * Factories and prices that came by themselves stay; what was entered for the other kind of goods doesn't.
 */
export function syncProcessesWithYarnType(form: YarnForm): YarnForm {
  const isColored = hasColoredYarn(form.columns);
  const withDyeing = (step: ProcessStep) => (step.id === DYEING ? { ...step, isActive: !isColored } : step);
  if (form.processesPrefilled) {
    const processes = form.processes.map(step =>
      withSendOuts(withDyeing(step), sendOuts =>
        sendOuts.slice(0, 1).map(({ key, company, price, isPriceAwaited }) => ({
          ...newSendOut(todayOf(form), noQuantities(form)),
          // An answer that is on its way finds its send-out by the key.
          key,
          company,
          price,
          isPriceAwaited,
        })),
      ),
    );
    return { ...form, processes, processesPrefilled: false };
  }
  if (form.isEdit) return { ...form, processes: form.processes.map(withDyeing) };
  const next = { ...form, record: undefined };
  return { ...next, processes: newSteps(next) };
}

export function todayOf({ settings }: Pick<YarnForm, 'settings'>): string {
  return DateFormatter.now(settings.dateFormat);
}

export function emptyRow(columnCount: number): ColorRow {
  return {
    id: generateUniqueKey(),
    products: Array.from({ length: columnCount }, emptyCell),
    quantity: '',
    remark: '',
  };
}

export function emptyColumn(): YarnColumn {
  return { key: generateUniqueKey(), id: '', name: '', type: '' };
}

/** One entry for each row that is sent out by itself. */
function noQuantities({ columns, rows }: Pick<YarnForm, 'columns' | 'rows'>): SendOutQuantity[] {
  const keys = hasColoredYarn(columns) ? rows.map(({ id }) => id) : [MERGED_ROW_ID];
  return keys.map(key => ({ key, quantity: '' }));
}

function newSteps(form: YarnForm): ProcessStep[] {
  const { record, isEdit, settings } = form;
  const context = {
    isColored: hasColoredYarn(form.columns),
    today: todayOf(form),
    noQuantities: noQuantities(form),
  };
  return settings.processes.map(process => {
    if (!record) return newStep(process, context);
    const entry = record.yarn_production_process[process.id];
    return (isEdit ? stepOfStored : stepOfCopied)(process, entry, context);
  });
}

function emptyGrid({ emptyRows: count }: ProductionSettings): { columns: YarnColumn[]; rows: ColorRow[] } {
  return { columns: [emptyColumn()], rows: emptyRows(count, 1) };
}

function emptyRows(count: number, columnCount: number): ColorRow[] {
  return Array.from({ length: count }, () => emptyRow(columnCount));
}

/** Yarns without colours get empty rows. */
function gridOf(
  clothFit: ClothFit,
  { emptyRows: count }: ProductionSettings,
  quantityOfRow?: (at: number) => string,
) {
  const colorCount = Math.max(0, ...clothFit.map(({ detail }) => detail.length));
  return {
    columns: yarnColumnsOf(clothFit),
    rows: colorRowsOf(clothFit, quantityOfRow, colorCount || count),
  };
}

function hasGridContents({ columns, rows }: YarnForm): boolean {
  return (
    columns.some(({ name }) => name.trim() !== '') ||
    rows.some(
      ({ products, quantity }) =>
        quantityOf(quantity) > 0 ||
        products.some(
          ({ colorCode, colorName, colorId }) => `${colorCode}${colorName}${colorId}`.trim() !== '',
        ),
    )
  );
}
