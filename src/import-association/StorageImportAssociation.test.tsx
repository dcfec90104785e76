/*
 * Drives the whole panel through its buttons, on a fake clock, and checks how often the owner's
 * callbacks run. Each test renders the panel with its own callbacks, lets 500 ms pass so that the
 * lists are there, and then presses or hides it.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { TestScreen } from '#standin/jest/TestScreen';
import type { ImportedGroup } from './associationRecords';
import { StorageImportAssociation, type StorageImportAssociationProps } from './StorageImportAssociation';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/**
 * The async act also lets pending promises and state updates settle, not just the timers.
 */
const wait = (time: number) => act(async () => jest.advanceTimersByTime(time));
/**
 * getByRole throws unless exactly one button matches, so each lookup also checks that the name is
 * unique.
 */
const button = (name: string) => screen.getByRole('button', { name, includeHiddenElements: true });

/**
 * The figures agree at each level: 2 of M and 1 of L make 3 for Red and for A-7, with one EPC for
 * each piece.
 */
const groups: ImportedGroup[] = [
  {
    orderNo: 'SO31',
    operatorName: 'Li',
    products: [
      {
        productNo: 'A-7',
        quantity: 3,
        colors: [
          {
            colorName: 'Red',
            quantity: 3,
            sizes: [
              { sizeName: 'M', quantity: 2, epcList: ['E1', 'E2'] },
              { sizeName: 'L', quantity: 1, epcList: ['E3'] },
            ],
          },
        ],
      },
    ],
  },
];

/**
 * The given props come last, so a test can override any default, visible included.
 */
const panel = (props: Partial<StorageImportAssociationProps>) => (
  <TestScreen>
    <StorageImportAssociation
      visible={true}
      onClose={jest.fn()}
      importedCount={3}
      importedGroups={groups}
      importedLabel="已售"
      {...props}
    />
  </TestScreen>
);

test('one add runs at a time, and one that failed can be repeated', async () => {
  const failures = jest.spyOn(console, 'error').mockImplementation(() => {});
  // Keeps the reject of each run, so a run stays open until the test ends it.
  const runs: { reject: (reason: unknown) => void }[] = [];
  const add = jest.fn(() => new Promise((_resolve, reject) => runs.push({ reject })));
  render(panel({ onAddImportedProducts: add }));
  await wait(500);
  screen.getByText('已售（3）', { includeHiddenElements: true });

  // Only the first press gets through. The second is for other goods and is dropped as well, since
  // the lock covers the whole list.
  fireEvent.press(button('Add A-7 Red L'));
  fireEvent.press(button('Add A-7'));
  fireEvent.press(button('Add A-7 Red L'));
  // The product arrives narrowed to size L: quantity 1 instead of 3, and E3 alone.
  expect(add.mock.calls).toMatchObject([
    [[{ productNo: 'A-7', quantity: 1, colors: [{ sizes: [{ epcList: ['E3'] }] }] }]],
  ]);
  expect(button('Add A-7 Red L').props.accessibilityState).toMatchObject({ busy: true });

  // Rejecting inside act lets the handler log the error and release the lock before the next
  // press.
  await act(async () => runs[0]?.reject(new Error('no network')));
  expect(failures).toHaveBeenCalledTimes(1);
  fireEvent.press(button('Add A-7 Red L'));
  expect(add).toHaveBeenCalledTimes(2);
});

test('the owner prepares the lists once for each showing, and late the first time', async () => {
  const prepare = jest.fn();
  const { rerender } = render(panel({ onPrepareTab: prepare }));
  expect(prepare).not.toHaveBeenCalled();
  await wait(500);
  expect(prepare.mock.calls).toEqual([['imported']]);
  rerender(panel({ onPrepareTab: prepare, visible: false }));
  await wait(500);
  rerender(panel({ onPrepareTab: prepare }));
  // One call for each showing. The second one comes without a wait, and hiding the panel adds
  // none.
  expect(prepare).toHaveBeenCalledTimes(2);
});

test('goods are confirmed once, also by a second tap while the sheet leaves', async () => {
  const confirm = jest.fn();
  const unlinked = { unlinkedCount: 3, unlinkedProducts: groups[0]?.products, onConfirmImport: confirm };
  const { rerender } = render(panel(unlinked));
  await wait(500);
  fireEvent.press(button('Confirm import'));
  await wait(200);
  expect(confirm).toHaveBeenCalledTimes(1);

  // The panel is still visible at this tap and is hidden right after it, yet the count has to stay
  // at one.
  fireEvent.press(button('Confirm import'));
  rerender(panel({ ...unlinked, visible: false }));
  await wait(160);
  expect(confirm).toHaveBeenCalledTimes(1);
});
