/*
 * Shows an order's selected lines under every mix of layout, order type and switches chosen from
 * rows of chips. The chosen values form the key of the inner list, so a change to any of them
 * mounts it afresh with a new sample order and drops earlier edits. Inside, the lines and the
 * grouped model built from them are kept as one state. An edit makes new lines, collects what
 * changed, and builds the next model from the previous one and those changes.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { OrderItem } from '#/order/lines/OrderItem';
import { collectOrderItemChanges, type OrderItemChangeSet } from '#/order/lines/orderItemChanges';
import type { OrderType } from '#/order/lines/saleInfo';
import { buildOrderSelectedProducts } from '#/order/selected-list/buildOrderSelectedProducts';
import {
  SelectedProductsList,
  type SelectedProductsListProps,
} from '#/order/selected-list/SelectedProductsList';
import type { OrderSelectedProductsModel } from '#/order/selected-list/selectedProductsModel';
import { Pressable } from '#/ui/Pressable';
import { SingleOpenSwipeProvider } from '#/ui/swipe/SingleOpenSwipe';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { configTypes, sampleOrder } from './sampleOrder';

const orderTypes: readonly OrderType[] = ['sales-order', 'pre-order', 'return-order', 'stock-in-order'];
/**
 * The constant assertion keeps the literal names, from which the type below is derived; a switch
 * added here is at once a chip and a valid name.
 */
const switches = ['edit', 'money', 'warehouses', 'scroll', 'fast', 'long', 'page', 'empty'] as const;
type Switch = (typeof switches)[number];

/** The list of an order's lines in all layouts, which changes as the order page would change it. */
export function SelectedProductsPart() {
  const [configType, setConfigType] = useState(configTypes[0] ?? 'OTHER');
  const [orderType, setOrderType] = useState<OrderType>('sales-order');
  // Names of the switches that are on. A switch turned on again goes to the end, so the same set
  // in another order also gives a new key.
  const [on, setOn] = useState<readonly Switch[]>(['money', 'scroll']);
  const [told, setTold] = useState('');
  const has = (name: Switch) => on.includes(name);
  // Empty wins over long: with both on there are 0 lines, with long alone 100, otherwise 9.
  const count = has('empty') ? 0 : has('long') ? 100 : 9;
  return (
    <View style={styles.page}>
      <Chips names={configTypes} chosen={[configType]} onPress={setConfigType} />
      <Chips names={orderTypes} chosen={[orderType]} onPress={setOrderType} />
      <Chips
        names={switches}
        chosen={on}
        onPress={name => setOn(has(name) ? on.filter(other => other !== name) : [...on, name])}
      />
      <SampleList
        key={[configType, orderType, on].join()}
        first={sampleOrder(configType, count, has('long'))}
        {...{ configType, orderType, has, setTold }}
      />
      <Text testID="told" numberOfLines={1} style={styles.told}>
        {told}
      </Text>
    </View>
  );
}

interface SampleProps {
  /**
   * Read only when the list mounts. Later renders of the parent, such as those after a message,
   * pass it again without effect on the edited order.
   */
  first: OrderItem[];
  configType: (typeof configTypes)[number];
  orderType: OrderType;
  has: (name: Switch) => boolean;
  setTold: (text: string) => void;
}

/**
 * Lines and model are replaced together, so the model on screen always belongs to the lines beside
 * it.
 */
interface Order {
  items: readonly OrderItem[];
  model: OrderSelectedProductsModel;
}

