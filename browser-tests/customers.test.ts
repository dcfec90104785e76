/*
 * Plays a user's work with customers and their delivery addresses, from search, filters and
 * cancelling to the detail's figures and the address forms. Each test acts through the page and
 * then checks one or more of three places: the screen, the rows in the server's database, and the
 * calls that the host received. `server.behave` sets how a path answers until it is called again
 * for that path, so tests put a refusal, a delay or a lost connection before a step and lift it
 * afterwards. Each test has a company of its own, and changes need no undoing.
 */
import type { Page } from '@playwright/test';
import { expect, lookAgain, test } from './app';

const search = (page: Page) => page.getByPlaceholder('Name, phone or tax number');
const row = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('finds a customer whose name holds an apostrophe, and opens the detail', async ({ page, phone }) => {
  await phone.start({ route: 'ClientList' });
  // In lower case, and with an apostrophe, which would end a quoted SQL text early if it were not
  // bound or escaped.
  await phone.type(search(page), "d'aubi");
  await expect(row(page, 'Abbigliamento Conti')).toBeHidden();
  await row(page, "Boutique d'Aubigné").click();
  await expect(page.getByText('Trade in the last 90 days')).toBeVisible();
  await expect(page.getByText('Last trade: 2')).toBeVisible();

  // A touch on the chart shows its day. While the page still slides in, it may go past the chart.
  await expect(async () => {
    await page.touchscreen.tap(180, 300);
    await expect(page.getByText('Quantity', { exact: true })).toBeVisible({ timeout: 500 });
  }).toPass();
  // A small pinch zooms, too: else the page could take the fingers first.
  const days = () => page.locator('svg text').allTextContents();
  // The labels are read before the fingers move, as the zoom is only recognised by their change.
  const allDays = await days();
  await phone.pinch([180, 300], 60, 100);
  await expect.poll(days).not.toEqual(allDays);
  await phone.back();
  // Coming back from the detail keeps what was searched for.
  await expect(search(page)).toHaveValue("d'aubi");
});

test('cancels a customer, finds it among the cancelled and restores it', async ({ page, phone, server }) => {
  const name = 'Abbigliamento Greco';
  await phone.start({ route: 'ClientList' });
  await expect(row(page, name)).toBeVisible();

  // The refusal comes first: its reason has to be shown, and the row has to stay.
  server.behave('/Client/delete', { status: 0, info: 'This customer has open orders.' });
  await phone.swipe(row(page, name));
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(page.getByText('This customer has open orders.')).toBeVisible();
  await expect(row(page, name)).toBeVisible();

  // Without an answer to give, `behave` lifts the refusal, and the same steps now succeed.
  server.behave('/Client/delete');
  await phone.swipe(row(page, name));
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(row(page, name)).toBeHidden();
  // After the deletion the app asks the host to fetch the `company` table again.
  expect(await phone.calls('AppDataRepository.syncDataWithServer')).toContainEqual([['company']]);

  await page.getByRole('button', { name: 'Filter' }).click();
  await page.getByText('In use').click();
  await page.getByText('Cancelled').click();
  await page.getByText('Confirm').click();
  // Until the drawer has left it takes the touches.
  const restore = page.getByRole('button', { name: 'Restore', exact: true });
  await expect(async () => {
    await phone.swipe(row(page, name));
    await expect(restore).toBeInViewport({ ratio: 1, timeout: 1000 });
  }).toPass();
  await restore.click();
  // The list shows the cancelled ones now, so a restored customer leaves it.
  await expect(row(page, name)).toBeHidden();
  // Against its name, 1 marks a customer in use: the scrolling test below selects by the same
  // value those that the list has to show.
  expect(server.rows('SELECT to_hide FROM company WHERE comp_name = :name', { name })).toEqual([
    { to_hide: 1 },
  ]);
});

test('a filter that is typed narrows the list', async ({ page, phone }) => {
  await phone.start({ route: 'ClientList' });
  await expect(row(page, 'Abbigliamento Conti')).toBeVisible();
  await page.getByRole('button', { name: 'Filter' }).click();
  // Exact, as the search field's placeholder contains "tax number" as well, and a loose match
  // ignores case.
  await phone.type(page.getByPlaceholder('Tax number', { exact: true }), '788591');
  await phone.type(page.getByPlaceholder('Customer name'), 'greco');
  // Puts the keyboard away, so that the button below can be tapped.
  await phone.back();
  await page.getByText('Confirm').click();
  await expect(row(page, 'Abbigliamento Conti')).toBeHidden();
  await expect(row(page, 'Abbigliamento Greco')).toBeVisible();
});

