import type { AssociationProduct } from '#/import-association/associationRecords';

const suppliers = [
  { supplierId: '100002', supplierName: 'Maglificio Ombrone e Figli', letter: 'OM' },
  { supplierId: '100003', supplierName: '温州新华服饰有限公司', letter: 'XH' },
];
const colors = ['Rosso fuoco', 'Nero', 'Navy blue, washed out twice'];
const sizes = ['S', 'M', 'L', 'XL', 'XXL'];
/** The first differ in their colours and sizes; the others have ten SKUs each. */
const VARIED = 6;

/** What the tags of some cartons hold, by turns of two suppliers, under the suppliers' own names. */
export function foreignGoods(cartons: number): AssociationProduct[] {
  return Array.from({ length: cartons + 2 }, (_, at): AssociationProduct => {
    const { letter = '', ...supplier } = suppliers[at % 2] ?? {};
    return {
      ...supplier,
      productNo: `${letter}-${4711 + at}`,
      quantity: 12,
      colors: colors.slice(0, at < VARIED ? 1 + ((at + 1) % 3) : 2).map((colorName, color) => ({
        colorName,
        quantity: 4,
        imageUrl: `p1_${1 + at + color}_shirt.svg`,
        factoryPic: `p1_${1 + at + color}_shirt.svg`,
        sizes: sizes.slice(0, at < VARIED ? 1 + ((at + 1) % 4) : 5).map((sizeName, size) => ({
          sizeName,
          quantity: 1,
          epcList: [`${letter}${at}-${color}-${size}`],
        })),
      })),
    };
  });
}
