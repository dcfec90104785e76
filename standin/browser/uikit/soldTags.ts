import type { SoldEpcException } from '#/order/draft/rfidExceptions';

/** Tags that two other orders hold. */
export const soldTags: SoldEpcException[] = Array.from({ length: 60 }, (_, at) => ({
  epc: `E${at}`,
  productId: String(1 + Math.floor(at / 12)),
  productNo: at < 24 ? `A-${101 + Math.floor(at / 12)}` : `Winter jacket with hood ${Math.floor(at / 12)}`,
  colorId: String(Math.floor(at / 6) % 2),
  colorName: Math.floor(at / 6) % 2 ? 'Navy blue, washed out' : 'Red',
  sizeId: String(at % 4),
  sizeName: ['S', 'M', 'L', 'XL'][at % 4],
  imageUrl: `p1_${1 + Math.floor(at / 6)}_shirt.svg`,
  saleOrderId: String(Math.floor(at / 24)),
  saleOrderNo: `SO2026-00${41 + Math.floor(at / 24)}`,
  operatorName: 'Li Wei',
  createdAt: '',
  salePrice: 10,
  isPromotion: false,
}));
