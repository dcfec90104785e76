/*
 * Runs the rules of the detail on small orders in which a word is a row and each of its letters a
 * colour. The builders make records in the server's shape, and most of these pass through
 * `readYarnProduction` or `readSendOutProposal` first, so a change in how those read a field shows
 * up here too. The order with its processes is read once and shared by its whole block, so a test
 * has to copy what it wants to vary. Many results are joined into one string, which makes a wrong
 * order fail as well as a wrong value.
 */
import { readYarnProduction, type YarnProcessEntry } from '../../yarn/yarnProduction';
import { fillSendOutPopupForAdd } from '../listSendOuts';
import { readSendOutProposal } from '../processOrders';
import { offeredActions } from './detailActions';
import { applyDyeingColorSelection, fillSendOutPopupForEdit } from './detailSendOuts';
import { detailItemsOf, pendingLayout, processTabsOf, tabChip, tabPress, tabToKeep } from './processTabs';
import { readonlyRowsOf, totalOf } from './readonlyRows';
import { newRetrieve, retrieveToEdit } from './retrieveDraft';

/** Each row is named by its colours, one for each yarn. */
const clothFit = (...rows: string[]) =>
  [...(rows[0] ?? '')].map((_, yarn) => ({
    cloth_id: String(yarn + 1),
    cloth_name: `Yarn ${yarn + 1}`,
    detail: rows.map(colors => ({ color_id: colors[yarn], color_no: `0${colors[yarn]}`, color_name: '' })),
  }));
/**
 * Both fields get the same value, all under one size. A test that needs them to differ has to
 * change one afterwards.
 */
const quantityFit = (...quantities: unknown[]) => [
  { size_id: '0', detail: quantities.map(quantity => ({ quantity, edml_quantity: quantity })) },
];
const goods = (rows: string[], quantities: unknown[]) => ({
  cloth_fit: clothFit(...rows),
  quantity_fit: quantityFit(...quantities),
});

describe('dividing the colours of a dyeing send-out', () => {
  // Five rows make four colours, because "ax" and "ay" share the first yarn's colour and have to
  // move together. The factories' quantities 1 to 5 differ from the waiting 10 to 50, so each
  // result shows which of the two was kept.
  const proposal = readSendOutProposal({
    stay_outtside: goods(['ax', 'ay', 'bx', 'cx', 'dx'], [10, 20, 30, 40, 50]),
    outside: [
      { factory_id: '1', factory_name: 'First', ...goods(['ax', 'ay', 'bx'], [1, 2, 3]) },
      { factory_id: '2', factory_name: 'Second', ...goods(['cx', 'dx'], [4, 5]) },
    ],
  });

  // In the first case First takes c from Second, which is left with d alone. One colour is too few
  // after a loss, so Second goes and d5 lands in a send-out without a company, hence the leading
  // space. In the second case b3 may stand alone, since that limit doesn't hold for the new
  // send-out.
  test.each([
    ['a colour comes with the quantity that it had', 0, 'abc', ['First a1 a2 b3 c4', ' d5']],
    ['what a factory loses goes to a new one', 0, 'a', ['First a1 a2', 'Second c4 d5', ' b3']],
    ['nothing chosen frees all its colours', 1, '', ['First a1 a2 b3', ' c4 d5']],
    ['no factory is left without colours', 1, 'abcd', ['Second a1 a2 b3 c4 d5']],
    ['the same choice changes nothing', 0, 'ab', ['First a1 a2 b3', 'Second c4 d5']],
  ])('%s', (_, at, chosen, expected) => {
    const filled = fillSendOutPopupForAdd(proposal, true, '2026-12-21');
    // A row goes by the colour of its first yarn, so a1 and a2 are the rows "ax" and "ay".
    const colorOf = (key: string) => filled.rows.find(({ id }) => id === key)?.products[0]?.colorId;
    const divided = applyDyeingColorSelection(
      filled,
      filled.sendOuts,
      filled.sendOuts[at]?.key ?? '',
      [...chosen],
      '2026-12-21',
    );
    expect(
      divided.map(({ company, outingData }) =>
        [company.value, ...outingData.map(({ key, quantity }) => `${colorOf(key)}${quantity}`)].join(' '),
      ),
    ).toEqual(expected);
  });

  // Taking away the last send-out would leave none to choose colours for, so an empty choice has
  // no effect here. With two send-outs the same choice removes the one it was made for.
  test('the only send-out keeps its colours when none is chosen', () => {
    const filled = fillSendOutPopupForAdd({ ...proposal, outside: [] }, true, '2026-12-21');
    expect(filled.colors.map(({ id }) => id).join('')).toBe('abcd');
    const key = filled.sendOuts[0]?.key ?? '';
    expect(applyDyeingColorSelection(filled, filled.sendOuts, key, [], '')).toEqual(filled.sendOuts);
  });
});

