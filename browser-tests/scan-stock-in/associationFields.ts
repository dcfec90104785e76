import type { Locator, Page } from '@playwright/test';
import { expect, write } from '../app';

/** The fields that say what a supplier's goods are here. */

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** A user sees what there is before he types. */
export async function search(page: Page, into: Locator, text: string) {
  await into.tap();
  await expect(page.getByRole('menu')).toBeVisible();
  await write(page, text);
}

export async function choose(page: Page, from: Locator, text: string) {
  await search(page, from, text);
  await page.getByRole('menuitem', { name: text }).first().tap();
}

/** On a page of the host, which opens from below what was found. */
export async function create(page: Page, inField: Locator, name: string, what: string) {
  await search(page, inField, name);
  await button(page, what).tap();
  await page.getByText('Store', { exact: true }).tap();
  await expect(inField).toHaveText(name);
}
