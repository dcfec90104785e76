/*
 * Tries the scanner itself: where a code may come from (camera, infrared reader or photo) and
 * where each kind of code leads. Most tests open it through openScanner and hold up the code of an
 * order found by its title, while those for terminals call phone.start themselves, as no camera
 * picture is to be expected there at first. They end on the page that a code opens, or on the
 * message that refuses it, and save no stock-in.
 */
import type { Page } from '@playwright/test';
import { codeOfOrder, supplierOrders } from '#standin/company/supplierOrders';
import { expect, lookAgain, type Phone, test } from '../app';

const route = 'CodeScanner';
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/**
 * Gives the bare text of the code, so that one order can be shown to the camera, read by infrared
 * or laid into a photo.
 */
function codeOf(title: string): string {
  const order = supplierOrders.find(order => order.title === title);
  if (!order) throw new Error(`No order ${title}`);
  return codeOfOrder(order);
}

async function openScanner(page: Page, phone: Phone, params?: Record<string, unknown>) {
  await phone.start({ route, params });
  // Waits for the camera picture, so that a code is not held up before the scanner is there to see
  // it.
  await expect(page.getByTestId('camera')).toBeVisible();
}

const hold = (phone: Phone, title: string) => phone.holdCode(codeOf(title), 'qr-code');

test("a supplier's order leads on; the way back leads to the choice of another supplier", async ({
  page,
  phone,
}) => {
  await openScanner(page, phone);
  await hold(phone, 'Products, partly linked');
  await expect(page.getByText('Link products')).toBeVisible();
  await expect(page.getByText('S700901')).toBeVisible();
  // The linking page was reached without choosing a supplier by hand, yet back leads to that
  // choice and not to the scanner.
  await phone.back();
  await expect(page.getByText('Choose manufacturer')).toBeVisible();
});

test('what the scanner opens with counts from the next time on', async ({ page, phone }) => {
  await openScanner(page, phone);
  await button(page, 'The scanner opens with').tap();
  await page.getByRole('radio', { name: 'Accessories in' }).tap();
  await button(page, 'Confirm').tap();
  await hold(phone, 'Accessories, all linked');
  // The scanner that is already open still looks for a product order, so the accessories order is
  // not found. The same code is accepted after the reload below, which shows that the choice was
  // kept and counts from then on.
  await expect(page.getByText('The supplier has no such sale order.')).toBeVisible();
  await page.reload();
  await expect(page.getByTestId('camera')).toBeVisible();
  await hold(phone, 'Accessories, all linked');
  await expect(page.getByText('New accessory stock-in')).toBeVisible();
});

test("a product's label opens its page; an unknown one is named, and the next one counts", async ({
  page,
  phone,
}) => {
  await openScanner(page, phone, { scanType: 'product' });
  await phone.holdCode('X1');
  await expect(page.getByText('No such product')).toBeVisible();
  // Nothing is tapped after the unknown label: the scanner has to go on reading by itself.
  await phone.holdCode('N26010');
  await expect(page.getByText('productNo: N26010')).toBeVisible();
});

test('labels are scanned one after another when the opener wants it', async ({ page, phone }) => {
  await openScanner(page, phone, { scanType: 'product', resumeProductScanOnReturn: true });
  // The scanner is opened once for both labels, so the second can only be read if scanning resumes
  // after the way back.
  for (const label of ['N26010', 'N26011']) {
    await phone.holdCode(label);
    await expect(page.getByText(`productNo: ${label}`)).toBeVisible();
    // Called without a code before going back, so that the label just read is not what the resumed
    // scanner meets first.
    await phone.holdCode();
    await phone.back();
  }
});

