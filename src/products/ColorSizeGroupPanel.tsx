/*
 * A narrow side panel offers the groups by which colours or sizes can be filtered, and reports the
 * chosen one through `onSelect`. Two fixed entries, the ticked options and all of them, stand
 * above a scrolling list that begins with the unclassified group. While options are being moved,
 * the same list serves to pick their destination, and the rest of the panel is masked. The panel
 * keeps no selection of its own: the parent decides what a press means.
 */
import { memo } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { COLOR_SIZE_SELECTED_GROUP_KEY } from './colorSizeList';
import { DarkMask } from './DarkMask';

interface Props {
  groups: readonly { name: string }[];
  /** Empty for all. */
  selectedGroupName: string;
  /** The ticked options are to go into one of the groups. */
  isMoving: boolean;
  canManage: boolean;
  onSelect: (groupName: string) => void;
  /**
   * Without it the button for managing stays visible but disabled, provided `canManage` is set.
   */
  onManage?: () => void;
}

const NARROWEST = 82;

/**
 * A fifth of the window, but at least `NARROWEST`: a width of 360 gives 72 and so 82, a width of
 * 600 gives 120. It follows rotation and resizing.
 */
export function useGroupPanelWidth(): number {
  return Math.max(NARROWEST, Math.round(useWindowDimensions().width * 0.2));
}

export function ColorSizeGroupPanel({
  groups,
  selectedGroupName,
  isMoving,
  canManage,
  onSelect,
  onManage,
}: Props) {
  const t = useTranslate();
  const width = useGroupPanelWidth();
  const unclassified = t('unclassified');
  // The unclassified entry is put in front of the list separately. Left in here, it would show
  // twice and repeat a React key; for the same reason the other names must be distinct.
  const names = groups.map(({ name }) => name).filter(name => name !== '' && name !== unclassified);
  // These values share one space with the group names, so no group may be called like the key, and
  // the empty text stands for all. The labels aren't translated and stay the same in every
  // language.
  const fixed = [
    { value: COLOR_SIZE_SELECTED_GROUP_KEY, text: t('selected'), label: 'selected' },
    { value: '', text: t('all'), label: 'all' },
  ];
  // During a move no group is highlighted, since the filter's group isn't the destination. The
  // unclassified button reports its translated text as the value, like any other name.
  return (
    <View style={[styles.panel, { width }]}>
      <View>
        {fixed.map(({ value, text, label }) => (
          <ColorSizeGroupButton
            key={value}
            value={value}
            text={text}
            label={`color-size-group-${label}`}
            isSelected={value === selectedGroupName}
            onPress={onSelect}
          />
        ))}
        {isMoving && <DarkMask />}
      </View>
      <ScrollView keyboardShouldPersistTaps="handled" showsVerticalScrollIndicator={false}>
        {[unclassified, ...names].map(name => (
          <ColorSizeGroupButton
            key={name}
            value={name}
            text={name}
            label={`color-size-group-${name}`}
            isSelected={!isMoving && name === selectedGroupName}
            onPress={onSelect}
          />
        ))}
      </ScrollView>
      {canManage && (
        <View>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="color-size-group-manage"
            disabled={!onManage || isMoving}
            onPress={onManage}
            style={({ pressed }) => [styles.manage, pressed && styles.pressed]}
          >
            <Text numberOfLines={1} adjustsFontSizeToFit={true} style={[styles.text, styles.selectedText]}>
              {t('manage')}
            </Text>
          </Pressable>
          {isMoving && <DarkMask />}
        </View>
      )}
    </View>
  );
}

interface ButtonProps {
  value: string;
  text: string;
  label: string;
  isSelected: boolean;
  onPress: (value: string) => void;
}

/**
 * Takes the value apart from the handler, so one `onPress` serves all buttons. `memo` saves
 * renders only while the parent passes the same function each time.
 */
const ColorSizeGroupButton = memo(function ColorSizeGroupButton({
  value,
  text,
  label,
  isSelected,
  onPress,
}: ButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-selected={isSelected}
      onPress={() => onPress(value)}
      style={({ pressed }) => [styles.group, isSelected && styles.selected, pressed && styles.pressed]}
    >
      <Text
        numberOfLines={2}
        adjustsFontSizeToFit={true}
        minimumFontScale={0.65}
        style={[styles.text, isSelected && styles.selectedText]}
      >
        {text}
      </Text>
    </Pressable>
  );
});

const styles = StyleSheet.create({
  panel: { backgroundColor: normalColors.pageBg },
  group: { minHeight: 46, justifyContent: 'center', paddingHorizontal: 3, paddingVertical: 4 },
  selected: { backgroundColor: normalColors.white },
  pressed: { opacity: 0.6 },
  text: { fontSize: 13, textAlign: 'center', color: '#333' },
  selectedText: { color: normalColors.themePrimary },
  manage: {
    height: 48,
    justifyContent: 'center',
    paddingHorizontal: 6,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.sectionBorderColor,
  },
});
