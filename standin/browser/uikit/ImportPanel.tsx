/*
 * Opens an import panel from a button, feeds it goods and groups of sold tags, and answers its
 * price requests after a short wait. The goods come from the caller, while the groups are worked
 * out once when the module loads. What the panel adds or confirms goes back to the caller as a
 * JSON string.
 */
import { useState } from 'react';
import type { AssociationProduct } from '#/import-association/associationRecords';
import { StorageImportAssociation } from '#/import-association/StorageImportAssociation';
import { salesOrderRfidExceptionsToImportedGroups } from '#/import-association/soldTagGroups';
import { SampleButton } from './Sample';
import { soldTags } from './soldTags';

interface Props {
  goods: readonly AssociationProduct[];
  onConfirm: (products: string) => void;
}

/**
 * The groups do not change between openings. The importedCount below counts the single tags in
 * soldTags, not these groups.
 */
const received = salesOrderRfidExceptionsToImportedGroups(soldTags);
/** Milliseconds that the server takes. */
const ANSWERS = 300;

/** The panel as a stock-in opens it: of the second supplier's goods nobody has said yet whose they are. */
export function ImportPanel({ goods, onConfirm }: Props) {
  const [isOpen, setOpen] = useState(false);
  // Positions count from 0, so of the goods A, B, C just B loses its supplier. It is changed in a
  // copy, which leaves the caller's goods as they were.
  const products = goods.map((product, at) =>
    at % 2 ? { ...product, supplierId: undefined, supplierName: undefined } : product,
  );
  return (
    <>
      <SampleButton label="Import goods" onPress={() => setOpen(true)} />
      <StorageImportAssociation
        visible={isOpen}
        onClose={() => setOpen(false)}
        unlinkedCount={goods.length}
        unlinkedProducts={products}
        importedCount={soldTags.length}
        importedGroups={received}
        requireSupplierOnImport={true}
        requireSupplierForImportedAdd={true}
        useFactoryPicForAssociation={true}
        includeAssociatedProductsInEditor={true}
        showOnlyOrderProductImageForImported={true}
        purchaseUnitPrice=""
        onRequestPurchaseUnitPrice={({ productId }) => answer(priceOf(productId))}
        onRequestPurchaseUnitPriceList={({ productIds }) =>
          answer({
            requestSucceeded: true,
            prices: new Map(productIds.map(id => [id, priceOf(id) + 1] as const)),
          })
        }
        onAddImportedProducts={taken => onConfirm(JSON.stringify(taken))}
        onConfirmImport={confirmed => {
          // Confirming reports and then closes the panel; adding imported products reports through
          // the same callback but leaves it open.
          onConfirm(JSON.stringify(confirmed));
          setOpen(false);
        }}
      />
    </>
  );
}

/**
 * Adds the last digit of the id to 10, so '27' costs 17. The list request adds 1 more and says 18,
 * which shows by the price which of the two requests supplied it. The id has to read as a number,
 * or the result is NaN.
 */
const priceOf = (productId: string) => 10 + (Number(productId) % 10);

/**
 * Hands back the content it was given, unchanged, once the timer has run; the caller has already
 * worked out the price before the wait begins.
 */
async function answer<Answer>(content: Answer): Promise<Answer> {
  await new Promise(resolve => setTimeout(resolve, ANSWERS));
  return content;
}