test('lists every customer once while scrolling to the end', async ({ page, phone, server }) => {
  await phone.start({ route: 'ClientList' });
  await expect(row(page, 'Abbigliamento Conti')).toBeVisible();
  // Gathered after every turn, since a row that was scrolled past needn't stay in the page.
  const seen = new Set<string>();
  await page.mouse.move(180, 400);
  // A bound for a list that never ends: 200 turns of 300 px reach 60,000 px at most.
  for (let turn = 0; turn < 200; turn += 1) {
    await page.mouse.wheel(0, 300);
    await page.waitForTimeout(40);
    const shown = await page
      .locator('[role="button"][aria-label]')
      .evaluateAll(rows => rows.map(button => button.getAttribute('aria-label') ?? ''));
    for (const name of shown) seen.add(name);
    // Until the end is in the page, `boundingBox` gives up after 1 ms and throws; `null` then
    // means to scroll on.
    const end = await page
      .getByText('No more')
      .boundingBox({ timeout: 1 })
      .catch(() => null);
    // 640 is the height of the screen: the text must be in sight, not merely in the page.
    if (end && end.y < 640) break;
  }
  const customers = server.rows('SELECT comp_name FROM company WHERE comp_type = 1 AND to_hide = 1');
  const missing = customers.filter(customer => !seen.has(String(customer.comp_name)));
  expect(missing).toEqual([]);
});

test('the detail tells of a refusal and of a broken connection, and loads on a tap', async ({
  page,
  phone,
  server,
}) => {
  const client = { id: 9, comp_name: 'Boutique Girard', client_type_name: 'VIP' };
  // A refusal without a readable reason is shown like a broken connection; the next one has a
  // text, which is shown itself.
  server.behave('/Ajax/getClientAnalysisInfo', { status: 0, info: [] });
  await phone.start({ route: 'ClientDetail', params: { client } });
  await expect(page.getByText('Network error. Tap to try again.')).toBeVisible();
  server.behave('/Ajax/getClientAnalysisInfo', { status: 0, info: 'No right to see figures.' });
  await page.getByText('Network error. Tap to try again.').click();
  await expect(page.getByText('No right to see figures.')).toBeVisible();
  server.behave('/Ajax/getClientAnalysisInfo', { disconnect: 'before' });
  // The next tap may fall where the last one did, and would be ignored as its bounce if it came at
  // once.
  await lookAgain(page);
  await page.getByText('No right to see figures.').click();
  await expect(page.getByText('Network error. Tap to try again.')).toBeVisible();
  server.behave('/Ajax/getClientAnalysisInfo');
  await lookAgain(page);
  await page.getByText('Network error. Tap to try again.').click();
  await expect(page.getByText('Trade in the last 90 days')).toBeVisible();

  // Another customer's change is none of this screen's business.
  await phone.notify('NativeNotClientList', { clientID: 10, clientName: 'Someone else' });
  // This one has the id of the customer on screen, so the shown name changes.
  await phone.notify('NativeNotClientDetail', { clientID: 9, clientName: 'Girard & Fils' });
  await expect(page.getByText('Girard & Fils')).toBeVisible();
  await page.getByText('Payment', { exact: true }).click();
  // The payment is opened with the name from the start parameters, not with the one that the
  // notification brought.
  await expect(page.getByText('clientName: Boutique Girard')).toBeVisible();
});

