/*
 * Lists the goods that aren't linked yet, with a supplier and a price to fill in, and a footer to
 * link or import them all. Every change goes through `goods.edit` as a function of the latest
 * edits, and handlers read `goods.latestProducts()` instead of the products they were drawn with.
 * A press in the footer first waits until the focused field has been left, so that text still
 * being typed counts. With the batch switch on, choosing one supplier can reach other products too
 * and may fetch their prices.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { resolveOrderPriceDecimalPlaces } from '#/order/lines/productConfig';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { Button } from '#/ui/Button';
import { useTranslate } from '#/ui/language/useTranslate';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { Switch } from '#/ui/Switch';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { latestOnly } from '#/utils/latestOnly';
import { useSameFunction } from '#/utils/useSameFunction';
import { associationProductKey } from './associationKeys';
import type { AssociationProduct } from './associationRecords';
import { resolveAssociationPricePermissions } from './associationRules';
import { confirmedProducts } from './confirmedProducts';
import { GoodsList } from './GoodsList';
import {
  fetchBatchPurchasePrices,
  isSupplierSettled,
  lacksSupplier,
  type SupplierOption,
  shownPurchasePrice,
  shownSupplier,
  supplierTargets,
  withChosenSupplier,
  withTypedPurchasePrice,
  withTypedSupplier,
} from './importSuppliers';
import { leaveFields } from './leaveFields';
import type { StorageImportAssociationProps } from './StorageImportAssociation';
import { UnlinkedRow } from './UnlinkedRow';
import type { UnlinkedGoods } from './useUnlinkedGoods';

interface Props {
  goods: UnlinkedGoods;
  panel: StorageImportAssociationProps;
  /** For one product, or for all. */
  onLink: (product: AssociationProduct) => void;
  onLinkAll: () => void;
  onConfirm: (products: readonly AssociationProduct[]) => void;
}

