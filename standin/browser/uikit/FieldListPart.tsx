import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { getColorNameComplete } from '#/data/autoCompleteSources';
import { AutoComplete } from '#/ui/autocomplete/AutoComplete';
import { PortalFastAutoComplete } from '#/ui/autocomplete/PortalFastAutoComplete';
import { FormRow } from '#/ui/form/FormRow';
import { formStyles } from '#/ui/form/formStyles';
import { TextInput } from '#/ui/input/TextInput';
import { type FormScroll, useFormScroll } from '#/ui/keyboard/useFormScroll';
import { Text } from '#/ui/Text';

const goods = Array.from({ length: 12 }, (_, at) => `Supplier's item ${at + 1}`);

/** A list whose rows have fields of each kind, as the goods of a supplier have them. */
export function FieldListPart() {
  const list = useRef<FlashListRef<string>>(null);
  const { page, ...scroll } = useFormScroll({ scrollable: list, fieldHeight: 36, gap: 25 });
  const [told, setTold] = useState('');
  return (
    <View style={styles.page}>
      <Text testID="told">{told}</Text>
      <View
        ref={page}
        collapsable={false}
        onLayout={scroll.onPageLayout}
        onTouchStart={scroll.onPageTouch}
        style={styles.page}
      >
        <FlashList
          ref={list}
          data={goods}
          extraData={scroll}
          renderItem={({ item }) => <Goods name={item} scroll={scroll} tell={setTold} />}
          keyboardShouldPersistTaps="handled"
          scrollEnabled={scroll.isScrollEnabled}
          scrollEventThrottle={16}
          onScroll={scroll.onScroll}
          ListFooterComponent={<View {...scroll.spacer} />}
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
      <FormRow label="Lining">
        <View style={formStyles.searchField}>
          <AutoComplete
            {...scroll.searchField(`${name}-lining`)}
            formKey={`${name}-lining`}
            value={lining}
            onValueChange={({ value }) => setLining(value)}
            placeholder={`Lining of ${name}`}
            fetchDataApi={getColorNameComplete}
          />
        </View>
      </FormRow>
      <FormRow label="price">
        <TextInput
          value={price}
          onChangeText={setPrice}
          placeholder={`Price of ${name}`}
          keyboardType="decimal-pad"
          scrollRequest={scroll.textField(`${name}-price`)}
          style={formStyles.input}
        />
      </FormRow>
    </>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
