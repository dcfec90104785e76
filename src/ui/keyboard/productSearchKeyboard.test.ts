/*
 * Makes writes to the storage fail and checks that the getter still returns the latest choice,
 * then lets one succeed.
 */
import { appKeyValueStorage } from '#/store/keyValueStorage';
import { getAndroidProductSearchKeyboardType, storeProductSearchKeyboardType } from './productSearchKeyboard';

test('the chosen keyboard stays for the other fields, though a full storage may not take it', () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  const store = jest.spyOn(appKeyValueStorage, 'set').mockImplementation(() => {
    throw new Error('Full');
  });
  for (const type of ['default', 'number-pad', 'default'] as const) {
    storeProductSearchKeyboardType(type);
    expect(getAndroidProductSearchKeyboardType()).toBe(type);
  }
  store.mockRestore();
  warn.mockRestore();
  // This write must also clear the choice kept in memory, or the getter would go on returning
  // 'default'.
  storeProductSearchKeyboardType('number-pad');
  expect(getAndroidProductSearchKeyboardType()).toBe('number-pad');
});
