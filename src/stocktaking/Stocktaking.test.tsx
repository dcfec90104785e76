/*
 * Follows one product lock through a refused departure, a second departure that leaves the lock
 * behind, and a later visit that frees it. The steps build on each other and must keep their
 * order.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { epcOf } from '#standin/company/tags';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import { lockRecords } from '#standin/server/stocktakingActions';

const company = withSampleCompany();

/**
 * Only the locks of user 7; those of others do not count here.
 */
const ownLocks = () => lockRecords(company.server).filter(({ user_id }) => user_id === '7');

test('the screen closes once its products are free again', async () => {
  const { host, server } = company;
  host.rfid.connect();
  const navigation = await openScreen(company, 'DevScreen');
  act(() => navigation.push('Stocktaking', { defaultWarehouseJson: '{"id":1,"value":"Main"}' }));
  fireEvent.press(await screen.findByText('Scan RFID'));
  await screen.findByText('Stop scanning');
  act(() => void host.rfid.read(epcOf(10, 1, 2, 1)));
  await waitFor(() => expect(ownLocks()).toHaveLength(1));

  // Fails a single reply, so later unlocks can succeed.
  server.behave('/App/appProductLock', { status: 0, info: 'Too busy', times: 1 });
  act(() => navigation.goBack());
  await screen.findByText('Too busy');
  // Two routes mean the stocktaking screen is still open above the first one.
  expect(navigation.getState().routes).toHaveLength(2);

  // A failed unlock is left to the next visit.
  act(() => navigation.goBack());
  await waitFor(() => expect(navigation.getState().routes).toHaveLength(1));
  expect(ownLocks()).toHaveLength(1);

  // The leftover locks are handed to the new visit as JSON, which brings up the popup to confirm.
  act(() => navigation.push('Stocktaking', { lockedProductListJson: JSON.stringify(lockRecords(server)) }));
  fireEvent.press(await screen.findByText('Confirm'));
  await waitFor(() => expect(ownLocks()).toEqual([]));
});
