/*
 * Checks the pure functions behind the colour and size list with tables of input and expected
 * result: moving a size, ticking all rows, and filtering by group and search text.
 */
import {
  COLOR_SIZE_SELECTED_GROUP_KEY,
  colorSizeListItems,
  filterColorSizeOptions,
  reorderedSizes,
  selectAll,
} from './colorSizeList';
import type { ColorSizeOption } from './productTypes';

/**
 * The letters S, M and L mark the original positions, so 'L3 S5 M9' shows that the third size came
 * first.
 */
const sizesWith = (...sorts: (string | undefined)[]): ColorSizeOption[] =>
  sorts.map((sort, at) => ({ id: `${at}`, name: 'SML'[at] ?? '', sort }));
const places = (sizes: readonly ColorSizeOption[]) => sizes.map(({ name, sort }) => name + sort).join(' ');

// The places stay and the sizes move through them. Where places repeat or one is missing,
// everything is numbered anew from 0. The last column holds the sizes whose place differs from
// before.
test.each([
  ['to the top', ['3', '5', '9'], 2, 0, 'L3 S5 M9', 'L3 S5 M9'],
  ['to the end', ['3', '5', '9'], 1, 2, 'S3 L5 M9', 'L5 M9'],
  ['where places repeat', ['2', '2', '4'], 0, 1, 'M0 S1 L2', 'M0 S1 L2'],
  ['where one has no place of its own', ['1', undefined, '5'], 2, 1, 'S0 L1 M2', 'S0 L1 M2'],
  ['to where it was', ['3', '5', '9'], 1, 1, 'S3 M5 L9', ''],
])('a size moved %s', (_, sorts, from, to, all, changed) => {
  const moved = reorderedSizes(sizesWith(...sorts), from, to);
  expect([places(moved.all), places(moved.changed)]).toEqual([all, changed]);
});

describe('the ticks of all rows', () => {
  const rowsOf = (selectedIds: string[], lockedIds: string[]) =>
    colorSizeListItems(sizesWith('1', '2'), {
      selectedIds,
      lockedIds,
      boundIds: [],
      bindingOptions: {},
      canDelete: true,
      canRestore: true,
    });
  // Id 9 is ticked but not among the rows, so it survives both ticking and unticking. Locked rows
  // keep their state.
  test.each([
    [['9'], [], false, false, ['9', '0', '1']],
    [['9', '0', '1'], [], true, false, ['9']],
    [['0'], ['0'], false, false, ['0', '1']],
    [['0', '1'], ['0'], true, false, ['0']],
    [['0', '1'], ['0', '1'], true, true, ['0', '1']],
    [['0'], ['0', '1'], false, true, ['0']],
  ])('%j of which %j stay', (selected, locked, isTicked, isLocked, next) => {
    expect(selectAll(rowsOf(selected, locked), selected)).toEqual({ isTicked, isLocked, next });
  });
});

// Searching ignores blanks and case, but a group's own name must match in case: 'basics' finds
// nothing.
test.each([
  ['', ' d k b ', '1'],
  ['', 'c-7', '2'],
  ['Basics', '', '1'],
  ['basics', '', ''],
  ['UNCLASSIFIED', '', '2 3'],
  ['未分组', '', '2 3'],
  ['Ohne Gruppe', '', '2 3'],
  [COLOR_SIZE_SELECTED_GROUP_KEY, '', '3'],
])('group %j and search %j list %j', (groupName, searchText, found) => {
  const options = [
    { id: '1', name: 'Dk Blue', groupName: ' Basics ' },
    { id: '2', name: 'Red', code: 'C-7' },
    { id: '3', name: 'Sand', groupName: ' ' },
  ];
  const filter = { groupName, searchText, chosenIds: ['3'], unclassified: 'Ohne Gruppe' };
  expect(filterColorSizeOptions(options, filter).map(({ id }) => id)).toEqual(
    found.split(' ').filter(Boolean),
  );
});