test('adds an address with its country once, however often save is tapped', async ({
  page,
  phone,
  server,
}) => {
  await phone.start({ route: 'AddressList', params: { clientID: 12 } });
  await page.getByText('Add address').click();
  await lookAgain(page);
  await page.getByText('Save address').click();
  await expect(page.getByText("This can't be empty")).toBeVisible();

  await phone.type(page.getByLabel('Contact'), "Ines d'Amico");
  await page.getByText('Countries and regions').last().click();
  await phone.type(page.getByPlaceholder('Countries and regions'), 'portu');
  await page.getByText('Portugal').click();
  await expect(page.getByRole('button', { name: 'Countries and regions Portugal' })).toBeVisible();

  // The first save stays unanswered for half a second, so the second tap falls while it is under
  // way.
  server.behave('/Ajax/saveClientDeliverAddress', { delay: 500 });
  const save = page.getByText('Save address');
  await save.click();
  // `force` skips the wait for a button that can be tapped; without it a disabled button would
  // hold the test up instead of taking the second tap.
  await save.click({ force: true });
  await expect(page.getByText("Ines d'Amico")).toBeVisible();
  server.behave('/Ajax/saveClientDeliverAddress');
  const stored = server.rows('SELECT id FROM client_delivery_address WHERE contact = :name', {
    name: "Ines d'Amico",
  });
  // Counted in the database, as a second copy there might not show on the screen yet.
  expect(stored).toHaveLength(1);

  // Changes carry the lock version of the last answer, not of the first load.
  await page.getByRole('radio').last().click();
  const defaults = () =>
    server.rows('SELECT contact FROM client_delivery_address WHERE client_id = 12 AND is_default = 1');
  // The whole list is compared: the address that was the default before must have lost its mark.
  await expect.poll(defaults).toEqual([{ contact: "Ines d'Amico" }]);
  await page.getByRole('button', { name: 'Delete' }).last().click();
  await page.getByRole('dialog').getByText('Confirm').click();
  await expect(page.getByText("Ines d'Amico")).toBeHidden();
});

test('two windows change one customer’s addresses', async ({ page, phone, server }) => {
  // Triples the time limit, as two pages take turns here.
  test.slow();
  const client_id = 14;
  // Ordered by id, so new contacts follow the older ones in the order of their saving.
  const contacts = () =>
    server
      .rows('SELECT contact FROM client_delivery_address WHERE client_id = :client_id ORDER BY id', {
        client_id,
      })
      .map(({ contact }) => contact);
  // The `phone` fixture is tied to the first page; this types into whichever window it is given.
  const enterContact = async (window: Page, contact: string) => {
    await window.getByLabel('Contact').click();
    await window.keyboard.press('Control+A');
    await window.keyboard.type(contact);
    // Closes the keyboard, which covers the button.
    await window.keyboard.press('Escape');
  };
  const addTo = async (window: Page, contact: string) => {
    // A page in the background may not draw frames, and what waits for one would stand still.
    await window.bringToFront();
    await window.getByText('Add address').click();
    await enterContact(window, contact);
    await window.getByText('Save address').click();
  };
  const refusal = 'The addresses were changed by someone else. Please load them again.';
  await phone.start({ route: 'AddressList', params: { clientID: client_id } });
  await expect(page.getByText('Add address')).toBeVisible();
  const other = await page.context().newPage();
  // The address holds the route and its parameters, so the second window opens the same customer's
  // list.
  await other.goto(page.url());
  await expect(other.getByText('Add address')).toBeVisible();
  // The sample company may have given this customer addresses already; the checks below add to
  // these.
  const before = contacts();

  // The other window's list is old by then: its form looks again by itself.
  await addTo(page, 'Rosa');
  await expect(page.getByText('Rosa')).toBeVisible();
  await addTo(other, 'Dario');
  await expect(other.getByText('Dario')).toBeVisible();
  // Rosa was saved after this window had loaded its list, so she can only come from a fresh look
  // at the server.
  await expect(other.getByText('Rosa')).toBeVisible();
  expect(contacts()).toEqual([...before, 'Rosa', 'Dario']);

  // Every `div` around a card matches too, up to the one around the whole list. The last match in
  // the page's order is the innermost of the last card with this name.
  const cardOf = (window: Page, contact: string) =>
    window
      .locator('div')
      .filter({ hasText: contact })
      .filter({ has: window.getByRole('radio') })
      .last();
  await page.bringToFront();
  // This window hasn't heard of Dario, so its choice is refused. The refusal also loads the list
  // again, which is why Dario appears and the same tap succeeds the second time.
  await cardOf(page, 'Rosa').getByRole('radio').click();
  await expect(page.getByText(refusal)).toBeVisible();
  await expect(page.getByText('Dario')).toBeVisible();
  await cardOf(page, 'Rosa').getByRole('radio').click();
  await expect
    .poll(() =>
      server.rows(
        'SELECT contact FROM client_delivery_address WHERE client_id = :client_id AND is_default = 1',
        { client_id },
      ),
    )
    .toEqual([{ contact: 'Rosa' }]);

  // What one window has changed, the other doesn't overwrite unseen.
  for (const [window, contact] of [
    [other, 'Dario Neri'],
    [page, 'Dario Russo'],
  ] as const) {
    await window.bringToFront();
    await cardOf(window, 'Dario').getByRole('button', { name: 'Edit' }).click();
    await enterContact(window, contact);
  }
  await page.getByText('Save address').click();
  await expect(page.getByText('Dario Russo')).toBeVisible();
  await other.bringToFront();
  // Trying again must not push the change through. The message has to vanish between the attempts,
  // or the second check could be met by the first one's message.
  for (let attempt = 0; attempt < 2; attempt += 1) {
    await other.getByText('Save address').click();
    await expect(other.getByText(refusal)).toBeVisible();
    await expect(other.getByText(refusal)).toBeHidden();
  }
  // "Dario Russo" was saved first and stays; "Dario Neri" has reached no row.
  expect(contacts()).toEqual([...before, 'Rosa', 'Dario Russo']);
  await other.close();
});

