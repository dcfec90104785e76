/*
 * Shows popups from four positions, a popup with a title bar and form fields, and a sheet of
 * further actions. The popups are controlled by state held here, while the sheet is opened through
 * its ref. The chosen language is shared between the dropdown in the titled popup and the menu in
 * the sheet, so a change in one appears in the other. Events such as a finished opening animation,
 * a confirmation or a pressed action are written to the text of the page.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { missingPicture } from '#/assets/appPictures';
import { getClientNameComplete } from '#/data/autoCompleteSources';
import { AutoComplete } from '#/ui/autocomplete/AutoComplete';
import { CustomDropdown } from '#/ui/dropdown/CustomDropdown';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import type { PopupPosition } from '#/ui/popup/popupMotion';
import { MoreActionSheet, type MoreActionSheetHandle } from '#/ui/sheet/MoreActionSheet';
import { MoreActionSheetMenuContent } from '#/ui/sheet/MoreActionSheetMenuContent';
import { Text } from '#/ui/Text';
import { SampleButton, SamplePage } from './Sample';

/**
 * Mapped twice, once for the buttons and once for the popups, so a position added here gets both.
 */
const positions: PopupPosition[] = ['bottom', 'left', 'right', 'center'];
/**
 * The label doubles as the key, so labels must stay unique. The print menu takes the first three
 * of these, which makes their order matter: Copy, Edit and Share.
 */
const actions = ['Copy', 'Edit', 'Share', 'Return', 'Batch', 'Delete'].map(label => ({
  key: label,
  label,
  icon: missingPicture,
}));

const languages = ['en', 'it', 'zh'].map(key => ({ key, label: key }));

export function PopupParts() {
  const [told, setTold] = useState('');
  // Holds the position of the open popup, or undefined when all four are closed. Opening one
  // therefore hides any other of the four.
  const [open, setOpen] = useState<PopupPosition>();
  // Kept apart from the position above, because this popup has its own button. Only Close and the
  // popup's own onClose reset it; Confirm reports and leaves it open.
  const [isTitled, setTitled] = useState(false);
  const [language, setLanguage] = useState('en');
  // Lives outside the popup's content, so the typed name is kept by this component when the popup
  // closes.
  const [customer, setCustomer] = useState('');
  // Null until the sheet has mounted, hence the optional call in the button's handler.
  const sheet = useRef<MoreActionSheetHandle>(null);
  return (
    <SamplePage told={told}>
      {positions.map(position => (
        <SampleButton key={position} label={`Popup: ${position}`} onPress={() => setOpen(position)} />
      ))}
      {positions.map(position => (
        <AutoHeightCustomPopup
          key={position}
          visible={open === position}
          position={position}
          center={true}
          onClose={() => setOpen(undefined)}
          onOpenAnimationEnd={() => setTold(`${position} is open`)}
        >
          <View style={styles.content}>
            <Text>As high as what it holds.</Text>
            <SampleButton label="Done" onPress={() => setOpen(undefined)} />
          </View>
        </AutoHeightCustomPopup>
      ))}
      <SampleButton label="Popup with a title bar" onPress={() => setTitled(true)} />
      <AutoHeightCustomPopup visible={isTitled} popupStyle={styles.titled} onClose={() => setTitled(false)}>
        <PopupTitleBar
          title="Remark"
          left={{ text: 'Close', onPress: () => setTitled(false) }}
          right={{ text: 'Confirm', onPress: () => setTold('confirmed') }}
        />
        <View style={styles.content}>
          <Text>The bar closes nothing by itself.</Text>
          <CustomDropdown
            actions={languages}
            modelValue={language}
            accessibilityLabel="Language"
            onSelect={({ key }) => setLanguage(key)}
          >
            <Text>{`Language: ${language}`}</Text>
          </CustomDropdown>
          <View style={styles.field}>
            <AutoComplete
              formKey="popup-customer"
              placeholder="Customer in a popup"
              value={customer}
              fetchDataApi={getClientNameComplete}
              onValueChange={({ value }) => setCustomer(value)}
            />
          </View>
        </View>
      </AutoHeightCustomPopup>
      <SampleButton label="More actions" onPress={() => sheet.current?.open()} />
      <MoreActionSheet ref={sheet} onClose={() => setTold('sheet closed')}>
        <MoreActionSheetMenuContent
          primaryActions={[
            { key: 'view', label: 'View' },
            { key: 'next', label: 'Next order', emphasized: true },
          ]}
          actions={actions}
          printActions={actions.slice(0, 3)}
          printTitle="Print"
          language={language}
          onLanguageChange={setLanguage}
          onActionPress={action => setTold(action.label)}
          onPrintActionPress={action => setTold(`print ${action.label}`)}
        />
      </MoreActionSheet>
    </SamplePage>
  );
}

/**
 * The hidden overflow in the titled style clips the bar to the rounded top corners; without it, a
 * child's square background could show past them.
 */
const styles = StyleSheet.create({
  content: { padding: 30, gap: 20 },
  field: { height: 40, borderBottomWidth: StyleSheet.hairlineWidth },
  titled: { overflow: 'hidden', borderTopLeftRadius: 9, borderTopRightRadius: 9 },
});
