import type { Action } from './businessServer';

const orderTypes = ['Wholesale', 'Market', 'Online'];

export const salesOrderActions: Record<string, Action> = {
  '/Ajax/getProductQualityToApp': () => ({
    list: orderTypes.map((product_quality_name, at) => ({ id: String(at + 1), product_quality_name })),
  }),
};
