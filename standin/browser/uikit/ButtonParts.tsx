/*
 * Lays out the app's buttons, its header, a tick row and a folding list on one page for trying by
 * hand. The header and the plain buttons only pass a word to the page as the told text. Save in
 * the body shows its busy state for a while instead, and the tick row flips a state of its own.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '#/ui/Button';
import { Collapse } from '#/ui/collapse/Collapse';
import { HeaderNextButton } from '#/ui/header/HeaderNextButton';
import { AdaptiveNavigationHeader, HeaderCenterPart } from '#/ui/header/navigationHeader';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { TickBox } from '#/ui/TickBox';
import { normalColors } from '#/ui/theme';
import { SamplePage } from './Sample';

export function ButtonParts() {
  const [told, setTold] = useState('');
  const [isBusy, setBusy] = useState(false);
  // Both boxes read this one state, so the plain and the filled look can be compared in the same
  // condition.
  const [isTicked, setTicked] = useState(true);
  // Nothing is stored: the button is busy for 1.5 seconds and then free again. Unlike the header's
  // Save, it tells the page nothing.
  const save = () => {
    setBusy(true);
    setTimeout(() => setBusy(false), 1500);
  };
  return (
    <SamplePage told={told}>
      <AdaptiveNavigationHeader
        title={<HeaderCenterPart label="New order" />}
        right={<HeaderNextButton label="Save" onPress={() => setTold('header')} />}
      />
      <View style={styles.row}>
        <Button text="Cancel" outlined={true} onPress={() => setTold('cancel')} style={styles.button} />
        <Button text="Save" isBusy={isBusy} onPress={save} style={styles.button} />
      </View>
      <View style={styles.row}>
        <Button
          text="Delete"
          color={normalColors.danger}
          onPress={() => setTold('delete')}
          style={styles.button}
        />
        <Button
          text="Edit"
          outlined={true}
          color={normalColors.warning}
          onPress={() => setTold('edit')}
          style={styles.button}
        />
        <Button text="Disabled" disabled={true} onPress={() => setTold('disabled')} style={styles.button} />
      </View>
      <Pressable accessibilityRole="checkbox" onPress={() => setTicked(!isTicked)} style={styles.ticks}>
        <TickBox checked={isTicked} />
        <TickBox checked={isTicked} filled={true} />
        <Text>Ticked</Text>
      </Pressable>
      <Collapse accordion={true} defaultActiveKey="first">
        <Collapse.Panel key="first" title="First panel">
          <Text style={styles.content}>Folds out below its header.</Text>
        </Collapse.Panel>
        <Collapse.Panel key="second" title="Second panel">
          <Text style={styles.content}>Closes the first.</Text>
        </Collapse.Panel>
      </Collapse>
    </SamplePage>
  );
}

/**
 * With flex 1, the buttons of a row share its width equally, less the gaps: in a row 324 wide, two
 * get 156 each and three get 100 each.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
  ticks: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 44 },
  content: { padding: 15 },
});
