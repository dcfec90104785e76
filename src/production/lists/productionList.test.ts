/*
 * Runs rows in the server's loose form through the list's real readers and checks what comes out:
 * request parameters, pages with day headings, process chips, deadline warnings, rights, pictures
 * and log lines. The cases share no state that changes. Rows pass through itemOf or read first, so
 * a case covers the reader as well as the function it names. Quantities like '1,200' and numbers
 * given as text are there on purpose, since the readers have to cope with both.
 */
import { readYarnProduction } from '../yarn/yarnProduction';
import { deadlineOf } from './deadline';
import { factoryChainLines } from './factoryChainLines';
import { computeFlowScrollOffset, productionOrderChips, yarnChips, yarnChipTarget } from './orderChips';
import { buildProductionOrderFilterConfigs } from './productionListFilterConfigs';
import {
  buildProductionOrderInitFilter,
  buildYarnInitFilter,
  clearedFilters,
  createProductionListInitialFilters,
  hasDrawerFilters,
} from './productionListFilters';
import { type ProductionListItem, readProductionListItem } from './productionListItem';
import { isDateHeader, readProductionListPage } from './productionListPage';
import { readProductionListSettings } from './productionListSettings';
import { withYarnProduction } from './withYarnProduction';

/**
 * Returns the key itself, so the expected texts below are translation keys and, for joined texts,
 * keys run together.
 */
const translate = (key: string) => key;
const STATE = 'production_order_state';
/**
 * The day is fixed, so results don't depend on when the tests run. The yarn chips are tested with
 * items read this way too, with isYarn false.
 */
const itemOf = (row: Record<string, unknown>) =>
  readProductionListItem(row, '2026-12-21', { isYarn: false, stateKey: STATE });

