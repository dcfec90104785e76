import { countryListRows, filterCountries } from './countryRows';

const country = (district_name_en: string, district_name: string, area_code: string) => ({
  id: area_code,
  country_name: district_name_en || district_name,
  district_name,
  district_name_en,
  area_code,
});
const countries = [
  country('Italy', '意大利', '39'),
  country('China', '中国', '86'),
  country('', '南极', '672'),
  country('Chile', '智利', '56'),
];

test.each([
  ['+', ['56', '86', '39', '672']],
  ['+86', ['86']],
  [' chi ', ['56', '86']],
  ['意', ['39']],
  ['xyz', []],
])('%s finds %j', (search, codes) => {
  expect(filterCountries(countries, search).map(({ area_code }) => area_code)).toEqual(codes);
});

test('each letter leads to its first row, with or without headers', () => {
  const sorted = filterCountries(countries, '');
  const grouped = countryListRows(sorted, { grouped: true, sticky: true });
  for (const [letter, at] of grouped.letterPositions) {
    expect(grouped.rows[at]).toMatchObject({ type: 'header', title: letter });
  }
  expect(grouped.stickyIndices).toEqual([...grouped.letterPositions.values()]);
  const plain = countryListRows(sorted, { grouped: false, sticky: true });
  expect(plain.rows).toHaveLength(4);
  expect(plain.stickyIndices).toEqual([]);
  expect(plain.rows[plain.letterPositions.get('I') ?? -1]).toMatchObject({ item: { area_code: '39' } });
  expect([...plain.letterPositions.keys()].sort()).toEqual(['#', 'C', 'I']);
});
