/*
 * Renews the session while a search is typed, then checks that the next request carries the new
 * session and that the text is still there after going back.
 */
import { expect, test } from './app';

test('an open page takes over the session of a new login, and keeps what was typed', async ({ phone }) => {
  phone.open('ClientList');
  await phone.tap('Name, phone or tax number');
  await phone.type('rossi');
  phone.renewSession();
  await phone.settled();

  await phone.tap('Confezioni Rossi');
  expect(phone.requests.at(-1)?.url).toContain('session_id=session-2-');
  await phone.back();
  expect(phone.views().find(({ placeholder }) => placeholder === 'Name, phone or tax number')?.text).toBe(
    'rossi',
  );
});
