/*
 * Fits the shared `SchemePopup` to sizes and adds a row asking whether the new size is a default
 * one. The popup supplies code, name and group, while the answer to that question is kept here,
 * sent along with them and handed to `onConfirm` with the saved size. Closing sets it back to no.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SchemePopup } from '#/production/SchemePopup';
import { addSizeScheme } from '#/production/schemeRequests';
import { useAppStore } from '#/store/useAppStore';
import { DefaultRadioIndicator } from '#/ui/DefaultRadioIndicator';
import { FormRow } from '#/ui/form/FormRow';
import { formStyles } from '#/ui/form/formStyles';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { textOf } from '#/utils/textOf';

interface Props {
  /** The popup is open while there is one. */
  targetScheme: { sizeCode: string; sizeName: string } | undefined;
  /**
   * `isDefault` is '1' for yes and '2' for no, the same text that was sent.
   */
  onConfirm: (size: { id: string; sizeCode: string; sizeName: string; isDefault: string }) => void;
  onClose: () => void;
}

const texts = {
  code: 'Size number',
  name: 'Size',
  enterName: 'Please enter a size name',
  selectGroup: 'instock_select_size_group',
};

/**
 * Both values are non-empty texts and thus truthy: compare with `YES` or `NO` instead of testing
 * the value by itself.
 */
const YES = '1';
const NO = '2';

/**
 * `size_no` is in the request only where sizes are numbered by hand. Otherwise `false` is spread,
 * which adds no key, so no empty number is sent.
 */
export function AddSizeSchemePopup({ targetScheme, onConfirm, onClose }: Props) {
  const isNumbered = useAppStore(state => textOf(state.fixConfiguration.setauto_size_no) === '2');
  const [isDefault, setDefault] = useState(NO);
  return (
    <SchemePopup
      kind="size"
      texts={texts}
      opened={targetScheme && { code: targetScheme.sizeCode, name: targetScheme.sizeName }}
      isNumbered={isNumbered}
      send={({ code, name, group }) =>
        addSizeScheme({
          size_name: name,
          is_default: isDefault,
          group_name: group,
          ...(isNumbered && { size_no: code }),
        })
      }
      onSaved={({ code, name }, id) =>
        onConfirm({ id: textOf(id), sizeCode: code, sizeName: name, isDefault })
      }
      onClose={() => {
        // The state lives outside the popup's own, so without this a yes could carry over to the
        // next size.
        setDefault(NO);
        onClose();
      }}
    >
      <DefaultRow value={isDefault} onChange={setDefault} />
    </SchemePopup>
  );
}

/**
 * Keeps no state: the mark and the `checked` state both follow `value`, so a press shows only once
 * the owner has taken it.
 */
function DefaultRow({ value, onChange }: { value: string; onChange: (value: string) => void }) {
  const t = useTranslate();
  return (
    <FormRow label="default" style={styles.row}>
      <View accessibilityRole="radiogroup" style={styles.choices}>
        {[YES, NO].map(choice => (
          <Pressable
            key={choice}
            accessibilityRole="radio"
            accessibilityState={{ checked: value === choice }}
            onPress={() => onChange(choice)}
            style={formStyles.tick}
          >
            <DefaultRadioIndicator isOn={value === choice} />
            <Text style={formStyles.tickLabel}>{t(choice === YES ? 'yes' : 'no')}</Text>
          </Pressable>
        ))}
      </View>
    </FormRow>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 52 },
  choices: { flexDirection: 'row', gap: 24 },
});
