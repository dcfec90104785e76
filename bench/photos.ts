import type { Page } from '@playwright/test';

const PHOTO = 'src/assets/images/NO-PIC-BIG.png';

/** Photos are decoded beside the app; the sample company's drawings would be laid out in its own thread. */
export async function showPhotos(page: Page): Promise<void> {
  await page.route('**/*.svg', route => route.fulfill({ path: PHOTO }));
}
