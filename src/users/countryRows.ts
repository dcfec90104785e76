import type { CountryCodeRow } from './userServices';

export type CountryListRow =
  { type: 'header'; id: string; title: string } | { type: 'item'; id: string; item: CountryCodeRow };

export function filterCountries(countries: readonly CountryCodeRow[], search: string): CountryCodeRow[] {
  const query = search.trim().toUpperCase();
  const code = query.replace('+', '');
  return countries
    .filter(country => {
      const names = `${country.district_name_en}${country.district_name}${country.country_name}`;
      return names.toUpperCase().includes(query) || country.area_code.includes(code);
    })
    .sort((a, b) => nameOf(a).localeCompare(nameOf(b)));
}

interface Grouping {
  grouped: boolean;
  sticky: boolean;
}

/** The rows with their letters, and where each letter begins. */
export function countryListRows(countries: readonly CountryCodeRow[], { grouped, sticky }: Grouping) {
  const rows: CountryListRow[] = [];
  const letterPositions = new Map<string, number>();
  const stickyIndices: number[] = [];
  for (const item of countries) {
    const letter = letterOf(item);
    if (!letterPositions.has(letter)) {
      letterPositions.set(letter, rows.length);
      if (grouped && sticky) stickyIndices.push(rows.length);
      if (grouped) rows.push({ type: 'header', id: `header-${letter}`, title: letter });
    }
    rows.push({ type: 'item', id: item.id, item });
  }
  return { rows, letterPositions, stickyIndices };
}

function nameOf({ district_name_en, district_name }: CountryCodeRow): string {
  return district_name_en || district_name;
}

function letterOf(country: CountryCodeRow): string {
  const first = (nameOf(country) || country.country_name).trim().charAt(0).toUpperCase();
  return /[A-Z]/.test(first) ? first : '#';
}
