/*
 * Checks which countries a search finds and in which order, by name in either language or by area
 * code.
 */
import { filterCountries } from './countryRows';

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

// A lone '+' leaves an empty code, which is part of every area code, so all four countries are
// found.
test.each([
  ['+', ['56', '86', '39', '672']],
  ['+86', ['86']],
  [' chi ', ['56', '86']],
  ['意', ['39']],
  ['xyz', []],
])('%s finds %j', (search, codes) => {
  expect(filterCountries(countries, search).map(({ area_code }) => area_code)).toEqual(codes);
});
