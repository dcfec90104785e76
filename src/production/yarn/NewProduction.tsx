/*
 * Draws the page on which one yarn order is entered or edited, around a form store from
 * `createYarnForm`. The store holds the order; this component holds the state of the page, such as
 * which popup is open and for which place. `useYarnRecord` loads into the store, the fields, the
 * grid and the process sections change it, and `useYarnFormSave` saves it and calls back here.
 * After that an edit leaves the page, while a new order opens the sheet, from which the next one
 * can be begun.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  Alert,
  Keyboard,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  StyleSheet,
  View,
} from 'react-native';
import Animated, { useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useStore } from 'zustand';
import { useAppActions } from '#/store/useAppStore';
import { Button } from '#/ui/Button';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { HeaderNextButton } from '#/ui/header/HeaderNextButton';
import { CustomBackButton } from '#/ui/header/navigationHeader';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { useRevealFocusedInput } from '#/ui/keyboard/useRevealFocusedInput';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useGoBack } from '#/ui/useGoBack';
import { textOf } from '#/utils/textOf';
import { AddBrandPopup } from './AddBrandPopup';
import { AddColorPopup } from './AddColorPopup';
import { type PickedColor, withAddedColumn, withAddedRow } from './colorGrid';
import { createYarnForm } from './createYarnForm';
import { ProcessSections, type SendOutPlace } from './ProcessSections';
import { useProductionSettings } from './productionSettings';
import { routeBelow } from './routeBelow';
import { type SavedOrder, SavedOrderSheet } from './SavedOrderSheet';
import { SendOutPopup } from './SendOutPopup';
import { useNewRecords } from './useNewRecords';
import { useYarnFormSave } from './useYarnFormSave';
import { useYarnRecord } from './useYarnRecord';
import type { WideTableHandle } from './WideTable';
import { YarnFormFields } from './YarnFormFields';
import { YarnGrid } from './YarnGrid';
import { hasUnsavedChanges, isLookingUp, isProductReadonly, todayOf, withSettings } from './yarnForm';

type Props = ScreenProps<'newProduct'>;

/** A yarn production order: a new one, one to edit, or a new one like another. */
export function NewProduction(props: Props) {
  const { type, id } = props.route.params ?? {};
  // Another `type` or `id` in the route gives another key, so React mounts a fresh form with its
  // own store. Without it, the input and open popups of one order would carry over into the next.
  return <YarnOrderForm key={`${type} ${id}`} {...props} />;
}

/** Below the last field, until a keyboard has told its own height. */
const KEYBOARD_ROOM = 290;
/**
 * Milliseconds from adding a yarn column until the table scrolls to its end. The column is drawn
 * only after the store has changed, so an immediate scroll would stop at the old end.
 */
const COLUMN_DRAWN = 100;
const LEAVES_AFTER = 1000;
/**
 * What the sheet is given before the first save, and again once `onContinue` has begun the next
 * order.
 */
const noOrder: SavedOrder = { id: '', production_order_no: '' };

/**
 * The picked cell together with its place, so that `chooseColor` can put the confirmed colour back
 * into the same row and column.
 */
interface NewColor extends PickedColor {
  rowId: string;
  column: number;
}

