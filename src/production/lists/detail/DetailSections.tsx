/*
 * Draws the blocks of an order's detail: the production itself, the goods waiting for a process,
 * the cancelled ones and the send-outs. The four exported sections put their own title and buttons
 * into the shared `Section`, with a `ProcessReadonlyTable` beneath. They hold no state and store
 * nothing; presses go to the parent through callbacks, and the parent passes new props when
 * something has changed.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '#/ui/Button';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { TrashIcon } from '#/ui/icons/TrashIcon';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { ProductionProcess } from '../../yarn/productionSettings';
import type { ColorLayout, SendOutRecord, StayOutside, YarnProduction } from '../../yarn/yarnProduction';
import { MoreButton } from '../MoreButton';
import { ProcessReadonlyTable } from './ProcessReadonlyTable';
import { pendingLayout } from './processTabs';

/**
 * The button for taking goods back shows for states below this: with 1 it is there, from 2 on it
 * is gone.
 */
const FINISHED_FROM = 2;

interface ProductionProps {
  order: YarnProduction;
  showPrice: boolean;
  onMore: () => void;
}

/**
 * The title joins the formatted date and the order number, the number in brackets.
 */
export function ProductionSection({ order, showPrice, onMore }: ProductionProps) {
  return (
    <Section
      title={`${order.fmd_production_order_date}(${order.production_order_no})`}
      end={<MoreButton onPress={onMore} />}
    >
      <ProcessReadonlyTable
        clothFit={order.cloth_fit}
        quantityFit={order.quantity_fit}
        extraName="生产"
        showPrice={showPrice}
      />
    </Section>
  );
}

interface PendingProps {
  processName: string;
  pending: StayOutside;
  showPrice: boolean;
  onSendOut: () => void;
  /**
   * Called straight from the press on the bin; asking the user first is up to the parent.
   */
  onCancel: () => void;
}

/** What waits to be sent out. */
export function PendingSection({ processName, pending, showPrice, onSendOut, onCancel }: PendingProps) {
  // Brings the waiting goods into the two-part layout that the table reads, the one which
  // cancelled goods and send-outs already have.
  const layout = pendingLayout(pending);
  return (
    <Section
      title={`待${processName}`}
      button={<SmallButton text="外发" onPress={onSendOut} />}
      end={
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`取消待${processName}`}
          hitSlop={12}
          onPress={onCancel}
          style={({ pressed }) => [styles.icon, pressed && styles.pressed]}
        >
          <TrashIcon width={22} height={22} />
        </Pressable>
      }
    >
      <ProcessReadonlyTable
        clothFit={layout.cloth_fit}
        quantityFit={layout.quantity_fit}
        showPrice={showPrice}
      />
    </Section>
  );
}

interface CancelledProps {
  processName: string;
  cancelled: ColorLayout;
  /**
   * Owned by the parent: a press on the heading only calls `onToggle`, and the section opens when
   * this comes back true.
   */
  isExpanded: boolean;
  onToggle: () => void;
  showPrice: boolean;
  onSendOut: () => void;
}

/** What was to go without the process; it can still be sent out. */
export function CancelledSection({ processName, cancelled, isExpanded, ...props }: CancelledProps) {
  // The title is an element here, because the whole heading with its arrow is pressable. Folded,
  // the table isn't mounted at all, while the send-out button stays usable.
  return (
    <Section
      title={
        <Pressable
          accessibilityRole="button"
          accessibilityState={{ expanded: isExpanded }}
          hitSlop={8}
          onPress={props.onToggle}
          style={styles.toggle}
        >
          <Text style={styles.title}>取消{processName}</Text>
          <View style={isExpanded && styles.upsideDown}>
            <ChevronDownIcon />
          </View>
        </Pressable>
      }
      button={<SmallButton text="外发" onPress={props.onSendOut} />}
    >
      {isExpanded && (
        <ProcessReadonlyTable
          clothFit={cancelled.cloth_fit}
          quantityFit={cancelled.quantity_fit}
          showPrice={props.showPrice}
        />
      )}
    </Section>
  );
}

