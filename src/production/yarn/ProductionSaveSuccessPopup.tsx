/*
 * Shows a centred popup after an order has been stored, with its number, if there is one, and the
 * ways to go on. Printing and WeChat call their handlers directly, so the popup stays for a
 * further choice. Detail, list and continue go through `closing`, which first tells the owner to
 * close. The popup keeps no state: whether it shows is decided by `visible` alone.
 */
import { Dimensions, Image, StyleSheet, View } from 'react-native';
import { detailPicture, listPicture, printOrderPicture, wechatPicture } from '#/assets/appPictures';
import { Button } from '#/ui/Button';
import { SaveSuccessIcon } from '#/ui/icons/SaveSuccessIcon';
import { Pressable } from '#/ui/Pressable';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  visible: boolean;
  /** The new order's number. */
  referenceId: string;
  onClose: () => void;
  /** These two leave the popup open. */
  onPrint: () => void;
  onWeChat: () => void;
  /** Also after a tap beside the popup. */
  onDetail: () => void;
  onList: () => void;
  onContinue: () => void;
}

/** Where to go after a new order has been stored. */
export function ProductionSaveSuccessPopup({ visible, referenceId, onClose, ...actions }: Props) {
  // Wraps a handler that leaves the popup. A press on "列表" runs `onClose` and then `onList` in the
  // same call, so a handler can count on the closing having been asked for already. Neither is
  // awaited.
  const closing = (action: () => void) => () => {
    onClose();
    action();
  };
  // Labels serve as React keys and as accessibility labels too, so no two may be equal. Three
  // choices take 99.9% of the row, and the fourth wraps into a second one.
  const choices = [
    { label: '打印', picture: printOrderPicture, onPress: actions.onPrint },
    { label: '微信', picture: wechatPicture, onPress: actions.onWeChat },
    { label: '明细', picture: detailPicture, onPress: closing(actions.onDetail) },
    { label: '列表', picture: listPicture, onPress: closing(actions.onList) },
  ];
  return (
    <AutoHeightCustomPopup
      visible={visible}
      position="center"
      center={true}
      width={Dimensions.get('window').width * 0.7}
      onClose={onClose}
      onMaskPress={actions.onDetail}
      popupStyle={styles.popup}
    >
      <View style={styles.message}>
        <SaveSuccessIcon />
        <Text style={styles.title}>保存成功</Text>
        {referenceId !== '' && <Text style={styles.number}>{referenceId}</Text>}
      </View>
      <View style={styles.choices}>
        {choices.map(({ label, picture, onPress }) => (
          <Pressable
            key={label}
            accessibilityRole="button"
            accessibilityLabel={label}
            pauses={true}
            onPress={onPress}
            style={({ pressed }) => [styles.choice, pressed && styles.pressed]}
          >
            <Image source={picture} style={styles.picture} />
            <Text style={styles.label}>{label}</Text>
          </Pressable>
        ))}
      </View>
      <Button text="继续新增" onPress={closing(actions.onContinue)} style={styles.next} />
    </AutoHeightCustomPopup>
  );
}

/**
 * The button at the bottom has square corners: without `overflow: 'hidden'` they would stick out
 * of the popup's rounded ones.
 */
const styles = StyleSheet.create({
  popup: { overflow: 'hidden', borderRadius: 8, backgroundColor: normalColors.white },
  message: { alignItems: 'center', gap: 8, paddingTop: 20 },
  title: { fontSize: 17, color: normalColors.emphasis },
  number: { fontSize: 15, color: normalColors.grayText },
  choices: { flexDirection: 'row', flexWrap: 'wrap', padding: 8 },
  // At a third a rounded-up pixel would push the third one into the next row.
  choice: { width: '33.3%', alignItems: 'center', gap: 6, paddingVertical: 10 },
  pressed: { opacity: 0.75 },
  picture: { width: 45, height: 45 },
  label: { fontSize: 14, color: normalColors.emphasis },
  next: { minHeight: 48, borderRadius: 0 },
});
