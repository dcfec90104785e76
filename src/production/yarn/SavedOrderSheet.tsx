/*
 * Connects the success popup with one stored order: printing and sharing use its id, detail and
 * list are reached by navigation. Detail replaces the current screen, so going back doesn't lead
 * to the filled form again. The list does so only if it isn't the screen below.
 */
import { smartGoBack } from '#/bridge/nativeHelpers';
import type { AppNavigation } from '#/ui/ScreenProps';
import { ProductionSaveSuccessPopup } from './ProductionSaveSuccessPopup';
import { shareYarnProduction } from './productionApi';
import { routeBelow } from './routeBelow';
import { printYarnProduction, shareOnWechat } from './shareProduction';

export interface SavedOrder {
  id: string;
  production_order_no: string;
}

interface Props {
  visible: boolean;
  order: SavedOrder;
  /** In the user's form. */
  today: string;
  navigation: AppNavigation;
  onRefresh?: () => void;
  onClose: () => void;
  onContinue: () => void;
}

/**
 * Milliseconds between the choice of the list and going back. `onClose` has been called by then,
 * so the popup can go before its screen does.
 */
const SHEET_LEAVES = 100;

/** Leads from a new order to its detail, to the list or to the next one. */
export function SavedOrderSheet({
  visible,
  order,
  today,
  navigation,
  onRefresh,
  onClose,
  onContinue,
}: Props) {
  return (
    <ProductionSaveSuccessPopup
      visible={visible}
      referenceId={order.production_order_no}
      onClose={onClose}
      onPrint={() => printYarnProduction(order.id)}
      onWeChat={() => shareOnWechat(navigation, () => shareYarnProduction({ id: order.id }))}
      onDetail={() => navigation.replace('ProductionDetail', { id: order.id, date: today })}
      onList={() => {
        if (routeBelow(navigation) !== 'ProductList') {
          navigation.replace('ProductList', { isYarn: '1' });
          return;
        }
        onRefresh?.();
        setTimeout(() => smartGoBack(navigation), SHEET_LEAVES);
      }}
      onContinue={onContinue}
    />
  );
}
