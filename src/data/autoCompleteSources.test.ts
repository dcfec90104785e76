/*
 * Runs the completions against the sample company's database, so the statements they build are
 * executed and not just compared as text. One test goes through the database sources by name; the
 * others check the matching, the order of rows, the class paths and the handling of ids.
 */
import { useAppStore } from '#/store/useAppStore';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import * as sources from './autoCompleteSources';

const {
  getBrandComplete,
  getBrandPic,
  getClientNameComplete,
  getCountryNameComplete,
  getDistrictTopCountryByNameComplete,
  getFactoryComplete,
  getNextProcessesFactoryComplete,
  getProductClass3Complete,
  getProductNoComplete,
  getSizeNameComplete,
} = sources;

const company = withSampleCompany();
beforeEach(() => {
  setTestConfig({});
  jest.spyOn(console, 'error').mockImplementation();
});
afterEach(() => jest.restoreAllMocks());

const values = (rows: sources.CompleteRow[]) => rows.map(({ value }) => value);

/**
 * Picks the exports by name, so a new source is covered without being listed. Left out are those
 * that post to the server or need a further argument; `getProcessingFactoryComplete` stays in, as
 * the excluded words must follow "get" directly.
 */
const ofTheDatabase = Object.entries(sources).filter(([name]) =>
  /^get(?!Production|BrandPic|Factory|NextProcessesFactoryComplete)/.test(name),
) as [string, sources.CompleteSource][];

test.each(ofTheDatabase)('%s answers at most 40 rows, with a term or without', async (_name, source) => {
  // The quote would break a statement that took the term unescaped. `where` is there for the
  // brands, which answer nothing without a customer.
  for (const term of [undefined, "o'a"]) {
    expect((await source({ term, where: 'id=12' })).length).toBeLessThanOrEqual(40);
  }
});

test('completions find what holds the typed text, quotes and all', async () => {
  // The blanks around the term are deliberate: they must not take part in the search.
  const names = await getClientNameComplete({ term: " d'aubi " });
  expect(names.length).toBeGreaterThan(0);
  expect(names.every(({ value }) => value.toLowerCase().includes("d'aubi"))).toBe(true);
  expect((await getProductNoComplete({ term: '26001' })).map(({ value }) => value)).toHaveLength(1);
  const { updateSettings } = useAppStore.getState().actions;
  // Server 1 switches the country column to English names, which "portu" is then matched against.
  updateSettings({ baseQuery: { visit_server_id: '1', session_id: 's' } });
  expect(await getDistrictTopCountryByNameComplete({ term: 'portu' })).toMatchObject([{ value: 'Portugal' }]);
  expect(await getCountryNameComplete({ term: '' })).not.toHaveLength(0);
});

test('what was typed in full comes first, then what is shorter', async () => {
  expect(values(await getSizeNameComplete({ term: 'L' })).slice(0, 2)).toEqual(['L', 'XL']);
});

test('a product class is shown with the classes above it', async () => {
  // Class 900 hangs below class 7, so the path must climb two levels, though the term matches the
  // lowest name alone.
  await company.host.sql(
    "INSERT INTO product_class (id, class_name, class_level, parent_id, to_hide) VALUES (900, 'Cargo', 3, 7, 1)",
  );
  expect(values(await getProductClass3Complete({ term: 'carg' }))).toEqual(['Men->Trousers->Cargo']);
});

test('only numbers get into a statement as ids', async () => {
  await expect(getFactoryComplete({}, '5 OR 1=1')).rejects.toThrow('Invalid ID');
  await expect(getNextProcessesFactoryComplete({}, [4, '5) OR (1=1'])).rejects.toThrow('Invalid ID');
  await expect(getBrandPic(12, 'none')).rejects.toThrow('Invalid brand ID');
  expect(await getNextProcessesFactoryComplete({}, [])).toEqual([]);
  const ofTwoClasses = await getNextProcessesFactoryComplete({}, [4, 5]);
  expect(ofTwoClasses).not.toHaveLength(0);
  // The text form, with its blank and trailing comma, must come to the same ids as the list.
  expect(await getNextProcessesFactoryComplete({}, '4, 5,')).toEqual(ofTwoClasses);
  const own = await company.host.sql('SELECT id FROM client_brand_name WHERE client_id = 12');
  expect(own).not.toHaveLength(0);
  // The digits after "id=" are taken and the rest is dropped, so the condition can't widen the
  // result beyond customer 12.
  expect(await getBrandComplete({ where: 'id=12 OR 1=1' })).toHaveLength(own.length);
  expect(await getBrandComplete({ where: 'id=x' })).toEqual([]);
});