describe('what the list is asked for', () => {
  // Expected in each request for production orders. The comparison is with toEqual, so a further
  // parameter with a value fails the case.
  const fixed = { show_type: 'by_product', search_form: '1', group_by_date: '1', date_key: '2' };
  const unfinished = { [`query[${STATE}]`]: '1' };

  // Each case gives only its changes to the initial filters. A customer typed without picking a
  // suggestion has an empty id and is not sent, while an order number counts by its text alone.
  // With finished orders the late filter is dropped, though it is still set.
  test.each([
    ['nothing but the unfinished orders at first', {}, unfinished],
    [
      'a typed order number counts, a typed customer doesn’t',
      { productionOrderNo: { id: '', value: 'SC0' }, client: { id: '', value: 'Conti' } },
      { ...unfinished, production_order_show_no: 'SC0' },
    ],
    [
      'finished orders are never late',
      { productionState: '2', warningType: 'overdue' },
      { [`query[${STATE}]`]: '2' },
    ],
    ['late orders', { warningType: 'overdue' }, { ...unfinished, is_overdue: '1' }],
  ])('%s', (_, changes, expected) => {
    const filters = { ...createProductionListInitialFilters(false), ...changes };
    expect(buildProductionOrderInitFilter(filters, STATE)).toEqual({ ...fixed, ...expected });
  });

  test('a notice names its product and order together, or not at all', () => {
    // The product number is missing here, so the whole notice must be ignored and not narrow the
    // list by half of what it names.
    const notice = {
      notificationProductionOrderId: '7',
      notificationProductionOrderNo: 'SC7',
      notificationProductId: '9',
    };
    expect(createProductionListInitialFilters(false, notice)).toEqual(
      createProductionListInitialFilters(false),
    );
    // With all four parts the state becomes '-2', all states: the order named may be finished, and
    // the usual restriction to unfinished ones would hide it.
    const whole = createProductionListInitialFilters(false, { ...notice, notificationProductNo: 'K9' });
    expect(buildProductionOrderInitFilter(whole, STATE)).toMatchObject({
      production_order_show_no: 'SC7',
      'query[b.product_id]': '9',
      [`query[${STATE}]`]: '-2',
    });
  });

  test('yarn orders of any state, and a brand as it was typed', () => {
    const filters = {
      ...createProductionListInitialFilters(true),
      'po.brand_name': { id: '', value: 'Lino' },
    };
    // Unlike the customer above, a brand without an id is sent by its text. None of the fixed
    // parameters of production orders belong here.
    expect(buildYarnInitFilter(filters)).toEqual({
      'query[yp.yarn_production_state]': '-2',
      'query[po.brand_name]': 'Lino',
    });
  });

  test('reminders and the search box light no filter button, the state does', () => {
    // Starts from cleared filters, because the initial ones already restrict the state and would
    // light the button by themselves, as the last line expects.
    const searched = { ...clearedFilters(false), isStaySale: '1', key_value: 'K2' };
    expect(hasDrawerFilters(searched, false)).toBe(false);
    expect(hasDrawerFilters(createProductionListInitialFilters(false), false)).toBe(true);
  });

  // The settings come as numbers, text or empty. An empty class level gives no field, and the
  // pattern module given as '1' is not the boolean true, so with mode '2' no cloth field appears.
  // The '-2' entry of the processes must give way to the drawer's own entry for all.
  test.each([
    [{ product_class_level: 1 }, ['productClass1: Class name']],
    [
      { product_class_level: '2' },
      ['productClass1: First-level category', 'productClass2: category_level_2'],
    ],
    [{ product_class_level: '' }, []],
    [{ is_open_pattern_module: '1', productionorder: { productionorder_mode: '2' } }, []],
    [{ productionorder: { productionorder_mode: 3 } }, ['cloth: Cloth name']],
    [{ salesman_config: '3' }, ['employee: Salesman']],
    [{ next_process: { '-2': 'All', '7': 'Knitting' } }, ['recentProcess: dropdown_all 7']],
  ])('a company with %j has the further fields %j', (configuration, expected) => {
    // Writes each field as one line of text. A drop-down has a label but no placeholder, so it is
    // told by the keys of its choices.
    const fieldsOf = (settings: Record<string, unknown>) =>
      buildProductionOrderFilterConfigs(settings, createProductionListInitialFilters(false), translate).map(
        ({ key, placeholder, actions }) =>
          `${key}: ${placeholder ?? actions?.map(action => action.key).join(' ')}`,
      );
    // The fields that appear without any settings are taken away, which leaves those that the
    // configuration adds.
    const usual = fieldsOf({});
    expect(fieldsOf(configuration).filter(field => !usual.includes(field))).toEqual(expected);
  });
});

describe('a page of the list', () => {
  // A day in its plain form, an array of orders. The other form, an object with `detail` and a
  // sum, is tested further down.
  const day = (...ids: number[]) => ids.map(id => ({ id, product_id: 1 }));
  const read = (answer: Record<string, unknown>, page = 1) =>
    readProductionListPage(
      { status: 1, ...answer },
      { page, listRows: 2 },
      { isYarn: false, stateKey: STATE },
    );

  // Read as page 2 with 2 orders each, so 4 have been listed by then: a count of 5 leaves one
  // more, a count of 4 none. A totalPages of 0 settles nothing, and the count of orders decides.
  test.each([
    ['the server counts pages', { pageInfo: { totalPages: 3 } }, true],
    ['it counts orders', { pageInfo: { totalPages: 0 }, all_total: { count: '5' } }, true],
    ['all are here', { all_total: { count: '4' } }, false],
  ])('is followed by another if %s', (_, count, expected) => {
    expect(read({ ...count, list: { '2026-12-21': day(1, 2) } }, 2).hasMore).toBe(expected);
  });

  test('has a heading for each day, whatever the day’s form', () => {
    const list = { '2026-12-21': { detail: day(1), fdml_sum_quantity: '1,200' }, '2026-12-20': day(2) };
    // A day without a sum gives an empty quantity, hence the trailing space in '2026-12-20 '.
    const rows = read({ list: { list } }).rows.map(row =>
      isDateHeader(row) ? `${row.date} ${row.quantity}` : row.id,
    );
    expect(rows).toEqual(['2026-12-21 1,200', '1', '2026-12-20 ', '2']);
  });

  test.each([[undefined], [null], [[]], [{ list: [] }], [{ list: null, pageInfo: { totalPages: 0 } }]])(
    'has no headings either if nothing is found: %j',
    list => {
      // The undefined status overrides the 1 set in read: an answer without a status is no
      // refusal.
      expect(read({ status: undefined, list })).toMatchObject({ rows: [], hasMore: false });
    },
  );

  test('is none if the server refuses, or a network’s login page answers', () => {
    // The empty list would pass for an empty page if the status were not checked first.
    expect(() => read({ status: 0, info: 'No right', list: [] })).toThrow('No right');
    const order = { isYarn: false, stateKey: STATE };
    // A string stands where the answer should be, which the types forbid, hence the cast.
    expect(() => readProductionListPage('<html>' as never, { page: 1, listRows: 2 }, order)).toThrow();
  });
});

