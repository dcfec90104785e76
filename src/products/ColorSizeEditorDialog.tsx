/*
 * A modal form collects the number, name, group and, for a size, the default mark of one option,
 * and hands them trimmed to `onSave`. The dialog lives around a keyed `Editor`, whose fields start
 * from the given option and then belong to the form. Saving checks the required fields, shows a
 * short message when one is empty, and ignores further taps until the promise of `onSave` settles.
 * While a group is typed, a list of matching names hangs below its field, placed by measuring the
 * field and the surrounding layer in the window. The caller closes the dialog; the form itself
 * doesn't.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { Dimensions, Keyboard, Modal, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { failureMessage } from '#/network/failureMessage';
import { useAppStore } from '#/store/useAppStore';
import { type DropdownLayout, dropdownLayout } from '#/ui/anchored/dropdownLayout';
import { hasSize, measureView } from '#/ui/anchored/useAnchorFrame';
import { Button } from '#/ui/Button';
import { SearchIcon } from '#/ui/icons/SearchIcon';
import { TextInput, type TextInputProps } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { ToastHost } from '#/ui/toast/ToastHost';
import { matchingGroups } from './groupRows';
import type { ColorSizeKind, ColorSizeOption, ColorSizeOptionDraft } from './productTypes';

/**
 * Every member may be absent: a new option may carry just a proposed name, and the form fills the
 * rest with empty texts.
 */
type EditedOption = Partial<ColorSizeOption>;

interface EditorProps {
  kind: ColorSizeKind;
  /** Without an id it is a new one. */
  option: EditedOption;
  /** Proposed while the group is typed. */
  groups?: readonly string[];
  /** The company gives its numbers itself. */
  showCode?: boolean;
  /** Stores it, tells of a failure, and closes the dialog after a success. */
  onSave: (draft: ColorSizeOptionDraft) => unknown;
}

interface Props extends EditorProps {
  visible: boolean;
  onRequestClose: () => void;
}

/**
 * In milliseconds, counted from the latest message.
 */
const MESSAGE_DURATION = 1800;
/**
 * Both the height of a row and, times `GROUPS_SHOWN`, the most the list may take: 4 × 40 = 160.
 * Longer lists scroll.
 */
const GROUP_HEIGHT = 40;
const GROUPS_SHOWN = 4;

/** Adds or changes one colour or size. */
export function ColorSizeEditorDialog({ visible, onRequestClose, ...editor }: Props) {
  const t = useTranslate();

  // Going back takes two steps while the keyboard is up: the first hides it, which closes the
  // proposals too, and the second closes the dialog. A tap on the backdrop closes at once.
  function goBack(): void {
    if (Keyboard.isVisible()) Keyboard.dismiss();
    else onRequestClose();
  }

  return (
    <Modal
      visible={visible}
      transparent={true}
      animationType="fade"
      statusBarTranslucent={true}
      onRequestClose={goBack}
    >
      <Pressable accessibilityLabel={t('close')} onPress={onRequestClose} style={styles.backdrop} />
      {/* Another option begins anew. */}
      <Editor key={JSON.stringify([editor.kind, editor.option])} {...editor} />
      <ToastHost />
    </Modal>
  );
}

/**
 * The option is read into state only on mounting. A later option reaches the fields because the
 * key is its JSON text: different content mounts a fresh form, while an equal copy from a new
 * render of the parent keeps what was typed.
 */