/** Goods that are nothing here yet: whose they are, what they cost, and what they will be. */
export function UnlinkedProductList({ goods, panel, onLink, onLinkAll, onConfirm }: Props) {
  const { showFooter = true, productFactoryEnabled = false, purchaseUnitPrice } = panel;
  const { supplierId, supplierName } = panel;
  // The supplier of the document as a whole, handed to the helpers that work out whose a product
  // is.
  const document = { supplierId, supplierName };
  const t = useTranslate();
  const { objectForNestedKeyPath } = useAppFixedConfig();
  const loginUser = useAppStore(state => state.fixConfiguration.login_user);
  const bottomInset = usePortalBottomInset();
  // `latestOnly` is passed uncalled: React calls it once, so all renders share one counter.
  // Calling it at each render would make every press look like the latest.
  const [leaving] = useState(latestOnly);
  const [isBatch, setBatch] = useState(false);
  const priceDecimals = resolveOrderPriceDecimalPlaces(objectForNestedKeyPath);
  const { showPurchasePrice } = resolveAssociationPricePermissions(loginUser);
  // When the list goes away, a press that is still waiting in `afterTyping` is called off.
  useEffect(() => leaving.cancel, [leaving]);

  // The row that was touched may be behind the latest edits, so its product is found again by key,
  // and one that has gone meanwhile is left alone. Text without an id is passed on for this
  // product only, even in batch mode, since it names no known supplier.
  const changeSupplier = useSameFunction(async (shown: AssociationProduct, supplier: SupplierOption) => {
    const products = goods.latestProducts();
    const key = associationProductKey(shown);
    const product = products.find(own => associationProductKey(own) === key);
    if (!product) return;
    if (supplier.id === '') {
      goods.edit(latest => withTypedSupplier(latest, product, supplier.value, document));
      return;
    }
    // Settled before the edit, while the products still have their former suppliers; afterwards
    // the same question could have another answer.
    const targets = supplierTargets(products, product, isBatch, document);
    // The supplier is put in before the prices are asked for, so it shows without waiting for
    // them. The edits that come back are what the price look-up starts from.
    const edits = goods.edit(latest => withChosenSupplier(latest, targets, supplier));
    const request = panel.onRequestPurchaseUnitPriceList;
    if (isBatch && request) goods.edit(await fetchBatchPurchasePrices(edits, targets, supplier, request));
  });
  // The text goes on as it was typed, together with the number of decimals allowed.
  const changePrice = useSameFunction((product: AssociationProduct, price: string) => {
    goods.edit(latest => withTypedPurchasePrice(latest, product, price, priceDecimals));
  });
  const link = useSameFunction(onLink);

  // Looks at the products at the time of the call, not of the render, as the field just left may
  // have changed one of them.
  const confirmNow = useSameFunction(() => {
    const products = goods.latestProducts();
    // Without `requireSupplierOnImport`, products without a supplier go through.
    if (panel.requireSupplierOnImport && products.some(product => lacksSupplier(product, document))) {
      showToast('请选择供应商');
      return;
    }
    onConfirm(confirmedProducts(products, panel));
  });
  // Leaving the fields makes the one in focus hand in its text, and the action must run after that
  // or it would miss it. Of several presses within the wait only the last one acts: 'modify'
  // followed at once by 'confirm' just confirms.
  async function afterTyping(action: () => void) {
    const isCurrent = leaving.next();
    await leaveFields();
    if (isCurrent()) action();
  }

  // The key builds the list anew when `goods.delivery` changes, so no half-typed text or scroll
  // position of earlier goods is carried over. The bottom inset is used once: by the footer if
  // there is one, else by the list. Rows of type 'order' draw nothing here, and a user who may not
  // see purchase prices gets an undefined price, which leaves the field out.
  return (
    <>
      <GoodsList
        key={goods.delivery}
        rows={goods.rows}
        header={
          <ListHeader isBatch={isBatch} onBatchChange={goods.products.length > 1 ? setBatch : undefined} />
        }
        bottomInset={showFooter ? 0 : bottomInset}
        renderRow={row =>
          row.type === 'order' ? null : (
            <UnlinkedRow
              row={row}
              supplierName={shownSupplier(row.product, document).supplierName}
              isSupplierSettled={isSupplierSettled(row.product, productFactoryEnabled)}
              price={showPurchasePrice ? shownPurchasePrice(row.product, purchaseUnitPrice) : undefined}
              priceDecimals={priceDecimals}
              onLink={link}
              onSupplier={changeSupplier}
              onPrice={changePrice}
            />
          )
        }
      />
      {showFooter && (
        <View style={{ paddingBottom: bottomInset }}>
          <View style={styles.footer}>
            <Button
              text={t('modify_association', '修改关联')}
              outlined={true}
              onPress={() => afterTyping(onLinkAll)}
              style={styles.button}
            />
            <Button
              text={t('confirm_import', '确定导入')}
              onPress={() => afterTyping(confirmNow)}
              style={styles.button}
            />
          </View>
        </View>
      )}
    </>
  );
}

interface HeaderProps {
  isBatch: boolean;
  /** Absent for a single product. */
  onBatchChange?: (isBatch: boolean) => void;
}

/**
 * With a single product there is nothing to apply a supplier to at once, so the switch is left out
 * and the notice stands alone.
 */
function ListHeader({ isBatch, onBatchChange }: HeaderProps) {
  const t = useTranslate();
  return (
    <>
      <Text style={styles.notice}>
        {t(
          'unrelated_notice',
          '以下明细未在本系统关联到相关SKU，已自动按名称关联，可手动修改（下次将记住）；未关联的SKU，确定后将自动创建',
        )}
      </Text>
      {onBatchChange && (
        <View style={styles.batch}>
          <Text style={styles.batchText}>
            {t('batch')}: {t('supplier2')}
          </Text>
          <Switch color={normalColors.themePrimary} checked={isBatch} onChange={onBatchChange} />
        </View>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  notice: {
    paddingHorizontal: 15,
    paddingVertical: 8,
    fontSize: 13,
    color: '#C25B00',
    backgroundColor: '#FFF5EA',
  },
  batch: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 16,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  batchText: { fontSize: 15, color: normalColors.emphasis },
  footer: { height: 44, flexDirection: 'row' },
  button: { flex: 1, height: 44, borderRadius: 0 },
});
