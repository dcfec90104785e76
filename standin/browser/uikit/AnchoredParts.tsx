/*
 * Shows the app's anchored overlays on one sample page so that each can be opened by hand. The
 * dropdowns at the top open from the trigger wrapped inside them and share the chosen unit. The
 * popover, the tooltip and the last dropdown are shown by the page's own state, and each gets the
 * ref of its button as the anchor. What was picked goes to the page as the told text.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AnchoredPopover } from '#/ui/anchored/AnchoredPopover';
import { AnchoredTooltip } from '#/ui/anchored/AnchoredTooltip';
import { PortalAnchoredDropdown } from '#/ui/anchored/PortalAnchoredDropdown';
import { PortalCustomDropdown } from '#/ui/anchored/PortalCustomDropdown';
import { CustomDropdown, type DropdownPlacement } from '#/ui/dropdown/CustomDropdown';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { SampleButton, SamplePage } from './Sample';

const placements: DropdownPlacement[] = ['bottom', 'top', 'left', 'right'];
/**
 * The labels count from 1 while the index counts from 0: the first is Row 1, the last Row 30. They
 * also serve as React keys, so they must stay distinct.
 */
const rows = Array.from({ length: 30 }, (_, at) => `Row ${at + 1}`);
/**
 * Key and label are the same text, which is why the unit's state can start with Piece and still
 * hold a valid key.
 */
const choices = ['Piece', 'Dozen', 'Carton'].map(label => ({ key: label, label }));

export function AnchoredParts() {
  const [told, setTold] = useState('');
  // One unit feeds the four placed dropdowns and the menu below them: a choice made in one is the
  // value of the others too.
  const [unit, setUnit] = useState('Piece');
  // One value instead of three flags, so at most one of these three is visible; undefined means
  // none. Opening the tooltip thus hides the popover.
  const [open, setOpen] = useState<'popover' | 'tooltip' | 'dropdown'>();
  const popoverAnchor = useRef<View>(null);
  const tooltipAnchor = useRef<View>(null);
  const dropdownAnchor = useRef<View>(null);
  const close = () => setOpen(undefined);
  return (
    <SamplePage told={told}>
      <View style={styles.row}>
        {placements.map(placement => (
          <CustomDropdown
            key={placement}
            actions={choices}
            modelValue={unit}
            placement={placement}
            accessibilityLabel={`Unit, ${placement}`}
            onSelect={choice => {
              setUnit(choice.key);
              setTold(`${placement}: ${choice.label}`);
            }}
          >
            <Text style={styles.trigger}>{placement}</Text>
          </CustomDropdown>
        ))}
      </View>
      <PortalCustomDropdown
        actions={choices}
        modelValue={unit}
        triggerStyle={styles.trigger}
        onSelect={choice => {
          setUnit(choice.key);
          setTold(`menu: ${choice.label}`);
        }}
      >
        <Text>Menu above everything</Text>
      </PortalCustomDropdown>
      <SampleButton ref={popoverAnchor} label="Popover" onPress={() => setOpen('popover')} />
      <AnchoredPopover
        visible={open === 'popover'}
        anchorRef={popoverAnchor}
        placement="bottom"
        onRequestClose={close}
      >
        <Text style={styles.popover}>Stands beside its anchor, with an arrow.</Text>
      </AnchoredPopover>
      <SampleButton ref={tooltipAnchor} label="Tooltip" onPress={() => setOpen('tooltip')} />
      <AnchoredTooltip
        visible={open === 'tooltip'}
        anchorRef={tooltipAnchor}
        placement="top"
        text="12 pieces to a carton"
        onRequestClose={close}
      />
      <SampleButton ref={dropdownAnchor} label="Anchored dropdown" onPress={() => setOpen('dropdown')} />
      <PortalAnchoredDropdown
        visible={open === 'dropdown'}
        anchorRef={dropdownAnchor}
        useScrollView={true}
        footer={<Text style={styles.footer}>Always in sight</Text>}
        onRequestClose={close}
      >
        {rows.map(row => (
          <Pressable
            key={row}
            accessibilityRole="button"
            onPress={() => {
              // The page has to close the list itself after a pick, as visible depends on its
              // state alone.
              setTold(row);
              close();
            }}
          >
            <Text style={styles.entry}>{row}</Text>
          </Pressable>
        ))}
      </PortalAnchoredDropdown>
    </SamplePage>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'space-between', paddingVertical: 60 },
  trigger: { padding: 12, borderWidth: 1, borderRadius: 8, borderColor: normalColors.themePrimary },
  popover: { padding: 14 },
  entry: { padding: 12, fontSize: 15 },
  footer: { padding: 12, backgroundColor: normalColors.pageBg },
});