function SampleList({ first, configType, orderType, has, setTold }: SampleProps) {
  // Called with the lines alone for the first model, and with the previous model and the changes
  // after an edit. Those two must describe the step from the same earlier lines to the ones
  // passed.
  const build = (
    items: readonly OrderItem[],
    previousModel?: Order['model'],
    itemChanges?: OrderItemChangeSet,
  ) =>
    buildOrderSelectedProducts({
      items,
      orderType,
      displayConfig: { configType, capabilityEnabled: configType.startsWith('CARTON') },
      permission: {
        price: true,
        money: has('money'),
        discount: true,
        mantissa: true,
        showComparePrice: true,
        multiStorage: has('warehouses'),
        moneyLength: 2,
        priceLength: 2,
      },
      currencySymbol: '€',
      returnAvailabilityEnabled: true,
      previousModel,
      itemChanges,
    });
  const [order, setOrder] = useState<Order>(() => ({ items: first, model: build(first) }));
  // Applies an edit to the latest order through the state updater, so edits in quick succession
  // build on each other. The edit must return new lines without altering the old ones, because
  // both lists are compared next and React may run an updater twice in development.
  const change = (edit: (items: readonly OrderItem[]) => readonly OrderItem[]) =>
    setOrder(current => {
      const items = edit(current.items);
      const changes = collectOrderItemChanges(current.items, items);
      // Only the building of the model is timed; the edit and the comparison are already done. The
      // measure ends at the moment it is recorded.
      const since = performance.now();
      const model = build(items, current.model, changes);
      performance.measure('regroup', { start: since });
      return { items, model };
    });
  // Serves products, colours and single lines, as each hands over a list of lines. Matching is by
  // object identity, so a copy of a line would remove nothing.
  const remove = ({ items }: { items: readonly OrderItem[] }) =>
    change(lines => lines.filter(line => !items.includes(line)));
  // Passed to the list only while the edit switch is on; otherwise the list gets none of these
  // handlers.
  const editing: Partial<SelectedProductsListProps> = {
    onProductHeaderPress: ({ productNo, items }) => setTold(`product ${productNo}: ${items.length} lines`),
    onProductDelete: remove,
    // Sets the flag on all lines of the group and keeps the other line objects as they are.
    onProductReturnAvailabilityChange: (group, is_use) =>
      change(lines => lines.map(line => (group.sourceItems.includes(line) ? { ...line, is_use } : line))),
    onColorGroupPress: ({ colorName }) => setTold(`colour ${colorName}`),
    onColorDelete: remove,
    // Each press adds one piece and works out the amount again from the new quantity: 2 pieces at
    // 5 become 3 with an amount of 15. The pressed line is replaced by a new object, while the
    // rest keep their identity.
    onSkuPress: pressed =>
      change(lines =>
        lines.map(line =>
          line === pressed
            ? { ...line, quantity: line.quantity + 1, amount: (line.quantity + 1) * line.price }
            : line,
        ),
      ),
    // Wrapped in a list to fit the shared removal.
    onSkuDelete: line => remove({ items: [line] }),
  };
  const list = (
    <SelectedProductsList
      model={order.model}
      virtualized={has('scroll')}
      performanceOptimized={has('fast')}
      onPreview={([url]) => setTold(`picture ${url}`)}
      {...(has('edit') && editing)}
      {...(has('page') && wholePage)}
    />
  );
  // A virtualized list must do its own scrolling: inside a ScrollView of the same direction it
  // would lose its windowing. The plain list has no such need and gets a ScrollView around it.
  return (
    <SingleOpenSwipeProvider>
      {has('scroll') ? list : <ScrollView>{list}</ScrollView>}
    </SingleOpenSwipeProvider>
  );
}

/**
 * Must stand before the constant below, whose header and footer elements read these styles while
 * the module loads.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  chips: { flexGrow: 0, flexShrink: 0 },
  chip: { padding: 7, margin: 2, borderRadius: 6, backgroundColor: normalColors.pageBg },
  chosen: { backgroundColor: normalColors.themePrimary },
  chosenText: { color: normalColors.white },
  field: { padding: 20, backgroundColor: normalColors.pageBgColor },
  told: { padding: 4, fontSize: 12, color: normalColors.grayText },
});

/** As a saved order is shown: its other fields scroll with the lines, which begin with one product. */
const wholePage: Partial<SelectedProductsListProps> = {
  listHeaderComponent: <Text style={styles.field}>Customer and date</Text>,
  listFooterComponent: <Text style={styles.field}>Remarks</Text>,
  // Called with a product's group, unlike the header and footer above, which are ready-made
  // elements.
  renderProductFooter: ({ productNo }) => <Text style={styles.told}>{`Below ${productNo}`}</Text>,
  focusProductId: ' 6 ',
};

interface ChipsProps<Name extends string> {
  names: readonly Name[];
  /**
   * A list even for a single choice, so the same chips serve one-of-many and on-off switches. The
   * caller decides what a press means.
   */
  chosen: readonly Name[];
  onPress: (name: Name) => void;
}

/**
 * The type parameter carries the exact names through, so a press returns one of the caller's own
 * values and not just a string.
 */
function Chips<Name extends string>({ names, chosen, onPress }: ChipsProps<Name>) {
  return (
    <ScrollView horizontal={true} showsHorizontalScrollIndicator={false} style={styles.chips}>
      {names.map(name => (
        <Pressable
          key={name}
          accessibilityRole="button"
          onPress={() => onPress(name)}
          style={[styles.chip, chosen.includes(name) && styles.chosen]}
        >
          <Text style={chosen.includes(name) && styles.chosenText}>{name}</Text>
        </Pressable>
      ))}
    </ScrollView>
  );
}
