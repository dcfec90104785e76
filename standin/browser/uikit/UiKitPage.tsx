/*
 * Shows a list of UI kit parts and, once one is pressed, that part alone on the same page. One
 * state string does the navigating: empty means the list, anything else is a key of the map of
 * parts and also the header's title. Pressing a row sets it; the header's back button and the
 * hardware back button both empty it again. No navigator is involved, so the component has to
 * listen for the hardware button itself while a part is open.
 */
import { type ComponentType, useEffect, useState } from 'react';
import { BackHandler, ScrollView, StyleSheet, View } from 'react-native';
import { ColorSizeListScreen } from '#/products/ColorSizeListScreen';
import { CustomBackButton, ScreenNavigationHeader } from '#/ui/header/navigationHeader';
import { ChevronRightIcon } from '#/ui/icons/ChevronRightIcon';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { AnchoredParts } from './AnchoredParts';
import { AssociationPart } from './AssociationPart';
import { ButtonParts } from './ButtonParts';
import { CameraPart } from './CameraPart';
import { CartPart } from './CartPart';
import { ColorSizeParts } from './ColorSizeParts';
import { DialogParts } from './DialogParts';
import { FieldListPart } from './FieldListPart';
import { FieldParts } from './FieldParts';
import { FilterPart } from './FilterPart';
import { FloatingFieldParts } from './FloatingFieldParts';
import { ImageParts } from './ImageParts';
import { ListPart } from './ListPart';
import { NumberParts } from './NumberParts';
import { OrderFormParts } from './OrderFormParts';
import { OrderMoreFormPart } from './OrderMoreFormPart';
import { OrderPagePart } from './OrderPagePart';
import { PaymentsPart } from './PaymentsPart';
import { PickerParts } from './PickerParts';
import { PopupParts } from './PopupParts';
import { ProductionTableParts } from './ProductionTableParts';
import { ProductListPart } from './ProductListPart';
import { SelectedProductsPart } from './SelectedProductsPart';
import { SwipeListPart } from './SwipeListPart';
import { SwipeRowParts } from './SwipeRowParts';

/**
 * Each key serves as the row's label, the React key, the header's title and the value held in
 * state, so renaming one changes them all together. Rows appear in the order written here, since
 * no key looks like an integer. An empty key could not be opened, because the empty string stands
 * for the list.
 */
const parts: Record<string, ComponentType> = {
  'Fields and autocomplete': FieldParts,
  'Floating lists': FloatingFieldParts,
  'Fields in a list': FieldListPart,
  'Filter drawer': FilterPart,
  'Date and time': PickerParts,
  'Popups and sheets': PopupParts,
  'Popovers and dropdowns': AnchoredParts,
  'Number pads': NumberParts,
  'Paged list': ListPart,
  'Swipe list': SwipeListPart,
  'Swipe rows': SwipeRowParts,
  Pictures: ImageParts,
  'Camera and scan sounds': CameraPart,
  'Buttons, ticks, collapse': ButtonParts,
  'Dialogs, switches, states': DialogParts,
  'Order form': OrderFormParts,
  'More form': OrderMoreFormPart,
  'Selected products': SelectedProductsPart,
  'Order payments': PaymentsPart,
  'Colours and sizes': ColorSizeParts,
  'Product list': ProductListPart,
  'Colour list': () => <ColorSizeListScreen kind="color" />,
  'Size list': () => <ColorSizeListScreen kind="size" />,
  'Product cart': CartPart,
  'Order page': OrderPagePart,
  'Import association': AssociationPart,
  'Production tables': ProductionTableParts,
};

/** Every part of the UI kit with its main options, for whoever wants to look at them. */
export function UiKitPage() {
  // The empty string matches no key, so the lookup below finds nothing and the list is drawn.
  const [name, setName] = useState('');
  const Part = parts[name];
  useEffect(() => {
    // On the list nothing is registered, so the hardware button keeps whatever effect it has
    // outside this page.
    if (name === '') return;
    // Returning true tells React Native that the press is dealt with; otherwise the press would go
    // on to earlier handlers and could leave the app.
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      setName('');
      return true;
    });
    // Runs when the name changes and when the page unmounts, so no more than one handler of this
    // page is registered at a time.
    return () => subscription.remove();
  }, [name]);

  // List and part replace each other in the tree. Going back therefore unmounts the part and drops
  // its state, and the list starts again from the top.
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
