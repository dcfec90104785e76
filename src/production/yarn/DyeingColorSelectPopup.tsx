/*
 * Lets the user tick which colours go to a dyeing factory, with a search and a row that ticks all.
 * `dyeingColorsOf` gathers the options from the proposed send-outs. The popup works on its own
 * copy of the choice, so closing it changes nothing; only confirming passes the ids on.
 */
import { useState } from 'react';
import { Dimensions, ScrollView, StyleSheet, View } from 'react-native';
import { SearchField } from '#/ui/input/SearchField';
import { Pressable } from '#/ui/Pressable';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { Text } from '#/ui/Text';
import { TickBox } from '#/ui/TickBox';
import { normalColors } from '#/ui/theme';
import type { SendOutRecord } from './yarnProduction';

export interface DyeingColorOption {
  id: string;
  colorNo: string;
  colorName: string;
}

/** The colours of the proposed send-outs' first yarns, each once. */
export function dyeingColorsOf(proposed: readonly Pick<SendOutRecord, 'cloth_fit'>[]): DyeingColorOption[] {
  const colors = new Map<string, DyeingColorOption>();
  // Only the first `cloth_fit` entry of each send-out counts, and one without any adds nothing.
  for (const { color_id, color_no, color_name } of proposed.flatMap(
    ({ cloth_fit }) => cloth_fit[0]?.detail ?? [],
  )) {
    // The first occurrence wins and sets the place in the list. Ids 5, 8, 5 give two options, 5
    // and then 8, with the number and name of the first 5.
    if (!colors.has(color_id))
      colors.set(color_id, { id: color_id, colorNo: color_no, colorName: color_name });
  }
  return [...colors.values()];
}

interface Props {
  visible: boolean;
  onClose: () => void;
  colors: readonly DyeingColorOption[];
  /** What the factory has when the popup opens. */
  value: readonly string[];
  /** The popup closes by itself. */
  onConfirm: (colorIds: string[]) => void;
}

/** Which colours go to one dyeing factory. */
export function DyeingColorSelectPopup({ visible, onClose, ...choice }: Props) {
  // A fixed share of the window, so the popup doesn't change its height while a search shortens
  // the list: 680 of 800.
  const height = Dimensions.get('window').height * 0.85;
  return (
    <AutoHeightCustomPopup visible={visible} onClose={onClose} popupStyle={[styles.popup, { height }]}>
      <ColorChoice {...choice} onClose={onClose} />
    </AutoHeightCustomPopup>
  );
}

/** Made anew at each opening. */
function ColorChoice({ colors, value, onConfirm, onClose }: Omit<Props, 'visible'>) {
  // `value` is only the starting point; later changes to it don't reach an open popup.
  const [chosen, setChosen] = useState<readonly string[]>(value);
  const [search, setSearch] = useState('');
  const term = search.trim().toLowerCase();
  // Matches number or name, ignoring case. An empty term is part of every text, so all colours
  // show.
  const shown = colors.filter(({ colorNo, colorName }) =>
    [colorNo, colorName].some(text => text.toLowerCase().includes(term)),
  );
  // Judged by all colours, not just those the search shows; likewise, ticking all also takes in
  // the hidden ones. The length check is needed because `every` is true for an empty list.
  const hasAll = colors.length > 0 && colors.every(({ id }) => chosen.includes(id));
  // Builds a new array each time, as React skips the update if it gets the same one. Added ids go
  // to the end, so the confirmed order follows the ticking, not the list.
  const toggle = (id: string) =>
    setChosen(chosen.includes(id) ? chosen.filter(other => other !== id) : [...chosen, id]);

  return (
    <View style={styles.content}>
      <PopupTitleBar
        title="选择颜色"
        left={{ text: '关闭', onPress: onClose }}
        right={{
          text: '确定',
          onPress: () => {
            // Copied because the state is readonly while `onConfirm` takes a mutable array.
            onConfirm([...chosen]);
            onClose();
          },
        }}
      />
      <Text style={styles.hint}>请选择外发给当前染洗厂的颜色</Text>
      <SearchField
        value={search}
        onChangeText={setSearch}
        placeholder="色号 / 颜色"
        selectTextOnFocus={true}
        style={styles.search}
      />
      <ScrollView bounces={false} keyboardShouldPersistTaps="handled" style={styles.content}>
        {shown.map(({ id, colorNo, colorName }) => (
          <ColorCheck key={id} checked={chosen.includes(id)} onPress={() => toggle(id)}>
            <Text style={styles.number}>{colorNo}</Text>
            <Text style={styles.name}>{colorName}</Text>
          </ColorCheck>
        ))}
      </ScrollView>
      <ColorCheck checked={hasAll} onPress={() => setChosen(hasAll ? [] : colors.map(({ id }) => id))}>
        <Text>全选</Text>
      </ColorCheck>
    </View>
  );
}

interface CheckProps {
  checked: boolean;
  onPress: () => void;
  children: React.ReactNode;
}

/**
 * One row with a tick box, used both for the colours and for ticking all. The whole row is the
 * button, and `checked` comes from outside.
 */
function ColorCheck({ checked, onPress, children }: CheckProps) {
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityState={{ checked }}
      onPress={onPress}
      style={styles.row}
    >
      <TickBox checked={checked} filled={true} />
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  popup: {
    overflow: 'hidden',
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
    backgroundColor: normalColors.white,
  },
  content: { flex: 1 },
  hint: { paddingHorizontal: 15, paddingTop: 12, fontSize: 14, color: normalColors.grayText },
  search: { margin: 12 },
  row: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 15,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
  },
  number: { flexGrow: 1, flexShrink: 0 },
  name: { flexShrink: 1 },
});