function YarnOrderForm({ navigation, route }: Props) {
  const { type, id, onRefresh, onDelete, onComplete, onUpdateProcessList } = route.params ?? {};
  const isEdit = type === 'edit';
  const { showToast } = useAppActions();
  const settings = useProductionSettings();
  // The initializer runs once for each mount, so the store outlives renders. It sees just the
  // first `settings`; later ones reach it through the effect below.
  const [form] = useState(() => createYarnForm(settings, isEdit));
  useEffect(() => form.change(state => withSettings(state, settings)), [form, settings]);
  const { state: loading, load } = useYarnRecord(form, type, textOf(id));
  const newRecords = useNewRecords(form);
  const header = useStore(form, state => state.header);
  const isReadonly = useStore(form, isProductReadonly);
  const isWaiting = useStore(form, isLookingUp);

  // An object rather than a bare id, so that each opening has its own identity. `onClose` clears
  // it only if it is still the same object, and a late close can't shut a popup opened since.
  // `newColor` works the same way.
  const [newBrand, setNewBrand] = useState<{ clientId: string }>();
  const [newColor, setNewColor] = useState<NewColor>();
  const [sendOut, setSendOut] = useState<SendOutPlace>();
  const [savedOrder, setSavedOrder] = useState(noOrder);
  const [isSheetOpen, setSheetOpen] = useState(false);
  const [isEdited, setEdited] = useState(false);
  const goBack = useGoBack(navigation, isEdited ? LEAVES_AFTER : undefined);

  // Runs after an edit has been stored. If this page has focus and the product list lies directly
  // below, the order's detail page takes its place and gets the callbacks passed on. Otherwise the
  // opener is refreshed and `isEdited` is set, which hands `LEAVES_AFTER` to `useGoBack`.
  function leaveEdited() {
    const { record } = form.getState();
    if (record && navigation.isFocused() && routeBelow(navigation) === 'ProductList') {
      navigation.replace('ProductionDetail', {
        id: record.id,
        date: record.production_order_date,
        type: 'edit',
        onDelete,
        onComplete,
        onUpdateProcessList,
      });
      return;
    }
    onRefresh?.();
    setEdited(true);
  }

  const { isSaving, pressSave, beginNext } = useYarnFormSave({
    form,
    isEdit,
    // An edit refreshes the opener in either case, a new order only when it may have been stored
    // after all.
    onLeftUnsaved(mayBeStored) {
      if (isEdit || mayBeStored) onRefresh?.();
    },
    // A stored edit ends the work on this page. A new order stays, and the sheet opens over it
    // with the id and order number from the answer.
    onSaved(answer, hasUnsaved) {
      if (isEdit) {
        if (!hasUnsaved) showToast({ message: '保存成功' });
        leaveEdited();
        return;
      }
      setSavedOrder({ id: textOf(answer.id), production_order_no: textOf(answer.production_order_no) });
      setSheetOpen(true);
      onRefresh?.();
    },
  });

  // Leaves at once if nothing is unsaved, and otherwise asks first. The state is read at the
  // moment of the press, so the latest input counts.
  function pressBack() {
    const leave = () => {
      // A save that is under way tells once it has ended.
      if (isEdit && !isSaving) onRefresh?.();
      goBack();
    };
    if (!hasUnsavedChanges(form.getState())) {
      leave();
      return;
    }
    Alert.alert('确定要退出吗？', undefined, [
      { text: '取消', style: 'cancel' },
      { text: '确定', style: 'destructive', onPress: leave },
    ]);
  }

  const isReady = loading === 'ready';
  // The navigator owns the header, so its buttons must be set again when the values they close
  // over change; otherwise a press would run an outdated `pressBack` or `pressSave`.
  useLayoutEffect(() => {
    // The swipe back is turned off because it would leave without the question that `pressBack`
    // asks.
    navigation.setOptions({
      gestureEnabled: false,
      headerLeft: () => (
        <CustomBackButton onPress={pressBack}>{isEdit ? '编辑生产' : '新生产'}</CustomBackButton>
      ),
      // Saving is barred until loading has ended well and while a save is under way. A lookup in
      // progress shows the button as busy instead.
      headerRight: () => (
        <HeaderNextButton
          label="保存"
          disabled={isSaving || !isReady}
          isBusy={isWaiting}
          onPress={pressSave}
        />
      ),
    });
  }, [navigation, isEdit, isSaving, isReady, isWaiting, pressBack, pressSave]);

  const table = useRef<WideTableHandle>(null);
  // The scroll position, and the height of all that stands above the grid. Both go to YarnGrid as
  // `page`; being shared values, they change during a scroll without a render of this page.
  const offset = useSharedValue(0);
  const heightAbove = useSharedValue(0);
  const keyboard = useInputKeyboard();
  const { scrollViewRef, contentRef, ...scrolling } = useRevealFocusedInput({
    align: 'nearest',
    animated: false,
  });
  const { reveal, clearActiveTarget, keyboardHeight, overlaySpacerHeight } = scrolling;
  const fields = { reveal, clearActiveTarget };
  // Room kept below the last field, which only ever grows. It starts at 290; a keyboard of 336
  // raises it to 336, and it stays there when the keyboard closes, so the content doesn't shrink
  // under the user. Setting it during render makes React render again at once, and the condition
  // is false by then, so there is no loop.
  const [keyboardRoom, setKeyboardRoom] = useState(KEYBOARD_ROOM);
  if (keyboardHeight > keyboardRoom) setKeyboardRoom(keyboardHeight);

  // Reanimated passes the scroll data itself, while `scrolling.onScroll` takes a React Native
  // event, so the data is wrapped in `nativeEvent` again.
  const afterScroll = (nativeEvent: NativeScrollEvent) =>
    scrolling.onScroll({ nativeEvent } as NativeSyntheticEvent<NativeScrollEvent>);
  // Runs on the UI thread, where `offset` can follow the finger directly. `afterScroll` is an
  // ordinary JavaScript function and has to be scheduled on the React Native thread.
  const onScroll = useAnimatedScrollHandler(event => {
    offset.set(event.contentOffset.y);
    scheduleOnRN(afterScroll, event as NativeScrollEvent);
  });

  return (
    <View style={styles.page}>
      <Animated.ScrollView
        ref={scrollViewRef}
        onScroll={onScroll}
        onContentSizeChange={scrolling.onContentSizeChange}
        scrollEventThrottle={16}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="none"
        showsVerticalScrollIndicator={false}
      >
        <View
          ref={contentRef}
          collapsable={false}
          style={{ paddingBottom: Math.max(keyboardRoom, overlaySpacerHeight) }}
        >
          <View onLayout={({ nativeEvent }) => heightAbove.set(nativeEvent.layout.height)}>
            <YarnFormFields
              form={form}
              reveal={fields}
              keyboard={keyboard.field}
              newRecords={newRecords}
              onNewBrand={() => setNewBrand({ clientId: header.client.id })}
            />
            <View style={styles.title}>
              <Text style={styles.titleText}>计划生产</Text>
              {!isReadonly && (
                <AddButton
                  text="+纱线列"
                  onPress={() => {
                    // The column goes into the store first and the scroll waits for it to be
                    // drawn. If the table has gone by then, `?.` makes the timer do nothing.
                    form.change(withAddedColumn);
                    setTimeout(() => table.current?.scrollToEnd(), COLUMN_DRAWN);
                  }}
                />
              )}
            </View>
          </View>
          <View style={styles.grid}>
            <YarnGrid
              tableRef={table}
              form={form}
              page={{ offset, heightAbove }}
              reveal={fields}
              keyboard={keyboard.field}
              onNewCloth={newRecords.openNewCloth}
              onNewColor={(rowId, column) => {
                // Takes the cell as it is in the store at the press. If the row or the column no
                // longer exists, no popup opens.
                const cell = form.getState().rows.find(row => row.id === rowId)?.products[column];
                if (cell) setNewColor({ ...cell, rowId, column });
              }}
            />
          </View>
          {!isReadonly && (
            <View style={styles.addRow}>
              <AddButton text="+ 颜色行" onPress={() => form.change(withAddedRow)} />
            </View>
          )}
          <View style={styles.title}>
            <Text style={styles.titleText}>工序</Text>
          </View>
          <ProcessSections form={form} reveal={fields} newRecords={newRecords} onOpen={setSendOut} />
        </View>
      </Animated.ScrollView>
      <InputKeyboardToolbar keyboard={keyboard} portal={true} />
      <LoadingOverlay visible={loading === 'loading'} />
      {typeof loading === 'object' && (
        <LoadingOverlay visible={true} errorText={loading.failure} onRefresh={load} />
      )}

      <SendOutPopup
        form={form}
        newRecords={newRecords}
        opened={sendOut}
        onClose={() => setSendOut(undefined)}
      />
      <AddBrandPopup
        visible={newBrand !== undefined}
        client={newBrand?.clientId ?? ''}
        brandName={header.brand}
        onConfirm={({ brandName, images }) =>
          newBrand && form.takeNewBrand(newBrand.clientId, brandName, images)
        }
        onClose={() => setNewBrand(current => (current === newBrand ? undefined : current))}
      />
      <AddColorPopup
        targetScheme={newColor}
        onConfirm={color => newColor && form.chooseColor(newColor.rowId, newColor.column, color)}
        onClose={() => setNewColor(current => (current === newColor ? undefined : current))}
      />
      <SavedOrderSheet
        visible={isSheetOpen}
        order={savedOrder}
        today={todayOf({ settings })}
        navigation={navigation}
        onRefresh={onRefresh}
        onClose={() => setSheetOpen(false)}
        onContinue={() => {
          // The same page serves for the next order: the store begins anew, the saved number is
          // dropped, and the view jumps back to the first field.
          beginNext();
          setSavedOrder(noOrder);
          scrollViewRef.current?.scrollTo({ y: 0, animated: false });
        }}
      />
    </View>
  );
}

/**
 * Dismisses the keyboard itself, because the scroll view around it leaves the keyboard open on a
 * handled press.
 */
function AddButton({ text, onPress }: { text: string; onPress: () => void }) {
  return (
    <Button
      text={text}
      outlined={true}
      onPress={() => {
        Keyboard.dismiss();
        onPress();
      }}
      style={styles.add}
      textStyle={styles.addText}
    />
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: normalColors.white },
  title: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 10,
  },
  titleText: { fontSize: 16, fontWeight: 'bold', color: normalColors.emphasis },
  grid: { marginHorizontal: 10 },
  add: { minHeight: 36 },
  addText: { fontSize: 14 },
  addRow: { padding: 10 },
});