// The stored day wins over today's, "10.00" loses its zeros for the input, and a quantity of 0
// becomes an empty field.
test('a send-out is edited with its own rows and day', () => {
  const outside = [{ fmd_process_order_date: '2026-12-01', ...goods(['ax', 'ay'], ['10.00', 0]) }];
  const { rows, sendOuts } = fillSendOutPopupForEdit(readSendOutProposal({ outside }), '2026-12-21');
  expect(sendOuts).toMatchObject([
    {
      date: '2026-12-01',
      outingData: [
        { key: rows[0]?.id, quantity: '10' },
        { key: rows[1]?.id, quantity: '' },
      ],
    },
  ]);
});

describe('an order with its processes', () => {
  // Each process stands for one situation: 5 has nothing at all, 7 is completed with goods sent
  // and returned, 2 has 90 waiting, 6 has something cancelled beside a send-out without a number,
  // and 9 is empty and also absent from the settings below.
  const order = readYarnProduction({
    fdml_sum_quantity: '1,300',
    yarn_production_process: {
      5: { process_state: 1, stay_outside: { edml_quantity: '0' } },
      7: {
        process_state: 3,
        sum_quantity: '1300',
        fdml_sum_quantity: '1,300',
        fdml_retrieve_quantity: '1,290',
        outside: [
          {
            process_order_id: '71',
            process_order_no: 'WF71',
            ...goods(['a', 'b', 'c', 'd'], [100, 100, 100, 100]),
            retrieve: [{ quantity_fit: quantityFit(30, 60, 110) }, { quantity_fit: quantityFit(50, 40, 0) }],
          },
        ],
      },
      2: {
        process_state: 1,
        stay_outside: { edml_quantity: '90', quantity: '90', ...goods(['a', 'b'], [60, 30]) },
      },
      6: { process_state: 2, outside: [{}], cancel: goods(['a'], [5]) },
      9: {},
    },
  });
  // The ids are out of numerical order on purpose: an object lists such keys ascending, so 7, 2,
  // 6, 5 can come only from the settings. Process 9 is left out and must get no tab.
  const settings = [7, 2, 6, 5].map(id => ({
    id,
    name: `Process ${id}`,
    isRetrieved: id === 7,
    isPaidByWeight: false,
    factoryClassId: '',
  }));
  const tabs = processTabsOf(order, settings);
  // The fallback has no `val`, which `tabPress` would take for the production, so a mistyped id
  // gives "open" and not an error.
  const tabOf = (id: string) => tabs.find(tab => tab.id === id) ?? { id, name: '', val: undefined };
  const entryOf = (id: string) => tabOf(id).val as YarnProcessEntry;

  // Process 7 shows the 1,290 that came back and not the 1,300 sent, because it is completed and
  // its goods are retrieved. Processes without a sent sum show no quantity, even 2 with its 90
  // waiting.
  test('has a tab for each of them, in the company’s order', () => {
    const chips = tabs.map(tab => tabChip(tab, order, { activeProcess: '7', processes: settings }));
    expect(chips.map(({ label, quantity, state }) => [label, quantity, state])).toEqual([
      ['生产', '1,300', 'completed'],
      ['Process 7', '1,290', 'completed'],
      ['Process 2', '', 'pending'],
      ['Process 6', '', 'inProgress'],
      ['Process 5', '', 'pending'],
    ]);
  });

  // Pressing the open tab does nothing unless it holds something cancelled. Waiting goods are
  // looked at before other contents, so 2 leads to the popup, while the "0" of process 5 doesn't
  // count as waiting.
  test.each([
    ['the open tab', '7', '7', 'nothing'],
    ['the open tab, with something cancelled', '6', '6', 'open'],
    ['one with goods that wait', '2', '7', 'sendOut'],
    ['one that has nothing', '5', '7', 'refused'],
    ['the production', 'unique', '7', 'open'],
  ])('a press on %s', (_, pressed, open, outcome) => {
    expect(tabPress(tabOf(pressed), open)).toBe(outcome);
  });

  // The send-out of 6 has no number, so its position takes that place and gives "outside-0-0".
  // Process 9 is in the order but has no tab, which leaves only the bar.
  test.each([
    ['unique', 'processFlow production'],
    ['7', 'processFlow outside-WF71-0'],
    ['2', 'processFlow stayOutside'],
    ['6', 'processFlow cancel outside-0-0'],
    ['9', 'processFlow'],
  ])('below the tab of %s stands %s', (open, expected) => {
    expect(
      detailItemsOf(tabs, open)
        .map(({ id }) => id)
        .join(' '),
    ).toBe(expected);
  });

  // Here the order itself is asked, not the tabs. It names no process to go to, so 5 and 9, which
  // have nothing to show, fall back to the production.
  test('a tab stays open as long as it has something to show', () => {
    const kept = ['unique', '7', '2', '6', '5', '9'].map(open => tabToKeep(order, open));
    expect(kept).toEqual(['unique', '7', '2', '6', 'unique', 'unique']);
  });

  // The rows of 60 and 30 shrink to a single one with the total of 90, until `show_stay_detail`
  // lets the layout through unchanged with its two rows.
  test('tells only the total of what waits, unless its colours count already', () => {
    const pending = entryOf('2').stay_outside;
    if (!pending) throw new Error('Nothing waits');
    const { cloth_fit, quantity_fit } = pendingLayout(pending);
    expect(readonlyRowsOf(cloth_fit, quantity_fit, [])).toMatchObject([{ quantity: '90' }]);
    expect(pendingLayout({ ...pending, show_stay_detail: true }).quantity_fit).toHaveLength(2);
  });

  // The first row has 100 - 30 - 50 = 20 left, the second 100 - 60 - 40 = 0, and the third 100 -
  // 110 = -10. Zero and less both give an empty field.
  test('a retrieve proposes what is still at the factory', () => {
    const [sendOut] = entryOf('7').outside;
    if (!sendOut) throw new Error('Nothing is outside');
    // The third came back in full, and of the fourth no retrieve tells.
    expect(newRetrieve(sendOut).outingData.map(({ quantity }) => quantity)).toEqual(['20', '', '', '']);
    // Without a single retrieve the full quantity is proposed, even for the fourth row, which was
    // blank above.
    expect(newRetrieve({ ...sendOut, retrieve: [] }).outingData[3]?.quantity).toBe('100');
    // Any state other than 1 counts as finished, and the weight loses its trailing zero.
    const finishing = { ...sendOut.retrieve[0], edml_kilogram: '12.50', process_order_state: 3 };
    expect(retrieveToEdit(finishing as never)).toMatchObject({ amount: '12.5', finished: true });
  });

  // `quantity` counts where it is filled, so 30 beats 29, and `edml_quantity` steps in where it is
  // missing or empty. Both drafts have to read the same 30, or what is edited and what remains of
  // the 100 would no longer add up.
  test.each([
    [{ quantity: '30' }],
    [{ quantity: '30', edml_quantity: '29' }],
    [{ edml_quantity: '30.00' }],
    [{ quantity: '', edml_quantity: 30 }],
  ])('goods that came back as %j are still in their retrieve, and not outside any more', row => {
    const retrieve = { cloth_fit: clothFit('a'), quantity_fit: [{ detail: [row] }] };
    const outside = [{ ...goods(['a'], [100]), retrieve: [retrieve] }];
    const [sendOut] = readSendOutProposal({ outside }).outside;
    const [stored] = sendOut?.retrieve ?? [];
    if (!sendOut || !stored) throw new Error('Nothing came back');
    expect(newRetrieve(sendOut).outingData).toMatchObject([{ quantity: '70' }]);
    expect(retrieveToEdit(stored).outingData).toMatchObject([{ quantity: '30' }]);
  });

  test('its tables show what the server writes, and add up what is a number', () => {
    const retrieve = { quantity_fit: quantityFit(null, 4) };
    // With `quantity` null and `edml_quantity` 3, the first row has to show the fallback.
    Object.assign(retrieve.quantity_fit[0]?.detail[0] ?? {}, { edml_quantity: 3 });
    const sent = { ...goods(['ax', 'by', 'cx'], ['5', null, '2.25']), retrieve: [retrieve] };
    const [read] = readSendOutProposal({ outside: [sent] }).outside;
    const rows = readonlyRowsOf(read?.cloth_fit ?? [], read?.quantity_fit ?? [], read?.retrieve ?? []);
    expect(rows.map(({ quantity }) => quantity)).toEqual(['5', '', '2.25']);
    // The retrieve has two rows for three colours, so the third stays blank and is not shown as 0.
    expect(rows.map(({ retrieveQuantities }) => retrieveQuantities[0])).toEqual(['3', '4', '']);
    expect(rows[1]?.perCloth.map(({ colorCode }) => colorCode)).toEqual(['0b', '0y']);
    // The blank row adds nothing: 5 + 2.25.
    expect(totalOf(rows.map(({ quantity }) => quantity))).toBe('7.25');
  });
});

// Goods that came back take away edit and delete. Completing is offered only in state 1 with goods
// back, undoing it in state 3 with or without them.
test.each([
  [3, true, 'cancelComplete wechat print'],
  [3, false, 'edit delete cancelComplete wechat print'],
  [2, true, 'wechat print'],
  [2, false, 'edit delete wechat print'],
  [1, true, 'complete wechat print'],
  [1, false, 'edit delete wechat print'],
])('a send-out in state %i, with goods back: %s, offers %s', (process_order_state, hasRetrieves, actions) => {
  const sendOut = { process_order_state, retrieve: hasRetrieves ? [{} as never] : [] };
  expect(offeredActions(sendOut, true).join(' ')).toBe(actions);
  // With false as the second argument neither the state nor the retrieves matter.
  expect(offeredActions(sendOut, false).join(' ')).toBe('edit delete wechat print');
});
