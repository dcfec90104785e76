/*
 * Runs the customer hook against the sample company's data, first through its pages and then
 * through two quick keyword changes.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { withSampleCompany } from '#standin/jest/host';
import { useReturnOrderCustomers } from './useReturnOrderCustomers';

withSampleCompany();

test('all customers come page by page, and those of the latest keyword once the user pauses', async () => {
  const { result, rerender } = renderHook(useReturnOrderCustomers, { initialProps: '' });
  expect(result.current.isLoading).toBe(true);
  // The first page is full at 160 rows; the second adds the remaining 140.
  await waitFor(() => expect(result.current.rows).toHaveLength(160));
  await act(() => result.current.loadMore());
  expect(result.current.rows).toHaveLength(300);
  expect(result.current.hasMore).toBe(false);

  rerender('herr');
  // The former rows stay on screen while the pause runs, so the list doesn't go blank between
  // keywords.
  expect(result.current.rows).toHaveLength(300);
  rerender('herrera');
  await waitFor(() => expect(result.current.rows).not.toHaveLength(300));
  await waitFor(() => expect(result.current.isLoading).toBe(false));
  expect(result.current.rows.length).toBeGreaterThan(0);
  for (const { name } of result.current.rows) expect(name).toMatch(/herrera/i);
});
