/*
 * Puts the whole database together from the fixed lists, the customers, the products and the tag
 * relations. The parts are spread into one object, so a table named in two of them would come from
 * the later one. The gallery is completed last, because the further pictures are derived from
 * brands, cloths and accessories and numbered after those of the products.
 */
import type { TableName, TableRow } from '../database/schema';
import { createCompanies } from './companies';
import { lists } from './lists';
import { colors } from './names';
import { createProducts } from './products';
import { createTagRelations } from './tags';

export interface CompanySize {
  customers: number;
  products: number;
}

export const SMALL_COMPANY: CompanySize = { customers: 320, products: 420 };
export const LARGE_COMPANY: CompanySize = { customers: 5000, products: 20_000 };

export type Tables = { [Table in TableName]: TableRow<Table>[] };

/** The whole business database of a wholesaler, the same at every start. */
export function createSampleCompany({ customers, products }: CompanySize = SMALL_COMPANY): Tables {
  const tables = {
    ...lists,
    ...createCompanies(customers),
    ...createProducts(products),
    epc_relation: createTagRelations(),
  };
  return { ...tables, gallery: [...tables.gallery, ...createFurtherPictures(tables)] };
}

/** One picture of each brand, cloth and accessory. */
function createFurtherPictures({
  gallery,
  client_brand_name,
  cloth,
  accessory,
}: Pick<Tables, 'gallery' | 'client_brand_name' | 'cloth' | 'accessory'>): TableRow<'gallery'>[] {
  // The colour follows from the id and stays within the list: with 25 colours, brand 27 gets
  // colour 3.
  const file = (id: unknown, shape: string) => `p${id}_${(Number(id) % colors.length) + 1}_${shape}.svg`;
  const pictures: TableRow<'gallery'>[] = [
    ...client_brand_name.map(({ id, client_id }) => ({
      relation_type: 102,
      relation_id: client_id,
      target_id: id,
      file_url: file(id, 'label'),
    })),
    ...cloth.map(({ id }) => ({ relation_type: 5, relation_id: id, file_url: file(id, 'cloth') })),
    ...accessory.map(({ id }) => ({ relation_type: 6, relation_id: id, file_url: file(id, 'button') })),
  ];
  // The picture is spread last, so that a brand's own target_id replaces the 0.
  return pictures.map((picture, at) => ({
    id: gallery.length + at + 1,
    target_id: 0,
    cover: 1,
    ...picture,
  }));
}
