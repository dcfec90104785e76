import type { Page } from '@playwright/test';
import { savedConfiguration } from '#standin/server/configurationActions';
import { expect, test } from './app';

/**
 * Describes only the part of the page's standin object that is used here. It serves the casts
 * below, since window has no such type.
 */
interface StandIn {
  standin: {
    answer(module: string, method: string, fn: (record: unknown) => Promise<unknown>): void;
    startRoot(route: string): void;
  };
}

/** The host refuses to store the device's record once, and then keeps it. */
function refuseOnce(page: Page, info: string): Promise<void> {
  // The function runs in the browser and can't see the variables of the test, so the message is
  // handed over as an argument. The stored record and the flag live in the page's memory and are
  // gone once it is loaded anew.
  return page.evaluate(message => {
    const { standin } = window as unknown as StandIn;
    let stored: unknown;
    let isRefused = false;
    standin.answer('PrintSetting', 'getLocalPrintConfig', async () => stored);
    standin.answer('PrintSetting', 'saveLocalPrintConfig', async record => {
      // The flag is set only after both uses. The first save stores nothing and answers with
      // status 0 and the message; the second finds the flag set, keeps the record and answers with
      // an empty object.
      if (isRefused) stored = record;
      const answer = isRefused ? {} : { status: 0, info: message };
      isRefused = true;
      return answer;
    });
  }, info);
}

/**
 * Opens the screen inside the page that is already loaded, because a new load would lose the
 * record kept by refuseOnce.
 */
const openAgain = (page: Page) =>
  page.evaluate(() => (window as unknown as StandIn).standin.startRoot('PrintDynamicSetting'));

test('finds a printer, and keeps what is chosen for device and account', async ({ page, phone, server }) => {
  await phone.start({ route: 'PrintDynamicSetting' });
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const option = (name: string) => page.getByRole('radio', { name, exact: true });
  const save = button('Save');
  await save.tap();
  await expect(page.getByText('Enter the printer’s IP address')).toBeVisible();

  await phone.type(page.getByPlaceholder('Printer IP'), ' 192.168.1.20');
  await button('Printer').tap();
  await option('HP LaserJet M404 (warehouse)').tap();
  await page.getByText('Confirm').tap();
  // The address was typed with a blank in front, which must be gone by now.
  await expect(page.getByPlaceholder('Printer IP')).toHaveValue('192.168.1.20');
  // A pattern is used because the button's name goes on with the chosen value, so the exact name
  // would change with it.
  await expect(button(/^Sales-Printer/)).toContainText('HP-M404');

  await phone.type(page.getByPlaceholder('Default user'), 'mar');
  await page.getByRole('menuitem', { name: 'Marta Nowak' }).tap();

  await button(/^Paper size/)
    .first()
    .tap();
  await option('Executive').tap();
  await page.getByText('Confirm').tap();
  await option('Sideways').first().tap();
  await button(/^Printed with/).tap();
  await page.getByRole('checkbox', { name: 'Company logo' }).tap();
  await page.getByText('Confirm').tap();

  // Has to come before Save and after the screen was first opened: from here on the host knows no
  // record until one is saved.
  await refuseOnce(page, 'The phone is locked');
  await save.tap();
  await expect(page.getByText('The phone is locked')).toBeVisible();
  await save.tap();
  await expect(page.getByText('Saved')).toBeVisible();
  // Polled, as the screen may close a moment after the message. Exactly one call also means that
  // the refused save did not leave the screen.
  await expect.poll(() => phone.calls('AppRouter.goBack')).toHaveLength(1);
  const { app_config, habits } = savedConfiguration(server);
  expect(app_config).toMatchObject({ sale_print_direction: '2', sale_include_basic_logo: '1' });
  // The gap of the label was not touched in this test, so it shows that saving keeps values
  // besides the changed ones.
  expect(habits).toMatchObject({
    print: { config: { print_name: 'HP-M404', printer_name: 'Marta Nowak', label_layout: { gap: '3' } } },
  });

  await openAgain(page);
  await expect(button(/^Printer/)).toContainText('HP-M404');
  await expect(page.getByPlaceholder('Default user')).toHaveValue('Marta Nowak');
  await expect(button(/^Paper size/).first()).toContainText('Executive');
  await expect(option('Sideways').first()).toBeChecked();
  await expect(button(/^Printed with/)).toContainText('Company logo');
});

test('thermal paper takes options away and gives them back as they were', async ({ page, phone }) => {
  await phone.start({ route: 'PrintDynamicSetting' });
  const thermalPaper = page.getByRole('switch', { name: 'Thermal paper' });
  const content = page.getByRole('button', { name: /^Printed with/ });
  await page.getByRole('radio', { name: 'Sideways' }).first().tap();
  // Looked at before the switch is used, so that the absence below can only come from thermal
  // paper.
  await expect(content).toContainText('Product pictures');
  await thermalPaper.tap();
  // The first Sideways choice goes and one other stays. The first must be back, and still chosen,
  // when the switch is turned off.
  await expect(page.getByRole('radio', { name: 'Sideways' })).toHaveCount(1);
  await expect(content).not.toContainText('Product pictures');
  await thermalPaper.tap();
  await expect(page.getByRole('radio', { name: 'Sideways' }).first()).toBeChecked();
  await expect(content).toContainText('Product pictures');
});

test('adds a bridge, prints over it, and deletes another one', async ({ page, phone, server }) => {
  await phone.start({ route: 'PrintDynamicSetting' });
  await page.getByRole('radio', { name: 'Bridge', exact: true }).tap();
  await expect(page.getByRole('radio', { name: 'Default VY-70413' })).toBeChecked();
  await page.getByRole('button', { name: 'Add' }).tap();
  const added = page.getByRole('radio', { name: 'Default VY-70503' });
  // Adding a bridge doesn't choose it; VY-70413 stays the default until the new one is tapped.
  await expect(added).not.toBeChecked();
  await added.tap();

  await phone.swipe(page.getByText('VY-70413'));
  await page.getByRole('button', { name: 'Delete', exact: true }).first().tap();
  await page.getByRole('button', { name: 'Confirm' }).tap();
  await expect(page.getByText('VY-70413')).toBeHidden();
  // Deleting the other bridge must leave the choice alone, and the saved habits below name the
  // same bridge.
  await expect(added).toBeChecked();

  await page.getByRole('button', { name: 'Copy VY-70503' }).tap();
  await expect(page.getByText('VY-70503 was copied')).toBeVisible();
  await page.getByRole('button', { name: 'Save' }).tap();
  await expect(page.getByText('Saved')).toBeVisible();
  expect(savedConfiguration(server).habits.print_bridge_no).toBe('VY-70503');
});

test('shares orders as the user chooses', async ({ page, phone }) => {
  await phone.start({ route: 'ShareSetting' });
  await expect(page.getByRole('radio', { name: 'as on the PC' })).toBeChecked();
  await page.getByRole('radio', { name: 'as in the app' }).tap();
  await expect(page.getByText('Saved')).toBeVisible();
  await expect(page.getByRole('radio', { name: 'as in the app' })).toBeChecked();
  // There is no Save here: the tap itself stores the mode. As the whole list is compared, opening
  // the page must not have made a call of its own.
  expect(await phone.calls('AppDataRepository.setOrderShareMode')).toEqual([['2']]);
});
