/*
 * Walks through the user administration in a browser: unlocking, a password reset, deletion, a new
 * user with a new role or supplier, and the place of the time wheels. Each test opens its route
 * with `phone.start`, finds things by their accessible names and waits for a text or a count
 * before it goes on. Steps within a test build on each other. Data don't carry over between tests:
 * the first ends at 6 users, yet the second adds one and expects 8.
 */
import { expect, lookAgain, test } from './app';

test('unlocks a user, resets a password and deletes an account', async ({ page, phone }) => {
  await phone.start({ route: 'UserPermissionList' });
  await expect(page.getByRole('tab', { name: 'Users(7)' })).toBeVisible();
  // A locator is looked up anew at each use, so this one still fits after the list is drawn again,
  // and finds nothing once the user is deleted.
  const row = page.getByRole('button', { name: 'Wei Zhang', exact: true });
  await row.getByLabel('Unlock this user?').click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByText('The user was unlocked')).toBeVisible();
  // The message alone doesn't show that the row has changed. `toBeHidden` also passes when the
  // button is gone from the page.
  await expect(row.getByLabel('Unlock this user?')).toBeHidden();

  await phone.swipe(row);
  await page.getByRole('button', { name: 'Reset password' }).click();
  await expect(page.getByText('+39 3471240365')).toBeVisible();
  await phone.type(page.getByLabel('New password'), 'abc123');
  // One character off, so saving has to be refused and the form has to stay open for the second
  // try.
  await phone.type(page.getByLabel('Repeat'), 'abc124');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('The two passwords differ')).toBeVisible();
  // This passes only if typing replaces what the field holds: appended, it would read abc124abc123
  // and still differ.
  await phone.type(page.getByLabel('Repeat'), 'abc123');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('The password was reset')).toBeVisible();

  const remove = page.getByRole('button', { name: 'Delete', exact: true });
  // Swipe and check are repeated together until the whole button is in view (`ratio: 1`). The
  // short timeout ends a failed check after a second, so that the swipe itself is tried again.
  await expect(async () => {
    await phone.swipe(row);
    await expect(remove).toBeInViewport({ ratio: 1, timeout: 1000 });
  }).toPass();
  await remove.click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(row).toBeHidden();
  await expect(page.getByRole('tab', { name: 'Users(6)' })).toBeVisible();
});

test('makes a role on the way to a new user, who is given companies of their maker', async ({
  page,
  phone,
}) => {
  // A host may write the list as a text.
  await phone.start({ route: 'UserPermissionList', company: { login_user: { user_basic: '1,3' } } });
  await page.getByRole('button', { name: 'New user' }).click();
  await page.getByRole('button', { name: 'Account type' }).click();
  await page.getByRole('menuitem', { name: 'Staff' }).click();
  await page.getByRole('button', { name: 'Choose companies' }).click();
  await lookAgain(page);
  await page.getByRole('button', { name: 'Tessile Aurora S.r.l.' }).click();
  // A company outside the maker's list must be absent altogether: a count of 0 fails on a hidden
  // element too, where `toBeHidden` would pass.
  await expect(page.getByText('极光服饰')).toHaveCount(0);
  await phone.type(page.getByLabel('Account', { exact: true }), '3401234567');
  await phone.type(page.getByLabel('Password', { exact: true }), 'abc123');
  await phone.type(page.getByLabel('Repeat', { exact: true }), 'abc123');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Please enter the name')).toBeVisible();
  // Counted from 0, this is the second text field of the page, so a field put in before it would
  // shift the choice.
  await phone.type(page.getByRole('textbox').nth(1), 'Gina Verdi');

  await page.getByText('Choose a role', { exact: true }).click();
  // The spaces are there to be trimmed: the role's form has to open with "Cashier".
  await phone.type(page.getByPlaceholder('Role'), ' Cashier ');
  await page.getByRole('button', { name: 'New role' }).click();
  await expect(page.getByLabel('Role', { exact: true })).toHaveValue('Cashier');
  await page.getByRole('checkbox', { name: 'Create' }).first().click();
  // The lowest permission is within reach while the keyboard is up.
  await phone.type(page.getByLabel('Description', { exact: true }), 'Evenings');
  await page.getByRole('checkbox', { name: 'Customers' }).click();
  await page.getByText('Selected', { exact: true }).click();
  await expect(page.getByText('Ticked permissions')).toBeVisible();
  await page.getByText('Confirm', { exact: true }).last().click();
  // The user's form has a "Save" of its own, so the match latest in the document is taken.
  await page.getByRole('button', { name: 'Save' }).last().click();

  await expect(page.getByText('Cashier', { exact: true })).toBeVisible();
  await lookAgain(page);
  // Without `last()` this click also demands that only one "Save" is left: Playwright refuses a
  // click on several matches.
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('button', { name: 'Gina Verdi', exact: true })).toBeVisible();
  await expect(page.getByRole('tab', { name: 'Users(8)' })).toBeVisible();
});

