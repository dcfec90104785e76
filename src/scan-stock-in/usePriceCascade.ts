/*
 * Spreads one typed price over the other price fields of its row by the client type rules. The
 * rules are fetched after mounting and kept in state; the returned function hands the caller's
 * `change` an update that recalculates the matching row.
 */
import { useEffect, useState } from 'react';
import type { AssociationRow } from '#/import-association/AssociationRow';
import { type FactoryClassId, getInstockModeConfig } from '#/instock-lookups/instockModes';
import { useAppStore } from '#/store/useAppStore';
import {
  applyClientTypePriceRule,
  type ClientTypePriceRule,
  fetchClientTypePriceRules,
  resolvePurchaseClientTypeForCascade,
} from './clientTypePriceCascade';

type Rows = readonly AssociationRow[];

interface Options {
  /** Changes the latest rows. */
  change: (update: (latest: Rows) => Rows) => void;
  factoryClassId?: FactoryClassId;
  priceLength?: number;
}

/** For a price that was typed: writes it and all prices that follow from it into its row. */
export function usePriceCascade({ change, factoryClassId, priceLength }: Options) {
  const configuration = useAppStore(state => state.fixConfiguration);
  const mode = getInstockModeConfig(factoryClassId, configuration);
  const [known, setKnown] = useState<readonly ClientTypePriceRule[]>([]);
  // Runs once per mount. The flag keeps a late answer from setting state after unmounting; a
  // failed fetch is logged and leaves the rules empty.
  useEffect(() => {
    let isWanted = true;
    fetchClientTypePriceRules().then(
      rules => isWanted && setKnown(rules),
      error => console.error('[ProductAssociation] fetch client type price rules failed:', error),
    );
    return () => {
      isWanted = false;
    };
  }, []);

  // Accessories have one price alone.
  const rules = mode.associationProductAutocomplete.dataSource === 'accessory' ? [] : known;
  // The update works on the rows that `change` passes in, not on rows from the last render, so two
  // quick edits build on each other.
  return (rowKey: string, changedKey: string, value: string) =>
    change(latest =>
      latest.map(row => {
        // Other rows keep their identity; only the changed row gets new objects down to its price
        // fields.
        if (row.upstream.key !== rowKey) return row;
        const { priceFields } = row.local;
        const prices = applyClientTypePriceRule({
          priceFields,
          changedKey,
          value,
          rules,
          purchaseClientType: resolvePurchaseClientTypeForCascade(priceFields),
          priceLength,
        });
        return { ...row, local: { ...row.local, priceFields: prices } };
      }),
    );
}
