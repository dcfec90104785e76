/*
 * Shows a row that swipes both ways and three rows that share one open state, with a button to
 * close them. The provider wraps an inner component so that the component can use the shared state
 * through its hook. Pressing a swipe button prints its text on the page.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SingleOpenSwipeProvider, useSingleOpenSwipe } from '#/ui/swipe/SingleOpenSwipe';
import { SingleOpenSwipeAction } from '#/ui/swipe/SingleOpenSwipeAction';
import { SwipeAction } from '#/ui/swipe/SwipeAction';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { SampleButton, SamplePage } from './Sample';

export function SwipeRowParts() {
  return (
    <SingleOpenSwipeProvider>
      <Rows />
    </SingleOpenSwipeProvider>
  );
}

/**
 * Split from the component above because a hook reads only a provider higher in the tree, not one
 * that its own component renders.
 */
function Rows() {
  const [told, setTold] = useState('');
  const { closeAll } = useSingleOpenSwipe();
  // Makes a swipe button whose text is also its message, so each text should differ: the three
  // rows add their name, as in "Edit First".
  const button = (text: string, backgroundColor: string) => ({
    text,
    backgroundColor,
    onPress: () => setTold(text),
  });
  return (
    <SamplePage told={told}>
      <SwipeAction left={[button('Copy', '#30a46c')]} right={[button('Delete', normalColors.danger)]}>
        <Row text="Swipes both ways" />
      </SwipeAction>
      {['First', 'Second', 'Third'].map(name => (
        <SingleOpenSwipeAction
          key={name}
          overshootRight={false}
          right={[
            button(`Edit ${name}`, normalColors.warning),
            button(`Delete ${name}`, normalColors.danger),
          ]}
        >
          <Row text={`${name} of three, of which one is open`} />
        </SingleOpenSwipeAction>
      ))}
      <SampleButton label="Close the open one" onPress={closeAll} />
    </SamplePage>
  );
}

/**
 * The visible face of a row, passed as the child of either kind of swipe wrapper.
 */
function Row({ text }: { text: string }) {
  return (
    <View style={styles.row}>
      <Text>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { height: 56, justifyContent: 'center', paddingHorizontal: 15, backgroundColor: normalColors.pageBg },
});
