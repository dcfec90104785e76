import { useState } from 'react';
import { View } from 'react-native';
import { StorageImportAssociation } from '#/import-association/StorageImportAssociation';
import {
  salesOrderRfidExceptionsForImportedProducts,
  salesOrderRfidExceptionsToImportedGroups,
} from '#/import-association/soldTagGroups';
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { SampleButton } from './Sample';

const soldTags: SoldEpcException[] = Array.from({ length: 60 }, (_, at) => ({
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

/** The panel with tags that were sold already; each plus takes a second. */
export function AssociationPart() {
  const [isOpen, setOpen] = useState(false);
  const [tags, setTags] = useState(soldTags);
  const [groups, setGroups] = useState(() => salesOrderRfidExceptionsToImportedGroups(soldTags));
  return (
    <View>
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
          setGroups(salesOrderRfidExceptionsToImportedGroups(left));
        }}
      />
    </View>
  );
}
