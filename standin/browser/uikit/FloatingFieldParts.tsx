/*
 * Builds a form of picker rows and plain text rows around one hook that tracks the focused input.
 * The hook's refs go to the ScrollView and its content, and its remaining functions and measures
 * go down to the rows, which pass their own View on focus and clear it on blur. Each picker row
 * keeps its choice to itself and sends a short text upward for the line at the bottom. The first
 * row stands outside the ScrollView but shares the same hook.
 */
import { type ComponentProps, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { getClientNameComplete, getColorNameComplete } from '#/data/autoCompleteSources';
import { PortalFastAutoComplete } from '#/ui/autocomplete/PortalFastAutoComplete';
import { TextInput } from '#/ui/input/TextInput';
import { useRevealFocusedInput } from '#/ui/keyboard/useRevealFocusedInput';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

/**
 * Taken from the picker's own callback, so the state in Row follows if the option type of that
 * component changes.
 */
type Choice = Parameters<ComponentProps<typeof PortalFastAutoComplete>['onValueChange']>[0];

const kinds = ['Freight', 'Packing', 'Insurance', 'Customs', 'Samples', 'Labels', 'Storage'];
/**
 * Ids count from 1 because map counts from 0: Freight becomes { id: 1, value: 'Freight' } and
 * Storage gets 7. Being async, it hands over the fixed list as a promise.
 */
const feeKinds = async () => kinds.map((value, id) => ({ id: id + 1, value }));

/** A form as orders have it: its fields' lists hang from their rows, and it scrolls them clear of the keyboard. */
export function FloatingFieldParts() {
  const [told, setTold] = useState<string[]>([]);
  // Keeps the newest four texts: with a, b, c, d present, e leaves b, c, d, e. The update works
  // from the previous state, so two calls in one event both count.
  const tell = (what: string) => setTold(before => [...before.slice(-3), what]);
  // The two refs are split off because they belong to the scroll container; the rest is what
  // RowProps describes with its Omit.
  const { scrollViewRef, contentRef, ...reveal } = useRevealFocusedInput({
    align: 'nearest',
    animated: false,
    restoreOnKeyboardHide: true,
  });
  // The larger of the two, not their sum: a keyboard of 300 and a spacer of 220 give 300. As
  // bottom padding it leaves room to scroll the last rows upward.
  const space = Math.max(reveal.keyboardHeight, reveal.overlaySpacerHeight);
  const row = { reveal, tell };

  return (
    <View style={styles.page}>
      <Row label="Customer" fetchDataApi={getClientNameComplete} mustMatchOption={true} {...row} />
      <ScrollView
        ref={scrollViewRef}
        onScroll={reveal.onScroll}
        onContentSizeChange={reveal.onContentSizeChange}
        scrollEventThrottle={16}
        keyboardShouldPersistTaps="handled"
      >
        <View ref={contentRef} collapsable={false} style={{ paddingBottom: space }}>
          <Row
            label="Colour"
            fetchDataApi={getColorNameComplete}
            blurReturn={true}
            onDropdownFooterPress={text => tell(`new ${text}`)}
            {...row}
          />
          {['Contact', 'Phone', 'Street', 'Town', 'Fax'].map(label => (
            <PlainRow key={label} label={label} reveal={reveal} />
          ))}
          <Row label="Agent" fetchDataApi={getClientNameComplete} required={true} {...row} />
          <Row label="Fee" fetchDataApi={feeKinds} inputEditable={false} {...row} />
          <PlainRow label="Amount" reveal={reveal} />
        </View>
      </ScrollView>
      <Text testID="told" style={styles.told}>
        {told.join(' | ')}
      </Text>
    </View>
  );
}

/**
 * Partial makes the picker's props optional, so a row states just what differs; fetchDataApi is
 * declared again to make it required.
 */
interface RowProps extends Partial<ComponentProps<typeof PortalFastAutoComplete>> {
  label: string;
  fetchDataApi: ComponentProps<typeof PortalFastAutoComplete>['fetchDataApi'];
  reveal: Omit<ReturnType<typeof useRevealFocusedInput>, 'scrollViewRef' | 'contentRef'>;
  tell: (what: string) => void;
}

/**
 * The rest props are spread last on the picker, so a caller's value beats the defaults set here.
 * The formKey is made from the label, which means that two rows with the same label would share a
 * key.
 */
function Row({ label, reveal, tell, ...field }: RowProps) {
  // This View is both the scroll target and the anchor of the list in both directions, so the list
  // lines up with the whole row and not just the input. Setting collapsable to false keeps the
  // native view in existence, which measuring needs.
  const row = useRef<View>(null);
  const [choice, setChoice] = useState<Choice>({ id: '', value: '' });
  return (
    <View ref={row} collapsable={false} style={styles.row}>
      <Text style={styles.label}>{label}</Text>
      <View style={styles.value}>
        <PortalFastAutoComplete
          formKey={`kit-floating-${label}`}
          value={choice.value}
          onValueChange={option => {
            // The label tells the rows apart in the shared line: choosing Freight in the Fee row
            // gives "Fee 1: Freight".
            setChoice(option);
            tell(`${label} ${option.id}: ${option.value}`);
          }}
          placeholder={label}
          validationLabel={label}
          needSearchIcon={true}
          debounce={true}
          debounceDelay={150}
          maxDropdownHeight={220}
          dropdownOffsetY={0}
          dropdownHorizontalAlign="right"
          dropdownHorizontalAnchorRef={row}
          dropdownVerticalAnchorRef={row}
          dropdownHorizontalInsetRight={15}
          dropdownFooterLabel="Add this one"
          repositionSignal={reveal.revealVersion}
          onInputFocus={options => reveal.reveal(row, options ?? { bottomOffset: 220 })}
          onInputBlur={reveal.clearActiveTarget}
          {...field}
        />
      </View>
    </View>
  );
}

/**
 * Hands the focus event itself to reveal. Row instead falls back to a bottomOffset of 220, equal
 * to its maxDropdownHeight, because a list has to fit beneath it.
 */
function PlainRow({ label, reveal }: Pick<RowProps, 'label' | 'reveal'>) {
  const row = useRef<View>(null);
  return (
    <View ref={row} collapsable={false} style={styles.row}>
      <Text style={styles.label}>{label}</Text>
      <TextInput
        placeholder={label}
        placeholderTextColor={normalColors.placeholderGray}
        onFocus={event => reveal.reveal(row, event)}
        onBlur={reveal.clearActiveTarget}
        style={styles.value}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  row: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 15,
    borderBottomWidth: 1,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  label: { width: 100, fontSize: 16, color: normalColors.grayText },
  value: { flex: 1 },
  told: { padding: 10, fontSize: 13, color: normalColors.grayText, backgroundColor: normalColors.pageBg },
});
