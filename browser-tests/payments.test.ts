/*
 * Exercises the payments section of an order whose goods come to 123.45: several ways of paying,
 * change, tax, extra charges and bank accounts. openPayments starts each test. The steps then work
 * through the visible fields, while the outcome is read with totals, from JSON that the page
 * writes into an element of its own. Those figures follow the taps with some delay, so they are
 * polled rather than read once.
 */
import type { Page } from '@playwright/test';
import { expect, type Phone, placeOf, test, write } from './app';

async function openPayments(page: Page, phone: Phone, lang: 'en' | 'zh' = 'en') {
  // Change is given where sales carry no returns.
  await phone.start({ route: 'UiKit', lang, company: { sale: { sale_with_return: '0' } } });
  await page.getByText('Order payments', { exact: true }).tap();
}

/**
 * Reads the figures at a single moment; an element without text counts as an empty object, which
 * lets a poll go on instead of failing to parse.
 */
const totals = async (page: Page) => JSON.parse((await page.getByTestId('told').textContent()) ?? '{}');
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });

/** Uncovers the row's delete button, and presses it. */
async function swipeAway(page: Page, phone: Phone, text: string) {
  const row = page.getByText(text, { exact: true }).last();
  // The height is taken before the swipe and used afterwards to press at the right edge of the
  // row, 320 of 360 points across, where the button is uncovered.
  const { y } = await placeOf(row);
  await phone.swipe(row);
  await page.touchscreen.tap(320, y + 5);
}

test('an order is paid in two ways with change, and a payment is taken back', async ({ page, phone }) => {
  await openPayments(page, phone);
  // The entry may show up as a button with its amount or as plain text; first() keeps the locator
  // to one element if both match.
  await button(page, 'Payment 0.00')
    .or(page.getByText('Payment', { exact: true }))
    .first()
    .tap();
  await field(page, 'Cash').tap();
  await expect(field(page, 'Cash')).toHaveValue('123.45');
  await write(page, '100');
  await phone.back();
  await button(page, 'take-another-charge').tap();
  await expect(page.getByText('23.45', { exact: true })).toBeVisible();
  // Of 123.45, 100 is paid, which leaves 23.45. The next way of paying proposes just that rest.
  await expect.poll(() => totals(page)).toMatchObject({ receivedAmount: 100, unreceivedAmount: 23.45 });

  await field(page, 'Cheque').tap();
  await expect(field(page, 'Cheque')).toHaveValue('23.45');
  await write(page, '50');
  await button(page, 'Confirm').tap();
  await expect(page.getByText(/Cheque number：/)).toBeVisible();
  await phone.type(field(page, 'Cheque number'), 'A12');
  await button(page, 'Due date').tap();
  await button(page, 'Today').tap();
  await button(page, 'Change').tap();
  // The cheque of 50 exceeds the open 23.45 by 26.55, which is given back as change. Received is
  // then 100 + 50 - 26.55 = 123.45.
  await expect(page.getByText('26.55', { exact: true })).toBeVisible();
  await button(page, 'Confirm').tap();
  await expect.poll(() => totals(page)).toMatchObject({ receivedAmount: 123.45, unreceivedAmount: 0 });

  await swipeAway(page, phone, '100.00');
  await button(page, 'Confirm').tap();
  // Without the 100 in cash there is no change left to give: the cheque counts in full, and 123.45
  // - 50 = 73.45 is open again.
  await expect.poll(() => totals(page)).toMatchObject({ receivedAmount: 50, unreceivedAmount: 73.45 });
});

test('tax is collected in its own section; an amount can be turned below zero', async ({ page, phone }) => {
  await openPayments(page, phone);
  await button(page, 'Charge tax').tap();
  await phone.type(field(page, '%'), '20,5');
  await expect(field(page, '%')).toHaveValue('20.5');
  // A comma is taken as the decimal sign. 20.5 % of 123.45 is 25.30725, rounded to 25.31.
  await expect(field(page, 'Tax')).toHaveValue('25.31');
  await page.getByText('Tax paid', { exact: true }).tap();
  await field(page, 'Cash').tap();
  await expect(field(page, 'Cash')).toHaveValue('25.31');
  await page.getByRole('tab', { name: 'Order' }).tap();
  await field(page, 'Cash').tap();
  await expect(field(page, 'Cash')).toHaveValue('123.45');
  await button(page, 'Minus').tap();
  await expect(field(page, 'Cash')).toHaveValue('-');
  await write(page, '5');
  await button(page, 'Confirm').tap();
  // With tax the order comes to 123.45 + 25.31 = 148.76. The tax payment of 25.31 less the 5
  // turned negative gives 20.31 received, and 128.45 stays open.
  await expect.poll(() => totals(page)).toMatchObject({ receivedAmount: 20.31, unreceivedAmount: 128.45 });
});

test('a fee proposes its amount, which can be typed over and changed later', async ({ page, phone }) => {
  await openPayments(page, phone);
  await page.getByText('Extra charges', { exact: true }).tap();
  await button(page, 'Confirm').tap();
  await expect(page.getByText(/^Kind of charge：/)).toBeVisible();
  await page.getByText('Choose', { exact: true }).tap();
  await page.getByRole('menuitem', { name: 'Insurance' }).tap();
  await expect(field(page, 'Amount')).toHaveValue('3.09');
  await expect(field(page, 'Amount')).toBeFocused();
  await write(page, '7,5');
  await button(page, 'Confirm').tap();
  // The typed 7.5 replaces the proposed 3.09: 123.45 + 7.5 = 130.95.
  await expect.poll(() => totals(page)).toMatchObject({ actualPayableAmount: 130.95 });
  await page.getByText('Insurance', { exact: true }).tap();
  await expect(field(page, 'Amount')).toBeFocused();
  await write(page, '10');
  await button(page, 'Confirm').tap();
  // Changing the fee replaces it and does not add a second one: 123.45 + 10 = 133.45.
  await expect.poll(() => totals(page)).toMatchObject({ actualPayableAmount: 133.45 });
});

test.describe('on a wide phone in Chinese', () => {
  // Overrides the configured 360 by 640 for the tests of this group.
  test.use({ viewport: { width: 412, height: 860 } });
  test('a bank transfer names one of its accounts', async ({ page, phone }) => {
    await openPayments(page, phone, 'zh');
    await page.getByText('收款', { exact: true }).tap();
    await field(page, 'Bank transfer').tap();
    // Part of the name in small letters is enough to be offered the account.
    await phone.type(field(page, '账户').first(), 'icb');
    await page.getByRole('menuitem', { name: 'ICBC Milano' }).tap();
    await button(page, '确定').tap();
    await expect(page.getByText('Bank transfer-ICBC Milano')).toBeVisible();
  });
});
