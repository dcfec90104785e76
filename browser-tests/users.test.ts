import { expect, test } from './app';

test('unlocks a user, resets a password and deletes an account', async ({ page, phone }) => {
  await phone.start({ route: 'UserPermissionList' });
  await expect(page.getByRole('tab', { name: 'Users(7)' })).toBeVisible();
  const row = page.getByRole('button', { name: 'Wei Zhang', exact: true });
  await row.getByLabel('Unlock this user?').click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByText('The user was unlocked')).toBeVisible();
  await expect(row.getByLabel('Unlock this user?')).toBeHidden();

  const swipe = async () => {
    const box = await row.boundingBox();
    if (!box) throw new Error('The row is not in sight');
    await phone.drag([320, box.y + 20], [60, box.y + 20]);
  };
  await swipe();
  await page.getByRole('button', { name: 'Reset password' }).click();
  await expect(page.getByText('+39 3471240365')).toBeVisible();
  await page.getByLabel('New password').fill('abc123');
  await page.getByLabel('Repeat').fill('abc124');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('The two passwords differ')).toBeVisible();
  await page.getByLabel('Repeat').fill('abc123');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('The password was reset')).toBeVisible();

  await expect(async () => {
    await swipe();
    await page.getByRole('button', { name: 'Delete', exact: true }).click({ timeout: 500 });
  }).toPass();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(row).toBeHidden();
  await expect(page.getByRole('tab', { name: 'Users(6)' })).toBeVisible();
});

test('makes a role on the way to a new user', async ({ page, phone }) => {
  await phone.start({ route: 'UserPermissionList' });
  await page.getByRole('button', { name: 'New user' }).click();
  await page.getByRole('button', { name: 'Account type' }).click();
  await page.getByRole('menuitem', { name: 'Staff' }).click();
  await page.getByRole('button', { name: 'Choose companies' }).click();
  await page.getByRole('button', { name: 'Tessile Aurora S.r.l.' }).click();
  await page.getByLabel('Account', { exact: true }).fill('3401234567');
  await page.getByLabel('Password', { exact: true }).fill('abc123');
  await page.getByLabel('Repeat', { exact: true }).fill('abc123');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Please enter the name')).toBeVisible();
  await page.getByRole('textbox').nth(1).fill('Gina Verdi');

  await page.getByText('Choose a role', { exact: true }).click();
  await page.getByPlaceholder('Role').fill(' Cashier ');
  await page.getByRole('button', { name: 'New role' }).click();
  await expect(page.getByLabel('Role', { exact: true })).toHaveValue('Cashier');
  await page.getByRole('checkbox', { name: 'Create' }).first().click();
  await page.getByText('Ticked', { exact: true }).click();
  await expect(page.getByText('Ticked permissions')).toBeVisible();
  await page.getByText('Confirm', { exact: true }).last().click();
  await page.getByRole('button', { name: 'Save' }).last().click();

  await expect(page.getByText('Cashier', { exact: true })).toBeVisible();
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('button', { name: 'Gina Verdi', exact: true })).toBeVisible();
  await expect(page.getByRole('tab', { name: 'Users(8)' })).toBeVisible();
});