test('an address whose answer was lost is stored once', async ({ page, phone, server }) => {
  await phone.start({ route: 'AddressList', params: { clientID: 15 } });
  await page.getByText('Add address').click();
  await phone.type(page.getByLabel('Contact'), 'Lost once');
  await phone.back();
  // The server carries the request out and the connection breaks before the answer: the page sees
  // an error, yet the address is stored.
  server.behave('/Ajax/saveClientDeliverAddress', { disconnect: 'after' });
  await page.getByText('Save address').click();
  await expect(page.getByText('Network error')).toBeVisible();
  server.behave('/Ajax/saveClientDeliverAddress');
  // Filters by the beginning that both names share, so a second row would be found under either of
  // them.
  const stored = () =>
    server
      .rows('SELECT contact FROM client_delivery_address WHERE client_id = 15 ORDER BY id')
      .filter(({ contact }) => String(contact).startsWith('Lost'));
  expect(stored()).toHaveLength(1);

  // What was typed since then changes the stored one.
  await phone.type(page.getByLabel('Contact'), 'Lost and found');
  await phone.back();
  await page.getByText('Save address').click();
  await expect(page.getByText('Lost and found')).toBeVisible();
  // One row with the new name: the second save changed the stored address and added none.
  expect(stored()).toEqual([{ contact: 'Lost and found' }]);
});

test('hands the address of a sale back to the host exactly once', async ({ page, phone, server }) => {
  const [address] = server.rows(
    'SELECT client_id, contact FROM client_delivery_address WHERE id = (SELECT MIN(id) FROM client_delivery_address)',
  );
  // One entry for each call, each a list of arguments; hence the double brackets in the check
  // below.
  const handed = () => phone.calls('AppRouter.onShippingAddressSelected');
  const params = {
    clientID: address?.client_id,
    entryType: 'sale',
    addressDic: { id: '', contact: 'Old contact', is_default: '0' },
  };
  // Opened as the host does it for a sale, with an address that has no id yet. Going back hands it
  // over with just the contact changed.
  await phone.start({ route: 'AddressInsert', params });
  await phone.type(page.getByLabel('Contact'), 'New contact');
  await page.getByRole('button', { name: 'Back' }).click();
  expect(await handed()).toEqual([[{ addressDic: { id: '', contact: 'New contact', is_default: '0' } }]]);
  expect(await phone.calls('AppRouter.goBack')).toHaveLength(1);

  // A saved address that was chosen is not overtaken by the form's own.
  await phone.start({ route: 'AddressInsert', params });
  await page.getByText('Choose another address').click();
  await page.getByText(String(address?.contact), { exact: true }).first().click();
  // The host asks to go back after an address was chosen. The form could hand over its own now,
  // and a second entry would show it.
  await phone.notify('AppShippingAddressBackRequested', {});
  const addresses = (await handed()) as [{ addressDic: { contact: string } }][];
  expect(addresses.map(([{ addressDic }]) => addressDic.contact)).toEqual([address?.contact]);
});
