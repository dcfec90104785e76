/*
 * Searches and sorts the countries for choosing an area code, and gives the letter each is listed
 * under.
 */
import { collators } from '#/utils/collators';
import type { CountryCodeRow } from './userServices';

export function filterCountries(countries: readonly CountryCodeRow[], search: string): CountryCodeRow[] {
  const query = search.trim().toUpperCase();
  // Names are searched with the plus sign and codes without it, so '+86' finds the code '86'. An
  // empty search finds everything.
  const code = query.replace('+', '');
  return countries
    .filter(country => {
      const names = `${country.district_name_en}${country.district_name}${country.country_name}`;
      return names.toUpperCase().includes(query) || country.area_code.includes(code);
    })
    .sort((a, b) => collators.plain.compare(nameOf(a), nameOf(b)));
}

function nameOf({ district_name_en, district_name }: CountryCodeRow): string {
  return district_name_en || district_name;
}

/** The letter under which a country stands. */
export function letterOf(country: CountryCodeRow): string {
  const first = (nameOf(country) || country.country_name).trim().charAt(0).toUpperCase();
  // Names that don't start with A to Z, such as '南极', share '#'.
  return /[A-Z]/.test(first) ? first : '#';
}