describe('the processes of a card', () => {
  const chip = (fields: Record<string, unknown>) => ({
    process_order_type: '7',
    process_name: 'Knitting',
    ...fields,
  });
  const first = (fields: Record<string, unknown>) => {
    const [process] = itemOf({ process_list: [chip(fields)] }).process_list;
    // Fails with a clear message if the reader drops the process, and narrows the type for the
    // callers.
    if (!process) throw new Error('No process');
    return process;
  };

  // The order of the checks matters: waiting goods win over everything else. A cancelled process
  // has a target even without a quantity, while a pending one that was not cancelled has none,
  // even with a quantity of 5.
  test.each([
    ['what waits', { process_state: 1, stay_outside_quantity: '1,200' }, 'sendOut'],
    ['what was cancelled', { process_state: 1, cancel_process_state: 1 }, { activeId: '7' }],
    ['what was sent out', { process_state: 2, fdml_sum_quantity: '1,200' }, { activeId: '7' }],
    [
      'the production',
      { process_order_type: 0, process_state: 3, fdml_sum_quantity: '5' },
      { activeId: 'unique' },
    ],
    ['nothing', { process_state: 1, fdml_sum_quantity: '5' }, undefined],
    ['nothing, completed or not', { process_state: 3, fdml_sum_quantity: '0' }, undefined],
  ])('a tap leads to %s', (_, fields, expected) => {
    expect(yarnChipTarget(first(fields))).toEqual(expected);
  });

  test('tell what has come back of a completed one, if its goods do', () => {
    // The edml sum must be above zero, or the chip shows no quantity at all. Only type 7 is among
    // the retrieved processes, so it tells the 1,190 that came back, and type 2 the 1,200 sent
    // out.
    const done = {
      process_state: 3,
      fdml_sum_quantity: '1,200',
      edml_sum_quantity: '1200',
      fdml_retrieve_quantity: '1,190',
    };
    const order = itemOf({ process_list: [chip(done), chip({ ...done, process_order_type: '2' })] });
    expect(yarnChips(order, ['7']).map(({ quantity }) => quantity)).toEqual(['1,190', '1,200']);
  });

  test('of a production order tell what is open at the one that it is at', () => {
    // The process of type 0 is left out, since the order itself supplies the production chip.
    // Neither of the others has a quantity of its own, so only type 3, where the order is, falls
    // back on the open 1,100.
    const order = itemOf({
      sum_quantity: '1,200',
      recent_process: { process_type: 3, stay_outside: '0', stay_retrieve: '1,100' },
      process_list: [
        chip({ process_order_type: 0 }),
        ...[2, 3].map(type => chip({ process_order_type: type, process_state: 2 })),
      ],
    });
    expect(
      productionOrderChips(order, [], translate).map(({ label, quantity }) => `${label} ${quantity}`),
    ).toEqual(['Production 1,200', 'Processing ', 'Dyeing washing 1,100']);
  });

  // At a width of 360, 306 are visible. Seven chips take 94 + 6 * 137 = 916, so the furthest
  // offset is 916 - 306 - 100 = 510. The fourth chip ends at 94 + 3 * 137 + 25 = 530, which gives
  // 224; the second ends at 256 and needs no scrolling. Three chips take 368, and 368 - 306 - 100
  // is negative, so the offset stays 0.
  test.each([
    ['the first', 7, 0, 0],
    ['one near it', 7, 1, 0],
    ['one further on', 7, 3, 224],
    ['the last', 7, 6, 510],
    ['the last of few', 3, 2, 0],
  ])('begin so that %s is in sight', (_, count, located, expected) => {
    const process_list = Array.from({ length: count }, (__, at) => chip({ process_order_type: at + 1 }));
    const chips = yarnChips(itemOf({ process_list }), []);
    expect(computeFlowScrollOffset(chips, String(located + 1), 360)).toBe(expected);
  });
});

