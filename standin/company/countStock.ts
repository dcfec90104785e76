/** What a company counts apart: pieces of each colour and size unless told otherwise. */
export interface StockFormat {
  inCartons?: boolean;
  withoutColors?: boolean;
  withoutSizes?: boolean;
}

/** The same goods counted anew: a rest that fills no carton is one opened carton. */
export function recountSql({ inCartons, withoutColors, withoutSizes }: StockFormat): string {
  const carton = inCartons ? '(SELECT p.capability FROM product p WHERE p.id = s.product_id)' : '1';
  // Goods that were counted together before get the first colour or size of their product.
  const first = (id: string) =>
    `COALESCE(NULLIF(${id}, 0), (SELECT MIN(b.${id}) FROM product_${id.replace('_id', '')} b WHERE b.product_id = s.product_id), 0)`;
  return `
    CREATE TEMP TABLE counted AS
      SELECT product_id, warehouse_id, ${withoutColors ? 0 : first('color_id')} AS color_id,
        ${withoutSizes ? 0 : first('size_id')} AS size_id, SUM(quantity * capability) AS pieces, ${carton} AS carton
      FROM storage s GROUP BY 1, 2, 3, 4;
    DELETE FROM storage;
    INSERT INTO storage (product_id, warehouse_id, color_id, size_id, quantity, capability, dozen, mantissa)
      SELECT product_id, warehouse_id, color_id, size_id, pieces / carton, carton, 1, 1 FROM counted
      UNION ALL
      SELECT product_id, warehouse_id, color_id, size_id, CASE WHEN pieces < 0 THEN -1 ELSE 1 END, ABS(pieces % carton), 1, 2
      FROM counted WHERE pieces % carton <> 0;
    DROP TABLE counted;
    UPDATE sale_storage SET quantity = (
      SELECT COALESCE(SUM(s.quantity), 0) FROM storage s JOIN warehouse w ON w.id = s.warehouse_id AND w.to_hide = 1
      WHERE s.product_id = sale_storage.product_id)`;
}