function Editor({ kind, option, groups = [], showCode = false, onSave }: EditorProps) {
  const t = useTranslate();
  const [code, setCode] = useState(option.code ?? '');
  const [name, setName] = useState(option.name ?? '');
  const [groupName, setGroupName] = useState(option.groupName ?? '');
  const [isDefault, setDefault] = useState(option.isDefault === '1');
  const [isGroupOpen, setGroupOpen] = useState(false);
  // An object, not a bare text: the same complaint twice in a row is then a new value, so the
  // timer effect runs again and the message gets its full time.
  const [message, setMessage] = useState<{ text: string }>();
  // A ref changes at once, whereas state would still hold the old value for a second tap that
  // comes before the next render.
  const isSaving = useRef(false);
  const layer = useRef<View>(null);
  const groupField = useRef<View>(null);
  const [isKeyboardShown, setKeyboardShown] = useState(false);

  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', () => setKeyboardShown(true));
    // The proposals go with the keyboard, however it was hidden.
    const hidden = Keyboard.addListener('keyboardDidHide', () => {
      setKeyboardShown(false);
      setGroupOpen(false);
    });
    // That of the search behind would close a moment later, and the dialog move away from under the finger.
    Keyboard.dismiss();
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, []);
  // A newer message, or unmounting, clears the running timer, so an old one can't wipe out a
  // message that has just appeared.
  useEffect(() => {
    if (!message) return undefined;
    const timer = setTimeout(() => setMessage(undefined), MESSAGE_DURATION);
    return () => clearTimeout(timer);
  }, [message]);

  // Worked out anew on each render from the text typed so far. Blank names are left out, as they
  // would make empty rows, and each name is its own text to match.
  const proposed = matchingGroups(
    groups.filter(group => group.trim() !== ''),
    groupName,
    group => group,
  );
  const nameLabel = t(kind === 'color' ? 'Colour' : 'Size');

  // Checks, builds the draft and passes it on. The ref is set only once the checks have passed, so
  // a form with an empty field can be corrected and saved right away.
  function save(): void {
    // Two quick taps would store it twice.
    if (isSaving.current) return;
    Keyboard.dismiss();
    setGroupOpen(false);
    // Names one field at a time, the number first. With both empty and `showCode` on, the message
    // is about the number; without `showCode` the number is never asked for.
    const missing = showCode && code.trim() === '' ? t('number') : name.trim() === '' ? nameLabel : '';
    if (missing !== '') {
      setMessage({ text: `${missing}: ${t('Can not be empty')}` });
      return;
    }
    // `id` and `lockVersion` pass through unchanged and are undefined for a new option. The number
    // is a member only if it was shown, the default mark only for a size: a size set to "no" gives
    // `isDefault: '2'`, a colour has no such member.
    const draft: ColorSizeOptionDraft = {
      id: option.id,
      kind,
      name: name.trim(),
      groupName: groupName.trim(),
      lockVersion: option.lockVersion,
      ...(showCode && { code: code.trim() }),
      ...(kind === 'size' && { isDefault: isDefault ? '1' : '2' }),
    };
    isSaving.current = true;
    // Calling `onSave` inside `then` turns even an error thrown synchronously into a rejection,
    // which is shown as a message. A caller that catches its own failures, as the list screen
    // does, tells of them itself.
    Promise.resolve(draft)
      .then(onSave)
      .catch(error => setMessage({ text: failureMessage(error, 'request_failed') }))
      .finally(() => {
        // Released after a failure as well, so that the user can try again.
        isSaving.current = false;
      });
  }

  // Moving to another field keeps the keyboard up, so its hiding can't be relied on to close the
  // list.
  const closeGroups = () => setGroupOpen(false);
  // `box-none` lets taps beside the dialog reach the backdrop underneath. `collapsable={false}`
  // keeps this view and the one around the group field as native views on Android; both are
  // measured to place the proposals.
  return (
    <View
      ref={layer}
      collapsable={false}
      accessibilityViewIsModal={true}
      pointerEvents="box-none"
      style={[styles.layer, isKeyboardShown && styles.raised]}
    >
      <View style={styles.dialog}>
        {showCode && (
          <Field
            label={t('number')}
            required={true}
            value={code}
            onChangeText={setCode}
            onFocus={closeGroups}
          />
        )}
        <Field label={nameLabel} required={true} value={name} onChangeText={setName} onFocus={closeGroups} />
        {kind === 'size' && (
          <View style={styles.row}>
            <Text style={styles.label}>{t('default')}</Text>
            {[true, false].map(choice => (
              <Button
                key={String(choice)}
                text={t(choice ? 'yes' : 'no')}
                outlined={choice !== isDefault}
                onPress={() => setDefault(choice)}
                style={styles.choice}
              />
            ))}
          </View>
        )}
        <View ref={groupField} collapsable={false}>
          <Field
            label={t('grouping')}
            value={groupName}
            onChangeText={text => {
              setGroupName(text);
              // Picking a name closes the list while the field may keep its focus, so typing has
              // to open it again; `onFocus` wouldn't fire.
              setGroupOpen(true);
            }}
            onFocus={() => setGroupOpen(true)}
            suffix={<SearchIcon width={18} height={18} />}
          />
        </View>
        <Button text={t('Preservation')} onPress={save} style={styles.save} />
      </View>
      {isGroupOpen && proposed.length > 0 && (
        <GroupProposals
          anchor={groupField}
          layer={layer}
          groups={proposed}
          onPick={group => {
            setGroupName(group);
            setGroupOpen(false);
          }}
        />
      )}
      {message && (
        <View pointerEvents="none" style={styles.messageLayer}>
          <Text accessibilityRole="alert" style={styles.message}>
            {message.text}
          </Text>
        </View>
      )}
    </View>
  );
}

interface FieldProps extends TextInputProps {
  label: string;
  required?: boolean;
}

/**
 * A labelled row whose label also serves as the accessibility label. Props of the caller can
 * override `selectTextOnFocus` and `autoCorrect`, but not the two styles, which come after the
 * spread.
 */
function Field({ label, required = false, ...input }: FieldProps) {
  return (
    <View style={styles.row}>
      <Text style={styles.label}>
        {label}
        {required && <Text style={styles.required}> *</Text>}
      </Text>
      <TextInput
        accessibilityLabel={label}
        selectTextOnFocus={true}
        autoCorrect={false}
        {...input}
        containerStyle={styles.input}
        style={[styles.input, styles.text]}
      />
    </View>
  );
}

