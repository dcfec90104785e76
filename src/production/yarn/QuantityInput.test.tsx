/*
 * Types into `QuantityInput` key by key, under a parent that keeps only the parsed number, and
 * checks the text left after blur.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { QuantityInput } from './QuantityInput';
import { quantityOf } from './quantities';

/** As the form does, it keeps a number. */
function Row() {
  const [quantity, setQuantity] = useState('');
  return (
    <QuantityInput
      label="数量"
      quantity={quantity}
      onChange={text => setQuantity(String(quantityOf(text)))}
      onFocus={() => {}}
    />
  );
}

test.each([
  ['12.5', '12.5'],
  ['12,05', '12.05'],
  ['.5', '0.5'],
  ['12.', '12'],
])('%s, typed key by key, counts as %s', (typed, quantity) => {
  // Each key is added to what the field shows now: were the point of "12." lost, "12.5" would end
  // as "125".
  render(<Row />);
  const field = () => screen.getByLabelText('数量');
  for (const key of typed) fireEvent.changeText(field(), field().props.value + key);
  fireEvent(field(), 'blur');
  expect(field().props.value).toBe(quantity);
});
