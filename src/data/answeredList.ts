import { isRecord } from '#/utils/isRecord';
import type { ServerFields } from './serverValues';

/** The rows of a page, or its groups of rows. Some servers put them beside the pages, and then write null for none. */
export function answeredList({ list }: ServerFields): unknown {
  if (!isRecord(list)) return list;
  const { pageInfo, ...listed } = list;
  return 'list' in listed ? listed.list : listed;
}
