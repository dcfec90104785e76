/*
 * Checks that a form scrolls far enough for a field and the choices below it to fit above the
 * keyboard. The test takes the last entry of a long list, where there is the least room to scroll,
 * and lets the keyboard arrive late. `edges` gives the places that are compared, again and again
 * until the movement has settled.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, KEYBOARD_TOP, lookAgain, test } from '../app';

/** As on a phone, where the form has been asked to scroll before there is room for it. */
const slideKeyboardIn = (page: Page) =>
  page.evaluate(() => {
    const { standin } = window as unknown as { standin: { delayKeyboard(delay: number): void } };
    standin.delayKeyboard(250);
  });

/**
 * An element that isn't laid out gets Infinity, so a check that its bottom lies above some limit
 * fails and is tried again.
 */
async function edges(element: Locator) {
  const box = await element.boundingBox();
  return box ? { top: box.y, bottom: box.y + box.height } : { top: Infinity, bottom: Infinity };
}

test('the last field of a list has room for its choices above the keyboard', async ({ page, phone }) => {
  await phone.start({ route: 'UiKit' });
  await page.getByText('Fields in a list', { exact: true }).click();
  const goods = "Supplier's item 12";
  const price = page.getByPlaceholder(`Price of ${goods}`);
  // Scrolling is part of the attempt, so a list that grows while it is scrolled is followed to its
  // end.
  await expect(async () => {
    await page.mouse.move(150, 400);
    await page.mouse.wheel(0, 5000);
    await expect(price).toBeInViewport({ ratio: 1, timeout: 500 });
  }).toPass();

  await slideKeyboardIn(page);
  await page.getByText(`Colour of ${goods}`).click();
  const colors = page.getByRole('menuitem');
  const create = page.getByRole('button', { name: 'New colour' });
  const color = page.getByPlaceholder(`Colour of ${goods}`);
  await expect(async () => {
    // All four are measured together. From top to bottom the order must be field, first choice,
    // third choice, button, keyboard.
    const [field, first, third, button] = await Promise.all(
      [color, colors.first(), colors.nth(2), create].map(edges),
    );
    expect(first?.top).toBeGreaterThanOrEqual(field?.bottom ?? Infinity);
    expect(third?.bottom).toBeLessThanOrEqual(button?.top ?? 0);
    expect(button?.bottom).toBeLessThanOrEqual(KEYBOARD_TOP);
  }).toPass({ timeout: 10_000 });
  await colors.first().click();
  await expect(create).toBeHidden();

  await page.getByPlaceholder(`Lining of ${goods}`).click();
  await expect(colors.nth(2)).toBeVisible();
  await expect.poll(async () => (await edges(colors.nth(2))).bottom).toBeLessThanOrEqual(KEYBOARD_TOP);
  await lookAgain(page);
  await colors.first().click();

  await price.click();
  await expect.poll(async () => (await edges(price)).bottom).toBeLessThanOrEqual(KEYBOARD_TOP - 80);
});