test('a terminal reads by infrared, and by its camera when the user wants it', async ({ page, phone }) => {
  await phone.start({ route, scanner: 'both' });
  await expect(page.getByText('press the trigger')).toBeVisible();
  // Stricter than hidden: the camera must not be in the page at all until the user asks for it.
  await expect(page.getByTestId('camera')).toHaveCount(0);
  await phone.readInfrared('A1');
  await expect(page.getByText("This isn't the code of a supplier's sales order")).toBeVisible();

  await button(page, 'Scan with the camera').tap();
  await expect(page.getByTestId('camera')).toBeVisible();
  await button(page, 'Scan with the infrared scanner').tap();
  // Read after a refused code and a change to the camera and back, so neither may leave the reader
  // deaf.
  await phone.readInfrared(codeOf('Products, supplier unknown'));
  await expect(page.getByText('Choose manufacturer')).toBeVisible();
});

test('without a camera a terminal still reads, a phone says so', async ({ page, phone }) => {
  await phone.start({ route, scanner: 'infrared' });
  await expect(page.getByText('press the trigger')).toBeVisible();
  await expect(button(page, 'Scan with the camera')).toHaveCount(0);
  await phone.start({ route, scanner: 'none' });
  await expect(page.getByText('This device has no camera')).toBeVisible();
});

test('a code can come from a photo', async ({ page, phone }) => {
  await openScanner(page, phone);
  const album = button(page, 'Open album');
  // Nothing has been laid in the album by the test yet, and the answer is that the photo holds no
  // code.
  await album.tap();
  await expect(page.getByText('No QR code in this photo')).toBeVisible();
  // This is 22,020,096 bytes. The same code is accepted below without a size given, so the size
  // alone is the reason for the refusal.
  await phone.layInAlbum({ code: codeOf('Products, supplier unknown'), size: 21 * 1024 * 1024 });
  await album.tap();
  await expect(page.getByText('图片过大，请重新选择或截图后上传')).toBeVisible();
  await phone.layInAlbum({ code: codeOf('Products, supplier unknown') });
  await album.tap();
  await expect(page.getByText('Choose manufacturer')).toBeVisible();
});

test('products are created for an order of another kind, also when the line breaks', async ({
  page,
  phone,
  server,
}) => {
  const progress = '/App/getCrossInstockPreCreateProgress';
  // Set before the order is scanned, because creation starts during the flow. Only one stream
  // breaks; asking for the progress again is answered normally.
  server.behave(progress, { stream: 'breaks', times: 1 });
  await openScanner(page, phone);
  await hold(phone, 'Set up differently, products missing');
  await button(page, 'Enter by hand').tap();
  await expect(page.getByText('Creating the products')).toBeVisible();
  // A product that can't be created is named, but doesn't keep the stock-in from opening.
  await expect(page.getByText('Not created: S700960 (The number is taken)')).toBeVisible();
  await expect(page.getByText('New stock-in')).toBeVisible();
  await page.getByText('More', { exact: true }).tap();
  // The order's number has been carried over into a field that shows only under More.
  await expect(page.locator('input[value="XS9006"]')).toBeVisible();
});

test('back closes the question before the scanner; a chosen supplier stands in it', async ({
  page,
  phone,
}) => {
  await openScanner(page, phone);
  await hold(phone, 'Set up differently, supplier unknown');
  await button(page, 'Enter by hand').tap();
  await expect(page.getByText('Choose a supplier')).toBeVisible();
  await button(page, 'Supplier').tap();
  await expect(page.getByText('Choose manufacturer')).toBeVisible();
  // Leaves the choice without choosing; the question must still be there for the next tap on
  // Supplier.
  await phone.back();
  await lookAgain(page);
  await button(page, 'Supplier').tap();
  await phone.type(page.getByPlaceholder('Supplier'), 'Knit');
  await page.getByText(/Knit/).first().tap();
  await expect(button(page, 'Supplier')).toContainText('Knit');
  // Takes the order away before the question is closed, so that the scanner has nothing in view
  // that could open it again.
  await phone.holdCode();
  await phone.back();
  await expect(button(page, 'Enter by hand')).toHaveCount(0);
  // The scanner was not started again, so reading this order shows that back closed the question
  // alone.
  await hold(phone, 'Products, supplier unknown');
  await expect(page.getByText('Choose manufacturer')).toBeVisible();
});
