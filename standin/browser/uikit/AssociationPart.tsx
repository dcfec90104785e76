/*
 * Puts the import association screens before a tester: tags that were sold already, and goods
 * whose rows are edited in a popup, in a list with prices or one by one. The outer part owns only
 * the number of cartons and the last confirmed result; the goods are worked out from that number
 * and handed down. The editors turn them into rows at different moments, on every render, on
 * opening or once at mounting, so a carton that arrives later doesn't reach them all alike. The
 * sold tags keep their own state and take no part in this.
 */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { AssociationEditPopup } from '#/import-association/AssociationEditPopup';
import { AssociationList } from '#/import-association/AssociationList';
import { AssociationPopup } from '#/import-association/AssociationPopup';
import type { AssociationRow } from '#/import-association/AssociationRow';
import type { AssociationProduct } from '#/import-association/associationRecords';
import { StorageImportAssociation } from '#/import-association/StorageImportAssociation';
import {
  salesOrderRfidExceptionsForImportedProducts,
  salesOrderRfidExceptionsToImportedGroups,
} from '#/import-association/soldTagGroups';
import { storageProductToAssociationRow } from '#/import-association/storageProductToAssociationRow';
import { useAssociationEditing } from '#/import-association/useAssociationEditing';
import { OrderPopup } from '#/order/form/OrderPopup';
import { Text } from '#/ui/Text';
import { foreignGoods } from './foreignGoods';
import { ImportPanel } from './ImportPanel';
import { SampleButton } from './Sample';
import { soldTags } from './soldTags';

const supplier = { id: '100002', comp_name: 'Maglificio Ombrone e Figli', currency_id: '' };
/** Time enough to open what the carton then finds open. */
const CARTON_ARRIVES = 4000;

/** The panel with tags that were sold already, and the editors of goods that suppliers name otherwise. */
export function AssociationPart() {
  // The goods are derived from this count and not stored, so a new count is enough to change them.
  // The timer adds to the count known when it fires: two presses within four seconds lead from 2
  // to 4, not to 3 twice.
  const [cartons, setCartons] = useState(2);
  const [told, setTold] = useState('');
  const goods = foreignGoods(cartons);
  return (
    <View>
      <SoldTags />
      <SampleButton
        label="Another carton in 4 seconds"
        onPress={() => setTimeout(() => setCartons(known => known + 1), CARTON_ARRIVES)}
      />
      <ImportPanel goods={goods} onConfirm={setTold} />
      <AllGoods goods={goods} onConfirm={setTold} />
      <SampleButton label="300 products" onPress={() => setCartons(298)} />
      <GoodsWithPrices goods={goods} />
      <OneByOne goods={goods} onConfirm={setTold} />
      <Text testID="told">{told}</Text>
    </View>
  );
}

interface GoodsProps {
  goods: ReturnType<typeof foreignGoods>;
  onConfirm: (rows: string) => void;
}

function AllGoods({ goods, onConfirm }: GoodsProps) {
  const [isOpen, setOpen] = useState(false);
  // Worked out afresh on each render, even while the popup is closed, so the rows handed over
  // match the current goods.
  const rows = goods.map((product, at) => storageProductToAssociationRow(product, at, true));
  return (
    <>
      <SampleButton label="Link all goods" onPress={() => setOpen(true)} />
      <OrderPopup visible={isOpen} onClose={() => setOpen(false)} popupStyle={{ height: 650 }}>
        <AssociationPopup
          params={{ supplier }}
          initialRows={rows}
          onClose={() => setOpen(false)}
          onConfirm={confirmed => {
            onConfirm(JSON.stringify(confirmed.map(({ local }) => local)));
            setOpen(false);
          }}
        />
      </OrderPopup>
    </>
  );
}

/** As scanning shows them. */
function GoodsWithPrices({ goods }: Pick<GoodsProps, 'goods'>) {
  const [isOpen, setOpen] = useState(false);
  // Filled on each press of the button: a carton that arrives while the list is open changes
  // nothing here until the next press.
  const [rows, setRows] = useState<readonly AssociationRow[]>([]);
  return (
    <>
      <SampleButton
        label="Goods with prices"
        onPress={() => {
          setRows(goods.map(rowWithPrices));
          setOpen(true);
        }}
      />
      <OrderPopup visible={isOpen} onClose={() => setOpen(false)} popupStyle={{ height: 650 }}>
        <AssociationList
          rows={rows}
          shownKeys={rows.map(({ upstream }) => upstream.key)}
          change={setRows}
          supplier={supplier}
          productFactoryEnabled={false}
          factoryClassId={1}
          prices={{ currencyId: '2', priceLength: 2 }}
          permissions={allPrices}
        />
      </OrderPopup>
    </>
  );
}

