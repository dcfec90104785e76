import { recordOf, type ServerFields } from '#/data/serverValues';
import { isAccepted } from '#/network/answers';
import { isRecord } from '#/utils/isRecord';
import { formatDecimalInput, formatQuantity } from '#/utils/numberText';
import { textOf } from '#/utils/textOf';
import { getBasicInfoByYarnProduction } from './productionApi';
import { type ClothFit, type ProductionPicture, readClothFit, readPictures, texts } from './yarnProduction';

/**
 * What an order can take over once its customer, product or a factory is chosen. Nothing means that the order stays as
 * it is. An answer counts only while what it was asked for is still chosen: the caller checks that.
 */

export interface ClientInfo {
  brand_name: string;
  brand_pics: ProductionPicture[];
}

export interface ProductInfo {
  cloth_fit: ClothFit;
  /** By process id, what this customer and product had last. */
  last_process: Record<string, { factory_id: string; factory_name: string; fdml_price: string }>;
  pics: ProductionPicture[];
}

export interface FactoryPriceQuery {
  client_id: string;
  product_id: string;
  factory_id: string;
  /** The process id. */
  process_order_type: string | number;
  /** Of the send-out being edited; a new one has none. */
  process_order_id?: string;
  /** The process id once more, for orders that are stored already. */
  process?: string | number;
}

export async function lookUpClient(clientId: string): Promise<ClientInfo | undefined> {
  const data = await lookUp({ by_type: 'client', client_id: clientId || undefined });
  return data && { brand_name: textOf(data.brand_name), brand_pics: readPictures(data.brand_pics) };
}

export async function lookUpProduct(product: {
  client_id: string;
  product_id: string;
}): Promise<ProductInfo | undefined> {
  const data = await lookUp({
    by_type: 'product',
    client_id: product.client_id || undefined,
    product_id: product.product_id || undefined,
  });
  if (!data) return undefined;
  return {
    cloth_fit: readClothFit(data.cloth_fit, ['type', 'cloth_type']),
    last_process: Object.fromEntries(
      Object.entries(recordOf(data.last_process)).map(([id, last]) => [
        id,
        texts(recordOf(last), ['factory_id', 'factory_name', 'fdml_price']),
      ]),
    ),
    pics: readPictures(data.pics),
  };
}

/** The factory's unit price as a price field takes it. */
export async function lookUpFactoryPrice(query: FactoryPriceQuery): Promise<string | undefined> {
  const data = await lookUp({
    by_type: 'factory',
    ...query,
    client_id: query.client_id || undefined,
    product_id: query.product_id || undefined,
    process_order_id: query.process_order_id || '0',
  });
  // A missing price is none that the factory asks for, and empties the field.
  if (!data || Number(data.price ?? Number.NaN) === 0) return undefined;
  return formatDecimalInput(formatQuantity(data.edml_price));
}

async function lookUp(
  query: Parameters<typeof getBasicInfoByYarnProduction>[0],
): Promise<ServerFields | undefined> {
  const answer = await getBasicInfoByYarnProduction(query);
  return isAccepted(answer) && isRecord(answer.data) ? answer.data : undefined;
}
