/*
 * Draws 2,000 rows of two plain texts in a FlashList and mounts them on the page's root element,
 * with nothing of the app around them.
 */
import { FlashList } from '@shopify/flash-list';
import { createElement } from 'react';
import { AppRegistry, Text, View } from 'react-native';

const ROW_HEIGHT = 64;
const rows = Array.from({ length: 2000 }, (_, at) => at);

/** What scrolling costs by itself: the measure for the app's lists. */
const renderItem = ({ item }: { item: number }) =>
  createElement(
    View,
    { style: { height: ROW_HEIGHT } },
    createElement(Text, null, `Row ${item}`),
    createElement(Text, null, `Its second line ${item}`),
  );

AppRegistry.registerComponent(
  'BareList',
  () => () => createElement(FlashList<number>, { data: rows, renderItem }),
);
// Runs by name, so the name has to be registered first.
AppRegistry.runApplication('BareList', { rootTag: document.getElementById('root') });
