/*
 * Shows two numbers on buttons that open a number pad, and a weight field with a keypad of its
 * own. Each pad is opened with the current number and a ref to its button, and a commit writes the
 * new number back into state. The quantity's previews and the weight's changes share the told
 * line.
 */
import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { CustomInputPanelProvider } from '#/ui/inputpanel/CustomInputPanelProvider';
import { PseudoNumericInput } from '#/ui/numberpad/PseudoNumericInput';
import { skuQuantityNumberInputConfig } from '#/ui/numberpad/skuQuantityRules';
import { useNumberInputPanel } from '#/ui/numberpad/useNumberInputPanel';
import { Text } from '#/ui/Text';
import { SampleButton, SamplePage } from './Sample';

/**
 * Numbers is a component of its own so that its pad hooks run inside the provider; called here,
 * they would run outside it.
 */
export function NumberParts() {
  return (
    <CustomInputPanelProvider>
      <Numbers />
    </CustomInputPanelProvider>
  );
}

function Numbers() {
  const [told, setTold] = useState('');
  const [quantity, setQuantity] = useState(12);
  const [price, setPrice] = useState(19.9);
  const quantityAnchor = useRef<View>(null);
  const priceAnchor = useRef<View>(null);
  // The shared rules are spread first, so the two callbacks given here win over entries of the
  // same name.
  const quantityPad = useNumberInputPanel({
    ...skuQuantityNumberInputConfig(false, 0),
    onCommit: setQuantity,
    // A preview is just told; the number on the button waits for the commit.
    onPreview: value => setTold(`quantity ${value}`),
  });
  // The bounds match the two messages: 0.5 lies below the minimum of 1 and 501 above the maximum
  // of 500, while the starting price of 19.9 fits.
  const pricePad = useNumberInputPanel({
    rules: { decimalPlaces: 2, min: 1, max: 500 },
    messages: { aboveMaximum: 'At most 500', belowMinimum: 'At least 1' },
    onCommit: setPrice,
  });
  return (
    <SamplePage told={told}>
      <SampleButton
        ref={quantityAnchor}
        label={`Quantity: ${quantity}`}
        onPress={() => quantityPad.open({ value: quantity, anchorRef: quantityAnchor })}
      />
      <SampleButton
        ref={priceAnchor}
        label={`Price: ${price}`}
        onPress={() => pricePad.open({ value: price, anchorRef: priceAnchor, showArrow: true })}
      />
      <Text>A field with a keypad of its own:</Text>
      <PseudoNumericInput
        defaultValue="250"
        decimalPlaces={3}
        selectAllOnFocus={true}
        suffix={<Text>kg</Text>}
        onChangeText={text => setTold(`weight ${text}`)}
        onConfirm={text => setTold(`weight confirmed: ${text}`)}
        testID="weight"
      />
    </SamplePage>
  );
}