test('a role that is stored after "back" leaves the user’s form with its text', async ({
  page,
  phone,
  server,
}) => {
  await phone.start({ route: 'UserPermissionList' });
  await page.getByRole('button', { name: 'New user' }).click();
  await page.getByRole('button', { name: 'Account type' }).click();
  await page.getByRole('menuitem', { name: 'Staff' }).click();
  await phone.type(page.getByLabel('Account', { exact: true }), '3409876543');
  await page.getByText('Choose a role', { exact: true }).click();
  await phone.type(page.getByPlaceholder('Role'), 'Night shift');
  await page.getByRole('button', { name: 'New role' }).click();
  await page.getByRole('checkbox', { name: 'Create' }).first().click();

  // Only the first insert is slow. The step back at about 300 ms falls between the request and its
  // answer at 1500 ms.
  server.behave('/Role/insert', { delay: 1500, times: 1 });
  await page.getByRole('button', { name: 'Save' }).last().click();
  await page.waitForTimeout(300);
  await phone.back();
  await expect(page.getByText('Night shift', { exact: true })).toBeVisible();
  // The role's name has appeared, so what follows the answer is under way. Half a second more
  // gives a late step back the time to close the user's form, which the next line would notice.
  await page.waitForTimeout(500);
  await expect(page.getByLabel('Account', { exact: true })).toHaveValue('3409876543');
});

test('the field of a time stays in sight above its wheels', async ({ page, phone }) => {
  await phone.start({ route: 'UserForm', params: { id: '5' } });
  const field = page.getByRole('button', { name: 'Start', exact: true });
  // At the lower edge the button lies where the wheels come up, so the page has to move it.
  await field.evaluate(button => button.scrollIntoView({ block: 'end' }));
  await field.click();
  const panel = page.getByRole('button', { name: 'Confirm' });
  await expect(panel).toBeVisible();
  await expect(async () => {
    // Both boxes are measured together, as the page may still be scrolling. With "Confirm" at y
    // 400 the field must end above 380. A missing panel counts as 0, which makes the bound -20 and
    // leads to another try.
    const [below, above] = await Promise.all([panel.boundingBox(), field.boundingBox()]);
    expect((above?.y ?? 0) + (above?.height ?? 0)).toBeLessThan((below?.y ?? 0) - 20);
  }).toPass({ timeout: 3000 });
});

test('a supplier made on a page of the host is the account’s at once', async ({ page, phone }) => {
  await phone.start({ route: 'UserForm' });
  await page.getByRole('button', { name: 'Account type' }).click();
  await page.getByRole('menuitem', { name: 'Suppliers' }).click();
  const field = page.getByPlaceholder('Choose a supplier');
  await phone.type(field, 'Filatura Nuova');
  await lookAgain(page);
  await page.getByRole('button', { name: '+New supplier' }).click();
  await page.getByRole('button', { name: 'Store' }).click();
  await expect(field).toHaveValue('Filatura Nuova');
  await phone.type(page.getByLabel('Account', { exact: true }), '3401112233');
  await page.getByRole('button', { name: 'Save' }).click();
  // The form is left through the host, so the recorded calls are polled until there is exactly
  // one.
  await expect.poll(() => phone.calls('AppRouter.goBack')).toHaveLength(1);
});
