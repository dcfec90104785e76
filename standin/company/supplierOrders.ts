import { type SupplierNumbers, supplierNumbers } from './tags';

export type GoodsKind = 'product' | 'accessory' | 'cloth';

/** Which suppliers sell them. */
export const factoryClassOf: Record<GoodsKind, number> = { product: 1, cloth: 2, accessory: 3 };

/** A line in the supplier's own numbers; 0 where accessories and cloth come in no colour or size. */
export interface SupplierLine extends SupplierNumbers {
  quantity: number;
  price: number;
  /** Pieces in a carton, where the supplier sells by the carton. */
  capability?: number;
}

/** A sale order in the system of a supplier, who prints its code on the paper that comes with the goods. */
export interface SupplierOrder {
  id: string;
  title: string;
  kind: GoodsKind;
  /** The supplier's system. */
  systemId: string;
  /** Nobody has said yet which supplier runs it. */
  isUnbound?: boolean;
  /** Goods are counted there in a way that can't be taken over. */
  differs?: boolean;
  lines: SupplierLine[];
}

/** Nobody has linked these yet. */
const UNKNOWN_PRODUCT = 700_900;
const UNKNOWN_COLOR = 1900;
const UNKNOWN_SIZE = 80;
const ACCESSORY = 800_000;
const CLOTH = 900_000;

/** The supplier's accessories and cloths that are linked from the start, with the company's own. */
export const linkedMaterials = {
  accessory: { [ACCESSORY + 1]: '1', [ACCESSORY + 2]: '2' },
  cloth: { [CLOTH + 1]: '1', [CLOTH + 2]: '2' },
} as const;

/** The server fails to create this one. */
export const REFUSED_PRODUCT = UNKNOWN_PRODUCT + 60;

const known = (product: number, color: number, size: number, quantity: number) => ({
  ...supplierNumbers(product, color, size),
  quantity,
  price: 8 + product,
});
const unknown = (product: number, color: number, size: number, quantity: number) => ({
  product: UNKNOWN_PRODUCT + product,
  color: UNKNOWN_COLOR + color,
  size: UNKNOWN_SIZE + size,
  quantity,
  price: 5.5 + product,
});
const material = (product: number, color: number, quantity: number, price: number) => ({
  product,
  color: color && supplierNumbers(0, color, 0).color,
  size: 0,
  quantity,
  price,
});

export const supplierOrders: SupplierOrder[] = [
  {
    id: '9001',
    title: 'Products, all linked',
    kind: 'product',
    systemId: '501',
    lines: [known(1, 1, 2, 10), known(1, 1, 3, 12), known(1, 3, 2, 6), known(2, 2, 3, 20), known(3, 9, 4, 8)],
  },
  {
    id: '9002',
    title: 'Products, partly linked',
    kind: 'product',
    systemId: '501',
    lines: [
      known(4, 1, 2, 10),
      known(4, 3, 3, 5),
      unknown(1, 1, 1, 7),
      unknown(1, 2, 1, 9),
      { ...unknown(2, 1, 2, 4), size: supplierNumbers(0, 0, 3).size },
    ],
  },
  {
    id: '9003',
    title: 'Products, none linked',
    kind: 'product',
    systemId: '502',
    lines: [11, 12, 13].flatMap(product =>
      [1, 2].flatMap(color => [1, 2, 3].map(size => unknown(product, color, size, product * size))),
    ),
  },
  {
    id: '9004',
    title: 'Products, supplier unknown',
    kind: 'product',
    systemId: '509',
    isUnbound: true,
    lines: [known(5, 1, 2, 30), unknown(21, 3, 1, 12), unknown(22, 3, 1, 8)],
  },
  {
    id: '9005',
    title: 'Products by the carton',
    kind: 'product',
    systemId: '501',
    lines: [
      { ...known(6, 1, 0, 3), size: 0, capability: 12 },
      { ...known(7, 3, 0, 2), size: 0, capability: 24 },
    ],
  },
  {
    id: '9006',
    title: 'Set up differently, products missing',
    kind: 'product',
    systemId: '501',
    differs: true,
    lines: [51, 52, 53, 54, 55, 60].map(product => unknown(product, 1, 1, 10)),
  },
  {
    id: '9007',
    title: 'Set up differently, products there',
    kind: 'product',
    systemId: '501',
    differs: true,
    lines: [known(8, 1, 2, 10), known(9, 1, 2, 10)],
  },
  {
    id: '9008',
    title: 'Set up differently, supplier unknown',
    kind: 'product',
    systemId: '509',
    isUnbound: true,
    differs: true,
    lines: [56, 57].map(product => unknown(product, 1, 1, 10)),
  },
  {
    id: '9009',
    title: '100 products, 4,800 lines',
    kind: 'product',
    systemId: '503',
    lines: Array.from({ length: 4800 }, (_, at) =>
      unknown(101 + Math.floor(at / 48), 11 + (Math.floor(at / 6) % 8), 11 + (at % 6), 1 + (at % 5)),
    ),
  },
  {
    id: '9101',
    title: 'Accessories, all linked',
    kind: 'accessory',
    systemId: '504',
    lines: [material(ACCESSORY + 1, 1, 500, 0.11), material(ACCESSORY + 2, 5, 1200, 0.23)],
  },
  {
    id: '9102',
    title: 'Accessories, partly linked',
    kind: 'accessory',
    systemId: '504',
    lines: [
      material(ACCESSORY + 1, 1, 300, 0.11),
      { ...material(ACCESSORY + 11, 0, 800, 0.05), color: UNKNOWN_COLOR + 1 },
      { ...material(ACCESSORY + 11, 0, 900, 0.05), color: UNKNOWN_COLOR + 2 },
    ],
  },
  {
    id: '9201',
    title: 'Cloth, partly linked',
    kind: 'cloth',
    systemId: '505',
    lines: [material(CLOTH + 1, 2, 120, 3.4), material(CLOTH + 11, 3, 80, 4.1)],
  },
];

/** What the printed code says: an address with a token or, for cloth, a record. */
export function codeOfOrder({ id, kind, systemId }: SupplierOrder): string {
  return kind === 'cloth'
    ? JSON.stringify({ id, sys_id: systemId })
    : `https://orders.example/s?a=${systemId}&tk=SO${id}`;
}
