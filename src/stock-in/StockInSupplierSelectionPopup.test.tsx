/*
 * Walks the supplier popup through one long session against the sample company: picking a row,
 * creating a supplier three times and closing before the last answer. The steps share one mock and
 * one typed search text, so their order matters and the call counts add up from step to step.
 * Notices of the host are emitted by hand.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { withSampleCompany } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { StockInSupplierSelectionPopup } from './StockInSupplierSelectionPopup';

const company = withSampleCompany();

test('a supplier is found by name, or created on a page of the host', async () => {
  const onSelect = jest.fn();
  const popup = (visible: boolean) => (
    <TestScreen>
      <StockInSupplierSelectionPopup visible={visible} onClose={() => {}} onSelect={onSelect} />
    </TestScreen>
  );
  const tell = (notice: object) => act(async () => company.host.emit('NativeNotNewFactory', notice));
  render(popup(true));
  // Add hasn't been pressed, so there is no request to answer. The exact list of calls below would
  // show an extra entry if this notice were taken.
  await tell({ factoryID: 9, factoryName: 'Nobody asked' });
  fireEvent.press(await screen.findByRole('button', { name: 'Ricci Knit 10' }));
  expect(onSelect.mock.calls).toEqual([[expect.objectContaining({ id: '100010' })]]);

  // The blanks around the name must be gone by the time it comes back as comp_name.
  fireEvent.changeText(screen.getByPlaceholderText('Search'), ' Nuova ');
  await screen.findByText('No data');
  fireEvent.press(screen.getByRole('button', { name: 'Add' }));
  await waitFor(() => expect(company.host.calls.some(({ method }) => method === 'openUrl')).toBe(true));
  // A notice without an id must leave the request standing, or the next one would find nothing to
  // answer.
  await tell({ factoryName: 'Without an id' });
  await tell({ factoryID: 900, currencyID: 2 });
  // The phone doesn't have it yet.
  await waitFor(() =>
    expect(onSelect.mock.calls.at(-1)).toEqual([
      { id: '900', comp_name: 'Nuova', currency_id: '2' },
      { closeWithoutAnimation: true },
    ]),
  );
  // Counts the picked row and the created supplier; the two ignored notices add nothing.
  expect(onSelect).toHaveBeenCalledTimes(2);

  // Told without the currency in which the supplier is paid.
  company.server.database.run(`INSERT INTO company (id, comp_name, comp_type, currency_id, to_hide) VALUES (902, 'Nuova', 2, 3, 1);
    INSERT INTO factory_class_info (factory_id, factory_class_id) VALUES (902, 1)`);
  // The popup is still drawn as visible and the search text is still there, so this asks for
  // "Nuova" again.
  fireEvent.press(screen.getByRole('button', { name: 'Add' }));
  await tell({ factoryID: 902 });
  // Currency 3 stands only in the row inserted above, so it proves that the record was looked up
  // and not just pieced together from the notice.
  await waitFor(() =>
    expect(onSelect.mock.lastCall?.[0]).toEqual({ id: '902', comp_name: 'Nuova', currency_id: '3' }),
  );
  expect(onSelect).toHaveBeenCalledTimes(3);

  // Closed before the phone has answered.
  fireEvent.press(screen.getByRole('button', { name: 'Add' }));
  // Notice and closing share one act, so that the popup closes while the look-up is still under
  // way.
  await act(async () => {
    company.host.emit('NativeNotNewFactory', { factoryID: 901 });
    screen.rerender(popup(false));
  });
  // Gives the look-up real time to end; without the wait the count would hold simply because
  // nothing had happened yet.
  await act(() => new Promise(resolve => setTimeout(resolve, 200)));
  expect(onSelect).toHaveBeenCalledTimes(3);
});
