/*
 * Puts the card of an order together from two memoized parts, which the list draws as rows of
 * their own. The upper one has the picture, the summary and the button for more; the lower one has
 * the process chips and, for some orders, the log of the factory chain. In both, isYarn picks the
 * variant. The parts keep no state and send taps out through the shared actions, together with
 * their order.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { normalColors } from '#/ui/theme';
import { FactoryChainLog } from './FactoryChainLog';
import { MoreButton } from './MoreButton';
import { OrderPicture } from './OrderPicture';
import { ProductionOrderHeading, ProductionOrderSummary, YarnOrderSummary } from './OrderSummary';
import { type ProcessChip, productionOrderChips, yarnChips } from './orderChips';
import { ProcessChips } from './ProcessChips';
import type { ProductionListItem } from './productionListItem';
import type { ProductionListSettings } from './productionListSettings';

/**
 * The functions take the order as an argument, so one object can serve all cards.
 */
export interface CardActions {
  openOrder: (order: ProductionListItem) => void;
  pressChip: (order: ProductionListItem, chip: ProcessChip) => void;
  /** The sheet of all that can be done with it. */
  openMore: (order: ProductionListItem) => void;
  /**
   * Called from the picture box, which takes no taps if the order has no picture.
   */
  showPictures: (order: ProductionListItem) => void;
}

interface Props {
  order: ProductionListItem;
  isYarn: boolean;
  settings: ProductionListSettings;
  actions: CardActions;
}

/** The upper part of a card. Redrawn only for its own order: hundreds of them fly past. */
export const OrderPart = memo(function OrderPart({
  order,
  isYarn,
  settings,
  serverRoot,
  actions,
}: Props & { serverRoot: string }) {
  // Made once and placed in one of two spots: at the end of the heading, or, for yarn, which has
  // no heading, at the end of the row.
  const more = <MoreButton onPress={() => actions.openMore(order)} />;
  return (
    <View style={styles.top}>
      {!isYarn && <ProductionOrderHeading order={order}>{more}</ProductionOrderHeading>}
      <View style={styles.order}>
        <OrderPicture order={order} serverRoot={serverRoot} onPress={() => actions.showPictures(order)} />
        {isYarn ? (
          <YarnOrderSummary order={order} onPress={() => actions.openOrder(order)} />
        ) : (
          <ProductionOrderSummary
            order={order}
            remindDay={settings.remindDay}
            onPress={() => actions.openOrder(order)}
          />
        )}
        {isYarn && more}
      </View>
    </View>
  );
});

/** The lower part, with all that is done to the goods. */
export const ProcessesPart = memo(function ProcessesPart({ order, isYarn, settings, actions }: Props) {
  const t = useTranslate();
  const { listItemKey, factory_chain_log, default_locate_process } = order;
  const chips = isYarn
    ? yarnChips(order, settings.retrievedProcesses)
    : productionOrderChips(order, settings.retrievedProcesses, t);
  // Three chips still wrap in a yarn card but scroll in the other kind. The log needs three
  // things: an order that isn't yarn, the setting turned on and data to show.
  return (
    <View style={styles.bottom}>
      <ProcessChips
        orderKey={listItemKey}
        chips={chips}
        scrolledFrom={isYarn ? 4 : 3}
        locatedProcess={default_locate_process}
        onPress={chip => actions.pressChip(order, chip)}
      />
      {!isYarn && settings.hasFactoryChain && factory_chain_log && (
        <FactoryChainLog itemKey={listItemKey} data={factory_chain_log} />
      )}
    </View>
  );
});

/**
 * Both parts are white and the lower has no padding at its top, so they look like one card; its
 * thick bottom border in the page's colour is the gap to the next. The 12 at its sides must match
 * CARD_MARGIN of the chips, whose scroller reaches out by that much to the card's edges.
 */
const styles = StyleSheet.create({
  top: { padding: 12, backgroundColor: normalColors.white },
  bottom: {
    paddingHorizontal: 12,
    paddingBottom: 12,
    backgroundColor: normalColors.white,
    borderBottomWidth: 8,
    borderBottomColor: normalColors.pageBg,
  },
  order: { flexDirection: 'row', gap: 12 },
});
