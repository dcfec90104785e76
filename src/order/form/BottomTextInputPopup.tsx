/*
 * Shows a bottom sheet in which one text is edited and handed over only on confirmation. The outer
 * component controls opening, closing and focus, while an inner editor holds what is being typed.
 * Both header buttons close through the popup's handle, and the caller's `onClose` is passed to
 * the popup alone. A counter of openings serves as the editor's key, so leftover text is gone at
 * the next opening.
 */
import { type ReactNode, type Ref, useRef, useState } from 'react';
import {
  type KeyboardTypeOptions,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { TextInput, type TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { AutoHeightCustomPopup, type AutoHeightCustomPopupHandle } from '#/ui/popup/AutoHeightCustomPopup';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props extends EditorSettings {
  visible: boolean;
  value?: string;
  /** Each time the sheet closes, with or without a confirmation. */
  onClose: () => unknown;
  /**
   * Gets the text exactly as typed: not trimmed, and possibly empty.
   */
  onConfirm: (text: string) => void;
  closeDuration?: number;
  /** Drawn with the content, such as what counts the sheet as open. */
  portalAccessory?: ReactNode;
}

interface EditorSettings {
  /**
   * Also read out as the input's accessibility label.
   */
  title: string;
  /**
   * A translated request for notes when absent; an empty string is kept and shows no hint.
   */
  placeholder?: string;
  maxLength?: number;
  keyboardType?: KeyboardTypeOptions;
  /**
   * True when absent.
   */
  multiline?: boolean;
  /** The button grows with a long text. */
  confirmButtonAutoWidth?: boolean;
  /** Long texts of the buttons shrink. */
  headerButtonTextAutoFit?: boolean;
}

/** A sheet for one longer text, such as a remark. */
export function BottomTextInputPopup(props: Props) {
  const {
    visible,
    value = '',
    onClose,
    onConfirm,
    closeDuration = 220,
    portalAccessory,
    ...settings
  } = props;
  // Height of the sheet: the window's less the top inset and 44, so 800 with an inset of 47 gives
  // 709. It can't fall below 0.
  const window = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const popup = useRef<AutoHeightCustomPopupHandle>(null);
  const input = useRef<TextInputHandle>(null);
  const [openings, setOpenings] = useState({ visible, count: 0 });
  // Set while rendering, so the new key is there before the editor is drawn; the comparison stops
  // this from looping. Only openings count: closed 0, opened 1, closed still 1, opened again 2.
  // Closing therefore keeps the typed text on screen while the sheet goes away.
  if (openings.visible !== visible) setOpenings({ visible, count: openings.count + Number(visible) });

  const close = () => popup.current?.handleClose();
  return (
    <AutoHeightCustomPopup
      ref={popup}
      visible={visible}
      onClose={onClose}
      onOpenAnimationEnd={() => {
        // Whoever adds to a text goes on at its end.
        const end = { start: value.length, end: value.length };
        // With "hello" the caret lands at 5. The check avoids focusing an input whose sheet has
        // been told to close in the meantime.
        if (visible) input.current?.setSelectionAfterLayout(end, { focus: true });
      }}
      overlayOpacity={0.4}
      openDuration={80}
      closeDuration={closeDuration}
      popupStyle={[styles.sheet, { height: Math.max(0, window.height - insets.top - 44) }]}
    >
      {portalAccessory}
      {/* Each opening starts from the value, whatever was left behind. */}
      <TextEditor
        key={openings.count}
        {...settings}
        value={value}
        inputRef={input}
        onClose={close}
        onConfirm={text => {
          // The caller has the text before closing starts. If this throws, the sheet stays open
          // with the text still in it.
          onConfirm(text);
          close();
        }}
      />
    </AutoHeightCustomPopup>
  );
}

interface EditorProps extends EditorSettings {
  value: string;
  inputRef: Ref<TextInputHandle>;
  onClose: () => void;
  onConfirm: (text: string) => void;
}

/**
 * With `multiline` the return key adds a line; without it, return only leaves the input. Neither
 * confirms: that takes the header button.
 */
function TextEditor({
  inputRef,
  value,
  multiline = true,
  confirmButtonAutoWidth = false,
  headerButtonTextAutoFit = false,
  ...props
}: EditorProps) {
  const t = useTranslate();
  const [edited, setEdited] = useState({ from: value, text: value });
  // A `value` that changes while the sheet is open replaces the typed text: "a" typed on to "ab"
  // becomes "c" once the caller passes "c". Typing stores the current `value` as `from`, so
  // keystrokes don't trigger this.
  if (edited.from !== value) setEdited({ from: value, text: value });

  return (
    <>
      <View style={styles.header}>
        <HeaderButton
          text={t('close')}
          onPress={props.onClose}
          fitsText={headerButtonTextAutoFit}
          style={styles.fixedButton}
        />
        <Text
          accessibilityRole="header"
          numberOfLines={1}
          adjustsFontSizeToFit={true}
          minimumFontScale={0.85}
          style={styles.title}
        >
          {props.title}
        </Text>
        <HeaderButton
          text={t('Confirm')}
          onPress={() => props.onConfirm(edited.text)}
          fitsText={headerButtonTextAutoFit}
          isOneLine={confirmButtonAutoWidth}
          style={[styles.confirm, confirmButtonAutoWidth ? styles.growingButton : styles.fixedConfirm]}
        />
      </View>
      <TextInput
        ref={inputRef}
        value={edited.text}
        onChangeText={text => setEdited({ from: value, text })}
        placeholder={props.placeholder ?? t('Please enter notes')}
        placeholderTextColor={normalColors.placeholderGray}
        accessibilityLabel={props.title}
        maxLength={props.maxLength}
        keyboardType={props.keyboardType}
        multiline={multiline}
        submitBehavior={multiline ? 'newline' : 'blurAndSubmit'}
        returnKeyType={multiline ? 'default' : 'done'}
        textAlignVertical={multiline ? 'top' : 'center'}
        style={styles.input}
      />
    </>
  );
}

interface HeaderButtonProps {
  text: string;
  onPress: () => void;
  fitsText: boolean;
  isOneLine?: boolean;
  style: StyleProp<ViewStyle>;
}

/**
 * Either flag keeps the label on one line. The confirm button passes an explicit false for
 * `isOneLine`, which bypasses the default, so `fitsText` is tested again below. Shrinking stops at
 * 0.7 of the font size, 10.5 for 15.
 */
function HeaderButton({ text, onPress, fitsText, isOneLine = fitsText, style }: HeaderButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.headerButton, style, pressed && styles.pressed]}
    >
      <Text
        numberOfLines={isOneLine || fitsText ? 1 : undefined}
        adjustsFontSizeToFit={fitsText}
        minimumFontScale={fitsText ? 0.7 : undefined}
        style={styles.headerButtonText}
      >
        {text}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  sheet: {
    borderTopLeftRadius: 10,
    borderTopRightRadius: 10,
    overflow: 'hidden',
    backgroundColor: normalColors.white,
  },
  header: {
    height: 45,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: normalColors.themePrimary,
  },
  headerButton: { height: '100%', justifyContent: 'center', paddingHorizontal: 12 },
  fixedButton: { width: 72 },
  /** "Confirm" takes all of it. */
  fixedConfirm: { width: 72, paddingLeft: 0 },
  growingButton: { minWidth: 72 },
  confirm: { alignItems: 'flex-end' },
  pressed: { opacity: 0.5 },
  headerButtonText: { color: normalColors.white, fontSize: 15 },
  title: { flex: 1, color: normalColors.white, fontSize: 16, textAlign: 'center' },
  input: {
    height: 198,
    margin: 12,
    paddingHorizontal: 10,
    paddingVertical: 8,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: normalColors.placeholderGray,
    borderRadius: 4,
    color: normalColors.emphasis,
    fontSize: 14,
  },
});