interface SendOutProps {
  process: ProductionProcess;
  sendOut: SendOutRecord;
  showPrice: boolean;
  onRetrieve: () => void;
  onMore: () => void;
}

/** What one factory got, and what has come back of it. */
export function SendOutSection({ process, sendOut, showPrice, onRetrieve, onMore }: SendOutProps) {
  const { fmd_process_order_date, factory_name, currency_symbol, fdml_price } = sendOut;
  // The leading space belongs to the price: factory `A` with symbol `¥` and price `12.50` gives `A
  // ¥12.50` in the brackets. With prices hidden or an empty price, only the name is left.
  const price = showPrice && fdml_price !== '' ? ` ${currency_symbol}${fdml_price}` : '';
  // Empty money stays empty, so the table never gets a currency symbol without an amount.
  const withCurrency = (money: string) => money && currency_symbol + money;
  // Whether the process has its goods taken back decides two things: the button, which also needs
  // a low enough state, and the plain money, which is then passed as empty. The money for what
  // came back is handed over in both cases.
  return (
    <Section
      title={`${fmd_process_order_date}(${factory_name}${price})`}
      button={
        process.isRetrieved && sendOut.process_order_state < FINISHED_FROM ? (
          <SmallButton text="取回" onPress={onRetrieve} />
        ) : undefined
      }
      end={<MoreButton onPress={onMore} />}
    >
      <ProcessReadonlyTable
        clothFit={sendOut.cloth_fit}
        quantityFit={sendOut.quantity_fit}
        extraName={process.name}
        money={process.isRetrieved ? '' : withCurrency(sendOut.fdml_money)}
        retrieveMoney={withCurrency(sendOut.fdml_retrieve_money)}
        retrieveData={sendOut.retrieve}
        openCostsCalculation={process.isPaidByWeight}
        showPrice={showPrice}
      />
      {sendOut.edit_comments !== '' && <Text style={styles.comments}>{sendOut.edit_comments}</Text>}
    </Section>
  );
}

interface SectionProps {
  /**
   * A string is wrapped in a `Text`, since React Native can't draw bare text in a view. Anything
   * else is placed as it is and has to bring its own text and styles.
   */
  title: ReactNode;
  /** Beside the title. */
  button?: ReactNode;
  /** At the right edge. */
  end?: ReactNode;
  /**
   * May be false, as in a folded section; then only the heading is drawn.
   */
  children: ReactNode;
}

/**
 * The view around `end` is drawn even when it is empty. It grows over the free width, which keeps
 * `button` next to the title and pushes `end` to the right edge.
 */
function Section({ title, button, end, children }: SectionProps) {
  return (
    <View style={styles.section}>
      <View style={styles.heading}>
        {typeof title === 'string' ? <Text style={styles.title}>{title}</Text> : title}
        {button}
        <View style={styles.end}>{end}</View>
      </View>
      {children}
    </View>
  );
}

/**
 * The props are spread first, so the outline and the sizes set here hold for all the small
 * buttons.
 */
function SmallButton(props: { text: string; onPress: () => void }) {
  return <Button {...props} outlined={true} style={styles.button} textStyle={styles.buttonText} />;
}

/**
 * `flexShrink` on the title lets a long one wrap instead of pushing the buttons out of the row.
 */
const styles = StyleSheet.create({
  section: { paddingHorizontal: 13, paddingBottom: 16 },
  heading: { minHeight: 52, flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { flexShrink: 1, fontSize: 15, color: normalColors.emphasis },
  toggle: { flexShrink: 1, minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 8 },
  upsideDown: { transform: [{ rotate: '180deg' }] },
  end: { flexGrow: 1, alignItems: 'flex-end' },
  button: { minHeight: 36, paddingHorizontal: 14 },
  buttonText: { fontSize: 14 },
  icon: { width: 32, height: 32, alignItems: 'flex-end', justifyContent: 'center' },
  pressed: { opacity: 0.6 },
  comments: { paddingTop: 8, fontSize: 14, color: normalColors.grayText },
});