interface GroupProposalsProps {
  anchor: RefObject<View | null>;
  layer: RefObject<View | null>;
  groups: readonly string[];
  onPick: (group: string) => void;
}

/** Hangs below the field, clear of the keyboard, and follows it when the dialog moves. */
function GroupProposals({ anchor, layer, groups, onPick }: GroupProposalsProps) {
  // Undefined until the first measurement has come back; drawing earlier would show the list in a
  // wrong place.
  const [layout, setLayout] = useState<DropdownLayout>();
  // The navigation bar's height isn't in that of the keyboard above it.
  const covered = useAppStore(state => state.ui.keyboardHeight) + useSafeAreaInsets().bottom;

  // Measures in the next frame, and again when the covered height changes. Cancelling the frame
  // stops only a callback that hasn't begun; `isWanted` drops the answer of a measurement already
  // under way.
  useEffect(() => {
    let isWanted = true;
    const frame = requestAnimationFrame(async () => {
      const place = await placeBelow(anchor.current, layer.current, covered);
      if (isWanted) setLayout(place);
    });
    return () => {
      isWanted = false;
      cancelAnimationFrame(frame);
    };
  }, [anchor, layer, covered]);

  if (!layout) return null;
  return (
    <ScrollView keyboardShouldPersistTaps="handled" style={[styles.proposals, layout]}>
      {groups.map(group => (
        <Pressable
          key={group}
          accessibilityRole="menuitem"
          onPress={() => onPick(group)}
          style={({ pressed }) => [styles.proposal, pressed && styles.pressed]}
        >
          <Text numberOfLines={1} style={styles.text}>
            {group}
          </Text>
        </Pressable>
      ))}
    </ScrollView>
  );
}

/**
 * Gives the list's place relative to the layer, or undefined when either view can't be measured or
 * the field has no size yet.
 */
async function placeBelow(
  anchor: View | null,
  layer: View | null,
  coveredOfScreen: number,
): Promise<DropdownLayout | undefined> {
  const [field, window] = await Promise.all([measureView(anchor), measureView(layer)]);
  if (!field || !window || !hasSize(field)) return undefined;
  // Some phones shrink the dialog's window for the keyboard themselves.
  const covered = Math.max(0, coveredOfScreen - (Dimensions.get('screen').height - window.height));
  // The list is positioned inside the layer, so the layer's own origin is taken off: a field at y
  // 300 in a layer at y 24 hangs from 276. With a screen of 800 and 300 covered, a window of 800
  // keeps 500 usable; one already shrunk to 500 has 300 - (800 - 500) = 0 covered and keeps all
  // its 500.
  return dropdownLayout(
    { ...field, x: field.x - window.x, y: field.y - window.y },
    { width: window.width, height: window.height - covered },
    {
      align: 'left',
      placement: 'bottom',
      minWidth: 0,
      maxHeight: GROUPS_SHOWN * GROUP_HEIGHT,
      offsetY: 2,
      matchAnchorWidth: true,
    },
  );
}

/**
 * `proposals` is absolute because its place comes from the measured layout, and `flexGrow: 0`
 * keeps a short list no taller than its rows.
 */
const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0, 0, 0, 0.5)' },
  layer: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  /** Clear of the keyboard. */
  raised: { justifyContent: 'flex-start', paddingTop: 127.5 },
  dialog: { width: 300, borderRadius: 6, overflow: 'hidden', backgroundColor: normalColors.white },
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  label: { flexShrink: 0, marginRight: 'auto', fontSize: 15, color: normalColors.grayText },
  required: { color: normalColors.danger },
  input: { flex: 1, height: 48, paddingVertical: 0, textAlign: 'right' },
  text: { fontSize: 15, color: normalColors.emphasis },
  choice: { minHeight: 32, minWidth: 64 },
  save: { minHeight: 46, borderRadius: 0 },
  proposals: {
    position: 'absolute',
    flexGrow: 0,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: normalColors.placeholderGray,
    borderRadius: 4,
    backgroundColor: normalColors.white,
    elevation: 8,
    boxShadow: '0 4px 8px rgba(0, 0, 0, 0.2)',
  },
  proposal: { height: GROUP_HEIGHT, justifyContent: 'center', paddingHorizontal: 12 },
  pressed: { backgroundColor: normalColors.pageBg },
  messageLayer: { position: 'absolute', top: '42%', left: 0, right: 0, alignItems: 'center' },
  message: {
    maxWidth: 240,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: 6,
    overflow: 'hidden',
    backgroundColor: 'rgba(0, 0, 0, 0.75)',
    fontSize: 14,
    textAlign: 'center',
    color: normalColors.white,
  },
});
