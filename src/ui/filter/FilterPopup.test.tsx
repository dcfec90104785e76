/*
 * Mounts the filter drawer with a single autocomplete inside the providers it needs. It checks
 * that typed text is confirmed without a blur or a chosen suggestion, and that a reset empties
 * both the field and the confirmed value.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { cleanup, fireEvent, render, screen } from '@testing-library/react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { ActualDimensionsProvider } from '../portal/ActualDimensions';
import { OverlayPortal } from '../portal/OverlayPortal';
import { FilterPopup } from './FilterPopup';
import type { FilterPopupConfig } from './filterValues';

const insets = { top: 0, right: 0, bottom: 0, left: 0 };
const configs: FilterPopupConfig[] = [{ type: 'complete', key: 'factory', placeholder: 'Factory' }];
/**
 * One shared object keeps its identity between renders; a new one would make the popup reload its
 * working copy.
 */
const none = {};
const client = new QueryClient();

afterEach(() => {
  cleanup();
  // Kept results would hold up the end of the run.
  client.clear();
});

/**
 * onClose does nothing, so the drawer stays mounted after a confirm and the test can go on with
 * the same field.
 */
function openFilter() {
  const onConfirm = jest.fn();
  render(
    <QueryClientProvider client={client}>
      <SafeAreaInsetsContext value={insets}>
        <ActualDimensionsProvider>
          <OverlayPortal.Host>
            <FilterPopup
              visible={true}
              configs={configs}
              initialValues={none}
              resetValues={none}
              onClose={() => {}}
              onConfirm={onConfirm}
            />
          </OverlayPortal.Host>
        </ActualDimensionsProvider>
      </SafeAreaInsetsContext>
    </QueryClientProvider>,
  );
  return onConfirm;
}

test('a text typed into an autocomplete counts though the button leaves the focus there', () => {
  const onConfirm = openFilter();
  const field = screen.getByPlaceholderText('Factory');
  fireEvent(field, 'focus');
  fireEvent.changeText(field, 'Rossi');
  fireEvent.press(screen.getByText(t('Confirm')));
  // No suggestion was chosen, so the id is empty and the value is the text as typed.
  expect(onConfirm).toHaveBeenLastCalledWith({ factory: { id: '', value: 'Rossi' } });

  fireEvent.press(screen.getByText(t('reset')));
  // The input has to be emptied as well, since unreported text isn't part of the popup's values.
  expect(field.props.value).toBe('');
  fireEvent.press(screen.getByText(t('Confirm')));
  expect(onConfirm).toHaveBeenLastCalledWith({ factory: '' });
});