// The limit passed is 7 days and includes the seventh. A surplus_day of false means no deadline
// and must not count as 0 days left. In state 3 even a late order gives no warning.
test.each([
  [1, -2, 'overdue_prefix2day_unit_suffix'],
  [1, 7, 'remaining_prefix7day_unit_suffix'],
  [1, 8, undefined],
  [1, false, undefined],
  [3, -2, undefined],
])('an order in state %i with %s days left warns: %s', (state, surplus_day, expected) => {
  const order = itemOf({ production_order_state: state, surplus_day });
  expect(deadlineOf(order, 7, translate)?.text).toBe(expected);
});

// Rights come as an array, as text with commas, as 'all' or not at all; the last grants nothing.
test.each([
  [
    ['index', 'edit'],
    [false, true, false],
  ],
  ['add,delete', [true, false, true]],
  ['all', [true, true, true]],
  [undefined, [false, false, false]],
])('with the rights %j, adding, editing and deleting are allowed: %j', (ProductionOrder, expected) => {
  const { canAdd, canEdit, canDelete } = readProductionListSettings({ purview: { ProductionOrder } });
  expect([canAdd, canEdit, canDelete]).toEqual(expected);
});

test('an order without a picture gets one from its detail, whenever that has one', () => {
  const pictures = { uploads_path: '/uploads/', sys_path: 'sys88/', upload_dir: { '1': 'product/' } };
  const shown = (listed: ProductionListItem, product_pics: object[]) =>
    withYarnProduction(listed, readYarnProduction({ id: 1, product_pics }), pictures, translate);
  // The order goes through once without pictures first. That pass must leave it open to the
  // picture that a later detail brings.
  const still = shown(itemOf({ id: 1 }), []);
  expect(shown(still, [{ relation_type: 1, file_url: 'a.jpg' }])).toMatchObject({
    pics: { file_url: 'a.jpg' },
    pics_path: '/uploads/sys88/product/',
  });
});

test('the log tells pieces and weight only where the company does', () => {
  const entry = {
    fmd_time: '2026-12-21 10:30',
    factory_name: 'Vogt',
    process_name: '裁剪',
    type_name: '取回',
  };
  // The second entry has only a type, so its date and amount stay empty and no empty brackets
  // appear for the factory.
  const list = [{ ...entry, fdml_quantity: '120', fdml_kilogram: '35.5' }, { type_name: '外发' }];
  const linesOf = (switches: object) => {
    const { factory_chain_log: log } = itemOf({ factory_chain_log: { list, ...switches } });
    return log && factoryChainLines(log).map(({ date, label, amount }) => `${date} ${label} ${amount}`);
  };
  expect(linesOf({ show_quantity: 1, show_kilogram: 1, show_process: 1 })).toEqual([
    '2026-12-21 【Vogt】裁剪取回 120 / 35.5KG',
    ' 外发 ',
  ]);
  // Without show_process the process name disappears from the label, and with show_quantity as the
  // text '1' no amount is told.
  expect(linesOf({ show_quantity: '1' })?.[0]).toBe('2026-12-21 【Vogt】取回 ');
});
