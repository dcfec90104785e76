import { sumOfQuantities } from '../../yarn/quantities';
import {
  type ClothFit,
  type FittedQuantity,
  type RetrieveRecord,
  retrievedQuantity,
} from '../../yarn/yarnProduction';

/** One colour row of the read-only table, with the quantities as the server writes them. */
export interface ReadonlyRow {
  index: number;
  /** Of each yarn. */
  perCloth: { colorCode: string; colorName: string }[];
  quantity: string;
  /** Of each retrieve. */
  retrieveQuantities: string[];
}

/** As many rows as the first yarn has colours. */
export function readonlyRowsOf(
  clothFit: ClothFit,
  quantityFit: readonly FittedQuantity[],
  retrieveData: readonly RetrieveRecord[],
): ReadonlyRow[] {
  return (clothFit[0]?.detail ?? []).map((_, at) => ({
    index: at + 1,
    perCloth: clothFit.map(({ detail }) => ({
      colorCode: detail[at]?.color_no ?? '',
      colorName: detail[at]?.color_name ?? '',
    })),
    quantity: quantityFit[at]?.quantity ?? '',
    retrieveQuantities: retrieveData.map(({ quantity_fit }) => retrievedQuantity(quantity_fit[at])),
  }));
}

export function totalOf(quantities: readonly string[]): string {
  return String(sumOfQuantities(quantities));
}
