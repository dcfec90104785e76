/*
 * Puts three kinds of form field into each row of a list and connects them to one scrolling
 * helper. The hook gets the list's ref and returns props for the view around it, for the list
 * itself and for a spacer at its end, plus the scroll object. Each row asks that object for props
 * under keys of its own, while what is typed stays in the row's state.
 */
import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { getColorNameComplete } from '#/data/autoCompleteSources';
import { PortalFastAutoComplete } from '#/ui/autocomplete/PortalFastAutoComplete';
import { FormRow } from '#/ui/form/FormRow';
import { formStyles } from '#/ui/form/formStyles';
import { SearchRow } from '#/ui/form/SearchRow';
import { TextRow } from '#/ui/form/TextRow';
import type { FormScroll } from '#/ui/keyboard/useFormScroll';
import { useScrolledFields } from '#/ui/keyboard/useScrolledFields';
import { Text } from '#/ui/Text';

/**
 * The names also form the keys of the fields, so two equal names would give their fields the same
 * keys.
 */
const goods = Array.from({ length: 12 }, (_, at) => `Supplier's item ${at + 1}`);

/** A list whose rows have fields of each kind, as the goods of a supplier have them. */
export function FieldListPart() {
  const list = useRef<FlashListRef<string>>(null);
  // The parts belong together: frame goes on the surrounding view, scroller on the list and spacer
  // into its footer. The scroll object is also the list's extraData, as a change of that object
  // alone wouldn't otherwise tell FlashList to render its rows again.
  const { frame, scroller, spacer, scroll } = useScrolledFields({
    scrollable: list,
    fieldHeight: 36,
    gap: 25,
  });
  const [told, setTold] = useState('');
  return (
    <View style={styles.page}>
      <Text testID="told">{told}</Text>
      <View {...frame}>
        <FlashList
          {...scroller}
          ref={list}
          data={goods}
          extraData={scroll}
          renderItem={({ item }) => <Goods name={item} scroll={scroll} tell={setTold} />}
          ListFooterComponent={<View {...spacer} />}
        />
      </View>
    </View>
  );
}

interface GoodsProps {
  name: string;
  scroll: FormScroll;
  tell: (what: string) => void;
}

/**
 * Builds each key from the item's name and the field's, such as "Supplier's item 1-lining". Colour
 * and lining search the same source, and their keys tell them apart.
 */
function Goods({ name, scroll, tell }: GoodsProps) {
  const [color, setColor] = useState('');
  const [lining, setLining] = useState('');
  const [price, setPrice] = useState('');
  return (
    <>
      <Text style={formStyles.sectionTitle}>{name}</Text>
      <FormRow label="color">
        <View style={formStyles.searchField}>
          <PortalFastAutoComplete
            {...scroll.floatingField(`${name}-color`)}
            formKey={`${name}-color`}
            value={color}
            onValueChange={({ value }) => setColor(value)}
            placeholder={`Colour of ${name}`}
            fetchDataApi={getColorNameComplete}
            dropdownFooterLabel="New colour"
            onDropdownFooterPress={text => tell(`${name}: new ${text}`)}
          />
        </View>
      </FormRow>
      <SearchRow
        {...scroll.searchField(`${name}-lining`)}
        label="Lining"
        formKey={`${name}-lining`}
        value={lining}
        onValueChange={({ value }) => setLining(value)}
        placeholder={`Lining of ${name}`}
        fetchDataApi={getColorNameComplete}
      />
      <TextRow
        label="price"
        value={price}
        onChangeText={setPrice}
        placeholder={`Price of ${name}`}
        keyboardType="decimal-pad"
        scrollRequest={scroll.textField(`${name}-price`)}
      />
    </>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
