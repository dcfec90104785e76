import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { ActionGrid, type MoreActionSheetAction } from '#/ui/sheet/ActionGrid';
import { MoreActionSheet, type MoreActionSheetHandle } from '#/ui/sheet/MoreActionSheet';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { type Answers, askFirst, type Question } from './askFirst';

export interface RowAction extends MoreActionSheetAction {
  /** Once the sheet has gone. */
  run: () => unknown;
  /** Asked before, over the open sheet. */
  question?: Question;
}

export interface ActionGroup {
  title?: string;
  actions: readonly RowAction[];
}

interface Props {
  groups: readonly ActionGroup[];
  /** To the actions' questions, unless they are in the user's language. */
  answers?: Answers;
  /** The sheet has gone. */
  onClosed: () => void;
}

/** What can be done with an order or a part of it. It opens as soon as it is drawn. */
export function RowActionSheet({ groups, answers, onClosed }: Props) {
  const t = useTranslate();
  const { height } = useWindowDimensions();
  const sheet = useRef<MoreActionSheetHandle>(null);

  useEffect(() => {
    const frame = requestAnimationFrame(() => sheet.current?.open());
    return () => cancelAnimationFrame(frame);
  }, []);

  function closeAndRun({ run }: RowAction) {
    sheet.current?.handleClose();
    runAfterStableLayout(() => void run());
  }

  function press(action: RowAction | undefined) {
    if (!action) return;
    if (!action.question) {
      closeAndRun(action);
      return;
    }
    askFirst(action.question, answers ?? { no: t('Cancel'), yes: t('Confirm') }, () => closeAndRun(action));
  }

  return (
    <MoreActionSheet ref={sheet} onClose={() => runAfterStableLayout(onClosed)} popupStyle={styles.sheet}>
      <ScrollView style={[styles.groups, { maxHeight: height * 0.7 }]}>
        {groups.map(({ title, actions }, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the groups of an open sheet stay.
          <View key={at} style={at > 0 && styles.next}>
            {Boolean(title) && <Text style={styles.title}>{title}</Text>}
            <ActionGrid
              actions={actions}
              onPress={({ key }) => press(actions.find(action => action.key === key))}
            />
          </View>
        ))}
      </ScrollView>
    </MoreActionSheet>
  );
}

const styles = StyleSheet.create({
  groups: { width: '100%' },
  next: { marginTop: 8, paddingTop: 12, borderTopWidth: 1, borderTopColor: normalColors.sectionBorderColor },
  title: { fontSize: 16, fontWeight: 'bold', color: normalColors.emphasis },
  sheet: { backgroundColor: normalColors.pageBg, borderTopLeftRadius: 8, borderTopRightRadius: 8 },
});
