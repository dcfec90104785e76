import { type ComponentType, useEffect, useState } from 'react';
import { BackHandler, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { CustomBackButton, ScreenNavigationHeader } from '#/ui/header/navigationHeader';
import { ChevronRightIcon } from '#/ui/icons/ChevronRightIcon';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { AnchoredParts } from './AnchoredParts';
import { DialogParts } from './DialogParts';
import { FieldParts } from './FieldParts';
import { FilterPart } from './FilterPart';
import { ImageParts } from './ImageParts';
import { NumberParts } from './NumberParts';
import { PickerParts } from './PickerParts';
import { PopupParts } from './PopupParts';
import { SwipeListPart } from './SwipeListPart';
import { SwipeRowParts } from './SwipeRowParts';

const parts: Record<string, ComponentType> = {
  'Fields and autocomplete': FieldParts,
  'Filter drawer': FilterPart,
  'Date and time': PickerParts,
  'Popups and sheets': PopupParts,
  'Popovers and dropdowns': AnchoredParts,
  'Number pads': NumberParts,
  'Swipe list': SwipeListPart,
  'Swipe rows': SwipeRowParts,
  Pictures: ImageParts,
  'Dialogs, switches, states': DialogParts,
};

/** Every part of the UI kit with its main options, for whoever wants to look at them. */
export function UiKitPage() {
  const [name, setName] = useState('');
  const Part = parts[name];
  useEffect(() => {
    if (name === '') return;
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      setName('');
      return true;
    });
    return () => subscription.remove();
  }, [name]);

  return (
    <View style={styles.page}>
      <ScreenNavigationHeader
        title={name || 'UI kit'}
        headerLeft={name ? <CustomBackButton onPress={() => setName('')} /> : null}
      />
      {Part ? (
        <Part />
      ) : (
        <ScrollView>
          {Object.keys(parts).map(part => (
            <Pressable key={part} accessibilityRole="link" onPress={() => setName(part)} style={styles.row}>
              <Text style={styles.name}>{part}</Text>
              <ChevronRightIcon />
            </Pressable>
          ))}
        </ScrollView>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: normalColors.white },
  row: {
    height: 52,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 15,
    borderBottomWidth: 1,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  name: { flex: 1, fontSize: 16 },
});
