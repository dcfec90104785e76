/*
 * Shows the bar above a list: a button for the group panel, the search field and, if allowed, a
 * button to add an option. The field keeps its own copy of the text, which runs ahead of the
 * caller's while the user types and is replaced when the caller sets another.
 */
import { type Ref, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Path } from 'react-native-svg';
import { Icon } from '#/ui/icons/Icon';
import { PlusIcon } from '#/ui/icons/PlusIcon';
import { SearchField } from '#/ui/input/SearchField';
import type { TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { normalColors } from '#/ui/theme';
import type { ColorSizeKind } from './productTypes';

interface Props {
  kind: ColorSizeKind;
  inputRef: Ref<TextInputHandle>;
  searchText: string;
  onChange?: (text: string) => void;
  onFocus?: () => void;
  onToggleGroupPanel?: () => void;
  /**
   * Decides whether the button is there at all; a missing onAdd only greys it out.
   */
  canAdd: boolean;
  /** Without it the button can't be pressed. */
  onAdd?: (text: string) => void;
}

export function ColorSizeSearchBar({
  kind,
  inputRef,
  searchText,
  onChange,
  onFocus,
  canAdd,
  ...rest
}: Props) {
  const { onToggleGroupPanel, onAdd } = rest;
  const t = useTranslate();
  // Of its own: a long list may take a while to follow the fingers.
  const [text, setText] = useState(searchText);
  // The caller's text as last seen. Comparing with this and not with text lets typing run ahead:
  // with "re" typed and the caller still at "", both given values are "" and the field keeps "re".
  // When choosing a group empties the caller's text, the values differ and the field is emptied
  // too.
  const [givenText, setGivenText] = useState(searchText);
  if (givenText !== searchText) {
    setGivenText(searchText);
    setText(searchText);
  }
  return (
    <View style={styles.bar}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`color-size-group-panel-${kind}`}
        onPress={onToggleGroupPanel}
        style={({ pressed }) => [styles.tool, pressed && styles.pressed]}
      >
        <Icon width={22} height={22} color={normalColors.themePrimary} viewBox="0 0 22 22">
          <Path d="M3 4h16v14H3zM9 4v14" />
        </Icon>
      </Pressable>
      <SearchField
        ref={inputRef}
        value={text}
        onChangeText={next => {
          // The field's own text first, then the caller's, at each keystroke.
          setText(next);
          onChange?.(next);
        }}
        onFocus={onFocus}
        placeholder={t(kind === 'color' ? 'Colour' : 'Size')}
        style={styles.field}
      />
      {canAdd && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`color-size-add-${kind}`}
          accessibilityState={{ disabled: !onAdd }}
          disabled={!onAdd}
          onPress={() => onAdd?.(searchText)}
          style={({ pressed }) => [styles.tool, (pressed || !onAdd) && styles.pressed]}
        >
          <PlusIcon color={normalColors.themePrimary} />
        </Pressable>
      )}
    </View>
  );
}

/**
 * The pressed look also serves for an add button that can't be used.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 4,
    paddingVertical: 5,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
    backgroundColor: normalColors.white,
  },
  tool: { width: 42, height: 40, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
  field: { flex: 1 },
});