const allPrices = { showPurchasePrice: true, showSalePrices: true, userClientTypeIds: ['1', '2'] };

/**
 * Gives a row prices that differ by product and by kind, so that a swapped value can be seen. For
 * the third product, at = 2, the purchase price is 12 in the product and 12.50 in its field,
 * wholesale is 24.50 and retail 36.50. The .50 is appended as text after the multiplication.
 */
function rowWithPrices(product: AssociationProduct, at: number): AssociationRow {
  const row = storageProductToAssociationRow({ ...product, purchaseUnitPrice: 10 + at }, at, true);
  const prices = [
    { key: 'purchase', label: 'Purchase', kind: 'purchase' },
    { key: 'wholesale', label: 'Wholesale', kind: 'sale', clientType: '1' },
    { key: 'retail', label: 'Retail', kind: 'sale', clientType: '2' },
  ] as const;
  const priceFields = prices.map((field, type) => ({ ...field, value: `${(10 + at) * (1 + type)}.50` }));
  return { ...row, local: { ...row.local, priceFields } };
}

function OneByOne({ goods, onConfirm }: GoodsProps) {
  // The initializer runs at mounting only. Later cartons don't reach these rows, so they don't
  // overwrite the edits made here either.
  const [rows, setRows] = useState(() =>
    goods.map((product, at) => storageProductToAssociationRow(product, at)),
  );
  // Undefined closes the popup. Previous and next leave undefined alone, and previous also stays
  // at 0, since 0 is falsy.
  const [index, setIndex] = useState<number>();
  // Holds the newest rows between renders. Two changes in quick succession would otherwise both
  // start from the same rendered rows, and the second would drop the first.
  const latest = useRef(rows);
  const { actions, popups } = useAssociationEditing({
    change(update) {
      latest.current = [...update(latest.current)];
      setRows(latest.current);
    },
    supplier,
    productFactoryEnabled: false,
    spreadsChoices: false,
  });
  return (
    <>
      <SampleButton label="Link one by one" onPress={() => setIndex(0)} />
      <AssociationEditPopup
        {...actions}
        row={index === undefined ? null : rows[index]}
        showPrev={index !== undefined && index > 0}
        showNext={index !== undefined && index < rows.length - 1}
        permissions={{ showPurchasePrice: true, showSalePrices: false, userClientTypeIds: [] }}
        supplierId={supplier.id}
        productFactoryEnabled={false}
        onClose={() => setIndex(undefined)}
        onPrev={() => setIndex(current => current && current - 1)}
        onNext={() => setIndex(current => (current === undefined ? current : current + 1))}
        onConfirm={() => {
          onConfirm(JSON.stringify(rows.map(({ local }) => local)));
          setIndex(undefined);
        }}
      />
      {popups}
    </>
  );
}

/** Each plus takes a second. */
function SoldTags() {
  const [isOpen, setOpen] = useState(false);
  const [tags, setTags] = useState(soldTags);
  // The groups are derived from the tags, so the two states must change together, as they do after
  // an addition.
  const [groups, setGroups] = useState(() => salesOrderRfidExceptionsToImportedGroups(soldTags));
  return (
    <>
      <SampleButton label="Sold tags" onPress={() => setOpen(true)} />
      <StorageImportAssociation
        visible={isOpen}
        onClose={() => setOpen(false)}
        unlinkedCount={0}
        importedCount={tags.length}
        importedGroups={groups}
        importedLabel="已售"
        showFooter={false}
        onAddImportedProducts={async products => {
          await new Promise(resolve => setTimeout(resolve, 1000));
          const taken = new Set(salesOrderRfidExceptionsForImportedProducts(tags, products));
          const left = tags.filter(tag => !taken.has(tag));
          setTags(left);
          // Uses left rather than tags, which still holds the old list within this call.
          setGroups(salesOrderRfidExceptionsToImportedGroups(left));
        }}
      />
    </>
  );
}
