/*
 * Checks how a host's notice updates or removes a row of the customer list.
 */
import type { ClientListRecord } from './buildClientListSql';
import { patchClients } from './patchClients';

const row = (id: string, comp_name: string) => ({ id, comp_name, mobile: '1' }) as ClientListRecord;
const list = [row('1', 'Moda Conti'), row('2', 'Moda Rossi')];

test('a notice about one customer changes that row of the list alone', () => {
  // The number 2 must find the row whose id is the text "2".
  const notice = { clientID: 2, clientName: 'Moda Bianchi', mobile: '555' };
  expect(patchClients(list, notice, ' moda ')).toEqual([
    list[0],
    expect.objectContaining({ id: '2', comp_name: 'Moda Bianchi', mobile: '555' }),
  ]);
  // Only the old name held "rossi", so the row goes.
  expect(patchClients(list, notice, 'rossi')).toEqual([list[0]]);
});
